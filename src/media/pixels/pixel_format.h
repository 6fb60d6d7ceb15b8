// The screen's 16-bit pixel layouts and the conversions into them.
#pragma once

#include "core/base/types.h"

#include <span>

class ozu_Surface;

enum class PixelFormat : u32 { None = 0, Rgb332 = 1, Rgb555 = 2, Rgb565 = 3 };

u16 PackPixel(PixelFormat format, u32 red, u32 green, u32 blue); // 5-6-5 drops the lowest bit of green
u16 RgbToScreenPixel(u32 red, u32 green, u32 blue);              // in the layout of the last screen

// Bytes in the order blue, green, red; the colour table adds a fourth.
i32 ConvertRgb24ToSurface(ozu_Surface* surface, const u8* source, u32 width, u32 height, i32 pitch);
i32 ConvertIndexed8ToSurface(
    ozu_Surface* surface, const u8* source, u32 width, u32 height, i32 pitch, std::span<const u8, 1024> table);
