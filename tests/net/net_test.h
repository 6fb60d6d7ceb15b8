/*
 * Shared helpers for the tests of net code: they build messages as the session layer would deliver
 * them and record what a list does with its rows. Reports are put together as raw packets and go
 * through NetMessage::FromPacket, so the tests also exercise the reading side. The fixture sets
 * the global state to \"in session\" without opening a connection.
 */
#pragma once

#include "core/base/byte_writer.h"
#include "net/record_listener.h"
#include "net/session_state.h"
#include "support/machine_test.h"

// The two keys differ in their last byte alone, so a comparison that stops early would mix up the
// sessions.
inline const NetKeyData k_SomeSession { 4, { 0, 0, 1, 7 } };
inline const NetKeyData k_OtherSession { 4, { 0, 0, 1, 8 } };

// The session layer exists but has no connection: what it posts can be read in the queue.
class NetTest : public MachineTest
{
protected:
    NetTest() { g_NetState = net_state::k_InSession; }
};

// As the library reports an object.
template <class Block>
NetMessage MakeDelta(u16 type, veln::Change change, const NetKeyData& set, const NetKeyData& key, const Block& object,
    u32 flags = veln::k_IsInOpenSession)
{
    veln::DeltaHead head;
    head.type = type;
    head.flags = flags;
    head.change = static_cast<u32>(change);
    head.set = veln::MakeObjectKey(set.GetBytes());
    head.object = veln::MakeObjectKey(key.GetBytes());
    ByteWriter packet;
    packet.Write(head);
    packet.Write(object);
    return NetMessage::FromPacket(packet.GetBytes(), 0);
}

inline NetMessage MakePlayerDelta(
    veln::Change change, const NetPlayer& player, const NetKeyData& session = k_SomeSession, u32 flags = 2)
{
    return MakeDelta(net_message::k_ObjectChanged, change, NetKeyData::OfPlayersIn(session), player.GetKeyData(),
        player.GetBlock(), flags);
}

inline NetPlayer MakePlayer(u16 id, std::string_view name, u8 team = 0)
{
    veln::PlayerFields block;
    // The id has to go in through the block before the player is made. Name and team follow
    // through the setters, which keep the block's own layout.
    block.id = id;
    NetPlayer player(block);
    player.SetName(name);
    player.SetTeam(team);
    return player;
}

// The keys stand one behind the other without a count, so the reader must know from the type how
// many to expect.
inline NetMessage MakeKeyMessage(u16 type, std::initializer_list<NetKeyData> keys)
{
    ByteWriter payload;
    for (const NetKeyData& key : keys)
        WriteNetKey(payload, key);
    return NetMessage(type, payload.GetBytes());
}

// A list whose rows are told as text: "+Ana" added, "=Ana" updated, "-Ana" removed, "clear".
template <class List, class Record> class ToldRows : public List
{
public:
    void AddRow(const Record& record) override { m_news += "+" + record.GetName() + " "; }
    void UpdateRow(const Record& record) override { m_news += "=" + record.GetName() + " "; }
    void RemoveRow(const Record& record) override { m_news += "-" + record.GetName() + " "; }
    void RemoveAllRows() override { m_news += "clear "; }

    // Hands out the news and forgets them, so each call tells only what happened since the last
    // one. The blank behind the last entry is dropped.
    std::string TakeNews()
    {
        std::string news = std::exchange(m_news, {});
        if (!news.empty())
            news.pop_back();
        return news;
    }

private:
    std::string m_news;
};
