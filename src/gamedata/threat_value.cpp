/*
 * Rates a vehicle by the average of three parts: what it can deal out, what it can take, and its
 * sensors together with its perks. Each part is worked out in floating point from the variant's
 * stats and the tables of the GearDatabase; rounding up comes last. Perks and flaws are priced by
 * two fixed lists that name a formula and its inputs, and their difference goes into the third
 * part. Nothing is stored between calls.
 */
#include "gamedata/threat_value.h"

#include "gamedata/gear_database.h"
#include "gamedata/gear_variant.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

namespace {

// HG, HHG, HWG, SDG, CS, VB, VR, VS, VA: nobody aims them through a sniper system.
constexpr i32 k_ThreatExcludedWeapons[] = { 18, 22, 34, 74, 7, 77, 88, 89, 76 };

// The id of the ManipulatorArm row in k_PerkCosts. Its rating counts twice: as a perk there and
// for the reach in GetOffensive.
constexpr i32 k_ManipulatorArm = 16;

enum class Value { None, One, TargetRange, Rating, TwiceRating, Size, Armor, WeaponCount };

// A row counts only when the variant has a rating for its id. first and second are handed to the
// formula together with binding, in this order.
struct Cost
{
    i32 id;      // of the perk or flaw
    i32 formula; // of the perks table
    std::string_view binding {};
    Value first = Value::None;
    Value second = Value::None;
};

constexpr i32 k_TwoPoints = -1; // in place of a formula

// Sums are rounded after each addition, so the order counts.
constexpr Cost k_PerkCosts[] = {
    { 0, 1 },                                       // AmmoFuel
    { 27, 2 },                                      // Amphibious
    { 1, 3 },                                       // BackupComm
    { 2, 4 },                                       // BackupFireCtrl
    { 3, 5 },                                       // BackupLife
    { 4, 6 },                                       // BackupSensors
    { 5, 7, "%R", Value::Rating },                  // BattleArm, which counts for each of two arms
    { 5, 7, "%R", Value::Rating }, { 6, 8 },        // EasyModification
    { 7, 9 },                                       // EjectionSystem
    { 8, 10, "%R", Value::Rating },                 // ECM
    { 9, 11, "%R", Value::Rating },                 // ECCM
    { 10, 12, "%C", Value::One },                   // EmergencyMed
    { 11, 14 },                                     // HaywireRes
    { 12, 15, "%R", Value::Rating },                // HEAT
    { 13, k_TwoPoints },                            // HostileProtec
    { 14, 21, "%h%S", Value::Rating, Value::Size }, // JumpJets
    { 15, 22 },                                     // LifeSupport
    { 16, 23, "%R%S", Value::Rating, Value::Size }, // ManipulatorArm
    { 17, 24, "%R", Value::TwiceRating },           // ArmorFront
    { 18, 24, "%R", Value::TwiceRating },           // ArmorRear
    { 19, 24, "%R", Value::TwiceRating },           // ArmorRight
    { 20, 24, "%R", Value::TwiceRating },           // ArmorLeft
    { 21, 25 },                                     // ReinforcedChas
    { 22, 26 },                                     // ReinforcedCrew
    { 23, 27 },                                     // RuggedMovement
    { 24, 29 },                                     // ShieldedWeapon
    { 25, 30, "%w", Value::WeaponCount },           // SniperSystem
    { 26, 31, "%R", Value::Rating },                // Stealth
    { 28, 32, "%h", Value::TargetRange },           // TargetDesign
    { 29, 34 },                                     // ZeroG
};

// Costs are added up here as well; GetPerkFlawThreat subtracts the sum. In the Weak rows the
// rating only decides whether the row counts, as the formula gets the armor.
constexpr Cost k_FlawCosts[] = {
    { 30, 35, "%R", Value::TwiceRating }, // DefActiveSens
    { 31, 36, "%R", Value::TwiceRating }, // DefFireControl
    { 32, 37 },                           // ExposedAUX
    { 33, 39 },                           // ExposeFireCont
    { 34, 38 },                           // ExposeCrew
    { 35, 40 },                           // ExposeMovement
    { 36, 42 },                           // FragileChassis
    { 37, 43 },                           // HazardAmmo
    { 38, 45, "%R", Value::One },         // LargeSensor
    { 39, 49 },                           // SensorDependent
    { 40, 50 },                           // Haywire
    { 41, 51, "%R", Value::Armor },       // WeakFront
    { 42, 51, "%R", Value::Armor },       // WeakRear
    { 43, 51, "%R", Value::Armor },       // WeakRight
    { 44, 51, "%R", Value::Armor },       // WeakLeft
};

// Amount less the used slots that hold an excluded weapon: 5 with two of them gives 3. Both counts
// become signed before the subtraction.
i32 CountAimedWeapons(const HardpointBlock& hardpoints)
{
    const auto isExcluded = [](const HardpointSlot& slot) {
        return slot.used
            && std::ranges::find(k_ThreatExcludedWeapons, slot.weapon) != std::end(k_ThreatExcludedWeapons);
    };
    return static_cast<i32>(hardpoints.Amount) - static_cast<i32>(std::ranges::count_if(hardpoints.slots, isExcluded));
}

i32 GetValue(Value value, const GearVariant& variant, i32 rating)
{
    switch (value) {
    case Value::None: return 0;
    case Value::One: return 1;
    case Value::TargetRange: return 11;
    case Value::Rating: return rating;
    case Value::TwiceRating: return 2 * rating;
    case Value::Size: return variant.GetStat(Stat::Size);
    case Value::Armor: return variant.GetStat(Stat::Armor);
    case Value::WeaponCount: return CountAimedWeapons(variant.hardpoints);
    }
    return 0;
}

f32 SumCosts(std::span<const Cost> costs, const PerksTable& table, const GearVariant& variant)
{
    f32 sum = 0.0f;
    for (const Cost& cost : costs) {
        const i32 rating = GetPerkRating(variant.perkFlaws.ratings, cost.id);
        if (rating == 0)
            continue;
        const i32 first = GetValue(cost.first, variant, rating);
        const i32 second = GetValue(cost.second, variant, rating);
        // k_TwoPoints is no formula number and must not reach the table, so this case adds its
        // points directly.
        sum += cost.formula == k_TwoPoints ? 2.0f
                                           : EvaluatePerkFormula(table, cost.formula, cost.binding, { first, second });
    }
    return sum;
}

f64 GetOffensive(const GearDatabase& database, const GearVariant& variant)
{
    f64 weapons = 0.0, ammunition = 0.0;
    u32 left = variant.hardpoints.Amount;
    for (const HardpointSlot& slot : variant.hardpoints.slots) {
        // Amount caps the slots that count: with Amount 2 and three used slots, the third adds
        // nothing.
        if (!slot.used || left == 0)
            continue;
        --left;
        const WeaponTableRow& row = database.weaponTable.At(slot.weapon);
        weapons += row.threat;
        // Ammunition counts only for weapons found in the inventory; the threat of the weapon
        // itself counts either way.
        if (database.weaponInventory.FindWeapon(slot.weapon) != nullptr)
            ammunition += f64 { slot.load } * row.loadThreat;
    }

    // Rating 1 and size 6 give a reach of 6, and 6 * 6 * 0.25 * 2 makes 18 for the arms. With
    // rating 0 the reach is 4 and the arms make 8.
    const f64 reach
        = GetPerkRating(variant.perkFlaws.ratings, k_ManipulatorArm) * 2.0 - 2.0 + variant.GetStat(Stat::Size);
    const f64 arms = reach * reach * 0.25 * 2.0;
    return (weapons + arms + ammunition) * database.targetMultipliers.At(variant.GetStat(Stat::FireControl));
}

f64 GetDefensive(const GearDatabase& database, const GearVariant& variant)
{
    const f64 armor = variant.GetStat(Stat::Armor);
    // minmax on a list returns its pair by value. The form with two arguments returns references,
    // which would point to temporaries that are gone on the next line.
    const auto [slower, faster]
        = std::minmax<f64>({ f64(variant.GetStat(Stat::Movement1)), f64(variant.GetStat(Stat::Movement2)) });
    // Armor 10 with movements of 5 and 10 gives 100 + 13.824 + 25 = 138.824, before the multiplier
    // for maneuverability.
    const f64 raw = armor * armor + 0.013824 * (faster * faster * faster) + slower * slower;
    return raw * database.maneuverMultipliers.At(variant.GetStat(Stat::Maneuverability));
}

f64 GetMiscellaneous(const GearDatabase& database, const GearVariant& variant)
{
    const f64 skill = variant.GetStat(Stat::Sensors) + 1.0 + GetPerkFlawThreat(database, variant);
    // Cut off before squaring, as a skill of -3 would otherwise count as 9. This part is therefore
    // never below 103.
    const f64 useful = std::max(0.0, skill);
    return 103.0 + useful * useful;
}

i32 RoundUpToInt(f64 value)
{
    constexpr std::numeric_limits<i32> k_Range;
    if (std::isnan(value)) // tables hold whatever their files say
        return 0;
    // Clamped before the cast, because converting a value outside the range of i32 is undefined.
    // NaN would pass through clamp, hence the test above.
    return static_cast<i32>(std::clamp<f64>(std::ceil(value), k_Range.min(), k_Range.max()));
}

} // namespace

f64 GetPerkFlawThreat(const GearDatabase& database, const GearVariant& variant)
{
    const f64 perks = SumCosts(k_PerkCosts, database.perksTable, variant);
    return std::max(0.0, perks - SumCosts(k_FlawCosts, database.perksTable, variant));
}

u32 ComputeThreatValue(const GearDatabase& database, const GearVariant* variant, i32 /*chassisType*/, i32* offensive,
    i32* defensive, i32* miscellaneous)
{
    if (variant == nullptr)
        return 0;

    const struct
    {
        f64 value;
        i32* rounded;
    } k_Parts[] = {
        { GetOffensive(database, *variant), offensive },
        { GetDefensive(database, *variant), defensive },
        { GetMiscellaneous(database, *variant), miscellaneous },
    };
    f64 total = 0.0;
    for (const auto& part : k_Parts) {
        if (part.rounded != nullptr)
            *part.rounded = RoundUpToInt(part.value);
        // The sum takes the unrounded part, but at least 1: parts of 0.4, 10.2 and 103 are
        // reported as 1, 11 and 103, yet add up to 114.2 and give 39. With 1.0 as the first
        // argument, a NaN part counts as 1 too.
        total += std::max(1.0, part.value);
    }
    // The third part is at least 103 and the others at least 1, so the result is 35 or more and
    // the cast to unsigned loses nothing.
    return static_cast<u32>(RoundUpToInt(total / 3.0));
}
