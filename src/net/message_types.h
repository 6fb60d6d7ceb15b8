// Everything that the session layer, the network library and other players say. The low byte of a type is a letter that
// tells who speaks: 'n' the session layer, here or at another player's, 'd' the library. Behind a type stands what
// comes with it.
#pragma once

#include "core/base/types.h"

namespace net_message {

inline constexpr u16 k_InGame = 0x006E;      // session key: the local player is in a game
inline constexpr u16 k_InLobby = 0x016E;     // session key
inline constexpr u16 k_RowChanged = 0x026E;  // list key, key: somebody was muted, or a game has thrown the player out
inline constexpr u16 k_ListReset = 0x036E;   // list key
inline constexpr u16 k_Description = 0x056E; // session block of the current game
inline constexpr u16 k_Rules = 0x066E;       // packed game record
inline constexpr u16 k_IsHostNow = 0x076E;   // this machine
inline constexpr u16 k_Captain = 0x086E;     // u8: whether the addressee is one
inline constexpr u16 k_Launch = 0x096E;
inline constexpr u16 k_PlayerData = 0x0A6E;   // what the library keeps for the player who was asked for
inline constexpr u16 k_SetData = 0x0C6E;      // packed player record: the addressee takes it over
inline constexpr u16 k_Introduction = 0x0D6E; // player block of a newcomer
inline constexpr u16 k_Kicked = 0x0E6E;
inline constexpr u16 k_LobbyChanged = 0x0F6E; // as k_ObjectChanged
inline constexpr u16 k_GameChanged = 0x106E;  // as k_ObjectChanged
inline constexpr u16 k_AIPlayer = 0x116E;     // packed AI player
inline constexpr u16 k_AIPlayerRemoved = 0x126E;
inline constexpr u16 k_AIPlayerChanged = 0x136E;
inline constexpr u16 k_Statistics = 0x146E; // packed statistics of a player
inline constexpr u16 k_StatisticsRemoved = 0x156E;
inline constexpr u16 k_StatisticsChanged = 0x166E;
inline constexpr u16 k_LoggedIn = 0x176E;
inline constexpr u16 k_LoginRefused = 0x186E;
inline constexpr u16 k_ConnectionLost = 0x196E; // or never made, or no lobby could be opened
inline constexpr u16 k_SessionLost = 0x1A6E;    // could not be opened, or was closed
inline constexpr u16 k_CaptainKicks = 0x1B6E;   // the addressee leaves the game
inline constexpr u16 k_Welcome = 0x1C6E;        // answers an introduction
inline constexpr u16 k_GameOpened = 0x1D6E;
inline constexpr u16 k_NotReady = 0x1E6E; // the local player withdraws his wish to launch
inline constexpr u16 k_NewTeam = 0x1F6E;  // u8: the addressee's team

inline constexpr u16 k_FirstCamouflage = 0x0073;  // file name for team 1
inline constexpr u16 k_SecondCamouflage = 0x0173; // and for team 2
inline constexpr u16 k_ThreatAllowance = 0x0273;  // i32

inline constexpr u16 k_Chat = 0x6863; // kind, text with its NUL

inline constexpr u16 k_ObjectChanged = 0x2B64; // NetDelta
inline constexpr u16 k_LoginReply = 0x2D64;    // u32 account status, u32 result
inline constexpr u16 k_PlayerLeft = 0x3264;    // u16 player id
inline constexpr u16 k_HostMoved = 0x3764;     // to this machine
inline constexpr u16 k_SessionCloses = 0x3964;

} // namespace net_message
