// The lists of missions and saved games.
#include "shell/screens/missions.h"

#include "gamedata/mission_database.h"
#include "gamedata/mission_notes.h"
#include "gamedata/pilot_roster.h"
#include "gamedata/saved_game.h"
#include "shell/controls/shell_list_box.h"
#include "shell/screens/campaign.h"
#include "shell/screens/page_loading.h"
#include "shell/screens/pilots.h"
#include "shell/shell_app.h"
#include "support/page_test.h"
#include "support/rows.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <chrono>

using testing::ElementsAre;

// Signs a pilot on, saves games for him and reads the rows of a list. SignOn has to come before
// Save and GetPilot, since both work with the pilot who is signed on.
class MissionsTest : public PageTest
{
protected:
    // Of Ana, who flies the first mission of the campaign.
    void Save(u32 kind, bool newBranch)
    {
        const auto campaign = GetCampaign(GetApp());
        // The first mission is chosen only when there is none yet, so that repeated saves belong
        // to the same mission.
        if (campaign->missions.GetCurrentMission() == nullptr)
            campaign->missions.SelectMission(campaign->missions.GetEntries().front().key);
        ASSERT_EQ(SaveGame(*campaign, kind, newBranch), 0);
    }

    void SignOn()
    {
        Open(Action_splash_all_singles);
        Open(Action_splash_single_player);
        Play("type Ana\nclick low_register_pilot.btn");
    }

    // Neither pointer is checked, so there must be a current pilot.
    PilotRecord& GetPilot() { return *GetApp().GetData().GetRoster()->GetCurrent(); }

    std::vector<std::string> GetRows(i32 control)
    {
        return GetRowTexts(*GetApp().GetWindows().GetControl<ShellListBox>(control));
    }
};

TEST_F(MissionsTest, TheNewestSaveOfEachBranchIsWhereItGoesOn)
{
    SignOn();
    Save(k_SavedBeforeMission, false);
    // Copied at once, because the next save puts its own path into lastsave.
    const std::string first = GetPilot().lastsave;
    Save(k_SavedAfterMission, false);
    const std::string second = GetPilot().lastsave;
    Save(k_SavedBeforeMission, true);
    // The path is taken by value, as its backslashes are replaced before it goes to the file
    // system. The times are set by hand because saves made within one test lie too close together
    // to be ordered reliably.
    const auto setTime = [this](std::string path, int hours) {
        std::ranges::replace(path, '\\', '/');
        last_write_time(
            m_gameFolder.GetPath() / path, std::filesystem::file_time_type::clock::now() - std::chrono::hours(hours));
    };
    // The first save becomes the newer one of its branch, although it was written earlier. The
    // third keeps its present time.
    setTime(first, 1);
    setTime(second, 2);

    GetPilot().branchcount = 0xFFFFFFFF; // his file is damaged
    Open(Action_low_load_game);
    EXPECT_THAT(
        GetRows(control_id::k_MissionsPast_Lb), ElementsAre("First watch", "First watch, after it", "First watch"));
    // Only the second save is marked as older: it is two hours old and shares its branch with one
    // of a single hour. The third is alone in its branch.
    std::vector<bool> older;
    for (const MissionFile& file : g_MissionFiles)
        older.push_back(file.older);
    EXPECT_THAT(older, ElementsAre(false, true, false));

    EXPECT_LT(CountBranches(GetPilot()), 200u) << "each costs time when the page opens";
    // Starts a further branch, so the page must be left and opened again to show four rows.
    Save(k_SavedBeforeMission, true);
    Action_back(GetApp());
    Open(Action_low_load_game);
    EXPECT_THAT(GetRows(control_id::k_MissionsPast_Lb), testing::SizeIs(4)) << "a new branch is found, too";
}

TEST_F(MissionsTest, AMissionThatCannotBeReadIsNotPlayed)
{
    LoadCharacterPages(GetApp());
    // The entry is added to the list in memory only, and there is no mission behind it that could
    // be read.
    GetApp().GetData().GetTrainingMissions()->AddEntry({ "GONE", "Gone", "gone" });
    // Choosing the unreadable mission empties the summary and disables the launch. Leaving the
    // page with it chosen and coming back must still end in a mission that can be launched, here
    // dryrun.
    Play(R"(
        click splash_all_singles.btn
        click splash_training.btn
        click missions_training.lb "Gone"
        expect text ln_brf_summary.display ""
        expect disabled low_launch_training
        click missions_training.lb row 1
        expect enabled low_launch_training
        click missions_training.lb "Gone"
        click back.back
        click splash_training.btn
        click low_launch_training.btn
        expect launch training dryrun
    )");

    // An empty list must leave the page usable, with no rows and nothing to launch.
    WriteGameFile("SPTMSNDB.TXT", ""); // a game without training
    Play(R"(
        click low_dbrf_training.btn
        expect rows missions_training.lb 0
        expect disabled low_launch_training
    )");
}

TEST_F(MissionsTest, ATesterChoosesAmongAllMissions)
{
    WriteGameFile("kx3shell.cfg", "mission_cheat true");
    SignOn();
    // Nothing has been saved, so a second row can only come from the list of missions, and it has
    // no time to show.
    Play(R"(
        click low_load_game.btn
        click missions_past.lb row 2
        expect text missions_past_time.static ""
    )");
    // The rows are compared with the keys of the missions, in the order of the database.
    std::vector<std::string> missions;
    for (const MissionListEntry& entry : GetApp().GetData().GetCampaignMissions()->GetEntries())
        missions.push_back(entry.key);
    EXPECT_EQ(GetRows(control_id::k_MissionsPast_Lb), missions);
}
