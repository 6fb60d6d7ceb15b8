// Saved games as they lie on disk: one record, scrambled as a whole. Texts end with a NUL, what is unused is zero.
#pragma once

#include "gamedata/gear_variant.h"
#include "gamedata/pilot_record.h"

#include <cstddef>

inline constexpr std::size_t k_SavedCharacters = 20;

// A vehicle at the time of saving. Its detection values are not kept.
struct GearRecord
{
    struct Slot
    {
        u8 used;
        u8 unused1[3];
        i32 hardpoint;
        i32 weapon;
        i32 weaponClass;
        char fileName[64];
        f32 load;
    };

    u32 chassisNumber; // in the gear inventory, from 1
    char chassisName[64];
    char variantName[64];
    u32 Amount;
    u32 Main_Weapon;
    Slot slots[k_HardpointSlots]; // the used ones first
    i32 stats[7];
    u32 unused756;
    PerkRatings ratings;
    i32 perkFlawIds[k_PerkFlawEntries];
    u32 unused812;
};
static_assert(sizeof(GearRecord::Slot) == 84 && sizeof(GearRecord) == 816);
static_assert(offsetof(GearRecord, slots) == 140 && offsetof(GearRecord, stats) == 728);
static_assert(offsetof(GearRecord, ratings) == 760 && offsetof(GearRecord, perkFlawIds) == 768);

struct SavedCharacterEntry
{
    i32 status; // 0 fit, n: out of action for n missions, -1 lost. In instant action the state of the row
    u32 unused4;
    GearRecord gear;
};
static_assert(sizeof(SavedCharacterEntry) == 824);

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
