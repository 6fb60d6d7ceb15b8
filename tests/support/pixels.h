#pragma once

#include "media/pixels/surface.h"

#include <cstring>

// Of a surface with 16 bits a pixel.
inline u16 GetPixel(const ozu_Surface& surface, i64 x, i64 y)
{
    u16 pixel;
    std::memcpy(&pixel, surface.GetBits() + y * surface.GetPitch() + x * 2, sizeof(pixel));
    return pixel;
}
