/*
 * Shows a text file page by page, fading each page in and out. SetText loads the file and
 * SetRunning starts the show; Tick then calls Step once a period, which moves the brightness, lays
 * the page out anew and stacks its lines. LayOutPage leaves the rest of the text in m_nextPage,
 * and Step turns to it when the page has faded out. Both pages are views into m_file, so they must
 * not be used once ReleaseText has freed it.
 */
#include "shell/controls/credit_box.h"

#include "controls/static.h"
#include "core/layout/layout.h"
#include "media/resources/file_formats.h"
#include "media/text/font.h"
#include "media/text/text_tags.h"
#include "ui/ui.h"

#include <algorithm>
#include <utility>

CreditBox::CreditBox(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action)
    : ozu_Control(result, id, block, std::move(callback), action)
{
    if (*result == result::k_Ok)
        *result = InitFromLdl(block);
    if (*result == result::k_Ok)
        *result = MakeLines();
}

CreditBox::~CreditBox()
{
    ReleaseText();
}

i32 CreditBox::InitFromLdl(const char* name)
{
    constexpr i32 k_FullColour = 100; // per cent
    const ldl_DataBlock* block = FindBlock(name);
    if (block == nullptr)
        return result::k_NoBlock;
    m_nPeriod = static_cast<u32>(block->GetInt("period"));
    const i32 gain = block->GetInt("gammainc");
    // A "gammainc" of 5 gives 20 steps of 0.05. One of 30 gives 3 steps of 0.3, so the text gets
    // no brighter than 0.9. Values outside 1 to 100 leave the members as they are.
    if (gain > 0 && gain <= k_FullColour) {
        m_nSteps = k_FullColour / gain;
        m_fGammaStep = static_cast<f32>(gain) * 0.01f;
    }
    return result::k_Ok;
}

i32 CreditBox::MakeLines()
{
    constexpr u32 k_LongestLine = 64;
    const i32 height = GetFont() != nullptr ? GetFont()->GetLineHeight() : 0;
    for (auto& line : m_apLines) {
        i32 result = result::k_Ok;
        line.reset(Make<ozu_Static>(&result, ozu_UniqueId(), 0, 0, GetWidth(), height, nullptr, k_LongestLine));
        if (line == nullptr)
            return result::k_NoMemory;
        line->SetTextFormat(text_format::k_Left);
        // TakeLine measures with the box widened by the same insets; the two must agree, or lines
        // break in the wrong place.
        line->SetTextRectInset(-m_textInsetX, -m_textInsetY);
    }
    return result::k_Ok;
}

// ---- the text ---------------------------------------------------------------------------------------------------

i32 CreditBox::SetText(const char* name, const char* type)
{
    // Frees the old text first, so a null name just clears the box. A file that is not found
    // leaves an empty page, at which Step stops.
    ReleaseText();
    if (name == nullptr || type == nullptr)
        return result::k_Ok;
    u32 size = 0;
    m_file = g_pUI->GetFileFormats()->Load((std::string(name) + "." + type).c_str(), &size);
    if (m_file != nullptr) {
        const std::string_view text(reinterpret_cast<const char*>(m_file), size);
        m_page = m_nextPage = text.substr(0, text.find('\0'));
    }
    return result::k_Ok;
}

void CreditBox::ReleaseText()
{
    m_page = m_nextPage = {};
    // The interface may be gone already when the box is destroyed; then the pointer is merely
    // forgotten.
    if (m_file != nullptr && g_pUI != nullptr && g_pUI->GetFileFormats() != nullptr)
        g_pUI->GetFileFormats()->Free(&m_file);
    m_file = nullptr;
}

// ---- the fade ---------------------------------------------------------------------------------------------------

void CreditBox::SetRunning(bool running)
{
    // HideTree clears m_bRunning alone, so ShowTree can go on at the same page and brightness.
    // Stopping clears both, and showing the box again does not restart it.
    m_bRunning = m_bResumeOnShow = running;
    m_dwLastStep = 0;
    m_nLevel = 0;
    m_bFadingOut = false;
}

void CreditBox::ShowTree()
{
    m_bRunning = m_bRunning || m_bResumeOnShow;
    ozu_Control::ShowTree();
}

void CreditBox::HideTree()
{
    m_bRunning = false;
    ozu_Control::HideTree();
}

void CreditBox::Tick()
{
    const u32 now = plat::NowMs();
    if (m_bRunning && now - m_dwLastStep > m_nPeriod) {
        m_dwLastStep = now;
        Step();
    }
    ozu_Control::Tick();
}

void CreditBox::Step()
{
    // The text is at its end, or there was none. Its last lines were removed a step earlier, when
    // LayOutPage got the empty page.
    if (m_page.empty()) {
        SetRunning(false);
        ReleaseText();
        return;
    }
    if (!m_bFadingOut) {
        // With m_nSteps 4 the level goes 1, 2, 3, 4, 3, 2, 1, 0. At 0 the next page is laid out,
        // still black, so a page takes eight steps.
        m_bFadingOut = ++m_nLevel >= m_nSteps;
    } else if (--m_nLevel < 1) {
        m_bFadingOut = false;
        m_page = m_nextPage;
    }
    // Needed at every step, as the lines get their faded colour while they are laid out.
    LayOutPage();
    ArrangeLines();
}

u32 CreditBox::GetFadedColour(u32 colour) const
{
    const f32 factor = static_cast<f32>(m_nLevel) * m_fGammaStep;
    const auto fade = [&](u32 shift) {
        // A channel of 200 at level 2 with a step of 0.25 becomes 100. The top byte of the colour
        // is dropped.
        const auto channel = static_cast<f32>(colour >> shift & 0xFF);
        return static_cast<u32>(static_cast<u8>(channel * factor)) << shift;
    };
    return fade(0) | fade(8) | fade(16);
}

// ---- a page -----------------------------------------------------------------------------------------------------

void CreditBox::ClearPage()
{
    // Lines are taken from index 0 on, so the first m_nLineCount are those that are children now.
    for (i32 i = 0; i < m_nLineCount; ++i)
        RemoveChild(m_apLines[i]->GetId());
    m_nLineCount = m_nNextLine = 0;
}

ozu_TextBase::Style CreditBox::GetBoxStyle() const
{
    Style style;
    style.fontSize = GetTextStyle().fontSize;
    style.fontName = GetTextStyle().fontName;
    return style;
}

void CreditBox::LayOutPage()
{
    ClearPage();
    std::string_view text = m_page;
    if (text.empty())
        return;

    const Style usual = GetBoxStyle();
    Style style = usual;
    for (bool pageEnds = false; !pageEnds && !text.empty();) {
        while (const std::optional<TextTag> tag = TakeTextTag(&text)) {
            ApplyTextTag(*tag, usual, &style);
            // pageEnds is looked at after the line below has been taken, so the line behind an E
            // tag still belongs to this page.
            pageEnds = pageEnds || (tag->letter == 'E' && !tag->isEnd);
        }
        ozu_Static& line = *m_apLines[m_nNextLine];
        // The lines are used in a ring: when all are taken, the oldest is removed and filled
        // again, so a page that is too long keeps its last k_Lines lines.
        m_nNextLine = (m_nNextLine + 1) % k_Lines;
        if (m_nLineCount == k_Lines)
            RemoveChild(line.GetId());
        else
            ++m_nLineCount;

        line.SetBold(style.bold);
        line.SetItalic(style.italic);
        line.SetFontSize(style.fontSize);
        line.SetFontName(style.fontName.c_str());
        line.SetTextColour(GetFadedColour(style.colour));
        const std::string_view run = TakeLine(&text, line);
        static_cast<ozu_Control&>(line).SetText(run.data(), static_cast<u32>(run.size()));
        AddChild(&line);
    }
    m_nextPage = text;
}

// As many words as fit; a word that is too long for any line goes whole.
std::string_view CreditBox::TakeLine(std::string_view* text, ozu_Static& line)
{
    ozu_Font* font = line.GetFont() != nullptr ? line.GetFont() : GetFont();
    std::size_t length = 0;
    if (font != nullptr) {
        RECT box { 0, 0, GetWidth() + 2 * m_textInsetX, GetHeight() };
        POINT pen;
        const char* end = text->data();
        font->MeasureText(&box, &pen, nullptr, nullptr, &end, text->data() + text->size(), false, false);
        length = static_cast<std::size_t>(end - text->data());
    }
    if (length == 0)
        length = std::min(text->find_first_of(" \t\n"), text->size() - 1) + 1;
    const std::string_view run = text->substr(0, length);
    text->remove_prefix(run.size());
    return run;
}

void CreditBox::ArrangeLines()
{
    i32 y = 0;
    for (ozu_Region* child : GetChildren()) {
        auto* line = static_cast<ozu_Static*>(child);
        // Taken per line, since tags can change the font size from one line to the next.
        const i32 height = line->GetFont() != nullptr ? line->GetFont()->GetLineHeight() : 0;
        line->Resize(GetWidth(), height);
        line->Move(line->GetX(), y);
        y += height;
    }
    SetDirty(dirty::k_Redraw);
}

// Its own text is not shown: its font is the lines'.
void CreditBox::Draw(const PaintRequest& paint)
{
    ozu_Control::Draw(paint.Only(PaintRequest::k_Pictures));
}
