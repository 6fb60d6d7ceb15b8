// A vehicle as saved games and INSTANTA.SGM keep it. Texts end with a NUL, what is unused is zero.
#pragma once

#include "gamedata/gear_variant.h"

#include <cstddef>
#include <optional>
#include <string_view>

class ConfigEntryArray;
class GearDatabase;
struct ChassisEntry;
struct ConfigEntry;
struct VariantRecord;

// Detection values are not kept.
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

GearRecord WriteGearRecord(const GearVariant& variant, u32 chassisNumber);
void RestoreGearRecord(GearVariant& variant, const GearRecord& gear);

// The vehicle of that name; nothing when there is none.
std::optional<GearRecord> RecordGear(GearDatabase& gears, std::string_view chassisName, std::string_view variantName);

// Into the variant of the record's names, which is made when there is none. A record without a vehicle changes nothing.
void RestoreGear(GearDatabase& gears, const GearRecord& gear);

// Makes it the vehicle of a row. The row gets no file names: the launch looks them up.
void SetGear(ConfigEntry& entry, const GearRecord& gear, GearDatabase& gears);

// Puts a vehicle into a row, with its names and its threat. Without a variant the row keeps what it has of one.
void SetVehicle(ConfigEntry& entry, const ChassisEntry& chassis, const VariantRecord* variant, GearDatabase& gears);

// Rows whose variant no longer exists get the first one of their chassis.
void ReplaceLostVariants(ConfigEntryArray& entries, GearDatabase& gears);
