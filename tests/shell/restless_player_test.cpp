#include "play/restless_player.h"

#include "play/shell_rules.h"
#include "shell/screens/actions.h"
#include "shell/shell_app.h"
#include "support/page_test.h"
#include "support/sample_game.h"
#include "ui/region.h"
#include "ui/registry.h"

TEST(RestlessPlayer, TheSameSeedPlaysTheSameWay)
{
    const auto play = [](plat::u32 seed) {
        constexpr plat::u32 k_Steps = 60;
        const TempFolder game;
        CopySampleGame(game);
        auto owned = std::make_unique<plat::HeadlessMachine>(
            plat::HeadlessMachine::Options { .root = game.GetPath(), .keepsTrace = true });
        plat::HeadlessMachine& machine = *owned;
        plat::Install(std::move(owned));
        RestlessPlayer(machine, seed, k_Steps, game.GetPath() / "played", game.GetPath()).PlayShell(0, "");
        auto trace = machine.GetTrace();
        plat::Install(nullptr);
        return trace;
    };
    const auto trace = play(2);
    EXPECT_GT(trace.size(), 500u);
    EXPECT_TRUE(trace == play(2));
    EXPECT_FALSE(trace == play(3));
}

TEST_F(PageTest, TheRulesOfTheShellFindWhatIsWrong)
{
    const struct
    {
        const char* fault;
        void (*spoil)(ShellApp& app);
    } k_Cases[] = {
        { "", Action_splash_credit },
        { "exit belongs to the page and is not on the screen",
            [](ShellApp& app) { app.GetWindows().HideWindowById(window_id::k_Exit); } },
        { "the escape window is open", [](ShellApp& app) { app.GetWindows().ShowWindowById(window_id::k_Escape); } },
        { "splash_credit is still there from the page before",
            [](ShellApp& app) {
                Action_splash_credit(app);
                app.GetWindows().ShowWindowById(window_id::k_SplashCredit);
            } },
        { "nothing on the screen answers",
            [](ShellApp& app) {
                ToggleEscapeWindow(app);
                for (const Answer& answer : GetAnswers())
                    ozu_Ldl::GetRegion(answer.control.c_str())->Enable(false);
            } },
    };
    for (const auto& c : k_Cases) {
        Open(c.spoil);
        EXPECT_EQ(FindFault(), c.fault);
        GetApp().GetWindows().HideWindowById(window_id::k_Escape);
        Open(Action_MainMenu);
    }
    Play("press exit.exit");
    EXPECT_EQ(FindFault(), "exit.exit stays pressed");
}
