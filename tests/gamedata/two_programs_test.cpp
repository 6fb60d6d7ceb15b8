// Two programs may run in one game folder. What each of them adds and deletes holds, whoever writes last.
#include "gamedata/gear_database.h"
#include "gamedata/pilot_roster.h"
#include "saving_test.h"

class TwoProgramsTest : public SavingTest
{
protected:
    // Stands for one running program. It reads both lists when it is constructed, so what another
    // program saves afterwards is unknown to it until it works on the files itself.
    struct Program
    {
        explicit Program(GameFiles& files)
            : gears(files)
            , roster(files)
        {
            gears.Load();
            roster.Load("CHINVTRY");
        }
        GearDatabase gears;
        PilotRoster roster;
    };

    // The steps that differ between pilots and machines, so that one test can run the same
    // scenario on both. The lambdas capture nothing and therefore fit plain function pointers.
    struct List
    {
        const char* what;
        void (*add)(Program&, const char* name);
        void (*remove)(Program&, const char* name);
        std::string (*read)(const Program&); // the names
        const char *folder, *files;          // each entry has one
    };
    static const List k_Lists[];
};

const TwoProgramsTest::List TwoProgramsTest::k_Lists[] = {
    { "pilots",
        [](Program& program, const char* name) {
            program.roster.AddNewPilot();
            program.roster.SavePilot(name, false);
            program.roster.Save("CHINVTRY");
        },
        [](Program& program, const char* name) {
            // Deletion works on the loaded pilot, so he is loaded first. Unlike adding, it needs
            // no separate save of the list.
            program.roster.LoadPilot(nullptr, name);
            program.roster.DeletePilot();
        },
        [](const Program& program) {
            std::string names;
            for (const TxtEntry& pilot : program.roster.GetIndex())
                names += pilot.key + ' ';
            return names;
        },
        "chars", "*.CHR" },
    { "machines",
        [](Program& program, const char* name) {
            program.gears.LoadChassisEntries("Scout"); // as the editor does first
            program.gears.variants.NewVariant();
            program.gears.variants.SaveVariantFile("Scout", name, false);
            program.gears.SaveChassisEntries("Scout");
            // The counter is saved last, after the new vehicle has taken its file name.
            program.gears.gearInventory.SaveVariantCounter();
        },
        [](Program& program, const char* name) {
            // The vehicle to delete has to be the current one.
            program.gears.variants.SelectVariant("Scout", name);
            program.gears.variants.DeleteCurrentVariant();
        },
        [](const Program& program) {
            std::string names;
            for (const VariantRecord& record : program.gears.gearInventory.FindChassis("Scout")->variants)
                names += record.name + ' ';
            return names;
        },
        "cars", "*.VAR" },
};

TEST_F(TwoProgramsTest, WhatEachAddsAndDeletesHolds)
{
    WriteGameFile("GRINVTRY.TXT", "cccca\nCOUNTER\n* Scout SCT gear sms_none r_single grp_light p 0\n{ }\n");
    for (const List& list : k_Lists) {
        SCOPED_TRACE(list.what);
        Program first(*m_files);
        list.add(first, "Ana");
        list.add(first, "Bo");
        // From here on the second program knows Ana and Bo, but not Cy, whom the first adds next.
        // Its own saves must not drop Cy, and the first must not bring Ana back.
        Program second(*m_files);
        list.add(first, "Cy");
        list.remove(second, "Ana");
        list.add(second, "Di");
        list.add(first, "Di"); // the name is taken
        list.add(first, "Ed");
        // The first program's list in memory has to match too: Di came from the second one, and
        // Ana was deleted there.
        EXPECT_EQ(list.read(first), "Bo Cy Di Ed ");
        EXPECT_EQ(list.read(Program(*m_files)), "Bo Cy Di Ed ");
        // One file for each name left: Ana's is gone, and the refused second Di left none behind.
        // The folder's keep file doesn't fit the pattern.
        EXPECT_EQ(plat::Current().GetFiles().List(list.folder, list.files).size(), 4u);
    }
}
