// What the lists of the network show of their records, column by column.
#pragma once

#include "multiplayer/lists/net_list_item.h"

class NetGame;
class NetLobby;
class NetPlayer;
class NetPlayerProfile;
class NetServer;
class NetTransport;
class PlayerStatRecord;
class nf_GameSetup;

// Describes how a list shows one kind of record. Entry n of cells makes the cell of column n, and
// a sort by column n compares just these cells.
template <class Record> struct NetColumns
{
    std::vector<NetCell (*)(const Record& record)> cells;
    bool (Record::*isBold)() const = nullptr; // nothing: no row is

    NetListRow MakeRow(const Record& record) const
    {
        NetListRow row { record.GetKeyData() };
        for (const auto cell : cells)
            row.cells.push_back(cell(record));
        // The test comes first because a call through a null member pointer is undefined.
        row.isBold = isBold != nullptr && (record.*isBold)();
        return row;
    }
};

// A const object at namespace scope is local to its source file unless it is declared extern, so
// these lines are what makes the tables reachable from the list classes.
extern const NetColumns<NetTransport> k_TransportColumns;
extern const NetColumns<NetServer> k_ServerColumns;
extern const NetColumns<NetPlayerProfile> k_ProfileColumns;
extern const NetColumns<nf_GameSetup> k_SetupColumns;
extern const NetColumns<NetLobby> k_LobbyColumns;
extern const NetColumns<NetGame> k_GameColumns;
extern const NetColumns<NetPlayer> k_LobbyPlayerColumns, k_GamePlayerColumns, k_TeamPlayerColumns;
extern const NetColumns<PlayerStatRecord> k_StatColumns, k_TeamStatColumns, k_BeaconStatColumns, k_FlagStatColumns;
