/*
 * Carries an open network session from the shell to the game and back. On the way out,
 * HandOffToNetworkAPI moves the session from g_pNETFunc into a Network_API object, describes the
 * game in the launch record, leaves the object's handle there and asks the shell to quit. On the
 * way back, TakeBackSession uses that handle to resume the session in a new g_pNETFunc. A
 * keep-alive thread runs in between.
 */
#include "multiplayer/hand_off.h"

#include "core/base/text.h"
#include "gamedata/gear_database.h"
#include "kx3shell.h"
#include "multiplayer/game_kinds.h"
#include "multiplayer/gear_lab.h"
#include "net/net_func.h"
#include "net/network_api.h"
#include "net/player_profile.h"
#include "shell/launch_vehicle.h"
#include "shell/shell_app.h"
#include "ui/app.h"

#include <iterator>

// ---- what the game is told ------------------------------------------------------------------------------------------

static void DescribeRules(const nf_GameSetup& setup, MultiplayerLaunch* launch)
{
    // Indexed by game type: type 0 becomes mode 6 and type 3 becomes 5. A type from 5 on has no
    // entry and gives -1.
    constexpr i32 k_Modes[] = { 6, 1, 2, 5, 3 }; // as the game numbers the types
    constexpr i32 k_Duel = 6;
    const u32 type = setup.GetGameType();
    launch->netMode = type < std::size(k_Modes) ? k_Modes[type] : -1;
    // This k_Duel is a mode of the game, not the set of the same name in game_kinds. Such a duel
    // gets a kill limit of 1, whatever the setup says.
    const bool endsWithFirstKill = launch->netMode == k_Duel && setup.GetVictoryCondition() == k_OneIsDown;
    launch->killLimit = endsWithFirstKill ? 1 : setup.GetKillLimit();
    launch->scoreLimit = setup.GetScoreLimit();
    launch->timeLimit = setup.GetTimeLimit();
    std::ranges::fill(launch->lives, setup.GetLives());
    launch->victoryFlag = setup.GetVictoryCondition() == k_OneGivesUp;
    launch->friendlyFire = setup.GetFriendlyFire();
}

static void NamePlayers(const NetGamePlayerList& players, MultiplayerLaunch* launch)
{
    // Runs over all places of the record, so that those without a player are emptied and keep no
    // older name.
    for (std::size_t i = 0; i < std::size(launch->players); ++i) {
        const NetPlayer* player = players.GetAt(i);
        SetField(launch->players[i], player != nullptr ? player->GetName() : "");
    }
}

static void DescribePlayer(const NetPlayer& player, MultiplayerLaunch* launch)
{
    const u8 team = player.GetTeam();
    // Only 1 and 2 are passed on; a player with team 0 is put into team 1.
    launch->netTeam = team == 2 ? 2 : 1;
    launch->always1 = 1;
    launch->captain = player.IsCaptain();
}

// Without the weapons that the game forbids.
static void DescribeVehicle(GearDatabase& gears, const nf_GameSetup& setup, LaunchVehicle* vehicle)
{
    const NetPlayerProfile& profile = g_NetLocalProfile;
    FillLaunchVehicle(gears, profile.GetGearName(), profile.GetVariantName(), setup.GetValidWeapons(), vehicle);
    SetField(vehicle->playerInfo, profile.GetInfo());
}

static void DescribeGame(ShellApp& app, const NetPlayer& player, LaunchRecord* record)
{
    record->shell.returnedFromGame = record->shell.networkGame = 1;
    record->shell.lastGameType = GAME_MULTI_PLAYER;
    SetField(record->shell.pilotName, player.GetName());
    record->launch.gameType = GAME_MULTI_PLAYER;
    SetField(record->launch.mission, g_GameSetup.GetMissionName());
    DescribeVehicle(*app.GetData().GetGearDatabase(), g_GameSetup, &record->launch.net.netVehicle);
    DescribeRules(g_GameSetup, &record->launch.net);
    DescribePlayer(player, &record->launch.net);
}

// ---- the session ----------------------------------------------------------------------------------------------------

bool HandOffToNetworkAPI(ShellApp& app)
{
    LaunchRecord* record = app.GetLaunchRecord();
    const NetPlayer player = g_pNETFunc->GetLocalPlayer();
    auto game = std::make_unique<Network_API>();
    // All that can fail stands here, before the session is released. After false the caller can
    // still close it through g_pNETFunc.
    if (record == nullptr || !FindNetVehicle(app) || !game->ConnectExisting(g_pNETFunc->GetSession(), player))
        return false;
    game->StoreNSAIPlayers(g_pNETFunc->GetAIPlayers());
    game->StoreNSGameSetup(g_GameSetup);
    game->StoreNSPlayerStats(g_pNETFunc->GetPlayerStats());
    NamePlayers(g_pNETFunc->GetTeams(), &record->launch.net);
    // Only after the lists, statistics and teams have been read from it.
    g_pNETFunc->ReleaseSession();
    game->StartKeepAliveThread();

    DescribeGame(app, player, record);
    // The object now belongs to the keeper, and the record holds only the handle with which
    // TakeNetworkAPI gets it back.
    record->launch.netAPI = KeepNetworkAPI(std::move(game));
    app.RequestLaunch();
    app.GetApp()->RequestQuit();
    return true;
}

void TakeBackSession(ShellApp& app)
{
    LaunchRecord* record = app.GetLaunchRecord();
    // Only a return from a network game has a session to take back.
    if (record == nullptr || record->shell.returnedFromGame == 0 || record->shell.lastGameType != GAME_MULTI_PLAYER)
        return;
    // The handle is cleared in the record at once, so that it cannot be used twice.
    const auto game = TakeNetworkAPI(std::exchange(record->launch.netAPI, 0));
    if (game == nullptr)
        return;
    game->StopKeepAliveThread();
    g_GameSetup = game->GetNSGameSetup();
    CreateNETFunc();
    // Reads from the old object, which therefore disconnects only afterwards.
    g_pNETFunc->Resume(game->GetDP(), &game->GetNSPlayerStats(), false, game->GetPlayer().GetName());
    game->Disconnect();
}

void EndKeptSession()
{
    KeepNetworkAPI(nullptr);
}
