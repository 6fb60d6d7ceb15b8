/*
 * Scales 32-bit pictures with a Scaler and compares the pixels. One test works out single rows by
 * hand, the other draws a picture once as a whole and once in small parts, which must give the
 * same. Scale() turns a part of the picture into the area of the output to draw, and Draw() fills
 * just that area.
 */
#include "platform/sdl/scaler.h"

#include <gtest/gtest.h>

#include <random>

using namespace plat;

namespace {

constexpr i32 k_Width = 64, k_Height = 48;

std::vector<u32> MakePicture()
{
    // The fixed seed gives the same picture in every run.
    std::mt19937 random(1);
    std::vector<u32> picture(k_Width * k_Height);
    for (u32& pixel : picture)
        pixel = random() & 0xffffff;
    return picture;
}

struct Scaled
{
    Scaled(i32 width, i32 height)
        : scaler(k_Width, k_Height, width, height)
        , width(width)
        , pixels(static_cast<std::size_t>(width * height))
    { }

    void Draw(const std::vector<u32>& picture, const Rect& part)
    {
        // Row lengths are in bytes: four for each pixel.
        scaler.Draw(scaler.Scale(part), reinterpret_cast<const u8*>(picture.data()), 4 * k_Width,
            reinterpret_cast<u8*>(pixels.data()), 4 * width);
    }

    Scaler scaler;
    i32 width;
    std::vector<u32> pixels;
};

TEST(ScalerTest, APixelAcrossAnEdgeMixesBothSides)
{
    // With three pixels the middle one covers half of each side: ff and 00 give 7f, 80 and 00 give
    // 40. With four, each source pixel fills exactly two and nothing mixes.
    constexpr u32 k_Picture[] = { 0xff8000, 0x0000ff };
    const struct
    {
        i32 width;
        std::vector<u32> row;
    } k_Cases[] = {
        { 2, { 0xff8000, 0x0000ff } },
        { 3, { 0xff8000, 0x7f407f, 0x0000ff } },
        { 4, { 0xff8000, 0xff8000, 0x0000ff, 0x0000ff } },
        { 5, { 0xff8000, 0xff8000, 0x7f407f, 0x0000ff, 0x0000ff } },
    };
    for (const auto& c : k_Cases) {
        std::vector<u32> row(c.row.size());
        Scaler(2, 1, c.width, 1)
            .Draw({ 0, 0, c.width, 1 }, reinterpret_cast<const u8*>(k_Picture), 8, reinterpret_cast<u8*>(row.data()),
                4 * c.width);
        EXPECT_EQ(row, c.row) << c.width;
    }
}

// Whoever draws only what changed must leave no seam.
TEST(ScalerTest, PartsLookLikeTheWhole)
{
    const std::vector<u32> picture = MakePicture();
    const std::pair<i32, i32> k_Sizes[] = { { 64, 48 }, { 102, 77 }, { 144, 108 }, { 192, 144 }, { 50, 37 }, { 1, 1 } };
    for (const auto& [width, height] : k_Sizes) {
        Scaled whole(width, height), parts(width, height);
        whole.Draw(picture, { 0, 0, k_Width, k_Height });
        // Steps of 9 and 7 do not divide 64 and 48, so the last column of parts is 1 pixel wide
        // and the last row 6 high.
        for (i32 y = 0; y < k_Height; y += 7) {
            for (i32 x = 0; x < k_Width; x += 9)
                parts.Draw(picture, { x, y, std::min(x + 9, k_Width), std::min(y + 7, k_Height) });
        }
        EXPECT_EQ(parts.pixels, whole.pixels) << width << " x " << height;
    }
}

} // namespace
