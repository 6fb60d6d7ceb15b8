// What tells one network record from another.
#pragma once

#include "core/base/types.h"

#include <span>

class ByteReader;
class ByteWriter;

// The key of a server, session or player, or of a list of them, as the library and messages have it. The first byte of
// a list's key is a veln::ObjectClass.
struct NetKeyData
{
    i16 length = 0; // 0 to 14
    u8 bytes[14] {};

    static NetKeyData From(std::span<const u8> bytes); // what fits
    static NetKeyData OfPlayer(u16 id);
    static NetKeyData OfPlayersIn(const NetKeyData& session);

    std::span<const u8> GetBytes() const { return { bytes, static_cast<std::size_t>(length) }; }
    bool operator==(const NetKeyData& other) const;

    // Keys of records that are made here: k_CounterStart, stepped before each use. None holds a zero.
    void Increment();
};
static_assert(sizeof(NetKeyData) == 16);

inline constexpr NetKeyData k_CounterStart { 1, { 0 } };

NetKeyData ReadNetKey(ByteReader& reader); // 16 bytes of a message
void WriteNetKey(ByteWriter& writer, const NetKeyData& key);

// Whether a message about "key" concerns the list. Of player lists only the end of the session's key counts.
bool MatchesListKey(const NetKeyData& list, const NetKeyData& key);

// The base of every network record.
class NetKey
{
public:
    NetKey() = default;
    explicit NetKey(const NetKeyData& data)
        : m_key(data)
    { }

    const NetKeyData& GetKeyData() const { return m_key; }
    void SetKeyData(const NetKeyData& data) { m_key = data; }
    bool Equals(const NetKey& other) const { return m_key == other.m_key; }

private:
    NetKeyData m_key;
};
