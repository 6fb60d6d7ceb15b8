#include "controls/text_box.h"

#include "controls/ranger.h"
#include "controls/static.h"
#include "core/base/text.h"
#include "media/text/font.h"
#include "media/text/text_tags.h"
#include "ui/ui.h"

#include <algorithm>

static constexpr std::size_t k_MostInRow = 256;

ozu_TextBox::ozu_TextBox(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action)
    : ozu_ListBox(result, id, block, std::move(callback), action)
{
    m_marksSelection = false;
    if (*result == result::k_Ok)
        *result = CreateRows();
}

ozu_TextBox::~ozu_TextBox() = default;

i32 ozu_TextBox::CreateRows()
{
    const i32 width = GetTextRowWidth();
    const i32 height = GetTextRowHeight();
    for (auto& row : m_rows) {
        i32 result = result::k_Ok;
        row.reset(Make<ozu_Static>(&result, ozu_UniqueId(), 0, 0, width, height, "", k_MostInRow));
        if (row == nullptr)
            return result::k_NoMemory;
        row->SetTextFormat(text_format::k_Left);
        row->SetFontName(m_style.fontName.c_str());
        row->SetFontSize(m_style.fontSize);
        row->SetTextColour(m_style.colour);
        row->SetTextRectInset(-m_textInsetX, -m_textInsetY);
    }
    return result::k_Ok;
}

i32 ozu_TextBox::GetTextRowWidth() const
{
    return m_itemWidth > 0 ? m_itemWidth : m_width;
}

i32 ozu_TextBox::GetTextRowHeight()
{
    const ozu_Font* font = GetFont();
    return font != nullptr ? font->GetLineHeight() : static_cast<i32>(m_style.fontSize);
}

// ---- the text ---------------------------------------------------------------------------------------------------

i32 ozu_TextBox::AddText(const char* text, u32 colour, i32 bold, i32 italic)
{
    if (text == nullptr)
        return result::k_Missing;
    const std::string added = *text != '\0' ? text : " ";
    m_colour = colour;
    m_bold = bold != 0;
    m_italic = italic != 0;
    LayOut(added, false);
    StoreText(added);
    return result::k_Ok;
}

// The newest text is kept: lines leave at the front to make room.
void ozu_TextBox::StoreText(std::string_view text)
{
    m_text += text;
    if (m_text.size() <= m_maxLength)
        return;
    const std::size_t surplus = m_text.size() - m_maxLength;
    const std::size_t lineEnd = m_text.find('\n', surplus - 1);
    m_text.erase(0, lineEnd != m_text.npos && lineEnd + 1 < m_text.size() ? lineEnd + 1 : surplus);
}

i32 ozu_TextBox::AppendText(const char* text)
{
    return AddText(text, k_SameColour, 0, 0);
}

i32 ozu_TextBox::SetText(const char* text, u32 count)
{
    const i32 result = ozu_ListBox::SetText(text, count);
    if (result == result::k_Ok)
        LayOutAgain();
    return result;
}

void ozu_TextBox::SetFontName(const char* name)
{
    ozu_ListBox::SetFontName(name);
    FitRows();
}

void ozu_TextBox::SetFontSize(u32 points)
{
    ozu_ListBox::SetFontSize(points);
    FitRows();
}

// Another font has lines of another height.
void ozu_TextBox::FitRows()
{
    const i32 width = GetTextRowWidth();
    const i32 height = GetTextRowHeight();
    for (const auto& row : m_rows)
        row->Resize(width, height);
    LayOutAgain();
}

// ---- rows -------------------------------------------------------------------------------------------------------

void ozu_TextBox::LayOutAgain()
{
    LayOut(m_text, true);
}

void ozu_TextBox::LayOut(std::string_view text, bool again)
{
    ozu_Ranger& ranger = GetVerticalRanger();
    const i32 value = ranger.GetValue().y;
    const bool atEnd = value == ranger.GetMaxValue().y;
    if (again) {
        Clear(false);
        m_used = 0;
        m_next = 0;
    }

    Style usual = m_style;
    usual.bold = m_bold;
    usual.italic = m_italic;
    Style style = usual;
    while (!text.empty()) {
        while (const std::optional<TextTag> tag = m_isTagged ? TakeTextTag(&text) : std::nullopt)
            ApplyTextTag(*tag, usual, &style);
        AddRow(&text, style);
    }
    const i32 end = ranger.GetMaxValue().y;
    ranger.SetValue(0, atEnd ? end : std::min(value, end));
}

void ozu_TextBox::AddRow(std::string_view* text, const Style& style)
{
    ozu_Static& row = *m_rows[m_next];
    const ozu_Static& previous = *m_rows[(m_next + k_MostRows - 1) % k_MostRows];
    if (m_used == k_MostRows)
        RemoveItem(row.GetId());
    else
        ++m_used;
    m_next = (m_next + 1) % k_MostRows;

    row.SetBold(style.bold);
    row.SetItalic(style.italic);
    row.SetFontSize(style.fontSize);
    row.SetFontName(style.fontName.c_str());
    row.SetTextColour(m_colour == k_SameColour ? previous.GetTextStyle().colour : m_colour);
    if (row.GetFont() == nullptr)
        row.SetFontName(m_style.fontName.c_str()); // better than no text

    const std::size_t count = Measure(row, *text);
    row.SetText(std::string(text->substr(0, count)).c_str());
    text->remove_prefix(count);
    AddItem(&row);
}

// How many characters the row takes. More than none, while there are any.
std::size_t ozu_TextBox::Measure(ozu_Static& row, std::string_view text)
{
    const auto takeTo = [&](const char* ends) {
        return std::min({ text.find_first_of(ends), text.size() - 1, k_MostInRow - 1 }) + 1;
    };
    if (text.empty())
        return 0;
    ozu_Font* font = row.GetFont();
    if (font == nullptr)
        return takeTo("\n");

    RECT line { 0, 0, GetTextRowWidth() + 2 * m_textInsetX, 0 };
    const char first[] = { text.front(), '\0' };
    if (font->GetStringWidth(first) > line.right)
        return takeTo(" \t\n");
    POINT pen;
    const char* end = text.data();
    font->MeasureText(&line, &pen, nullptr, nullptr, &end, text.data() + text.size(), true, false);
    const auto count = static_cast<std::size_t>(end - text.data());
    return count != 0 ? std::min(count, k_MostInRow) : takeTo(" \t\n");
}

// ---- drawing and the mouse --------------------------------------------------------------------------------------

// The rows show the text.

void ozu_TextBox::Draw(const PaintRequest& paint)
{
    ozu_ListBox::Draw(paint.Only(PaintRequest::k_Pictures));
}

void ozu_TextBox::OnLeftDownInside(const ozu_MouseEvent&) { }
