/*
 * Fills the list of connections and keeps the statistics lists current. The connections are copied
 * once, when the list is built, and no message changes them. The statistics follow the messages of
 * the session, which store, remove or clear records.
 */
#include "multiplayer/lists/net_lists.h"

#include "core/base/text.h"
#include "net/net_func.h"

ConnectionListBox::ConnectionListBox(
    i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action)
    : NetListBox(result, id, block, std::move(callback), action)
{
    if (*result != result::k_Ok || g_pNETFunc == nullptr)
        return;
    for (const auto& transport : g_pNETFunc->GetTransports()) {
        if (transport->GetKind() == NetTransport::k_Other)
            continue;
        // The name is changed in a copy, so the transport of the session layer keeps its own.
        NetTransport shown = *transport;
        shown.SetName(ToUpper(shown.GetName()));
        Store(shown);
    }
    // The first row is the fallback; the loop below selects another if it finds the transport in
    // use.
    SelectItem(0);
    const NetTransport* current = g_pNETFunc->GetActiveTransport(); // of who is back from a game
    for (const auto& shown : *this) {
        if (current != nullptr && GetField(shown->GetLibraryInfo().path) == GetField(current->GetLibraryInfo().path))
            SelectRecord(shown->GetKeyData());
    }
}

bool StatsListListener::OnNetMessage(const NetMessage& message)
{
    const u16 type = message.GetType();
    if (type == net_message::k_GameOpened) {
        Clear();
        return true;
    }
    if (type != net_message::k_Statistics && type != net_message::k_StatisticsChanged
        && type != net_message::k_StatisticsRemoved)
        return false;
    PlayerStatRecord stat;
    // A record that does not load is dropped, but the message still counts as handled.
    if (!stat.Load(message.GetData()))
        return true;
    if (type == net_message::k_StatisticsRemoved)
        Remove(stat);
    else
        Store(stat);
    return true;
}
