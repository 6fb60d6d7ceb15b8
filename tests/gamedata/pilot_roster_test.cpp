/*
 * Checks how the roster registers, loads, overwrites and deletes pilots, and how its index on disk
 * stays in step with the pilot files. The usual path is AddNewPilot, then SavePilot, which writes
 * the pilot's file and enters him in the index in memory, then Save, which writes that index.
 * Tests rebuild the roster over the same files to see what really reached the disk. Many of them
 * break an index, a folder or a pilot file first and check that existing pilots survive.
 */
#include "gamedata/pilot_roster.h"

#include "saving_test.h"

class PilotRosterTest : public SavingTest
{
protected:
    // The files belong to the base class, so they exist before the roster that refers to them and
    // outlive it.
    PilotRosterTest() { m_roster.emplace(*m_files); }

    // What the next run of the program finds.
    void StartAgain()
    {
        m_roster.emplace(*m_files);
        EXPECT_EQ(m_roster->Load("CHINVTRY"), 0);
    }

    // Leaves both the pilot file and the index on disk, so the pilot is still known after
    // StartAgain. The false means a new entry, not a replacement of an existing one.
    void Register(std::string_view name)
    {
        m_roster->AddNewPilot();
        EXPECT_EQ(m_roster->SavePilot(name, false), 0);
        EXPECT_EQ(m_roster->Save("CHINVTRY"), 0);
    }

    // Optional, so that emplace can throw away everything held in memory and build a new roster
    // over the same files.
    std::optional<PilotRoster> m_roster;
};

TEST_F(PilotRosterTest, ANewPilotGetsTheNextFile)
{
    // The second line is the counter in hexadecimal: 0000000A names the next file, and after one
    // registration the id is 11. The tilde marks Guest as locked against overwriting.
    WriteGameFile("CHINVTRY.TXT", "cccca\n0000000A\n{ + Guest \"~00000001\" }\n");
    WriteGameFile("00000001.CHR", "came with the game");
    StartAgain();
    EXPECT_EQ(m_roster->SavePilot("Ana", false), PilotRoster::k_NoPilot);
    m_roster->AddNewPilot();
    EXPECT_EQ(m_roster->SavePilot("", false), PilotRoster::k_EmptyName);
    EXPECT_EQ(m_roster->SavePilot("Guest", true), PilotRoster::k_Locked);
    // The refused saves must not have left their name on the current pilot.
    EXPECT_EQ(m_roster->GetCurrent()->name, "");
    EXPECT_EQ(m_roster->SavePilot("Ana", false), 0);
    EXPECT_EQ(m_roster->GetFileName("Ana"), "0000000A");
    EXPECT_EQ(m_roster->GetIndex().id, 11u);
    EXPECT_TRUE(m_roster->GetIndex().HasChanged());
    EXPECT_NE(ReadGameFile("chars\\0000000A.CHR"), "");

    // An argument of {} keeps the name the pilot already has, now taken by his own entry, while ""
    // is an empty name and is refused even when overwriting.
    EXPECT_EQ(m_roster->SavePilot({}, false), PilotRoster::k_NameTaken);
    EXPECT_EQ(m_roster->SavePilot("", true), PilotRoster::k_EmptyName);
    m_roster->GetCurrent()->stats.kills = 7;
    EXPECT_EQ(m_roster->SavePilot({}, true), 0);
    EXPECT_EQ(m_roster->GetIndex().id, 11u);
    EXPECT_EQ(m_roster->Save("CHINVTRY"), 0);

    StartAgain();
    i32 error = -1;
    PilotRecord* ana = m_roster->LoadPilot(&error, "Ana");
    ASSERT_NE(ana, nullptr);
    EXPECT_EQ(error, 0);
    EXPECT_EQ(ana->stats.kills, 7);
    EXPECT_EQ(m_roster->LoadPilot(nullptr, "Ana"), ana);
}

TEST_F(PilotRosterTest, ALostCounterCostsNobodyHisPilot)
{
    Register("Ana");
    // The new index restarts the counter at 0, but that number is still used by Ana's file, 1 by a
    // game file, 2 by a save folder and 3 by Bo. Cy must therefore get 4, or he would take over
    // something of another pilot.
    WriteGameFile("00000001.CHR", "came with the game");
    WriteGameFile("SAVE\\00000002\\00000000\\00000000.SGM", "of a pilot whose file is gone");
    WriteGameFile("texts\\CHINVTRY.TXT", "cccca\n0\n{ + Bo 00000003 }\n");
    WriteGameFile("chars\\00000003.CHR", "of Bo");
    StartAgain();
    Register("Cy");
    EXPECT_EQ(m_roster->GetFileName("Cy"), "00000004");
}

TEST_F(PilotRosterTest, APilotWhoCannotBeLoadedLeavesTheOtherOneInPlace)
{
    Register("Ana");
    Register("Bo");
    // The appended text makes the file longer than its contents, which is enough for it to be
    // rejected.
    WriteGameFile("chars\\00000001.CHR", ReadGameFile("chars\\00000001.CHR") + "damaged");
    StartAgain();
    PilotRecord* ana = m_roster->LoadPilot(nullptr, "Ana");
    i32 error = 0;
    EXPECT_EQ(m_roster->LoadPilot(&error, "Bo"), nullptr);
    EXPECT_EQ(error, PilotRoster::k_Unreadable);
    EXPECT_EQ(m_roster->LoadPilot(&error, "Cy"), nullptr);
    EXPECT_EQ(error, PilotRoster::k_NotListed);
    EXPECT_EQ(m_roster->GetCurrent(), ana);

    EXPECT_EQ(m_roster->DeletePilot(), 0);
    EXPECT_EQ(m_roster->GetCurrent(), nullptr);
    EXPECT_EQ(ReadGameFile("chars\\00000000.CHR"), "");
    EXPECT_NE(ReadGameFile("chars\\00000001.CHR"), "");
    StartAgain(); // the index on disk knows it already
    EXPECT_EQ(m_roster->GetIndex().GetCount(), 1u);
    EXPECT_EQ(m_roster->GetFileName("Bo"), "00000001");
}

TEST_F(PilotRosterTest, AnIndexThatWasNotReadWholeIsKeptBesideTheNewOne)
{
    Register("Ana");
    Register("Bo");
    std::string damaged = ReadGameFile("texts\\CHINVTRY.TXT");
    damaged.pop_back();
    WriteGameFile("texts\\CHINVTRY.TXT", damaged);
    // StartAgain would not do here, because it expects the index to load without error.
    m_roster.emplace(*m_files);
    EXPECT_EQ(m_roster->Load("CHINVTRY"), PilotRoster::k_Unreadable);
    m_roster->AddNewPilot();
    EXPECT_EQ(m_roster->SavePilot("Cy", false), 0);

    // There is no place for the copy: better no new pilot than no old ones.
    std::string refused;
    m_files->onRefused = [&](const std::string& path) { refused = path; };
    // A file below this path turns the backup's name into a folder, so the copy cannot be written.
    // Save must then leave the damaged index alone, since it is the last trace of the old entries.
    WriteGameFile("texts\\CHINVTRY.BAK\\in the way", "");
    EXPECT_EQ(m_roster->Save("CHINVTRY"), PilotRoster::k_NotWritten);
    EXPECT_EQ(refused, "texts\\CHINVTRY.TXT");
    EXPECT_EQ(ReadGameFile("texts\\CHINVTRY.TXT"), damaged);

    RemoveFolder("texts/CHINVTRY.BAK");
    EXPECT_EQ(m_roster->Save("CHINVTRY"), 0);
    EXPECT_EQ(ReadGameFile("texts\\CHINVTRY.BAK"), damaged);
    StartAgain();
    EXPECT_EQ(m_roster->GetFileName("Cy"), "00000002");
}

TEST_F(PilotRosterTest, AFailedRegistrationTakesNobodysPlace)
{
    const auto tryToRegister = [this](const char* name, i32 kills) {
        PilotRecord* pilot = m_roster->AddNewPilot();
        pilot->name = name;
        pilot->stats.kills = kills;
        return m_roster->SavePilot({}, false);
    };
    EXPECT_EQ(tryToRegister("Ana", 7), 0);
    EXPECT_EQ(m_roster->Save("CHINVTRY"), 0);
    StartAgain();
    // The rejected pilot carries Ana's name but has no file of his own, so deleting him must not
    // touch hers; her 7 kills prove it.
    EXPECT_EQ(tryToRegister("Ana", 0), PilotRoster::k_NameTaken);
    EXPECT_EQ(m_roster->DeletePilot(), 0); // nobody yet
    EXPECT_EQ(m_roster->LoadPilot(nullptr, "Ana")->stats.kills, 7);

    RemoveFolder(k_Pilots);
    EXPECT_EQ(tryToRegister("Bo", 0), PilotRoster::k_NotWritten);
    WriteGameFile("chars\\keep", "");
    // Getting 0 and not k_NameTaken shows that the failed write left no entry for Bo behind.
    // Writing a file first brings the folder back.
    EXPECT_EQ(tryToRegister("Bo", 3), 0);
    m_roster->LoadPilot(nullptr, "Ana");
    EXPECT_EQ(m_roster->LoadPilot(nullptr, "Bo")->stats.kills, 3);
}

TEST_F(PilotRosterTest, DeletingNeedsAPilotWhoWasSaved)
{
    EXPECT_EQ(m_roster->DeletePilot(), PilotRoster::k_NoPilot);
    const PilotRecord* pilot = m_roster->AddNewPilot();
    // Deleting an unsaved pilot succeeds without removing him, whereas deleting a saved one leaves
    // no current pilot.
    EXPECT_EQ(m_roster->DeletePilot(), 0);
    EXPECT_EQ(m_roster->GetCurrent(), pilot);
}

TEST_F(PilotRosterTest, FileNamesOfAnIndexStayInTheirFolder)
{
    WriteGameFile("GAME.CHR", "not a pilot");
    // Joined to the pilots' folder, this name would lead to GAME.CHR one level up. The index
    // itself still loads, and the name is refused when the pilot is saved.
    WriteGameFile("texts\\CHINVTRY.TXT", "cccca\n5\n{ + Ana \"..\\GAME\" }\n");
    StartAgain();
    m_roster->AddNewPilot();
    EXPECT_EQ(m_roster->SavePilot("Ana", true), PilotRoster::k_BadFileName);
    EXPECT_EQ(ReadGameFile("GAME.CHR"), "not a pilot");
}
