/*
 * Turns saved variants into the vehicle record a game is launched with, and checks the result by
 * field and by byte offset. The fixture reads one chassis and one cannon from text. Launch then
 * saves a variant with that cannon on the given hardpoints and lets FillLaunchVehicle build the
 * vehicle from the file. Records are filled with 0xAA beforehand, so a byte that was left alone
 * can be told from one that was written.
 */
#include "shell/launch_vehicle.h"

#include "core/base/envelope.h"
#include "gamedata/game_files.h"
#include "gamedata/gear_database.h"
#include "kx3shell.h"
#include "shell/options_record.h"
#include "support/machine_test.h"

#include <cstring>

class LaunchVehicleTest : public MachineTest
{
protected:
    LaunchVehicleTest()
    {
        m_gears.gearInventory.Read(
            WrapPlainText("COUNTER\n* Scout SCT gear sms_none r_single grp_light p 0x1FF\n{ }\n"));
        // Launch takes entry 0 of category 0 for its weapons, so this text must keep at least one
        // category with one weapon in it.
        m_gears.weaponInventory.Read(
            WrapPlainText("0\n1\ncannon\n"
                          "* projectile Guns { + LightAutoCanon sub_projectile LAC Cannon c p 2 1 4 20 "
                          "{ gear cannon 0x1FF } \"text\" }\n"));
    }

    // A vehicle with a weapon on each of these hardpoints, 0 being HP1.
    LaunchVehicle Launch(const std::vector<i32>& hardpoints, u32 mainWeapon = 0, std::vector<u8> allowed = {})
    {
        GearVariant* variant = m_gears.variants.NewVariant();
        HardpointBlock& block = variant->hardpoints;
        block.Amount = static_cast<u32>(hardpoints.size());
        block.Main_Weapon = mainWeapon;
        const WeaponInventoryEntry& cannon = m_gears.weaponInventory.GetCategories()[0].entries[0];
        // The slot number goes into the name, so the finished record tells which slot a weapon
        // came from: { 8, 1 } puts "cannon" on hardpoint 8 and "gun1" on 1. The hardpoints are not
        // checked here, which lets a test pass -1 or 9.
        for (std::size_t i = 0; i < hardpoints.size(); ++i)
            block.slots[i] = { true, k_FirstHardpoint + hardpoints[i], cannon.weapon, cannon.weaponClass,
                i == 0 ? "cannon" : "gun" + std::to_string(i), 1.5f };
        // Six different ratings, so that a test can tell which of them landed in which field.
        variant->detection = { 1, 2, 3, 4, 5, 6 };
        variant->SetStat(Stat::Armor, 17);
        // A number of its own for each variant: the files of earlier launches stay, and a test can
        // come back to "v1" or, through m_count, to the latest.
        const std::string name = "v" + std::to_string(++m_count);
        // EXPECT and not ASSERT, because a failed ASSERT returns without a value and this function
        // has to return a vehicle.
        EXPECT_EQ(m_gears.variants.SaveVariantFile("Scout", name, false), 0);

        LaunchVehicle vehicle;
        std::memset(&vehicle, 0xAA, sizeof vehicle);
        // The variant was saved under "Scout" and is asked for as "scout", so each launch also
        // needs the chassis to be found whatever its case.
        FillLaunchVehicle(m_gears, "scout", name, allowed, &vehicle);
        return vehicle;
    }

    static std::string GetOrder(const LaunchVehicle& vehicle)
    {
        std::string order;
        // The record's own count bounds the loop, so a wrong nWeapons shows up as a wrong order.
        for (u32 i = 0; i < vehicle.nWeapons; ++i)
            order += std::string(i != 0 ? " " : "") + vehicle.weapons[i].fileName;
        return order;
    }

    GameFiles m_files;
    GearDatabase m_gears { m_files };
    i32 m_count = 0;
};

TEST_F(LaunchVehicleTest, WeaponsComeInTheOrderInWhichTheyAreDrawn)
{
    // The active weapon is counted from 1 in the finished order. In "all kinds" the main weapon is
    // slot 0, the cannon on hardpoint 3, which comes third, hence 3. Where the cannon's hardpoint
    // does not exist it is dropped, and 2 is the gun that remains. The "hand" is added by the code
    // under test, but not when seven weapons are there already.
    const struct
    {
        const char* what;
        std::vector<i32> hardpoints;
        const char* order;
        u32 active;
    } k_Cases[] = {
        { "no weapon", {}, "hand", 1 },
        { "all in the hand", { 0, 0, 0 }, "cannon gun1 gun2 hand", 1 },
        { "none in the hand", { 8, 1 }, "hand gun1 cannon", 3 },
        { "all kinds", { 3, 0, 1, 0, 8 }, "gun1 gun2 cannon gun4 gun3 hand", 3 },
        { "seven with the hand", { 0, 1, 2, 3, 4, 5, 6 }, "cannon gun1 gun2 gun3 gun4 gun5 gun6", 1 },
        { "seven without", { 1, 1, 2, 3, 4, 5, 6 }, "cannon gun1 gun2 gun3 gun4 gun5 gun6", 1 },
        { "hardpoints that do not exist", { -1, 9, 2 }, "hand gun2", 2 },
    };
    for (const auto& c : k_Cases) {
        const LaunchVehicle vehicle = Launch(c.hardpoints);
        EXPECT_EQ(GetOrder(vehicle), c.order) << c.what;
        EXPECT_EQ(vehicle.activeWeapon, c.active) << c.what;
    }
    // A main weapon of 900 names no slot, so the choice falls back to the first weapon, the hand.
    EXPECT_EQ(Launch({}, 900).activeWeapon, 1u);
    EXPECT_EQ(GetOrder(Launch({ 1, 2 }, 0, { 0, 0, 0, 0, 0, 0 })), "hand"); // a network game without such weapons
    const u8 k_None[6] {}, k_All[] { 1, 1, 1, 1, 1, 1 };
    // m_count is 9 here, after seven cases and the two launches above, so this asks about the
    // armed variant on hardpoints 1 and 2.
    EXPECT_TRUE(HasForbiddenWeapon(m_gears, "Scout", "v" + std::to_string(m_count), k_None));
    EXPECT_FALSE(HasForbiddenWeapon(m_gears, "Scout", "v" + std::to_string(m_count), k_All));
    EXPECT_FALSE(HasForbiddenWeapon(m_gears, "Scout", "v1", k_None)); // unarmed
}

TEST_F(LaunchVehicleTest, TheGameGetsNamesRatingsAndAmmunition)
{
    // With nothing on HP1 the hand comes first, so the cannon is weapon 1 below.
    const LaunchVehicle vehicle = Launch({ 1 });
    EXPECT_STREQ(vehicle.chassis, "SCT");
    EXPECT_STREQ(vehicle.variant, "00000000");
    EXPECT_EQ(vehicle.chassisIndex, 1u);
    EXPECT_EQ(vehicle.armor, 17);
    EXPECT_EQ(vehicle.heat, 3);
    EXPECT_EQ(vehicle.motion, 5); // nobody hears the fourth
    EXPECT_EQ(vehicle.mag, 6);
    EXPECT_EQ(vehicle.playerInfo[0], 0);
    EXPECT_EQ(static_cast<u8>(vehicle.playerInfo[1]), 0xAA); // the shell writes no more than it must

    const LaunchWeapon& cannon = vehicle.weapons[1];
    EXPECT_EQ(cannon.ammo, 30u);
    EXPECT_EQ(cannon.fullAmmo, 30u);
    EXPECT_EQ(cannon.fileIndex, 1u);
    EXPECT_EQ(cannon.hptype, 165u);

    // An unknown variant and empty names must not add weapons. The record starts from zeros here,
    // so the count can be compared with 0.
    LaunchVehicle untouched {};
    FillLaunchVehicle(m_gears, "Scout", "nothing", {}, &untouched);
    FillLaunchVehicle(m_gears, "", "", {}, &untouched);
    EXPECT_EQ(untouched.nWeapons, 0u);
}

// A game reads the record with tools of its own: what lies where is fixed, and what has no meaning is the game's.
TEST_F(LaunchVehicleTest, TheGameFindsEverythingAtItsPlace)
{
    LaunchRecord record;
    // This has to come before SetDefaults and Parse: the bytes they do not write must still hold
    // 0xAA at the end.
    std::memset(&record, 0xAA, sizeof record);
    LaunchBlock& launch = record.launch;
    OptionsRecord::SetDefaults(&launch);
    OptionsRecord::Parse("options { Particles 1 Shadows 2 SpecularLighting 3 DetailTexture 4 ClippingPlane 5 Music 6 "
                         "TrilinearFiltering 7 ColorDepth 32 VoiceOver 8 SoundEffects 9 ShellVolume 2 SoundQuality 10 "
                         "DefaultVideoCard \"card\" ScreenResolutionWH 800 600 }",
        &launch);
    launch.single.pilots[4].vehicle = Launch({ 1, 8 });

    const auto* bytes = reinterpret_cast<const u8*>(&record);
    // Puts four bytes together, lowest first, and needs no alignment. The width 800 is 0x320 and
    // lies there as 20 03 00 00.
    const auto number = [&](std::size_t offset) {
        return bytes[offset] | bytes[offset + 1] << 8 | bytes[offset + 2] << 16 | bytes[offset + 3] << 24;
    };
    // The pilots begin 504 bytes into the launch block and take 568 each, so pilot 4 is at 264 +
    // 504 + 2272 = 3040. Weapons begin 72 bytes into a pilot and take 40 each, so weapon 2, after
    // the hand and the cannon, is at 3192.
    constexpr std::size_t k_Launch = 264, k_Pilot = k_Launch + 504 + 4 * 568, k_Weapon = k_Pilot + 72 + 2 * 40;
    // Floats are compared by their bits: 0x3F800000 is 1.0 and 0x40C00000 is 6.0, the first and
    // the last of the ratings set in Launch.
    const std::pair<std::size_t, i32> k_Numbers[] = {
        { k_Launch + 220, 1 },
        { k_Launch + 224, 2 },
        { k_Launch + 228, 3 },
        { k_Launch + 232, 4 },
        { k_Launch + 236, 9 },
        { k_Launch + 240, 8 },
        { k_Launch + 244, 6 },
        { k_Launch + 248, 10 },
        { k_Launch + 468, 0 },
        { k_Launch + 472, 800 },
        { k_Launch + 476, 600 },
        { k_Launch + 480, 7 },
        { k_Launch + 484, 32 },
        { k_Launch + 488, 5 },
        { k_Launch + 492, 2 },
        { k_Pilot + 44, 1 },
        { k_Pilot + 64, 3 },
        { k_Pilot + 68, 2 },
        { k_Pilot + 352, 0x3F800000 },
        { k_Pilot + 368, 0x40C00000 },
        { k_Pilot + 380, 17 },
        { k_Weapon, 179 },
        { k_Weapon + 24, 30 },
        { k_Weapon + 28, 30 },
        { k_Weapon + 32, 172 },
        { k_Weapon + 36, 0 },
    };
    for (const auto& [offset, value] : k_Numbers)
        EXPECT_EQ(number(offset), value) << offset;
    EXPECT_STREQ(reinterpret_cast<const char*>(bytes + k_Launch + 265), "card");
    EXPECT_STREQ(reinterpret_cast<const char*>(bytes + k_Pilot + 16), "SCT");
    EXPECT_STREQ(reinterpret_cast<const char*>(bytes + k_Weapon + 4), "gun1");
    for (const std::size_t unused :
        { k_Launch + 252, k_Launch + 264, k_Launch + 465, k_Launch + 467, k_Pilot + 30, k_Pilot + 409, k_Pilot + 567 })
        EXPECT_EQ(bytes[unused], 0xAA) << unused;
}
