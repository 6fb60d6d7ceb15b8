/*
 * Shows the lines of a session in the colours of their kind and sends what the player types.
 * AddLine picks one of the looks read from the layout, builds the line and hands it to the text
 * box. In the other direction the input field reports k_Entered, Send takes its text, and SendText
 * chooses the recipients by the whisper and team modes. Tick keeps the keys with the input field
 * as long as no other control needs them.
 */
#include "multiplayer/chat_box.h"

#include "core/base/debug_log.h"
#include "core/layout/layout.h"
#include "media/audio/sound.h"
#include "media/audio/sound_manager.h"
#include "net/net_func.h"
#include "shell/controls/shell_text_field.h"
#include "ui/ui.h"
#include "ui/window.h"

#include <algorithm>

ChatBox::ChatBox(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action)
    : ozu_TextBox(result, id, block, std::move(callback), action)
{
    if (*result == result::k_Ok)
        *result = InitCreate(block);
}

ChatBox::~ChatBox()
{
    // Gives back the one use taken in LoadErrorSound, unless the sound manager is no longer there.
    if (m_pErrorSound != nullptr && g_pUI->GetSoundManager() != nullptr)
        g_pUI->GetSoundManager()->ReleaseSound(m_pErrorSound);
}

i32 ChatBox::InitCreate(const std::string& block)
{
    // The order must be that of the enum Look, because the index here becomes the index into
    // m_looks.
    constexpr const char* k_LookBlocks[k_LookCount]
        = { ".systemmessage", ".errormessage", ".chatmessage", ".whispermessage", ".teammessage" };
    for (std::size_t i = 0; i < k_LookCount; ++i) {
        const std::string name = block + k_LookBlocks[i];
        // Each look is required, since AddLine uses m_looks without a test for null.
        if (!LdlBlockExists(name.c_str())) {
            DebugLog("The layout has no \"%s\"", name.c_str());
            return result::k_Failed;
        }
        m_looks[i] = std::make_unique<ozu_TextBase>(name.c_str());
    }
    if (const i32 result = LoadErrorSound(block + ".errorsound"); result != result::k_Ok)
        return result;

    const std::string field = block + ".inputfield";
    // The input field is optional; without it the box only shows what others say.
    if (!LdlBlockExists(field.c_str()))
        return result::k_Ok;
    i32 result = result::k_Ok;
    const auto send = [this](ozu_Control*, i32 event, std::intptr_t) {
        if (event == ShellTextField::k_Entered)
            Send();
    };
    m_pInputField.reset(Make<ShellTextField>(&result, ozu_UniqueId(), field.c_str(), send, nullptr));
    if (m_pInputField != nullptr)
        AddChild(m_pInputField.get());
    return result;
}

// Without a sound manager the box works silently. With one, a sound that cannot be loaded makes
// the whole box fail.
i32 ChatBox::LoadErrorSound(const std::string& block)
{
    ozu_SoundManager* sounds = g_pUI->GetSoundManager();
    if (sounds == nullptr)
        return result::k_Ok;
    m_pErrorSound = sounds->Load(ReadLdlText(block.c_str()).c_str());
    if (m_pErrorSound != nullptr)
        return result::k_Ok;
    DebugLog("There is no sound for \"%s\"", block.c_str());
    return result::k_Failed;
}

// ---- what is said ---------------------------------------------------------------------------------------------------

ChatBox::Look ChatBox::FindLook(Kind kind, bool isError)
{
    switch (kind) {
    // Only system lines have a look of their own for errors; with any other kind isError just
    // plays the sound.
    case k_System: return isError ? k_ErrorLook : k_SystemLook;
    case k_Private: return k_WhisperLook;
    case k_Team: return k_TeamLook;
    default: return k_ChatLook;
    }
}

void ChatBox::AddLine(const NetPlayer* sender, Kind kind, std::string_view text, bool isError)
{
    constexpr std::size_t k_Longest = 255;
    const ozu_TextBase& look = *m_looks[FindLook(kind, isError)];
    std::string line;
    if (kind == k_System) {
        line = look.GetText() + (' ' + std::string(text));
    } else {
        line = '[' + (sender != nullptr ? sender->GetName() : m_looks[k_ChatLook]->GetText()) + ":] ";
        line += text;
        // With a line end in it a player could speak for somebody else.
        std::ranges::replace_if(
            line, [](char c) { return static_cast<unsigned char>(c) < ' '; }, ' ');
    }
    // The limit counts the speaker too: a name of 10 characters makes a prefix of 14 and leaves
    // 241 for the text. Cutting at the end keeps the name whole as long as it fits.
    line.resize(std::min(line.size(), k_Longest));

    const ozu_TextBase::Style& style = look.GetTextStyle();
    // Set anew for each line, as the one before may have been of another kind. Only lines of the
    // program are added as tagged, not what players write.
    SetTagged(kind == k_System);
    AddText(line.c_str(), style.colour, style.bold, style.italic);
    if (isError)
        PlayErrorSound();
}

void ChatBox::PlayErrorSound()
{
    if (m_pErrorSound != nullptr)
        m_pErrorSound->Play();
}

// ---- what the player says -------------------------------------------------------------------------------------------

void ChatBox::TakeKeys()
{
    if (m_pInputField != nullptr)
        m_pInputField->TakeFocus();
}

// The whisper target and the team mode stay as they are; only the whisper mode and the typed text
// go.
void ChatBox::DropLine()
{
    m_bWhisper = false;
    if (m_pInputField != nullptr)
        m_pInputField->SetText("");
}

// Typing is talking, unless the player has gone to another field or a button. Lists have no use for keys.
void ChatBox::Tick()
{
    ozu_TextBox::Tick();
    const ozu_Window* page = GetOwnerWindow();
    const bool isOnScreen = page->GetParent() == g_pUI && !page->IsHidden();
    // The cast gives null when nothing has the focus, so the second half does not touch a null
    // pointer.
    const bool isInList
        = dynamic_cast<ozu_ListBox*>(g_pFocusControl) != nullptr && g_pFocusControl->GetOwnerWindow() == page;
    if (isOnScreen && (g_pFocusControl == nullptr || isInList))
        TakeKeys();
}

// Called only from the callback of the input field, so the field exists here.
void ChatBox::Send()
{
    const std::string text = m_pInputField->GetValue();
    if (text.empty())
        return;
    SendText(text);
    m_pInputField->SetText("");
}

void ChatBox::SendText(const std::string& text)
{
    // The line is dropped, not sent to the others. As the whisper mode ends with it, the next line
    // goes the usual way.
    if (m_bWhisper && m_pWhisperTarget == nullptr) {
        m_bWhisper = false; // he has gone, and this was for nobody else
        PlayErrorSound();
    } else if (m_bWhisper) {
        g_pNETFunc->SendChat(m_pWhisperTarget, text);
    } else if (m_bTeam && g_pNETFunc->GetLocalPlayer().GetTeam() != 0) {
        // In team 0 the line goes out as if the team mode were off, though the mode itself stays
        // on.
        g_pNETFunc->SendTeamChat(*this, text);
    } else {
        g_pNETFunc->SendChat(nullptr, text);
    }
}
