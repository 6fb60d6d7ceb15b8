/*
 * Runs credit texts through the box and looks at its child controls, one for each line of the
 * current page. Each test writes its text to a file, lets the box load it and then moves time on
 * in tens of milliseconds, so that colours can be foretold step by step. The cases cover the
 * fading, the turn of a page, hiding, the gain and texts that are malformed or empty. A box stops
 * by itself after its last page.
 */
#include "shell/controls/credit_box.h"

#include "support/ui_test.h"

// A step every time ten milliseconds have passed, so a frame each.
class CreditBoxTest : public ControlTest
{
protected:
    CreditBox& Show(const std::string& text, const std::string& attributes = {})
    {
        WriteGameFile("CREDIT.TXT", text);
        auto& box = Make<CreditBox>("int\twidthpix\t300\nint\theightpix\t200\nint\tperiod\t9\n" + attributes);
        // The text is loaded before the box runs, so the first step already finds a page.
        box.SetText("CREDIT", "TXT");
        box.SetRunning(true);
        return box;
    }

    // The line breaks at the end are cut off, so that the tests can name the bare words.
    static std::vector<std::string> GetLines(const CreditBox& box)
    {
        std::vector<std::string> lines;
        for (const ozu_Region* line : box.GetChildren()) {
            std::string text = static_cast<const ozu_Control*>(line)->GetText();
            while (!text.empty() && text.back() == '\n')
                text.pop_back();
            lines.push_back(text);
        }
        return lines;
    }

    static u32 GetColour(const CreditBox& box, i32 line = 0)
    {
        return static_cast<const ozu_Control*>(box.GetChildAt(line))->GetTextStyle().colour;
    }
};

using Lines = std::vector<std::string>;

TEST_F(CreditBoxTest, EachPageFadesInAndOut)
{
    const CreditBox& box = Show("<C:200,100,0><B:1>Title\nname\n<E>end\n<C:300,0,0>next\n");
    std::vector<u32> reds;
    for (i32 step = 0; step < 19; ++step) {
        Run(10);
        EXPECT_EQ(GetLines(box), (Lines { "Title", "name", "end" })) << step;
        // The low byte is red, which climbs by a tenth of 200 in each step. Ten steps up and nine
        // down make 19, and the twentieth turns the page.
        reds.push_back(GetColour(box) & 0xFF);
    }
    EXPECT_EQ(reds,
        (std::vector<u32> { 20, 40, 60, 80, 100, 120, 140, 160, 180, 200, 180, 160, 140, 120, 100, 80, 60, 40, 20 }));
    Run(10);
    EXPECT_EQ(GetLines(box), Lines { "next" });
    EXPECT_EQ(GetColour(box), 0u); // the next page begins in black
    Run(100);
    // Just the low eight bits of 300 are left: 300 - 256 = 44.
    EXPECT_EQ(GetColour(box), 44u);
    Run(120);
    EXPECT_EQ(GetLines(box), Lines {});
    EXPECT_FALSE(box.IsRunning());
}

TEST_F(CreditBoxTest, HiddenItWaits)
{
    CreditBox& box = Show("one\n");
    Run(30);
    const u32 colour = GetColour(box);
    box.HideTree();
    Run(200);
    EXPECT_EQ(GetColour(box), colour);
    box.ShowTree();
    Run(10);
    // It goes on from the colour it had, with no steps made up for the hidden time.
    EXPECT_GT(GetColour(box), colour);
}

TEST_F(CreditBoxTest, TheStepsFollowTheGain)
{
    const struct
    {
        const char* gain;
        i32 steps;
        // The gain acts as a percentage for each step. With 3, 33 steps reach 99 percent, and 255
        // * 99 / 100 gives 252. Gains of 0 and 101 are out of range and take ten steps.
        u32 full; // of 255
    } k_Cases[] = { { "0", 10, 255 }, { "101", 10, 255 }, { "10", 10, 254 }, { "3", 33, 252 }, { "100", 1, 255 } };
    for (const auto& c : k_Cases) {
        CreditBox& box = Show("one\n", std::string("int\tgammainc\t") + c.gain + "\n");
        Run(10 * c.steps);
        EXPECT_EQ(GetColour(box) & 0xFF, c.full) << c.gain;
        // Stopped, as the box of this round stays while the next one is made.
        box.SetRunning(false);
    }
}

TEST_F(CreditBoxTest, NoTextBringsItDown)
{
    std::string many;
    for (i32 i = 0; i < 70; ++i)
        many += std::to_string(i) + "\n";
    const struct
    {
        const char* what;
        std::string text;
        Lines lines;
    } k_Cases[] = {
        { "only the last 64 lines fit", many, {} },
        { "a tag that never ends", "good\n<T:" + std::string(5000, 'x'), { "good", "" } },
        { "a typeface without an end", "<T:" + std::string(5000, 'x') + ">word", { "word" } },
        { "a size that no font has", "<P:2147483647>word", { "word" } },
        { "a tag inside a line is text", "a <B:1>b", { "a <B:1>b" } },
        { "a zero ends the text", std::string("one\0two", 7), { "one" } },
        { "a lone bracket", "<", { "" } },
    };
    for (const auto& c : k_Cases) {
        CreditBox& box = Show(c.text);
        Run(10);
        const Lines lines = GetLines(box);
        if (c.lines.empty()) {
            ASSERT_EQ(lines.size(), 64u) << c.what;
            EXPECT_EQ(lines.back(), "69") << c.what;
        } else {
            EXPECT_EQ(lines, c.lines) << c.what;
        }
        box.SetRunning(false);
    }
    CreditBox& box = Show("");
    Run(20);
    EXPECT_FALSE(box.IsRunning());
}
