/*
 * Checks the threat value of a vehicle against small tables written here, so that the expected
 * numbers can be followed by hand. The fixture loads weapons, their inventory and the multipliers,
 * and mounts a gun and a launcher. Tests then change stats, slots or perks and look at the
 * offensive, defensive and miscellaneous parts or at the total. The cost of a perk isn't returned
 * by itself, so it is worked back from the miscellaneous part.
 */
#include "core/base/envelope.h"
#include "gamedata/game_files.h"
#include "gamedata/gear_database.h"
#include "gamedata/gear_variant.h"
#include "gamedata/threat_value.h"
#include "support/machine_test.h"

#include <cmath>

namespace {

constexpr i32 k_Gun = 40;      // LAC
constexpr i32 k_Launcher = 58; // LRP8
constexpr i32 k_Grenade = 18;  // HG

class ThreatValue : public MachineTest
{
protected:
    ThreatValue()
    {
        database.weaponTable.Read(WrapPlainText("LAC gun 10 0.5 1\nLRP8 pod 6 0.25 1\nHG grenade 1 0.0 1\n"));
        database.weaponInventory.Read(WrapPlainText("1\n0\n* projectile Guns {\n"
                                                    "+ LightAutoCanon sub_projectile LAC a b c 0 1 1 1 { } d\n"
                                                    "+ MissileLauncher sub_rockets LRP8 e f g 0 1 1 1 { } h\n}\n"));
        database.targetMultipliers.Read(WrapPlainText("lower 1\nupper 2\n{ 1.0 , 1.2 }\n"));
        database.maneuverMultipliers.Read(WrapPlainText("lower 3\nupper 4\n{ 0.9 , 1.0 }\n"));

        variant.SetStat(Stat::Size, 5);
        variant.SetStat(Stat::Armor, 20);
        variant.SetStat(Stat::Movement1, 7);
        variant.SetStat(Stat::Movement2, 10);
        variant.SetStat(Stat::Sensors, 1);
        variant.SetStat(Stat::FireControl, 2);
        variant.SetStat(Stat::Maneuverability, 3);
        Mount(k_Gun, 1.0f);
        Mount(k_Launcher, 2.0f);
    }

    void Mount(i32 weapon, f32 load)
    {
        // Fills the slot at Amount and then raises Amount: the constructor's gun gets slot 0 and
        // the launcher slot 1. There is no check for a full array, and after Amount was lowered
        // the next call would overwrite a slot.
        variant.hardpoints.slots[variant.hardpoints.Amount++] = { true, k_FirstHardpoint, weapon, 0, {}, load };
    }

    // Every formula costs nothing but the one with this number.
    void SetFormula(i32 number, std::string_view formula)
    {
        std::string text;
        // A formula is found by its position in the table, so all the rows before and after it
        // have to be there.
        for (i32 i = 0; i < k_PerkFormulaCount; ++i)
            text += "Size \"" + std::string(i == number ? formula : "0") + "\"\n";
        database.perksTable.Read(WrapPlainText(text));
    }

    // The points that the variant's perks and flaws come to.
    i32 GetPerkPoints()
    {
        // With the sensors at -1 and no perks, the miscellaneous part is 103, and the square of
        // the points comes on top. For 7 points it is 103 + 49 = 152, and the root of 49 gives the
        // 7 back. The stat stays at -1 afterwards.
        variant.SetStat(Stat::Sensors, -1);
        i32 miscellaneous = 0;
        ComputeThreatValue(database, &variant, 0, nullptr, nullptr, &miscellaneous);
        return static_cast<i32>(std::lround(std::sqrt(miscellaneous - 103)));
    }

    // The database is built on the files, so they have to be declared before it.
    GameFiles files;
    GearDatabase database { files };
    GearVariant variant;
};

} // namespace

TEST_F(ThreatValue, OfAnOrdinaryVehicle)
{
    i32 offensive = 0, defensive = 0, miscellaneous = 0;
    EXPECT_EQ(ComputeThreatValue(database, &variant, 0, &offensive, &defensive, &miscellaneous), 184u);
    EXPECT_EQ(offensive, 26);
    EXPECT_EQ(defensive, 417);
    EXPECT_EQ(miscellaneous, 107);
    // Without a vehicle the value is 0 and the outputs aren't written, so the 26 from the call
    // before is still there.
    EXPECT_EQ(ComputeThreatValue(database, nullptr, 0, &offensive), 0u);
    EXPECT_EQ(offensive, 26);
}

TEST_F(ThreatValue, WeaponsCountUpToTheAmount)
{
    const auto getOffensive = [this] {
        i32 offensive = 0;
        ComputeThreatValue(database, &variant, 0, &offensive);
        return offensive;
    };
    // Fire control 1 has the multiplier 1.0, so the sum shows through: the gun makes 10 + 0.5 * 1
    // = 10.5, the launcher 6 + 0.25 * 2 = 6.5, together 17.
    variant.SetStat(Stat::FireControl, 1);
    variant.SetStat(Stat::Size, 2);
    EXPECT_EQ(getOffensive(), 17);
    variant.hardpoints.Amount = 1;
    EXPECT_EQ(getOffensive(), 11); // 10.5
    // The amount counts slots in use, not positions. With slot 0 free and an amount of 1, the
    // search goes on to the launcher in slot 1.
    variant.hardpoints.slots[0].used = false;
    EXPECT_EQ(getOffensive(), 7);                   // 6.5: the second slot is the first in use
    variant.hardpoints.slots[1].weapon = k_Grenade; // not in the inventory
    // The second number in HG's row is 0.0, so even a load of 100 adds nothing to its 1.
    variant.hardpoints.slots[1].load = 100.0f;
    EXPECT_EQ(getOffensive(), 1);
    // This perk raises the offensive part itself, at rating 3 from 1 to 19.
    SetPerkRating(variant.perkFlaws.ratings, 16, 3);
    EXPECT_EQ(getOffensive(), 19);

    variant.SetStat(Stat::FireControl, 3); // beyond the table, but still 1 in the total
    EXPECT_EQ(getOffensive(), 0);
    // 0 lies below the maneuver table, which begins at 3.
    variant.SetStat(Stat::Maneuverability, 0);
    variant.SetStat(Stat::Sensors, -1);
    EXPECT_EQ(ComputeThreatValue(database, &variant, 0), 35u);
}

// Formulas put the operator behind its operands, and R is the rating. The result isn't always the
// price as it stands: a plain "R" at rating 3 comes to 6 for one perk, and a "9" to 2 for another.
TEST_F(ThreatValue, PerksCostWhatTheirFormulaSays)
{
    const struct
    {
        i32 id;
        i32 rating;
        i32 formula;
        const char* text;
        i32 points;
    } k_Cases[] = {
        { 0, 1, 1, "7", 7 }, { 5, 3, 7, "R 2 +", 10 }, // BattleArm
        { 13, 3, 7, "9", 2 },                          // HostileProtec
        { 14, 2, 21, "H_Range Size *", 10 },           // JumpJets
        { 10, 1, 12, "Crew 3 * Passenger +", 3 },      // EmergencyMed
        { 17, 3, 24, "R", 6 },                         // ArmorFront
        { 28, 1, 32, "H_Range", 11 },                  // TargetDesign
        { 25, 1, 30, "WpnCount", 2 },                  // SniperSystem
        { 44, 1, 51, "0 R -", 20 },                    // WeakLeft, at a negative price
        { 44, 1, 51, "R", 0 },                         // flaws alone save nothing
    };
    for (const auto& c : k_Cases) {
        // Clears the perk of the case before, so that a single perk is paid for.
        variant.perkFlaws = {};
        SetPerkRating(variant.perkFlaws.ratings, c.id, c.rating);
        SetFormula(c.formula, c.text);
        EXPECT_EQ(GetPerkPoints(), c.points) << c.id;
    }
}

TEST_F(ThreatValue, SniperSystemsAimNoGrenades)
{
    SetPerkRating(variant.perkFlaws.ratings, 25, 1);
    SetFormula(30, "WpnCount 10 *");
    Mount(k_Grenade, 1.0f);
    // Three weapons are mounted and the grenade is taken off: (3 - 1) * 10 = 20.
    EXPECT_EQ(GetPerkPoints(), 20);
    variant.hardpoints.Amount = 2; // slots beyond the amount are looked at here
    // The grenade in slot 2 is now beyond the amount but is still taken off: (2 - 1) * 10 = 10.
    EXPECT_EQ(GetPerkPoints(), 10);
}
