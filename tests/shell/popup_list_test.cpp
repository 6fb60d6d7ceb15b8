#include "shell/controls/popup_list.h"

#include "shell/controls/list_items.h"
#include "support/ui_test.h"

// Rows of 80 x 10 in a list at (10, 10) whose arrows are 8 high.
class PopupListTest : public ControlTest
{
protected:
    PopupListTest() { AddLayout("row {\nint\twidthpix\t80\nint\theightpix\t10\n}\n"); }

    PopupList& MakeList(i32 rows, const std::string& attributes = {})
    {
        auto& list = Make<PopupList>(attributes + "uparrow {\nint\twidthpix\t5\nint\theightpix\t8\n}\n"
            + "downarrow {\nint\twidthpix\t5\nint\theightpix\t8\n}\n");
        Fill(list, rows);
        return list;
    }

    void Fill(PopupList& list, i32 rows)
    {
        for (i32 i = 0; i < rows; ++i)
            list.AddItem(&New<TextListItem>(ozu_UniqueId(), "row"));
    }

    void Empty(PopupList& list)
    {
        while (list.GetItemCount() > 0)
            list.RemoveItem(list.GetItemAt(0)->GetId());
    }

    // The rows that were picked since the last question.
    std::vector<std::intptr_t> TakePicks()
    {
        std::vector<std::intptr_t> picks;
        for (const Report& report : TakeReports()) {
            if (report.event == PopupList::k_Picked)
                picks.push_back(report.data);
        }
        return picks;
    }
};

using Picks = std::vector<std::intptr_t>;

TEST_F(PopupListTest, TheWindowFitsItsRows)
{
    const struct
    {
        const char* what;
        i32 rows;
        const char* attributes;
        i32 width, height;
    } k_Cases[] = {
        { "all rows fit", 3, "int\tinflatex\t2\nint\tinflatey\t3\n", 84, 36 },
        { "whole rows and both arrows", 9, "int\tdispmaxheight\t50\n", 80, 30 + 16 },
        { "room given by its edges", 9, "int\tdispminy\t100\nint\tdispmaxy\t150\n", 80, 46 },
        { "the screen is the limit", 60, "", 80, 460 + 16 },
    };
    for (const auto& c : k_Cases) {
        const PopupList& list = MakeList(c.rows, c.attributes);
        EXPECT_EQ(list.GetWidth(), c.width) << c.what;
        EXPECT_EQ(list.GetHeight(), c.height) << c.what;
        EXPECT_EQ(m_window.GetHeight(), c.height) << c.what;
    }
}

TEST_F(PopupListTest, ATinyListWithoutArrowsStillShowsARow)
{
    auto& list = Make<PopupList>("int\tdispmaxheight\t3\n");
    Fill(list, 4);
    EXPECT_EQ(list.GetHeight(), 10);
    Run(20);
    Click(50, 15);
    EXPECT_EQ(TakePicks(), Picks { 0 });
}

TEST_F(PopupListTest, APressPicksWhatTheReleaseReports)
{
    PopupList& list = MakeList(4);
    Run(20);
    Click(50, 35);
    EXPECT_EQ(TakePicks(), Picks { 2 });
    EXPECT_TRUE(list.GetItemAt(2)->IsSelected());
    list.DeselectIndex(2);
    EXPECT_FALSE(list.GetItemAt(2)->IsSelected());
    EXPECT_EQ(TakePicks(), Picks {});

    Drag({ 50, 25 }, { 300, 300 }); // the press counts, wherever the button comes up
    EXPECT_EQ(TakePicks(), Picks { 1 });
    Click(50, 25); // the selected row again
    EXPECT_EQ(TakePicks(), Picks {});
    EXPECT_EQ(list.GetSelectedIndex(), -1);
    Click(50, 10); // the very edge is no row
    EXPECT_EQ(TakePicks(), Picks {});
}

TEST_F(PopupListTest, ArrowsGoThroughALongList)
{
    PopupList& list = MakeList(5, "int\tdispmaxheight\t46\n");
    Run(20);
    const auto pressDown = [&] { Click(50, 10 + list.GetHeight() - 4); };
    const auto pressUp = [&] { Click(50, 14); };
    for (i32 i = 0; i < 5; ++i)
        pressDown(); // stops at the end
    TakeReports();
    Click(50, 10 + 8 + 5);
    EXPECT_EQ(TakePicks(), Picks { 2 });
    list.DeselectIndex(2);
    pressUp();
    Click(50, 10 + 8 + 5);
    EXPECT_EQ(TakePicks(), Picks { 1 });
    list.DeselectIndex(1);

    // Rows that go away below leave those above within reach.
    Fill(list, 4);
    for (i32 i = 0; i < 6; ++i)
        pressDown();
    for (i32 i = 0; i < 4; ++i)
        list.RemoveItem(list.GetItemAt(list.GetItemCount() - 1)->GetId());
    pressUp();
    TakeReports();
    Click(50, 10 + 8 + 5);
    EXPECT_EQ(TakePicks(), Picks { 2 });
}

TEST_F(PopupListTest, TheWheelScrollsALongListUnderThePointer)
{
    PopupList& list = MakeList(9, "int\tdispmaxheight\t46\n");
    Run(20);
    const struct
    {
        const char* what;
        i32 x, notches;
        std::intptr_t firstRow;
    } k_Cases[] = {
        { "beside it", 300, -1, 0 },
        { "down", 50, -1, 3 },
        { "no further than its end", 50, -5, 6 },
        { "up", 50, 1, 3 },
    };
    for (const auto& c : k_Cases) {
        m_player.MoveTo({ c.x, 10 + 8 + 5 });
        Run(20);
        m_player.TurnWheel(c.notches);
        Run(20);
        Click(50, 10 + 8 + 5);
        EXPECT_EQ(TakePicks(), Picks { c.firstRow }) << c.what;
        list.DeselectIndex(list.GetSelectedIndex());
        TakeReports();
    }
}

// The next vehicle has fewer variants than the one before.
TEST_F(PopupListTest, AListThatIsFilledAnewBeginsAtItsTop)
{
    PopupList& list = MakeList(5, "int\tdispmaxheight\t46\n");
    Run(20);
    Click(50, 10 + list.GetHeight() - 4);
    Click(50, 10 + 8 + 25);
    EXPECT_EQ(TakePicks(), Picks { 3 });

    Empty(list);
    Fill(list, 2);
    Run(20);
    EXPECT_EQ(list.GetSelectedIndex(), -1);
    EXPECT_FALSE(list.GetItemAt(0)->IsHidden());
    Click(50, 15);
    EXPECT_EQ(TakePicks(), Picks { 0 });
}
