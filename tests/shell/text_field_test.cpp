#include "shell/controls/shell_text_field.h"

#include "support/ui_test.h"

class ShellTextFieldTest : public ControlTest
{
protected:
    // Rows of pixels in the field that are lit to the right of its text.
    i32 CountLit(i32 left, i32 right)
    {
        i32 lit = 0;
        for (i32 y = 10; y < 30; ++y) {
            for (i32 x = left; x < right; ++x)
                lit += ColorAt(x, y) != 0;
        }
        return lit;
    }
};

TEST_F(ShellTextFieldTest, TypingAddsAndRemovesAtTheEnd)
{
    auto& field = Make<ShellTextField>("int\ttextfieldlength\t6\n");
    Type("lost");
    EXPECT_EQ(field.GetValue(), ""); // it has no focus yet
    Click(50, 20);
    Type("A\xE9n a");
    EXPECT_EQ(field.GetValue(), "An a"); // only what every font and file has
    Type("bcd");
    EXPECT_EQ(field.GetValue(), "An ab"); // typing stops one short
    TapKey("Backspace");
    EXPECT_EQ(field.GetValue(), "An a");
    EXPECT_EQ(TakeReports().back().event, ozu_Control::k_Activation);
    TapKey("Enter");
    EXPECT_EQ(TakeReports(), (Reports { { &field, ShellTextField::k_Entered, 0 } }));

    field.SetText("123456789");
    EXPECT_EQ(field.GetValue(), "123456");
    field.SetText(nullptr);
    EXPECT_EQ(field.GetValue(), "123456");
    field.SetNumber(-42);
    EXPECT_STREQ(field.GetText(), "-42");
}

TEST_F(ShellTextFieldTest, ALongTextShowsItsEndWhileItIsWritten)
{
    auto& field = Make<ShellTextField>("int\txpix\t100\nstring\tjust\t\"left\"\n");
    const i32 left = field.GetX(), right = left + field.GetWidth();
    const std::string text = "a line that goes on and on until it ends" + std::string(40, ' ');
    Click(left + 50, 20);
    Type(text);
    Run(20);
    EXPECT_EQ(field.GetText(), text); // whoever reads it gets all of it
    EXPECT_EQ(CountLit(left, right - 4), 0);
    EXPECT_GT(CountLit(right - 4, right), 0) << "the caret";
    field.DropFocus();
    Run(20);
    EXPECT_GT(CountLit(left, left + 20), 0) << "its beginning";
    EXPECT_EQ(CountLit(0, left) + CountLit(right, 400), 0) << "beside the field";
}

TEST_F(ShellTextFieldTest, APasswordShowsAsterisks)
{
    auto& field = Make<ShellTextField>("bool\tpassword\ttrue\n");
    Click(50, 20);
    Type("open");
    EXPECT_EQ(field.GetValue(), "open");
    EXPECT_STREQ(field.GetText(), "****");
}

TEST_F(ShellTextFieldTest, TheCaretBlinksBehindTheText)
{
    auto& field = Make<ShellTextField>("string\tjust\t\"left\"\n");
    auto& locked = Make<ShellTextField>("int\typix\t100\nbool\teditabletext\tfalse\n");
    Run(20);
    EXPECT_EQ(CountLit(10, 110), 0);
    Click(50, 20);
    Run(20);
    const i32 caret = CountLit(10, 14);
    EXPECT_GE(caret, 16); // two pixels wide, as high as the letters
    EXPECT_EQ(CountLit(14, 110), 0);
    Run(520);
    EXPECT_EQ(CountLit(10, 110), 0);
    Type("iiii"); // it shows as soon as there is something new
    Run(20);
    EXPECT_EQ(g_pFocusControl, &field);
    EXPECT_GE(CountLit(18, 60), caret);

    Click(50, 110);
    EXPECT_NE(g_pFocusControl, &locked);
}
