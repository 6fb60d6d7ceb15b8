/*
 * Checks that restoring a gear record replaces the weapons of a vehicle.
 */
#include "gamedata/gear_record.h"

#include <algorithm>

#include <gtest/gtest.h>

static GearVariant MakeVariant(std::initializer_list<std::size_t> usedSlots)
{
    GearVariant variant;
    for (const std::size_t slot : usedSlots)
        variant.hardpoints.slots[slot] = { true, 164, 40, 179, std::to_string(slot), 1.0f };
    variant.hardpoints.Amount = static_cast<u32>(usedSlots.size());
    return variant;
}

TEST(GearRecord, WeaponsOfTheVehicleBeforeDoNotFlyAlong)
{
    GearVariant variant = MakeVariant({ 0, 1, 2, 3, 4 });
    RestoreGearRecord(variant, WriteGearRecord(MakeVariant({ 2, 5 }), 1));
    EXPECT_EQ(variant.hardpoints.Amount, 2u);
    // Slots 2 and 5 move up to 0 and 1. The flags are counted too, since Amount alone would not
    // show old weapons left in slots 2 to 4.
    EXPECT_EQ(std::ranges::count(variant.hardpoints.slots, true, &HardpointSlot::used), 2);
    EXPECT_EQ(variant.hardpoints.slots[0].fileName, "2");
    EXPECT_EQ(variant.hardpoints.slots[1].fileName, "5");
}
