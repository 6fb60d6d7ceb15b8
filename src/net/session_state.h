// What the session layer and the network records both know. Only the session layer changes it, unless a line says so.
#pragma once

#include "net/game_record.h"
#include "net/player.h"

namespace net_state {

// In these the session layer waits for the player.
inline constexpr i32 k_InSession = 0; // a lobby or a game, with the local player in it
inline constexpr i32 k_Idle = 8;      // not connected
inline constexpr i32 k_ServerList = 10;
inline constexpr i32 k_ServerChosen = 11;   // he may log in
inline constexpr i32 k_Ready = 12;          // connected, in no session
inline constexpr i32 k_NoSessionLayer = 24; // there never was one, or a game has its session

// In these it does something, or waits for the library.
inline constexpr i32 k_CreatingPlayer = 7;
inline constexpr i32 k_Connecting = 9;
inline constexpr i32 k_FindLobby = 14;
inline constexpr i32 k_OpeningLobby = 15;
inline constexpr i32 k_OpenSession = 16; // g_CurrentSession
inline constexpr i32 k_OpeningSession = 17;
inline constexpr i32 k_Destroy = 18; // the connection
inline constexpr i32 k_Close = 19;   // the session
inline constexpr i32 k_Closing = 20;
inline constexpr i32 k_Pause = 21;
inline constexpr i32 k_CreatePlayer = 22;

} // namespace net_state

extern i32 g_NetState;              // one of net_state
extern veln::dp_s* g_hNetSession;   // null: not connected
extern NetSession g_CurrentSession; // open, or about to be opened
extern NetLobby g_DefaultLobby;     // is opened where there is no other
extern NetGameRecord g_CurrentGame; // hosted or joined
extern NetPlayer g_NetLocalPlayer;  // as the library made him
extern bool g_NetIsHost;            // of the game
extern bool g_GameDescKnown;        // of g_CurrentGame, which sets both when they arrive
extern bool g_GameRulesKnown;
extern NetKeyList g_MuteList;       // players whose chat is not shown
extern NetKeyList g_KickedFromList; // games that have thrown the local player out; it only grows
