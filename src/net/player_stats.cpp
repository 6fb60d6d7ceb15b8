/*
 * Keeps one statistics record per player and follows the messages that add, change or remove them.
 * The list holds plain entries that know only the leading fields, while their flattened bytes may
 * also carry counters. PlayerStatRecord reads those counters out of the same bytes when it is
 * built from an entry.
 */
#include "net/player_stats.h"

#include "core/base/byte_reader.h"
#include "core/base/byte_writer.h"
#include "net/delta.h"

// ---- one player -----------------------------------------------------------------------------------------------------

void NetPlayerStat::SetDeparted(bool hasDeparted)
{
    m_hasDeparted = hasDeparted;
    // Patches the first byte that Pack writes. Running Write on a plain entry instead would
    // rebuild the bytes without the counters behind its fields.
    PatchPacked(0, hasDeparted);
}

void NetPlayerStat::SetMadeHere(bool isMadeHere)
{
    m_isMadeHere = isMadeHere;
    // The position follows the order in Pack and has to move with it.
    PatchPacked(1, isMadeHere);
}

void NetPlayerStat::Pack(ByteWriter& writer) const
{
    writer.WriteU8(m_hasDeparted);
    writer.WriteU8(m_isMadeHere);
    writer.WriteU16(GetPlayerId());
    WriteNetText(writer, m_name);
    writer.WriteU8(m_team);
}

void NetPlayerStat::Unpack(ByteReader& reader)
{
    m_hasDeparted = reader.ReadU8() != 0;
    m_isMadeHere = reader.ReadU8() != 0;
    SetPlayerId(reader.ReadU16());
    m_name = ReadNetText(reader, k_LongestName);
    m_team = reader.ReadU8();
}

// ---- with counters --------------------------------------------------------------------------------------------------

static constexpr i32 k_Order[] = { 3, 4, 1, 2, 5, 6, 7, 10, 8, 9 }; // of the counters, as they travel

PlayerStatRecord::PlayerStatRecord(const NetPlayerStat& stat)
    : NetPlayerStat(stat)
{
    // The copied bytes may hold counters that the plain entry skipped. Within this constructor the
    // call already reaches this class's Unpack.
    Read();
}

void PlayerStatRecord::Pack(ByteWriter& writer) const
{
    NetPlayerStat::Pack(writer);
    // The numbers count from 1: the first value to travel is number 3, which lies in
    // m_counters[2].
    for (const i32 number : k_Order)
        writer.WriteI32(m_counters[number - 1]);
    writer.WriteU32(0);
}

void PlayerStatRecord::Unpack(ByteReader& reader)
{
    NetPlayerStat::Unpack(reader);
    for (const i32 number : k_Order)
        m_counters[number - 1] = reader.ReadI32();
}

// ---- all of them ----------------------------------------------------------------------------------------------------

bool NetPlayerStats::OnNetMessage(NetMessage& message)
{
    switch (message.GetType()) {
    case net_message::k_GameOpened: DeleteAll(); return true;
    case net_message::k_Statistics: Take(message); return true;
    case net_message::k_StatisticsRemoved:
        if (NetPlayerStat stat; stat.Load(message.GetData()))
            RemoveByKey(stat.GetKeyData());
        return true;
    default: break;
    }
    const std::optional<u16> player = FindWhoLeft(message);
    if (player)
        MarkDeparted(*player);
    // True for a departure even when the player has no statistics here.
    return player.has_value();
}

void NetPlayerStats::Take(NetMessage& message)
{
    NetPlayerStat stat;
    if (!stat.Load(message.GetData()))
        return;
    // Whatever the sender's mark says, a record that arrives in a message was not made here.
    stat.SetMadeHere(false);
    // The lookup must come before the record is stored, or each one would seem known. The changed
    // type tells those who see the message later that this is an update.
    if (FindByKey(stat.GetKeyData()) != nullptr)
        message.SetType(net_message::k_StatisticsChanged);
    ReplaceOrAdd(stat);
}

void NetPlayerStats::MarkDeparted(u16 playerId)
{
    NetPlayerStat* const stat = FindByKey(NetKeyData::OfPlayer(playerId));
    if (stat == nullptr)
        return;
    // Also patches the flattened form, which the next line sends.
    stat->SetDeparted(true);
    PostNetMessage(NetMessage(net_message::k_StatisticsChanged, stat->GetPacked()));
}

bool NetPlayerStats::OnRequest(const NetMessage& message) const
{
    return AnswerIntroduction(message, net_message::k_Statistics, *this);
}
