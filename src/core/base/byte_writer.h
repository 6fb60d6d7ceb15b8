// Builds a binary file or packet in memory. Little-endian.
#pragma once

#include "core/base/types.h"

#include <bit>
#include <span>
#include <string_view>
#include <type_traits>
#include <vector>

class ByteWriter
{
public:
    template <class T> void Write(const T& value)
    {
        static_assert(std::is_trivially_copyable_v<T> && !std::is_pointer_v<T>);
        const auto* bytes = reinterpret_cast<const u8*>(&value);
        m_bytes.insert(m_bytes.end(), bytes, bytes + sizeof(T));
    }

    void WriteU8(u8 value) { Write(value); }
    void WriteU16(u16 value) { Write(value); }
    void WriteU32(u32 value) { Write(value); }
    void WriteI32(i32 value) { Write(value); }
    void WriteF32(f32 value) { Write(value); }

    void WriteBytes(std::span<const u8> bytes) { m_bytes.insert(m_bytes.end(), bytes.begin(), bytes.end()); }
    void WriteText(std::string_view text);                    // as it is, no length, no NUL
    void WriteField(std::string_view text, std::size_t size); // a fixed field: cut to size - 1, the rest NUL
    void WriteString(std::string_view text);                  // a u32 length and the characters

    void PatchU32(std::size_t position, u32 value);

    std::size_t GetSize() const { return m_bytes.size(); }
    std::span<const u8> GetBytes() const { return m_bytes; }
    std::vector<u8> Take() { return std::move(m_bytes); }

private:
    std::vector<u8> m_bytes;
};
