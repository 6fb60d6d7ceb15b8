/*
 * Turns a vehicle into a record of fixed size and back, and puts vehicles into the rows of a
 * configuration. RecordGear and RestoreGear find the vehicle by its names in GearDatabase and
 * leave the copying to WriteGearRecord and RestoreGearRecord. SetGear and SetVehicle fill in a
 * row's names first and then compute its threat from the variant found under them.
 */
#include "gamedata/gear_record.h"

#include "core/base/text.h"
#include "gamedata/config_entry.h"
#include "gamedata/gear_database.h"
#include "gamedata/threat_value.h"

#include <algorithm>

GearRecord WriteGearRecord(const GearVariant& variant, u32 chassisNumber)
{
    // Zeroed as a whole: what is unused has to be zero in the record, and Amount starts at 0
    // because it serves as the next free index below.
    GearRecord gear {};
    gear.chassisNumber = chassisNumber;
    SetField(gear.chassisName, variant.chassisName);
    SetField(gear.variantName, variant.variantName);
    for (const HardpointSlot& slot : variant.hardpoints.slots) {
        if (!slot.used)
            continue;
        // Closes the gaps: if slots 0 and 2 are in use they become 0 and 1, and Amount ends at 2.
        GearRecord::Slot& saved = gear.slots[gear.Amount++];
        saved.used = 1;
        saved.hardpoint = slot.hardpoint;
        saved.weapon = slot.weapon;
        saved.weaponClass = slot.weaponClass;
        SetField(saved.fileName, slot.fileName);
        saved.load = slot.load;
    }
    gear.Main_Weapon = variant.hardpoints.Main_Weapon;
    std::ranges::copy(variant.stats, gear.stats);
    gear.ratings = variant.perkFlaws.ratings;
    std::ranges::copy(variant.perkFlaws.ids, gear.perkFlawIds);
    return gear;
}

void RestoreGearRecord(GearVariant& variant, const GearRecord& gear)
{
    variant.chassisName = GetField(gear.chassisName);
    variant.variantName = GetField(gear.variantName);
    // Limited to the size of the slot array, which is 7: a record that says 9 gives 7.
    variant.hardpoints.Amount = std::min<u32>(gear.Amount, k_HardpointSlots);
    variant.hardpoints.Main_Weapon = gear.Main_Weapon;
    for (u32 i = 0; i < k_HardpointSlots; ++i) {
        HardpointSlot& slot = variant.hardpoints.slots[i];
        const GearRecord::Slot& saved = gear.slots[i];
        if (i < variant.hardpoints.Amount) {
            // Only a 1 counts as used; a slot with another value is copied but stays unused.
            slot = { saved.used == 1, saved.hardpoint, saved.weapon, saved.weaponClass, GetField(saved.fileName),
                saved.load };
        } else {
            // The launch takes every used slot: weapons of the variant before must not fly along.
            slot.used = false;
        }
    }
    std::ranges::copy(gear.stats, variant.stats.begin());
    variant.perkFlaws.ratings = gear.ratings;
    std::ranges::copy(gear.perkFlawIds, variant.perkFlaws.ids.begin());
}

std::optional<GearRecord> RecordGear(GearDatabase& gears, std::string_view chassisName, std::string_view variantName)
{
    const ChassisEntry* chassis = gears.gearInventory.FindChassis(chassisName);
    const GearVariant* variant = gears.variants.FindVariant(chassisName, variantName);
    // Both are needed: the variant has the content, the chassis the number.
    if (chassis == nullptr || variant == nullptr)
        return std::nullopt;
    return WriteGearRecord(*variant, chassis->number);
}

void RestoreGear(GearDatabase& gears, const GearRecord& gear)
{
    const std::string chassisName = GetField(gear.chassisName);
    const std::string variantName = GetField(gear.variantName);
    // Checked before AddVariant, so that no variant without names is made.
    if (chassisName.empty() || variantName.empty())
        return;
    GearVariant* variant = gears.variants.FindVariant(chassisName, variantName);
    if (variant == nullptr)
        variant = gears.variants.AddVariant();
    RestoreGearRecord(*variant, gear);
}

void SetGear(ConfigEntry& entry, const GearRecord& gear, GearDatabase& gears)
{
    entry.chassisName = entry.chassisFile = GetField(gear.chassisName);
    entry.variantName = entry.variantFile = GetField(gear.variantName);
    const ChassisEntry* chassis = gears.gearInventory.FindChassis(entry.chassisName);
    const GearVariant* variant = gears.variants.FindVariant(entry.chassisName, entry.variantName);
    // Computed from the variant in the catalogue, not from the record: RestoreGear has to run
    // first if the record's weapons are to count. Without a known chassis there is no type to
    // compute with, so the threat is 0.
    entry.threat = chassis != nullptr ? static_cast<i32>(ComputeThreatValue(gears, variant, chassis->type)) : 0;
}

void SetVehicle(ConfigEntry& entry, const ChassisEntry& chassis, const VariantRecord* variant, GearDatabase& gears)
{
    entry.chassisName = chassis.name;
    entry.chassisFile = chassis.launchName;
    if (variant != nullptr) {
        entry.variantName = variant->name;
        entry.variantFile = variant->fileName;
    }
    // Uses the names just set. Without a variant it looks for the row's earlier variant name under
    // the new chassis.
    const GearVariant* vehicle = gears.variants.FindVariant(entry.chassisName, entry.variantName);
    entry.threat = static_cast<i32>(ComputeThreatValue(gears, vehicle, chassis.type));
}

void ReplaceLostVariants(ConfigEntryArray& entries, GearDatabase& gears)
{
    for (ConfigEntry& entry : entries) {
        const ChassisEntry* chassis = gears.gearInventory.FindChassis(entry.chassisName);
        // A row with an unknown chassis isn't counted as lost and stays as it is, as does one
        // whose chassis has no variants to choose from.
        const bool isLost = chassis != nullptr && chassis->FindVariant(entry.variantName) == nullptr;
        if (isLost && !chassis->variants.empty())
            SetVehicle(entry, *chassis, &chassis->variants.front(), gears);
    }
}
