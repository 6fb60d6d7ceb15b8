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

    // Until it answers false. False: there is no file, or it was not read whole.
    bool Read(const std::function<bool(ByteReader& file)>& readRecord);
    bool Replace(std::span<const u8> records);

private:
    enum class State { Whole, Damaged, Unreadable };

    const std::string m_name;
    State m_state = State::Whole; // of what is on the disk
};
