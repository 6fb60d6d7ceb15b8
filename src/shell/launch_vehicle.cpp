/*
 * Turns a chassis and variant from the gear database into the vehicle record that the game is
 * launched with. The used hardpoint slots become its weapon list: those that may not be carried
 * are dropped, the rest are put in the game's order, and each gets its rounds counted out. The
 * same rule for what may be carried also answers whether a vehicle has a forbidden weapon.
 */
#include "shell/launch_vehicle.h"

#include "gamedata/gear_database.h"
#include "kx3shell.h"

#include <algorithm>
#include <iterator>
#include <vector>

static constexpr LaunchWeapon k_HandWeapon = { 193, "hand", 0, 2, 2, k_FirstHardpoint, 0 };
static constexpr std::size_t k_MostWeapons = std::size(LaunchVehicle {}.weapons);

static LaunchWeapon MakeLaunchWeapon(const WeaponInventory& inventory, const HardpointSlot& slot)
{
    LaunchWeapon weapon {};
    weapon.token = static_cast<u32>(slot.weaponClass);
    weapon.hptype = static_cast<u32>(slot.hardpoint);
    SetLaunchName(weapon.fileName, slot.fileName);

    const WeaponInventoryEntry* entry = inventory.FindWeapon(slot.weapon);
    // A weapon that the inventory does not know still goes into the list with its token, hardpoint
    // and file name, but nothing more is filled in.
    if (entry == nullptr)
        return weapon;
    if (const WeaponMount* mount = entry->mounts.FindByName(slot.fileName.c_str()))
        weapon.fileIndex = static_cast<u32>(std::max(mount->modelIndex, 0));
    // The half rounds to the nearest whole round: a load of 0.5 with 25 rounds per load gives 12.5
    // + 0.5, cut to 13. Less than one round per load counts as one, and the clamp keeps the value
    // within a u32.
    const f32 rounds = slot.load * static_cast<f32>(std::max(entry->roundsPerLoad, 1)) + 0.5f;
    weapon.ammo = weapon.fullAmmo = static_cast<u32>(std::clamp(rounds, 0.0f, 1e9f));
    return weapon;
}

static bool IsAllowed(const WeaponInventory& inventory, const HardpointSlot& slot, std::span<const u8> allowed)
{
    const WeaponInventoryEntry* entry = inventory.FindWeapon(slot.weapon);
    // Only a kind that the list covers and marks with 0 is refused. The range checks come before
    // the lookup, so an unknown weapon, a negative kind or an empty list all pass.
    return entry == nullptr || entry->subClass < 0 || entry->subClass >= static_cast<i32>(allowed.size())
        || allowed[entry->subClass] != 0;
}

// The game draws them in this order: a weapon in the hand (HP1), the others by hardpoint, then more in the hand. Where
// there is room, the bare hand is a weapon, too; it is null here.
static std::vector<const HardpointSlot*> OrderWeapons(std::vector<const HardpointSlot*> kept)
{
    std::ranges::stable_sort(kept, {}, &HardpointSlot::hardpoint);
    const auto others = std::ranges::find_if(kept, [](auto* slot) { return slot->hardpoint != k_FirstHardpoint; });
    const bool handIsFree = others == kept.begin();
    // Hardpoints 1 1 3 5 become 1 3 5 1: the first hand weapon stays in front and the other goes
    // behind the rest.
    if (!handIsFree)
        std::rotate(kept.begin() + 1, others, kept.end());
    // The null goes in front if no weapon is in the hand, also when the list is empty, otherwise
    // to the end.
    if (kept.size() < k_MostWeapons)
        kept.insert(handIsFree ? kept.begin() : kept.end(), nullptr);
    return kept;
}

static void FillWeapons(
    const GearDatabase& gears, const HardpointBlock& hardpoints, std::span<const u8> allowed, LaunchVehicle* vehicle)
{
    std::vector<const HardpointSlot*> kept; // in the order of the slots
    for (const HardpointSlot& slot : hardpoints.slots) {
        const i32 hardpoint = slot.hardpoint - k_FirstHardpoint;
        if (slot.used && hardpoint >= 0 && hardpoint < k_HardpointCount
            && IsAllowed(gears.weaponInventory, slot, allowed))
            kept.push_back(&slot);
    }
    const std::vector<const HardpointSlot*> ordered = OrderWeapons(kept);
    for (std::size_t i = 0; i < ordered.size(); ++i)
        vehicle->weapons[i]
            = ordered[i] != nullptr ? MakeLaunchWeapon(gears.weaponInventory, *ordered[i]) : k_HandWeapon;
    // Entries past this count keep what they held before.
    vehicle->nWeapons = static_cast<u32>(ordered.size());

    u32 active = hardpoints.Main_Weapon;
    // Counted from 1. The weapon of the first kept slot is the active one, wherever sorting has
    // put it: slots with hardpoints 5 and 1 give the order 1, 5, bare hand, so the active number
    // is 2.
    if (!kept.empty())
        active = static_cast<u32>(std::ranges::find(ordered, kept.front()) - ordered.begin()) + 1;
    vehicle->activeWeapon = active >= 1 && active <= vehicle->nWeapons ? active : 1;
}

bool FillLaunchVehicle(GearDatabase& gears, std::string_view chassisName, std::string_view variantName,
    std::span<const u8> allowed, LaunchVehicle* vehicle)
{
    const ChassisEntry* chassis = gears.gearInventory.FindChassis(chassisName);
    const VariantRecord* record = chassis != nullptr ? gears.KeepVariant(*chassis, variantName) : nullptr;
    const GearVariant* variant = record != nullptr ? gears.variants.FindVariant(chassis->name, record->name) : nullptr;
    if (variant == nullptr)
        return false;

    // Writing starts only here, after the last lookup that can fail.
    SetLaunchName(vehicle->chassis, chassis->launchName);
    SetLaunchName(vehicle->variant, record->fileName);
    vehicle->playerInfo[0] = '\0';
    vehicle->chassisIndex = chassis->number;
    vehicle->reserved[0] = '\0';
    FillWeapons(gears, variant->hardpoints, allowed, vehicle);

    vehicle->iruv = variant->GetDetection(Detection::IrUv);
    vehicle->radar = variant->GetDetection(Detection::Radar);
    vehicle->heat = variant->GetDetection(Detection::Heat);
    vehicle->motion = variant->GetDetection(Detection::Motion); // the game hears nothing ultrasonic
    vehicle->mag = variant->GetDetection(Detection::Magnetic);
    vehicle->sensors = variant->GetStat(Stat::Sensors);
    vehicle->fireControl = variant->GetStat(Stat::FireControl);
    vehicle->armor = variant->GetStat(Stat::Armor);
    vehicle->size = variant->GetStat(Stat::Size);
    vehicle->maneuver = variant->GetStat(Stat::Maneuverability);
    vehicle->movement1 = variant->GetStat(Stat::Movement1);
    vehicle->movement2 = variant->GetStat(Stat::Movement2);
    std::ranges::copy(variant->perkFlaws.ratings, vehicle->perksFlaws);
    return true;
}

bool HasForbiddenWeapon(
    GearDatabase& gears, std::string_view chassisName, std::string_view variantName, std::span<const u8> allowed)
{
    const GearVariant* variant = gears.variants.FindVariant(chassisName, variantName);
    // Unlike the filling of the record, this counts used slots on any hardpoint, also those
    // outside the range that goes to the game. A variant that is not found gives false.
    return variant != nullptr && std::ranges::any_of(variant->hardpoints.slots, [&](const HardpointSlot& slot) {
        return slot.used && !IsAllowed(gears.weaponInventory, slot, allowed);
    });
}
