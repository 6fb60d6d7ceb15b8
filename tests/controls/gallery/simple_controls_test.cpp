/*
 * Uses buttons, switches and tabs with mouse and keys and compares the status line or the
 * control's state after each step. The order matters, since the keyboard part goes on from the
 * button pressed last and later checks rely on the status left before them.
 */
#include "controls/gallery/gallery.h"

#include "controls/static.h"
#include "controls/switch.h"
#include "controls/tab.h"

TEST_F(GalleryTest, SimpleControlsAnswerAPerson)
{
    Open("simple");
    ClickOn("buttons.launch");
    EXPECT_EQ(GetStatus(), "Launch was chosen");

    // Second thoughts: the finger slides off before it lets go.
    Drag(PointAt("buttons.options"), PointAt("buttons.note"));
    EXPECT_EQ(GetStatus(), "Options was let go");

    TapKey("Tab");
    TapKey("Enter");
    EXPECT_EQ(GetStatus(), "Replay was chosen");
    // Space acts in two steps: the press reports that the button is held, and only the release
    // chooses it.
    m_player.PressKey("Space");
    Run(50);
    EXPECT_EQ(GetStatus(), "Replay is held down");
    Save("simple_controls_held");
    m_player.ReleaseKey("Space");
    Run(20);

    // What cannot be used says nothing, and neither does the wrong mouse button.
    ClickOn("buttons.resume");
    const POINT launch = PointAt("buttons.launch");
    Click(launch.x, launch.y, plat::Player::Right);
    // This is still the report from letting go of Space, so neither click above added one.
    EXPECT_EQ(GetStatus(), "Replay was chosen");

    const auto getState = [&](const char* name) { return Find<ozu_Switch>(name).GetState(); };
    ClickOn("switches.sound");
    EXPECT_EQ(GetStatus(), "Sound is on");
    ClickOn("switches.music");
    EXPECT_EQ(GetStatus(), "Music is off");
    ClickOn("switches.alarm");
    EXPECT_EQ(getState("switches.alarm"), 2);
    ClickOn("switches.level.normal");
    EXPECT_EQ(getState("switches.level.easy"), 0);
    EXPECT_EQ(getState("switches.level.normal"), 1);
    // A click on the chosen level does not switch it off, so one of them stays chosen.
    ClickOn("switches.level.normal");
    EXPECT_EQ(getState("switches.level.normal"), 1);

    ClickOn("pages.vehicles");
    EXPECT_TRUE(Find<ozu_Tab>("pages.pilots").GetPane()->IsHidden());
    ClickOn("pages.vehicles.pane.repair");
    EXPECT_EQ(GetStatus(), "Repair was chosen");

    m_player.MoveTo(launch);
    Run(700);
    Save("simple_controls");
}
