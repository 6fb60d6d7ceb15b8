// What the blitter does with one row of pixels. Source and target must not overlap.
#pragma once

#include "media/pixels/pixel_format.h"

#include <cstddef>

namespace row {

// Leaves out the pixels that equal the key.
void CopyKeyed(u8* to, const u8* from, std::size_t count, u8 key);
void CopyKeyed(u16* to, const u16* from, std::size_t count, u16 key);

// The mean of both, each channel rounded down.
void HalfBlend(u16* to, const u16* from, std::size_t count, PixelFormat format);
void HalfBlendKeyed(u16* to, const u16* from, std::size_t count, u16 key, PixelFormat format);

// The source in 32 steps of opacity: alpha from 248 copies, below 8 leaves the target as it is.
void AlphaBlend(u16* to, const u16* from, const u8* alpha, std::size_t count, PixelFormat format);

} // namespace row
