/*
 * Matches colours against tables of 256 entries, and turns 24-bit pictures into 16-bit ones by
 * error diffusion with noise. A picture is first reduced to its luminance and then to the strength
 * of its edges, which limits the noise at a pixel. Rounding then goes pixel by pixel, and what it
 * leaves over moves to neighbours not yet visited. The noise comes from a generator in file-wide
 * variables: a run seeds it and draws in a fixed order, so two runs at once would change both
 * pictures.
 */
#include "media/pixels/dither.h"

#include "core/base/result.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <limits>
#include <new>
#include <random>

static u8 NearestIndex(u16 wanted, std::span<const u8, 1024> table, std::size_t red, std::size_t blue)
{
    i32 best = std::numeric_limits<i32>::max();
    u8 answer = 0;
    // The packed numbers are subtracted as a whole, so a step of red counts 1024, one of green 32
    // and one of blue 1. No later entry can beat a difference of 0, so that ends the search.
    for (std::size_t i = 0; i < 256 && best != 0; ++i) {
        const auto entry = table.subspan(i * 4, 4);
        const u16 packed = PackPixel(PixelFormat::Rgb555, entry[red], entry[1], entry[blue]);
        const i32 difference = std::abs(packed - wanted);
        if (difference < best) {
            best = difference;
            answer = static_cast<u8>(i);
        }
    }
    return answer;
}

u8 NearestPaletteIndex(u8 red, u8 green, u8 blue, std::span<const u8, 1024> palette)
{
    return NearestIndex(PackPixel(PixelFormat::Rgb555, red, green, blue), palette, 0, 2);
}

u8 NearestColourTableIndex(u8 red, u8 green, u8 blue, std::span<const u8, 1024> table)
{
    return NearestIndex(PackPixel(PixelFormat::Rgb555, red, green, blue), table, 2, 0);
}

DoubleMap LuminanceMap(const u8* source, u32 width, u32 height)
{
    DoubleMap map(width, height);
    for (u32 y = 0; y < height; ++y) {
        for (u32 x = 0; x < width; ++x, source += 3)
            map[y][x] = (source[2] * 0.212671 + source[1] * 0.71516 + source[0] * 0.072169) / 255.0;
    }
    return map;
}

DoubleMap SobelEdgeMap(const DoubleMap& luminance)
{
    const u32 width = luminance.GetWidth(), height = luminance.GetHeight();
    DoubleMap edges(width, height);
    // Has to come before the loops: height - 1 is unsigned and would wrap at 0, and the border
    // copies need an inner row and column. The map is still all zeros, which counts as flat.
    if (width < 3 || height < 3)
        return edges;

    for (u32 y = 1; y < height - 1; ++y) {
        const double *above = luminance[y - 1], *here = luminance[y], *below = luminance[y + 1];
        for (u32 x = 1; x < width - 1; ++x) {
            const double gx
                = (2 * here[x + 1] + below[x + 1] + above[x + 1] - below[x - 1] - 2 * here[x - 1] - above[x - 1]) / 8;
            const double gy
                = (2 * below[x] + below[x + 1] + below[x - 1] - above[x + 1] - 2 * above[x] - above[x - 1]) / 8;
            edges[y][x] = std::sqrt(gx * gx + gy * gy);
        }
    }
    std::copy_n(edges[1], width, edges[0]);
    std::copy_n(edges[height - 2], width, edges[height - 1]);
    for (u32 y = 0; y < height; ++y) {
        edges[y][0] = edges[y][1];
        edges[y][width - 1] = edges[y][width - 2];
    }
    return edges;
}

DoubleMap EdgeMapFromRgb24(const u8* source, u32 width, u32 height)
{
    return SobelEdgeMap(LuminanceMap(source, width, height));
}

void MapToGrey24(const DoubleMap& map, u8* target)
{
    // Adding 0.5 rounds, so 0.5 becomes 128. Values must lie in 0 to 1, as the cast to u8 keeps
    // just the lowest 8 bits.
    for (const double value : map.GetValues())
        target = std::fill_n(target, 3, static_cast<u8>(static_cast<i32>(value * 255.0 + 0.5)));
}

// ---- the generator

static constexpr i32 k_RandomMax = 32767;
static std::minstd_rand g_Random;
static std::array<i32, 97> g_ShuffleTable {};
static i32 g_ShuffleState = 0;

static i32 Draw()
{
    return static_cast<i32>(g_Random() >> 8) & k_RandomMax; // the low bits of this generator repeat soon
}

void ShuffleSeed(u32 seed)
{
    g_Random.seed(seed);
    // Neighbouring seeds begin with neighbouring numbers (1 gives 48271, 2 gives 96542), so the
    // first 97 are thrown away.
    for (std::size_t i = 0; i < g_ShuffleTable.size(); ++i)
        Draw();
    std::ranges::generate(g_ShuffleTable, Draw);
    g_ShuffleState = Draw();
}

i32 ShuffleRand()
{
    // 337 spreads 0 to 32767 over the 97 slots: 32688 / 337 is 96, while 32689 and above give 97,
    // which the remainder turns into slot 0.
    i32& entry = g_ShuffleTable[static_cast<std::size_t>(g_ShuffleState / 337) % g_ShuffleTable.size()];
    g_ShuffleState = entry;
    entry = Draw();
    return g_ShuffleState;
}

// ---- the dithering

// Rounds to 5 bits.
static i32 DitherQuantise(i32 value)
{
    return std::clamp((value + 4) >> 3, 0, 31);
}

// The same with up to two levels of noise where the picture is flat, and up to one at an edge.
static i32 DitherQuantise(i32 value, double edge)
{
    i32 noise = ShuffleRand() * ShuffleRand();
    if (ShuffleRand() > k_RandomMax / 2)
        noise = -noise;
    // A flat spot (edge 0) allows 2 levels, an edge of 0.01 allows 1.5, and from 0.02 on it stays
    // at 1. The division cuts towards zero, so the full 2 levels need both draws at 32767.
    const double levels = std::max(2.0 - 50.0 * edge, 1.0);
    const auto divisor = static_cast<i32>(k_RandomMax * k_RandomMax / levels);
    return std::clamp(((value + 4) >> 3) + noise / divisor, 0, 31);
}

namespace {

// What rounding has left over in one channel, in 1024ths of a level of 8 bits, for this row and the next. Pixel x has
// index x + 1: both ends catch what falls off.
class ErrorRows
{
public:
    explicit ErrorRows(u32 width)
        : m_here(width + 2)
        , m_below(width + 2)
    { }

    void StartAt(std::size_t index) { m_here[index] = (ShuffleRand() >> 4) - 1024; }
    void NextRow()
    {
        // Swapped before the clearing: the other order would wipe the remainders meant for the row
        // that comes next.
        m_here.swap(m_below);
        std::ranges::fill(m_below, 0);
    }

    i32 Correct(i32 value, std::size_t x) const { return std::clamp(value + m_here[x + 1] / 1024, 0, 255); }

    void Spread(i32 left, std::size_t x, bool rightwards)
    {
        // These are the Floyd-Steinberg weights. A remainder of -4 is -4096 here and splits into
        // -1792 ahead and -768, -1280 and -256 below, which add up to it again.
        const i32 error = left * 1024;
        const std::size_t ahead = rightwards ? x + 2 : x, behind = rightwards ? x : x + 2;
        m_here[ahead] += error * 7 / 16;
        m_below[behind] += error * 3 / 16;
        m_below[x + 1] += error * 5 / 16;
        m_below[ahead] += error / 16;
    }

private:
    std::vector<i32> m_here, m_below;
};

} // namespace

static void Dither(PixelFormat format, u16* target, const u8* source, u32 width, u32 height, DitherKey key, u32 seed)
{
    const DoubleMap edges = EdgeMapFromRgb24(source, width, height);
    std::array<ErrorRows, 3> errors { ErrorRows(width), ErrorRows(width), ErrorRows(width) }; // red, green, blue
    ShuffleSeed(seed);
    // Runs over the two spare indices too. It draws from the generator, so it must follow the
    // seeding, and another loop order would give another picture for the same seed.
    for (std::size_t i = 0; i < width + 2; ++i) {
        for (ErrorRows& rows : errors)
            rows.StartAt(i);
    }

    for (u32 y = 0; y < height; ++y, source += std::size_t { width } * 3, target += width) {
        // Rows alternate in direction, so that remainders do not drift to one side. In a picture 4
        // wide, row 1 goes 3, 2, 1, 0.
        const bool rightwards = y % 2 == 0;
        for (u32 step = 0; step < width; ++step) {
            const u32 x = rightwards ? step : width - 1 - step;
            const u8* pixel = source + std::size_t { x } * 3;
            const bool isKey = key.blue != -1 && pixel[0] == key.blue && pixel[1] == key.green && pixel[2] == key.red;

            std::array<i32, 3> values { pixel[2], pixel[1], pixel[0] }, levels;
            for (std::size_t i = 0; i < 3; ++i) {
                // A key pixel ignores the remainders that reached it and gets no noise, so equal
                // key pixels end at the same level; its own remainder still goes on.
                if (!isKey)
                    values[i] = errors[i].Correct(values[i], x);
                levels[i] = isKey ? DitherQuantise(values[i]) : DitherQuantise(values[i], edges[y][x]);
                errors[i].Spread(values[i] - 8 * levels[i], x, rightwards);
            }
            target[x] = PackPixel(format, static_cast<u32>(levels[0]) << 3, static_cast<u32>(levels[1]) << 3,
                static_cast<u32>(levels[2]) << 3);
        }
        for (ErrorRows& rows : errors)
            rows.NextRow();
    }
}

i32 DitherRgb24(PixelFormat format, u16* target, const u8* source, u32 width, u32 height, DitherKey key, u32 seed)
{
    try {
        Dither(format, target, source, width, height, key, seed);
    } catch (const std::bad_alloc&) {
        // Memory is taken before the first pixel is written, so the target is still untouched
        // here.
        return 1;
    }
    return result::k_Ok;
}

i32 DitherRgb24To555(u16* target, const u8* source, u32 width, u32 height, i32 keyRed, i32 keyGreen, i32 keyBlue)
{
    return DitherRgb24(
        PixelFormat::Rgb555, target, source, width, height, { keyRed, keyGreen, keyBlue }, plat::NowMs());
}
