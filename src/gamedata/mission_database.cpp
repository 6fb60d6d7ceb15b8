/*
 * Reads the list of missions and hands out mission records by name, reading each file when it is
 * first needed. A name leads to its list entry, the entry to the file, and the parsed record is
 * held for later requests. Finding leaves the current mission alone; selecting changes it.
 */
#include "gamedata/mission_database.h"

#include "gamedata/game_files.h"
#include "gamedata/keywords.h"
#include "gamedata/text_values.h"

#include <algorithm>
#include <memory>

static constexpr i32 k_MissionToken = 3;
static constexpr KeywordEntry k_MissionDatabaseRows[] = { { "}", 1 }, { "{", 2 }, { "mission", k_MissionToken } };
static constexpr KeywordTable k_MissionDatabaseKeywords = k_MissionDatabaseRows;

i32 MissionDatabase::LoadMissionDatabase(std::string_view name)
{
    if (name.empty())
        return mission_result::k_NoListName;
    const auto file = m_files.Read(name, "TXT");
    if (!file)
        return mission_result::k_NoList;
    ParseList({ reinterpret_cast<const char*>(file->data()), file->size() });
    return mission_result::k_Ok;
}

// Adds to the entries already there. If a key comes twice, FindEntry gives the first.
void MissionDatabase::ParseList(std::string_view text)
{
    // Removing a character from an empty view is undefined, hence the test.
    text.remove_suffix(text.empty() ? 0 : 1); // a line end
    while (const i32 token = NextKeyword(k_MissionDatabaseKeywords, text)) {
        if (token != k_MissionToken)
            continue;
        MissionListEntry& entry = m_entries.emplace_back();
        // The values are told apart by their order alone: key, shown name, file name.
        entry.key = ReadTextValue(text);
        entry.displayName = ReadTextValue(text);
        entry.resourceName = ReadTextValue(text);
    }
}

const MissionListEntry* MissionDatabase::FindEntry(std::string_view name) const
{
    // Letter case counts here, unlike in the keywords.
    const auto entry = std::ranges::find(m_entries, name, &MissionListEntry::key);
    return entry != m_entries.end() ? &*entry : nullptr;
}

const MissionRecord* MissionDatabase::FindMission(std::string_view name, i32* error)
{
    i32 result = mission_result::k_Ok;
    // FindOrRead writes only failures, so the result has to start as success.
    const MissionRecord* mission = FindOrRead(name, &result);
    if (error != nullptr)
        *error = result;
    return mission;
}

const MissionRecord* MissionDatabase::SelectMission(std::string_view name, i32* error)
{
    // The name changes as soon as the list knows it. If the file then cannot be read, m_current
    // still points to the earlier mission.
    if (const MissionListEntry* entry = FindEntry(name))
        m_currentName = entry->key;
    const MissionRecord* mission = FindMission(name, error);
    if (mission != nullptr)
        m_current = mission;
    return mission;
}

const MissionRecord* MissionDatabase::FindOrRead(std::string_view name, i32* error)
{
    const auto fail = [error](i32 code) {
        *error = code;
        return nullptr;
    };
    if (name.empty())
        return fail(mission_result::k_NoName);
    const MissionListEntry* entry = FindEntry(name);
    if (entry == nullptr)
        return fail(mission_result::k_NoEntry);

    // Found by the entry's key, so a mission is read and parsed once.
    const auto held = std::ranges::find(m_held, entry->key, &HeldMission::key);
    if (held != m_held.end())
        return held->record.get();

    const auto file = m_files.Read(entry->resourceName, "MSN");
    auto record = std::make_unique<MissionRecord>();
    // A record that fails is not held, so the next request tries the file again.
    if (!file || record->Read(*file) != 0)
        return fail(mission_result::k_NotRead);
    // The record lives behind its own pointer, so its address stays the same while the list of
    // held missions grows.
    return m_held.emplace_back(HeldMission { entry->key, std::move(record) }).record.get();
}

const char* MissionDatabase::FindMissionText(std::string_view name, i32 which)
{
    // This value asks for the first mission's key. The name is ignored and no mission file is
    // read.
    if (which == k_FirstMission)
        return m_entries.empty() ? nullptr : m_entries.front().key.c_str();
    // Smaller values from 0 on choose a result text of the named mission, which may have to be
    // read for it.
    if (which < 0 || which > k_FirstMission)
        return nullptr;
    const MissionRecord* mission = FindMission(name);
    return mission != nullptr ? mission->GetResultText(which) : nullptr;
}

const char* MissionListDatabase::FindMissionText(std::string_view, i32)
{
    return nullptr;
}
