/*
 * Fills text boxes and reads back the rows, styles, scroll position and pixels that come of it. A
 * test makes its box first, appends text and then looks at rows by index, which run from 0 in the
 * order of the text. Rows, and the colour of an added piece, carry over to later appends, so tests
 * that compare whole contents start with a new box or with SetText.
 */
#include "controls/text_box.h"

#include "controls/ranger.h"
#include "controls/static.h"
#include "media/text/font.h"
#include "support/rows.h"
#include "support/ui_test.h"

namespace {

using Lines = std::vector<std::string>;

class TextBoxTest : public ControlTest
{
protected:
    // 100 x 100 at (10, 10).
    ozu_TextBox& MakeBox(const std::string& attributes = {})
    {
        // Attributes are one per line, so extra ones need their own newline at the end.
        return Make<ozu_TextBox>("int heightpix 100\nint maxlength 2000\n" + attributes);
    }

    // The row must exist, because the item is used without a check.
    static const ozu_TextBase::Style& GetStyle(const ozu_TextBox& box, i32 row)
    {
        return box.GetItem(row)->GetTextStyle();
    }

    // Red is in the lowest byte; a green of 255 therefore reads 0x00FF00 further down.
    static constexpr u32 k_Red = 0x0000FF;
};

} // namespace

TEST_F(TextBoxTest, TextIsBrokenIntoRows)
{
    // A row keeps the space or newline that it was broken after, so the rows joined give the text
    // again. Empty text still makes a row, of one space. Tags at the start of a line are taken
    // out, known or not, while one further on stays as text. A "<" that is not closed takes the
    // rest with it: "<3" leaves an empty row.
    const struct
    {
        const char* text;
        Lines rows;
    } k_Cases[] = {
        { "Ready", { "Ready" } },
        { "", { " " } },
        { "One\nTwo\n\nThree", { "One\n", "Two\n", "\n", "Three" } },
        { "All vehicles return to the base", { "All vehicles ", "return to the ", "base" } },
        { "<B:1>First\nSecond", { "First\n", "Second" } },
        { "<I:1>a</I>b", { "a</I>b" } },
        { "<unknown>a < b", { "a < b" } },
        { "<3", { "" } },
    };
    for (const auto& c : k_Cases) {
        auto& box = MakeBox();
        EXPECT_EQ(box.AppendText(c.text), result::k_Ok);
        EXPECT_EQ(GetRowTexts(box), c.rows) << c.text;
    }
    EXPECT_EQ(MakeBox().AddText(nullptr, 0, 0, 0), result::k_Missing);

    // In words of other players a "<" is one of their letters, also where a row begins.
    auto& plain = MakeBox();
    // With tags off, the "<3" that gave an empty row above is kept whole.
    plain.SetTagged(false);
    plain.AppendText("Return\n<3\n<B:1>");
    EXPECT_EQ(GetRowTexts(plain), (Lines { "Return\n", "<3\n", "<B:1>" }));

    // No row is lost, however long the words are.
    const std::string word(600, 'i');
    // The widths are a usual one, one too narrow for words and one so wide that the limit of 256
    // characters matters: 600 letters need at least three rows, as 600 / 256 is more than 2.
    for (const char* width : { "int itemwidth 100\n", "int itemwidth 2\n", "int itemwidth 5000\n" }) {
        auto& box = MakeBox(width);
        box.AppendText((word + " end").c_str());
        std::string all;
        for (const std::string& line : GetRowTexts(box)) {
            EXPECT_LE(line.size(), 256u);
            all += line;
        }
        EXPECT_EQ(all, word + " end") << width;
    }
}

TEST_F(TextBoxTest, PiecesAndTagsDecideHowRowsLook)
{
    auto& box = MakeBox("int fontcolorgreen 255\nint fontsize 12\n");
    box.AppendText("usual");
    // Makes three rows, italic through the last argument. Bold and size 14 come from the tags,
    // hold across the newline and end at the closing tags, whose letter case does not matter. The
    // next append begins a row of its own, keeps the red, but is no longer italic.
    box.AddText("<b:1><P:14>First\nSecond\n</B></p>Third", k_Red, 0, 1);
    box.AppendText("after");
    const struct
    {
        u32 colour, size;
        i32 bold, italic;
    } k_Rows[] = {
        { 0x00FF00, 12, 0, 0 },
        { k_Red, 14, 1, 1 },
        { k_Red, 14, 1, 1 },
        { k_Red, 12, 0, 1 },
        { k_Red, 12, 0, 0 },
    };
    for (i32 row = 0; row < 5; ++row) {
        const ozu_TextBase::Style& style = GetStyle(box, row);
        EXPECT_EQ(style.colour, k_Rows[row].colour) << row;
        EXPECT_EQ(style.fontSize, k_Rows[row].size) << row;
        EXPECT_EQ(style.bold, k_Rows[row].bold) << row;
        EXPECT_EQ(style.italic, k_Rows[row].italic) << row;
    }

    box.SetText("One\nTwo");
    EXPECT_EQ(GetRowTexts(box), (Lines { "One\n", "Two" }));
    const i32 height = box.GetRowHeight();
    // A new size lays out the text that is already there, so the rows must come back with the same
    // breaks.
    box.SetFontSize(24);
    EXPECT_EQ(GetRowTexts(box), (Lines { "One\n", "Two" }));
    EXPECT_EQ(GetStyle(box, 1).fontSize, 24u);
    EXPECT_GT(box.GetRowHeight(), height * 3 / 2);
    box.SetFontName("ariali.ttf");
    EXPECT_EQ(GetStyle(box, 0).fontName, "ariali.ttf");
}

// Chat lines come from other players.
TEST_F(TextBoxTest, HostileTagsChangeNothing)
{
    auto& box = MakeBox("int itemwidth 5000\n");
    const std::string usual = box.GetTextStyle().fontName;
    // Font names with a path, a bar, a newline or 1000 letters are refused, as are sizes such as
    // 0, -5, 129 and one too large for 64 bits. The last ones are tags without a value or without
    // an end.
    const std::string k_Tags[] = { "<T:missing.ttf>", "<T:" + std::string(1000, 'x') + '>', "<T:c:\\secret.ttf>",
        "<T:\\\\server\\font.ttf>", "<T:../../etc/passwd>", "<T:a|99|1|1>", "<T:>", "<T:a\nb>", "<P:0>", "<P:-5>",
        "<P:129>", "<P:99999999999999999999>", "<P:x>", "<P>", "<>", "</>", "</", "<", "<<<<", "<B>", "<B:>" };
    for (const std::string& tag : k_Tags) {
        // The count before the append is the index of the first new row. That holds only while no
        // old rows are dropped; the tags here make far fewer than the 200 rows a box keeps.
        const i32 row = box.GetRowCount();
        box.AppendText((tag + "text").c_str());
        const ozu_TextBase::Style& style = GetStyle(box, row);
        EXPECT_EQ(style.fontName, usual) << tag;
        EXPECT_EQ(style.fontSize, box.GetTextStyle().fontSize) << tag;
        EXPECT_EQ(style.bold, 0) << tag;
    }

    // All characters, in every place of a tag.
    for (i32 c = 1; c < 256; ++c) {
        // Starts at 1 because a zero would end the C string. Nothing is compared here: the test
        // passes if the box takes all 510 texts and then runs on with them.
        const std::string character(3, static_cast<char>(c));
        box.AppendText(("<T:" + character + ">text<" + character).c_str());
        box.AppendText(('<' + character + ":1>" + character).c_str());
    }
    Run(20);
}

TEST_F(TextBoxTest, OldRowsLeaveAndTheViewStaysWhereItIs)
{
    auto& box = MakeBox();
    const ozu_Ranger& ranger = box.GetVerticalRanger();
    for (i32 i = 0; i < 250; ++i) {
        box.AppendText(("Line " + std::to_string(i) + '\n').c_str());
        // A view at the bottom follows the text, so its value equals the maximum after each
        // append.
        EXPECT_EQ(ranger.GetValue().y, ranger.GetMaxValue().y);
    }
    const Lines lines = GetRowTexts(box);
    // Of 250 lines the last 200 stay, which makes number 50 the first.
    EXPECT_EQ(lines.size(), 200u);
    EXPECT_EQ(lines.front(), "Line 50\n");
    EXPECT_EQ(lines.back(), "Line 249\n");

    // Once scrolled away from the bottom, the view must not be pulled down by new text.
    box.GetVerticalRanger().SetValue(0, 100);
    box.AppendText("Line 250\n");
    EXPECT_EQ(ranger.GetValue().y, 100);

    // What is laid out again is the newest text.
    EXPECT_LE(box.GetTextLength(), 2000u);
    box.SetFontSize(10);
    EXPECT_EQ(GetRowTexts(box).back(), "Line 250\n");
    EXPECT_EQ(GetRowTexts(box).front().substr(0, 5), "Line ");
}

TEST_F(TextBoxTest, LinesStayApartInAnotherFont)
{
    auto& box = MakeBox("int fontsize 9\n");
    box.AppendText("One\nTwo\n");
    box.SetFontName("times.ttf");
    box.SetFontSize(24);
    box.SetFontName("arial.ttf");
    const auto& row = *box.GetItem(0);
    // Rows placed for the 9 point font would overlap at size 24, so their distance is compared
    // with the line height of the font now in use.
    EXPECT_GE(box.GetItem(1)->GetY() - row.GetY(), box.GetFont()->GetLineHeight());
}

TEST_F(TextBoxTest, APlayerOnlyReads)
{
    auto& box = MakeBox();
    box.SetText("One\nTwo\nThree");
    Run(20);
    const u32 ground = ColorAt(12, 12);
    // The box starts at y = 10, so this is five pixels into the second row, which the report names
    // as 1.
    DoubleClick(50, 10 + box.GetRowHeight() + 5);
    EXPECT_TRUE(box.GetSelection().IsEmpty());
    EXPECT_EQ(ColorAt(12, 12 + box.GetRowHeight()), ground);
    EXPECT_EQ(TakeActs(), (Reports { { &box, ozu_ListBox::k_DoubleClicked, 1 } }));
}
