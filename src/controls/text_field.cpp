#include "controls/text_field.h"

#include "core/layout/layout.h"
#include "kx3shell.h"
#include "platform/keys.h"
#include "ui/ui.h"

#include <algorithm>
#include <utility>

ozu_TextField::ozu_TextField(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action)
    : ozu_Win(result, id, block, std::move(callback), action)
{
    if (*result != result::k_Ok)
        return;
    const ldl_DataBlock& data = *FindBlock(block);
    m_multiline = data.GetBool("multiline");
    m_password = data.GetBool("password");
    Init(data.GetString("fieldtext"));
}

ozu_TextField::ozu_TextField(i32* result, i32 id, i32 x, i32 y, i32 width, i32 height, const char* text,
    ozu_ControlCallback callback, ozu_Action* action)
    : ozu_Win(result, id, x, y, width, height, std::move(callback), action)
{
    if (*result == result::k_Ok)
        Init(text);
}

void ozu_TextField::Init(const char* text)
{
    m_maxLength = k_MostText;
    SetText(text != nullptr ? text : "");
    Resize(m_width, m_height / GetLineHeight() * GetLineHeight());
}

bool ozu_TextField::SetMultiline(bool on)
{
    const bool before = std::exchange(m_multiline, on);
    MoveCaret(m_caret, true);
    return before;
}

bool ozu_TextField::SetPassword(bool on)
{
    const bool before = std::exchange(m_password, on);
    MoveCaret(m_caret, true);
    return before;
}

i32 ozu_TextField::SetText(const char* text, u32 count)
{
    const i32 result = ozu_Win::SetText(text, count);
    MoveCaret(0, false);
    return result;
}

i32 ozu_TextField::AppendText(const char* text)
{
    const i32 result = ozu_Win::AppendText(text);
    MoveCaret(m_text.size(), false);
    return result;
}

i32 ozu_TextField::SetMaskedText(u32 count)
{
    const i32 result = ozu_Win::SetMaskedText(count);
    MoveCaret(0, false);
    return result;
}

// ---- focus and caret ----------------------------------------------------------------------------------------------

ozu_Control* ozu_TextField::TakeFocus()
{
    m_shift = m_ctrl = false;
    ShowCaret();
    return ozu_Win::TakeFocus();
}

i32 ozu_TextField::DropFocus()
{
    SetDirty(dirty::k_Redraw);
    return ozu_Win::DropFocus();
}

// It stays for a whole interval, so that it can be followed while it moves.
void ozu_TextField::ShowCaret()
{
    m_caretShown = true;
    m_pressTime = plat::NowMs();
    SetDirty(dirty::k_Redraw);
}

void ozu_TextField::OnInput(const ozu_MouseEvent& event)
{
    // Signed: the caret may have moved after the mouse event that is only now handled.
    const i32 shown = static_cast<i32>(event.time - m_pressTime);
    if (g_pFocusControl != this || event.remaining != 0 || shown <= static_cast<i32>(m_repeatDelay))
        return;
    m_pressTime = event.time;
    m_caretShown = !m_caretShown;
    SetDirty(dirty::k_Redraw);
}

void ozu_TextField::MoveCaret(std::size_t to, bool select)
{
    m_caret = std::min(to, m_text.size());
    m_anchor = select ? std::min(m_anchor, m_text.size()) : m_caret;
    ShowCaret();
    ScrollToCaret();
}

// ---- words --------------------------------------------------------------------------------------------------------

static bool IsBlank(char character)
{
    return character == ' ' || character == '\t' || character == '\n';
}

// Nobody shall learn where the words of a password end.

std::size_t ozu_TextField::FindWordBegin(std::size_t place) const
{
    if (m_password)
        return 0;
    while (place > 0 && IsBlank(m_text[place - 1]))
        --place;
    while (place > 0 && !IsBlank(m_text[place - 1]))
        --place;
    return place;
}

std::size_t ozu_TextField::FindWordEnd(std::size_t place) const
{
    if (m_password)
        return m_text.size();
    while (place < m_text.size() && !IsBlank(m_text[place]))
        ++place;
    while (place < m_text.size() && IsBlank(m_text[place]))
        ++place;
    return place;
}

// ---- the mouse ----------------------------------------------------------------------------------------------------

void ozu_TextField::PressBox(POINT point)
{
    MoveCaret(FindPlace(point), false);
}

void ozu_TextField::DragBox(POINT point)
{
    MoveCaret(FindPlace(point), true);
}

void ozu_TextField::DoublePressBox(POINT point)
{
    const std::size_t end = FindWordEnd(FindPlace(point));
    m_anchor = FindWordBegin(end);
    MoveCaret(end, true);
}

// ---- the keyboard -------------------------------------------------------------------------------------------------

void ozu_TextField::ReplaceSelection(std::string_view text)
{
    const std::size_t begin = std::min(m_caret, m_anchor);
    const std::size_t selected = std::max(m_caret, m_anchor) - begin;
    const std::string_view fitting = text.substr(0, m_maxLength - (m_text.size() - selected));
    m_text.replace(begin, selected, fitting);
    MoveCaret(begin + fitting.size(), false);
}

// What is selected, else from the caret to there.
void ozu_TextField::Erase(std::size_t to)
{
    if (m_caret == m_anchor)
        m_anchor = std::min(to, m_text.size());
    ReplaceSelection({});
}

i32 ozu_TextField::OnWindowMessage(const plat::Message& message)
{
    switch (message.code) {
    case k_MsgKeyDown: return OnKey(static_cast<u32>(message.a)) ? 0 : 1;
    case k_MsgChar: return OnCharacter(static_cast<char>(message.a)) ? 0 : 1;
    case k_MsgKeyUp:
        if (message.a == plat::k_KeyShift)
            m_shift = false;
        if (message.a == plat::k_KeyCtrl)
            m_ctrl = false;
        return 1;
    case k_MsgDeactivated: m_shift = m_ctrl = false; return 1; // another window hears of their release
    default: return 1;
    }
}

bool ozu_TextField::OnKey(u32 key)
{
    const POINT caret = GetCaretPoint();
    switch (key) {
    case plat::k_KeyShift: m_shift = true; return true;
    case plat::k_KeyCtrl: m_ctrl = true; return true;
    case plat::k_KeyLeft: MoveCaret(m_ctrl ? FindWordBegin(m_caret) : m_caret - (m_caret != 0), m_shift); return true;
    case plat::k_KeyRight: MoveCaret(m_ctrl ? FindWordEnd(m_caret) : m_caret + 1, m_shift); return true;
    case plat::k_KeyUp: MoveCaret(FindPlace({ caret.x, caret.y - GetLineHeight() }), m_shift); return true;
    case plat::k_KeyDown: MoveCaret(FindPlace({ caret.x, caret.y + GetLineHeight() }), m_shift); return true;
    case plat::k_KeyHome: MoveCaret(m_ctrl || !m_multiline ? 0 : FindPlace({ 0, caret.y }), m_shift); return true;
    case plat::k_KeyEnd:
        MoveCaret(m_ctrl || !m_multiline ? m_text.size() : FindPlace({ m_width, caret.y }), m_shift);
        return true;
    case plat::k_KeyDelete: Erase(m_caret + 1); return true;
    case plat::k_KeyEnter:
        if (!m_multiline)
            Notify(k_Entered, 0);
        return true;
    default: return false;
    }
}

bool ozu_TextField::OnCharacter(char character)
{
    const bool printable = static_cast<u8>(character) >= ' ' && character != 127;
    if (character == '\b')
        Erase(m_caret - (m_caret != 0));
    else if (character == '\r' && m_multiline)
        ReplaceSelection("\n");
    else if (printable)
        ReplaceSelection({ &character, 1 });
    return printable || character == '\b' || character == '\r';
}
