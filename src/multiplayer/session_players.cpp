/*
 * Points player lists at a session by stopping the monitoring, switching each list and starting it
 * again, so that the new report meets lists that already expect this session.
 */
#include "multiplayer/session_players.h"

#include "net/net_func.h"
#include "net/player_lists.h"

void ShowPlayersOf(const NetKeyData& session, std::initializer_list<NetPlayerList*> lists)
{
    g_pNETFunc->MonitorPlayers(false, session);
    for (NetPlayerList* list : lists)
        list->ShowPlayersOf(session);
    g_pNETFunc->MonitorPlayers(true, session); // all that there are, anew
}

void MeetPlayersOf(const NetKeyData& session, std::initializer_list<NetPlayerList*> lists)
{
    NetSharedPlayerList::SetSession(&session);
    ShowPlayersOf(session, lists);
}
