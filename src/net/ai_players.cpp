/*
 * Turns computer players into bytes and back, and keeps the list of them in step with the messages
 * of others. A record travels as key, name and flag, and Pack and Unpack must agree on that order.
 * OnNetMessage applies what arrives, while OnRequest answers from the same list.
 */
#include "net/ai_players.h"

#include "core/base/byte_reader.h"
#include "core/base/byte_writer.h"
#include "core/base/text.h"

void NetAIPlayer::Pack(ByteWriter& writer) const
{
    const std::span<const u8> key = GetKeyData().GetBytes(); // without a zero: a text
    WriteNetText(writer, { reinterpret_cast<const char*>(key.data()), key.size() });
    WriteNetText(writer, m_name);
    writer.WriteU8(m_flag);
}

void NetAIPlayer::Unpack(ByteReader& reader)
{
    constexpr std::size_t k_LongestKey = 13;
    const std::string key = ReadNetText(reader, k_LongestKey);
    SetKeyData(NetKeyData::From(AsBytes(key)));
    m_name = ReadNetText(reader, k_LongestName);
    m_flag = reader.ReadU8();
}

const NetKeyData& NetAIPlayers::NextKey()
{
    // Counted up before it is returned, so the first key is the one after k_CounterStart. The
    // caller gets a reference to the counter itself, which the next call changes.
    m_lastKey.Increment();
    return m_lastKey;
}

bool NetAIPlayers::OnNetMessage(const NetMessage& message)
{
    NetAIPlayer player;
    switch (message.GetType()) {
    case net_message::k_InGame: DeleteAll(); return true;
    case net_message::k_AIPlayer:
    case net_message::k_AIPlayerChanged:
        // Data that cannot be loaded changes nothing, yet the message counts as handled.
        if (player.Load(message.GetData()))
            ReplaceOrAdd(player);
        return true;
    case net_message::k_AIPlayerRemoved:
        if (player.Load(message.GetData()))
            RemoveByKey(player.GetKeyData());
        return true;
    default: return false;
    }
}

bool NetAIPlayers::OnRequest(const NetMessage& message) const
{
    return AnswerIntroduction(message, net_message::k_AIPlayer, *this);
}
