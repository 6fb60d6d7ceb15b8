// The missions of one group: of the campaign, for training, or from the past. Each is read when it is first asked for.
#pragma once

#include "gamedata/mission_record.h"

#include <deque>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class GameFiles;

struct MissionListEntry
{
    std::string key; // what missions are asked for by, and the row of the campaign's list
    std::string displayName;
    std::string resourceName; // of its .MSN file
};

namespace mission_result {

inline constexpr i32 k_Ok = 0;
inline constexpr i32 k_NoListName = 1;
inline constexpr i32 k_NoName = 3;
inline constexpr i32 k_NoList = 4;
inline constexpr i32 k_NoEntry = 5;
inline constexpr i32 k_NotRead = 7;

} // namespace mission_result

class MissionDatabase
{
public:
    static constexpr i32 k_FirstMission = 3; // for FindMissionText

    explicit MissionDatabase(GameFiles& files) // which outlive it
        : m_files(files)
    { }
    virtual ~MissionDatabase() = default;

    i32 LoadMissionDatabase(std::string_view name); // a list of type TXT
    void AddEntry(MissionListEntry entry) { m_entries.push_back(std::move(entry)); }
    const std::deque<MissionListEntry>& GetEntries() const { return m_entries; }

    // Null on failure; error, which may be null, tells why.
    const MissionRecord* FindMission(std::string_view name, i32* error = nullptr);
    // The same, and it becomes the current mission.
    const MissionRecord* SelectMission(std::string_view name, i32* error = nullptr);

    const MissionRecord* GetCurrentMission() const { return m_current; } // null before the first
    const std::string& GetCurrentName() const { return m_currentName; }  // also of one that could not be read

    // Which mission follows the named one after outcome 0 to 2, or k_FirstMission of all. Null when there is none.
    virtual const char* FindMissionText(std::string_view name, i32 which);

private:
    struct HeldMission
    {
        std::string key; // a title may be that of another mission
        std::unique_ptr<MissionRecord> record;
    };

    void ParseList(std::string_view text);
    const MissionListEntry* FindEntry(std::string_view name) const;
    const MissionRecord* FindOrRead(std::string_view name, i32* error);

    GameFiles& m_files;
    std::deque<MissionListEntry> m_entries;
    std::vector<HeldMission> m_held;
    const MissionRecord* m_current = nullptr;
    std::string m_currentName;
};

// Missions that do not lead to each other.
class MissionListDatabase : public MissionDatabase
{
public:
    using MissionDatabase::MissionDatabase;

    const char* FindMissionText(std::string_view name, i32 which) override;
};
