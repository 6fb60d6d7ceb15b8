/*
 * Turns an uncompressed bitmap of 8 or 24 bits per pixel into a 16-bit surface of the image it is
 * given. Decode checks the headers, works out where the pixels begin and how long a stored row is,
 * and makes sure that the file holds all the rows before it creates the surface. PictureRows then
 * puts the rows in top-down order for the converter, and ReadColourTable supplies the colours for
 * 8 bits.
 */
#include "core/base/byte_reader.h"
#include "media/devices.h"
#include "media/resources/file_formats.h"
#include "media/resources/image.h"
#include "media/resources/picture_rows.h"

#pragma pack(push, 1)
struct BmpHeaders
{
    char magic[2];
    u32 fileSize;
    u32 unused;
    u32 pixels; // where they begin

    u32 infoSize;      // from here on
    i32 width, height; // a negative height: top row first
    u16 planes, bits;
    u32 compression;
    u32 more[5];
};
#pragma pack(pop)
// The struct is read straight over the start of the file. Without the packing fileSize would move
// from offset 2 to 4, and all the fields behind it too.
static_assert(sizeof(BmpHeaders) == 54);

// Blue, green, red and a byte unused for each of the 256 colours. A table may lack the last ones: they are black.
static std::array<u8, 1024> ReadColourTable(std::span<const u8> file, const BmpHeaders& headers, std::size_t pixels)
{
    std::array<u8, 1024> table {};
    // infoSize counts from its own field at offset 14, so the usual 40 puts the table at 54, right
    // behind these headers.
    const std::size_t start = std::size_t { headers.infoSize } + offsetof(BmpHeaders, infoSize);
    if (start >= sizeof(BmpHeaders) && start < pixels) {
        // With pixels at 118 and the table at 54 only 64 bytes are copied, which is 16 colours;
        // the other 240 stay zero.
        const auto colours = file.subspan(start, std::min(pixels - start, table.size()));
        std::ranges::copy(colours, table.begin());
    }
    return table;
}

i32 ozu_BmpFormat::Decode(std::span<const u8> file, ozu_Image* image)
{
    ByteReader reader(file);
    const auto headers = reader.Read<BmpHeaders>();
    if (reader.HasFailed() || headers.magic[0] != 'B' || headers.magic[1] != 'M' || headers.compression != 0
        || (headers.bits != 8 && headers.bits != 24) || headers.width <= 0 || headers.height == 0
        || g_Devices.depth != 16)
        return k_Undecodable;

    const u32 width = headers.width;
    // Widened before abs, since the lowest i32 has no positive counterpart in 32 bits.
    const u32 height = static_cast<u32>(std::abs(i64 { headers.height }));
    const u64 rowBytes = u64 { width } * headers.bits / 8;
    // Stored rows are padded to a multiple of four bytes: 5 pixels of 24 bits take 15 bytes and a
    // pitch of 16.
    const u64 pitch = (rowBytes + 3) / 4 * 4;
    // An offset inside the headers or past the end is not used; the pixels are then taken from
    // right behind the headers.
    const bool inFile = headers.pixels >= sizeof(BmpHeaders) && headers.pixels <= file.size();
    const auto pixels = file.subspan(inFile ? headers.pixels : sizeof(BmpHeaders));
    // The last row may lack its padding. Two rows of 15 bytes with a pitch of 16 need 31 bytes:
    // (31 - 15) / 16 is 1, just enough for height - 1. The division also avoids a product that
    // could overflow.
    if (rowBytes > pixels.size() || (height - 1) > (pixels.size() - rowBytes) / pitch)
        return k_Undecodable;

    if (image->Create(width, height, 16) != result::k_Ok)
        return k_Undecodable;
    const PictureRows rows(pixels.data(), static_cast<i32>(pitch), height, headers.height > 0);
    // The size difference is the offset really used, fallback included, so the colour table ends
    // where the pixels begin.
    const i32 result = headers.bits == 8
        ? ConvertIndexed8ToSurface(image->GetSurface(), rows.first, width, height, rows.pitch,
            ReadColourTable(file, headers, file.size() - pixels.size()))
        : ConvertRgb24ToSurface(image->GetSurface(), rows.first, width, height, rows.pitch);
    return result == result::k_Ok ? result::k_Ok : k_Undecodable;
}
