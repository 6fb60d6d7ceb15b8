#include "net/player_record.h"

#include "core/base/byte_reader.h"
#include "core/base/byte_writer.h"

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

void NetPlayerRecord::Pack(ByteWriter& writer) const
{
    WriteNetText(writer, m_description);
}

void NetPlayerRecord::Unpack(ByteReader& reader)
{
    m_description = ReadNetText(reader, k_LongestDescription);
}
