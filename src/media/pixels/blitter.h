// All pixel work of the program: copies, fills, frames, tiles and scaling between surfaces of 8 or 16 bits.
#pragma once

#include "core/base/object.h"

class ozu_Surface;

// How a blit treats what lies below. The first that is set wins, in the order copy, then the others combined as the
// worker offers them.
namespace blt {

inline constexpr u32 k_Copy = 1;
inline constexpr u32 k_ColourKey = 2; // pixels of the source's colour key are left out
inline constexpr u32 k_HalfBlend = 4;
inline constexpr u32 k_Alpha = 16;       // per pixel, from the source's alpha surface
inline constexpr u32 k_Raised = 0x10000; // bevels
inline constexpr u32 k_Sunken = 0x20000;

} // namespace blt

class ozu_Blitter : public ozu_Base
{
public:
    // 0: done, or nothing to do; 4: arguments or a mode that cannot be had; 18, 19: a surface could not be locked,
    // unlocked.
    i32 Blt(ozu_Surface* to, i32 x, i32 y, ozu_Surface* from, const RECT* source, u32 flags);
    i32 Tile(
        ozu_Surface* to, const RECT* rect, ozu_Surface* from, const RECT* source, i32 offsetX, i32 offsetY, u32 flags);
    i32 Bevel(ozu_Surface* to, const RECT* clip, const RECT* frame, i32 thickness, u32 light, u32 dark, u32 flags);
    i32 Fill(ozu_Surface* to, const RECT* rect, u32 colour, u32 flags); // 0x00BBGGRR
    i32 Stretch(ozu_Surface* to, const RECT* rect, ozu_Surface* from, const RECT* source, u32 flags);
};
