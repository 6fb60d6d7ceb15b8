// How the windows of the network bring each other on the screen. They know one another only by these functions; the
// controller, which owns them all, does what they say (net_shell.cpp).
#pragma once

#include "core/base/types.h"

class NetMessage;
class NetPlayer;
class NetPlayerProfile;
class nf_GameSetup;
class ozu_Window;

// ---- pages: one is on the screen, with what lies over it
enum class NetLayer : u32 {
    Connection = 0,
    Server = 1,
    PlayerSelect = 2,
    Lobby = 4,
    LobbyChange = 5,
    GameSelect = 6,
    Launch = 9
};
// While the player is in the gear editor, a new page ends that with all that lies over it, and nothing comes over it.
void PushLayer(NetLayer layer);    // in place of the present one, also of the gear editor over it
void ShowOver(ozu_Window& window); // in front, until somebody takes it off or the page changes
void TakeOff(ozu_Window& window);
void CloseProgram(); // after this frame

void ShowLobby();                                 // which waits until a lobby has been entered
void NoteLobbyEntered(const NetMessage& message); // k_InLobby came while another page was on the screen
void ShowLaunchWindow();                          // for g_GameSetup, which has just been joined or made
void ShowStatistics(i32 gameType);                // over the page
bool AreStatisticsShown();

// ---- players, as they are stored on this machine
enum class ProfileMode {
    Edit,     // before a game: who the player is
    View,     // another player, in a lobby
    Captain,  // the own profile in a game
    ViewGame, // another player, in a game
    Grant,    // another one of the captain's team: how much he may bring
    Own       // the own profile of somebody who is no captain
};
void ShowProfile(NetPlayerProfile* profile, ProfileMode mode);                                 // null: a new one
void ShowPeerProfile(const NetPlayer& player, const NetMessage& playerData, ProfileMode mode); // k_PlayerData
void AddProfile(NetPlayerProfile& profile);                                                    // and plays as him
void KeepProfile(const NetPlayerProfile& profile);           // what has changed of one who is listed
NetPlayerProfile& FindOrAddProfile(const NetPlayer& player); // by his name
void PublishLocalPlayer();                                   // g_NetLocalProfile: to the others, and into the list

// ---- games, as they are stored on this machine
void ShowRules(nf_GameSetup* setup);      // null: of a new one
void SettleRules();                       // of the game from a launch file, which has none yet
void AddGame(nf_GameSetup& setup);        // and hosts it
void KeepGame(const nf_GameSetup& setup); // what has changed of one that is listed
