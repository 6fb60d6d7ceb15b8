/*
 * Reads the header of each mission file in the folder and puts a copy of the mission into the list
 * of every game type that its flags name. A mission's place in such a list is what the search by
 * crc returns and what GetNetMission takes, so places and pointers hold only until the lists are
 * loaded again or freed.
 */
#include "net/missions.h"

#include "core/base/run_reset.h"
#include "core/base/text.h"
#include "gamedata/game_files.h"
#include "gamedata/mission_header.h"

#include <algorithm>
#include <array>
#include <vector>

static std::array<std::vector<NetMission>, k_NetGameTypes> g_NetMissionLists;

static const RunReset k_Reset { FreeNetMissions };

static constexpr std::string_view k_Folder = "mission";

static std::string GetPath(std::string_view name)
{
    return std::string(k_Folder).append("\\").append(name);
}

static void ReadBriefing(NetMission* mission, const std::string& name)
{
    constexpr std::string_view k_SpaceLine = "<space>\n";
    // The name comes out of the mission file. Anything but a plain file name is not joined to the
    // folder, and the briefing stays empty.
    if (!IsPlainFileName(name))
        return;
    mission->briefing = plat::Current().GetFiles().ReadText(GetPath(name)).value_or("");
    // The first line may mark a mission in space, in capitals or not. It is cut off:
    // "<space>\nHold" leaves "Hold". A briefing that cannot be read is empty and so marks nothing.
    mission->isSpace = StartsWithNoCase(mission->briefing, k_SpaceLine);
    if (mission->isSpace)
        mission->briefing.erase(0, k_SpaceLine.size());
}

void LoadNetMissions()
{
    // One bit for each game type, by index. Flags of 0x05 hold 0x04 and 0x01, so the mission goes
    // into lists 0 and 1.
    constexpr u32 k_TypeFlags[k_NetGameTypes] = { 0x04, 0x01, 0x10, 0x08, 0x20 };
    constexpr std::size_t k_LongestTitle = 63;
    FreeNetMissions();
    plat::Files& files = plat::Current().GetFiles();
    for (const plat::Found& found : files.List(k_Folder, "*.ann")) {
        const auto file = files.Read(GetPath(found.name));
        if (!file)
            continue;
        const MissionHeader header = ReadMissionHeader(*file);
        NetMission mission { header.crc, header.title.substr(0, k_LongestTitle), found.name };
        ReadBriefing(&mission, header.briefingFile);
        for (i32 type = 0; type < k_NetGameTypes; ++type) {
            if ((header.flags & k_TypeFlags[type]) != 0)
                g_NetMissionLists[type].push_back(mission);
        }
    }
}

void FreeNetMissions()
{
    g_NetMissionLists = {};
}

static const std::vector<NetMission>& GetMissions(i32 gameType)
{
    // An unknown game type gets this empty list, so the searches below need no test of their own.
    // It is static because a reference to it is returned.
    static const std::vector<NetMission> k_None;
    return gameType >= 0 && gameType < k_NetGameTypes ? g_NetMissionLists[gameType] : k_None;
}

i32 FindNetMissionByCrc(u32 crc, i32 gameType)
{
    const std::vector<NetMission>& missions = GetMissions(gameType);
    const auto it = std::ranges::find(missions, crc, &NetMission::crc);
    return it != missions.end() ? static_cast<i32>(it - missions.begin()) : -1;
}

const NetMission* GetNetMission(i32 index, i32 gameType)
{
    const std::vector<NetMission>& missions = GetMissions(gameType);
    return index >= 0 && static_cast<std::size_t>(index) < missions.size() ? &missions[index] : nullptr;
}
