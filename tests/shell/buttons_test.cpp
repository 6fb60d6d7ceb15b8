// The shell's own buttons, switches and labels.
#include "shell/controls/color_switch.h"
#include "shell/controls/color_text_button.h"
#include "shell/controls/drag_button.h"
#include "shell/controls/frame_cycle_control.h"
#include "shell/controls/labeled_ranger.h"
#include "shell/controls/text_bg_static.h"
#include "shell/controls/value_spinner.h"

#include "support/ui_test.h"

// Only red is given, and the tests compare the whole colour with that number, so green and blue
// count as zero: Colour("color0", 5) is drawn as 5.
static std::string Colour(const char* name, i32 red)
{
    return std::string(name) + " {\nint\tfontcolorred\t" + std::to_string(red) + "\n}\n";
}

class ShellButtonTest : public ControlTest
{
protected:
    // Takes the reports gathered since the last call and keeps just event and data, so that a
    // whole sequence can be compared at once. A call whose result is dropped clears what came
    // before.
    std::vector<std::pair<i32, std::intptr_t>> TakeEvents()
    {
        std::vector<std::pair<i32, std::intptr_t>> events;
        for (const Report& act : TakeActs())
            events.emplace_back(act.event, act.data);
        return events;
    }

    // What the control looks like when it is drawn now.
    u32 DrawnColour(ozu_Control& control)
    {
        // The style is read after a draw, so that a state changed just now, as by Enable(false),
        // shows without a frame in between.
        control.DrawTree({});
        return control.GetTextStyle().colour;
    }
};

using Events = std::vector<std::pair<i32, std::intptr_t>>;

TEST_F(ShellButtonTest, TheTextFollowsTheState)
{
    // A different number for each state tells which block was used: 1 at rest, 2 under the
    // pointer, 3 pressed, 4 disabled.
    auto& button = Make<ColorTextButton>(
        Colour("color0", 1) + Colour("activecolor0", 2) + Colour("color1", 3) + Colour("disabledcolor0", 4));
    // With no colour but the first, even the disabled state falls back to it.
    auto& plain = Make<ColorTextButton>("int\typix\t100\n" + Colour("color0", 9));
    EXPECT_EQ(DrawnColour(button), 1u);
    m_player.MoveTo({ 20, 20 });
    Run(20);
    EXPECT_EQ(DrawnColour(button), 2u);
    m_player.Press();
    Run(20);
    EXPECT_EQ(DrawnColour(button), 3u);
    button.Enable(false);
    plain.Enable(false);
    EXPECT_EQ(DrawnColour(button), 4u);
    EXPECT_EQ(DrawnColour(plain), 9u);

    // Without any colour block there is no button at all: the pointer is null and the result is
    // -1.
    i32 result = result::k_Ok;
    AddLayout("colourless {\nint\twidthpix\t10\n}\n");
    EXPECT_EQ(::Make<ColorTextButton>(&result, ozu_UniqueId(), "colourless", nullptr, nullptr), nullptr);
    EXPECT_EQ(result, -1);
}

TEST_F(ShellButtonTest, ASwitchOfThreeStatesHasTwoColours)
{
    // The state is not the number of the colour: states 0 and 1 both take color0, and only state 2
    // takes color1.
    auto& colours = Make<ColorSwitch>("int\tnumstates\t3\n" + Colour("color0", 5) + Colour("color1", 6));
    for (const auto& [state, colour] : { std::pair { 0, 5u }, { 1, 5u }, { 2, 6u } }) {
        colours.SetState(state);
        EXPECT_EQ(DrawnColour(colours), colour) << state;
    }
}

TEST_F(ShellButtonTest, ALongNameEndsBeforeTheArrowOfItsKey)
{
    // The name is far too long for either button, and its colour is not zero, so that any written
    // pixel differs from the empty ground.
    const std::string look
        = "string\tjust\t\"left\"\nstring\ttext\t\"WWWWWWWWWWWWWWWWWWWWWWWWWWWWWWW\"\n" + Colour("color0", 248);
    Make<DragButton>("int\ttextareawidth\t60\n" + look);
    Make<DragButton>("int\typix\t100\n" + look);
    Run(20);
    // Searches a strip 20 pixels high, column by column. With left 60, pixel 45 is in column 60 +
    // 45 / 20 = 62, in row 5 from the top.
    const auto isWritten = [&](i32 left, i32 right, i32 top) {
        for (i32 at = 0; at < (right - left) * 20; ++at) {
            if (ColorAt(left + at / 20, top + at % 20) != 0)
                return true;
        }
        return false;
    };
    // The letters must come close to the end of their area and not cross it, so both sides of the
    // edge are looked at.
    EXPECT_TRUE(isWritten(60, 70, 10));
    EXPECT_FALSE(isWritten(70, 400, 10));
    EXPECT_TRUE(isWritten(100, 110, 100)); // it has no arrow
    EXPECT_FALSE(isWritten(110, 400, 100));
}

TEST_F(ShellButtonTest, ADragButtonTellsLongDoubleAndRightPresses)
{
    Make<DragButton>(Colour("color0", 1));
    m_player.MoveTo({ 20, 20 });
    Run(20);
    TakeEvents();
    m_player.Press();
    // The first repeat takes 500 ms and the others 60 ms each, so 920 ms are enough for the press
    // and seven repeats.
    Run(500 + 7 * 60);
    m_player.Release();
    Run(300);
    const Events held = TakeEvents();
    ASSERT_GE(held.size(), 9u);
    // Just the first nine are compared, since one more repeat may come before the release. The
    // data of event 1 counts the repeats, and event 6 comes once, between the sixth and the
    // seventh.
    EXPECT_EQ((Events { held.begin(), held.begin() + 9 }),
        (Events { { 1, 0 }, { 1, 1 }, { 1, 2 }, { 1, 3 }, { 1, 4 }, { 1, 5 }, { 1, 6 }, { 6, 0 }, { 1, 7 } }));
    EXPECT_EQ(held.back(), (Events::value_type { 3, 0 }));

    DoubleClick(20, 20);
    // The second press of the pair reports 5 in place of 1, while both releases report 3.
    EXPECT_EQ(TakeEvents(), (Events { { 1, 0 }, { 3, 0 }, { 5, 0 }, { 3, 0 } }));
    Run(300);
    Click(20, 20, plat::Player::Right);
    EXPECT_EQ(TakeEvents(), (Events { { 7, 0 }, { 9, 0 } }));
}

TEST_F(ShellButtonTest, ASpinnerGoesRound)
{
    const std::string range = "int\tminval\t0\nint\tmaxval\t3\nint\tval\t2\n";
    auto& numbers = Make<ValueSpinner>(range + "string\ttext\t\"none\"\n");
    // Steps of two from 2 would reach 4, above the maximum of 3, so the click leads back to 0.
    auto& steps = Make<ValueSpinner>(range + "int\typix\t40\nint\tincval\t2\n");
    auto& words = Make<ValueSpinner>(range
        + "int\typix\t70\nstringtable "
          "{\nint\tnumstrings\t4\nstring\tstring0\t\"easy\"\nstring\tstring3\t\"hard\"\n}\n");
    EXPECT_STREQ(numbers.GetText(), "2");
    EXPECT_STREQ(words.GetText(), "2"); // a word comes with the first change
    Click(20, 20);
    EXPECT_STREQ(numbers.GetText(), "3");
    Click(20, 20);
    EXPECT_STREQ(numbers.GetText(), "none");
    Click(20, 50);
    EXPECT_EQ(steps.GetValue(), 0); // 4 is beyond the end
    Click(20, 80);
    EXPECT_STREQ(words.GetText(), "hard");

    // A refused call returns 5. The order matters: the new minimum of 2 lifts the value to 2, and
    // only then is a maximum of 1 below the minimum.
    EXPECT_EQ(numbers.SetValue(4), 5);
    EXPECT_EQ(numbers.SetMinValue(2), 0);
    EXPECT_EQ(numbers.GetValue(), 2);
    EXPECT_EQ(numbers.SetMaxValue(1), 5);
    EXPECT_EQ(numbers.SetIncValue(-1), 5);
}

TEST_F(ShellButtonTest, ABlinkingButtonShowsEveryPictureOnce)
{
    WritePicture("0.tga", 100, 20, 0xFF800000);
    WritePicture("1.tga", 100, 20, 0xFF008000);
    WritePicture("2.tga", 100, 20, 0xFF000080);
    auto& button = Make<FrameCycleControl>(
        "int\tperiod\t100\nstring\timage0\t\"0.tga\"\nstring\timage1\t\"1.tga\"\nstring\timage2\t\"2.tga\"\n");
    // Three periods pass without a change, as the button is not running yet.
    Run(300);
    EXPECT_EQ(ColorAt(50, 20), 0x800000u);
    button.SetRunning(true);
    std::vector<u32> seen;
    for (u32 i = 0; i < 40; ++i) {
        Run(10);
        // A colour is noted only when it differs from the last one, so the 40 looks shrink to the
        // order of the pictures.
        if (seen.empty() || ColorAt(50, 20) != seen.back())
            seen.push_back(ColorAt(50, 20));
    }
    // The run begins with the last picture and then goes on from the first. The 400 ms hold four
    // periods, which brings the last one back.
    EXPECT_EQ(seen, (std::vector<u32> { 0x000080, 0x800000, 0x008000, 0x000080 }));
    button.SetRunning(false);
    Run(20);
    EXPECT_EQ(ColorAt(50, 20), 0x800000u);
}

TEST_F(ShellButtonTest, ALabelHasAGroundOfItsOwnAndNoPicture)
{
    WritePicture("ground.tga", 100, 20, 0xFF800000);
    const std::string picture = "string\timage0\t\"ground.tga\"\n";
    Make<TextBgStatic>(picture);
    Make<TextBgStatic>(picture
        + "int\typix\t40\nbool\tusetextbg\ttrue\nint\ttextbgred\t0\nint\ttextbggreen\t128\nint\ttextbgblue\t0\n");
    Make<TextBgStatic>("int\typix\t70\nbool\tusetextbg\ttrue\nint\ttextbgred\t255\nint\ttextbggreen\t255\n");
    Run(20);
    // The first label names a picture, yet nothing of it is drawn.
    EXPECT_EQ(ColorAt(50, 20), 0u);
    EXPECT_EQ(ColorAt(50, 50), 0x008000u);
    EXPECT_EQ(ColorAt(50, 80), 0u); // half a colour is none
}

TEST_F(ShellButtonTest, ASliderHasALabelForEachPosition)
{
    // A label is known by its place, with its top at the lower edge of the slider. Middles are
    // compared, so that the label with a width of its own must still be centred.
    const auto findLabels = [](const ozu_Region& slider) {
        std::vector<i32> middles;
        for (const ozu_Region* child : slider.GetChildren()) {
            if (child->GetY() == slider.GetHeight())
                middles.push_back(child->GetX() + child->GetWidth() / 2);
        }
        return middles;
    };
    const std::string slider = "string\ttype\t\"slider\"\nstring\torientation\t\"horizontal\"\nint\twidthpix\t202\n"
                               "int\tminxval\t0\nint\tmaxxval\t";
    // Positions 0 to 4 need five labels, 50 pixels apart.
    EXPECT_EQ(findLabels(Make<LabeledRanger>(slider + "4\nvaluestatic1 {\nint\twidthpix\t20\n}\n")),
        (std::vector<i32> { 0, 50, 100, 150, 200 }));
    // A single position has no distance to divide, and its label stands at half the width, 202 / 2
    // = 101.
    EXPECT_EQ(findLabels(Make<LabeledRanger>(slider + "0\nint\typix\t100\n")), std::vector<i32> { 101 });
}
