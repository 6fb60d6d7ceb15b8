// Saved games as they lie on disk: one record, scrambled as a whole. What is unused is zero.
#pragma once

#include "gamedata/gear_record.h"
#include "gamedata/pilot_record.h"

inline constexpr i32 k_SavedCharacters = 20;

inline constexpr u32 k_SavedAfterMission = 0;
inline constexpr u32 k_SavedBeforeMission = 1;

struct SaveGameRecord
{
    u32 kind;
    i32 outcome; // of the mission: 0 failure, 1 partial success, 2 success, -1 not flown yet
    char previousSave[64];
    char path[64];
    char mission[64];
    PilotStats stats;
    u32 unused228;
    GearRecord playerGear;
    // Characters by their position in the character table, -1: nobody.
    i32 squad[4];
    i32 candidates[20];
    u32 characterCount;
    u32 unused1148;
    SavedCharacterEntry characters[k_SavedCharacters]; // by position too
};
static_assert(sizeof(SaveGameRecord) == 17632);
static_assert(offsetof(SaveGameRecord, stats) == 200 && offsetof(SaveGameRecord, playerGear) == 232);
static_assert(offsetof(SaveGameRecord, squad) == 1048 && offsetof(SaveGameRecord, characterCount) == 1144);
static_assert(offsetof(SaveGameRecord, characters) == 1152);
