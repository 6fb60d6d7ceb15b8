// The program may be killed at any moment, and the disk may be full.
#include "campaign_test.h"
#include "core/base/text.h"
#include "gamedata/gear_result.h"
#include "support/child_process.h"
#include "support/full_disk.h"

#include <algorithm>

// Each test lets an act of saving be killed after a number of steps, or run on a full disk, then
// starts again and looks at what the disk holds. Raising the number from 0 until the act ends by
// itself stops it at each step once.
class InterruptedSavingTest : public CampaignTest
{
protected:
    InterruptedSavingTest()
    {
        Register("Ana");
        BuildSquad("First");
        EXPECT_EQ(SaveGame(GetCampaign(), k_SavedBeforeMission, false), 0);
        SetField(m_results.missionName, "First");
    }

    // Starts the program again. Whoever and whatever is listed must be there.
    void CheckLists()
    {
        // Only what is on the disk counts, so the state in memory has to go first.
        StartAgain();
        for (const TxtEntry& pilot : m_game->roster.GetIndex())
            EXPECT_NE(m_game->roster.LoadPilot(nullptr, pilot.key), nullptr) << pilot.key;
        for (const ChassisEntry& chassis : m_game->gears.gearInventory.GetChassis()) {
            for (const VariantRecord& variant : chassis.variants)
                EXPECT_NE(m_game->gears.variants.FindVariant(chassis.name, variant.name), nullptr) << variant.name;
        }
    }
};

TEST_F(InterruptedSavingTest, APilotHasACampaignAtAnyMoment)
{
    const std::string before = GetPilot().lastsave;
    int stoppedWithOld = 0, stoppedWithNew = 0;
    for (int steps = 0;; ++steps) {
        const bool killed = IsKilledAfter(steps, [&] { SaveGame(GetCampaign(), k_SavedAfterMission, false); });
        StartAgain();
        ASSERT_NE(m_game->roster.LoadPilot(nullptr, "Ana"), nullptr);
        // The pilot names the last save. Whether that name has changed tells on which side of the
        // switch the program was stopped.
        const bool old = GetPilot().lastsave == before;
        (old ? stoppedWithOld : stoppedWithNew)++;
        EXPECT_EQ(LoadGame(GetCampaign(), GetPilot().lastsave, nullptr), 0);
        // Whichever save is named must load, and its kind proves that it is the one belonging to
        // that name.
        EXPECT_EQ(g_SaveRecord.kind, old ? k_SavedBeforeMission : k_SavedAfterMission);
        if (!killed || !old)
            break;
    }
    // Several stops must have met the old state, or the kill did not fall into the middle of
    // saving. The loop ends at the first new state, so exactly one is counted; none would mean
    // that saving changed nothing.
    EXPECT_GE(stoppedWithOld, 6);
    EXPECT_EQ(stoppedWithNew, 1);
}

TEST_F(InterruptedSavingTest, WhatIsListedIsThereAtAnyMoment)
{
    // A killed run may have left Mine behind, so it is made only if it cannot be selected. The
    // vehicle is written before the list that names it; the other way round, a stop in between
    // would list a vehicle without a file.
    const auto saveVehicle = [this](i32 armor) {
        GearDatabase& gears = m_game->gears;
        if (gears.variants.SelectVariant("Hunter", "Mine") == nullptr)
            gears.variants.NewVariant();
        gears.variants.GetCurrentVariant()->SetStat(Stat::Armor, armor);
        gears.variants.SaveVariantFile("Hunter", "Mine", true);
        gears.SaveChassisEntries("Hunter");
        gears.gearInventory.SaveVariantCounter();
    };
    // The acts build on each other: the first makes the vehicle, the second overwrites it, the
    // third deletes it. An act is repeated over its own half-done work and must cope with that.
    const std::function<void()> k_Acts[] = {
        [&] { saveVehicle(1); },
        [&] { saveVehicle(2); },
        [&] {
            if (m_game->gears.variants.SelectVariant("Hunter", "Mine") != nullptr)
                m_game->gears.variants.DeleteCurrentVariant();
        },
        [&] {
            m_game->roster.AddNewPilot();
            m_game->roster.SavePilot("Bo", false);
            m_game->roster.Save("CHINVTRY");
        },
        [&] {
            if (m_game->roster.LoadPilot(nullptr, "Ana") != nullptr)
                m_game->roster.DeletePilot();
        },
    };
    for (const auto& act : k_Acts) {
        int steps = 0;
        for (; IsKilledAfter(steps, act); ++steps)
            CheckLists();
        // The loop ends with the run that was not killed, and its result is checked as well.
        CheckLists();
        EXPECT_GE(steps, 3);
    }
    // Ana is deleted and Bo is listed once, however often the act was repeated. The Hunter is back
    // to the two variants it had without Mine.
    EXPECT_EQ(m_game->roster.GetIndex().GetCount(), 1u);
    EXPECT_EQ(m_game->gears.gearInventory.FindChassis("Hunter")->variants.size(), 2u);
}

TEST_F(InterruptedSavingTest, AFullDiskKeepsWhatWasThere)
{
    const PilotRecord before = GetPilot();
    m_game->gears.variants.SelectVariant("Hunter", "Standard");
    const int status = InChild([&] {
        const FullDisk disk;
        // The entries are worked out in order, so the pilot is compared after both failed saves.
        // Failed expectations in the child would not reach this process, so the number of true
        // entries goes back as the exit code.
        const bool k_Reported[] = {
            SaveGame(GetCampaign(), k_SavedBeforeMission, false) == -1,
            SaveGame(GetCampaign(), k_SavedAfterMission, false) == -1,
            GetPilot() == before,
            m_game->roster.SavePilot({}, true) == PilotRoster::k_NotWritten,
            m_game->roster.Save("CHINVTRY") == PilotRoster::k_NotWritten,
            m_game->gears.variants.SaveVariantFile("Hunter", "Mine", false) == gear_result::k_NotWritten,
            m_game->gears.SaveChassisEntries("Hunter") == gear_result::k_NotWritten,
        };
        _exit(static_cast<int>(std::ranges::count(k_Reported, true)));
    });
    EXPECT_EQ(WEXITSTATUS(status), 7);
    CheckLists();
    EXPECT_EQ(LoadGame(GetCampaign(), before.lastsave, nullptr), 0);
}
