/*
 * Hands out pieces of a byte span from a moving position. Text, strings and counts go through
 * ReadBytes, which checks the size against what is left before it moves.
 */
#include "core/base/byte_reader.h"

#include <algorithm>

std::span<const u8> ByteReader::ReadBytes(std::size_t count)
{
    if (count > GetLeft())
        m_failed = true;
    if (m_failed)
        return {};
    const auto bytes = m_bytes.subspan(m_position, count);
    m_position += count;
    return bytes;
}

std::string ByteReader::ReadText(std::size_t count)
{
    const auto bytes = ReadBytes(count);
    return { bytes.begin(), std::find(bytes.begin(), bytes.end(), u8 { 0 }) };
}

std::string ByteReader::ReadString()
{
    const u32 length = ReadU32();
    // The failure is set only after ReadText, since a failed reader hands out nothing. Length 10
    // with 4 bytes left yields those 4.
    const bool fits = length <= GetLeft();
    std::string text = ReadText(fits ? length : GetLeft());
    m_failed |= !fits;
    return text;
}

u32 ByteReader::ReadCount(std::size_t elementSize, u32 most)
{
    const u32 count = ReadU32();
    // The product is taken in 64 bits, so a huge count cannot wrap round to a small size and pass.
    if (count > most || count * u64 { elementSize } > GetLeft())
        m_failed = true;
    return m_failed ? 0 : count;
}

bool ByteReader::Seek(std::size_t position)
{
    if (position > m_bytes.size())
        m_failed = true;
    if (m_failed)
        return false;
    m_position = position;
    return true;
}
