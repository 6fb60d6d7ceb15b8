/*
 * Unpacks the report of a change into plain fields, and tells from it, or from a message of
 * departure, which player has left.
 */
#include "net/delta.h"

#include "core/base/byte_reader.h"

static NetKeyData GetKey(const veln::ObjectKey& key)
{
    const i16 length = key.length; // it stands at an odd place
    // The length comes from the message, so it is clamped to the array: -1 gives an empty key, and
    // 20 takes 12 bytes.
    return NetKeyData::From(std::span(key.bytes).first(std::clamp<i32>(length, 0, sizeof key.bytes)));
}

NetDelta::NetDelta(const NetMessage& message)
{
    ByteReader reader(message.GetBuffer());
    const auto head = reader.Read<veln::DeltaHead>();
    ping = head.ping;
    flags = head.flags;
    change = static_cast<veln::Change>(head.change);
    set = GetKey(head.set);
    object = GetKey(head.object);
    // The span owns nothing, so the bytes it points to must outlive the delta.
    bytes = reader.ReadBytes(reader.GetLeft());
}

std::optional<u16> FindWhoLeft(const NetMessage& message)
{
    if (message.GetType() == net_message::k_PlayerLeft)
        return ByteReader(message.GetData()).ReadU16();
    if (message.GetType() != net_message::k_ObjectChanged)
        return std::nullopt;
    const NetDelta delta(message);
    // A player deleted from the list of some other session does not count as one who left.
    const bool hasLeft = delta.IsAbout(veln::k_ClassPlayer) && delta.change == veln::Change::Deleted
        && (delta.flags & veln::k_IsInOpenSession) != 0;
    return hasLeft ? std::optional(delta.GetObject<veln::PlayerFields>().id) : std::nullopt;
}
