/*
 * Reads and writes a file of records and takes in what others have done to it in the meantime.
 * ReadInto tells what state the file is in, and Save goes by that when it merges, keeps a copy
 * first or leaves the file alone. m_stored holds the contents last known here, against which
 * changes by others are recognised.
 */
#include "multiplayer/lists/record_file.h"

#include "core/base/debug_log.h"
#include "core/base/shared_list.h"
#include "gamedata/game_files.h"
#include "platform/platform.h"

RecordFile::State RecordFile::ReadInto(std::vector<FileRecord>* records) const
{
    plat::Files& files = plat::Current().GetFiles();
    const auto bytes = files.Read(m_name);
    // A missing file may be created later, but one that exists and cannot be read must not be
    // overwritten.
    if (!bytes)
        return files.Exists(m_name) ? State::Unreadable : State::Missing;
    ByteReader file(*bytes);
    while (file.GetLeft() > 0) {
        auto record = m_readRecord(file);
        // The records before the damage stay in the result.
        if (!record)
            return State::Damaged;
        records->push_back(std::move(*record));
    }
    return State::Whole;
}

std::vector<FileRecord> RecordFile::Read()
{
    m_stored.clear();
    ReadInto(&m_stored);
    return m_stored;
}

void RecordFile::Save(std::vector<FileRecord>* records)
{
    const auto isNamesake = [](const FileRecord& a, const FileRecord& b) { return a.name == b.name; };
    // Held until the function returns, so that no other holder of the lock can write between the
    // reading and the replacing.
    const auto lock = plat::Current().GetFiles().Lock();
    std::vector<FileRecord> now;
    const State before = ReadInto(&now);
    // In a missing or damaged file, absent records would look as if others had deleted them.
    if (before == State::Whole)
        FollowOthers(records, &m_stored, std::move(now), isNamesake);
    if (Replace(*records, before))
        m_stored = *records;
}

// Whoever mends a damaged file finds all of it beside the new one.
static bool KeepCopy(const std::string& name)
{
    plat::Files& files = plat::Current().GetFiles();
    const auto bytes = files.Read(name);
    // "players.cfg" is kept as "players.bak".
    return bytes && files.Replace(name.substr(0, name.rfind('.')) + ".bak", *bytes);
}

bool RecordFile::Replace(const std::vector<FileRecord>& records, State before) const
{
    std::vector<u8> bytes;
    for (const FileRecord& record : records)
        bytes.insert(bytes.end(), record.bytes.begin(), record.bytes.end());
    const bool isSafe = before == State::Damaged ? KeepCopy(m_name) : before != State::Unreadable;
    if (isSafe && SaveGameFile(m_name, bytes))
        return true;
    DebugLog("\"%s\" stays as it is: it cannot be %s", m_name.c_str(), isSafe ? "written" : "kept");
    return false;
}
