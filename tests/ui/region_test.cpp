/*
 * Checks single regions and small trees first, then the screens and the stack that bring windows
 * onto the UI root. A screen keeps its windows and puts them on the root while it is shown. A
 * stack holds keys, which Resolve turns into screens, and shows the one on top. The screen tests
 * read the children of the root through GetWindows, so they compare what is really shown after
 * each call.
 */
#include "core/layout/data_block.h"
#include "support/rects.h"
#include "support/ui_test.h"
#include "ui/registry.h"
#include "ui/screen.h"
#include "ui/screen_stack.h"

#include <algorithm>

namespace {

class RegionTest : public UiTest
{
protected:
    ozu_Region& NewRegion(i32 id, const RECT& rect = { 0, 0, 10, 10 })
    {
        return New<ozu_Region>(id, rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top);
    }
};

} // namespace

TEST_F(RegionTest, PlaceFollowsTheLayoutBlock)
{
    // Per cents refer to this size of 300 by 200. 10 per cent of the width is 30, so a part 100
    // wide that is anchored right stands at 300 - 30 - 100 = 170.
    AddLayout("panel {\nint\txpix\t100\nint\twidthpix\t300\nint\theightpix\t200\n}\n");
    auto& panel = New<ozu_Region>(1, "panel");

    // Per cent beats pixels where both are given, a per cent of type double is ignored, and 12.5
    // pixels become 13. An unknown parent leaves the panel in charge. In the last case the
    // rectangle gets width 0, but the right anchor still subtracts the raw -5, which gives 300 +
    // k_MostLayoutNumber + 5.
    const struct
    {
        const char* attributes;
        RECT rect;
    } k_Cases[] = {
        { "int\txpix\t5\nint\typix\t6\nint\twidthpix\t40\nint\theightpix\t20\n", { 5, 6, 45, 26 } },
        { "int\txpct\t10\nint\twidthpct\t50\nint\theightpct\t25\n", { 30, 0, 180, 50 } },
        { "int\txpct\t10\nint\txpix\t7\nint\twidthpix\t10\n", { 30, 0, 40, 0 } },
        { "double\txpct\t12.5\nint\twidthpix\t10\n", { 0, 0, 10, 0 } },
        { "double\txpix\t12.5\nint\twidthpix\t10\n", { 13, 0, 23, 0 } },
        { "string\txanchor\t\"RIGHT\"\nint\txpct\t10\nint\twidthpix\t100\n", { 170, 0, 270, 0 } },
        { "string\txanchor\t\"center\"\nint\txpix\t99\nint\twidthpix\t101\n", { 99, 0, 200, 0 } },
        { "string\tyanchor\t\"bottom\"\nint\typix\t8\nint\theightpix\t50\n", { 0, 142, 0, 192 } },
        { "string\tparent\t\"nobody\"\nint\twidthpct\t100\n", { 0, 0, 300, 0 } },
        { "string\tparent\t\"\"\nint\twidthpct\t100\n", { 0, 0, 640, 0 } },
        { "int\twidthpix\t-5\nint\theightpix\t2000000000\nstring\txanchor\t\"right\"\nint\txpix\t-2147483647\n",
            { 305 + k_MostLayoutNumber, 0, 305 + k_MostLayoutNumber, k_MostLayoutNumber } },
    };
    i32 id = 0;
    for (const auto& c : k_Cases) {
        const std::string name = "panel.part" + std::to_string(++id);
        AddLayout(name + " {\n" + c.attributes + "}\n");
        const auto& part = New<ozu_Region>(id, name.c_str());
        EXPECT_EQ(part.GetRect(), c.rect) << c.attributes;
        EXPECT_EQ(part.GetParent(), nullptr) << "the registry hangs it up later";
    }

    // Placed again when the parent has another size.
    const ozu_Region* half = m_ui.GetRegistry()->GetRegion("panel.part2");
    m_ui.GetRegistry()->AttachChildren("panel");
    // 10 and 50 per cent of the new width are 20 and 100. The rectangle is relative to the panel,
    // whose own x of 100 is not in it.
    panel.GetGeometry()->SetWidth(200);
    panel.Relayout();
    EXPECT_EQ(half->GetRect(), (RECT { 20, 0, 120, 50 }));

    i32 result = result::k_Ok;
    EXPECT_EQ(::Make<ozu_Region>(&result, 1, "unknown"), nullptr);
    EXPECT_EQ(result, result::k_Failed);
}

TEST_F(RegionTest, EditedPixelsGoBackIntoTheUnitOfTheBlock)
{
    auto& parent = NewRegion(1, { 0, 0, 640, 480 });
    ozu_Dimension dimension(&parent);
    dimension.SetValues(10, 20, 100, 50);
    dimension.SetXAnchorRight();
    dimension.SetXPix(false);
    dimension.SetHeightPix(false);
    // 640 / 100 is cut to 6 pixels, so x is 640 - 60 - 100 = 480 and not 476. The height is not
    // cut that way: 50 per cent of 480 is 240.
    EXPECT_EQ(dimension.GetX(), 480) << "one per cent is a whole number of pixels here";
    EXPECT_EQ(dimension.GetHeight(), 240);
    // Seen from the right edge this is 640 - 412 - 100 = 128 pixels, or 20 per cent of 640.
    dimension.SetX(412);
    EXPECT_EQ(dimension.GetXValue(), 20);
    dimension.SetHeight(120);
    EXPECT_EQ(dimension.GetHeightValue(), 25);

    // A parent of size 0 gives nothing to divide by, so the stored values stay as they are.
    parent.Resize(0, 0);
    dimension.SetX(5);
    dimension.SetHeight(7);
    EXPECT_EQ(dimension.GetXValue(), 20) << "nothing is a per cent of nothing";
    EXPECT_EQ(dimension.GetHeightValue(), 25);

    dimension.SetParent(nullptr);
    dimension.SetX(5);
    EXPECT_EQ(dimension.GetX(), 5);
}

TEST_F(RegionTest, ChildrenAreToldApartByTheirIds)
{
    auto& parent = NewRegion(1);
    auto& first = NewRegion(10);
    auto& second = NewRegion(11);
    auto& twin = NewRegion(10);
    EXPECT_EQ(parent.AddChild(nullptr), result::k_Missing);
    parent.AddChild(&first);
    // The first holder of an id keeps its place: twin gets its parent set but does not join the
    // list.
    parent.AddChild(&twin);
    EXPECT_EQ(parent.GetChildCount(), 1u);
    EXPECT_EQ(twin.GetParent(), &parent);

    // There is one child so far, so position 2 lies beyond the end.
    EXPECT_EQ(parent.InsertChild(&second, 2), result::k_Missing);
    parent.InsertChild(&second, 0);
    EXPECT_EQ(parent.GetChildAt(0), &second);
    EXPECT_EQ(parent.GetChildAt(1), &first);
    EXPECT_EQ(parent.GetChildAt(2), nullptr);

    auto& grandchild = NewRegion(20);
    second.AddChild(&grandchild);
    EXPECT_TRUE(parent.ContainsRegion(&grandchild));
    EXPECT_FALSE(second.ContainsRegion(&first));

    parent.RemoveChild(11);
    EXPECT_EQ(second.GetParent(), nullptr);
    EXPECT_FALSE(parent.ContainsRegion(&grandchild));
}

TEST_F(RegionTest, WhatIsAddedBelowSomethingHiddenIsHidden)
{
    auto& grandparent = NewRegion(1);
    auto& parent = NewRegion(2);
    auto& added = NewRegion(3);
    auto& inserted = NewRegion(4);
    grandparent.AddChild(&parent);
    grandparent.Hide();
    // Hide marks only the region it is called on. AddChild looks further up and finds the hidden
    // grandparent.
    EXPECT_FALSE(parent.IsHidden());
    parent.AddChild(&added);
    parent.InsertChild(&inserted, 0);
    EXPECT_TRUE(added.IsHidden());
    EXPECT_FALSE(inserted.IsHidden()) << "an insertion asks the parent alone";

    grandparent.ShowTree();
    EXPECT_FALSE(added.IsHidden());
    grandparent.Enable(false, true);
    EXPECT_TRUE(added.IsDisabled());
    // Without the second argument the call stops at the grandparent, and what was disabled below
    // it stays so.
    grandparent.Enable(true);
    EXPECT_TRUE(added.IsDisabled());
}

TEST_F(RegionTest, OnlyWhatUncoversSomethingRedrawsTheParent)
{
    auto& parent = NewRegion(1);
    auto& child = NewRegion(2, { 5, 5, 15, 15 });
    parent.AddChild(&child);
    const auto redrawsParent = [&](const auto& change) {
        // Drawing clears the marks, so one that is found afterwards comes from the change.
        parent.DrawTree({});
        change();
        return parent.GetDirty() != 0;
    };
    EXPECT_FALSE(redrawsParent([&] { child.Resize(20, 20); }));
    // The negative width becomes 0, which uncovers what lay under the child; growing to 20 by 20
    // had uncovered nothing.
    EXPECT_TRUE(redrawsParent([&] { child.Resize(-5, 20); }));
    EXPECT_EQ(child.GetWidth(), 0);
    // The child already stands there, so this is no change.
    EXPECT_FALSE(redrawsParent([&] { child.Move(5, 5); }));
    EXPECT_TRUE(redrawsParent([&] { child.Offset(0, 1); }));
    EXPECT_TRUE(redrawsParent([&] { child.Hide(); }));

    child.SetDirtyMask(dirty::k_Redraw);
    child.DrawTree({});
    EXPECT_EQ(child.SetDirty(dirty::k_PressedByMouse), 0u);
    EXPECT_EQ(child.GetDirty(), 0u);

    // One that is hidden itself draws nothing there.
    auto& page = NewRegion(3);
    page.AddChild(&parent);
    parent.Hide();
    child.Show();
    page.DrawTree({});
    // The hidden parent would not draw the uncovered part, so the mark has to go up to the page.
    child.Hide();
    EXPECT_NE(page.GetDirty(), 0u);
}

TEST_F(RegionTest, NothingPointsAtADeletedRegion)
{
    // The temporary unique_ptr frees the result at the end of this statement. A region may write
    // to it while it is being constructed but must not use it later, for example when it is
    // deleted.
    auto& parent = *new ozu_Region(std::make_unique<i32>().get(), 1, 0, 0, 10, 10);
    auto& child = *new ozu_Region(std::make_unique<i32>().get(), 2, 0, 0, 10, 10);
    auto& orphan = NewRegion(3);
    parent.AddChild(&child);
    parent.AddChild(&orphan);
    m_ui.GetRegistry()->Register(&child, "child");
    SetMouseCapture(&child, false);

    delete &child;
    EXPECT_EQ(parent.GetChildCount(), 1u);
    EXPECT_EQ(m_ui.GetRegistry()->GetRegion("child"), nullptr);
    EXPECT_EQ(g_pMouseCapture, &m_ui) << "what lies behind it must not take the event that it had claimed";

    // Children are not deleted with their parent: orphan lives on and only loses its link.
    delete &parent;
    EXPECT_EQ(orphan.GetParent(), nullptr);
}

// ---- screens --------------------------------------------------------------------------------------------------

namespace {

class ScreenTest : public UiTest
{
protected:
    // The windows on the screen, by their ids, in ascending order.
    std::vector<i32> GetWindows() const
    {
        std::vector<i32> ids;
        for (const ozu_Region* window : m_ui.GetChildren())
            ids.push_back(window->GetId());
        // The root keeps its windows from front to back, so they are sorted to compare them by id
        // alone.
        std::ranges::sort(ids);
        return ids;
    }

    ozu_Window& NewWindow(i32 id) { return New<ozu_Window>(id, 0, 0, 20, 20, 0u, 0u); }
};

class Stack : public ozu_ScreenStack
{
public:
    using ozu_ScreenStack::ozu_ScreenStack;

    // A key is an index. One beyond the end, or one whose slot was set to nullptr, gives no
    // screen.
    ozu_Screen* Resolve(u32 key) override { return key < m_screens.size() ? m_screens[key] : nullptr; }

    std::vector<ozu_Screen*> m_screens;
};

using Ids = std::vector<i32>;

} // namespace

TEST_F(ScreenTest, TransientWindowsAreForgottenWhenTheScreenHides)
{
    auto& screen = New<ozu_Screen>(1u);
    screen.AddWindow(&NewWindow(1), false);
    EXPECT_EQ(GetWindows(), Ids {});
    screen.Show();
    screen.AddWindow(&NewWindow(2), false);
    screen.AddWindow(&NewWindow(3), true);
    // Another window with the id 3, added as a lasting one, does not change the transient entry:
    // after Hide and Show 3 is gone.
    screen.AddWindow(&NewWindow(3), false);
    EXPECT_EQ(GetWindows(), Ids({ 1, 2, 3 }));

    screen.Hide();
    EXPECT_EQ(GetWindows(), Ids {});
    screen.Show();
    EXPECT_EQ(GetWindows(), Ids({ 1, 2 }));
    screen.RemoveWindow(1);
    EXPECT_EQ(GetWindows(), Ids({ 2 }));
    EXPECT_EQ(screen.FindWindow(1), nullptr);
}

TEST_F(ScreenTest, TheStackGoesBackToTheScreenBefore)
{
    auto& stack = New<Stack>();
    for (i32 i = 0; i < 3; ++i) {
        stack.m_screens.push_back(&New<ozu_Screen>(static_cast<u32>(i)));
        stack.m_screens.back()->AddWindow(&NewWindow(i), false);
    }
    EXPECT_EQ(stack.Push(7), result::k_Failed);
    for (u32 key : { 0u, 1u, 2u })
        EXPECT_EQ(stack.Push(key), result::k_Ok);
    EXPECT_EQ(GetWindows(), Ids({ 2 }));

    EXPECT_EQ(stack.Pop(), stack.m_screens[2]);
    EXPECT_EQ(GetWindows(), Ids({ 1 }));

    ozu_Screen* first = std::exchange(stack.m_screens[0], nullptr);
    stack.Pop();
    EXPECT_EQ(GetWindows(), Ids({ 1 })) << "there is no way back: everything stays";
    // Three keys were pushed and one popped. The failed push of 7 has left no key, and the pop
    // that found no screen has taken none.
    EXPECT_EQ(stack.GetKeyCount(), 2u);
    stack.m_screens[0] = first;
    stack.Pop();
    // Screen 0 is the last one by now, so this pop leaves it in place.
    stack.Pop();
    EXPECT_EQ(GetWindows(), Ids({ 0 }));
    EXPECT_EQ(stack.GetKeyCount(), 1u);

    EXPECT_EQ(stack.HideTop(), first);
    EXPECT_EQ(GetWindows(), Ids {});
    EXPECT_EQ(stack.HideTop(), nullptr);
}
