/*
 * Keeps a list of servers in step with the library's messages: a reset empties it, and a change
 * becomes a NetServer that Follow applies to records and rows alike.
 */
#include "net/server.h"

static bool IsListed(const veln::ServerFields& record)
{
    constexpr i16 k_Hidden = 100;
    i16 state;
    // Copied bytewise, because the field need not be aligned for an i16.
    std::memcpy(&state, record.unused4, sizeof state);
    return state != k_Hidden;
}

bool NetServerList::OnNetMessage(const NetMessage& message)
{
    if (message.GetType() == net_message::k_ListReset && IsForList(message))
        Clear();
    if (message.GetType() != net_message::k_ObjectChanged)
        return false;

    const NetDelta delta(message);
    if (!IsForList(delta.set))
        return false;
    const auto record = delta.GetObject<veln::ServerFields>();
    const bool isShown = delta.change == veln::Change::Created || delta.change == veln::Change::Changed;
    // A created or changed server with state 100 counts as handled but is not stored; a deletion
    // goes to Follow whatever the state.
    return (isShown && !IsListed(record)) || Follow(delta.change, NetServer(record, delta.object));
}
