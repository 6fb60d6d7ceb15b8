// A walk through all pages. On each the player opens what can be opened, and goes back: then everything is as before.
#include "play/shell_rules.h"
#include "shell/navigation.h"
#include "shell/screens/actions.h"
#include "shell/screens/launch.h"
#include "shell/shell_app.h"
#include "support/page_test.h"

#include <set>

struct WalkedPage
{
    const char* name;
    std::string way; // from the main menu
    void (*launchScreen)(ShellApp& app) = nullptr;
    std::string fromThere {};

    friend void PrintTo(const WalkedPage& page, std::ostream* out) { *out << page.name; }
};

class EveryPageTest : public PageTest, public testing::WithParamInterface<WalkedPage>
{
protected:
    EveryPageTest()
    {
        Play(R"(
            click splash_all_singles.btn
            click splash_single_player.enter
            click character_register.name_input
            type "Hanna Reed"
            click low_register_pilot.btn
        )");
        Start();
    }

    void Start()
    {
        Open(Action_MainMenu);
        Play(GetParam().way);
        if (GetParam().launchScreen != nullptr) {
            Open(GetParam().launchScreen);
            Run(3000); // a film goes before it
            Play(GetParam().fromThere);
        }
    }

    static std::string GetNames(const IdList& windows)
    {
        std::string names;
        for (const i32 window : windows)
            names += ' ' + std::string(g_WindowNames[window]);
        return names + '\n';
    }

    // The windows on the screen, what belongs to the page, and the steps that led here. A press brings a window to the
    // front of its layer, so that their order tells nothing.
    static std::string GetLook()
    {
        std::string look;
        for (i32 id = 0; id < window_id::k_Count; ++id) {
            if (g_pShellApp->GetWindows().IsWindowShown(id))
                look += ' ' + std::string(g_WindowNames[id]);
        }
        look += "\npage:" + GetNames(g_OpenWindows);
        for (const PageStep& step : g_Pages) {
            look += "step over " + std::to_string(step.background) + ", shown:" + GetNames(step.shown)
                + "hidden:" + GetNames(step.hidden) + "kept:" + GetNames(step.kept);
        }
        return look;
    }

    // Whatever the last click has opened on top of the page goes again. False: the page itself was changed or left.
    bool GoBack(std::size_t steps)
    {
        const bool opened = g_Pages.size() > steps || g_OpenPopupWindowId >= 0;
        if (g_OpenPopupWindowId >= 0)
            ClosePopup(GetApp());
        while (g_Pages.size() > steps)
            Open(Action_back);
        return opened;
    }
};

TEST_P(EveryPageTest, IsAsBeforeAfterEachWayBack)
{
    // These end the program.
    const std::set<std::string> k_Ends = { "exit.exit", "low_launch.btn", "low_launch_hist.btn",
        "low_launch_training.btn", "low_launch_ia.btn", "low_launch_past.btn" };
    std::string before = GetLook();
    Play("key Escape\nexpect shown escape\nkey Escape\nexpect hidden escape");
    EXPECT_EQ(GetLook(), before) << "the escape window";

    std::set<std::string> kinds; // the fifth of ten like slots opens nothing new
    for (const Answer& answer : GetAnswers()) {
        std::string kind = answer.control;
        std::erase_if(kind, [](char letter) { return letter >= '0' && letter <= '9'; });
        if (k_Ends.contains(answer.control) || !kinds.insert(kind).second)
            continue;
        const std::size_t steps = g_Pages.size();
        Play("click " + answer.control);
        if (GoBack(steps)) {
            EXPECT_EQ(GetLook(), before) << answer.control;
        }
        if (GetLook() != before) {
            Start();
            before = GetLook();
        }
    }
}

static std::vector<WalkedPage> GetPages()
{
    const std::string singles = "click splash_all_singles.btn\n";
    const std::string pilots = singles + "click splash_single_player.enter\n";
    const auto launch = Action_NewOrContinueGame;
    const std::string editor = "click low_gear.btn\n";
    return {
        { "MainMenu", "" },
        { "Singles", singles },
        { "Pilots", pilots },
        { "NewPilot", pilots + "click low_new_pilot.btn\n" },
        { "PastBattles", singles + "click splash_single_historical.enter\n" },
        { "PastBattle", singles + "click splash_single_historical.enter\nclick missions_historical.lb row 1\n",
            Action_low_hist_game },
        { "Training", singles + "click splash_training.btn\n" },
        { "InstantAction", singles + "click splash_instant_action.enter\nuntil shown low_launch_ia 5000\n" },
        { "Launch", pilots, launch },
        { "Squad", pilots, launch, "click low_squad.btn\n" },
        { "Editor", pilots, launch, editor },
        { "Weapons", pilots, launch, editor + "click gear_hardpoints.entry1\nclick low_modify_item.btn\n" },
        { "Tuning", pilots, launch, editor + "click gear_notes_stats.sw\nclick low_modify_item.btn\n" },
        { "Perks", pilots, launch, editor + "click gear_perkflaws.p1\nclick low_modify_item.btn\n" },
    };
}

INSTANTIATE_TEST_SUITE_P(
    , EveryPageTest, testing::ValuesIn(GetPages()), [](const auto& page) { return std::string(page.param.name); });
