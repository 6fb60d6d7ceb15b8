#include "multiplayer/lists/record_file.h"

#include "core/base/debug_log.h"

bool RecordFile::Read(const std::function<bool(ByteReader& file)>& readRecord)
{
    plat::Files& files = plat::Current().GetFiles();
    const auto bytes = files.Read(m_name);
    if (!bytes) {
        m_state = files.Exists(m_name) ? State::Unreadable : State::Whole;
        return false;
    }
    ByteReader file(*bytes);
    m_state = State::Whole;
    while (file.GetLeft() > 0) {
        if (!readRecord(file)) {
            m_state = State::Damaged;
            return false;
        }
    }
    return true;
}

// Whoever mends a damaged file finds all of it beside the new one.
static bool KeepCopy(const std::string& name)
{
    plat::Files& files = plat::Current().GetFiles();
    const auto bytes = files.Read(name);
    return bytes && files.Replace(name.substr(0, name.rfind('.')) + ".bak", *bytes);
}

bool RecordFile::Replace(std::span<const u8> records)
{
    const bool isSafe = m_state == State::Whole || (m_state == State::Damaged && KeepCopy(m_name));
    if (isSafe && plat::Current().GetFiles().Replace(m_name, records)) {
        m_state = State::Whole;
        return true;
    }
    DebugLog("\"%s\" stays as it is: it cannot be %s", m_name.c_str(), isSafe ? "written" : "kept");
    return false;
}
