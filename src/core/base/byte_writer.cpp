/*
 * Appends text and numbers to one growing vector, whose earlier bytes can be patched once a later
 * value is known.
 */
#include "core/base/byte_writer.h"

#include <algorithm>
#include <cassert>
#include <cstring>

void ByteWriter::WriteText(std::string_view text)
{
    m_bytes.insert(m_bytes.end(), text.begin(), text.end());
}

void ByteWriter::WriteField(std::string_view text, std::size_t size)
{
    if (size == 0)
        return;
    text = text.substr(0, size - 1);
    WriteText(text);
    // WriteText has already added the characters, so only the rest is missing: "abc" in a field of
    // 8 gets 5 NULs, and at least one always follows.
    m_bytes.resize(m_bytes.size() + size - text.size());
}

void ByteWriter::WriteString(std::string_view text)
{
    WriteU32(static_cast<u32>(text.size()));
    WriteText(text);
}

void ByteWriter::PatchU32(std::size_t position, u32 value)
{
    assert(position + sizeof(value) <= m_bytes.size());
    std::memcpy(m_bytes.data() + position, &value, sizeof(value));
}
