/*
 * Drives rangers in three forms, scroll bar, slider and spinner, through calls, layouts and a
 * simulated mouse. Values and limits come first, then the thumb and the step buttons, then presses
 * on the track. Place and value are converted both ways: a value sets the place of the thumb, and
 * a dragged thumb or a jump sets the value. Each mouse step is followed by a short run so that the
 * ranger has handled it before the next, and the recorded reports show whether a change was
 * announced.
 */
#include "controls/ranger.h"

#include "controls/button.h"
#include "controls/thumb.h"
#include "core/layout/data_block.h"
#include "support/ui_test.h"

#include <algorithm>
#include <functional>

namespace {

// 200 x 20 at (10, 10), with a thumb of 20 x 20 that moves in one direction only.
constexpr const char* k_Slider = R"(
    string type "slider"
    string orientation "horizontal"
    int widthpix 200
    int maxyval 0
    thumb {
        int widthpix 20
        int heightpix 20
    }
)";

class RangerTest : public ControlTest
{
protected:
    RangerTest() { m_player.MoveTo({ 400, 300 }); }

    void MoveTo(POINT point)
    {
        m_player.MoveTo(point);
        Run(10);
    }

    void Press(POINT point, plat::Player::Button button = plat::Player::Left)
    {
        // The pointer arrives and is noticed before the button goes down, so that the press finds
        // the control already under it.
        MoveTo(point);
        m_player.Press(button);
        Run(10);
    }

    void Release(plat::Player::Button button = plat::Player::Left)
    {
        m_player.Release(button);
        Run(10);
    }

    // How often the values were reported since the last question.
    std::ptrdiff_t CountChanges() { return std::ranges::count(TakeReports(), ozu_Ranger::k_Changed, &Report::event); }

    // The thumb is the first child, with the step buttons behind it. This must not be used on a
    // spinner, which has no thumb, so that its first child is a button.
    static ozu_Region& GetThumb(const ozu_Ranger& ranger) { return *ranger.GetChildren().GetHead(); }
};

} // namespace

// ---- values -------------------------------------------------------------------------------------------------------

TEST_F(RangerTest, ValuesStayWithinTheirLimits)
{
    auto& ranger = Make<ozu_Ranger>();
    // The stepping methods are wrapped to return k_Ok, which lets them share a table with the
    // setters. A step is thereby expected to report even if the limit stops it.
    const auto step = [&](void (ozu_Ranger::*go)(), int times) {
        return [&ranger, go, times] {
            for (int i = 0; i < times; ++i)
                (ranger.*go)();
            return result::k_Ok;
        };
    };
    const struct
    {
        const char* what;
        std::function<i32()> call;
        i32 result;
        // The cases run in order on one ranger, so each starts from the value before it. A refused
        // call changes neither axis: (10, 101) leaves x at 60. The page has to grow to 20 before
        // an increment of 15 is accepted. Then 40 - 15 gives 25, two steps up stop at 40, 7 - 4 is
        // held at the minimum 7, and 7 + 4 gives 11.
        POINT value;
    } k_Cases[] = {
        { "a value", [&] { return ranger.SetValue(60, 5); }, 0, { 60, 5 } },
        { "too large", [&] { return ranger.SetValue(10, 101); }, result::k_OutOfRange, { 60, 5 } },
        { "a lower maximum", [&] { return ranger.SetMaxValue(40, 100); }, 0, { 40, 5 } },
        { "a maximum below the minimum", [&] { return ranger.SetMaxValue(-1, 100); }, result::k_OutOfRange, { 40, 5 } },
        { "a higher minimum", [&] { return ranger.SetMinValue(0, 7); }, 0, { 40, 7 } },
        { "a minimum above the maximum", [&] { return ranger.SetMinValue(0, 101); }, result::k_OutOfRange, { 40, 7 } },
        { "an increment above the page", [&] { return ranger.SetIncValue(20, 1); }, result::k_OutOfRange, { 40, 7 } },
        { "a negative increment", [&] { return ranger.SetIncValue(1, -1); }, result::k_OutOfRange, { 40, 7 } },
        { "a page", [&] { return ranger.SetPageValue(20, 5); }, 0, { 40, 7 } },
        { "an increment", [&] { return ranger.SetIncValue(15, 4); }, 0, { 40, 7 } },
        { "a page below the increment", [&] { return ranger.SetPageValue(20, 3); }, result::k_OutOfRange, { 40, 7 } },
        { "back", step(&ozu_Ranger::DecrementX, 1), 0, { 25, 7 } },
        { "up to the end", step(&ozu_Ranger::IncrementX, 2), 0, { 40, 7 } },
        { "down to the end", step(&ozu_Ranger::DecrementY, 1), 0, { 40, 7 } },
        { "up", step(&ozu_Ranger::IncrementY, 1), 0, { 40, 11 } },
    };
    for (const auto& c : k_Cases) {
        // Earlier reports are dropped, so that the count below belongs to this call alone.
        TakeReports();
        EXPECT_EQ(c.call(), c.result) << c.what;
        EXPECT_EQ(ranger.GetValue(), c.value) << c.what;
        // Whoever scrolls by it relies on the report, also when only a limit has changed.
        EXPECT_EQ(CountChanges() != 0, c.result == result::k_Ok) << c.what;
    }
}

TEST_F(RangerTest, ALayoutCannotBringValuesOutsideTheirLimits)
{
    const struct
    {
        const char* attributes;
        // A maximum below the minimum is raised to it, so 5 and 0 become 5 and 5. Numbers of the
        // full 32-bit range are cut to k_MostLayoutNumber, and an attribute of the wrong type
        // leaves the default.
        POINT value, max;
    } k_Cases[] = {
        { "int xval 500\nint yval -3\n", { 100, 0 }, { 100, 100 } },
        { "int minxval 5\nint maxxval 0\nint maxyval -1\n", { 5, 0 }, { 5, 0 } },
        { "int minxval -2147483648\nint maxxval 2147483647\nint xval 2147483647\nint incxval 2147483647\n",
            { k_MostLayoutNumber, 0 }, { k_MostLayoutNumber, 100 } },
        { "string maxxval \"7\"\n", {}, { 100, 100 } },
    };
    for (const auto& c : k_Cases) {
        auto& ranger = Make<ozu_Ranger>(c.attributes);
        EXPECT_EQ(ranger.GetValue(), c.value) << c.attributes;
        EXPECT_EQ(ranger.GetMaxValue(), c.max) << c.attributes;
        // In the first three cases the value already stands at its maximum, and one of them has a
        // huge increment; the step must not carry it further.
        ranger.IncrementX();
        EXPECT_LE(ranger.GetValue().x, c.max.x);
    }
}

// ---- thumb and buttons --------------------------------------------------------------------------------------------

TEST_F(RangerTest, TheThumbShowsValueAndPage)
{
    const struct
    {
        const char* what;
        i32 track, max;
        const char* attributes;
        // The place is the value's share of the track that the thumb leaves free: 50 of 100 on 200
        // - 20 pixels gives 90. A resizable thumb shrinks no further than 10 pixels unless the
        // track itself is shorter, as with 6. If the thumb is longer than the track, no free
        // pixels remain and the place is 0 instead of a negative number.
        i32 value, place, length;
    } k_Cases[] = {
        { "a thumb of its own size", 200, 100, "thumb {\nint widthpix 20\nint heightpix 20\n}\n", 50, 90, 20 },
        { "one page of eleven", 111, 100, "bool resizablethumb TRUE\n", 0, 0, 11 },
        { "nothing to scroll", 111, 0, "bool resizablethumb TRUE\n", 0, 0, 111 },
        { "a rigid one", 111, 100, "bool resizablethumb TRUE\nbool rigidthumb TRUE\n", 100, 101, 10 },
        { "a short track", 6, 100, "bool resizablethumb TRUE\n", 100, 0, 6 },
        { "a long list", 110, 10000, "bool resizablethumb TRUE\n", 10000, 100, 10 },
        { "a thumb longer than the track", 10, 100, "thumb {\nint widthpix 20\nint heightpix 20\n}\n", 50, 0, 20 },
    };
    for (const auto& c : k_Cases) {
        auto& ranger = Make<ozu_Ranger>("string type \"slider\"\nstring orientation \"horizontal\"\nint widthpix "
            + std::to_string(c.track) + "\nint maxyval 0\nint maxxval " + std::to_string(c.max) + '\n' + c.attributes);
        EXPECT_EQ(ranger.SetValue(c.value, 0), result::k_Ok);
        EXPECT_EQ(GetThumb(ranger).GetX(), c.place) << c.what;
        EXPECT_EQ(GetThumb(ranger).GetWidth(), c.length) << c.what;
        EXPECT_EQ(GetThumb(ranger).GetHeight(), 20) << c.what;
    }
}

TEST_F(RangerTest, ButtonsLieBeyondTheTrackAndStep)
{
    auto& bar = Make<ozu_Ranger>("int xpix 100\nint ypix 100\nint xval 5\nint yval 5\nincx {\nint widthpix 16\n}\n");
    // Only incx has a size in the layout, yet the clicks below rely on all four buttons being 16
    // pixels square.
    EXPECT_EQ(bar.GetButtonSize(), 16);
    // The buttons lie outside this size and have to move along with the edges of the track.
    bar.Resize(120, 30);
    EXPECT_EQ(bar.GetChildCount(), 5u);
    const struct
    {
        POINT point; // from the corner of the track
        // Each point is an outer corner pixel of one button: 135 is 120 + 16 - 1 and 29 is 30 - 1.
        // The clicks build on each other, so x goes to 6 and back to 5, then y does the same.
        POINT value;
    } k_Cases[]
        = { { { 135, 29 }, { 6, 5 } }, { { -16, 0 }, { 5, 5 } }, { { 119, 45 }, { 5, 6 } }, { { 0, -16 }, { 5, 5 } } };
    for (const auto& c : k_Cases) {
        Click(100 + c.point.x, 100 + c.point.y);
        EXPECT_EQ(bar.GetValue(), c.value) << c.point.x;
    }

    auto& spinner = Make<ozu_Ranger>("string type \"spinner\"\nstring orientation \"vertical\"\nint maxyval 3\n");
    EXPECT_EQ(spinner.GetChildCount(), 2u);
    Press({ 50, 35 });
    // Long enough for the held button to repeat beyond the maximum of 3, where the value has to
    // stop.
    Run(1000);
    EXPECT_EQ(spinner.GetValue(), (POINT { 0, 3 }));
    Release();
    Click(50, 15);
    EXPECT_EQ(spinner.GetValue(), (POINT { 0, 3 })) << "there is no track to press";
}

TEST_F(RangerTest, TheThumbFollowsThePointerAndSnapsWhenReleased)
{
    auto& slider = Make<ozu_Ranger>(std::string(k_Slider) + "int maxxval 4\n");
    ozu_Region& thumb = GetThumb(slider);
    // The thumb starts at 10, so it is held 5 pixels from its left edge, and that distance is kept
    // for the whole drag.
    Press({ 15, 13 });
    const struct
    {
        POINT pointer;
        // The place is the pointer less 10 for the slider and 5 for the grip: 45 gives 30. Four
        // steps on 180 free pixels are 45 each, so 20 rounds to 0, 30 to 1 and 95 to 2. A pointer
        // beyond the track stops the thumb at 0 or 180.
        i32 place, value;
    } k_Cases[] = { { { 35, 13 }, 20, 0 }, { { 45, 200 }, 30, 1 }, { { 500, 0 }, 180, 4 }, { { 0, 0 }, 0, 0 },
        { { 110, 100 }, 95, 2 } };
    for (const auto& c : k_Cases) {
        TakeReports();
        MoveTo(c.pointer);
        EXPECT_EQ(thumb.GetX(), c.place);
        EXPECT_EQ(thumb.GetY(), 0);
        EXPECT_EQ(slider.GetValue().x, c.value) << c.place;
        // One report for each move, also for the first, where the value remains 0.
        EXPECT_EQ(CountChanges(), 1) << c.place;
    }
    Release();
    // Let go at 95, the thumb settles on the exact place of value 2, which is 2 * 45.
    EXPECT_EQ(thumb.GetX(), 90);
    EXPECT_EQ(g_pEngagedControl, nullptr);

    auto& steps = Make<ozu_Ranger>(std::string(k_Slider) + "int ypix 100\nint maxxval 4\nbool quantizedrag TRUE\n");
    Press({ 15, 103 });
    MoveTo({ 45, 103 });
    // With quantizedrag the thumb snaps during the drag: the pointer asks for 30, value 1 is
    // nearest, and its place is 45.
    EXPECT_EQ(GetThumb(steps).GetX(), 45);
    Release();
}

// A track has 181 places for these 10,001 rows.
TEST_F(RangerTest, TouchingTheThumbDoesNotMoveALongList)
{
    auto& slider = Make<ozu_Ranger>(std::string(k_Slider) + "int maxxval 10000\n");
    // This value puts the thumb at 90, and turning 90 back into a value would give 5000. A click
    // without a move must therefore not recompute it.
    slider.SetValue(5003, 0);
    Click(110, 20);
    EXPECT_EQ(slider.GetValue().x, 5003);
}

// A track of 200 pixels shows the last fifty values of 10000 in one place.
TEST_F(RangerTest, AThumbPulledAgainstItsEndMeansTheEnd)
{
    auto& slider = Make<ozu_Ranger>(std::string(k_Slider) + "int maxxval 10000\n");
    const struct
    {
        // The pull hardly moves the thumb, if at all, since it already stands at or next to its
        // end. The value must still become exactly 10000 or 0.
        i32 value, x, pullTo, end;
    } k_Cases[] = { { 9995, 200, 260, 10000 }, { 5, 15, 0, 0 } };
    for (const auto& c : k_Cases) {
        slider.SetValue(c.value, 0);
        Press({ c.x, 13 });
        MoveTo({ c.pullTo, 13 });
        Release();
        EXPECT_EQ(slider.GetValue().x, c.end);
    }
}

// ---- the track ----------------------------------------------------------------------------------------------------

TEST_F(RangerTest, AHeldTrackPagesWhileThePointerIsOverIt)
{
    auto& slider = Make<ozu_Ranger>(k_Slider);
    slider.SetValue(95, 0);
    // Left of the thumb, which begins at 181 for the value 95. The first page of 10 is turned at
    // the press, the second only after about half a second, and later ones follow faster.
    Press({ 12, 20 });
    EXPECT_EQ(slider.GetValue().x, 85);
    Run(490);
    EXPECT_EQ(slider.GetValue().x, 85);
    Run(20);
    EXPECT_EQ(slider.GetValue().x, 75);
    Run(60);
    EXPECT_EQ(slider.GetValue().x, 65);

    // Off the track the paging pauses, but the press is not over.
    MoveTo({ 12, 100 });
    Run(300);
    EXPECT_EQ(slider.GetValue().x, 65);
    MoveTo({ 200, 20 }); // now on the other side of the thumb: the direction stays
    Run(1000);
    EXPECT_EQ(slider.GetValue().x, 0);
    Release();
    Run(1000);
    EXPECT_EQ(slider.GetValue().x, 0);
}

// Each of these once left the ranger engaged, or scrolling by itself.
TEST_F(RangerTest, EveryReleaseEndsThePress)
{
    auto& slider = Make<ozu_Ranger>(k_Slider);
    auto& button = Make<ozu_Button>("int ypix 100\n");
    const struct
    {
        const char* what;
        std::function<void()> release;
    } k_Cases[] = {
        { "over the thumb", [&] { Release(); } },
        { "elsewhere",
            [&] {
                MoveTo({ 400, 300 });
                Release();
            } },
        { "in a message that opened meanwhile",
            [&] {
                OpenWindow({ 200, 200, 300, 300 }, 4).SetModal(true);
                Run(20);
                Release();
            } },
    };
    for (const auto& c : k_Cases) {
        // Puts the thumb back at 10 to 29, so that the press at 32 hits the track just beyond it.
        slider.SetValue(0, 0);
        // Paging to 10 moves the thumb to 28 to 47, right under the pointer. The first case thus
        // lets go over a child and not over the track that was pressed.
        Press({ 32, 20 });
        Run(20);
        EXPECT_EQ(g_pEngagedControl, &slider) << c.what;
        c.release();
        EXPECT_EQ(g_pEngagedControl, nullptr) << c.what;
        const POINT value = slider.GetValue();
        TakeReports();
        // A press that was still held would page on during this second.
        Run(1000);
        EXPECT_EQ(slider.GetValue(), value) << c.what;
    }
    m_ui.RemoveWindow(m_ui.GetChildren().GetHead()->GetId()); // the message: no key goes behind it
    button.TakeFocus();
    TapKey("Enter");
    // The count goes by event number and not by sender, so a report from the button is counted
    // here.
    EXPECT_EQ(CountChanges(), 1);
}

TEST_F(RangerTest, TheRightButtonJumps)
{
    auto& slider = Make<ozu_Ranger>(k_Slider);
    Click(110, 20, plat::Player::Right);
    // The thumb is centred on the pointer: 110 - 10 - 10 gives place 90 of 180 and value 50. At
    // 105 it is 85, which rounds to 47, and at 209 the place 189 is cut to 180.
    EXPECT_EQ(slider.GetValue().x, 50);
    Click(105, 20, plat::Player::Right); // on the thumb, too
    EXPECT_EQ(slider.GetValue().x, 47);
    Click(209, 20, plat::Player::Right);
    EXPECT_EQ(slider.GetValue().x, 100);
}

// An action may close the window that it was called from.
TEST_F(RangerTest, ARangerMayGoAwayWhileItReports)
{
    const struct
    {
        const char* what;
        // Paging reports at the press, while dragging reports nothing until the pointer moves, so
        // the ranger disappears at different points of the same sequence.
        POINT press, release;
    } k_Cases[] = { { "paging", { 200, 20 }, { 200, 20 } }, { "dragging", { 20, 20 }, { 100, 20 } },
        { "a button", { 215, 20 }, { 215, 20 } } };
    for (const auto& c : k_Cases) {
        auto& ranger
            = Make<ozu_Ranger>("int widthpix 200\nint maxyval 0\nthumb {\nint widthpix 20\nint heightpix 20\n}\n");
        ranger.SetCallback(
            [](ozu_Control* control, i32 event, std::intptr_t) {
                // The ranger is destroyed in the middle of its own method, so that method must not
                // touch its members after the report.
                if (event == ozu_Ranger::k_Changed)
                    delete control;
            },
            nullptr);
        Press(c.press);
        // The pointer goes on moving and lets go after the ranger is gone, which would show up a
        // reference to it that was left behind.
        MoveTo(c.release);
        Release();
        EXPECT_FALSE(IsLive(&ranger)) << c.what;
    }
}
