// Into a game and back: the launch screen, the launch record, the debriefing.
#include "core/base/text.h"
#include "gamedata/game_characters.h"
#include "gamedata/mission_database.h"
#include "gamedata/pilot_roster.h"
#include "shell/navigation.h"
#include "shell/page_test.h"
#include "shell/screens/campaign.h"
#include "shell/screens/game_start.h"
#include "shell/screens/page_loading.h"
#include "shell/shell_app.h"

// Plays one round of the campaign by script, from the launch screen through a mission to its
// debriefing and back.
class GameStartTest : public PageTest
{
protected:
    Campaign GetCampaignData() { return *GetCampaign(GetApp()); }
    PilotRecord& GetPilot() { return *GetCampaignData().roster.GetCurrent(); }

    void SignOn(const std::string& name, const std::string& chassis)
    {
        LoadCharacterPages(GetApp());
        PilotRoster& roster = GetCampaignData().roster;
        roster.AddNewPilot()->defaultChassis = chassis;
        // A failed ASSERT leaves only this helper, and the test that called it goes on.
        ASSERT_EQ(roster.SavePilot(name, false), PilotRoster::k_Ok);
    }
};

TEST_F(GameStartTest, ANewPilotFliesTheFirstMission)
{
    SignOn("Hanna Reed", "Lantern");
    Open(Action_splash_all_singles);
    Open(Action_NewOrContinueGame);
    Play("shot launch.png");
    // The outcome is settled before the click that launches, since the debriefing follows from it.
    // The launch must be one for the campaign.
    Play("mission success\nclick low_launch.btn\nexpect launch campaign watch");
    Play("wait 300\nshot debriefing.png\nclick low_dbrf_continue.btn\nwait 100\nshot launch2.png");
}
