/*
 * Computes a checksum byte by byte, with a table built at compile time that holds the effect of
 * eight shifts for each top byte.
 */
#include "core/base/crc32.h"

#include <array>

static constexpr std::array<u32, 256> k_Crc32Table = [] {
    std::array<u32, 256> table {};
    for (u32 i = 0; i < table.size(); ++i) {
        u32 entry = i << 24;
        for (int bit = 0; bit < 8; ++bit)
            entry = entry << 1 ^ (entry >> 31 != 0 ? 0x04C11DB7 : 0);
        table[i] = entry;
    }
    return table;
}();

u32 Crc32(std::span<const u8> bytes)
{
    u32 crc = 0xFFFFFFFF;
    // The top byte leaves crc in the shift and picks the entry instead, so the index stays below
    // 256.
    for (const u8 byte : bytes)
        crc = crc << 8 ^ k_Crc32Table[crc >> 24 ^ byte];
    return ~crc;
}
