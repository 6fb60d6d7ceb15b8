#include "shell/launch_vehicle.h"

#include "core/base/envelope.h"
#include "gamedata/gear_database.h"
#include "kx3shell.h"
#include "media/resources/shell_resource_cache.h"
#include "support/machine_test.h"

#include <cstring>

class LaunchVehicleTest : public MachineTest
{
protected:
    LaunchVehicleTest()
    {
        m_gears.gearInventory.Read(
            WrapPlainText("COUNTER\n* Scout SCT gear sms_none r_single grp_light p 0x1FF\n{ }\n"));
        m_gears.weaponInventory.Read(
            WrapPlainText("0\n1\ncannon\n"
                          "* projectile Guns { + LightAutoCanon sub_projectile LAC Cannon c p 2 1 4 20 "
                          "{ gear cannon 0x1FF } \"text\" }\n"));
    }

    // A vehicle with a weapon on each of these hardpoints, 0 being HP1.
    LaunchVehicle Launch(const std::vector<i32>& hardpoints, u32 mainWeapon = 0, std::vector<u8> allowed = {})
    {
        GearVariant* variant = m_gears.variants.NewVariant("Scout");
        HardpointBlock& block = variant->hardpoints;
        block.Amount = static_cast<u32>(hardpoints.size());
        block.Main_Weapon = mainWeapon;
        const WeaponInventoryEntry& cannon = m_gears.weaponInventory.GetCategories()[0].entries[0];
        for (std::size_t i = 0; i < hardpoints.size(); ++i)
            block.slots[i] = { true, k_FirstHardpoint + hardpoints[i], cannon.weapon, cannon.weaponClass,
                i == 0 ? "cannon" : "gun" + std::to_string(i), 1.5f };
        variant->detection = { 1, 2, 3, 4, 5, 6 };
        variant->SetStat(Stat::Armor, 17);
        const std::string name = "v" + std::to_string(++m_count);
        EXPECT_EQ(m_gears.variants.SaveVariantFile("Scout", name, false), 0);

        LaunchVehicle vehicle;
        std::memset(&vehicle, 0xAA, sizeof vehicle);
        FillLaunchVehicle(m_gears, "scout", name, allowed, &vehicle);
        return vehicle;
    }

    static std::string GetOrder(const LaunchVehicle& vehicle)
    {
        std::string order;
        for (u32 i = 0; i < vehicle.nWeapons; ++i)
            order += std::string(i != 0 ? " " : "") + vehicle.weapons[i].fileName;
        return order;
    }

    ShellResourceCache m_reader { "", "" };
    GearDatabase m_gears { nullptr, &m_reader };
    i32 m_count = 0;
};

TEST_F(LaunchVehicleTest, WeaponsComeInTheOrderInWhichTheyAreDrawn)
{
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
    EXPECT_EQ(Launch({}, 900).activeWeapon, 1u);
    EXPECT_EQ(GetOrder(Launch({ 1, 2 }, 0, { 0, 0, 0, 0, 0, 0 })), "hand"); // a network game without such weapons
}

TEST_F(LaunchVehicleTest, TheGameGetsNamesRatingsAndAmmunition)
{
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

    LaunchVehicle untouched {};
    FillLaunchVehicle(m_gears, "Scout", "nothing", {}, &untouched);
    FillLaunchVehicle(m_gears, "", "", {}, &untouched);
    EXPECT_EQ(untouched.nWeapons, 0u);
}
