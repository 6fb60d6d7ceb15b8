/*
 * Breaks a tagged text into lines of runs, shows them in a box and scrolls them with a bar beside
 * it. Rebuild splits the text into tags, which change m_runStyle, and segments, which LayOut turns
 * into runs at m_pen. The layout raises m_contentHeight, and UpdateRanger derives the bar's range
 * from it, so it has to follow each change of text or size. Scrolling lays nothing out again: Draw
 * merely shifts the runs by the bar's value.
 */
#include "controls/hyper_text_box.h"

#include "controls/ranger.h"
#include "core/layout/layout.h"
#include "media/text/font.h"
#include "media/text/text_tags.h"
#include "ui/ui.h"
#include "ui/window.h"

#include <algorithm>

ozu_HyperTextBox::ozu_HyperTextBox(
    i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action)
    : ozu_Control(result, id, block, std::move(callback), action)
    , ozu_HyperText(result, block)
{
    if (*result != result::k_Ok)
        return;
    // The block is there: ozu_HyperText sets k_Ok only when FindBlock has found it.
    m_alwaysRanger = FindBlock(block)->GetBool("alwaysranger");
    *result = Init(block);
}

ozu_HyperTextBox::ozu_HyperTextBox(
    i32* result, i32 id, i32 x, i32 y, i32 width, i32 height, ozu_ControlCallback callback, ozu_Action* action)
    : ozu_Control(result, id, x, y, width, height, std::move(callback), action)
    , ozu_HyperText(nullptr)
{
    if (*result == result::k_Ok)
        *result = Init(nullptr);
}

// Defined here, where ozu_Ranger is a complete type; the header only declares it, and the
// unique_ptr needs the whole type to delete it.
ozu_HyperTextBox::~ozu_HyperTextBox() = default;

i32 ozu_HyperTextBox::Init(const char* block)
{
    m_runStyle = GetTextStyle();
    m_runStyle.format = text_format::k_Left;
    m_fallbackFont = m_runStyle;
    // The bar must exist before UpdateRanger, which uses it without a test.
    if (const i32 result = CreateRanger(block); result != result::k_Ok)
        return result;
    // The result is left aside: an unknown tag cuts the text short but does not make the
    // construction fail.
    Rebuild(nullptr);
    UpdateRanger();
    return result::k_Ok;
}

// ---- the scroll bar -----------------------------------------------------------------------------------------------

i32 ozu_HyperTextBox::CreateRanger(const char* block)
{
    const ozu_ControlCallback scroll = [this](ozu_Control*, i32 event, std::intptr_t) {
        if (event == ozu_Ranger::k_Changed)
            SetDirty(dirty::k_Redraw);
    };
    const std::string name = std::string(block != nullptr ? block : "") + ".rangery";
    i32 result = result::k_Ok;
    if (LdlBlockExists(name.c_str())) {
        m_ranger.reset(Make<ozu_Ranger>(&result, ozu_UniqueId(), name.c_str(), scroll, nullptr));
    } else {
        m_ranger.reset(Make<ozu_Ranger>(&result, ozu_UniqueId(), 0, 0, k_RangerWidth, 0, ozu_Ranger::Type::ScrollBar,
            ozu_Ranger::Orientation::Vertical, scroll, nullptr));
    }
    if (m_ranger == nullptr)
        return result::k_NoMemory;
    return AddChild(m_ranger.get());
}

// Its places and numbers, and whether it is needed.
void ozu_HyperTextBox::UpdateRanger()
{
    const i32 button = m_ranger->GetButtonSize();
    const i32 width = m_ranger->GetWidth() != 0 ? m_ranger->GetWidth() : k_RangerWidth;
    // Counted in the units of the box's height, not in lines. With a content of 500, a box of 200
    // and buttons of 12, the bar gets the maximum 300, the page 200, the step 12, the height 176
    // and the place y 12.
    const i32 hiddenLines = std::max(m_contentHeight - m_height, 0);
    m_ranger->Resize(width, std::max(m_height - 2 * button, 0));
    m_ranger->Move(m_width, button);
    m_ranger->SetMaxValue(m_ranger->GetMaxValue().x, hiddenLines);
    m_ranger->SetPageValue(m_ranger->GetPageValue().x, m_height);
    m_ranger->SetIncValue(m_ranger->GetIncValue().x, button);

    // A hidden box does not bring up its bar just because the text is too high; m_alwaysRanger
    // overrules both tests.
    const bool needed = m_alwaysRanger || (hiddenLines != 0 && !m_hidden);
    if (needed == !m_ranger->IsHidden())
        return;
    if (needed) {
        m_ranger->ShowTree();
        return;
    }
    m_ranger->HideTree();
    if (m_parent != nullptr)
        m_parent->SetDirty(dirty::k_Redraw); // it lay beside the box
}

void ozu_HyperTextBox::OnInput(const ozu_MouseEvent& event)
{
    m_ranger->FollowWheel(*this, event);
}

void ozu_HyperTextBox::Resize(i32 width, i32 height)
{
    ozu_Control::Resize(width, height);
    // Line breaks depend on m_width, so the whole text is laid out again, after the base has taken
    // the new size.
    Rebuild(nullptr);
    UpdateRanger();
}

void ozu_HyperTextBox::ShowTree()
{
    ozu_Control::ShowTree();
    // Comes after the base call because the need for the bar depends on whether the box is hidden.
    UpdateRanger();
}

// ---- the text -----------------------------------------------------------------------------------------------------

i32 ozu_HyperTextBox::SetText(const char* text, u32 count)
{
    // This reaches the Rebuild below through the virtual call. Redraw and bar follow even after a
    // failure, since the runs before an unknown tag are there.
    const i32 result = ozu_HyperText::SetText(text, count);
    SetDirty(dirty::k_Redraw);
    UpdateRanger();
    return result;
}

i32 ozu_HyperTextBox::AppendText(const char* text)
{
    const i32 result = ozu_HyperText::AppendText(text);
    SetDirty(dirty::k_Redraw);
    UpdateRanger();
    return result;
}

i32 ozu_HyperTextBox::Rebuild(const char* added)
{
    // Without this reset, added text goes on at the pen where the last run ended.
    if (added == nullptr) {
        m_runs.clear();
        m_pen = {};
        m_contentHeight = 0;
    }
    std::string_view rest = added != nullptr ? std::string_view(added) : m_hyperText;
    while (!rest.empty()) {
        if (const std::optional<TextTag> tag = TakeTextTag(&rest)) {
            if (!ApplyTextTag(*tag, GetTextStyle(), &m_runStyle))
                return result::k_Missing;
            continue;
        }
        // The line end stays with the text before it, where LayOut looks for it: "one\ntwo" gives
        // the segments "one\n" and "two".
        std::size_t end = std::min(rest.find_first_of("<\n"), rest.size());
        if (end != rest.size() && rest[end] == '\n')
            ++end;
        LayOut(rest.substr(0, end));
        rest.remove_prefix(end);
    }
    return result::k_Ok;
}

// ---- lines --------------------------------------------------------------------------------------------------------

void ozu_HyperTextBox::StartLine()
{
    // The next line begins below the highest run so far. After runs 12 and 18 high at y 0 it
    // starts at 18, so m_contentHeight must be up to date before this call.
    m_pen = { 0, m_contentHeight };
}

// How much of a run that is too wide stays on the line: up to a blank, or all of it where there is none. 0: its first
// word would be cut and fits better on a line of its own.
std::size_t ozu_HyperTextBox::FindBreak(const Run& run) const
{
    const char* text = run.text.GetText();
    const char* end = text + run.text.GetTextLength();
    const char* cursor = text;
    RECT line { 0, 0, m_width, 0 };
    POINT pen = m_pen;
    if (run.font->MeasureText(&line, &pen, nullptr, nullptr, &cursor, end, false, false) != result::k_Ok)
        return run.text.GetTextLength();

    const auto taken = static_cast<std::size_t>(cursor - text);
    // At the start of a line there is no better place to go, so even a cut word is accepted.
    if (cursor == end || m_pen.x == 0)
        return taken;
    // Measures again without the last character taken, so a blank there may stick out over the
    // edge. In a box 100 wide with the pen at 80, a word 32 wide would end at 112 and gives 0;
    // from 60 it ends at 92 and stays.
    pen = m_pen;
    cursor = text;
    run.font->MeasureText(nullptr, &pen, nullptr, nullptr, &cursor, text + taken - 1, false, false);
    return pen.x <= m_width ? taken : 0;
}

// A piece of text in one style, with a line end at most as its last character.
void ozu_HyperTextBox::LayOut(std::string_view segment)
{
    while (!segment.empty()) {
        // The run first takes all that is left and is cut or dropped afterwards.
        Run& run = MakeRun(segment);
        std::size_t taken = segment.size();
        if (m_pen.x + run.width > m_width) {
            taken = FindBreak(run);
            // Either the run moves to a new line whole, or it is dropped and the same segment is
            // tried again from x 0.
            if (taken == 0 || taken == segment.size())
                StartLine();
            if (taken == 0) {
                m_runs.pop_back();
                continue;
            }
        }
        if (taken != segment.size()) {
            run.text.SetText(run.text.GetText(), static_cast<u32>(taken));
            // A cut run fills the line up to the edge: with the pen at 70 in a box 100 wide it
            // becomes 30 wide, and the remaining text starts the next line.
            run.width = m_width - m_pen.x;
        }
        run.x = m_pen.x;
        run.y = m_pen.y;
        m_pen.x += run.width;
        m_contentHeight = std::max(m_contentHeight, m_pen.y + run.height);

        const bool ended = taken != segment.size() || segment.back() == '\n';
        if (ended || m_pen.x > m_width)
            StartLine();
        segment.remove_prefix(taken);
    }
}

// ---- drawing ------------------------------------------------------------------------------------------------------

void ozu_HyperTextBox::Draw(const PaintRequest& paint)
{
    // The base draws its pictures only; the texts come from the runs, moved up by the bar's y
    // value and cut at the box.
    ozu_Control::Draw(paint.Only(PaintRequest::k_Pictures));
    const RECT rect = GetSurfaceRect(paint.dx, paint.dy);
    if (paint.HasTexts())
        ozu_HyperText::Draw(paint.surface, &rect, 0, -m_ranger->GetValue().y);
}
