/*
 * Stores a player's block and flattened description in a file, reads them back in the same order,
 * and hands both to the session layer.
 */
#include "net/player_record.h"

#include "core/base/byte_reader.h"
#include "core/base/byte_writer.h"
#include "net/net_func.h"

bool NetPlayerRecord::ReadFrom(ByteReader& file)
{
    SetBlock(file.Read<veln::PlayerFields>());
    return LoadFrom(file);
}

void NetPlayerRecord::WriteTo(ByteWriter& file)
{
    file.Write(GetBlock());
    StoreIn(file);
}

i32 NetPlayerRecord::Publish()
{
    Write();
    // The name goes first; if it is refused, the data is not sent.
    return g_pNETFunc->SetLocalPlayerName(*this) != 0 || g_pNETFunc->SetLocalPlayerData(*this) != 0 ? 1 : 0;
}

void NetPlayerRecord::Pack(ByteWriter& writer) const
{
    WriteNetText(writer, m_description);
}

void NetPlayerRecord::Unpack(ByteReader& reader)
{
    m_description = ReadNetText(reader, k_LongestDescription);
}
