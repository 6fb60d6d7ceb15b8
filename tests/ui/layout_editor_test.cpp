/*
 * Drives the layout edit mode with the mouse and compares what the editor has selected, where the
 * regions stand and what the layout block holds. The fixture builds a page, a group and a knob
 * from named blocks, links them by name and switches the mode on. The tests then pick with right
 * clicks, drag with the left button, undo, delete and leave the mode.
 */
#include "ui/layout_editor.h"

#include "core/layout/layout.h"
#include "media/pixels/surface.h"
#include "support/pixels.h"
#include "support/rects.h"
#include "support/ui_test.h"
#include "ui/registry.h"

namespace {

constexpr auto k_Right = plat::Player::Right;

// A group with a knob that sticks out of it, both from layout blocks.
class LayoutEditorTest : public UiTest
{
protected:
    LayoutEditorTest()
    {
        // The text has to be there before the regions, which take their places from it by name. 25
        // per cent of 640 puts the group at x 160 to 360; the knob at 160 + 150 = 310 reaches 410,
        // so 50 pixels stick out.
        AddLayout("page {\nint\twidthpix\t640\nint\theightpix\t480\n}\n"
                  "page.group {\nint\txpct\t25\nint\typix\t100\nint\twidthpix\t200\nint\theightpix\t100\n}\n"
                  "page.group.knob {\nint\txpix\t150\nint\typix\t20\nint\twidthpix\t100\nint\theightpix\t40\n}\n");
        m_page = &New<ozu_Window>(ozu_UniqueId(), "page", 0u, 2u);
        m_group = &New<ozu_Control>(ozu_UniqueId(), "page.group", nullptr, nullptr);
        m_knob = &New<ozu_Control>(ozu_UniqueId(), "page.group.knob", nullptr, nullptr);
        m_ui.GetRegistry()->AttachChildren("page");
        m_ui.AddWindow(m_page);
        m_ui.SetLayoutEditMode(true);
        Run(100);
    }

    // Runs before the base class is taken down, so m_ui can still be used.
    ~LayoutEditorTest() override { m_ui.SetLayoutEditMode(false); }

    ozu_LayoutEditor& Editor() { return *m_ui.GetLayoutEditor(); }

    // Slow enough not to be a double click.
    void RightClick(i32 x, i32 y)
    {
        Click(x, y, k_Right);
        Run(300);
    }

    ozu_Window* m_page;
    ozu_Control* m_group;
    ozu_Control* m_knob;
};

} // namespace

TEST_F(LayoutEditorTest, EachRightClickSelectsTheNextParent)
{
    RightClick(330, 140);
    EXPECT_EQ(Editor().GetEditSelection(), m_knob);
    EXPECT_EQ(Editor().GetEditRect(), (RECT { 310, 120, 410, 160 }));

    RightClick(330, 140);
    EXPECT_EQ(Editor().GetEditSelection(), m_group);
    EXPECT_EQ(Editor().GetEditRect(), (RECT { 160, 100, 410, 200 })) << "with the knob that sticks out";
    const u32 k_Ring[] = { 0x000000, 0xFFFFFF, 0x000000 };
    for (i32 i = 0; i < 3; ++i) {
        EXPECT_EQ(GetPixel(*m_ui.GetScreenSurface(), 160 + i, 150), RgbToScreenPixel(k_Ring[i], k_Ring[i], k_Ring[i]))
            << i;
    }

    RightClick(330, 140);
    EXPECT_EQ(Editor().GetEditSelection(), m_page);
}

TEST_F(LayoutEditorTest, DragsMoveAndResizeAndAreStoredInTheBlock)
{
    RightClick(200, 190);
    ASSERT_EQ(Editor().GetEditSelection(), m_group);
    // Looked up once: the drags change this block in place. 224 of 640 pixels go back as 35 per
    // cent, the unit that the block had.
    const auto* block = FindBlock("page.group");

    const auto drag = [&](POINT from, POINT to) {
        Drag(from, to);
        Run(300);
    };
    drag({ 200, 190 }, { 264, 180 });
    EXPECT_EQ(m_group->GetRect(), (RECT { 224, 90, 424, 190 }));
    EXPECT_EQ(block->GetInt("xpct"), 35);
    EXPECT_EQ(block->GetInt("ypix"), 90);

    // Grips 2 pixels inside the left edge at 224. That edge moves by 10 and the right one stays at
    // 424, so the width falls to 190.
    drag({ 226, 150 }, { 236, 150 });
    EXPECT_EQ(m_group->GetRect(), (RECT { 234, 90, 424, 190 })) << "the left edge";
    EXPECT_EQ(block->GetInt("widthpix"), 190);
    // The whole way of 93 pixels would leave a height of 7. Only the step to y 141 counts, 47
    // pixels up, which takes the bottom from 190 to 143.
    drag({ 300, 188 }, { 300, 95 });
    EXPECT_EQ(m_group->GetRect(), (RECT { 234, 90, 424, 143 })) << "halfway; the rest would make it too small";
    drag({ 234, 100 }, { 250, 100 });
    EXPECT_EQ(m_group->GetX(), 234) << "on the edge itself there is no grip";

    m_ui.SetLayoutEditMode(false);
    for (int i = 0; i < 4; ++i)
        UndoEdit();
    EXPECT_EQ(m_group->GetRect(), (RECT { 160, 100, 360, 200 }));
    UndoEdit();
}

TEST_F(LayoutEditorTest, WhatIsDeletedIsForgotten)
{
    RightClick(330, 140);
    Drag({ 330, 140 }, { 340, 140 });
    // The drag has left an edit to undo, and undoing it must not reach for the deleted knob.
    delete m_knob;
    EXPECT_EQ(Editor().GetEditSelection(), nullptr);
    UndoEdit();
    Run(50);
}

TEST_F(LayoutEditorTest, LeavingTheModeGivesTheMouseBack)
{
    EXPECT_EQ(m_ui.GetChildCount(), 2u) << "the page and the read-out";
    RightClick(330, 140);
    EXPECT_FALSE(m_knob->IsActive());
    m_ui.SetLayoutEditMode(false);
    EXPECT_EQ(m_ui.GetChildCount(), 1u);
    m_player.MoveTo({ 331, 141 });
    Run(50);
    EXPECT_TRUE(m_knob->IsActive());
}
