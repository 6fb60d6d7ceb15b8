/*
 * Drives ScriptPlayer with short scripts and checks what they did to the windows, or which failure
 * they report. Play turns the machine in steps of 10 until the script is done or has failed, and
 * hands back the failure text. The tests click through rows of a list and a drop-down, feed in
 * lines that must fail, and let scripted peers share a network game with one that the test steps
 * itself.
 */
#include "play/script_player.h"

#include "controls/drop_down.h"
#include "controls/list_box.h"
#include "shell/controls/list_items.h"
#include "support/ui_test.h"

class ScriptPlayerTest : public UiTest
{
protected:
    // What does not hold; empty: everything does.
    std::string Play(const std::string& script)
    {
        ScriptPlayer player(m_machine, script, m_gameFolder.GetPath());
        player.LetProgramRun();
        // Nothing else bounds this loop: a script that neither ends nor fails would run forever.
        while (!player.IsDone() && player.GetFailure().empty())
            Run(10);
        return player.GetFailure();
    }

    void AddRows(auto& list, i32 count)
    {
        for (i32 i = 1; i <= count; ++i) {
            auto& row = New<TextListItem>(ozu_UniqueId(), "row");
            row.SetText(("Walker " + std::to_string(i)).c_str());
            list.AddItem(&row);
        }
    }
};

// Rows of 20 in a list of 60 leave room for three at most, so row 17 starts out of sight and a
// click has to bring it into view.
static constexpr const char* k_Layout = R"(
row {
    int widthpix 100
    int heightpix 20
}
page {
    int widthpix 640
    int heightpix 480
    list {
        int widthpix 100
        int heightpix 60
    }
    choice {
        int xpix 200
        int widthpix 100
        int heightpix 20
        int windowsize 60
    }
}
)";

TEST_F(ScriptPlayerTest, FindsEveryRowAsAHandDoes)
{
    AddLayout(k_Layout);
    auto& page = New<ozu_Window>(ozu_UniqueId(), "page", 0u, 0u);
    auto& list = New<ozu_ListBox>(ozu_UniqueId(), "page.list", nullptr, nullptr);
    auto& choice = New<ozu_DropDown>(ozu_UniqueId(), "page.choice", nullptr, nullptr);
    page.AddChild(&list);
    page.AddChild(&choice);
    m_ui.AddWindow(&page);
    AddRows(list, 20);
    AddRows(choice, 9);

    EXPECT_EQ(Play(R"(
        expect rows page.list 20
        expect rows page.choice 9
        expect hidden page.list row 17
        click page.list row 17
        expect shown page.list row 17
        click page.choice "Walker 8"
        expect text page.choice "Walker 8"
    )"),
        "");
    // Scripts count rows from 1, the controls from 0: row 17 is index 16, and "Walker 8" is index
    // 7.
    EXPECT_EQ(list.GetSelectedIndex(), 16);
    EXPECT_EQ(choice.GetShownIndex(), 7);
    EXPECT_EQ(Play("click page.list row 2\nclick page.choice row 1"), "");
    EXPECT_EQ(list.GetSelectedIndex(), 1);
    EXPECT_EQ(choice.GetShownIndex(), 0);
}

TEST_F(ScriptPlayerTest, SaysWhatDoesNotHold)
{
    AddLayout(k_Layout);
    const struct
    {
        const char* script;
        // The number in front is the line in the script, with comments and blank lines counted,
        // hence 3 in the first case.
        const char* failure;
    } k_Cases[] = {
        { "# nothing yet\n\nexpect hidden page.lost", "3: the layout has no page.lost" },
        { "expect hidden page\nuntil hidden page.lost 1000", "2: the layout has no page.lost" },
        { "until shown page 100", "1: page is not shown" },
        { "click page.list row 2", "1: page.list row 2 is not on the screen" },
        { "expect launch campaign", "1: nothing was launched" },
        { "key Escapade", "1: there is no key Escapade" },
        { "look page", "1: not understood: look page" },
        { "mission lost", "1: not understood: mission lost" },
    };
    for (const auto& c : k_Cases)
        EXPECT_EQ(Play(c.script), c.failure);
}

TEST_F(ScriptPlayerTest, OthersOnTheNetworkDoWhatItSays)
{
    WriteGameFile("veln/lan.txt", "lan Local network\n127.0.0.1 This machine\n");
    ScriptPlayer player(m_machine,
        "peer Ben join Dawn\npeer Cleo create Dawn\nwait 1000\npeer Ben say \"hello there\"\npeer Cleo vanish\n"
        "wait 1000\nserver stop\n",
        ".");
    player.LetProgramRun();
    Peer ana("Ana");
    ana.JoinGame("Dawn");
    // The machine and Ana have to advance in turn, as Run does not step her. After 300 rounds the
    // condition is asked once more, so giving up yields false.
    const auto runUntil = [&](const auto& holds) {
        for (int i = 0; i < 300 && !holds(); ++i) {
            Run(10);
            ana.Step();
        }
        return holds();
    };
    // Ana, Ben and Cleo make three, although Ben's join stands before the line that creates the
    // game. After Cleo vanishes two are left.
    EXPECT_TRUE(runUntil([&] { return ana.IsInGame() && ana.CountPlayers() == 3; }));
    EXPECT_TRUE(runUntil([&] { return !ana.GetLines().empty(); }));
    EXPECT_EQ(ana.GetLines().front(), "Ben: hello there");
    EXPECT_TRUE(runUntil([&] { return ana.CountPlayers() == 2; }));
    EXPECT_TRUE(runUntil([&] { return !ana.IsConnected(); }));
    EXPECT_EQ(player.GetFailure(), "");
    EXPECT_EQ(Play("peer Ben dances\n"), "1: not understood: peer Ben dances");
}
