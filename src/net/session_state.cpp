/*
 * Defines the state that the session layer and the network records share, and the function that
 * puts all of it back to its starting values. A variable added here needs its line in that
 * function too, or it keeps its old value after a reset.
 */
#include "net/session_state.h"

#include "core/base/run_reset.h"

i32 g_NetState = net_state::k_NoSessionLayer;
veln::dp_s* g_hNetSession = nullptr;
NetSession g_CurrentSession;
NetLobby g_DefaultLobby;
NetGameRecord g_CurrentGame;
NetPlayer g_NetLocalPlayer;
bool g_NetIsHost = false;
bool g_GameDescKnown = false;
bool g_GameRulesKnown = false;
NetKeyList g_MuteList;
NetKeyList g_KickedFromList;

static const RunReset k_Reset { [] {
    g_NetState = net_state::k_NoSessionLayer;
    // Only forgets the handle; nothing is closed here.
    g_hNetSession = nullptr;
    g_CurrentSession = NetSession();
    g_DefaultLobby = NetLobby();
    g_CurrentGame = NetGameRecord();
    g_NetLocalPlayer = NetPlayer();
    g_NetIsHost = g_GameDescKnown = g_GameRulesKnown = false;
    g_MuteList.DeleteAll();
    g_KickedFromList.DeleteAll();
} };
