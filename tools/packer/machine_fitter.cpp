/*
 * Turns words such as "size=5" into values, weapons and perks of a variant, within what the rules
 * and the chassis allow. Change sorts each word by its name and passes it to the method for that
 * kind, which edits the public variant in place. Later changes see the earlier ones: relative
 * values start from the current one, and movement and loads depend on the size set so far. With
 * Fit, most of what does not suit the machine is cut down or left out, with Refuse it is an error;
 * unknown names and full lists are errors in both.
 */
#include "packer/machine_fitter.h"

#include "core/base/text.h"
#include "gamedata/gear_database.h"
#include "packer/weapons.h"

#include <algorithm>
#include <bit>

// A position here is cast to Stat and back, so a new value has to go to the same place in both.
static constexpr std::string_view k_StatNames[]
    = { "sensors", "fire", "armour", "size", "agility", "walk", "second" }; // as in Stat
static constexpr i32 k_LargestMachine = 15;

void MachineFitter::Change(const Recipe& recipe, const std::string& change, Strictness strictness)
{
    // "agility=+1" splits at 7 into "agility" and "+1". Without "=" the whole word is the name and
    // the value is empty, which a perk takes for a rating of 1.
    const std::size_t equals = std::min(change.find('='), change.size());
    const std::string name = change.substr(0, equals);
    const std::string value = change.substr(std::min(equals + 1, change.size()));
    const auto found = std::ranges::find(k_StatNames, name);
    if (found != std::end(k_StatNames)) {
        const auto stat = static_cast<Stat>(found - std::begin(k_StatNames));
        // A sign makes the value a step from the current one: "+1" on 3 gives 4. A negative value
        // can thus not be given outright.
        const bool relative = value.starts_with('+') || value.starts_with('-');
        SetStat(recipe, stat, ParseInt(value) + (relative ? variant.GetStat(stat) : 0), strictness);
    } else if (name.size() == 1) {
        Mount(recipe, name, value, strictness);
    } else {
        AddPerk(recipe, name, value.empty() ? 1 : ParseInt(value), strictness);
    }
}

// ---- values -----------------------------------------------------------------------------------------------------

void MachineFitter::SetStat(const Recipe& recipe, Stat stat, i32 value, Strictness strictness)
{
    const auto [lower, upper] = GetBounds(stat);
    if (strictness == Strictness::Refuse && (value < lower || value > upper)) {
        const std::string name(k_StatNames[static_cast<std::size_t>(stat)]);
        throw SampleError(
            recipe.GetPlace(), FormatText("%s %d: this machine can have %d to %d", name.c_str(), value, lower, upper));
    }
    // The limits of a chassis can put upper below lower, which std::clamp does not allow. The
    // maximum closes that range to lower alone.
    variant.SetStat(stat, std::clamp(value, lower, std::max(lower, upper)));
}

std::pair<i32, i32> MachineFitter::GetBounds(Stat stat) const
{
    const ChassisLimits& limits = m_chassis.limits;
    // Both movements are bounded by the size that the variant has now, so Size has to be set
    // before them.
    const i32 size = variant.GetStat(Stat::Size);
    const ManeuverRow& agility = m_rules.maneuverTable.Get(MovementType::Walker);
    switch (stat) {
    case Stat::Sensors: return { m_rules.sensorRange.lower, std::min(m_rules.sensorRange.upper, limits.sensors) };
    case Stat::FireControl:
        return { m_rules.fireControlRange.lower, std::min(m_rules.fireControlRange.upper, limits.fireControl) };
    case Stat::Armor: return { 1, std::min(m_rules.armorTable.GetMaxRating(m_chassis.type), limits.armor) };
    case Stat::Size: return { 1, k_LargestMachine };
    case Stat::Maneuverability: return { agility.lower, std::min(agility.upper, limits.maneuverability) };
    case Stat::Movement1:
        return { 1, std::min(m_rules.maxMpTable.GetMaxMp(MovementType::Walker, size), limits.movement1) };
    case Stat::Movement2:
        if (m_chassis.secondaryMovement == SecondaryMovement::None)
            return { 0, 0 };
        return { 0, std::min(m_rules.maxMpTable.GetMaxMp(MovementType::Ground, size), limits.movement2) };
    }
    return {};
}

// ---- weapons ----------------------------------------------------------------------------------------------------

void MachineFitter::Mount(
    const Recipe& recipe, const std::string& place, const std::string& weapon, Strictness strictness)
{
    // "CODE*2" asks for two loads, "CODE" alone for one.
    const std::size_t star = std::min(weapon.find('*'), weapon.size());
    const std::string code = weapon.substr(0, star);
    const KeywordEntry* token = LookupKeyword(k_WeaponTokens, code);
    const i32 id = token != nullptr ? token->token - k_FirstWeaponToken : -1;
    const WeaponInventoryEntry* entry = m_rules.weaponInventory.FindWeapon(id);
    if (entry == nullptr)
        throw SampleError(recipe.GetPlace(), "there is no weapon \"" + code + '"');

    const unsigned places = ReadPlaces(recipe, place);
    const WeaponMount* mount = entry->mounts.FindByIdAndFlags(m_chassis.type, places);
    // The weapon has to have a mount for this kind of machine and place, and the chassis has to
    // have the place itself. With Fit the weapon is left out without a word, so one kit can serve
    // unlike machines.
    if (mount == nullptr || (m_chassis.hardpoints & places) == 0) {
        if (strictness == Strictness::Refuse)
            throw SampleError(recipe.GetPlace(), "this machine cannot carry " + code + " on place " + place);
        return;
    }

    HardpointBlock& block = variant.hardpoints;
    // The lowest set bit picks the place: a mask of 0x04 gives the first hardpoint plus 2.
    const i32 hardpoint = k_FirstHardpoint + std::countr_zero(places);
    // Takes the slot that already holds this place, or else the first unused one. A second weapon
    // on a place so replaces the first, and the used slots stay together at the front, where
    // WriteVariantText expects them.
    HardpointSlot* slot = std::ranges::find_if(
        block.slots, [&](const HardpointSlot& other) { return !other.used || other.hardpoint == hardpoint; });
    if (slot == block.slots.end())
        throw SampleError(recipe.GetPlace(), m_chassis.name + " carries more than seven weapons");
    const i32 loads = GetLoads(recipe, id, star < weapon.size() ? ParseInt(weapon.substr(star + 1)) : 1, strictness);
    *slot = { true, hardpoint, id, entry->weaponClass, mount->modelName, static_cast<f32>(loads) };
    block.Amount = static_cast<u32>(std::ranges::count(block.slots, true, &HardpointSlot::used));
    block.Main_Weapon = 1;
}

i32 MachineFitter::GetLoads(const Recipe& recipe, i32 weapon, i32 wanted, Strictness strictness) const
{
    const WeaponInventoryEntry& entry = *m_rules.weaponInventory.FindWeapon(weapon);
    const i32 size = variant.GetStat(Stat::Size), needed = m_rules.weaponTable.At(weapon).size;
    // An error with Fit too, unlike too many loads, which are cut down to the room there is.
    if (size < needed)
        throw SampleError(recipe.GetPlace(), m_chassis.name + " is too small for " + entry.name);
    if (entry.ammoless)
        return 0;
    // The smaller of two limits counts: with 4 from the weapon and 3 from the table, a wish for 5
    // becomes 3 or is refused.
    const i32 room = std::min(entry.maximumLoads, m_rules.ammoLoadTable.GetLoad(size, needed));
    if (wanted > room && strictness == Strictness::Refuse)
        throw SampleError(recipe.GetPlace(), FormatText("there is room for %d loads of %s", room, entry.name.c_str()));
    return std::min(wanted, room);
}

// ---- perks and flaws --------------------------------------------------------------------------------------------

// Some do not stand together in the workshop.
static bool IsContradicted(const PerkRatings& ratings, i32 id)
{
    static constexpr std::pair<i32, i32> k_Pairs[] = { { 0, 37 }, { 26, 38 }, { 11, 40 }, { 17, 41 }, { 18, 42 },
        { 19, 43 }, { 20, 44 }, { 23, 35 }, { 21, 36 }, { 22, 34 } };
    // Each pair works both ways: with a rating for 0, 37 is contradicted, and with one for 37, 0
    // is.
    return std::ranges::any_of(k_Pairs, [&](const auto& pair) {
        return (pair.first == id && GetPerkRating(ratings, pair.second) > 0)
            || (pair.second == id && GetPerkRating(ratings, pair.first) > 0);
    });
}

void MachineFitter::AddPerk(const Recipe& recipe, const std::string& name, i32 rating, Strictness strictness)
{
    const KeywordEntry* token = LookupKeyword(k_PerkFlawKeywords, name);
    // The table also holds words that are no perks or flaws; their tokens lie below the first one.
    if (token == nullptr || token->token < k_FirstPerkFlawToken)
        throw SampleError(recipe.GetPlace(), '"' + name + "\" is neither a value nor a perk or flaw");
    const i32 id = token->token - k_FirstPerkFlawToken;
    // The rating has to fit its bits and cannot be 0: two bits allow 1 to 3.
    if (rating < 1 || rating >= 1 << GetPerkRatingBits(id))
        throw SampleError(recipe.GetPlace(), name + " has no rating of " + std::to_string(rating));

    PerkFlawBlock& block = variant.perkFlaws;
    if (IsContradicted(block.ratings, id)) {
        if (strictness == Strictness::Refuse)
            throw SampleError(recipe.GetPlace(), name + " contradicts another perk or flaw of this machine");
        return;
    }
    // A perk that is there already keeps its slot and only gets the new rating. Otherwise the
    // first free slot, marked by -1, is taken.
    auto* slot = std::ranges::find(block.ids, id);
    if (slot == block.ids.end())
        slot = std::ranges::find(block.ids, -1);
    if (slot == block.ids.end())
        throw SampleError(recipe.GetPlace(), m_chassis.name + " has more than eleven perks and flaws");
    *slot = id;
    SetPerkRating(block.ratings, id, rating);
}
