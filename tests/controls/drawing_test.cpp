// What a frame leaves on the screen is what the same windows show when they are drawn from nothing.
#include "controls/drop_down.h"
#include "controls/list_box.h"
#include "controls/ranger.h"
#include "controls/static.h"
#include "media/pixels/surface.h"
#include "support/ui_test.h"

namespace {

// Each test changes something on a window already drawn and then asks ExpectFresh whether the
// frame repaired everything the change touched. The pointer is parked far from the controls so
// that it does not affect them.
class DrawingTest : public ControlTest
{
protected:
    DrawingTest()
    {
        m_player.MoveTo({ 600, 460 });
        WritePicture("plate.tga", 100, 20, 0xFF404080);
        // Mixes column and row into the colour, so ground restored from the wrong place shows:
        // pixel (1, 0) is 0xFF000801 and pixel (0, 1) is 0xFF010000.
        WritePicture("ground.tga", 300, 200, [](u32 x, u32 y) { return 0xFF000000 | x * 0x0801 | y << 16; });
    }

    ozu_Static& MakeLabel(const std::string& attributes) { return Make<ozu_Static>(attributes); }

    std::string GetPixels() const
    {
        const ozu_Surface& surface = *m_window.GetColourSurface();
        return { surface.GetBits(), surface.GetBits() + surface.GetPitch() * static_cast<i32>(surface.GetHeight()) };
    }

    // Runs a frame, and compares.
    void ExpectFresh(const char* what)
    {
        Run(20);
        // The frame's pixels are set aside before the whole tree is drawn over them. Any
        // difference is something the frame left stale or painted in the wrong order.
        const std::string pixels = GetPixels();
        m_window.DrawTree({});
        // Compared inside EXPECT_TRUE, so that a failure does not print the whole screen.
        EXPECT_TRUE(GetPixels() == pixels) << what;
        Run(20);
    }
};

constexpr char k_Ground[]
    = "int xpix 0\nint ypix 0\nint widthpix 300\nint heightpix 200\nstring image0 \"ground.tga\"\n";

} // namespace

// The texts are wider than their 20 pixels, so repainting only a label's own rectangle would leave
// the rest of the old text on the ground.
TEST_F(DrawingTest, ATextBeyondItsLabelGoesWithIt)
{
    auto& label = MakeLabel("int widthpix 20\nstring text \"Much longer than that\"\nstring just \"left\"\n");
    auto& moved = MakeLabel("int ypix 60\nint widthpix 20\nstring text \"Here and gone\"\nstring just \"left\"\n");
    auto& hidden = MakeLabel("int ypix 100\nint widthpix 20\nstring text \"Soon away\"\nstring just \"left\"\n");
    MakeLabel(k_Ground); // the first one lies in front
    Run(20);
    const std::string before = GetPixels();

    label.SetText("i");
    ExpectFresh("a shorter text");
    label.SetText("Much longer than that");
    ExpectFresh("a longer text");
    // Back at the first text, the screen must also match what it was at the start.
    EXPECT_TRUE(GetPixels() == before);
    moved.Move(200, 60);
    ExpectFresh("moved");
    hidden.Hide();
    ExpectFresh("hidden");
}

TEST_F(DrawingTest, WhatLiesInFrontStaysThere)
{
    MakeLabel("int xpix 40\nint ypix 15\nstring text \"In front\"\n");
    auto& plate = MakeLabel("string image0 \"plate.tga\"\nstring text \"Behind it\"\n");
    auto& bare = MakeLabel("int xpix 30\nint ypix 20\nstring text \"Between\"\n");
    MakeLabel(k_Ground);
    Run(20);
    // The label to change lies under "In front"; drawing its new text must not cover the one
    // above.
    plate.SetText("Still behind");
    ExpectFresh("a picture under a text");
    bare.SetText("Still there");
    ExpectFresh("a text under a text");
}

TEST_F(DrawingTest, AnEmptiedDropDownShowsNothing)
{
    auto& dropDown = Make<ozu_DropDown>();
    MakeLabel(k_Ground);
    auto& row = New<ozu_Static>(ozu_UniqueId(), 0, 0, 100, 20, "A choice that takes more room", 100u);
    dropDown.AddItem(&row);
    // The row has to be on the screen once, or there would be nothing to clear away.
    Run(20);
    dropDown.GetListBox().RemoveItem(row.GetId());
    ExpectFresh("without rows");
}

TEST_F(DrawingTest, AColumnThatScrolledAwayTakesItsHeadingAlong)
{
    auto& list = Make<ozu_ListBox>(R"(
        int ypix 60
        int heightpix 60
        header {
            switch0 {
                int widthpix 60
                int heightpix 20
                string text "The first of all columns"
            }
            switch1 {
                int widthpix 60
                int heightpix 20
            }
        }
    )");
    MakeLabel(k_Ground);
    auto& row = New<ozu_Static>(ozu_UniqueId(), 0, 0, 60, 20, "a", 10u);
    row.AddChild(&New<ozu_Static>(ozu_UniqueId(), 0, 0, 60, 20, "b", 10u));
    list.AddItem(&row);
    Run(20);
    // Moves the first column out of view; its long heading must vanish from the ground as well,
    // and return with the next step.
    list.GetHorizontalRanger().SetValue(1, 0);
    ExpectFresh("scrolled");
    list.GetHorizontalRanger().SetValue(0, 0);
    ExpectFresh("and back");
}
