/*
 * Tests the reduction of 24-bit pictures to fewer colours: the search for the nearest table entry,
 * the edge map, the random generator and the dithering to 16 bits. The picture tests start from
 * one flat colour made by Plain, with blue as the first byte, change part of it where needed and
 * compare the result with worked-out values or bounds. The generator keeps its state between
 * calls, so its test seeds it before each series.
 */
#include "media/pixels/dither.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <numeric>
#include <set>

namespace {

constexpr u32 k_Width = 64, k_Height = 48;

std::vector<u8> Plain(u8 red, u8 green, u8 blue)
{
    std::vector<u8> picture;
    for (u32 i = 0; i < k_Width * k_Height; ++i)
        picture.insert(picture.end(), { blue, green, red });
    return picture;
}

} // namespace

TEST(Dither, TheNearestColourIsTheFirstOfTheBest)
{
    // Entry 5 and 9 are one step of blue away, on either side; 20 is the colour itself, but for its lowest bits.
    std::array<u8, 1024> table {};
    const auto set = [&](std::size_t i, u8 first, u8 green, u8 third) {
        table[i * 4] = first;
        table[i * 4 + 1] = green;
        table[i * 4 + 2] = third;
    };
    set(9, 0x48, 0x20, 0x80);
    set(5, 0x38, 0x20, 0x80);
    // Entries 5 and 9 are each 8 away from 0x40 in blue; on a tie the lower index wins, though 9
    // was set first.
    EXPECT_EQ(NearestColourTableIndex(0x80, 0x20, 0x40, table), 5);
    EXPECT_EQ(NearestPaletteIndex(0x40, 0x20, 0x80, table), 5) << "red is the first byte of a palette entry";
    set(20, 0x47, 0x27, 0x87);
    EXPECT_EQ(NearestColourTableIndex(0x80, 0x20, 0x40, table), 20);
    // Many entries are still black, and the first of them is taken.
    EXPECT_EQ(NearestColourTableIndex(0, 0, 0, table), 0);
}

TEST(Dither, EdgesAreStrongWhereThePictureChanges)
{
    std::vector<u8> picture = Plain(100, 100, 100);
    EXPECT_THAT(
        EdgeMapFromRgb24(picture.data(), k_Width, k_Height).GetValues(), testing::Each(testing::DoubleNear(0, 1e-12)));

    // The right half is white.
    for (std::size_t i = 0; i < picture.size(); ++i)
        picture[i] = i / 3 % k_Width < k_Width / 2 ? 0 : 255;
    const DoubleMap edges = EdgeMapFromRgb24(picture.data(), k_Width, k_Height);
    for (u32 y = 0; y < k_Height; ++y) {
        // Only columns 31 and 32, on either side of the jump, see a change, each by half; the
        // outer borders must not count as edges.
        for (u32 x = 0; x < k_Width; ++x)
            ASSERT_NEAR(edges[y][x], x == k_Width / 2 || x == k_Width / 2 - 1 ? 0.5 : 0, 1e-9) << x << ", " << y;
    }
    std::vector<u8> grey(picture.size());
    MapToGrey24(edges, grey.data());
    // This is the third byte of pixel 32 in the top row: half of 255, rounded up.
    EXPECT_EQ(grey[k_Width / 2 * 3 + 2], 128);
    EXPECT_EQ(grey[0], 0);
}

TEST(Dither, TheGeneratorRepeatsAfterItsSeed)
{
    const auto draw = [](u32 seed) {
        ShuffleSeed(seed);
        std::vector<i32> values(1000);
        std::ranges::generate(values, ShuffleRand);
        return values;
    };
    const std::vector<i32> values = draw(7);
    EXPECT_EQ(draw(7), values);
    EXPECT_NE(draw(8), values);
    EXPECT_THAT(values, testing::Each(testing::AllOf(testing::Ge(0), testing::Le(32767))));
    // The mean of 1000 even draws strays by about 300, so 1000 is a wide margin. The sum stays
    // below 33 million and fits an int.
    EXPECT_NEAR(std::accumulate(values.begin(), values.end(), 0) / 1000, 16384, 1000);
}

TEST(Dither, FlatColoursKeepTheirMeanInBothLayouts)
{
    // Between two of the 32 levels: 100 = 12.5 x 8.
    const std::vector<u8> picture = Plain(100, 100, 100);
    std::vector<u16> narrow(k_Width * k_Height), wide = narrow, again = narrow;
    ASSERT_EQ(DitherRgb24(PixelFormat::Rgb555, narrow.data(), picture.data(), k_Width, k_Height, {}, 1), 0);
    ASSERT_EQ(DitherRgb24(PixelFormat::Rgb565, wide.data(), picture.data(), k_Width, k_Height, {}, 1), 0);
    ASSERT_EQ(DitherRgb24(PixelFormat::Rgb555, again.data(), picture.data(), k_Width, k_Height, {}, 1), 0);
    EXPECT_EQ(again, narrow);

    std::array<double, 3> sums {};
    for (std::size_t i = 0; i < narrow.size(); ++i) {
        const std::array<i32, 3> levels { narrow[i] >> 10, narrow[i] >> 5 & 31, narrow[i] & 31 };
        // The wide layout has six bits of green, but the lowest one stays 0: level 12 is stored as
        // 24.
        ASSERT_EQ(wide[i], levels[0] << 11 | levels[1] << 6 | levels[2]);
        for (std::size_t c = 0; c < 3; ++c) {
            // A single pixel may land on levels 9 to 16; only the mean has to come back to 100.
            ASSERT_NEAR(levels[c], 12.5, 4);
            sums[c] += levels[c] * 8.0 / static_cast<double>(narrow.size());
        }
    }
    EXPECT_THAT(sums, testing::Each(testing::DoubleNear(100, 1)));
}

TEST(Dither, TheKeyColourStaysOneColour)
{
    std::vector<u8> picture = Plain(90, 91, 92);
    // Six bytes are two pixels, so every even pixel gets the key colour.
    for (std::size_t i = 0; i < picture.size(); i += 6) {
        picture[i] = 255;
        picture[i + 1] = 0;
        picture[i + 2] = 255;
    }
    std::vector<u16> pixels(k_Width * k_Height);
    std::set<u16> keyed, others;
    ASSERT_EQ(
        DitherRgb24(PixelFormat::Rgb555, pixels.data(), picture.data(), k_Width, k_Height, { 255, 0, 255 }, 3), 0);
    for (std::size_t i = 0; i < pixels.size(); ++i)
        (i % 2 == 0 ? keyed : others).insert(pixels[i]);
    // Dithering must not disturb the key: full red and blue, 31 << 10 | 31, stay exact.
    EXPECT_THAT(keyed, testing::ElementsAre(0x7C1F));
    EXPECT_GT(others.size(), 10u);

    // Too small for edges, still a picture.
    ASSERT_EQ(DitherRgb24(PixelFormat::Rgb555, pixels.data(), picture.data(), 1, 2, { 255, 0, 255 }, 3), 0);
    EXPECT_EQ(pixels[0], 0x7C1F);
}
