// Record archives and the picture records in them, as they lie on disk. Little-endian.
//
// A ZFS3 file begins with its header. Blocks of entries lie anywhere behind it, each naming the next one, and so do the
// records.
#pragma once

#include "core/base/types.h"

#include <array>

inline constexpr std::array<char, 4> k_ZfsMagic { 'Z', 'F', 'S', '3' };
inline constexpr u32 k_ZfsVersion = 1;
inline constexpr u32 k_ZfsNameSize = 16;
inline constexpr u32 k_ZfsBlockEntries = 100;
inline constexpr u32 k_ZfsDeleted = 1;

struct ZfsHeader
{
    std::array<char, 4> magic = k_ZfsMagic;
    u32 version = k_ZfsVersion;
    u32 nameSize = k_ZfsNameSize;
    u32 blockEntries = k_ZfsBlockEntries;
    u32 records = 0;
    u32 unused = 0;
    u32 firstBlock = 0;
};
static_assert(sizeof(ZfsHeader) == 28);

struct ZfsEntry
{
    char name[k_ZfsNameSize] {}; // ends with a NUL; an empty one ends the block
    u32 offset = 0;
    u32 unused1 = 0;
    u32 size = 0;
    u32 unused2 = 0;
    u32 flags = 0;
};
static_assert(sizeof(ZfsEntry) == 36);

struct ZfsBlock
{
    u32 nextBlock = 0; // 0: the last one
    ZfsEntry entries[k_ZfsBlockEntries];
};
static_assert(sizeof(ZfsBlock) == 3604);

// ---- pictures. Records begin at a multiple of 4, so that their pixels can be drawn in place.

inline constexpr std::array<char, 4> k_RimMagic { 'R', 'I', 'M', 'F' };
inline constexpr std::array<char, 4> k_AlpMagic { 'A', 'L', 'P', 'H' };
inline constexpr u32 k_PictureVersion = 1;

// NAME.rim: the header, then pitch * height bytes of 16-bit pixels, top row first, in the layout of the archive.
struct RimHeader
{
    std::array<char, 4> magic = k_RimMagic;
    u32 version = k_PictureVersion;
    std::int16_t width = 0, height = 0, pitch = 0;
    u16 flags = 0;
};
static_assert(sizeof(RimHeader) == 16);

// NAME.alp: the header, then a byte for each pixel of NAME.rim, top row first. 255 is opaque.
struct AlpHeader
{
    std::array<char, 4> magic = k_AlpMagic;
    u32 version = k_PictureVersion;
    u32 unused[2] {};
};
static_assert(sizeof(AlpHeader) == 16);
