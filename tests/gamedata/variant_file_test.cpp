/*
 * Holds ReadVariant and WriteVariant to exact results. A sample text is read and its fields
 * compared; the variant from it is then written, read back and compared again. Other cases feed
 * counts that are too large, repeated blocks, surplus bytes and damaged images. A read returns 0
 * for success, and the refusals tested here give 1 or 2.
 */
#include "gamedata/variant_file.h"

#include "core/base/envelope.h"
#include "gamedata/gear_variant.h"
#include "support/bytes.h"
#include "support/mutation.h"

#include <gtest/gtest.h>

static constexpr std::string_view k_Text = "cccca\n"
                                           "variant \"Long Range\"\n"
                                           "Hard_Point\n{\n"
                                           "\tAmount = 2\n"
                                           "\tMain_Weapon = 1\n"
                                           "\tHP2 LAC LightAutoCanon lac_mdl    1.500 rest of the line\n"
                                           "\tGRE HG Grenade \"two words\" 2.000\n"
                                           "}\n"
                                           "Detection\n{\n\tIR/UV = 1.5\n\tunknown = 9\n\tMagnetic = 0.5\n}\n"
                                           "Stats\n{\n\tMovement2 = 7\n\tSensors = -1\n\tArmor = 0x10\n}\n"
                                           "PerksFlaws \"0X00000400\" \"0X00000000\" \"2\" ECM Haywire \n"
                                           "chassis \"Scout\"\n\n";

// The check is not fatal, so after a failed read the caller still gets the variant and runs its
// own checks on it.
static GearVariant ReadText(std::string_view text)
{
    GearVariant variant;
    EXPECT_EQ(ReadVariant(&variant, Bytes(text)), 0);
    return variant;
}

TEST(VariantFile, ATextGivesEverything)
{
    const GearVariant variant = ReadText(k_Text);
    EXPECT_EQ(variant.chassisName, "Scout");
    EXPECT_EQ(variant.variantName, "Long Range");
    EXPECT_EQ(variant.hardpoints.Amount, 2u);
    EXPECT_EQ(variant.hardpoints.Main_Weapon, 1u);
    const HardpointSlot& first = variant.hardpoints.slots[0];
    EXPECT_TRUE(first.used);
    // Words become numbers: HP2 is 165, LAC 40 and LightAutoCanon 179. What follows the load of
    // 1.500 is skipped, or the next weapon would not start at GRE.
    EXPECT_EQ(first.hardpoint, 165);
    EXPECT_EQ(first.weapon, 40);
    EXPECT_EQ(first.weaponClass, 179);
    EXPECT_EQ(first.fileName, "lac_mdl");
    EXPECT_EQ(first.load, 1.5f);
    EXPECT_EQ(variant.hardpoints.slots[1].hardpoint, 172);
    EXPECT_EQ(variant.hardpoints.slots[1].fileName, "two words");
    EXPECT_FALSE(variant.hardpoints.slots[2].used);
    // The key decides the place, not the order in the text: Movement2 comes first in its block but
    // lands at index 6. Keys not given stay 0, and the unknown one leaves no trace of its 9.
    EXPECT_EQ(variant.detection, (std::array<f32, 6> { 1.5f, 0, 0, 0, 0, 0.5f }));
    EXPECT_EQ(variant.stats, (std::array<i32, 7> { -1, 0, 16, 0, 0, 0, 7 }));
    EXPECT_EQ(variant.perkFlaws.ids[0], 8);
    EXPECT_EQ(variant.perkFlaws.ids[1], 40);
    EXPECT_EQ(variant.perkFlaws.ids[2], -1);
    // The file's words rate a perk that it does not list, and not those that it lists.
    EXPECT_EQ(GetPerkRating(variant.perkFlaws.ratings, 26), 0);
    EXPECT_EQ(GetPerkRating(variant.perkFlaws.ratings, 8), 1);
    EXPECT_EQ(GetPerkRating(variant.perkFlaws.ratings, 40), 1);
}

TEST(VariantFile, ATextWithMoreThanFitsIsCut)
{
    std::string text = "cccca\nHard_Point { Amount = 9\nMain_Weapon = 1\n";
    for (int i = 0; i < 9; i++)
        text += "HP1 LAC LightAutoCanon m 1.0\n";
    // Stats follows the thirteen names, so its Size of 4 shows that a long list does not throw the
    // reader off the next block.
    text += "}\nPerksFlaws 0 0 13 ECM ECCM HEAT Stealth ZeroG Haywire WeakFront WeakRear WeakLeft HazardAmmo JumpJets"
            " ArmorRear ArmorLeft\nStats { Size = 4\n}\n";
    const GearVariant variant = ReadText(text);
    EXPECT_EQ(variant.hardpoints.Amount, 7u);
    EXPECT_EQ(variant.perkFlaws.ids.back(), 14);
    EXPECT_EQ(variant.GetStat(Stat::Size), 4);

    // A later Hard_Point block replaces the earlier one as a whole, so slot 1 has to be free again
    // and must not keep b.
    const GearVariant last = ReadText("cccca\nHard_Point\n{\nAmount = 2\nMain_Weapon = 2\n"
                                      "HP1 LAC LightAutoCanon a 1\nHP2 LAC LightAutoCanon b 1\n}\n"
                                      "Hard_Point\n{\nAmount = 1\nMain_Weapon = 1\nHP3 LAC LightAutoCanon c 1\n}\n");
    EXPECT_EQ(last.hardpoints.Amount, 1u);
    EXPECT_EQ(last.hardpoints.slots[0].fileName, "c");
    EXPECT_FALSE(last.hardpoints.slots[1].used);

    // With an Amount of 0 the weapon line is not taken up, and a Main_Weapon of 3 becomes 0.
    const GearVariant unarmed = ReadText("cccca\nHard_Point\n{\nAmount = 0\nMain_Weapon = 3\nHP1 LAC x y 1\n}\n");
    EXPECT_EQ(unarmed.hardpoints.Main_Weapon, 0u);
    EXPECT_FALSE(unarmed.hardpoints.slots[0].used);
}

TEST(VariantFile, WhatIsWrittenComesBackWithItsWeaponsInARow)
{
    GearVariant variant = ReadText(k_Text);
    // The weapons move to slots 3 and 6, which leaves holes. Writing closes the holes and keeps
    // the order, so they come back in slots 0 and 1.
    std::swap(variant.hardpoints.slots[0], variant.hardpoints.slots[3]);
    std::swap(variant.hardpoints.slots[1], variant.hardpoints.slots[6]);
    auto image = WriteVariant(variant);
    ASSERT_TRUE(image);
    EXPECT_EQ(std::string_view(reinterpret_cast<char*>(image->data()), image->size()).find("Scout"), std::string::npos);

    GearVariant read;
    EXPECT_EQ(ReadVariant(&read, *image), 0);
    EXPECT_EQ(read.chassisName, variant.chassisName);
    EXPECT_EQ(read.variantName, variant.variantName);
    EXPECT_EQ(read.hardpoints.Amount, 2u);
    EXPECT_EQ(read.hardpoints.Main_Weapon, 1u);
    EXPECT_EQ(read.hardpoints.slots[0].fileName, "lac_mdl");
    EXPECT_EQ(read.hardpoints.slots[1].fileName, "two words");
    EXPECT_EQ(read.hardpoints.slots[2].weapon, -1);
    EXPECT_EQ(read.stats, variant.stats);
    EXPECT_EQ(read.perkFlaws.ids, variant.perkFlaws.ids);
    EXPECT_EQ(read.perkFlaws.ratings, variant.perkFlaws.ratings);
    // The written form does not bring detection back: IR/UV was 1.5 in the variant and is 0 after
    // the read.
    EXPECT_EQ(read.GetDetection(Detection::IrUv), 0.0f);

    image->push_back(0);
    EXPECT_EQ(ReadVariant(&read, *image), 1);

    // A name of 800 characters makes the write fail; it is not shortened to fit.
    variant.variantName.assign(800, 'x');
    EXPECT_FALSE(WriteVariant(variant));
}

TEST(VariantFile, DamagedFilesAreRefusedOrCut)
{
    // The result of the read is dropped, as a damaged image may still be readable. The bound on
    // Amount has to hold either way.
    const auto read = [](std::span<const u8> image) {
        GearVariant variant;
        ReadVariant(&variant, image);
        EXPECT_LE(variant.hardpoints.Amount, k_HardpointSlots);
    };
    ReadDamaged(k_Text, read);
    ReadDamaged(*WriteVariant(ReadText(k_Text)), read);

    GearVariant variant = ReadText(k_Text);
    // The variant holds two weapons before this call, so the 0 below shows that a failed read
    // clears it as well.
    EXPECT_EQ(ReadVariant(&variant, {}), 1);
    EXPECT_EQ(variant.hardpoints.Amount, 0u);
    EXPECT_EQ(ReadVariant(&variant, Bytes("cccc")), 2);
    EXPECT_EQ(ReadVariant(&variant, Bytes("ccccx\n")), 2);
}
