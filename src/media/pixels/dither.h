// Finds colours in tables of 256, and turns 24-bit pictures into 16 bits with a noise that hides the steps between the
// shades. The noise fades towards edges, which it would blur.
#pragma once

#include "core/base/types.h"
#include "media/pixels/pixel_format.h"

#include <span>
#include <vector>

// The first entry with the smallest difference, compared as packed 5-5-5 numbers.
u8 NearestPaletteIndex(u8 red, u8 green, u8 blue, std::span<const u8, 1024> palette);   // red, green, blue, flags
u8 NearestColourTableIndex(u8 red, u8 green, u8 blue, std::span<const u8, 1024> table); // blue, green, red, reserved

// A value for each pixel of a picture.
class DoubleMap
{
public:
    DoubleMap(u32 width, u32 height)
        : m_width(width)
        , m_height(height)
        , m_values(std::size_t { width } * height)
    { }

    u32 GetWidth() const { return m_width; }
    u32 GetHeight() const { return m_height; }
    double* operator[](std::size_t y) { return m_values.data() + y * m_width; }
    const double* operator[](std::size_t y) const { return m_values.data() + y * m_width; }
    const std::vector<double>& GetValues() const { return m_values; }

private:
    u32 m_width, m_height;
    std::vector<double> m_values;
};

// Sources are packed rows of blue, green, red.
DoubleMap LuminanceMap(const u8* source, u32 width, u32 height); // 0 to 1
DoubleMap SobelEdgeMap(const DoubleMap& luminance);              // pictures below 3 x 3 have no edges
DoubleMap EdgeMapFromRgb24(const u8* source, u32 width, u32 height);
void MapToGrey24(const DoubleMap& map, u8* target);

// Random numbers from 0 to 32767, shuffled once more so that neighbours have nothing in common.
void ShuffleSeed(u32 seed);
i32 ShuffleRand();

// The key colour stays free of noise, so that it is one colour afterwards too; blue -1: there is none. The same seed
// gives the same picture. One picture at a time. 0, or 1 without memory.
struct DitherKey
{
    i32 red = 0, green = 0, blue = -1;
};
i32 DitherRgb24(PixelFormat format, u16* target, const u8* source, u32 width, u32 height, DitherKey key, u32 seed);
i32 DitherRgb24To555(
    u16* target, const u8* source, u32 width, u32 height, i32 keyRed, i32 keyGreen, i32 keyBlue); // seeded by the clock
