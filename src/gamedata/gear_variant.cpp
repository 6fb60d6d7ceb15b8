/*
 * Packs the ratings of perks and flaws into two 32-bit words and keeps them in step with a
 * variant's list of ids. Reading and writing a rating both go through one table of bit places, in
 * which the id is the row. The list decides and the bits follow: pruning edits the list first and
 * then syncs the ratings to it. An id outside the table leaves the words as they are.
 */
#include "gamedata/gear_variant.h"

#include "gamedata/keywords.h"
#include "gamedata/perk_flaw_inventory.h"

#include <algorithm>

namespace {

struct RatingPlace
{
    u32 word;
    u32 firstBit;
    u32 bits;

    // A width of 4 gives 16 - 1 = 15. The widths in the table run from 1 to 4, so the shift stays
    // inside the 32 bits.
    u32 Mask() const { return (1u << bits) - 1; }
};

// By id. The game reads these bits, so their places are fixed.
// clang-format off
constexpr RatingPlace k_RatingPlaces[k_PerkFlawCount] = {
    { 0, 0, 1 }, // AmmoFuel
    { 0, 2, 1 }, // BackupComm
    { 0, 3, 1 }, // BackupFireCtrl
    { 0, 4, 1 }, // BackupLife
    { 0, 5, 1 }, // BackupSensors
    { 0, 6, 2 }, // BattleArm
    { 0, 8, 1 }, // EasyModification
    { 0, 9, 1 }, // EjectionSystem
    { 0, 10, 3 }, // ECM
    { 0, 13, 3 }, // ECCM
    { 0, 16, 1 }, // EmergencyMed
    { 0, 17, 1 }, // HaywireRes
    { 0, 18, 4 }, // HEAT
    { 0, 22, 2 }, // HostileProtec
    { 0, 24, 2 }, // JumpJets
    { 0, 26, 1 }, // LifeSupport
    { 0, 27, 2 }, // ManipulatorArm
    { 1, 0, 2 }, // ArmorFront
    { 1, 2, 2 }, // ArmorRear
    { 1, 4, 2 }, // ArmorRight
    { 1, 6, 2 }, // ArmorLeft
    { 1, 8, 1 }, // ReinforcedChas
    { 1, 9, 1 }, // ReinforcedCrew
    { 0, 30, 1 }, // RuggedMovement
    { 0, 31, 1 }, // ShieldedWeapon
    { 0, 29, 1 }, // SniperSystem
    { 1, 10, 3 }, // Stealth
    { 0, 1, 1 }, // Amphibious
    { 1, 13, 1 }, // TargetDesign
    { 1, 14, 1 }, // ZeroG
    { 1, 15, 2 }, // DefActiveSens
    { 1, 17, 2 }, // DefFireControl
    { 1, 19, 1 }, // ExposedAUX
    { 1, 20, 1 }, // ExposeFireCont
    { 1, 21, 1 }, // ExposeCrew
    { 1, 22, 1 }, // ExposeMovement
    { 1, 23, 1 }, // FragileChassis
    { 1, 24, 1 }, // HazardAmmo
    { 1, 25, 1 }, // LargeSensor
    { 1, 26, 1 }, // SensorDependent
    { 1, 27, 1 }, // Haywire
    { 1, 28, 1 }, // WeakFront
    { 1, 29, 1 }, // WeakRear
    { 1, 30, 1 }, // WeakRight
    { 1, 31, 1 }, // WeakLeft
};
// clang-format on

bool IsPerkFlawId(i32 id)
{
    return id >= 0 && id < k_PerkFlawCount;
}

} // namespace

void GearVariant::Clear()
{
    hardpoints = {};
    // Zeros replace the slot's own defaults of -1, so a cleared slot has hardpoint 0, weapon 0 and
    // load 0. It is the used flag that marks it as free.
    for (HardpointSlot& slot : hardpoints.slots)
        slot = { false, 0, 0, 0, {}, 0.0f };
    detection = {};
    stats = {};
    // The block's constructor fills the ids with -1, which leaves the list free instead of full of
    // id 0.
    perkFlaws = {};
}

i32 GetPerkRatingBits(i32 id)
{
    return IsPerkFlawId(id) ? static_cast<i32>(k_RatingPlaces[id].bits) : 0;
}

i32 GetPerkRating(const PerkRatings& ratings, i32 id)
{
    if (!IsPerkFlawId(id))
        return -1;
    const RatingPlace& place = k_RatingPlaces[id];
    // The shift binds tighter than the mask. HEAT, id 12, starts at bit 18 with 4 bits: the word
    // moves down by 18 and is cut with 15.
    return static_cast<i32>(ratings[place.word] >> place.firstBit & place.Mask());
}

void SetPerkRating(PerkRatings& ratings, i32 id, i32 value)
{
    if (!IsPerkFlawId(id))
        return;
    const RatingPlace& place = k_RatingPlaces[id];
    u32& word = ratings[place.word];
    // The old bits have to go first, since the OR below can only set bits.
    word &= ~(place.Mask() << place.firstBit);
    // 17 for HEAT becomes 17 & 15 = 1. Uncut, it would spill into HostileProtec, which starts at
    // bit 22.
    word |= (static_cast<u32>(value) & place.Mask()) << place.firstBit;
}

bool CanFightInSpace(const GearVariant& variant)
{
    constexpr i32 k_ZeroG = 29;
    return GetPerkRating(variant.perkFlaws.ratings, k_ZeroG) != 0;
}

u32 SyncPerkRatings(GearVariant& variant)
{
    PerkFlawBlock& block = variant.perkFlaws;
    u32 changed = 0;
    for (const i32 id : block.ids) {
        // An id outside the table rates -1, not 0, and is passed over. A listed rating above 0
        // keeps its value, and an id listed twice is counted once.
        if (id != -1 && GetPerkRating(block.ratings, id) == 0) {
            SetPerkRating(block.ratings, id, 1);
            ++changed;
        }
    }
    for (i32 id = 0; id < k_PerkFlawCount; ++id) {
        const bool listed = std::ranges::find(block.ids, id) != block.ids.end();
        if (!listed && GetPerkRating(block.ratings, id) > 0) {
            SetPerkRating(block.ratings, id, 0);
            ++changed;
        }
    }
    return changed;
}

u32 PrunePerkFlaws(GearVariant& variant, const PerkFlawInventory& inventory)
{
    PerkFlawBlock& block = variant.perkFlaws;
    u32 dropped = 0;
    for (i32& id : block.ids) {
        if (id != -1 && !inventory.Has(id)) {
            // Must come before the id is overwritten, as the id is what finds the bits.
            SetPerkRating(block.ratings, id, 0);
            id = -1;
            ++dropped;
        }
    }
    // Also clears ratings that had no listed id. These are not part of the returned count.
    SyncPerkRatings(variant);
    return dropped;
}
