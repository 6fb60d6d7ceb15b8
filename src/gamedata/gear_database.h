// All that the game's tables say about vehicles, and the vehicles themselves. There is one while the shell runs.
#pragma once

#include "gamedata/gear_inventory.h"
#include "gamedata/hardpoint_tables.h"
#include "gamedata/perk_flaw_inventory.h"
#include "gamedata/perks_table.h"
#include "gamedata/rating_tables.h"
#include "gamedata/variant_catalogue.h"
#include "gamedata/vehicle_tables.h"
#include "gamedata/weapon_inventory.h"
#include "gamedata/weapon_tables.h"

#include <string_view>

class GearDatabase
{
public:
    explicit GearDatabase(GameFiles& files); // which outlive it

    // Reads everything. A table that is missing or damaged keeps what a new one has, and the shell runs on.
    void Load();

    // The variants that the player saved, of one chassis or, without a name, of all (gear_result.h).
    // Both take in what other programs have done to them.
    i32 LoadChassisEntries(std::string_view chassisName = {}); // -1: no such file
    i32 SaveChassisEntries(std::string_view chassisName = {});

    // For whom is to fly it. One that another program has scrapped meanwhile is saved again, with its file and its
    // record. Null when there is no such variant.
    const VariantRecord* KeepVariant(const ChassisEntry& chassis, std::string_view variantName);

    GearInventory gearInventory;
    WeaponInventory weaponInventory;
    PerkFlawInventory perkFlawInventory;
    VariantCatalogue variants;

    // Once loaded they don't change.
    MaxMpTable maxMpTable;
    ManeuverTable maneuverTable;
    ArmorTable armorTable;
    WeaponTable weaponTable;
    AmmoLoadTable ammoLoadTable;
    PerksTable perksTable;
    RangeMultiplierTable targetMultipliers;
    RangeMultiplierTable maneuverMultipliers;
    RangeRatingTable sensorRange;
    RangeRatingTable fireControlRange;
    HardpointDescTable hardpointDescs;
    HardpointTextTable hardpointTexts;
    RatingDescTable fireControlDescs;
    RatingDescTable sensorDescs;

private:
    GameFiles& m_files;
};
