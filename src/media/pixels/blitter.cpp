#include "media/pixels/blitter.h"

#include "media/pixels/row_ops.h"
#include "media/pixels/surface.h"

#include <algorithm>
#include <cstring>
#include <utility>
#include <vector>

namespace {

enum class Mode { None, Copy, Keyed, HalfBlend, HalfBlendKeyed, Alpha };

Mode FindMode(u32 flags)
{
    if (flags & blt::k_Copy)
        return Mode::Copy;
    if (flags & blt::k_ColourKey)
        return flags & blt::k_HalfBlend ? Mode::HalfBlendKeyed : Mode::Keyed;
    if (flags & blt::k_HalfBlend)
        return Mode::HalfBlend;
    return flags & blt::k_Alpha ? Mode::Alpha : Mode::None;
}

bool IsInverted(const RECT& rect)
{
    return rect.left > rect.right || rect.top > rect.bottom;
}

bool IsEmpty(const RECT& rect)
{
    return rect.left >= rect.right || rect.top >= rect.bottom;
}

i32 Width(const RECT& rect)
{
    return rect.right - rect.left;
}

i32 Height(const RECT& rect)
{
    return rect.bottom - rect.top;
}

RECT Intersect(const RECT& a, const RECT& b)
{
    return { std::max(a.left, b.left), std::max(a.top, b.top), std::min(a.right, b.right),
        std::min(a.bottom, b.bottom) };
}

RECT WholeOf(const ozu_Surface& surface)
{
    return { 0, 0, static_cast<i32>(surface.GetWidth()), static_cast<i32>(surface.GetHeight()) };
}

// One axis of a blit: cuts [first, last) of the source to what both surfaces have, and moves its place in the target
// along.
bool ClipAxis(i32* first, i32* last, i32 sourceSize, i32* place, i32 targetSize)
{
    const i64 shift = i64 { *place } - *first;
    const i64 begin = std::max<i64>({ *first, 0, -shift });
    const i64 end = std::min<i64>({ *last, sourceSize, targetSize - shift });
    if (begin >= end)
        return false;

    *first = static_cast<i32>(begin);
    *last = static_cast<i32>(end);
    *place = static_cast<i32>(begin + shift);
    return true;
}

// The rows of a rectangle while the blitter works on them. Takes a lock unless the caller holds one.
class Rows
{
public:
    Rows() = default;
    Rows(const Rows&) = delete;
    Rows& operator=(const Rows&) = delete;
    ~Rows() { Close(); }

    bool Open(ozu_Surface* surface, const RECT& rect)
    {
        m_surface = surface;
        m_rect = rect;
        m_pitch = surface->GetPitch();
        if (u8* bits = surface->GetLockedBits(); bits != nullptr) {
            m_pixels = bits + std::ptrdiff_t { rect.top } * m_pitch
                + rect.left * static_cast<i32>(surface->GetBytesPerPixel());
            return true;
        }
        if (surface->Lock(&rect, &m_locked) != result::k_Ok)
            return false;
        m_pixels = m_locked;
        return true;
    }

    bool Close()
    {
        u8* locked = std::exchange(m_locked, nullptr);
        return locked == nullptr || m_surface->Unlock(locked, &m_rect) == result::k_Ok;
    }

    // Work under the caller's lock has to be reported.
    void MarkWritten()
    {
        if (m_locked == nullptr)
            m_surface->MarkWritten(m_rect);
    }

    u8* operator[](i32 y) const { return m_pixels + std::ptrdiff_t { y } * m_pitch; }

    // Whether each row begins where the one above ends: then all are one long row.
    bool ArePacked() const { return m_surface == nullptr || m_pitch == GetRowBytes(); }

    bool Overlaps(const Rows& other) const
    {
        const auto [begin, end] = GetExtent();
        const auto [otherBegin, otherEnd] = other.GetExtent();
        return begin < otherEnd && otherBegin < end;
    }

    // Goes on with a copy of the pixels.
    void Detach()
    {
        const i32 rowBytes = GetRowBytes();
        m_copy.resize(static_cast<std::size_t>(rowBytes) * static_cast<std::size_t>(Height(m_rect)));
        for (i32 y = 0; y < Height(m_rect); ++y)
            std::memcpy(
                m_copy.data() + std::ptrdiff_t { y } * rowBytes, (*this)[y], static_cast<std::size_t>(rowBytes));
        m_pixels = m_copy.data();
        m_pitch = rowBytes;
    }

private:
    i32 GetRowBytes() const { return Width(m_rect) * static_cast<i32>(m_surface->GetBytesPerPixel()); }

    std::pair<const u8*, const u8*> GetExtent() const
    {
        const u8 *first = (*this)[0], *last = (*this)[Height(m_rect) - 1];
        return { std::min(first, last), std::max(first, last) + GetRowBytes() };
    }

    ozu_Surface* m_surface = nullptr;
    RECT m_rect;
    u8* m_pixels = nullptr;
    u8* m_locked = nullptr;
    i32 m_pitch = 0;
    std::vector<u8> m_copy;
};

// Draws one row in one mode, for both depths.
struct RowPainter
{
    Mode mode;
    std::size_t bytesPerPixel;
    u32 key;
    PixelFormat format;

    void Draw(u8* to, const u8* from, const u8* alpha, i32 width) const
    {
        const auto count = static_cast<std::size_t>(width);
        if (mode == Mode::Copy) {
            std::memcpy(to, from, count * bytesPerPixel);
        } else if (bytesPerPixel == 1) {
            row::CopyKeyed(to, from, count, static_cast<u8>(key));
        } else {
            Draw16(reinterpret_cast<u16*>(to), reinterpret_cast<const u16*>(from), alpha, count);
        }
    }

private:
    void Draw16(u16* to, const u16* from, const u8* alpha, std::size_t count) const
    {
        switch (mode) {
        case Mode::Keyed: return row::CopyKeyed(to, from, count, static_cast<u16>(key));
        case Mode::HalfBlend: return row::HalfBlend(to, from, count, format);
        case Mode::HalfBlendKeyed: return row::HalfBlendKeyed(to, from, count, static_cast<u16>(key), format);
        case Mode::Alpha: return row::AlphaBlend(to, from, alpha, count, format);
        case Mode::Copy:
        case Mode::None: return;
        }
    }
};

// Which modes an operation has; those of 8 bits are among them.
constexpr u32 Bit(Mode mode)
{
    return 1u << static_cast<u32>(mode);
}
constexpr u32 k_PlainModes = Bit(Mode::Copy) | Bit(Mode::Keyed);
constexpr u32 k_TileModes = k_PlainModes | Bit(Mode::Alpha);
constexpr u32 k_BltModes = k_TileModes | Bit(Mode::HalfBlend) | Bit(Mode::HalfBlendKeyed);

// Opens both surfaces and lets work(painter, target, source, alpha) draw. The rectangles lie inside their surfaces.
template <class Work>
i32 Transfer(ozu_Surface* to, const RECT& rect, ozu_Surface* from, const RECT& source, u32 flags, u32 modes, Work work)
{
    const u32 bytesPerPixel = to->GetBytesPerPixel();
    const Mode mode = FindMode(flags);
    if (bytesPerPixel == 1)
        modes &= k_PlainModes;
    if (bytesPerPixel < 1 || bytesPerPixel > 2 || !(modes & Bit(mode)))
        return result::k_Missing;

    ozu_Surface* alphaSurface = nullptr;
    if (mode == Mode::Alpha) {
        alphaSurface = from->GetAlphaSurface();
        if (alphaSurface == nullptr || alphaSurface->GetBytesPerPixel() != 1)
            return result::k_Missing;
        const RECT whole = WholeOf(*alphaSurface);
        if (source.right > whole.right || source.bottom > whole.bottom)
            return result::k_Missing;
    }

    // A surface that is drawn onto itself gets one lock around both rectangles.
    Rows both, target, picture, alpha;
    if (to == from) {
        const RECT around { std::min(rect.left, source.left), std::min(rect.top, source.top),
            std::max(rect.right, source.right), std::max(rect.bottom, source.bottom) };
        if (!both.Open(to, around))
            return ozu_Surface::k_LockFailed;
    }
    if (!target.Open(to, rect) || !picture.Open(from, source)
        || (alphaSurface != nullptr && !alpha.Open(alphaSurface, source)))
        return ozu_Surface::k_LockFailed;
    if (picture.Overlaps(target))
        picture.Detach();

    work(RowPainter { mode, bytesPerPixel, from->GetColourKey(), to->GetFormat() }, target, picture, alpha);
    target.MarkWritten();

    bool released = true;
    for (Rows* rows : { &alpha, &picture, &target, &both })
        released &= rows->Close();
    return released ? result::k_Ok : ozu_Surface::k_UnlockFailed;
}

// Opens one surface and lets work(target) draw.
template <class Work> i32 Paint(ozu_Surface* to, const RECT& rect, Work work)
{
    Rows target;
    if (!target.Open(to, rect))
        return ozu_Surface::k_LockFailed;
    work(target);
    target.MarkWritten();
    return target.Close() ? result::k_Ok : ozu_Surface::k_UnlockFailed;
}

bool AreUsable(const ozu_Surface* to, const RECT* rect, const ozu_Surface* from, const RECT* source)
{
    return to != nullptr && from != nullptr && to->GetBytesPerPixel() == from->GetBytesPerPixel() && rect != nullptr
        && !IsInverted(*rect) && source != nullptr && !IsInverted(*source);
}

// The nearest source row or column of each of count pixels. 8 bits round, 16 bits cut.
std::vector<i32> Sample(i32 size, i32 count, u32 bytesPerPixel)
{
    const double step = static_cast<double>(size) / count;
    const double bias = bytesPerPixel == 1 ? 0.5 : 0.0;
    std::vector<i32> samples(static_cast<std::size_t>(count));
    double position = 0;
    for (i32& sample : samples) {
        sample = std::min(static_cast<i32>(position + bias), size - 1);
        position += step;
    }
    return samples;
}

template <class Pixel> void Gather(u8* to, const u8* from, const std::vector<i32>& columns)
{
    auto* pixel = reinterpret_cast<Pixel*>(to);
    for (const i32 column : columns)
        *pixel++ = reinterpret_cast<const Pixel*>(from)[column];
}

} // namespace

i32 ozu_Blitter::Blt(ozu_Surface* to, i32 x, i32 y, ozu_Surface* from, const RECT* source, u32 flags)
{
    if (!AreUsable(to, source, from, source))
        return result::k_Missing;

    RECT part = *source;
    const RECT toWhole = WholeOf(*to), fromWhole = WholeOf(*from);
    if (!ClipAxis(&part.left, &part.right, fromWhole.right, &x, toWhole.right)
        || !ClipAxis(&part.top, &part.bottom, fromWhole.bottom, &y, toWhole.bottom))
        return result::k_Ok;

    const RECT rect { x, y, x + Width(part), y + Height(part) };
    return Transfer(to, rect, from, part, flags, k_BltModes,
        [&](const RowPainter& painter, const Rows& target, const Rows& picture, const Rows& alpha) {
            i32 width = Width(rect), height = Height(rect);
            if (target.ArePacked() && picture.ArePacked() && alpha.ArePacked())
                width *= std::exchange(height, 1);
            for (i32 row = 0; row < height; ++row)
                painter.Draw(target[row], picture[row], alpha[row], width);
        });
}

// The pattern starts at the top left of what is visible, whatever the offsets say: no caller moves it.
i32 ozu_Blitter::Tile(ozu_Surface* to, const RECT* rect, ozu_Surface* from, const RECT* source, i32 /*offsetX*/,
    i32 /*offsetY*/, u32 flags)
{
    if (!AreUsable(to, rect, from, source))
        return result::k_Missing;
    const RECT area = Intersect(*rect, WholeOf(*to));
    RECT tile = Intersect(*source, WholeOf(*from));
    if (IsEmpty(area) || IsEmpty(tile))
        return result::k_Ok;

    const i32 width = std::min(Width(tile), Width(area)), height = std::min(Height(tile), Height(area));
    tile.right = tile.left + width;
    tile.bottom = tile.top + height;
    return Transfer(to, area, from, tile, flags, k_TileModes,
        [&](const RowPainter& painter, const Rows& target, const Rows& picture, const Rows& alpha) {
            for (i32 row = 0; row < Height(area); ++row) {
                u8* pixels = target[row];
                for (i32 left = Width(area); left > 0; left -= width) {
                    painter.Draw(pixels, picture[row % height], alpha[row % height], std::min(left, width));
                    pixels += static_cast<std::size_t>(width) * painter.bytesPerPixel;
                }
            }
        });
}

i32 ozu_Blitter::Stretch(ozu_Surface* to, const RECT* rect, ozu_Surface* from, const RECT* source, u32 flags)
{
    if (!AreUsable(to, rect, from, source))
        return result::k_Missing;
    const RECT area = Intersect(*rect, WholeOf(*to)), part = Intersect(*source, WholeOf(*from));
    if (IsEmpty(area) || IsEmpty(part))
        return result::k_Ok;

    return Transfer(to, area, from, part, flags, k_PlainModes,
        [&](const RowPainter& painter, const Rows& target, const Rows& picture, const Rows&) {
            const auto bytesPerPixel = static_cast<u32>(painter.bytesPerPixel);
            const std::vector<i32> columns = Sample(Width(part), Width(area), bytesPerPixel);
            const std::vector<i32> rows = Sample(Height(part), Height(area), bytesPerPixel);
            std::vector<u8> stretched(columns.size() * bytesPerPixel);
            i32 current = -1;
            for (i32 row = 0; row < Height(area); ++row) {
                if (const i32 next = rows[static_cast<std::size_t>(row)]; next != current) {
                    (bytesPerPixel == 1 ? Gather<u8> : Gather<u16>)(stretched.data(), picture[next], columns);
                    current = next;
                }
                painter.Draw(target[row], stretched.data(), nullptr, Width(area));
            }
        });
}

i32 ozu_Blitter::Fill(ozu_Surface* to, const RECT* rect, u32 colour, u32 /*flags*/)
{
    if (to == nullptr || rect == nullptr || IsInverted(*rect))
        return result::k_Missing;
    const RECT area = Intersect(*rect, WholeOf(*to));
    if (IsEmpty(area))
        return result::k_Ok;

    const std::optional<u32> pixel = to->PackColour(colour, colour >> 8, colour >> 16);
    if (!pixel || to->GetBytesPerPixel() > 2)
        return result::k_Missing;

    return Paint(to, area, [&](const Rows& target) {
        for (i32 row = 0; row < Height(area); ++row) {
            if (to->GetBytesPerPixel() == 1)
                std::fill_n(target[row], Width(area), static_cast<u8>(*pixel));
            else
                std::fill_n(reinterpret_cast<u16*>(target[row]), Width(area), static_cast<u16>(*pixel));
        }
    });
}

namespace {

enum class Edge { Left, Top, Right, Bottom };

// Lightens and darkens pixels, or sets them to white and black where they are indices.
class Shader
{
public:
    Shader(const ozu_Surface& surface, bool sunken)
        : m_bytesPerPixel(surface.GetBytesPerPixel())
        , m_redShift(surface.GetFormat() == PixelFormat::Rgb555 ? 10 : 11)
        , m_greenMax(surface.GetFormat() == PixelFormat::Rgb555 ? 31 : 63)
        , m_sunken(sunken)
    { }

    void Draw(u8* row, i32 first, i32 last, Edge edge) const
    {
        const bool light = (edge == Edge::Left || edge == Edge::Top) != m_sunken;
        if (m_bytesPerPixel == 1) {
            std::fill(row + first, row + last, light ? 0xFF : 0x00);
            return;
        }
        const u32 strength = edge == Edge::Left || edge == Edge::Right ? 64 : 48;
        const u32 factor = light ? 128 + strength : 128 - strength;
        auto* pixels = reinterpret_cast<u16*>(row);
        std::transform(pixels + first, pixels + last, pixels + first, [&](u16 pixel) { return Shade(pixel, factor); });
    }

private:
    u16 Shade(u16 pixel, u32 factor) const
    {
        const u32 red = std::min((pixel >> m_redShift & 31) * factor >> 7, 31u);
        const u32 green = std::min((pixel >> 5 & m_greenMax) * factor >> 7, m_greenMax);
        const u32 blue = std::min((pixel & 31) * factor >> 7, 31u);
        return static_cast<u16>(red << m_redShift | green << 5 | blue);
    }

    u32 m_bytesPerPixel;
    u32 m_redShift;
    u32 m_greenMax;
    bool m_sunken;
};

} // namespace

// The two colours are not used: a frame is made of the pixels that are there.
i32 ozu_Blitter::Bevel(
    ozu_Surface* to, const RECT* clip, const RECT* frame, i32 thickness, u32 /*light*/, u32 /*dark*/, u32 flags)
{
    if (to == nullptr || clip == nullptr || IsInverted(*clip) || frame == nullptr || IsInverted(*frame))
        return result::k_Missing;
    const RECT visible = Intersect(Intersect(*clip, WholeOf(*to)), *frame);
    if (IsEmpty(visible))
        return result::k_Ok;
    const i64 width = i64 { frame->right } - frame->left, height = i64 { frame->bottom } - frame->top;
    const i64 edge = std::min<i64>({ thickness, width / 2, height / 2 });
    if (edge < 1)
        return result::k_Ok;
    if (to->GetBytesPerPixel() < 1 || to->GetBytesPerPixel() > 2 || !(flags & (blt::k_Raised | blt::k_Sunken)))
        return result::k_Missing;

    const Shader shader(*to, flags & blt::k_Sunken);
    return Paint(to, visible, [&](const Rows& target) {
        for (i32 y = visible.top; y < visible.bottom; ++y) {
            const i64 above = i64 { y } - frame->top, below = i64 { frame->bottom } - 1 - y;
            const i64 side = std::min({ above, below, edge }); // the corners belong to the top and the bottom
            const auto draw = [&](i64 first, i64 last, Edge part) {
                first = std::max<i64>(first, visible.left);
                last = std::min<i64>(last, visible.right);
                if (first < last)
                    shader.Draw(target[y - visible.top], static_cast<i32>(first - visible.left),
                        static_cast<i32>(last - visible.left), part);
            };
            draw(frame->left, frame->left + side, Edge::Left);
            if (above < edge)
                draw(frame->left + side, frame->right - side, Edge::Top);
            else if (below < edge)
                draw(frame->left + side, frame->right - side, Edge::Bottom);
            draw(frame->right - side, frame->right, Edge::Right);
        }
    });
}
