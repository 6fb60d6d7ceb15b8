// The screen's 16-bit pixel layouts and the conversions into them.
#pragma once

#include "core/base/types.h"

#include <span>

class ozu_Surface;

enum class PixelFormat : u32 { None = 0, Rgb332 = 1, Rgb555 = 2, Rgb565 = 3 };

// Channels are cut, not rounded. 5-6-5 drops the lowest bit of green, so that a colour is the same in keys, fills, text
// and pictures.
constexpr u16 PackPixel(PixelFormat format, u32 red, u32 green, u32 blue)
{
    const u32 r = (red & 0xFF) >> 3, g = (green & 0xFF) >> 3, b = (blue & 0xFF) >> 3;
    switch (format) {
    case PixelFormat::Rgb332: return static_cast<u16>(r >> 3 << 6 | g >> 2 << 3 | b >> 2);
    case PixelFormat::Rgb555: return static_cast<u16>(r << 10 | g << 5 | b);
    default: return static_cast<u16>(r << 11 | g << 6 | b);
    }
}

PixelFormat GetScreenFormat();                      // of the last screen; 5-6-5 before there was one
u16 RgbToScreenPixel(u32 red, u32 green, u32 blue); // in that layout

// Bytes in the order blue, green, red; the colour table adds a fourth. The picture fills the surface from its first
// pixel; what does not fit is left out. 4: no surface of 16 bits; 18, 19: it could not be locked, unlocked.
i32 ConvertRgb24ToSurface(ozu_Surface* surface, const u8* source, u32 width, u32 height, i32 pitch);
i32 ConvertIndexed8ToSurface(
    ozu_Surface* surface, const u8* source, u32 width, u32 height, i32 pitch, std::span<const u8, 1024> table);
