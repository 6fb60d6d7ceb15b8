// The lists of the network's pages. Those of sessions, players and servers fill themselves.
#pragma once

#include "core/base/byte_writer.h"
#include "multiplayer/lists/net_list_box.h"
#include "multiplayer/lists/record_file.h"
#include "net/game_setup.h"
#include "net/player_lists.h"
#include "net/player_profile.h"
#include "net/player_stats.h"
#include "net/server.h"
#include "net/session_lists.h"
#include "net/transport.h"

// ---- the way in

class ConnectionListBox : public NetListBox<NetStillList<NetTransport>, k_TransportColumns>
{
public:
    // With the transports of the session layer; the one in use is selected, or the first.
    ConnectionListBox(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action);
};

class ServerListBox : public NetListBox<NetServerList, k_ServerColumns>
{
public:
    using NetListBox::NetListBox;
};

// ---- sessions and who is in them

class LobbyListBox : public NetListBox<NetLobbyList, k_LobbyColumns>
{
public:
    using NetListBox::NetListBox;
};

class LobbyGameListBox : public NetListBox<NetGameList, k_GameColumns>
{
public:
    using NetListBox::NetListBox;
};

class LobbyPlayerListBox : public NetListBox<NetPlayerList, k_LobbyPlayerColumns>
{
public:
    using NetListBox::NetListBox;
};

class LaunchPlayerListBox : public NetListBox<NetPlayerList, k_GamePlayerColumns>
{
public:
    using NetListBox::NetListBox;
};

class TeamPlayerListBox : public NetListBox<NetPlayerList, k_TeamPlayerColumns>
{
public:
    using NetListBox::NetListBox;
};

// ---- records that the player keeps in a file

template <class R, const NetColumns<R>& columns> class NetFileListBox : public NetListBox<NetStillList<R>, columns>
{
public:
    // With the records of the file, the first one selected.
    NetFileListBox(
        i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action, const char* file)
        : NetListBox<NetStillList<R>, columns>(result, id, block, std::move(callback), action)
        , m_file(file, Read)
    {
        if (*result != result::k_Ok)
            return;
        for (const FileRecord& stored : m_file.Read())
            Add(stored);
        this->SelectItem(0);
    }

    // Over the stored record with its key. Otherwise the record gets a new key first, and a copy of it is stored.
    R& AddOrUpdate(R& record)
    {
        if (this->FindByKey(record.GetKeyData()) == nullptr) {
            m_lastKey.Increment();
            record.SetKeyData(m_lastKey);
        }
        return StoreWithKey(record);
    }
    R& StoreWithKey(const R& record) // the same, but the key stays
    {
        this->Store(record);
        return *this->FindByKey(record.GetKeyData());
    }
    void DeleteSelected()
    {
        if (const R* record = this->GetSelectedRecord())
            NetRecordListener<R>::Remove(*record);
    }

    void Save() // with what other programs have done to the file
    {
        std::vector<FileRecord> records;
        for (const auto& record : *this)
            records.push_back(Pack(*record));
        m_file.Save(&records);
        for (std::size_t i = this->GetCount(); i-- > 0;) {
            const R& own = *this->GetAt(i);
            if (std::ranges::find(records, own.GetKeyData(), &FileRecord::key) == records.end())
                NetRecordListener<R>::Remove(own);
        }
        for (const FileRecord& record : records)
            Add(record);
    }

private:
    static std::vector<u8> GetBytes(R& record)
    {
        ByteWriter writer;
        record.WriteTo(writer);
        return writer.Take();
    }
    static FileRecord Pack(R& record)
    {
        FileRecord packed { record.GetKeyData(), record.GetName(), GetBytes(record) };
        ByteReader file(packed.bytes);
        if (R again; again.ReadFrom(file)) // what is worked out anew there is no change
            packed.bytes = GetBytes(again);
        return packed;
    }
    static std::optional<FileRecord> Read(ByteReader& file)
    {
        R record;
        return record.ReadFrom(file) ? std::optional(Pack(record)) : std::nullopt;
    }
    void Add(const FileRecord& stored)
    {
        R record;
        ByteReader reader(stored.bytes);
        record.ReadFrom(reader);
        record.SetKeyData(stored.key);
        AddOrUpdate(record);
    }

    RecordFile m_file;
    NetKeyData m_lastKey = k_CounterStart;
};

class PlayerListBox : public NetFileListBox<NetPlayerProfile, k_ProfileColumns>
{
public:
    PlayerListBox(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action)
        : NetFileListBox(result, id, block, std::move(callback), action, "players.cfg")
    { }
};

class GameListBox : public NetFileListBox<nf_GameSetup, k_SetupColumns>
{
public:
    GameListBox(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action)
        : NetFileListBox(result, id, block, std::move(callback), action, "games.cfg")
    { }
};

// ---- what players have achieved

class StatsListListener : public NetRecordListener<PlayerStatRecord>
{
public:
    bool OnNetMessage(const NetMessage& message) override;
};

class PlayerStatsListBox : public NetListBox<StatsListListener, k_StatColumns>
{
public:
    using NetListBox::NetListBox;
};

class TeamStatsListBox : public NetListBox<StatsListListener, k_TeamStatColumns>
{
public:
    using NetListBox::NetListBox;
};

class BeaconStatsListBox : public NetListBox<StatsListListener, k_BeaconStatColumns>
{
public:
    using NetListBox::NetListBox;
};

class FlagStatsListBox : public NetListBox<StatsListListener, k_FlagStatColumns>
{
public:
    using NetListBox::NetListBox;
};
