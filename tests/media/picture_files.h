/*
 * Builds small picture files in memory, byte by byte, so that readers can be tested against known
 * pixels. The bitmap and TGA writers take their pixels from one shared picture through PixelOf,
 * which turns a row of the file into a row of the picture. The other two writers put a header
 * before data that is counted up or given by the caller.
 */
#pragma once

#include "core/base/byte_writer.h"
#include "media/resources/zfs_format.h"

#include <string>
#include <vector>

// Three by two pixels, top row first, each 0xAARRGGBB. Rows of three need padding in a bitmap.
inline constexpr u32 k_PictureWidth = 3, k_PictureHeight = 2;
inline constexpr u32 k_Picture[] = { 0x00FF0000, 0x4000FF00, 0x800000FF, 0xC0FFFFFF, 0xFF000000, 0xFF808080 };

// Here y counts rows as stored: bottom up, stored row 0 is picture row 1 and begins at
// k_Picture[3].
inline u32 PixelOf(u32 x, u32 y, bool topDown)
{
    return k_Picture[(topDown ? y : k_PictureHeight - 1 - y) * k_PictureWidth + x];
}

inline std::vector<u8> WriteBmp(u32 bits, bool topDown, u32 pixelOffset)
{
    ByteWriter file;
    file.WriteText("BM");
    file.WriteU32(0);
    file.WriteU32(0);
    file.WriteU32(pixelOffset);
    file.WriteU32(40);
    file.WriteU32(k_PictureWidth);
    file.WriteI32(topDown ? -static_cast<i32>(k_PictureHeight) : static_cast<i32>(k_PictureHeight));
    file.WriteU16(1);
    file.WriteU16(static_cast<u16>(bits));
    for (int i = 0; i < 6; i++)
        file.WriteU32(0);
    for (u32 colour : k_Picture) { // of 8 bits; otherwise bytes that nobody reads
        // The headers take 54 bytes, so an offset of 54 leaves no room for colours and one of 78
        // holds all six.
        if (file.GetSize() + 4 <= pixelOffset)
            file.WriteU32(colour & 0xFFFFFF);
    }
    while (file.GetSize() < pixelOffset)
        file.WriteU8(0x55);

    for (u32 y = 0; y < k_PictureHeight; y++) {
        for (u32 x = 0; x < k_PictureWidth; x++) {
            // With 8 bits a pixel is written as its place in k_Picture, which is also its palette
            // entry. Otherwise its low bytes are copied, so 24 bits drop the alpha.
            const u32 pixel = PixelOf(x, y, topDown);
            if (bits == 8)
                file.WriteU8(static_cast<u8>(std::find(k_Picture, std::end(k_Picture), pixel) - k_Picture));
            else
                file.WriteBytes({ reinterpret_cast<const u8*>(&pixel), bits / 8 });
        }
        // Rows end on a multiple of four bytes, counted from the pixel offset: 9 bytes of 24-bit
        // colour get 3 more.
        while ((file.GetSize() - pixelOffset) % 4 != 0)
            file.WriteU8(0);
    }
    return file.Take();
}

inline std::vector<u8> WriteTga(u32 bits, u8 descriptor, bool packed, u8 idLength = 0)
{
    ByteWriter file;
    file.WriteU8(idLength);
    file.WriteU8(0);
    file.WriteU8(packed ? 10 : 2);
    for (int i = 0; i < 9; i++)
        file.WriteU8(0);
    file.WriteU16(k_PictureWidth);
    file.WriteU16(k_PictureHeight);
    file.WriteU8(static_cast<u8>(bits));
    file.WriteU8(descriptor);
    for (int i = 0; i < idLength; i++)
        file.WriteU8(0x55);

    // Packed: one pixel repeated once, four as they are, across the end of the row; one more repeated.
    int index = 0;
    for (u32 y = 0; y < k_PictureHeight; y++) {
        // A packet byte holds its count less one, with the top bit set for a repeat: 0x80 repeats
        // one pixel, 3 announces four plain ones.
        for (u32 x = 0; x < k_PictureWidth; x++, index++) {
            if (packed && (index == 0 || index == 5))
                file.WriteU8(0x80);
            if (packed && index == 1)
                file.WriteU8(3);
            const u32 pixel = PixelOf(x, y, (descriptor & 0x10) != 0);
            file.WriteBytes({ reinterpret_cast<const u8*>(&pixel), bits / 8 });
        }
    }
    return file.Take();
}

inline std::vector<u8> WriteRim(std::int16_t width, std::int16_t height, std::int16_t pitch, u16 firstPixel)
{
    ByteWriter record;
    RimHeader header;
    header.width = width;
    header.height = height;
    header.pitch = pitch;
    record.Write(header);
    // The pitch is in bytes, so a pitch of 8 and a height of 2 give 8 values counting up from
    // firstPixel, padding included.
    for (int i = 0; i < pitch * height / 2; i++)
        record.WriteU16(static_cast<u16>(firstPixel + i));
    return record.Take();
}

inline std::vector<u8> WriteAlp(std::vector<u8> plane)
{
    ByteWriter record;
    record.Write(AlpHeader {});
    record.WriteBytes(plane);
    return record.Take();
}
