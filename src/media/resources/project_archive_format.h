// The two files of a project archive, as they lie on disk. Little-endian, nothing between the fields.
//
// NAME.map, the index: u32 number of items, u32 number of types, the types; u32 number of groups, the groups; u32
// number of unpackers, their names in fields of k_PrjUnpackerName bytes; the items, by name within each type. NAME.prj,
// the data: items, each a header and its bytes.
#pragma once

#include "core/base/types.h"

inline constexpr u32 k_PrjMostUnpackers = 15;
inline constexpr std::size_t k_PrjUnpackerName = 16;
inline constexpr std::size_t k_PrjNameLength = 8; // names and types fill their fields, without a NUL
inline constexpr std::size_t k_PrjTypeLength = 4;

#pragma pack(push, 1)

struct PrjTypeEntry
{
    char name[k_PrjTypeLength];
    u32 items;
};
static_assert(sizeof(PrjTypeEntry) == 8);

// Items of one type that follow one another in the data file.
struct PrjGroup
{
    char type[k_PrjTypeLength];
    u32 offset;
    u32 count;
};
static_assert(sizeof(PrjGroup) == 12);

struct PrjItemEntry
{
    char name[k_PrjNameLength];
    char type[k_PrjTypeLength];
    u32 offset; // of the header in the data file
    u32 unused;
};
static_assert(sizeof(PrjItemEntry) == 20);

struct PrjItemHeader
{
    char name[k_PrjNameLength];
    char type[k_PrjTypeLength];
    u16 method; // 0: stored; otherwise the number of the unpacker, from 1
    u32 unpackedSize;
    u32 packedSize; // of the bytes that follow
};
static_assert(sizeof(PrjItemHeader) == 22);

#pragma pack(pop)
