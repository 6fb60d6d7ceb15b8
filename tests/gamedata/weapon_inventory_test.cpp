/*
 * Feeds WeaponInventory::Read with a text and a binary image and checks the categories, weapons
 * and mounts that the lookups then find. WrapPlainText wraps the text form, while MakeBinary
 * builds the other one field by field, so its order of writes has to match what the reader
 * expects. A read that succeeds returns 0. Damaged images of both forms only have to be survived.
 */
#include "core/base/byte_writer.h"
#include "core/base/envelope.h"
#include "gamedata/weapon_inventory.h"
#include "support/mutation.h"

#include <gtest/gtest.h>

namespace {

// LAC stands in two categories and twice within Rockets, and projectile has a second block without
// a name. The tests count on these repeats.
constexpr std::string_view k_Text = R"(0x1F00
2
rifle.mdl "big gun.mdl"
* projectile "Guns" {
  + LightAutoCanon sub_projectile LAC "Cannon" "Light cannon" "pic_lac" 3 1 4 20 {
    gear "~big gun.mdl" 0X0101
    gear rifle.mdl 0X10002
    vtol lost.mdl 4
  } "It says so."
}
* missile Rockets {
  + MissileLauncher sub_rockets LAC "Other" x y 0 0 0 0 { ammoless } "In two categories."
  + Sword sub_energy LAC "Again" x y 0 0 0 0 { } "Twice in one."
  + Sword : SC "Claw" "Sharp claw" y 0 0 0 0 {
    hover rifle.mdl 1
    ammoless } "Scratches."
}
* projectile { + Grenade sub_indirect HG Throw Grenade y 0 1 2 3 { } "Rolls." }
)";

// The argument is the mount's index into a list of one model, counted from 1: 1 finds the name, 2
// points past the end and is read as -1.
std::vector<u8> MakeBinary(i32 model)
{
    ByteWriter body;
    for (const u32 number : { 7u, 1u })
        body.WriteU32(number);
    body.WriteString("model");
    for (const u32 number : { 1u, 2u })
        body.WriteU32(number);
    body.WriteString("Indirect");
    for (const u32 number : { 1u, 179u, 3u, 12u, 1u })
        body.WriteU32(number);
    for (const char* text : { "short", "name", "picture", "description" })
        body.WriteString(text);
    for (const u32 number : { 1u, 2u, 3u, 4u, 5u })
        body.WriteU32(number);
    body.WriteU16(0x100);
    body.WriteI32(model);
    return WrapBody(BodyFormat::Binary, body.GetBytes());
}

} // namespace

TEST(WeaponInventory, TextSortsWeaponsByCategory)
{
    WeaponInventory inventory;
    EXPECT_EQ(inventory.Read(WrapPlainText(k_Text)), 0);
    ASSERT_EQ(inventory.GetCategories().size(), 2u);

    const WeaponCategory& guns = *inventory.FindCategory(0);
    EXPECT_EQ(guns.name, "Guns");
    ASSERT_EQ(guns.entries.size(), 2u); // the second block adds to the first
    const WeaponInventoryEntry& cannon = guns.entries[0];
    // Rockets has a weapon 40 too, but the search over the whole inventory gives the one in Guns,
    // and gives the stored entry itself, not a copy.
    EXPECT_EQ(&cannon, inventory.FindWeapon(40));
    EXPECT_EQ(cannon.weaponClass, 179);
    EXPECT_EQ(cannon.subClass, 1);
    EXPECT_FALSE(cannon.ammoless);
    EXPECT_EQ(cannon.pictureName, "pic_lac");
    EXPECT_EQ(cannon.description, "It says so.");
    EXPECT_EQ(cannon.defaultLoads, 1);
    EXPECT_EQ(cannon.maximumLoads, 4);
    EXPECT_EQ(cannon.roundsPerLoad, 20);

    const WeaponCategory& rockets = *inventory.FindCategory(3);
    // Three weapons are listed, but the second LAC of the category is dropped and the first,
    // Other, stays.
    ASSERT_EQ(rockets.entries.size(), 2u);
    EXPECT_EQ(rockets.entries[0].shortName, "Other");
    EXPECT_EQ(rockets.FindEntryByName("Claw"), rockets.FindEntryByName("Sharp claw"));
    const WeaponInventoryEntry* claw = rockets.FindEntryByName("Claw");
    ASSERT_NE(claw, nullptr);
    // The colon in the text stands where the others name a subclass, and gives -1.
    EXPECT_EQ(claw->subClass, -1);
    EXPECT_TRUE(claw->ammoless);
    EXPECT_EQ(rockets.FindEntryByName("claw"), nullptr);
    EXPECT_EQ(rockets.FindEntryByName(nullptr), nullptr);
    EXPECT_EQ(inventory.FindWeapon(0), nullptr);
}

TEST(WeaponInventory, MountsTellWhereAWeaponFits)
{
    WeaponInventory inventory;
    inventory.Read(WrapPlainText(k_Text));
    const WeaponList& mounts = inventory.FindWeapon(40)->mounts;
    ASSERT_EQ(mounts.size(), 3u);
    // The tilde before the name is not kept. Indices count from 1, so big gun.mdl, second in the
    // list, has 2, while lost.mdl is not listed and has -1.
    EXPECT_EQ(mounts[0].modelName, "big gun.mdl");
    EXPECT_EQ(mounts[0].modelIndex, 2);
    EXPECT_EQ(mounts[2].modelIndex, -1);
    EXPECT_EQ(mounts.FindById(0), &mounts[0]);
    // The first two mounts share id 0, but 0x0101 lacks the bit 2 that 0x10002 has, so the first
    // is passed over.
    EXPECT_EQ(mounts.FindByIdAndFlags(0, 2), &mounts[1]);
    EXPECT_EQ(mounts.FindByIdAndFlags(8, 2), nullptr);
    EXPECT_EQ(mounts.FindByName("lost.mdl"), &mounts[2]);
    EXPECT_EQ(mounts.FindByName(nullptr), nullptr);
}

TEST(WeaponInventory, ACategoryWithoutAKindIsOneOfItsOwn)
{
    WeaponInventory inventory;
    EXPECT_EQ(inventory.Read(WrapPlainText("1\n0\n* { Odd + Sword sub_energy SC a b c 0 0 0 0 { } d } }")), 0);
    ASSERT_EQ(inventory.GetCategories().size(), 1u);
    EXPECT_EQ(inventory.FindCategory(-1)->name, "Odd");
    EXPECT_NE(inventory.FindWeapon(73), nullptr);
}

TEST(WeaponInventory, BinaryForm)
{
    WeaponInventory inventory;
    std::vector<u8> image = MakeBinary(1);
    EXPECT_EQ(inventory.Read(image), 0);
    const WeaponInventoryEntry* entry = inventory.FindWeapon(12);
    ASSERT_NE(entry, nullptr);
    EXPECT_EQ(entry->description, "description");
    // Of the numbers 1 to 5 that MakeBinary writes in a row, the fourth is this one and the fifth
    // is the id of the mount.
    EXPECT_EQ(entry->roundsPerLoad, 4);
    ASSERT_NE(entry->mounts.FindByIdAndFlags(5, 0x100), nullptr);
    EXPECT_EQ(entry->mounts[0].modelName, "model");

    image.push_back(0);
    // A new inventory is used for each refusal. An empty image gives 2 here, where ReadVariant
    // gives 1.
    EXPECT_EQ(WeaponInventory().Read(image), 1);
    EXPECT_EQ(WeaponInventory().Read({}), 2);

    WeaponInventory other;
    other.Read(MakeBinary(2));
    EXPECT_EQ(other.FindWeapon(12)->mounts[0].modelIndex, -1);
}

TEST(WeaponInventory, DamagedFiles)
{
    const auto read = [](auto bytes) { WeaponInventory().Read(bytes); };
    ReadDamaged(WrapPlainText(k_Text), read);
    ReadDamaged(MakeBinary(1), read);
}
