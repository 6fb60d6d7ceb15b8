// The records that the library and its callers exchange, field by field. Numbers stand at odd places: take them by
// value.
#pragma once

#include "net/dp/dp.h"

#include <bit>
#include <cstddef>
#include <string_view>

namespace veln {

inline constexpr u16 k_SessionType = 517; // of this game, on every server
inline constexpr u32 k_LobbyWord = 31;    // the user word of a lobby

enum SessionFlag : u16 {
    k_IsWish = 0x01, // a new session; never set in one that exists
    k_AdmitsPlayers = 0x04,
    k_IsLobby = 0x10,
};

enum PlayerFlag : u8 { // in the blob's first byte
    k_TeamBits = 0x1f,
    k_IsReady = 0x20,
    k_IsCaptain = 0x40,
};

#pragma pack(push, 1)

struct SessionFields
{
    u8 length = 95;
    u8 key[4] {}; // high byte first
    u8 unused5[8] {};
    u16 type = k_SessionType;
    i16 order = 0;
    u16 mostPlayers = 30;
    u16 players = 0;
    u16 flags = k_IsWish;
    char name[32] {};
    u8 userData[10] {};
    char password[10] {};
    u8 unused75[4] {};
    u32 userWord = 0;
    u8 unused83[12] {};

    u32 GetKey() const { return u32 { key[0] } << 24 | u32 { key[1] } << 16 | u32 { key[2] } << 8 | key[3]; }
    void SetKey(u32 value);
    bool Has(SessionFlag flag) const { return (flags & flag) != 0; }
    void Set(SessionFlag flag, bool on) { flags = static_cast<u16>(on ? flags | flag : flags & ~flag); }
    bool HasRoom() const { return players < mostPlayers; }

    void TakeDescription(const SessionFields& other); // what a host may change
};
static_assert(sizeof(SessionFields) == sizeof(SessionBlock));
static_assert(offsetof(SessionFields, type) == 13 && offsetof(SessionFields, name) == 23);
static_assert(offsetof(SessionFields, userWord) == 79);

struct PlayerFields
{
    u16 id = 0;
    u8 unused2[12] {};
    char name[24] {};
    u8 blobLength = 0;
    u8 blob[16] {};

    u8 GetFlags() const { return blobLength > 0 ? blob[0] : 0; }
    void SetBlob(std::span<const u8> bytes); // what fits
};
static_assert(sizeof(PlayerFields) == 55);

struct ServerFields
{
    u8 unused0[2] {};
    u16 ping = 0;
    u8 unused4[6] {};
    char name[66] {};
    u16 players = 0;
    u8 unused78[20] {};
};
static_assert(sizeof(ServerFields) == 98);

struct ObjectKey
{
    i16 length = 0;
    u8 bytes[12] {};
};
ObjectKey MakeObjectKey(std::span<const u8> bytes);

// How an object changed, as 0x2B64 tells it.
enum class Change : u8 { Deleted = 0x15, Created = 0x1A, Changed = 0x1B };

// The packet 0x2B64, without the object at its end.
struct DeltaHead
{
    u16 type = 0x2B64;
    u8 unused0[2] {};
    u16 ping = 0;
    u32 flags = 0;
    u32 change = 0;
    ObjectKey set, object;
};
static_assert(sizeof(DeltaHead) == 42);

#pragma pack(pop)

// What a key's first byte names, in the keys of sets.
enum ObjectClass : u8 { k_ClassSession = 1, k_ClassPlayer = 3, k_ClassServer = 10, k_ClassOther = 31 };

enum DeltaFlag : u32 { k_IsOwnPlayer = 1, k_IsInOpenSession = 2, k_IsHost = 4 };

inline SessionFields ToFields(const SessionBlock& block)
{
    return std::bit_cast<SessionFields>(block);
}
inline SessionBlock ToBlock(const SessionFields& fields)
{
    return std::bit_cast<SessionBlock>(fields);
}

// Cut to its field, ended, with blanks for control characters.
void TakeText(std::span<char> field, std::string_view text);
std::string_view GetText(std::span<const char> field); // up to its first NUL

// The same for a whole record from outside.
void Clean(SessionFields* session);
void Clean(PlayerFields* player);

} // namespace veln
