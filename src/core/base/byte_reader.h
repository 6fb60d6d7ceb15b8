// Reads binary data from outside: files, packets, records of the host. Little-endian. Nothing is ever read past the
// end; after the first thing that did not fit the reader has failed, and everything after it reads as zero or empty.
#pragma once

#include "core/base/types.h"

#include <bit>
#include <cstring>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

static_assert(std::endian::native == std::endian::little);

class ByteReader
{
public:
    explicit ByteReader(std::span<const u8> bytes)
        : m_bytes(bytes)
    { }

    bool HasFailed() const { return m_failed; }
    std::size_t GetPosition() const { return m_position; }
    std::size_t GetLeft() const { return m_bytes.size() - m_position; }

    // One number or one plain record.
    template <class T> T Read()
    {
        static_assert(std::is_trivially_copyable_v<T>);
        T value {};
        if (const auto bytes = ReadBytes(sizeof(T)); !bytes.empty())
            std::memcpy(&value, bytes.data(), sizeof(T));
        return value;
    }

    u8 ReadU8() { return Read<u8>(); }
    u16 ReadU16() { return Read<u16>(); }
    u32 ReadU32() { return Read<u32>(); }
    i32 ReadI32() { return Read<i32>(); }
    f32 ReadF32() { return Read<f32>(); }

    std::span<const u8> ReadBytes(std::size_t count); // all of them or none
    std::string ReadText(std::size_t count);          // count bytes, cut at the first NUL
    std::string ReadString(); // a u32 length and that many bytes; one beyond the end gives what is left, and fails

    // A u32 count of elements that take at least elementSize bytes each: a count that cannot fit fails and gives 0, so
    // that nobody allocates for it.
    u32 ReadCount(std::size_t elementSize, u32 most);

    void Skip(std::size_t count) { ReadBytes(count); }
    bool Seek(std::size_t position); // from the start; fails beyond the end
    void Fail() { m_failed = true; }

private:
    std::span<const u8> m_bytes;
    std::size_t m_position = 0;
    bool m_failed = false;
};
