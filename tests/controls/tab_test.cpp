/*
 * Tests tabs whose pages share one area beside the row of tabs. The group places each tab and its
 * pane, keeps one tab on and shows only that tab's page, while hiding and showing the whole tree
 * must agree with the states. Positions are checked as rectangles first, then real pictures and
 * the mouse show which page is visible.
 */
#include "controls/static.h"
#include "controls/tab.h"
#include "controls/tab_group.h"
#include "core/base/rect.h"
#include "support/ui_test.h"

namespace {

class TabTest : public ControlTest
{
protected:
    using Alignment = ozu_TabGroup::Alignment;

    ozu_Tab& AddTab(ozu_TabGroup& group, i32 x = 0, i32 y = 0)
    {
        // Each tab starts off, so a tab found on later was switched on by the group.
        auto& tab = New<ozu_Tab>(ozu_UniqueId(), x, y, 30, 20, 200, 100, nullptr, &m_recorder, 0, 2);
        group.AddChild(&tab);
        return tab;
    }
};

} // namespace

TEST_F(TabTest, TabsStandAlongOneSideOfTheirPages)
{
    const struct
    {
        Alignment alignment;
        bool arranged;
        // An arranged tab is stretched along the side and keeps its depth: the middle one lies
        // around 100 on a page 200 wide and around 50 on one 100 high. Without arranging it stays
        // at the 40 it was made with.
        RECT second; // of three tabs
        POINT page;  // in the group
        // The page plus the depth of the tabs: 100 + 20 high, or 200 + 30 wide.
        POINT size;  // of the group
    } k_Cases[] = {
        { Alignment::Top, true, { 70, 0, 130, 20 }, { 0, 20 }, { 200, 120 } },
        { Alignment::Bottom, true, { 70, 100, 130, 120 }, { 0, 0 }, { 200, 120 } },
        { Alignment::Left, true, { 0, 35, 30, 65 }, { 30, 0 }, { 230, 100 } },
        { Alignment::Right, true, { 200, 35, 230, 65 }, { 0, 0 }, { 230, 100 } },
        { Alignment::Top, false, { 40, 0, 70, 20 }, { 0, 20 }, { 200, 120 } },
    };
    for (const auto& c : k_Cases) {
        auto& group = New<ozu_TabGroup>(ozu_UniqueId(), 10, 10, c.alignment, c.arranged);
        ozu_Tab* tabs[] = { &AddTab(group), &AddTab(group, 40), &AddTab(group, 80) };
        const i32 alignment = static_cast<i32>(c.alignment);
        EXPECT_EQ(tabs[1]->GetRect(), c.second) << alignment;
        for (const ozu_Tab* tab : tabs) {
            // A pane's rectangle is relative to its tab. Moved into the group's coordinates, the
            // three must coincide although the tabs lie apart.
            const RECT page = ozu_Rect::Offset(tab->GetPane()->GetRect(), tab->GetX(), tab->GetY());
            EXPECT_EQ(page, (RECT { c.page.x, c.page.y, c.page.x + 200, c.page.y + 100 })) << alignment;
        }
        EXPECT_EQ((POINT { group.GetWidth(), group.GetHeight() }), c.size) << alignment;
        EXPECT_EQ(tabs[0]->GetState(), 1) << "one is always on";
    }
}

TEST_F(TabTest, AClickTurnsThePageAtThePress)
{
    WritePicture("page0.tga", 200, 100, 0xFF800000);
    WritePicture("page1.tga", 200, 100, 0xFF008000);
    // Ends inside the file name, so that each block can add its own number and close the quotes
    // and braces.
    const std::string page = "int\twidthpix\t40\nint\theightpix\t20\npane {\nint\twidthpix\t200\nint\theightpix\t100\n"
                             "string\timage0\t\"page";
    AddLayout("tab0 {\n" + page + "0.tga\"\n}\n}\ntab1 {\n" + page + "1.tga\"\n}\n}\ntab2 {\nint\theightpix\t20\n}\n");
    auto& group = Make<ozu_TabGroup>("int\twidthpix\t200\nint\theightpix\t120\nint\tautoarrange\t0\n"
                                     "string\talignment\t\"top\"\n");
    std::vector<ozu_Tab*> tabs;
    for (const char* name : { "tab0", "tab1", "tab2" }) {
        tabs.push_back(&New<ozu_Tab>(ozu_UniqueId(), name, nullptr, nullptr));
        group.AddChild(tabs.back());
    }
    EXPECT_EQ(tabs[2]->GetPane(), nullptr);
    Run(20);
    EXPECT_EQ(ColorAt(100, 80), 0x800000u);

    // The blocks give no position, so the pointer finds this tab only because the group has spread
    // them out.
    m_player.MoveTo({ 100, 20 }); // the second tab
    Run(20);
    m_player.Press();
    Run(20);
    // The page has turned while the button is still down.
    EXPECT_EQ(ColorAt(100, 80), 0x008000u);
    m_player.Release();
    Run(20);
    EXPECT_EQ(tabs[0]->GetState(), 0);

    // A window that comes back shows the page of the tab that is on, and no other.
    group.HideTree();
    tabs[0]->SetState(1);
    tabs[1]->SetState(0);
    // Switching a tab on does not bring out its page while the group is hidden.
    EXPECT_TRUE(tabs[0]->GetPane()->IsHidden());
    group.ShowTree();
    EXPECT_FALSE(tabs[0]->GetPane()->IsHidden());
    EXPECT_TRUE(tabs[1]->GetPane()->IsHidden());
    tabs[0]->SetNumStates(3);
    // Of three states, 3 wraps round to 0.
    tabs[0]->SetState(3); // which is off
    EXPECT_TRUE(tabs[0]->GetPane()->IsHidden());
    // Placing the pages has to pass over the third tab, whose pane is null.
    group.SetAlignment(Alignment::Left); // with a tab that has no page

    Click(180, 20);
    EXPECT_EQ(group.GetChildCount(), 3u);
}
