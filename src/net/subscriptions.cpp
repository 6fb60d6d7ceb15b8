/*
 * Turns the library's reports on servers, sessions and players on and off. Switching servers or
 * sessions off also posts a k_ListReset, which the lists answer by clearing themselves; for
 * players, the waiting messages are removed from the queue instead.
 */
#include "net/subscriptions.h"

#include "core/base/byte_writer.h"
#include "net/delta.h"
#include "net/session_state.h"

static i32 Request(bool on, std::span<const u8> key)
{
    // Whatever error the library gives becomes 1.
    return veln::dpRequestObjectDeltas(g_hNetSession, on, key) == 0 ? 0 : 1;
}

static void ResetList(veln::ObjectClass objects)
{
    ByteWriter key;
    // The same key that NetRecordListener builds from its object class, so that IsForList
    // recognises the message.
    WriteNetKey(key, { 1, { objects } });
    PostNetMessage(NetMessage(net_message::k_ListReset, key.GetBytes()));
}

i32 WatchServers(bool on)
{
    // The class, then the session type with its low byte first: a type of 0x1234 would give 0x34,
    // 0x12.
    constexpr u8 k_Key[] = { veln::k_ClassServer, veln::k_SessionType & 0xff, veln::k_SessionType >> 8 };
    if (!on)
        ResetList(veln::k_ClassServer);
    return Request(on, k_Key);
}

i32 WatchSessions(bool on)
{
    constexpr u8 k_Key[] = { veln::k_ClassSession };
    constexpr u8 k_OtherKey[] = { veln::k_ClassOther }; // stays on
    if (!on)
        ResetList(veln::k_ClassSession);
    const i32 result = Request(on, k_Key);
    // Requested even when sessions are switched off or the first request failed. The result is 1
    // if either of the two was refused.
    return Request(true, k_OtherKey) != 0 ? 1 : result;
}

i32 WatchPlayers(bool on, const NetKeyData& session)
{
    const NetKeyData key = NetKeyData::OfPlayersIn(session);
    if (!on) {
        // Otherwise reports on players of a session no longer watched would still be delivered.
        // Messages of other types and for other lists stay queued.
        g_NetMessageQueue.RemoveIf([&](const NetMessage& message) {
            return message.GetType() == net_message::k_ObjectChanged && MatchesListKey(key, NetDelta(message).set);
        });
    }
    return Request(on, key.GetBytes());
}
