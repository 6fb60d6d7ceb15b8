/*
 * Drives the list boxes with a simulated mouse, keyboard and stick, and checks which rows are
 * marked and which events are reported. MakeList builds the list, lets it run briefly and throws
 * away the reports of that start, so that a test sees only what it caused itself. The lengths of
 * the runs matter, because time separates a click from a double click and from a long hold.
 */
#include "shell/controls/shell_list_box.h"

#include "media/input/direct_joystick.h"
#include "platform/keys.h"
#include "shell/controls/list_items.h"
#include "support/ui_test.h"

// Three rows of 80 x 10 in a list of 100 x 60 at (10, 10).
class ShellListBoxTest : public ControlTest
{
protected:
    ShellListBoxTest() { AddLayout("row {\nint\twidthpix\t80\nint\theightpix\t10\n}\n"); }

    // The rows lie below each other from y = 10, so a click at y = 15 meets row 0, 25 row 1 and 35
    // row 2.
    template <class T> T& MakeList()
    {
        T& list = Make<T>("int\theightpix\t60\n");
        for (i32 i = 0; i < 3; ++i)
            list.AddItem(&New<TextListItem>(ozu_UniqueId(), "row"));
        Run(20);
        TakeReports();
        return list;
    }

    static bool IsMarked(const ozu_ListBox& list, i32 row)
    {
        // The cast is unchecked. It holds because MakeList puts nothing but TextListItem into the
        // list.
        return static_cast<const ListItemBase*>(list.GetItem(row))->IsSelected();
    }
};

using Events = std::vector<i32>;

TEST_F(ShellListBoxTest, RowsShowThatTheyAreSelected)
{
    auto& list = MakeList<ShellListBox>();
    Click(30, 25);
    EXPECT_FALSE(IsMarked(list, 0));
    EXPECT_TRUE(IsMarked(list, 1));
    Run(300); // else it is a double click
    Click(30, 15);
    EXPECT_TRUE(IsMarked(list, 0));
    EXPECT_FALSE(IsMarked(list, 1));
}

TEST_F(ShellListBoxTest, TheRightButtonNamesTheRow)
{
    auto& list = MakeList<ShellListBox>();
    Click(30, 35, plat::Player::Right);
    const Reports reports = TakeReports();
    // Without two reports the index size() - 2 would wrap around. Earlier reports may come first,
    // so only the last two are compared.
    ASSERT_GE(reports.size(), 2u);
    EXPECT_EQ(reports[reports.size() - 2], (Report { &list, ShellListBox::k_RightPressed, 2 }));
    EXPECT_EQ(reports.back(), (Report { &list, ShellListBox::k_RightClicked, 2 }));
    Click(30, 60, plat::Player::Right); // below the last row
    EXPECT_EQ(TakeEvents(), Events {});
}

TEST_F(ShellListBoxTest, AHeldButtonAsksForMore)
{
    auto& list = MakeList<ShellListBox>();
    m_player.MoveTo({ 30, 25 });
    Run(20);
    m_player.Press();
    Run(400);
    // What the first 400 ms brought is dropped, so the next report has to come from the button
    // still being held.
    TakeReports();
    Run(200);
    const Reports reports = TakeReports();
    ASSERT_FALSE(reports.empty());
    EXPECT_EQ(reports.front(), (Report { &list, ShellListBox::k_HeldLong, 0 }));
    m_player.Release();
    Run(20);
    TakeReports();
    Run(600);
    EXPECT_EQ(TakeEvents(), Events {});
}

TEST_F(ShellListBoxTest, ADoubleClickCatchesTheNextInput)
{
    MakeList<DoubleClickListBox>();
    // The wait at the start keeps this double click apart from earlier clicks. An ASSERT in here
    // leaves the lambda and not the test.
    const auto arm = [&] {
        Run(600);
        DoubleClick(30, 25);
        const Events events = TakeEvents();
        ASSERT_FALSE(events.empty());
        EXPECT_EQ(events.back(), DoubleClickListBox::k_CatchBegins);
    };
    m_player.MoveTo({ 30, 25 });
    arm();
    TapKey("F");
    EXPECT_EQ(TakeEvents(), Events { DoubleClickListBox::k_KeyCaught });
    TapKey("G");
    EXPECT_EQ(TakeEvents(), Events {}); // one is enough

    arm();
    m_player.MoveTo({ 40, 25 });
    Run(20);
    EXPECT_EQ(TakeEvents(), Events { DoubleClickListBox::k_MouseCaught });
}

// A throttle and a hat can be bound like a button. One that is held since before is no new input.
TEST_F(ShellListBoxTest, WhateverMovesOnAStickIsCaughtOnce)
{
    const u32 stick = m_player.PlugInStick("Stick");
    i32 result = result::k_Ok;
    const std::unique_ptr<ozu_DirectJoystick> joystick(::Make<ozu_DirectJoystick>(&result, -1000, 1000));
    m_ui.SetJoystick(joystick.get());
    MakeList<DoubleClickListBox>();
    m_player.MoveTo({ 30, 25 });
    m_player.MoveStick(stick, plat::k_StickButtons, plat::k_Pressed);

    // Nothing is put back between the rounds. In the third the axis still stands at 900 and the
    // hat at 9000, and neither may be caught again.
    const std::pair<u32, i32> k_Moves[] = { { plat::k_StickAxes + 4, 900 }, { plat::k_StickHats, 9000 },
        { plat::k_StickButtons + 1, plat::k_Pressed } };
    for (const auto& [offset, value] : k_Moves) {
        Run(600);
        DoubleClick(30, 25);
        // Time for a control that is merely held to be caught by mistake. The last event must
        // still be that the catch began.
        Run(600);
        EXPECT_EQ(TakeEvents().back(), DoubleClickListBox::k_CatchBegins) << offset;
        m_player.MoveStick(stick, offset, value);
        Run(600);
        EXPECT_EQ(TakeEvents(), Events { DoubleClickListBox::k_JoystickCaught }) << offset;
    }
    // The joystick dies with this function while m_ui lives on in the fixture, so the pointer has
    // to go first.
    m_ui.SetJoystick(nullptr);
}
