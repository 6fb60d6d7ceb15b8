/*
 * Turns records of the session layer into the cells of list rows. Small functions each take one
 * record and return a NetCell holding a number, a text or a mark, and the tables at the end put
 * these functions in the order of the columns, one table for each list. NetColumns::MakeRow then
 * calls the functions of a table for one record. Sorting compares the cells of a column with each
 * other, so a function must give the same kind of cell for every record.
 */
#include "multiplayer/lists/columns.h"

#include "core/base/text.h"
#include "core/layout/layout.h"
#include "net/game_setup.h"
#include "net/player_profile.h"
#include "net/player_stats.h"
#include "net/server.h"
#include "net/transport.h"

// ---- what a column shows --------------------------------------------------------------------------------------------

// The word that the layout has for a number. Empty: none.
static std::string ReadWord(const char* table, u32 number)
{
    // The entries of the block are named "string" with the number behind it, so number 1 reads
    // "string1". A missing block or entry gives an empty text, not a failure.
    const ldl_DataBlock* words = FindBlock(table);
    const char* word = words != nullptr ? words->GetString(("string" + std::to_string(number)).c_str()) : nullptr;
    return word != nullptr ? word : "";
}

template <class Record> static NetCell Name(const Record& record)
{
    return record.GetName();
}

// These two ask the record: Number<&NetPlayer::GetTeam>.
template <auto get, class Record> static NetCell Number(const Record& record)
{
    // The cast picks the one number type that a NetCell can hold, whatever integer the getter
    // returns.
    return static_cast<i32>((record.*get)());
}

template <auto get, class Record> static NetCell Mark(const Record& record)
{
    return NetMark { (record.*get)() };
}

static NetCell SetupType(const nf_GameSetup& setup)
{
    return ReadWord("host.shorttypes", setup.GetGameType());
}

static NetCell GameType(const NetGame& game)
{
    // The setup is rebuilt from the record of the game, so this column uses the same words as the
    // list of setups.
    return SetupType(nf_GameSetup(NetGameRecord(game)));
}

static NetCell HasPassword(const NetGame& game)
{
    return NetMark { !game.GetPassword().empty() };
}

// Nobody gets in.
static NetCell IsLobbyShut(const NetLobby& lobby)
{
    return NetMark { lobby.IsClosed() || lobby.GetFreeSlots() == 0 };
}

static NetCell IsGameShut(const NetGame& game)
{
    // A ready check alone does not shut a game, nor does a launch without one: only both together
    // count as begun.
    const bool hasBegun = game.IsReadyCheck() && game.IsLaunched();
    return NetMark { game.IsClosed() || game.IsKicked() || hasBegun || game.GetFreeSlots() == 0 };
}

static NetCell Ping(const NetPlayer& player)
{
    constexpr std::size_t k_Longest = 15;
    // The cell is a text in both cases, and texts are sorted character by character. The leading
    // zeros keep the numbers in order: 90 becomes "00090" and comes before "00120", while a bare
    // "90" would come after "120". A ping of 0 shows the layout's own text.
    return player.GetPing() != 0 ? FormatText("%05d", player.GetPing())
                                 : ReadLdlText("lobby.pingna").substr(0, k_Longest);
}

static NetCell GearThreat(const NetPlayer& player)
{
    return static_cast<i32>(NetPlayerProfile(player).GetGearThreat());
}

// His name, behind what he is in the game.
template <bool tellsCaptains> static NetCell Title(const NetPlayer& player)
{
    constexpr std::size_t k_Longest = 63;
    constexpr u32 k_Host = 0, k_Captain = 1;
    // A host who is also captain gets both words, the host's first. The cut at 63 characters is
    // made on the whole, so long words in front leave less of the name.
    std::string title = player.IsHost() ? ReadWord("host.playertypes", k_Host) : "";
    if (tellsCaptains && player.IsCaptain())
        title += ReadWord("host.playertypes", k_Captain);
    return (title + player.GetName()).substr(0, k_Longest);
}

static NetCell Time(const PlayerStatRecord& stat)
{
    constexpr std::size_t k_Longest = 11;
    const i32 seconds = stat.GetTimeSeconds();
    // 3725 seconds are 1 hour, 2 minutes and 5 seconds and give " 1. 2. 5". The padding to two
    // places keeps the order right when these texts are sorted, as long as the hours stay below
    // 100.
    return FormatText("%2d.%2d.%2d", seconds / 3600, seconds % 3600 / 60, seconds % 60).substr(0, k_Longest);
}

// ---- the lists ------------------------------------------------------------------------------------------------------

const NetColumns<NetTransport> k_TransportColumns { { Name } };

// The place of a function in its table is also the column number by which NetRowList sorts, so the
// order here has to agree with the heads in the layout.
const NetColumns<NetServer> k_ServerColumns { { Name, Number<&NetServer::GetWord76>, Number<&NetServer::GetWord2> } };

const NetColumns<NetPlayerProfile> k_ProfileColumns { { Name } };

const NetColumns<nf_GameSetup> k_SetupColumns { { Name, SetupType } };

const NetColumns<NetLobby> k_LobbyColumns { { IsLobbyShut, Name, Number<&NetLobby::GetPlayerCount> },
    &NetLobby::IsOpenHere };

const NetColumns<NetGame> k_GameColumns { { Name, HasPassword, Mark<&NetGame::IsLaunched>, IsGameShut,
                                              Number<&NetGame::GetPlayerCount>, GameType },
    &NetGame::IsOpenHere };

const NetColumns<NetPlayer> k_LobbyPlayerColumns { { Mark<&NetPlayer::GetMuted>, Name, Ping }, &NetPlayer::IsLocal };

const NetColumns<NetPlayer> k_GamePlayerColumns { { Mark<&NetPlayer::HasFlag20>, Title<false>, Ping, GearThreat },
    &NetPlayer::IsLocal };

const NetColumns<NetPlayer> k_TeamPlayerColumns {
    { Mark<&NetPlayer::HasFlag20>, Title<true>, Ping, GearThreat, Number<&NetPlayer::GetTeam> }, &NetPlayer::IsLocal
};

using Stat = PlayerStatRecord;

const NetColumns<Stat> k_StatColumns { { Name, Number<&Stat::GetCounter1>, Number<&Stat::GetCounter2>,
    Number<&Stat::GetCounter3>, Number<&Stat::GetCounter4>, Time } };

// The team stands second here, which moves each counter one column on from where k_StatColumns has
// it.
const NetColumns<Stat> k_TeamStatColumns { { Name, Number<&Stat::GetTeam>, Number<&Stat::GetCounter1>,
    Number<&Stat::GetCounter2>, Number<&Stat::GetCounter3>, Number<&Stat::GetCounter4>, Time } };

const NetColumns<Stat> k_BeaconStatColumns { { Name, Number<&Stat::GetCounter6>, Number<&Stat::GetCounter7>,
    Number<&Stat::GetScore> } };

const NetColumns<Stat> k_FlagStatColumns { { Name, Number<&Stat::GetTeam>, Number<&Stat::GetCounter6>,
    Number<&Stat::GetCounter7>, Number<&Stat::GetCounter8>, Number<&Stat::GetCounter9>, Number<&Stat::GetScore> } };
