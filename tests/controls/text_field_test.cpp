/*
 * Plays clicks, drags and keys into a text field and judges by the text that results. The caret
 * has no getter here: tests type a character, often an asterisk, and see where it lands. MakeField
 * must run before PlaceOf or ClickAt, since it stores the character width and line height with
 * which they turn columns and lines into pixels. Password and caret drawing are checked by pixel
 * colours instead.
 */
#include "controls/text_field.h"

#include "media/text/font.h"
#include "support/ui_test.h"

namespace {

class TextFieldTest : public ControlTest
{
protected:
    ozu_TextField& MakeField(const std::string& attributes = {}, i32 columns = 20, i32 lines = 1)
    {
        // The font is a fixed-width one, so the width of "m" serves for all columns.
        auto& field = Make<ozu_TextField>("string\tfontname\t\"cour.ttf\"\nint\theightpix\t100\n" + attributes);
        m_character = field.GetFont()->GetStringWidth("m");
        m_line = field.GetFont()->GetLineHeight();
        // The size depends on the font, which is known only once the field exists; the height of
        // 100 above is just a start.
        field.Resize(columns * m_character + 2, lines * m_line);
        return field;
    }

    // The middle of a character's left edge.
    POINT PlaceOf(i32 column, i32 line = 0) { return { 10 + column * m_character, 10 + line * m_line + m_line / 2 }; }

    // Columns count from what is on view, not from the start of the text.
    void ClickAt(i32 column, i32 line = 0)
    {
        Run(300); // not a double click
        Click(PlaceOf(column, line).x, PlaceOf(column, line).y);
    }

    // The modifier goes down and is given time to arrive before the first key, and is released
    // after the last one; otherwise the keys would count as plain ones.
    void Tap(const char* modifier, const char* key, i32 times = 1)
    {
        m_player.PressKey(modifier);
        Run(20);
        for (; times > 0; --times)
            TapKey(key);
        m_player.ReleaseKey(modifier);
        Run(20);
    }

    i32 m_character = 0, m_line = 0;
};

} // namespace

TEST_F(TextFieldTest, TypingGoesWhereTheCaretIs)
{
    auto& field = MakeField("string\tfieldtext\t\"one three\"\n");
    Type("x");
    EXPECT_STREQ(field.GetText(), "one three") << "not without the focus";
    // Column 4 is just before the "t" of "three", so "two " fits in between.
    ClickAt(4);
    EXPECT_EQ(g_pFocusControl, &field);
    Type("two ");
    EXPECT_STREQ(field.GetText(), "one two three");

    // Expected texts show where the caret stood. Two words back from the end go from 13 to 8 and
    // then to 4. An asterisk typed over a selection replaces it, which is how the selecting cases
    // show their extent.
    const struct
    {
        const char* what;
        std::function<void()> act;
        const char* text; // afterwards, with an asterisk typed at the caret
    } k_Cases[] = {
        { "home", [&] { TapKey("Home"); }, "*one two three" },
        { "end", [&] { TapKey("End"); }, "one two three*" },
        { "left", [&] { TapKey("Left"); }, "one two thre*e" },
        { "a word back", [&] { Tap("Left Ctrl", "Left", 2); }, "one *two three" },
        { "a word on",
            [&] {
                TapKey("Home");
                Tap("Left Ctrl", "Right");
            },
            "one *two three" },
        { "backspace", [&] { TapKey("Backspace"); }, "one two thre*" },
        { "delete",
            [&] {
                TapKey("Home");
                TapKey("Delete");
            },
            "*ne two three" },
        { "nothing to delete",
            [&] {
                TapKey("Delete");
                TapKey("Home");
                TapKey("Backspace");
            },
            "*one two three" },
        { "select by keys", [&] { Tap("Left Shift", "Left", 5); }, "one two *" },
        { "select by mouse", [&] { Drag(PlaceOf(4), PlaceOf(7)); }, "one * three" },
        { "a word",
            [&] {
                // Without the wait, a click of the case before could be counted with these.
                Run(300);
                // A double click takes the word with the space after it: "two " goes and one space
                // is left. The drag from 4 to 7 above takes "two" alone and leaves both spaces.
                DoubleClick(PlaceOf(5).x, PlaceOf(5).y);
            },
            "one *three" },
    };
    for (const auto& c : k_Cases) {
        SCOPED_TRACE(c.what);
        // Focus stays from the click above, so new text and End are enough to start each case with
        // the caret at the end and nothing selected.
        field.SetText("one two three");
        TapKey("End");
        c.act();
        Type("*");
        EXPECT_STREQ(field.GetText(), c.text);
    }
}

TEST_F(TextFieldTest, EnterReportsASingleLine)
{
    auto& field = MakeField();
    ClickAt(0);
    // Drops reports made so far, so that only those of the typing are compared.
    TakeReports();
    // In a single line Enter sends one report and puts nothing into the text; with several lines
    // it is the reverse.
    Type("ab\ncd");
    EXPECT_EQ(TakeReports(), (Reports { { &field, ozu_TextField::k_Entered, 0 } }));
    EXPECT_STREQ(field.GetText(), "abcd");

    field.SetMultiline(true);
    Type("\ne");
    EXPECT_EQ(TakeReports(), Reports {});
    EXPECT_STREQ(field.GetText(), "abcd\ne");

    // Tab leaves the field and leaves nothing in it.
    TapKey("Tab");
    EXPECT_STREQ(field.GetText(), "abcd\ne");
}

TEST_F(TextFieldTest, ALongLineScrollsWithTheCaret)
{
    auto& field = MakeField({}, 5);
    ClickAt(0);
    Type("abcdefgh"); // defgh is on view
    // Five columns show "defgh", so column 0 on view is index 3 of the text.
    ClickAt(0);
    Type("*");
    EXPECT_STREQ(field.GetText(), "abc*defgh");
    TapKey("Home");
    // Home has scrolled back to the start, so column and index agree again.
    ClickAt(2);
    Type("*");
    EXPECT_STREQ(field.GetText(), "ab*c*defgh");

    // A drag beyond the edge reaches what is not on view.
    TapKey("End");
    // Waits before pressing, so that the press does not pair with the last click.
    m_player.MoveTo(PlaceOf(5));
    Run(300);
    m_player.Press();
    for (i32 i = 0; i < 10; ++i) {
        // Switches between x = 2 and x = 3, both left of the field's edge at 10, so that every
        // step is a movement and the selection can go on growing.
        m_player.MoveTo({ 2 + i % 2, PlaceOf(0).y });
        Run(20);
    }
    m_player.Release();
    Run(20);
    Type("x");
    // The letter replaced everything, so the drag had selected back to the very start.
    EXPECT_STREQ(field.GetText(), "x");
    EXPECT_EQ(g_pEngagedControl, nullptr);
}

TEST_F(TextFieldTest, SeveralLinesWrapAndScroll)
{
    // Eight columns break this into "one two ", "three" and "four", of which two lines are on
    // view.
    auto& field = MakeField("bool\tmultiline\tTRUE\nstring\tfieldtext\t\"one two three\\nfour\"\n", 8, 2);
    ClickAt(1, 1); // one two / three / four
    Type("*");
    EXPECT_STREQ(field.GetText(), "one two t*hree\nfour");
    // The caret is after "t*", at column 2, and keeps that column in the line above: "on" and then
    // the asterisk.
    TapKey("Up");
    Type("*");
    EXPECT_STREQ(field.GetText(), "on*e two t*hree\nfour");
    TapKey("Down");
    TapKey("Down");
    TapKey("Home");
    Type("*");
    EXPECT_STREQ(field.GetText(), "on*e two t*hree\n*four");
    // Column 7 is past the six characters of "t*hree", so the caret goes to the end of that line,
    // before its newline.
    ClickAt(7, 0); // the second line has become the first one on view
    Type("*");
    EXPECT_STREQ(field.GetText(), "on*e two t*hree*\n*four");
}

TEST_F(TextFieldTest, APasswordIsNotForOthersToSee)
{
    auto& field = MakeField("bool\tpassword\tTRUE\nstring\tfieldtext\t\"a b\"\n");
    const auto look = [&] {
        Run(20);
        std::vector<u32> pixels;
        for (i32 y = 0; y < field.GetHeight(); ++y) {
            for (i32 x = 0; x < field.GetWidth(); ++x)
                pixels.push_back(ColorAt(field.GetX() + x, field.GetY() + y));
        }
        return pixels;
    };
    // Both texts have three characters, so masked they must look alike, the space included. The
    // field has no focus, so no caret disturbs the pixels.
    const auto masked = look();
    field.SetText("xyz");
    EXPECT_EQ(look(), masked);
    // SetPassword gives back the setting before the call.
    EXPECT_TRUE(field.SetPassword(false));
    const auto plain = look();
    EXPECT_NE(plain, masked);
    EXPECT_FALSE(field.SetPassword(true));
    EXPECT_EQ(look(), masked);
}

TEST_F(TextFieldTest, TheCaretBlinksWhileTheFieldHasTheFocus)
{
    auto& field = MakeField();
    // In an empty field the caret stands at the left edge, where a black pixel gives it away.
    const auto hasCaret = [&] { return ColorAt(field.GetX(), field.GetY() + 2) == 0; };
    Run(20);
    EXPECT_FALSE(hasCaret());
    field.TakeFocus();
    std::string phases;
    for (i32 i = 0; i < 8; ++i) {
        Run(250);
        phases += hasCaret() ? '|' : '.';
    }
    // Samples are 250 ms apart, so two with and two without mean half a second each.
    EXPECT_EQ(phases, "||..||..");
    field.TakeFocus();
    field.DropFocus();
    Run(20);
    EXPECT_FALSE(hasCaret());
}

TEST_F(TextFieldTest, ItsHeightIsOneOfWholeLines)
{
    const auto make = [&](i32 height) -> ozu_TextField& {
        return New<ozu_TextField>(ozu_UniqueId(), 0, 0, 50, height, "text", nullptr, nullptr);
    };
    const i32 line = make(100).GetFont()->GetLineHeight();
    // Two pixels over three lines are cut off; one pixel short of a line leaves no line at all.
    EXPECT_EQ(make(3 * line + 2).GetHeight(), 3 * line);
    EXPECT_EQ(make(line - 1).GetHeight(), 0);
}
