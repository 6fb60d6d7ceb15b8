/*
 * Turns the bytes of a TGA file into the 16-bit surface of an image. Decode checks the header,
 * gets the pixels as one plain block, through UnpackPixels if they are packed, and goes on by
 * depth: 16 bits are copied, 24 converted, and 32 split by Load32 into colours and an alpha
 * surface. The image is created only once the pixels are complete, so earlier failures leave it
 * untouched.
 */
#include "core/base/byte_reader.h"
#include "media/devices.h"
#include "media/resources/file_formats.h"
#include "media/resources/image.h"
#include "media/resources/picture_rows.h"

static constexpr u8 k_TrueColour = 2;
static constexpr u8 k_PackedTrueColour = 10;
static constexpr u8 k_TopDown = 0x10; // in the game's pictures; elsewhere it is the next bit

// Packets of equal pixels and of pixels as they are. They may run on into the next row. Empty when the data run out.
static std::vector<u8> UnpackPixels(ByteReader* reader, std::size_t size, std::size_t pixelBytes)
{
    static constexpr std::size_t k_MostPixels = 128; // of one packet
    // Checked before the buffer is allocated, so that a short file can't ask for a huge one: a
    // packet takes at least one byte and one pixel, and gives at most 128 pixels.
    if (size / k_MostPixels > reader->GetLeft())
        return {};

    std::vector<u8> pixels(size);
    for (std::size_t done = 0; done < size;) {
        const u8 packet = reader->ReadU8();
        const bool repeat = (packet & 0x80) != 0;
        // The low seven bits hold the count less one: 0x83 at 24 bits means 4 equal pixels, 12
        // bytes from 3 stored ones. Cut to size, so that a long last packet can't write beyond the
        // buffer.
        const std::size_t end = std::min(done + ((packet & 0x7F) + 1) * pixelBytes, size);
        const auto stored = reader->ReadBytes(repeat ? pixelBytes : end - done);
        if (reader->HasFailed())
            return {};
        // A repeated pixel is copied until the end is reached; stored pixels fill it in one pass.
        for (; done < end; done += stored.size())
            std::ranges::copy(stored, pixels.begin() + done);
    }
    return pixels;
}

// Blue, green, red and alpha of each pixel.
static i32 Load32(ozu_Image* image, const PictureRows& rows, u32 width, u32 height)
{
    std::vector<u8> colours(std::size_t { width } * height * 3), alpha(std::size_t { width } * height);
    u8 *colour = colours.data(), *weight = alpha.data();
    for (u32 y = 0; y < height; ++y) {
        // The cast keeps the product signed, as a negative pitch needs.
        const u8* from = rows.first + std::ptrdiff_t { y } * rows.pitch;
        for (u32 x = 0; x < width; ++x, from += 4) {
            colour = std::copy_n(from, 3, colour);
            *weight++ = from[3];
        }
    }

    if (image->CreateAlphaSurface(width, height, nullptr) != result::k_Ok)
        return ozu_ImageFormat::k_Undecodable;
    const i32 result = CopyRows(image->GetAlphaSurface(), { alpha.data(), static_cast<i32>(width) });
    if (result != result::k_Ok)
        return result;
    return ConvertRgb24ToSurface(image->GetSurface(), colours.data(), width, height, static_cast<i32>(width * 3));
}

i32 ozu_TgaFormat::Decode(std::span<const u8> file, ozu_Image* image)
{
    ByteReader reader(file);
    const u8 idLength = reader.ReadU8();
    reader.Skip(1);
    const u8 type = reader.ReadU8();
    // Colour map and origin; the width begins at byte 12.
    reader.Skip(9);
    const u32 width = reader.ReadU16(), height = reader.ReadU16();
    const u8 depth = reader.ReadU8();
    const u8 descriptor = reader.ReadU8();
    reader.Skip(idLength);
    if (reader.HasFailed() || (type != k_TrueColour && type != k_PackedTrueColour) || width == 0 || height == 0
        || g_Devices.depth != 16)
        return k_Undecodable;
    if (depth == 8)
        return result::k_Missing;
    if (depth != 16 && depth != 24 && depth != 32)
        return k_Undecodable;

    const std::size_t pixelBytes = depth / 8, size = pixelBytes * width * height;
    // Declared out here because pixels only refers to it and is read until the end.
    std::vector<u8> unpacked;
    std::span<const u8> pixels;
    if (type == k_PackedTrueColour) {
        unpacked = UnpackPixels(&reader, size, pixelBytes);
        if (unpacked.empty())
            return result::k_NoMemory;
        pixels = unpacked;
    } else {
        pixels = reader.ReadBytes(size);
        if (reader.HasFailed())
            return k_Undecodable;
    }

    if (image->Create(width, height, 16) != result::k_Ok)
        return k_Undecodable;
    // Rows lie without padding: 10 pixels of 24 bits take 30 bytes.
    const PictureRows rows(pixels.data(), static_cast<i32>(pixelBytes * width), height, (descriptor & k_TopDown) == 0);
    if (depth == 16)
        return CopyRows(image->GetSurface(), rows); // drawn for the screen's layout
    if (depth == 32)
        return Load32(image, rows, width, height);
    return ConvertRgb24ToSurface(image->GetSurface(), rows.first, width, height, rows.pitch) == result::k_Ok
        ? result::k_Ok
        : k_Undecodable;
}
