/*
 * Packs 24-bit and indexed pictures into the screen's 16-bit layout, straight onto a surface. Both
 * conversions hand a function for one row to a shared routine, which checks the arguments, cuts
 * the picture to the surface and reaches the rows through blt::Paint. The layout comes from the
 * device record, not from the surface.
 */
#include "media/pixels/pixel_format.h"

#include "media/devices.h"
#include "media/pixels/surface_rows.h"

#include <algorithm>

PixelFormat GetScreenFormat()
{
    return g_Devices.format;
}

u16 RgbToScreenPixel(u32 red, u32 green, u32 blue)
{
    return PackPixel(GetScreenFormat(), red, green, blue);
}

// Calls convert(row of the surface, row of the source, pixels) for every row that both have.
template <class ConvertRow>
static i32 ConvertRows(ozu_Surface* surface, const u8* source, u32 width, u32 height, i32 pitch, ConvertRow convert)
{
    if (surface == nullptr || source == nullptr || surface->GetBitsPerPixel() != 16)
        return result::k_Missing;

    width = std::min(width, surface->GetWidth());
    height = std::min(height, surface->GetHeight());
    const RECT rect { 0, 0, static_cast<i32>(width), static_cast<i32>(height) };
    return blt::Paint(surface, rect, [&](const blt::SurfaceRows& rows) {
        // The source steps by its full pitch even where the width was cut. With a negative pitch
        // it must point at the row that is shown on top.
        for (i32 y = 0; y < rect.bottom; ++y, source += pitch)
            convert(reinterpret_cast<u16*>(rows[y]), source, width);
    });
}

i32 ConvertRgb24ToSurface(ozu_Surface* surface, const u8* source, u32 width, u32 height, i32 pitch)
{
    const PixelFormat format = GetScreenFormat();
    return ConvertRows(surface, source, width, height, pitch, [format](u16* to, const u8* from, u32 count) {
        for (u32 x = 0; x < count; ++x, from += 3)
            to[x] = PackPixel(format, from[2], from[1], from[0]);
    });
}

i32 ConvertIndexed8ToSurface(
    ozu_Surface* surface, const u8* source, u32 width, u32 height, i32 pitch, std::span<const u8, 1024> table)
{
    // All 256 entries are packed up front, so that a pixel costs one lookup. The fourth byte of an
    // entry is not read.
    std::array<u16, 256> colours;
    for (std::size_t i = 0; i < colours.size(); ++i)
        colours[i] = RgbToScreenPixel(table[i * 4 + 2], table[i * 4 + 1], table[i * 4]);

    return ConvertRows(surface, source, width, height, pitch, [&colours](u16* to, const u8* from, u32 count) {
        for (u32 x = 0; x < count; ++x)
            to[x] = colours[from[x]];
    });
}
