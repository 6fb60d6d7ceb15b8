// A file of records that lie one behind the other. What cannot be read is never lost.
#pragma once

#include "core/base/byte_reader.h"
#include "net/key.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

struct FileRecord
{
    NetKeyData key; // of its row, not in the file
    std::string name;
    std::vector<u8> bytes;

    bool operator==(const FileRecord& other) const { return bytes == other.bytes; }
    void Follow(const FileRecord& other) // it keeps its row
    {
        name = other.name;
        bytes = other.bytes;
    }
};

class RecordFile
{
public:
    using ReadRecord = std::function<std::optional<FileRecord>(ByteReader& file)>; // nothing: it is damaged

    RecordFile(const char* name, ReadRecord readRecord)
        : m_name(name)
        , m_readRecord(std::move(readRecord))
    { }

    std::vector<FileRecord> Read();
    // Does to the records what other programs have done to the file since it was read or written here.
    void Save(std::vector<FileRecord>* records);

private:
    enum class State { Missing, Whole, Damaged, Unreadable };

    State ReadInto(std::vector<FileRecord>* records) const;
    bool Replace(const std::vector<FileRecord>& records, State before) const;

    const std::string m_name;
    const ReadRecord m_readRecord;
    std::vector<FileRecord> m_stored; // as the file had them last
};
