/*
 * Moves a game between its object, the records of a file and the messages between players. The
 * session block goes first everywhere and the flattened rules second, and readers rely on that
 * order. Derived classes extend the flattened form through Pack and Unpack.
 */
#include "net/game_record.h"

#include "core/base/byte_reader.h"
#include "core/base/byte_writer.h"
#include "net/net_func.h"

bool NetGameRecord::ReadFrom(ByteReader& file)
{
    SetBlock(file.Read<veln::SessionFields>());
    return LoadFrom(file);
}

void NetGameRecord::WriteTo(ByteWriter& file)
{
    file.Write(GetBlock());
    StoreIn(file);
}

void NetGameRecord::Pack(ByteWriter& writer) const
{
    WriteNetText(writer, m_description);
}

void NetGameRecord::Unpack(ByteReader& reader)
{
    m_description = ReadNetText(reader, k_LongestDescription);
}

bool NetGameRecord::OnNetMessage(const NetMessage& message)
{
    switch (message.GetType()) {
    case net_message::k_Description:
        SetBlock(ByteReader(message.GetData()).Read<veln::SessionFields>());
        g_GameDescKnown = true;
        return true;
    case net_message::k_Rules:
        // Rules that cannot be loaded do not count as known, but the message is still used up.
        if (Load(message.GetData()))
            g_GameRulesKnown = true;
        return true;
    default: return false;
    }
}

bool NetGameRecord::AnswerRequest(const NetMessage& message) const
{
    if (message.GetType() != net_message::k_Introduction)
        return false;
    SendTo(message.GetSender());
    return true;
}

i32 NetGameRecord::SendTo(u16 player) const
{
    // If the description fails, the rules are not sent.
    if (SendNetMessage(NetMessage(net_message::k_Description, GetBlock()), player) != 0)
        return 1;
    return SendNetMessage(NetMessage(net_message::k_Rules, GetPacked()), player);
}

i32 NetGameRecord::Publish()
{
    Write();
    // Stops at the first failure as well: without the description, the rules are not sent.
    return g_pNETFunc->SendSessionDescription(*this) != 0 || g_pNETFunc->SendGameRules(*this) != 0 ? 1 : 0;
}
