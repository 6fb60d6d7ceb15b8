/*
 * Draws a raised or sunken frame by changing the brightness of the pixels already there. Bevel
 * goes through the visible rows once, splits each into a left, a middle and a right span, and lets
 * Shader treat them. The spans of a row do not overlap, so no pixel is shaded twice, which at 16
 * bits would show as a wrong tone.
 */
#include "core/base/rect.h"
#include "media/pixels/blitter.h"
#include "media/pixels/surface_rows.h"

#include <algorithm>

using namespace blt;

namespace {

enum class Edge { Left, Top, Right, Bottom };

// Lightens and darkens pixels, or sets them to white and black where they are indices.
class Shader
{
public:
    // Rgb555 has red from bit 10 and 5 bits of green; otherwise the layout is taken as red from
    // bit 11 with 6 bits of green. An 8 bit surface never uses these values.
    Shader(const ozu_Surface& surface, bool sunken)
        : m_bytesPerPixel(surface.GetBytesPerPixel())
        , m_redShift(surface.GetFormat() == PixelFormat::Rgb555 ? 10 : 11)
        , m_greenMax(surface.GetFormat() == PixelFormat::Rgb555 ? 31 : 63)
        , m_sunken(sunken)
    { }

    void Draw(u8* row, i32 first, i32 last, Edge edge) const
    {
        // Raised frames are light at the left and top; sunken swaps both pairs.
        const bool light = (edge == Edge::Left || edge == Edge::Top) != m_sunken;
        if (m_bytesPerPixel == 1) {
            std::fill(row + first, row + last, light ? 0xFF : 0x00);
            return;
        }
        const u32 strength = edge == Edge::Left || edge == Edge::Right ? 64 : 48;
        // In 128ths: the sides get 192 or 64, the top and bottom 176 or 80, so that edges of the
        // same kind still differ where they meet.
        const u32 factor = light ? 128 + strength : 128 - strength;
        auto* pixels = reinterpret_cast<u16*>(row);
        std::transform(pixels + first, pixels + last, pixels + first, [&](u16 pixel) { return Shade(pixel, factor); });
    }

private:
    u16 Shade(u16 pixel, u32 factor) const
    {
        // A red of 20 with factor 192 becomes 30. A 25 would become 37 and is held at 31, or it
        // would spill into the neighbouring bits.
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
    if (ozu_Rect::IsEmpty(visible))
        return result::k_Ok;
    const i64 width = i64 { frame->right } - frame->left, height = i64 { frame->bottom } - frame->top;
    // At most half the frame, so opposite edges never meet: a thickness of 5 in a frame of 10 by 7
    // gives 3.
    const i64 edge = std::min<i64>({ thickness, width / 2, height / 2 });
    if (edge < 1)
        return result::k_Ok;
    if (to->GetBytesPerPixel() < 1 || to->GetBytesPerPixel() > 2 || !(flags & (blt::k_Raised | blt::k_Sunken)))
        return result::k_Missing;

    // Sunken wins when both flags are set.
    const Shader shader(*to, flags & blt::k_Sunken);
    return Paint(to, visible, [&](const SurfaceRows& target) {
        for (i32 y = visible.top; y < visible.bottom; ++y) {
            const i64 above = i64 { y } - frame->top, below = i64 { frame->bottom } - 1 - y;
            // This makes the slanted corners. In a frame 20 wide with edge 3, row 0 is all top,
            // row 1 has 1 pixel of left, 18 of top and 1 of right, and from row 3 on the sides are
            // 3 wide.
            const i64 side = std::min({ above, below, edge }); // the corners belong to the top and the bottom
            const auto draw = [&](i64 first, i64 last, Edge part) {
                // The spans are in surface coordinates and get cut to what is visible, then
                // counted from its left edge, where the opened rows begin.
                first = std::max<i64>(first, visible.left);
                last = std::min<i64>(last, visible.right);
                if (first < last)
                    shader.Draw(target[y - visible.top], static_cast<i32>(first - visible.left),
                        static_cast<i32>(last - visible.left), part);
            };
            draw(frame->left, frame->left + side, Edge::Left);
            // A row cannot be near both edges, as the edge is at most half the height. Rows near
            // neither keep their middle as it is.
            if (above < edge)
                draw(frame->left + side, frame->right - side, Edge::Top);
            else if (below < edge)
                draw(frame->left + side, frame->right - side, Edge::Bottom);
            draw(frame->right - side, frame->right, Edge::Right);
        }
    });
}
