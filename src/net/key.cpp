/*
 * Makes, compares and steps the short byte keys of network records, and moves them in and out of
 * messages. Whatever is built from outside bytes is cut to the 14 that fit, since the other
 * methods use the length without checking it.
 */
#include "net/key.h"

#include "core/base/byte_reader.h"
#include "core/base/byte_writer.h"
#include "net/dp/blocks.h"

#include <algorithm>
#include <utility>

static constexpr std::size_t k_MostBytes = sizeof NetKeyData::bytes;

NetKeyData NetKeyData::From(std::span<const u8> bytes)
{
    NetKeyData key;
    key.length = static_cast<i16>(std::min(bytes.size(), k_MostBytes));
    std::copy_n(bytes.begin(), key.length, key.bytes);
    return key;
}

NetKeyData NetKeyData::OfPlayer(u16 id)
{
    // Low byte first: id 0x1234 becomes 34 12.
    return { 2, { static_cast<u8>(id), static_cast<u8>(id >> 8) } };
}

NetKeyData NetKeyData::OfPlayersIn(const NetKeyData& session)
{
    NetKeyData key { 1, { veln::k_ClassPlayer } };
    // The class takes the first byte, so at most 13 bytes of the session's key fit behind it.
    for (const u8 byte : session.GetBytes().first(std::min<std::size_t>(session.length, k_MostBytes - 1)))
        key.bytes[key.length++] = byte;
    return key;
}

bool NetKeyData::operator==(const NetKeyData& other) const
{
    return std::ranges::equal(GetBytes(), other.GetBytes());
}

void NetKeyData::Increment()
{
    // A last byte of 0xff is not carried over; the key grows instead. FF becomes FF 01, because
    // the added byte is 0 until the step below. The key must hold at least one byte.
    if (bytes[length - 1] == 0xff) {
        if (length == k_MostBytes)
            return;
        ++length;
    }
    ++bytes[length - 1];
}

NetKeyData ReadNetKey(ByteReader& reader)
{
    const auto raw = reader.Read<NetKeyData>();
    // The length comes from the message and may be negative or above 14, so it is clamped before
    // it is used. Bytes behind it are dropped and end up as zeros.
    return NetKeyData::From(std::span(raw.bytes).first(std::clamp<i32>(raw.length, 0, k_MostBytes)));
}

void WriteNetKey(ByteWriter& writer, const NetKeyData& key)
{
    writer.Write(key);
}

static std::pair<u8, u8> GetEnd(const NetKeyData& key)
{
    // A key of fewer than two bytes is filled up with 0 in front.
    const auto byte = [&](i32 index) { return index < 0 ? u8 { 0 } : key.bytes[index]; };
    return { byte(key.length - 2), byte(key.length - 1) };
}

bool MatchesListKey(const NetKeyData& list, const NetKeyData& key)
{
    if (list.bytes[0] != veln::k_ClassPlayer)
        return list == key;
    // A list key ending in 05 12 matches any player key with the same last two bytes, whatever
    // stands between them and the class.
    return key.bytes[0] == veln::k_ClassPlayer && GetEnd(list) == GetEnd(key);
}
