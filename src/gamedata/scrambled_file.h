// Files that hold one record of a fixed size, scrambled, and nothing else.
#pragma once

#include "core/base/types.h"

#include <span>
#include <string_view>
#include <type_traits>

bool ReadScrambledFile(std::string_view path, std::span<u8> bytes); // a file of another size changes nothing
bool ReadScrambledHead(std::string_view path, std::size_t size, std::span<u8> head);
bool WriteScrambledFile(std::string_view path, std::span<const u8> bytes);

template <class Record> bool ReadRecordFile(std::string_view path, Record* record)
{
    static_assert(std::is_trivially_copyable_v<Record>);
    return ReadScrambledFile(path, { reinterpret_cast<u8*>(record), sizeof(Record) });
}

template <class Record> bool WriteRecordFile(std::string_view path, const Record& record)
{
    static_assert(std::is_trivially_copyable_v<Record>);
    return WriteScrambledFile(path, { reinterpret_cast<const u8*>(&record), sizeof(Record) });
}
