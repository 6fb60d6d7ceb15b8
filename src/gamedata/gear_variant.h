// One variant of a vehicle: its weapons, detection, ratings, perks and flaws.
#pragma once

#include "core/base/types.h"

#include <array>
#include <string>

class PerkFlawInventory;

inline constexpr std::size_t k_HardpointSlots = 7;
inline constexpr std::size_t k_PerkFlawEntries = 11;

struct HardpointSlot
{
    bool used = false;
    i32 hardpoint = -1;  // keyword of k_GearFileKeywords: HP1 is 164
    i32 weapon = -1;     // row of the weapon table
    i32 weaponClass = 0; // keyword of k_GearFileKeywords
    std::string fileName;
    f32 load = -1.0f; // how much ammunition, as a multiple of the usual
};

struct HardpointBlock
{
    u32 Amount = 0;      // used slots
    u32 Main_Weapon = 0; // counted from 1, 0 none
    std::array<HardpointSlot, k_HardpointSlots> slots;
};

// In the order of the files and of the launch record.
enum class Stat { Sensors, FireControl, Armor, Size, Maneuverability, Movement1, Movement2 };
enum class Detection { IrUv, Radar, Heat, Ultrasonic, Motion, Magnetic };

// A rating of one to four bits for each perk and flaw, packed as the game reads it.
using PerkRatings = std::array<u32, 2>;

struct PerkFlawBlock
{
    PerkRatings ratings {};
    std::array<i32, k_PerkFlawEntries> ids; // -1: free

    PerkFlawBlock() { ids.fill(-1); }
};

struct GearVariant
{
    std::string chassisName;
    std::string variantName;
    HardpointBlock hardpoints;
    std::array<f32, 6> detection {};
    std::array<i32, 7> stats {};
    PerkFlawBlock perkFlaws;

    GearVariant() { Clear(); }
    void Clear(); // all but the names

    i32 GetStat(Stat stat) const { return stats[static_cast<std::size_t>(stat)]; }
    void SetStat(Stat stat, i32 value) { stats[static_cast<std::size_t>(stat)] = value; }
    f32 GetDetection(Detection which) const { return detection[static_cast<std::size_t>(which)]; }
};

i32 GetPerkRating(const PerkRatings& ratings, i32 id);       // -1 for an id that does not exist
void SetPerkRating(PerkRatings& ratings, i32 id, i32 value); // what does not fit is cut
i32 GetPerkRatingBits(i32 id);                               // how wide the rating is; 0 for an id that does not exist

bool CanFightInSpace(const GearVariant& variant); // where there is no ground

// Brings the ratings in line with the list of ids: listed ones have at least 1, all others 0. Returns how many changed.
u32 SyncPerkRatings(GearVariant& variant);
// Drops what the inventory does not know. Returns how many.
u32 PrunePerkFlaws(GearVariant& variant, const PerkFlawInventory& inventory);
