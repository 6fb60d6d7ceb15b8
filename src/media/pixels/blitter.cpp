/*
 * Copies, tiles, stretches and fills rectangles on surfaces of 8 or 16 bits per pixel. Blt, Tile
 * and Stretch check their arguments, cut the rectangles to the surfaces and pass Transfer a
 * function that walks the rows. Transfer settles the mode, opens the surfaces and gives that
 * function a RowPainter, which draws single rows; Fill goes through Paint instead. When nothing is
 * left after cutting, the result is k_Ok before the mode is even looked at. Nothing is remembered
 * between calls.
 */
#include "media/pixels/blitter.h"

#include "core/base/rect.h"
#include "media/pixels/row_ops.h"
#include "media/pixels/surface_rows.h"

#include <algorithm>
#include <cstring>
#include <utility>
#include <vector>

using namespace blt;

namespace {

// The position of a mode here is its bit number in the sets below, which has nothing to do with
// the values of the blt flags.
enum class Mode { None, Copy, Keyed, HalfBlend, HalfBlendKeyed, Alpha };

// Alpha counts only when neither the key nor the half blend is set: flags 2 + 16 give Keyed, while
// 2 + 4 give HalfBlendKeyed.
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

// One axis of a blit: cuts [first, last) of the source to what both surfaces have, and moves its place in the target
// along.
bool ClipAxis(i32* first, i32* last, i32 sourceSize, i32* place, i32 targetSize)
{
    // The shift from source to target stays fixed, so all limits can be compared in source
    // coordinates. For source 0 to 10 placed at -3 in a target of 5, the shift is -3, the source
    // becomes 3 to 8 and the place 0. The sums are done in 64 bits so that extreme coordinates
    // cannot overflow, and nothing is written back if no pixel remains.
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
            // memcpy needs separate memory, which is why Transfer detaches a picture that overlaps
            // its target before any row is drawn.
            std::memcpy(to, from, count * bytesPerPixel);
        } else if (bytesPerPixel == 1) {
            // At 8 bits Transfer lets through only Copy and Keyed, so whatever is not a copy must
            // be keyed.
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
        // Neither arrives here: Draw has dealt with Copy, and Transfer refuses None.
        case Mode::Copy:
        case Mode::None: return;
        }
    }
};

// Which modes an operation has; those of 8 bits are among them.
constexpr u32 Bit(Mode mode)
{
    // Keyed, at position 2, becomes 4.
    return 1u << static_cast<u32>(mode);
}
// Bit(Mode::None) is in none of these sets, so flags that name no mode are refused by the same
// test as an unsupported one.
constexpr u32 k_PlainModes = Bit(Mode::Copy) | Bit(Mode::Keyed);
constexpr u32 k_TileModes = k_PlainModes | Bit(Mode::Alpha);
constexpr u32 k_BltModes = k_TileModes | Bit(Mode::HalfBlend) | Bit(Mode::HalfBlendKeyed);

// Opens both surfaces and lets work(painter, target, source, alpha) draw. The rectangles lie inside their surfaces.
template <class Work>
i32 Transfer(ozu_Surface* to, const RECT& rect, ozu_Surface* from, const RECT& source, u32 flags, u32 modes, Work work)
{
    const u32 bytesPerPixel = to->GetBytesPerPixel();
    const Mode mode = FindMode(flags);
    // The caller's set is narrowed rather than replaced, so an operation never gains a mode at 8
    // bits.
    if (bytesPerPixel == 1)
        modes &= k_PlainModes;
    if (bytesPerPixel < 1 || bytesPerPixel > 2 || !(modes & Bit(mode)))
        return result::k_Missing;

    ozu_Surface* alphaSurface = nullptr;
    if (mode == Mode::Alpha) {
        alphaSurface = from->GetAlphaSurface();
        if (alphaSurface == nullptr || alphaSurface->GetBytesPerPixel() != 1)
            return result::k_Missing;
        // The alpha rows are opened with the source's own rectangle, so the alpha surface has to
        // reach at least as far right and down.
        const RECT whole = WholeOf(*alphaSurface);
        if (source.right > whole.right || source.bottom > whole.bottom)
            return result::k_Missing;
    }

    // A surface that is drawn onto itself gets one lock around both rectangles.
    SurfaceRows both, target, picture, alpha;
    if (to == from) {
        // Source 0 to 10 and target 5 to 20 on one axis give a lock from 0 to 20.
        const RECT around { std::min(rect.left, source.left), std::min(rect.top, source.top),
            std::max(rect.right, source.right), std::max(rect.bottom, source.bottom) };
        if (!both.Open(to, around))
            return ozu_Surface::k_LockFailed;
    }
    if (!target.Open(to, rect) || !picture.Open(from, source)
        || (alphaSurface != nullptr && !alpha.Open(alphaSurface, source)))
        return ozu_Surface::k_LockFailed;
    // Without this, rows already written would be read again as source further on.
    if (picture.Overlaps(target))
        picture.Detach();

    // The key belongs to the source and the pixel format to the target.
    work(RowPainter { mode, bytesPerPixel, from->GetColourKey(), to->GetFormat() }, target, picture, alpha);
    target.MarkWritten();

    bool released = true;
    // The rows are closed in the reverse order of opening, the surrounding lock last. The &= does
    // not stop at a failure, so every one is closed.
    for (SurfaceRows* rows : { &alpha, &picture, &target, &both })
        released &= rows->Close();
    return released ? result::k_Ok : ozu_Surface::k_UnlockFailed;
}

bool AreUsable(const ozu_Surface* to, const RECT* rect, const ozu_Surface* from, const RECT* source)
{
    // The pixel sizes must match because no row function converts between depths. Blt has no
    // target rectangle and passes its source for both.
    return to != nullptr && from != nullptr && to->GetBytesPerPixel() == from->GetBytesPerPixel() && rect != nullptr
        && !IsInverted(*rect) && source != nullptr && !IsInverted(*source);
}

// The nearest source row or column of each of count pixels. 8 bits round, 16 bits cut.
std::vector<i32> Sample(i32 size, i32 count, u32 bytesPerPixel)
{
    // The count must not be 0; Stretch returns early for an empty area.
    const double step = static_cast<double>(size) / count;
    const double bias = bytesPerPixel == 1 ? 0.5 : 0.0;
    std::vector<i32> samples(static_cast<std::size_t>(count));
    double position = 0;
    for (i32& sample : samples) {
        // Stretching 3 to 6 gives 0 0 1 1 2 2 at 16 bits. At 8 bits the bias makes it 0 1 1 2 2 3,
        // and the limit turns the last into 2, the final source pixel.
        sample = std::min(static_cast<i32>(position + bias), size - 1);
        position += step;
    }
    return samples;
}

template <class Pixel> void Gather(u8* to, const u8* from, const std::vector<i32>& columns)
{
    // Scales one row sideways; the columns count from the left edge of the opened source
    // rectangle.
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
    // ClipAxis also moves x and y, so a source cut at its left or top still lands where it would
    // have without the cut.
    if (!ClipAxis(&part.left, &part.right, fromWhole.right, &x, toWhole.right)
        || !ClipAxis(&part.top, &part.bottom, fromWhole.bottom, &y, toWhole.bottom))
        return result::k_Ok;

    const RECT rect { x, y, x + Width(part), y + Height(part) };
    return Transfer(to, rect, from, part, flags, k_BltModes,
        [&](const RowPainter& painter, const SurfaceRows& target, const SurfaceRows& picture,
            const SurfaceRows& alpha) {
            i32 width = Width(rect), height = Height(rect);
            // When the rows follow each other without gaps the whole block is drawn as a single
            // row: 64 by 64 becomes one row of 4096. The exchange sets the height to 1 and yields
            // the old one as the factor.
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
    if (ozu_Rect::IsEmpty(area) || ozu_Rect::IsEmpty(tile))
        return result::k_Ok;

    // No more of the tile is opened than the area can show. The cut width is also the step to the
    // next repetition, which is harmless because a cut tile already fills the area.
    const i32 width = std::min(Width(tile), Width(area)), height = std::min(Height(tile), Height(area));
    tile.right = tile.left + width;
    tile.bottom = tile.top + height;
    return Transfer(to, area, from, tile, flags, k_TileModes,
        [&](const RowPainter& painter, const SurfaceRows& target, const SurfaceRows& picture,
            const SurfaceRows& alpha) {
            for (i32 row = 0; row < Height(area); ++row) {
                u8* pixels = target[row];
                // An area 100 wide with a tile of 32 is drawn as 32, 32, 32 and 4.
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
    if (ozu_Rect::IsEmpty(area) || ozu_Rect::IsEmpty(part))
        return result::k_Ok;

    // Only the plain modes are offered, since the stretched row has no alpha row beside it. Pixels
    // are picked, not mixed, so those of the colour key keep their exact value and Keyed still
    // works.
    return Transfer(to, area, from, part, flags, k_PlainModes,
        [&](const RowPainter& painter, const SurfaceRows& target, const SurfaceRows& picture, const SurfaceRows&) {
            const auto bytesPerPixel = static_cast<u32>(painter.bytesPerPixel);
            const std::vector<i32> columns = Sample(Width(part), Width(area), bytesPerPixel);
            const std::vector<i32> rows = Sample(Height(part), Height(area), bytesPerPixel);
            std::vector<u8> stretched(columns.size() * bytesPerPixel);
            // No source row has the number -1, so the first pass always fills the buffer.
            i32 current = -1;
            for (i32 row = 0; row < Height(area); ++row) {
                // When enlarging, neighbouring target rows often share a source row, and the
                // buffer is then used again: rows 0 0 1 1 need two gathers, not four.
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
    if (ozu_Rect::IsEmpty(area))
        return result::k_Ok;

    // The lowest byte of the colour is red, hence the shifts for green and blue. A surface that
    // yields no pixel value for it is refused.
    const std::optional<u32> pixel = to->PackColour(colour, colour >> 8, colour >> 16);
    if (!pixel || to->GetBytesPerPixel() > 2)
        return result::k_Missing;

    return Paint(to, area, [&](const SurfaceRows& target) {
        // The rows count from the top left of the area, not of the surface.
        for (i32 row = 0; row < Height(area); ++row) {
            if (to->GetBytesPerPixel() == 1)
                std::fill_n(target[row], Width(area), static_cast<u8>(*pixel));
            else
                std::fill_n(reinterpret_cast<u16*>(target[row]), Width(area), static_cast<u16>(*pixel));
        }
    });
}
