// The missions of network games: a list for each game type, from the folder "mission".
#pragma once

#include "core/base/types.h"

#include <string>

struct NetMission
{
    u32 crc = 0; // other players know it by this
    std::string title;
    std::string missionName; // of its file: goes to the game
    std::string briefing;    // may be empty
    bool isSpace = false;    // flown in space, where not every machine can go
};

inline constexpr i32 k_NetGameTypes = 5;

void LoadNetMissions();
void FreeNetMissions();

// The place in the list of that game type; -1: it is not there.
i32 FindNetMissionByCrc(u32 crc, i32 gameType);
const NetMission* GetNetMission(i32 index, i32 gameType); // null: there is none
