/*
 * Converts between a record's fields and its bytes, and supplies the text helpers that records use
 * for it. Write replaces the bytes through Pack, and Read fills the fields through Unpack, so both
 * must handle the fields in the same order.
 */
#include "net/packed_data.h"

#include "core/base/byte_reader.h"
#include "core/base/byte_writer.h"

#include <algorithm>

void NetPackedData::Write()
{
    ByteWriter writer;
    Pack(writer);
    m_packed = writer.Take();
}

void NetPackedData::Read()
{
    ByteReader reader(m_packed);
    Unpack(reader);
}

void NetPackedData::PatchPacked(std::size_t position, u8 value)
{
    if (position < m_packed.size())
        m_packed[position] = value;
}

bool NetPackedData::Load(std::span<const u8> bytes)
{
    if (bytes.empty() || bytes.size() > k_MostRead)
        return false;
    m_packed.assign(bytes.begin(), bytes.end());
    Read();
    return true;
}

bool NetPackedData::LoadFrom(ByteReader& file)
{
    return Load(file.ReadBytes(file.ReadU8()));
}

void NetPackedData::StoreIn(ByteWriter& file)
{
    Write();
    file.WriteU8(static_cast<u8>(m_packed.size()));
    file.WriteBytes(m_packed);
}

void WriteNetText(ByteWriter& writer, std::string_view text)
{
    writer.WriteText(text);
    writer.WriteU8(0);
}

std::string ReadNetText(ByteReader& reader, std::size_t most)
{
    std::string text;
    while (const u8 c = reader.ReadU8()) {
        // Characters beyond the limit are still consumed, so that the next field starts behind the
        // NUL.
        if (text.size() < most)
            text.push_back(static_cast<char>(c));
    }
    return text;
}

void ShortenToFit(std::size_t room, std::initializer_list<std::string_view*> texts)
{
    std::size_t size = 0;
    for (const std::string_view* text : texts)
        size += text->size() + 1;
    for (std::string_view* text : texts) {
        // With room 10 and texts of 8 and 4 characters, size is 9 + 5 = 14: the first loses 4 and
        // the second stays whole.
        const std::size_t cut = std::min(text->size(), size > room ? size - room : 0);
        text->remove_suffix(cut);
        size -= cut;
    }
}
