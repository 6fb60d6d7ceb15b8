#include "support/page_test.h"

#include "controls/list_box.h"
#include "core/base/text.h"
#include "shell/screens/actions.h"
#include "shell/screens/instant_action.h"
#include "shell/shell_app.h"
#include "ui/app.h"

#include <gmock/gmock.h>

#include <algorithm>

// ---- the fixture itself ---------------------------------------------------------------------------------------------

TEST_F(PageTest, APageIsOpenedPlayedAndLookedAt)
{
    Open(Action_splash_credit);
    EXPECT_TRUE(GetApp().GetWindows().IsWindowShown(window_id::k_CreditBox));
    Play(R"(
        expect shown credit_box
        click credit_back.btn
    )");
    EXPECT_FALSE(GetApp().GetWindows().IsWindowShown(window_id::k_CreditBox));
}

TEST_F(PageTest, TheProgramIsLeftAndStartedAgain)
{
    WriteGameFile("note", "still here");
    Play(R"(
        doubleclick exit.exit
        again
        expect shown exit
        close
    )");
    EXPECT_EQ(ReadGameFile("note"), "still here");
    EXPECT_TRUE(GetApp().GetWindows().IsWindowShown(window_id::k_Exit));
}

// As a launching page does it, for a pilot with two wingmen and an empty place between them.
static void LaunchQuarry(ShellApp& app)
{
    ShellBlock& block = *app.GetShellBlock();
    block.returnedFromGame = 1;
    const i32 squad[] = { -1, 4, -1, 2, -1 };
    std::ranges::copy(squad, block.squadCharacters);

    LaunchBlock& launch = *app.GetLaunchBlock();
    SetField(launch.mission, "Quarry");
    launch.single.nPilots = 3;
    SetField(launch.single.pilots[1].name, "Ida");
    SetField(launch.single.pilots[2].name, "Vera");
    app.RequestLaunch();
    app.GetApp()->RequestQuit();
}

TEST_F(PageTest, AGameEndsAsTheScriptSays)
{
    Play("mission partial lost Vera");
    Open(LaunchQuarry);
    Play("expect launch campaign Quarry");
    EXPECT_EQ(m_record.shell.missionResult, 1);
    EXPECT_THAT(m_record.shell.squadStatus, testing::ElementsAre(0, 0, 0, -1, 0));
    Play("expect shown dbrf_body");

    m_record.shell.missionResult = -1;
    Open(LaunchQuarry);
    EXPECT_EQ(m_record.shell.missionResult, -1); // it was left
}

// ---- the escape window ----------------------------------------------------------------------------------------------

TEST_F(PageTest, TheEscapeWindowEndsAPressOnThePageBehind)
{
    Open(Action_splash_instant_action);
    Play(R"(
        press ia_terrain.lb row 3
        key Escape
        release
        key Escape
    )");
    EXPECT_EQ(GetApp().GetWindows().GetControl<ozu_ListBox>(control_id::k_IaTerrain_Lb)->GetSelectedIndex(), 0);
}

TEST_F(PageTest, EnterPressesNothingBehindTheEscapeWindow)
{
    Open(Action_splash_credit);
    Play(R"(
        key Tab
        key Escape
        until shown escape 1000
        key Enter
        wait 100
        expect shown escape
        expect shown credit_box
        key Escape
        until hidden escape 1000
        expect shown credit_box
        click credit_back.btn
        until shown exit.exit 1000
    )");
}
