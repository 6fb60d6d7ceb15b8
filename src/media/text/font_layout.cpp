// Breaks text into lines, measures and draws them.
#include "media/text/font.h"

#include "core/base/rect.h"
#include "media/pixels/surface.h"
#include "media/devices.h"
#include "media/text/text_base.h"

#include <algorithm>
#include <cstring>
#include <mutex>

static constexpr std::size_t k_MostText = 4096;

// The loading screen draws beside the main thread. Taken after the lock of a surface, and nothing is waited for while
// it is held.
static std::mutex g_TextLock;

// Texts come with line ends of either kind. They take no room.
static bool IsLineEnd(char character)
{
    return character == '\n' || character == '\r';
}

// What of a text is still to come, and where its next line must end.
struct ozu_Font::Line
{
    const char* begin;
    const char* end;
    i32 left = 0, right = 0;
    bool wrap = false;
    bool breakWords = false; // a word that is longer than the line
    bool charWrap = false;   // any word
};

// Draws on the rows of a locked surface of 16 bits.
class ozu_Font::Painter
{
public:
    Painter(ozu_Surface& surface, u8* pixels, const RECT& clip, u32 colour, i32 underline)
        : m_pixels(pixels)
        , m_pitch(surface.GetPitch())
        , m_clip(clip)
        , m_mask(surface.GetFormat() == PixelFormat::Rgb555 ? 0x03E07C1F : 0x07E0F81F)
        , m_colour(
              static_cast<u16>(surface.PackColour(colour & 0xFF, colour >> 8 & 0xFF, colour >> 16 & 0xFF).value_or(0)))
        , m_underline(underline)
    { }

    void DrawUnderline(POINT pen, i32 width)
    {
        if (m_underline <= 0)
            return;
        const RECT bar = Cut({ pen.x, pen.y + m_underline, pen.x + width, pen.y + 2 * m_underline });
        for (i32 y = bar.top; y < bar.bottom && bar.left < bar.right; ++y)
            std::fill(GetRow(y) + bar.left, GetRow(y) + bar.right, m_colour);
    }

    void Draw(const Glyph& glyph, const u8* picture, POINT pen)
    {
        const RECT place { pen.x + glyph.left, pen.y + glyph.top, pen.x + glyph.left + glyph.width,
            pen.y + glyph.top + glyph.height };
        const RECT part = Cut(place);
        for (i32 y = part.top; y < part.bottom; ++y) {
            const u8* opacity = picture + (y - place.top) * glyph.width + (part.left - place.left);
            u16* row = GetRow(y);
            for (i32 x = part.left; x < part.right; ++x)
                row[x] = Mix(row[x], *opacity++);
        }
    }

    const RECT& GetWritten() const { return m_written; }

private:
    u16* GetRow(i32 y) const { return reinterpret_cast<u16*>(m_pixels + std::ptrdiff_t { y } * m_pitch); }

    // What of a rectangle may be drawn; counts as written.
    RECT Cut(const RECT& rect)
    {
        const RECT part { std::max(rect.left, m_clip.left), std::max(rect.top, m_clip.top),
            std::min(rect.right, m_clip.right), std::min(rect.bottom, m_clip.bottom) };
        if (!ozu_Rect::IsEmpty(part))
            ozu_Rect::Union(&m_written, &m_written, &part);
        return part;
    }

    // Green goes into the upper half of a double word, so that no channel runs into its neighbour.
    u32 Spread(u32 pixel) const { return (pixel | pixel << 16) & m_mask; }

    u16 Mix(u16 pixel, u8 opacity) const
    {
        if (opacity == 0)
            return pixel;
        if (opacity == 255)
            return m_colour;
        const u32 weight = opacity >> 3;
        const u32 mixed = (Spread(pixel) * (32 - weight) + Spread(m_colour) * weight) >> 5 & m_mask;
        return static_cast<u16>(mixed | mixed >> 16);
    }

    u8* m_pixels;
    i32 m_pitch;
    RECT m_clip;
    u32 m_mask;
    u16 m_colour;
    i32 m_underline;
    RECT m_written;
};

// ---- lines ----------------------------------------------------------------------------------------------------

i32 ozu_Font::GetAdvance(char character, i32 lineWidth) const
{
    if (IsLineEnd(character))
        return 0;
    if (character == '\t')
        return m_tabWidth > 0 ? m_tabWidth - lineWidth % m_tabWidth : 0;
    return GetGlyph(character).advance;
}

// Behind the line's last character. A line takes at least one.
const char* ozu_Font::FindLineEnd(const Line& line) const
{
    if (!line.wrap)
        return line.end;

    i32 width = 0;
    const char* breakAt = nullptr; // behind the last blank
    for (const char* c = line.begin; c != line.end; ++c) {
        if (*c == '\n')
            return c + 1;
        if (*c == ' ' || *c == '\t')
            breakAt = c + 1;
        width += GetAdvance(*c, width);
        if (line.left + width <= line.right)
            continue;
        if (breakAt != nullptr && !line.charWrap)
            return breakAt;
        if (line.breakWords)
            return std::max(c, line.begin + 1);
    }
    return line.end;
}

// One line from the pen on; without a painter it is only measured. Moves pen and cursor to its end.
i32 ozu_Font::LayoutRun(const Line& line, Painter* painter, POINT* pen, const char** cursor) const
{
    const i32 begin = pen->x;
    const char* end = FindLineEnd(line);
    for (const char* c = line.begin; c != end; ++c) {
        if (IsLineEnd(*c)) {
            if (*c == '\n' && line.wrap && painter != nullptr)
                pen->x = begin;
            continue;
        }
        const Glyph& glyph = GetGlyph(*c);
        if (!glyph.loaded)
            return result::k_Failed;
        const i32 advance = GetAdvance(*c, pen->x - begin);
        if (painter != nullptr) {
            painter->DrawUnderline(*pen, advance);
            painter->Draw(glyph, m_pictures.data() + glyph.picture, *pen);
        }
        pen->x += advance;
    }
    *cursor = end;
    return result::k_Ok;
}

i32 ozu_Font::MeasureText(
    RECT* rect, POINT* pen, i32* top, i32* bottom, const char** cursor, const char* end, bool breakWords, bool charWrap)
{
    const std::scoped_lock lock(g_TextLock);
    Line line { *cursor, end };
    if (rect != nullptr)
        line = { *cursor, end, pen->x, rect->right, true, breakWords, charWrap };
    const i32 result = LayoutRun(line, nullptr, pen, cursor);

    i32 highest = 0, lowest = 0;
    for (const char* c = line.begin; c != *cursor; ++c) {
        if (IsLineEnd(*c))
            continue;
        highest = std::min(highest, GetGlyph(*c).top);
        lowest = std::max(lowest, GetGlyph(*c).top + GetGlyph(*c).height);
    }
    if (top != nullptr)
        *top = highest;
    if (bottom != nullptr)
        *bottom = lowest;
    return result;
}

i32 ozu_Font::GetStringWidth(const char* text)
{
    POINT pen;
    if (text != nullptr)
        MeasureText(nullptr, &pen, nullptr, nullptr, &text, text + std::strlen(text), false, false);
    return pen.x;
}

// ---- drawing --------------------------------------------------------------------------------------------------

i32 ozu_Font::DrawString(
    ozu_Surface* surface, RECT* rect, RECT* clip, const char* text, u32 flags, u32 colour, i32 underline)
{
    if (surface == nullptr)
        surface = g_Devices.screen;
    if (text == nullptr || surface == nullptr)
        return result::k_Ok;
    if (surface->GetBitsPerPixel() != 16)
        return result::k_Missing;

    // With a clip a text may begin beyond the edge, as a scrolled one does. Without one it moves inside.
    const RECT whole { 0, 0, static_cast<i32>(surface->GetWidth()), static_cast<i32>(surface->GetHeight()) };
    const RECT textArea = surface->GetTextArea();
    RECT wholeRect = textArea, wholeClip = whole;
    if (rect == nullptr)
        rect = &wholeRect;
    else if (clip == nullptr && !ozu_Rect::Clip(rect, &textArea))
        return result::k_Ok;
    if (clip == nullptr)
        clip = &wholeClip;
    if (!ozu_Rect::Clip(clip, &whole) || !ozu_Rect::Overlap(*rect, *clip))
        return result::k_Ok;

    // Whoever calls may hold the lock already.
    u8* pixels = surface->GetLockedBits();
    u8* locked = nullptr;
    if (pixels == nullptr) {
        if (surface->Lock(nullptr, &locked) != result::k_Ok)
            return ozu_Surface::k_LockFailed;
        pixels = locked;
    }

    Painter painter(*surface, pixels, *clip, colour, underline);
    const i32 result = DrawLines(painter, *rect, { text, strnlen(text, k_MostText) }, flags);
    surface->MarkWritten(painter.GetWritten());
    if (locked != nullptr && surface->Unlock(locked, nullptr) != result::k_Ok)
        return ozu_Surface::k_UnlockFailed;
    return result;
}

i32 ozu_Font::DrawLines(Painter& painter, const RECT& rect, std::string_view text, u32 flags)
{
    using namespace text_format;
    const std::scoped_lock lock(g_TextLock);
    const bool wrap = (flags & k_WordWrap) != 0 && rect.right - rect.left >= 2;
    Line line { text.data(), text.data() + text.size(), rect.left, rect.right, wrap, wrap };

    m_end = { rect.left, rect.top + m_ascent };
    if (flags & k_VertCenter) {
        i32 lines = 0;
        for (Line next = line; lines == 0 || next.begin != next.end; ++lines)
            next.begin = FindLineEnd(next);
        // Shifted, not divided: on a part of a surface the text may begin above it.
        m_end.y = m_ascent + ((rect.top + rect.bottom - lines * m_lineSpacing) >> 1);
    }

    const bool left = flags == 0 || flags & k_Left;
    if (!left && !(flags & (k_Right | k_Center)))
        return result::k_Ok;

    for (; line.begin != line.end; m_end.y += m_lineSpacing) {
        m_end.x = rect.left;
        if (!left) {
            const char* next;
            if (const i32 result = LayoutRun(line, nullptr, &m_end, &next); result != result::k_Ok)
                return result;
            i32 free = rect.right - m_end.x;
            // Nobody sees the blanks at which a line broke.
            for (const char* c = next; next != line.end && c != line.begin && c[-1] == ' '; --c)
                free += GetGlyph(' ').advance;
            m_end.x = rect.left + (flags & k_Right ? free : free / 2);
        }
        if (const i32 result = LayoutRun(line, &painter, &m_end, &line.begin); result != result::k_Ok)
            return result;
    }
    return result::k_Ok;
}

// ---- settings -------------------------------------------------------------------------------------------------

i32 ozu_Font::SetLineSpacing(i32 spacing)
{
    const std::scoped_lock lock(g_TextLock);
    return std::exchange(m_lineSpacing, spacing);
}

i32 ozu_Font::SetTabWidth(i32 width)
{
    const std::scoped_lock lock(g_TextLock);
    return std::exchange(m_tabWidth, width);
}

bool ozu_Font::GetEndPosition(POINT* position) const
{
    if (position == nullptr)
        return false;
    const std::scoped_lock lock(g_TextLock);
    *position = m_end;
    return true;
}
