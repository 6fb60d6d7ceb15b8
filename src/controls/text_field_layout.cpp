// Where the characters of a text field stand, and how they are drawn.
#include "controls/text_field.h"

#include "core/base/rect.h"
#include "media/pixels/blitter.h"
#include "media/text/font.h"
#include "ui/ui.h"

#include <algorithm>
#include <vector>

static constexpr i32 k_CaretWidth = 2;
static constexpr u32 k_Paper = 0xFFFFFF;
static constexpr u32 k_Ink = 0x000000;
static constexpr u32 k_Marker = 0xC56A31; // behind selected characters, which have the colour of the paper

// The text as the player sees it.
class ozu_TextField::Layout
{
public:
    // Copies the text, so a Layout fits one state of the field and is built anew in each call that
    // needs it. An asterisk replaces exactly one character, so places in the copy equal those in
    // the field; line ends stay, as the lines break there.
    explicit Layout(ozu_TextField& field)
        : m_font(field.GetFont())
        , m_text(field.m_text)
    {
        if (field.m_password)
            std::ranges::replace_if(
                m_text, [](char character) { return character != '\n'; }, '*');
        if (field.m_multiline)
            BreakLines(field.GetRoomWidth());
    }

    std::size_t GetLineCount() const { return m_lines.size(); }
    std::size_t GetBegin(std::size_t line) const { return line < m_lines.size() ? m_lines[line] : m_text.size(); }

    // The last place for the caret in that line: the blank or line end behind it leads to the next one.
    std::size_t GetEnd(std::size_t line) const { return GetBegin(line + 1) - (line + 1 < m_lines.size()); }

    std::size_t FindLine(std::size_t place) const
    {
        // m_lines begins with 0, so the bound lies at least one past the start. With begins 0, 3
        // and 7, place 3 gives 2 - 1 = 1: a begin belongs to the line it opens.
        return static_cast<std::size_t>(std::ranges::upper_bound(m_lines, place) - m_lines.begin()) - 1;
    }

    i32 GetWidth(std::size_t from, std::size_t to) const
    {
        POINT pen;
        const char* cursor = m_text.data() + from;
        if (m_font != nullptr)
            m_font->MeasureText(nullptr, &pen, nullptr, nullptr, &cursor, m_text.data() + to, false, false);
        return pen.x;
    }

    // How much of the text before a place fits into the width.
    std::size_t FindFirstFitting(std::size_t end, i32 width) const
    {
        std::size_t first = end;
        // With characters 10 wide, width 35 and end 8, runs of 10, 20 and 30 fit and 40 does not,
        // so the answer is 5. Where not even one fits, it is the end itself.
        while (first > 0 && GetWidth(first - 1, end) <= width)
            --first;
        return first;
    }

    void Draw(ozu_Surface& surface, RECT clip, POINT corner, std::size_t from, std::size_t to, u32 colour) const
    {
        if (m_font == nullptr)
            return;
        const std::string part = m_text.substr(from, to - from);
        RECT place { corner.x, corner.y, clip.right, corner.y + m_font->GetLineHeight() };
        m_font->DrawString(&surface, &place, &clip, part.c_str(), text_format::k_Left, colour, 0);
    }

private:
    void BreakLines(i32 width)
    {
        const char* cursor = m_text.data();
        const char* end = cursor + m_text.size();
        const RECT line { 0, 0, width, 0 };
        while (cursor != end && m_font != nullptr) {
            // A fresh copy for each line, so nothing written into it carries over to the next.
            RECT room = line;
            POINT pen;
            if (m_font->MeasureText(&room, &pen, nullptr, nullptr, &cursor, end, true, false) != result::k_Ok)
                return;
            // A closing line end opens one more, empty line: "ab\n" gives the begins 0 and 3, so
            // the caret can stand below the text.
            if (cursor != end || end[-1] == '\n')
                m_lines.push_back(static_cast<std::size_t>(cursor - m_text.data()));
        }
    }

    ozu_Font* m_font;
    std::string m_text;
    std::vector<std::size_t> m_lines { 0 }; // where each begins
};

i32 ozu_TextField::GetLineHeight()
{
    const ozu_Font* font = GetFont();
    // At least 1, since FindPlace and ScrollToCaret divide by it.
    return std::max(font != nullptr ? font->GetLineHeight() : static_cast<i32>(m_style.fontSize), 1);
}

// For a line, with the caret behind it.
i32 ozu_TextField::GetRoomWidth() const
{
    // A negative inset moves the text inward on both sides: width 100 and inset -4 leave 100 - 8 -
    // 2 = 90.
    return m_width + 2 * m_textInsetX - k_CaretWidth;
}

std::size_t ozu_TextField::FindPlace(POINT point)
{
    point.x += m_textInsetX;
    const Layout layout(*this);
    const i32 height = GetLineHeight();
    // Division rounds towards zero, so points above the box are shifted first: with height 16, y =
    // -1 and y = -16 both give -1, and y = -17 gives -2. A drag above the box thus reaches lines
    // that are scrolled out.
    const i32 row = static_cast<i32>(m_firstLine) + (point.y >= 0 ? point.y / height : (point.y + 1) / height - 1);
    const auto line = static_cast<std::size_t>(std::clamp(row, 0, static_cast<i32>(layout.GetLineCount()) - 1));

    const std::size_t first = std::max(layout.GetBegin(line), m_firstCharacter);
    const std::size_t end = layout.GetEnd(line);
    if (point.x < 0 && m_firstCharacter > 0)
        return m_firstCharacter - 1; // a drag to the left scrolls
    std::size_t place = first;
    // The caret goes behind a character once the point has passed its middle: with characters 10
    // wide, x = 14 gives one character and x = 16 gives two.
    while (place < end && layout.GetWidth(first, place) + layout.GetWidth(place, place + 1) / 2 < point.x)
        ++place;
    return place;
}

POINT ozu_TextField::GetCaretPoint()
{
    const Layout layout(*this);
    const std::size_t line = layout.FindLine(m_caret);
    const std::size_t first = std::max(layout.GetBegin(line), m_firstCharacter);
    return { layout.GetWidth(first, m_caret) - m_textInsetX,
        (static_cast<i32>(line) - static_cast<i32>(m_firstLine)) * GetLineHeight() };
}

// No further than needed, and without leaving room behind the end.
void ozu_TextField::ScrollToCaret()
{
    const Layout layout(*this);
    if (m_multiline) {
        const auto rows = static_cast<std::size_t>(std::max(m_height / GetLineHeight(), 1));
        const std::size_t line = layout.FindLine(m_caret);
        const std::size_t most = layout.GetLineCount() - std::min(rows, layout.GetLineCount());
        m_firstCharacter = 0;
        m_firstLine = std::clamp(std::min(m_firstLine, most), line + 1 - std::min(rows, line + 1), line);
        return;
    }
    const i32 width = GetRoomWidth();
    const std::size_t most = layout.FindFirstFitting(m_text.size(), width);
    m_firstLine = 0;
    // Characters do here what lines do above. When a deletion leaves 8 characters of which 5 fit,
    // most is 3, and a first character of 7 with the caret at 8 goes back to 3.
    m_firstCharacter = std::clamp(std::min(m_firstCharacter, most), layout.FindFirstFitting(m_caret, width), m_caret);
}

// On its pictures, where the layout has some, and on white paper otherwise.
void ozu_TextField::DrawBox(ozu_Surface& surface, const RECT& rect)
{
    ozu_Blitter& blitter = *g_pUI->GetBlitter();
    u32 ink = m_style.colour;
    if (DrawImageGroup(0, &surface, &rect, nullptr) == k_NothingToDraw) {
        blitter.Fill(&surface, &rect, k_Paper, 0);
        ink = k_Ink;
    }

    const Layout layout(*this);
    const bool focused = g_pFocusControl == this;
    const i32 height = GetLineHeight();
    const RECT room { rect.left - m_textInsetX, rect.top, rect.right + m_textInsetX, rect.bottom };
    POINT corner { room.left, room.top };
    for (std::size_t line = m_firstLine; line < layout.GetLineCount() && corner.y < room.bottom; ++line) {
        const std::size_t first = std::max(layout.GetBegin(line), m_firstCharacter);
        const std::size_t end = layout.GetBegin(line + 1);
        layout.Draw(surface, room, corner, first, end, ink);
        if (focused) {
            // Cuts the selection to this line: 15 to 25 on a line from 10 to 20 marks 15 to 20,
            // and a line outside the selection gets a width of 0.
            const std::size_t from = std::clamp(std::min(m_caret, m_anchor), first, end);
            const std::size_t to = std::clamp(std::max(m_caret, m_anchor), first, end);
            RECT marked { corner.x + layout.GetWidth(first, from), corner.y, corner.x + layout.GetWidth(first, to),
                corner.y + height };
            if (ozu_Rect::Clip(&marked, &room)) {
                blitter.Fill(&surface, &marked, k_Marker, 0);
                // The whole run is drawn again from the same corner, clipped to the marker, so the
                // characters keep their places whatever is selected.
                layout.Draw(surface, marked, corner, first, end, k_Paper);
            }
        }
        corner.y += height;
    }

    if (focused && m_caretShown) {
        const POINT caret = GetCaretPoint();
        RECT bar
            = ozu_Rect::Offset({ caret.x, caret.y, caret.x + k_CaretWidth, caret.y + height }, rect.left, rect.top);
        if (ozu_Rect::Clip(&bar, &rect))
            blitter.Fill(&surface, &bar, ink, 0);
    }
}
