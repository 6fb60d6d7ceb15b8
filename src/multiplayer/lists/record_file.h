// A file of records that lie one behind the other. What cannot be read is never lost.
#pragma once

#include "core/base/byte_reader.h"

#include <functional>
#include <string>

class RecordFile
{
public:
    explicit RecordFile(const char* name)
        : m_name(name)
    { }

    void Read(const std::function<bool(ByteReader& file)>& readRecord); // until it answers false
    void Replace(std::span<const u8> records);

private:
    enum class State { Whole, Damaged, Unreadable };

    const std::string m_name;
    State m_state = State::Whole; // of what is on the disk
};
