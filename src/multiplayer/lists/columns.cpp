#include "multiplayer/lists/columns.h"

#include "controls/string_table.h"
#include "core/base/run_reset.h"
#include "core/base/text.h"
#include "core/layout/layout.h"
#include "net/game_setup.h"
#include "net/player_profile.h"
#include "net/player_stats.h"
#include "net/server.h"
#include "net/transport.h"

#include <memory>

// ---- words ----------------------------------------------------------------------------------------------------------

static std::unique_ptr<ozu_StringTable> g_GameTypes, g_PlayerPrefixes;

static const RunReset k_Reset { FreeColumnTexts };

static i32 LoadTable(std::unique_ptr<ozu_StringTable>* table, const char* block)
{
    i32 result = result::k_Ok;
    table->reset(Make<ozu_StringTable>(&result, block));
    return result;
}

i32 LoadColumnTexts()
{
    const i32 result = LoadTable(&g_GameTypes, "host.shorttypes");
    return result == result::k_Ok ? LoadTable(&g_PlayerPrefixes, "host.playertypes") : result;
}

void FreeColumnTexts()
{
    g_GameTypes.reset();
    g_PlayerPrefixes.reset();
}

static std::string GetWord(const std::unique_ptr<ozu_StringTable>& table, i32 index)
{
    const char* word = table != nullptr ? table->GetString(index) : nullptr;
    return word != nullptr ? word : "";
}

static std::string GetGameType(const nf_GameSetup& setup)
{
    return GetWord(g_GameTypes, static_cast<i32>(setup.GetGameType()));
}

static std::string GetPing(const NetPlayer& player)
{
    constexpr std::size_t k_Longest = 15;
    if (player.GetPing() != 0)
        return FormatText("%05d", player.GetPing());
    return ReadLdlText("lobby.pingna").substr(0, k_Longest);
}

enum class Prefix { Host, Captain };

static std::string GetTitle(const NetPlayer& player, std::initializer_list<Prefix> prefixes)
{
    constexpr std::size_t k_Longest = 63;
    std::string title;
    for (const Prefix prefix : prefixes) {
        if (prefix == Prefix::Host ? player.IsHost() : player.IsCaptain())
            title += GetWord(g_PlayerPrefixes, static_cast<i32>(prefix));
    }
    return (title + player.GetName()).substr(0, k_Longest);
}

static std::string GetTime(const PlayerStatRecord& stat)
{
    constexpr std::size_t k_Longest = 11;
    const i32 seconds = stat.GetTimeSeconds();
    return FormatText("%2d.%2d.%2d", seconds / 3600, seconds % 3600 / 60, seconds % 60).substr(0, k_Longest);
}

// ---- columns --------------------------------------------------------------------------------------------------------

template <class Record> static NetCell Name(const Record& record)
{
    return record.GetName();
}

// A number of the record: Number<&PlayerStatRecord::GetScore>.
template <auto get, class Record> static NetCell Number(const Record& record)
{
    return static_cast<i32>((record.*get)());
}

static NetCell GearThreat(const NetPlayer& player)
{
    return static_cast<i32>(NetPlayerProfile(player).GetGearThreat());
}

static bool IsLocal(const NetPlayer& player)
{
    return player.IsLocal();
}

template <class Session> static bool IsOpenHere(const Session& session)
{
    return session.IsOpenHere();
}

// Names are written large here, and stay so in the record.
const NetColumns<NetTransport> k_TransportColumns { { Name } };

const NetColumns<NetServer> k_ServerColumns { { Name, Number<&NetServer::GetWord76>, Number<&NetServer::GetWord2> } };

const NetColumns<NetPlayerProfile> k_ProfileColumns { { Name } };

const NetColumns<nf_GameSetup> k_SetupColumns { { Name,
    [](const nf_GameSetup& setup) -> NetCell { return GetGameType(setup); } } };

const NetColumns<NetLobby> k_LobbyColumns {
    { [](const NetLobby& lobby) -> NetCell { return NetMark { lobby.IsClosed() || lobby.GetFreeSlots() == 0 }; }, Name,
        Number<&NetLobby::GetPlayerCount> },
    IsOpenHere
};

static NetCell IsShut(const NetGame& game)
{
    const bool hasBegun = game.IsReadyCheck() && game.IsLaunched();
    return NetMark { game.IsClosed() || game.IsKicked() || hasBegun || game.GetFreeSlots() == 0 };
}

const NetColumns<NetGame> k_GameColumns {
    { Name, [](const NetGame& game) -> NetCell { return NetMark { !game.GetPassword().empty() }; },
        [](const NetGame& game) -> NetCell { return NetMark { game.IsLaunched() }; }, IsShut,
        Number<&NetGame::GetPlayerCount>,
        [](const NetGame& game) -> NetCell { return GetGameType(nf_GameSetup(NetGameRecord(game))); } },
    IsOpenHere
};

static NetCell Ping(const NetPlayer& player)
{
    return GetPing(player);
}

static NetCell IsReady(const NetPlayer& player)
{
    return NetMark { player.HasFlag20() };
}

const NetColumns<NetPlayer> k_LobbyPlayerColumns {
    { [](const NetPlayer& player) -> NetCell { return NetMark { player.GetMuted() }; }, Name, Ping }, IsLocal
};

const NetColumns<NetPlayer> k_GamePlayerColumns {
    { IsReady, [](const NetPlayer& player) -> NetCell { return GetTitle(player, { Prefix::Host }); }, Ping,
        GearThreat },
    IsLocal
};

const NetColumns<NetPlayer> k_TeamPlayerColumns { { IsReady,
                                                      [](const NetPlayer& player) -> NetCell {
                                                          return GetTitle(player, { Prefix::Host, Prefix::Captain });
                                                      },
                                                      Ping, GearThreat, Number<&NetPlayer::GetTeam> },
    IsLocal };

static NetCell Time(const PlayerStatRecord& stat)
{
    return GetTime(stat);
}

using Stat = PlayerStatRecord;

const NetColumns<Stat> k_StatColumns { { Name, Number<&Stat::GetCounter1>, Number<&Stat::GetCounter2>,
    Number<&Stat::GetCounter3>, Number<&Stat::GetCounter4>, Time } };

const NetColumns<Stat> k_TeamStatColumns { { Name, Number<&Stat::GetTeam>, Number<&Stat::GetCounter1>,
    Number<&Stat::GetCounter2>, Number<&Stat::GetCounter3>, Number<&Stat::GetCounter4>, Time } };

const NetColumns<Stat> k_BeaconStatColumns { { Name, Number<&Stat::GetCounter6>, Number<&Stat::GetCounter7>,
    Number<&Stat::GetScore> } };

const NetColumns<Stat> k_FlagStatColumns { { Name, Number<&Stat::GetTeam>, Number<&Stat::GetCounter6>,
    Number<&Stat::GetCounter7>, Number<&Stat::GetCounter8>, Number<&Stat::GetCounter9>, Number<&Stat::GetScore> } };
