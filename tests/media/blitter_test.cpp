/*
 * Compares what ozu_Blitter draws with a slow model that works out one pixel at a time. A test
 * hands Compare the flags to try and a function that picks random arguments, stores the call to
 * make in draw and returns the rule for the wanted pixels. CompareOne builds the wanted picture
 * with that rule and only then calls draw, because the rule reads the target as it was before.
 * Whole buffers are compared, so stray writes show too. The later tests use fixed values for
 * packing, blending, extreme rectangles and refusals.
 */
#include "media/pixels/blitter.h"
#include "media/pixels/surface.h"

#include <gtest/gtest.h>

#include <functional>
#include <limits>
#include <random>

namespace {

// A surface over a buffer whose rows have a gap, so that every byte outside the picture is seen too.
class Canvas
{
public:
    // The pitch is rounded down to an even number, which keeps 16-bit rows aligned and leaves a
    // gap of 5 or 6 bytes: 7 pixels of 8 bits give 7 + 6 = 13, thus 12. The buffer starts as
    // zeros, which later tests take as the untouched state.
    Canvas(u32 width, u32 height, u32 bitsPerPixel, PixelFormat format = PixelFormat::Rgb555)
        : m_pitch(static_cast<i32>(width * bitsPerPixel / 8 + 6) / 2 * 2)
        , m_bytes(static_cast<std::size_t>(m_pitch) * height)
        , m_surface(width, height, bitsPerPixel, m_pitch, m_bytes.data(), format)
    { }

    // Gives the surface in place of the canvas's own address, so that &canvas can be passed
    // straight to the blitter.
    ozu_Surface* operator&() { return &m_surface; }
    ozu_Surface* operator->() { return &m_surface; }

    // About a quarter of the pixels are set to one of the given values, as random 16-bit pixels
    // would hardly ever hit the colour key. On 8 bits the value is cut, so 0xFFFF becomes 0xFF.
    void Scribble(std::mt19937& random, std::initializer_list<u32> often)
    {
        for (u8& byte : m_bytes)
            byte = static_cast<u8>(random());
        for (u32 y = 0; y < m_surface.GetHeight(); ++y) {
            for (u32 x = 0; x < m_surface.GetWidth(); ++x) {
                if (random() % 4 == 0)
                    Set(x, y, often.begin()[random() % often.size()]);
            }
        }
    }

    // Anything but one byte per pixel is taken as 16 bits, so a 24-bit canvas can be examined only
    // through Bytes().
    u32 Get(i64 x, i64 y) const
    {
        return m_surface.GetBytesPerPixel() == 1 ? *At(x, y) : *reinterpret_cast<const u16*>(At(x, y));
    }
    void Set(i64 x, i64 y, u32 pixel)
    {
        if (m_surface.GetBytesPerPixel() == 1)
            *At(x, y) = static_cast<u8>(pixel);
        else
            *reinterpret_cast<u16*>(At(x, y)) = static_cast<u16>(pixel);
    }

    // Assign only vectors of the same size: the surface keeps a pointer into this buffer, and a
    // reallocation would leave it dangling.
    std::vector<u8>& Bytes() { return m_bytes; }

private:
    struct Surface : ozu_Surface
    {
        Surface(u32 width, u32 height, u32 bitsPerPixel, i32 pitch, void* buffer, PixelFormat format)
            : ozu_Surface(&result, width, height, bitsPerPixel, pitch, buffer)
        {
            m_nFormat = format;
        }
        i32 result = 0;
    };

    u8* At(i64 x, i64 y) const
    {
        return m_surface.GetBits() + y * m_pitch + x * static_cast<i64>(m_surface.GetBytesPerPixel());
    }

    // The order of these members matters: m_surface is constructed last because it takes the pitch
    // and the buffer's address.
    i32 m_pitch;
    std::vector<u8> m_bytes;
    Surface m_surface;
};

constexpr u32 k_Key = 0x1234;

// One pixel as the arithmetic has it: channel by channel in 32-bit words.
u32 Blend(u32 s, u32 d, u32 t, PixelFormat format)
{
    // t is the share of d in 32nds. Red and blue fit in one word because the five fraction bits of
    // red stay above blue and are masked off. The difference may wrap, but the sum is right again
    // modulo 2^32. With s = 0x7FFF, d = 0 and t = 16, 0x7C1F is halved to 0x3E0F and masked to
    // 0x3C0F, which is 15 in both channels.
    const u32 redBlue = format == PixelFormat::Rgb555 ? 0x7C1F : 0xF81F;
    const u32 green = format == PixelFormat::Rgb555 ? 0x03E0 : 0x07E0;
    const u32 rb = (((s & redBlue) << 5) + t * ((d & redBlue) - (s & redBlue))) >> 5 & redBlue;
    // The wider mask serves Rgb555 too: a mix never exceeds the larger of its inputs, so bit 10
    // stays clear there.
    const u32 g = (((s & green) << 5) + t * ((d & green) - (s & green))) >> 5 & 0x07E0;
    return rb | g;
}

// Where flags are combined, copy wins over the colour key and the key over half blending; alpha is
// used only when none of them is set.
u32 Combine(u32 s, u32 d, u32 alpha, u32 flags, bool wide, PixelFormat format)
{
    const u32 key = wide ? k_Key : k_Key & 0xFF;
    if (flags & blt::k_Copy)
        return s;
    if (flags & blt::k_ColourKey)
        return s == key ? d : flags & blt::k_HalfBlend ? Blend(s, d, 16, format) : s;
    if (flags & blt::k_HalfBlend)
        return Blend(s, d, 16, format);
    // The 256 alpha values make 32 steps: 128 gives 127 >> 3 = 15. From 248 up the source is taken
    // alone, and up to 7 the target alone, although the formula with t = 31 would still mix in
    // 1/32 of the source.
    const u32 t = (255 - alpha) >> 3;
    return t == 0 ? s : t == 31 ? d : Blend(s, d, t, format);
}

class BlitterTest : public testing::Test
{
protected:
    i32 Number(i32 low, i32 high) { return std::uniform_int_distribution<i32>(low, high)(random); }
    // The result may be empty or lie partly or wholly outside the surface, but it is never
    // inverted; the refusal test covers that.
    RECT Rectangle(i32 width, i32 height)
    {
        const i32 left = Number(-9, width), top = Number(-9, height);
        return { left, top, left + Number(0, width + 9), top + Number(0, height + 9) };
    }

    // Calls draw and expect(x, y) with random surfaces; expect returns what the pixel has to be afterwards.
    struct Scene
    {
        Canvas& to;
        Canvas& from;
        Canvas& alpha;
        u32 flags;
        PixelFormat format;

        // Alpha is looked up at the source's position. The target is read at the time of the call,
        // so the answer is right only until draw has run.
        u32 Mix(i64 fromX, i64 fromY, i64 toX, i64 toY) const
        {
            return Combine(from.Get(fromX, fromY), to.Get(toX, toY), alpha.Get(fromX, fromY), flags,
                to->GetBytesPerPixel() == 2, format);
        }
    };
    using Expected = std::function<std::optional<u32>(i32 x, i32 y)>; // nothing: as it was
    using Case = std::function<Expected(const Scene& scene, std::function<i32()>& draw)>;

    void Compare(std::initializer_list<u32> wideFlags, std::initializer_list<u32> narrowFlags, const Case& next)
    {
        for (const u32 bits : { 8, 16 }) {
            for (const PixelFormat format : { PixelFormat::Rgb555, PixelFormat::Rgb565 }) {
                for (const u32 flags : bits == 8 ? narrowFlags : wideFlags) {
                    for (i32 round = 0; round < 150; ++round)
                        ASSERT_NO_FATAL_FAILURE(CompareOne(bits, format, flags, next))
                            << bits << " bits, format " << static_cast<u32>(format) << ", flags " << flags;
                }
            }
        }
    }

    void CompareOne(u32 bits, PixelFormat format, u32 flags, const Case& next)
    {
        Canvas to(Number(1, 90), Number(1, 20), bits, format);
        // The source keeps the default format whatever the target has, so the target's format
        // alone must decide how pixels are mixed.
        Canvas from(Number(1, 90), Number(1, 20), bits);
        Canvas alpha(from->GetWidth(), from->GetHeight(), 8);
        to.Scribble(random, { 0, 0xFFFF });
        from.Scribble(random, { k_Key, 0, 0xFFFF });
        // 7 and 8, and likewise 247 and 248, lie on the two sides of the steps where Combine turns
        // to one surface alone.
        alpha.Scribble(random, { 0, 7, 8, 247, 248, 255 });
        // Bits above the pixel's own must not matter, so the key is given with some of them set.
        from->SetColourKey(0xABCD0000 | k_Key);
        from->SetAlphaSurface(&alpha);

        std::function<i32()> draw;
        const Expected expected = next({ to, from, alpha, flags, format }, draw);
        Canvas wanted(to->GetWidth(), to->GetHeight(), bits);
        wanted.Bytes() = to.Bytes();
        for (i32 y = 0; y < static_cast<i32>(to->GetHeight()); ++y) {
            for (i32 x = 0; x < static_cast<i32>(to->GetWidth()); ++x) {
                if (const auto pixel = expected(x, y))
                    wanted.Set(x, y, *pixel);
            }
        }
        ASSERT_EQ(draw(), 0);
        ASSERT_EQ(to.Bytes(), wanted.Bytes());
        EXPECT_EQ(to->GetLockedBits(), nullptr);
        EXPECT_EQ(from->GetLockedBits(), nullptr);
        EXPECT_EQ(alpha->GetLockedBits(), nullptr);
    }

    // The seed is fixed and each test has its own fixture, so a test draws the same numbers
    // whether it runs alone or with others.
    std::mt19937 random { 20 };
    ozu_Blitter blitter;
};

// Right and bottom lie outside. A rectangle whose right is not beyond its left contains nothing,
// so what Visible returns for a hidden one can be used here unchecked.
bool Contains(const RECT& rect, i32 x, i32 y)
{
    return x >= rect.left && x < rect.right && y >= rect.top && y < rect.bottom;
}

RECT Visible(const RECT& rect, Canvas& canvas)
{
    return { std::max(rect.left, 0), std::max(rect.top, 0), std::min(rect.right, static_cast<i32>(canvas->GetWidth())),
        std::min(rect.bottom, static_cast<i32>(canvas->GetHeight())) };
}

} // namespace

TEST_F(BlitterTest, BltMatchesTheArithmeticPixelByPixel)
{
    Compare({ 1, 2, 4, 16, 1 | 2 | 4 | 16, 2 | 4, 2 | 16, 4 | 16, 2 | 8 }, { 1, 2, 1 | 4, 2 | 16 },
        [this](const Scene& scene, std::function<i32()>& draw) -> Expected {
            const RECT source
                = Rectangle(static_cast<i32>(scene.from->GetWidth()), static_cast<i32>(scene.from->GetHeight()));
            const i32 x = Number(-20, 90), y = Number(-9, 20);
            // Both lambdas outlive this call, and scene is a temporary of CompareOne, so they
            // capture by copy. The copied Scene still refers to the same canvases, and &source
            // points to the copy inside the lambda.
            draw = [=, this] { return blitter.Blt(&scene.to, x, y, &scene.from, &source, scene.flags); };
            return [=](i32 toX, i32 toY) -> std::optional<u32> {
                // x and y place the corner of the source as given, not of its visible part: with x
                // = 5 and source.left = -3, columns 5 to 7 stay as they were and column 8 shows
                // source column 0.
                const i32 fromX = toX - x + source.left, fromY = toY - y + source.top;
                if (!Contains(Visible(source, scene.from), fromX, fromY))
                    return std::nullopt;
                return scene.Mix(fromX, fromY, toX, toY);
            };
        });
}

TEST_F(BlitterTest, TileRepeatsFromTheVisibleCorner)
{
    Compare({ 1, 2, 16, 2 | 16 }, { 1, 2 }, [this](const Scene& scene, std::function<i32()>& draw) -> Expected {
        const RECT rect = Rectangle(static_cast<i32>(scene.to->GetWidth()), static_cast<i32>(scene.to->GetHeight()));
        const RECT source
            = Rectangle(static_cast<i32>(scene.from->GetWidth()), static_cast<i32>(scene.from->GetHeight()));
        draw = [=, this] { return blitter.Tile(&scene.to, &rect, &scene.from, &source, 3, 5, scene.flags); };
        const RECT area = Visible(rect, scene.to), tile = Visible(source, scene.from);
        return [=](i32 x, i32 y) -> std::optional<u32> {
            // An empty tile has to leave here, before the remainders below divide by its size.
            if (!Contains(area, x, y) || tile.left >= tile.right || tile.top >= tile.bottom)
                return std::nullopt;
            // The pattern starts at the clipped corner: with rect.left = -5, column 0 shows
            // tile.left and not tile.left + 5.
            return scene.Mix(tile.left + (x - area.left) % (tile.right - tile.left),
                tile.top + (y - area.top) % (tile.bottom - tile.top), x, y);
        };
    });
}

TEST_F(BlitterTest, StretchTakesTheNearestSample)
{
    // The step is summed up pixel by pixel, since a product can round differently. Three source
    // pixels over six give 0 0 1 1 2 2 without bias; with 0.5 they give 0 1 1 2 2 and then 3,
    // which the limit brings back to 2.
    const auto sample = [](i32 position, i32 size, i32 count, double bias) {
        double at = 0;
        for (i32 i = 0; i < position; ++i)
            at += static_cast<double>(size) / count;
        return std::min(static_cast<i32>(at + bias), size - 1);
    };
    Compare({ 1, 2, 2 | 16 }, { 1, 2 }, [=, this](const Scene& scene, std::function<i32()>& draw) -> Expected {
        const RECT rect = Rectangle(static_cast<i32>(scene.to->GetWidth()), static_cast<i32>(scene.to->GetHeight()));
        const RECT source
            = Rectangle(static_cast<i32>(scene.from->GetWidth()), static_cast<i32>(scene.from->GetHeight()));
        draw = [=, this] { return blitter.Stretch(&scene.to, &rect, &scene.from, &source, scene.flags); };
        // Both rectangles are clipped before the scale is worked out, so clipping either one
        // changes the scale.
        const RECT area = Visible(rect, scene.to), part = Visible(source, scene.from);
        const double bias = scene.to->GetBytesPerPixel() == 1 ? 0.5 : 0;
        return [=](i32 x, i32 y) -> std::optional<u32> {
            if (!Contains(area, x, y) || part.left >= part.right || part.top >= part.bottom)
                return std::nullopt;
            return scene.Mix(part.left + sample(x - area.left, part.right - part.left, area.right - area.left, bias),
                part.top + sample(y - area.top, part.bottom - part.top, area.bottom - area.top, bias), x, y);
        };
    });
}

TEST_F(BlitterTest, BevelShadesTheFrameInsideTheClip)
{
    enum Edge { Left, Top, Right, Bottom };
    // Factors in 128ths, in the order of Edge: 192 makes a channel half as bright again, 64 halves
    // it. The second row, for sunken, swaps light and dark, and is also used when both flags are
    // set.
    static constexpr u32 k_Factors[2][4] = { { 192, 176, 64, 80 }, { 64, 80, 192, 176 } };

    Compare({ blt::k_Raised, blt::k_Sunken, blt::k_Raised | blt::k_Sunken }, { blt::k_Raised, blt::k_Sunken },
        [this](const Scene& scene, std::function<i32()>& draw) -> Expected {
            const auto width = static_cast<i32>(scene.to->GetWidth()), height = static_cast<i32>(scene.to->GetHeight());
            const RECT clip = Rectangle(width, height), frame = Rectangle(width, height);
            const i32 asked = Number(-1, 12);
            draw = [=, this] { return blitter.Bevel(&scene.to, &clip, &frame, asked, 0, 0, scene.flags); };

            // Half the frame is the limit, so opposite edges cannot overlap. With -1 or 0 asked
            // nothing is drawn, as no distance inside the frame is smaller.
            const i32 thickness = std::min({ asked, (frame.right - frame.left) / 2, (frame.bottom - frame.top) / 2 });
            const bool sunken = scene.flags & blt::k_Sunken;
            return [=](i32 x, i32 y) -> std::optional<u32> {
                if (!Contains(clip, x, y) || !Contains(frame, x, y))
                    return std::nullopt;
                const i32 left = x - frame.left, right = frame.right - 1 - x;
                const i32 top = y - frame.top, bottom = frame.bottom - 1 - y;
                const i32 vertical = std::min(top, bottom), side = std::min(left, right);
                if (std::min(vertical, side) >= thickness)
                    return std::nullopt;
                // On the diagonal, where both distances are equal, the pixel goes to the top or
                // bottom edge.
                const Edge edge = side < vertical ? (left < right ? Left : Right) : (top < bottom ? Top : Bottom);
                const u32 factor = k_Factors[sunken][edge], old = scene.to.Get(x, y);
                if (scene.to->GetBytesPerPixel() == 1)
                    return factor > 128 ? 0xFF : 0;
                // Each channel is capped on its own, or it would spill into its neighbour: 24 *
                // 192 >> 7 is 36 and becomes 31.
                const bool narrow = scene.format == PixelFormat::Rgb555;
                const u32 redAt = narrow ? 10 : 11, greenMax = narrow ? 31 : 63;
                return std::min((old >> redAt & 31) * factor >> 7, 31u) << redAt
                    | std::min((old >> 5 & greenMax) * factor >> 7, greenMax) << 5
                    | std::min((old & 31) * factor >> 7, 31u);
            };
        });
}

TEST_F(BlitterTest, FillPacksTheColourForTheSurface)
{
    // Red is the low byte of 0x0052ADFF, so the bytes 0xFF, 0xAD and 0x52 become 0x1F, 0x15 and
    // 0x0A. Rgb565 gets five bits of green as well, shifted by 6, which leaves its lowest green
    // bit 0. The Rgb332 value holds two bits of red, three of green and three of blue. For the
    // refused fill the pixel is the background.
    const struct
    {
        u32 bits;
        PixelFormat format;
        i32 result;
        u32 pixel;
    } k_Cases[] = {
        { 16, PixelFormat::Rgb565, 0, 0x0A | 0x15 << 6 | 0x1F << 11 },
        { 16, PixelFormat::Rgb555, 0, 0x0A | 0x15 << 5 | 0x1F << 10 },
        { 16, PixelFormat::None, 4, 0x5555 },
        { 8, PixelFormat::Rgb332, 0, 0xC0 | 0x28 | 0x02 },
        { 8, PixelFormat::None, 0, 0xFF },
    };
    for (const auto& c : k_Cases) {
        Canvas canvas(7, 5, c.bits, c.format);
        std::ranges::fill(canvas.Bytes(), 0x55);
        const RECT rect { -3, 2, 4, 100 };
        EXPECT_EQ(blitter.Fill(&canvas, &rect, 0x0052ADFF, 0), c.result);
        for (i32 y = 0; y < 5; ++y) {
            for (i32 x = 0; x < 7; ++x)
                ASSERT_EQ(canvas.Get(x, y),
                    x < 4 && y >= 2   ? c.pixel
                        : c.bits == 8 ? 0x55u
                                      : 0x5555u)
                    << x << ", " << y;
        }
    }
}

// Known values, written down by hand.
TEST_F(BlitterTest, BlendsKnownColours)
{
    // These results do not pass through Combine, so a mistake that the model shares with the
    // blitter shows here. Alpha 128 gives t = 15, so white over black keeps 17/32: 31 becomes 16
    // and 63 becomes 33.
    const struct
    {
        PixelFormat format;
        u32 flags, source, target, alpha, result;
    } k_Cases[] = {
        { PixelFormat::Rgb555, blt::k_HalfBlend, 0x7FFF, 0x0000, 0, 0x3DEF },
        { PixelFormat::Rgb565, blt::k_HalfBlend, 0xFFFF, 0x0000, 0, 0x7BEF },
        { PixelFormat::Rgb565, blt::k_Alpha, 0xFFFF, 0x0000, 128, 16 << 11 | 33 << 5 | 16 },
        { PixelFormat::Rgb565, blt::k_Alpha, 0x1234, 0x4321, 255, 0x1234 },
        { PixelFormat::Rgb565, blt::k_Alpha, 0x1234, 0x4321, 7, 0x4321 },
    };
    for (const auto& c : k_Cases) {
        Canvas to(1, 1, 16, c.format), from(1, 1, 16), alpha(1, 1, 8);
        to.Set(0, 0, c.target);
        from.Set(0, 0, c.source);
        alpha.Set(0, 0, c.alpha);
        from->SetAlphaSurface(&alpha);
        const RECT all { 0, 0, 1, 1 };
        EXPECT_EQ(blitter.Blt(&to, 0, 0, &from, &all, c.flags), 0);
        EXPECT_EQ(to.Get(0, 0), c.result);
    }
}

TEST_F(BlitterTest, ASurfaceCanBeMovedOverItself)
{
    for (const bool heldByCaller : { false, true }) {
        for (const u32 flags : { 1, 2, 4 }) {
            for (i32 round = 0; round < 100; ++round) {
                Canvas canvas(40, 20, 16), copy(40, 20, 16);
                canvas.Scribble(random, { k_Key });
                copy.Bytes() = canvas.Bytes();
                canvas->SetColourKey(k_Key);
                copy->SetColourKey(k_Key);

                // The reference is drawn from a separate copy, so no source pixel can be
                // overwritten before it is read.
                Canvas wanted(40, 20, 16);
                wanted.Bytes() = canvas.Bytes();
                const RECT source = Rectangle(40, 20);
                const i32 x = Number(-9, 40), y = Number(-9, 20);
                ASSERT_EQ(blitter.Blt(&wanted, x, y, &copy, &source, flags), 0);

                u8* pixels = nullptr;
                // The blit has to work, with the same picture, while the caller holds a lock on
                // the surface.
                if (heldByCaller) {
                    ASSERT_EQ(canvas->Lock(nullptr, &pixels), 0);
                }
                ASSERT_EQ(blitter.Blt(&canvas, x, y, &canvas, &source, flags), 0);
                canvas->Unlock(pixels, nullptr);
                ASSERT_EQ(canvas.Bytes(), wanted.Bytes());
            }
        }
    }
}

// Layout files can ask for anything.
TEST_F(BlitterTest, RectanglesMayReachToTheEndsOfThePlane)
{
    constexpr i32 k_Low = std::numeric_limits<i32>::min(), k_High = std::numeric_limits<i32>::max();
    const RECT plane { k_Low, k_Low, k_High, k_High };
    Canvas to(10, 10, 16), from(10, 10, 16);
    std::ranges::fill(from.Bytes(), 0x77);

    // Source column 0 lies 2^31 to the right of the rectangle's left edge, so it lands far beyond
    // the ten columns. The width of 2^32 - 1 does not fit in an i32 either.
    for (const i32 place : { 5, k_High })
        EXPECT_EQ(blitter.Blt(&to, place, place, &from, &plane, blt::k_Copy), 0);
    EXPECT_EQ(to.Bytes(), std::vector<u8>(to.Bytes().size())) << "the picture lies far off";

    // Place and source corner are both k_Low, so they cancel out and the source covers the target
    // exactly.
    EXPECT_EQ(blitter.Blt(&to, k_Low, k_Low, &from, &plane, blt::k_Copy), 0);
    EXPECT_EQ(to.Get(9, 9), 0x7777u);

    EXPECT_EQ(blitter.Fill(&to, &plane, 0, 0), 0);
    EXPECT_EQ(blitter.Bevel(&to, &plane, &plane, k_High, 0, 0, blt::k_Raised), 0);
    EXPECT_EQ(blitter.Tile(&to, &plane, &from, &plane, 0, 0, blt::k_Copy), 0);
    EXPECT_EQ(to.Get(9, 9), 0x7777u);
    // Clears the target again, so that the 0x7777 below can only come from Stretch.
    EXPECT_EQ(blitter.Fill(&to, &plane, 0, 0), 0);
    EXPECT_EQ(blitter.Stretch(&to, &plane, &from, &plane, blt::k_Copy), 0);
    EXPECT_EQ(to.Get(9, 9), 0x7777u);
}

TEST_F(BlitterTest, RefusesWhatItCannotDrawAndTouchesNothing)
{
    Canvas to(10, 10, 16), from(10, 10, 16), narrow(10, 10, 8), narrowToo(10, 10, 8), deep(10, 10, 24), small(4, 4, 8);
    const RECT all { 0, 0, 10, 10 }, inverted { 5, 0, 4, 10 }, empty { 5, 0, 5, 10 };
    std::ranges::fill(from.Bytes(), 0x77);
    std::ranges::fill(narrow.Bytes(), 0x77);

    EXPECT_EQ(blitter.Blt(nullptr, 0, 0, &from, &all, 1), 4);
    EXPECT_EQ(blitter.Blt(&to, 0, 0, nullptr, &all, 1), 4);
    EXPECT_EQ(blitter.Blt(&to, 0, 0, &from, nullptr, 1), 4);
    EXPECT_EQ(blitter.Blt(&to, 0, 0, &from, &inverted, 1), 4);
    // An empty rectangle counts as success even with flags 0, which are refused for a full one
    // below.
    EXPECT_EQ(blitter.Blt(&to, 0, 0, &from, &empty, 0), 0);
    EXPECT_EQ(blitter.Blt(&narrow, 0, 0, &from, &all, 1), 4);
    EXPECT_EQ(blitter.Blt(&deep, 0, 0, &deep, &all, 1), 4);
    EXPECT_EQ(blitter.Blt(&to, 0, 0, &from, &all, 0), 4);
    // 8 alone names no way to draw, though the pixel comparison accepts it beside 2.
    EXPECT_EQ(blitter.Blt(&to, 0, 0, &from, &all, 8), 4);
    EXPECT_EQ(blitter.Blt(&to, 0, 0, &from, &all, blt::k_Alpha), 4) << "without an alpha surface";
    from->SetAlphaSurface(&small);
    EXPECT_EQ(blitter.Blt(&to, 0, 0, &from, &all, blt::k_Alpha), 4) << "with one that is too small";
    EXPECT_EQ(blitter.Blt(&narrowToo, 0, 0, &narrow, &all, blt::k_HalfBlend), 4);
    EXPECT_EQ(blitter.Tile(&to, &all, &from, &all, 0, 0, blt::k_HalfBlend), 4);
    EXPECT_EQ(blitter.Stretch(&to, &all, &from, &all, blt::k_ColourKey | blt::k_HalfBlend), 4);
    EXPECT_EQ(blitter.Bevel(&from, &all, &all, 2, 0, 0, 0), 4);
    EXPECT_EQ(blitter.Fill(&deep, &all, 0xFFFFFF, 0), 4);

    EXPECT_EQ(to.Bytes(), std::vector<u8>(to.Bytes().size()));
    EXPECT_EQ(narrowToo.Bytes(), std::vector<u8>(narrowToo.Bytes().size()));
    // from was the target of the refused Bevel call, so it has to be unchanged too.
    EXPECT_EQ(from.Bytes(), std::vector<u8>(from.Bytes().size(), 0x77));
    EXPECT_EQ(deep.Bytes(), std::vector<u8>(deep.Bytes().size()));
}
