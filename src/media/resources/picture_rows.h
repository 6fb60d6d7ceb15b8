// The rows of a decoded picture, from the top down. A picture that is stored bottom up begins with its last row and has
// a negative pitch.
#pragma once

#include "media/pixels/surface.h"

#include <cstring>

struct PictureRows
{
    const u8* first = nullptr;
    i32 pitch = 0;

    PictureRows(const u8* pixels, i32 pitch, u32 height = 0, bool bottomUp = false)
        : first(bottomUp ? pixels + std::size_t { height - 1 } * pitch : pixels)
        , pitch(bottomUp ? -pitch : pitch)
    { }
};

// Fills a surface of the same size and depth.
inline i32 CopyRows(ozu_Surface* surface, const PictureRows& rows)
{
    u8* to = nullptr;
    if (surface->Lock(nullptr, &to) != result::k_Ok)
        return ozu_Surface::k_LockFailed;
    for (u32 y = 0; y < surface->GetHeight(); ++y) {
        std::memcpy(to + std::ptrdiff_t { y } * surface->GetPitch(), rows.first + std::ptrdiff_t { y } * rows.pitch,
            std::size_t { surface->GetWidth() } * surface->GetBytesPerPixel());
    }
    return surface->Unlock(to, nullptr) == result::k_Ok ? result::k_Ok : ozu_Surface::k_UnlockFailed;
}
