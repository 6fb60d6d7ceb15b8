/*
 * Checks how tagged text becomes placed runs, how its length is limited and how the scroll bar
 * follows its height. Box opens up the runs of the real control, and HyperTextTest sizes it in
 * characters and lines, so that expectations do not depend on pixels. The last test feeds it
 * random pieces in random sizes.
 */
#include "controls/hyper_text_box.h"

#include "controls/ranger.h"
#include "media/text/font.h"
#include "support/ui_test.h"

#include <random>

namespace {

// Opens what the tests look at.
class Box : public ozu_HyperTextBox
{
public:
    using ozu_HyperTextBox::ozu_HyperTextBox;

    // "text@x,y" of all runs, y in lines, x in characters.
    std::string Describe()
    {
        std::string all;
        for (Run& run : m_runs) {
            // Dividing by the width of one letter gives a column only because the tests use a font
            // whose characters are all equally wide.
            const i32 width = run.font->GetStringWidth("m"), height = run.font->GetLineHeight();
            all += (all.empty() ? "" : " | ") + std::string(run.text.GetText()) + '@' + std::to_string(run.x / width)
                + ',' + std::to_string(run.y / height);
        }
        return all;
    }

    const auto& GetRuns() const { return m_runs; }
};

class HyperTextTest : public ControlTest
{
protected:
    // Ten characters wide, three lines high.
    Box& MakeBox(const std::string& attributes = {})
    {
        Box& box = Make<Box>("string\tfontname\t\"cour.ttf\"\n" + attributes);
        m_character = box.GetFont()->GetStringWidth("m");
        m_line = box.GetFont()->GetLineHeight();
        // The size can be set only now, because the units come from the font that the box has
        // loaded.
        box.Resize(10 * m_character, 3 * m_line);
        return box;
    }

    i32 m_character = 0, m_line = 0;
};

} // namespace

TEST_F(HyperTextTest, TextIsBrokenIntoLines)
{
    // A blank at the end of a line may hang over the edge: "three four " has 11 characters, but
    // its words fill just 10. A word longer than the line is not cut and runs over. A new run
    // starts with each line and each change of style.
    const struct
    {
        const char* text;
        const char* runs;
    } k_Cases[] = {
        { "", "" },
        { "one two", "one two@0,0" },
        { "one <b:1>two<b:0> go", "one @0,0 | two@4,0 |  go@7,0" },
        { "one two three", "one two @0,0 | three@0,1" },
        { "one\ntwo\n\nthree", "one\n@0,0 | two\n@0,1 | \n@0,2 | three@0,3" },
        { "12345678901234 next", "12345678901234 @0,0 | next@0,1" },
        { "12345678901234<b:1>next", "12345678901234@0,0 | next@0,1" },
        { "one two <b:1>three", "one two @0,0 | three@0,1" },
        // The word behind a tag moves to the next line whole, whatever follows it.
        { "one two <b:1>three four five", "one two @0,0 | three four @0,1 | five@0,2" },
        { "exactly 10<b:1>on", "exactly 10@0,0 | on@0,1" },
    };
    Box& box = MakeBox();
    for (const auto& c : k_Cases) {
        EXPECT_EQ(box.SetHyperText(c.text), 0) << c.text;
        EXPECT_EQ(box.Describe(), c.runs) << c.text;
    }
}

TEST_F(HyperTextTest, TagsSetTheStyleOfWhatFollows)
{
    Box& box = MakeBox();
    // Colours are given as red, green, blue and stored with red in the lowest byte. Only the low
    // eight bits of a number count, so 257 becomes 1 and the result is 0x0301FF.
    EXPECT_EQ(box.SetHyperText("<b:1><i:1><u:2><s:1><p:16><c:255,257,3><h:1,2,3><t:arial.ttf>x<b:0>y"), 0);
    const ozu_TextBase::Style& x = box.GetRuns()[0].text.GetTextStyle();
    EXPECT_EQ(std::tie(x.bold, x.italic, x.underline, x.shadow, x.fontSize), std::make_tuple(1, 1, 2, true, 16u));
    EXPECT_EQ(x.colour, 0x0301FFu);
    EXPECT_EQ(x.shadowColour, 0x030201u);
    EXPECT_EQ(x.fontName, "arial.ttf");
    EXPECT_EQ(box.GetRuns()[1].text.GetTextStyle().bold, 0);

    // What comes later goes on in the same style, on the same line.
    EXPECT_EQ(box.AppendText("z"), 0);
    EXPECT_EQ(box.GetRuns()[2].y, 0);
    EXPECT_EQ(box.GetRuns()[2].text.GetTextStyle().colour, x.colour);

    // A font that nobody has leaves the text readable.
    box.SetHyperText("<t:nobody.ttf><p:-3>x");
    ASSERT_NE(box.GetRuns()[0].font, nullptr);
    // The size of -3 does no harm either: the run is as high as a line in the font of the box.
    EXPECT_EQ(box.GetRuns()[0].height, m_line);

    // An unknown letter, an empty tag and tags without an end all report an error and leave no
    // run.
    for (const char* text : { "<z:1>x", "<", "<b:1", "<>", "<t:" }) {
        EXPECT_EQ(box.SetHyperText(text), result::k_Missing) << text;
        EXPECT_TRUE(box.GetRuns().empty()) << text;
    }
    EXPECT_EQ(box.SetHyperText("a<3 b"), result::k_Missing);
    // What stands before the broken tag is kept, here the "a".
    EXPECT_EQ(box.GetRuns().size(), 1u);
    EXPECT_EQ(box.SetHyperText(nullptr), result::k_Missing);
    // Null is refused and leaves the last text in place, which is returned as written, with its
    // broken tag.
    EXPECT_EQ(box.GetHyperText(), "a<3 b");
}

TEST_F(HyperTextTest, TheTextIsCutToItsGreatestLength)
{
    Box& box = MakeBox("string\thypertext\t\"123456789\"\nint\thypermaxlength\t6\n");
    EXPECT_EQ(box.Describe(), "123456@0,0");
    box.AppendText("7");
    EXPECT_EQ(box.Describe(), "123456@0,0");
    box.SetHyperText("ab");
    // Two characters are there and the limit is six, so four of these six still fit.
    box.AppendText("cdefgh");
    EXPECT_EQ(box.Describe(), "ab@0,0 | cdef@2,0");

    // The limit counts the characters of tags too, and may cut through the middle of one.
    ozu_HyperText plain("one <b:1>\ntwo", 7);
    EXPECT_EQ(plain.GetHyperText(), "one <b:");
}

TEST_F(HyperTextTest, AScrollBarMovesWhatIsTooHigh)
{
    Box& box = MakeBox();
    ozu_Ranger& ranger = box.GetRanger();
    // Three lines fill the box exactly, which does not yet call for a scroll bar.
    box.SetHyperText("a\nb\nc");
    EXPECT_TRUE(ranger.IsHidden());
    box.AppendText("\nd\ne");
    EXPECT_FALSE(ranger.IsHidden());
    // Five lines in a box of three leave two to scroll, and a page is the height of the box.
    EXPECT_EQ(ranger.GetMaxValue().y, 2 * m_line);
    EXPECT_EQ(ranger.GetPageValue().y, 3 * m_line);
    EXPECT_EQ(ranger.GetX(), box.GetWidth());

    // The first line has gone, and no part of it shows at the edge.
    const auto hasInk = [&](i32 top, i32 bottom) {
        for (i32 y = top; y < bottom; ++y) {
            for (i32 x = 0; x < m_character; ++x) {
                if (ColorAt(box.GetX() + x, y) != 0)
                    return true;
            }
        }
        return false;
    };
    const i32 top = box.GetY();
    box.SetHyperText("M\n\n\nM\n");
    Run(20);
    EXPECT_TRUE(hasInk(top, top + m_line));
    ranger.SetValue(0, m_line);
    Run(20);
    // Starts at the top of the screen and not of the box, so that ink spilled above the box is
    // found as well.
    EXPECT_FALSE(hasInk(0, top + 2 * m_line));
    EXPECT_TRUE(hasInk(top + 2 * m_line, top + 3 * m_line));

    box.HideTree();
    box.SetHyperText("a");
    // Showing the whole tree must not bring back the scroll bar, as the text set while it was
    // hidden fits.
    box.ShowTree();
    EXPECT_TRUE(ranger.IsHidden());
    EXPECT_FALSE(MakeBox("bool\talwaysranger\tTRUE\n").GetRanger().IsHidden());
}

TEST_F(HyperTextTest, NoTextIsTooOddForABoxOfAnySize)
{
    Box& box = MakeBox();
    // A fixed seed gives the same texts and sizes on each run.
    std::minstd_rand random(1);
    const std::string_view pieces[]
        = { "<b:1>", "<p:99999999999>", "<c:,>", "<t:>", "<", ">", " ", "\n", "\t", "a", "words" };
    for (i32 round = 0; round < 200; ++round) {
        std::string text;
        for (i32 i = 0; i < 12; ++i)
            text += pieces[random() % std::size(pieces)];
        box.SetHyperText(text.c_str());
        // From 0 to 39 pixels, so the box may have no room for a single character or no size at
        // all.
        box.Resize(static_cast<i32>(random() % 40), static_cast<i32>(random() % 40));
        box.AppendText(text.c_str());
        // The scroll position must stay within the content when the text or the box shrinks, and
        // be 0 when everything fits.
        EXPECT_LE(box.GetRanger().GetValue().y, std::max(box.GetContentHeight() - box.GetHeight(), 0)) << text;
    }
    Run(20);
}
