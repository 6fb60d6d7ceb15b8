// What all pages share, with the sample game.
#include "gamedata/game_characters.h"
#include "gamedata/gear_database.h"
#include "gamedata/mission_database.h"
#include "shell/navigation.h"
#include "shell/screens/campaign.h"
#include "shell/screens/page_loading.h"
#include "shell/screens/pilots.h"
#include "shell/screens/squad.h"
#include "shell/screens/window_catalogue.h"
#include "shell/shell_app.h"
#include "support/page_test.h"

class SharedPagesTest : public PageTest
{
protected:
    WindowRegistry& GetWindows() { return GetApp().GetWindows(); }
};

// A block that the layout lacks is logged and left out: nobody would see it before the page is opened.
TEST_F(SharedPagesTest, EveryWindowAndControlHasItsLayout)
{
    for (const auto getWindows : k_Catalogues) {
        for (const WindowRow& row : getWindows()) {
            GetWindows().CreateWindowById(row.window);
            EXPECT_NE(GetWindows().GetWindow(row.window), nullptr) << g_WindowNames[row.window];
            for (const ControlRow& control : row.controls)
                EXPECT_NE(GetWindows().GetControl(control.control), nullptr) << g_ControlPaths[control.control];
            GetWindows().HideWindowById(row.window);
        }
    }
}

TEST_F(SharedPagesTest, ANoteIsReadAndGone)
{
    Open(Action_splash_all_singles);
    const IdList page = g_OpenWindows;
    OpenShellWindow(GetApp(), window_id::k_DlgMinsquad, 0);
    Play(R"(
        expect shown dlg_minsquad
        doubleclick dlg_minsquad.pane.ok
        expect hidden dlg_minsquad
        expect shown splash_training
    )");
    EXPECT_EQ(g_OpenWindows, page);
}

TEST_F(SharedPagesTest, WhoWasWritingGoesOnAfterTheEscapeWindow)
{
    Open(Action_splash_all_singles);
    Open(Action_splash_single_player);
    Play(R"(
        type "An"
        key Escape
        type "x"
        click escape.bkgnd.sound
        click escape_sound_window.bkgnd.cancel
        key Escape
        type "a"
        expect text character_register.name_input "Ana"
    )");
}

TEST_F(SharedPagesTest, ASquadFliesWithinTheLimitsOfItsMission)
{
    ShellApp& app = GetApp();
    EXPECT_EQ(CheckSquadMinimum(app), -1); // nothing is loaded
    LoadCharacterPages(app);
    MissionDatabase& missions = *app.GetData().GetCampaignMissions();
    ASSERT_NE(missions.SelectMission(missions.GetEntries().front().key), nullptr);
    const MissionRecord& mission = *GetCurrentMission(app);

    ConfigEntryArray& squad = app.GetData().GetGameCharacters()->GetSquad();
    squad.Resize(k_SquadSize);
    EXPECT_EQ(CheckSquadMinimum(app), 1);
    squad.At(0)->state = EntryState::InUse;
    squad.At(0)->threat = mission.gearThreatLimit;
    EXPECT_EQ(CheckSquadGearThreat(app), 0);
    ++squad.At(0)->threat;
    EXPECT_EQ(CheckSquadGearThreat(app), 1);

    squad.At(0)->threat = mission.squadThreatLimit - 5;
    *squad.At(1) = { .name = "Ida", .threat = 5, .state = EntryState::InUse };
    *squad.At(2) = { .name = "at home", .threat = 1000, .state = EntryState::Out };
    EXPECT_EQ(CheckSquadThreatTotal(app), 0);
    ++squad.At(1)->threat;
    EXPECT_EQ(CheckSquadThreatTotal(app), 1);
}

TEST_F(SharedPagesTest, ALostVariantIsReplaced)
{
    ShellApp& app = GetApp();
    LoadCharacterPages(app);
    const ChassisEntry& chassis = app.GetData().GetGearDatabase()->gearInventory.GetChassis().front();
    ConfigEntryArray& squad = app.GetData().GetGameCharacters()->GetSquad();
    squad.Resize(2);
    squad.At(0)->chassisName = chassis.name;
    squad.At(0)->variantName = "deleted since";
    ReplaceLostVariants(app);
    EXPECT_EQ(squad.At(0)->variantName, chassis.variants.front().name);
    EXPECT_GT(squad.At(0)->threat, 0);
    EXPECT_EQ(squad.At(1)->variantName, "");
}
