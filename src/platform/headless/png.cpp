#include "platform/headless/png.h"

#include <zlib.h>

#include <fstream>

namespace plat {

static void PutNumber(std::string& out, u32 number)
{
    for (int shift = 24; shift >= 0; shift -= 8)
        out += static_cast<char>(number >> shift);
}

static void PutChunk(std::string& out, const char* type, const std::string& data)
{
    const std::string body = type + data;
    PutNumber(out, static_cast<u32>(data.size()));
    out += body;
    PutNumber(
        out, static_cast<u32>(crc32(0, reinterpret_cast<const Bytef*>(body.data()), static_cast<uInt>(body.size()))));
}

bool SavePng(const std::string& hostPath, u32 width, u32 height, std::span<const u8> rgb)
{
    const std::size_t rowSize = width * std::size_t { 3 };
    std::string rows;
    for (u32 y = 0; y < height; y++) {
        rows += '\0'; // the row is stored as it is
        rows.append(reinterpret_cast<const char*>(rgb.data()) + y * rowSize, rowSize);
    }
    uLongf packedSize = compressBound(rows.size());
    std::string packed(packedSize, '\0');
    compress(
        reinterpret_cast<Bytef*>(packed.data()), &packedSize, reinterpret_cast<const Bytef*>(rows.data()), rows.size());
    packed.resize(packedSize);

    std::string header;
    PutNumber(header, width);
    PutNumber(header, height);
    header += std::string("\x08\x02\0\0\0", 5); // 8 bits, red-green-blue, not interlaced

    std::string out = "\x89PNG\r\n\x1A\n";
    PutChunk(out, "IHDR", header);
    PutChunk(out, "IDAT", packed);
    PutChunk(out, "IEND", {});
    std::ofstream file(hostPath, std::ios::binary);
    return static_cast<bool>(file.write(out.data(), static_cast<std::streamsize>(out.size())).flush());
}

} // namespace plat
