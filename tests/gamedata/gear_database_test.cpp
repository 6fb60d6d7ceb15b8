/*
 * Checks that the gear database fills its tables from the game files, gets by without them, and
 * brings a player's vehicles back after a restart. A test writes tables as files, calls Restart to
 * build a database over the same files, and then asks or changes it. Whatever is to last until the
 * next Restart has to be saved first: the vehicle, the list of its chassis and the counter of file
 * names each have a call of their own.
 */
#include "gamedata/gear_database.h"

#include "gamedata/gear_result.h"
#include "saving_test.h"

class GearDatabaseTest : public SavingTest
{
protected:
    // The line cccca goes in front of each table, as before the plain text missions of the mission
    // tests, so a test gives only the body.
    void WriteTable(const std::string& name, const std::string& text) { WriteGameFile(name, "cccca\n" + text); }

    // As the next start of the shell finds it.
    GearDatabase& Restart()
    {
        // emplace destroys the old database before it builds the new one. References and pointers
        // taken from the old one must not be used after this.
        m_gears.emplace(*m_files);
        m_gears->Load();
        return *m_gears;
    }

    std::optional<GearDatabase> m_gears;
};

TEST_F(GearDatabaseTest, EachTableComesFromItsFile)
{
    WriteTable("WPINVTRY.TXT", "0\n1\nrifle\n* projectile Guns { }\n");
    WriteTable("PFINVTRY.PFI", "ECM a b 3 c\n");
    WriteTable("PFINVTRY.TXT", "ECCM a b 3 c\n");
    WriteTable("MNVRTABL.TXT", "Walker { lower -3\nupper 4\n}\n");
    WriteTable("ARMORTBL.TXT", "max_rating\nGear 25\n");
    WriteTable("WPNTABLE.TXT", "LAC Cannon 1 1.0 7\n");
    WriteTable("TGTMLTBL.TXT", "lower 0\nupper 1\n{ 2.0 , 3.0 }\n");
    WriteTable("MNVMLTBL.TXT", "lower 0\nupper 1\n{ 4.0 , 5.0 }\n");
    WriteTable("SNSRRTBL.TXT", "lower 1\nupper 6\n");
    WriteTable("FCRATTBL.TXT", "lower 2\nupper 7\n");
    WriteTable("HPTXTDSC.TXT", "GEAR { HP1 Arm }\n");
    WriteTable("FCDSCTBL.TXT", "1\n{ 1 aims x y }\n");
    WriteTable("SNDSCTBL.TXT", "1\n{ 1 sees x y }\n");

    const GearDatabase& gears = Restart();
    EXPECT_NE(gears.weaponInventory.FindCategory(0), nullptr);
    EXPECT_TRUE(gears.perkFlawInventory.Has(8));
    EXPECT_FALSE(gears.perkFlawInventory.Has(9));
    EXPECT_EQ(gears.maneuverTable.Get(MovementType::Walker).upper, 4);
    EXPECT_EQ(gears.armorTable.GetMaxRating(0), 25);
    // LAC has the id 40, and the 7 at the end of its line becomes the size.
    EXPECT_EQ(gears.weaponTable.At(40).size, 7);
    EXPECT_EQ(gears.targetMultipliers.At(0), 2.0f);
    EXPECT_EQ(gears.maneuverMultipliers.At(0), 4.0f);
    EXPECT_EQ(gears.sensorRange.upper, 6);
    EXPECT_EQ(gears.fireControlRange.upper, 7);
    EXPECT_STREQ(gears.hardpointTexts.GetHardpointText(0, 164), "Arm");
    ASSERT_NE(gears.fireControlDescs.Find(1), nullptr);
    EXPECT_EQ(gears.fireControlDescs.Find(1)->listText, "aims");
    ASSERT_NE(gears.sensorDescs.Find(1), nullptr);
    EXPECT_EQ(gears.sensorDescs.Find(1)->listText, "sees");
}

TEST_F(GearDatabaseTest, AGameWithoutTablesStarts)
{
    GearDatabase& gears = Restart();
    EXPECT_TRUE(gears.gearInventory.GetChassis().empty());
    // An entry that no table has filled can still be asked for and has the id -1.
    EXPECT_EQ(gears.weaponTable.At(0).id, -1);
    EXPECT_EQ(gears.LoadChassisEntries(), -1);
    EXPECT_EQ(gears.SaveChassisEntries(), gear_result::k_NotWritten);
}

TEST_F(GearDatabaseTest, ThePlayersVehicleIsThereAfterARestart)
{
    WriteTable("GRINVTRY.TXT",
        "COUNTER\n* Scout SCT gear sms_none r_single grp_light p 0\n{ + Standard \"~00000000\" }\n"
        "* Tank TNK gear sms_none r_single grp_light p 0\n{ + Standard \"~00000000\" }\n");

    GearDatabase& gears = Restart();
    gears.variants.NewVariant()->SetStat(Stat::Armor, 12);
    EXPECT_EQ(gears.variants.SaveVariantFile("Tank", "Mine", false), 0);
    EXPECT_EQ(gears.SaveChassisEntries("nobody"), gear_result::k_NotWritten);
    EXPECT_EQ(gears.SaveChassisEntries("TANK"), 0);
    EXPECT_TRUE(gears.gearInventory.SaveVariantCounter());
    // Lists are numbered by chassis from 1, so the Scout has 00000001 and the Tank 00000002.
    // Saving the Tank has written nothing for the Scout.
    EXPECT_EQ(ReadGameFile("texts\\00000001.TXT"), "");

    // A later edition of the game brings files of the same names.
    WriteTable("00000001.VAR", "Stats {\nArmor = 1\n}\n");
    // Both files lie outside the folder texts, where the player's lists are. If they won, Mine
    // would have an armor of 1 or be gone.
    WriteTable("00000002.TXT", "{ + Theirs 00000001 }\n");

    GearDatabase& next = Restart();
    const GearVariant* mine = next.variants.FindVariant("Tank", "Mine");
    ASSERT_NE(mine, nullptr);
    EXPECT_EQ(mine->GetStat(Stat::Armor), 12);
    EXPECT_EQ(next.gearInventory.FindChassis("Scout")->variants.size(), 1u);
    // The saved counter is read back, so no name given before the restart is given again.
    EXPECT_EQ(next.gearInventory.TakeFileName(), "00000002");
    EXPECT_EQ(next.LoadChassisEntries("Scout"), -1);
}

TEST_F(GearDatabaseTest, AListOfVehiclesThatWasNotReadWholeIsKeptBesideTheNewOne)
{
    WriteTable("GRINVTRY.TXT", "COUNTER\n* Scout SCT gear sms_none r_single grp_light p 0\n{ }\n");
    GearDatabase& gears = Restart();
    WriteGameFile("cars\\00000000.VAR", "of both");
    for (const char* name : { "First", "Second" })
        EXPECT_EQ(gears.gearInventory.AddVariantRecord("Scout", { false, false, name, "00000000" }), 0);
    EXPECT_EQ(gears.SaveChassisEntries(), 0);
    std::string damaged = ReadGameFile("texts\\00000001.TXT");
    // Without its last byte the list is no longer whole, yet First must still be read from it.
    damaged.pop_back();
    WriteGameFile("texts\\00000001.TXT", damaged);

    GearDatabase& next = Restart();
    EXPECT_NE(next.gearInventory.FindChassis("Scout")->FindVariant("First"), nullptr);
    EXPECT_EQ(next.SaveChassisEntries(), 0);
    // The database may know fewer vehicles than the damaged file held. Saving therefore puts the
    // old bytes aside unchanged before the new list takes the name.
    EXPECT_EQ(ReadGameFile("texts\\00000001.BAK"), damaged);
}
