/*
 * Covers three things that hold text: the static label, the string table and the tip window.
 * Labels are checked by the reports, dirty flags and pixels they leave, string tables by the count
 * and slots read from a layout block, and tips by when they join the UI and own a surface. The
 * label tests rely on the control made first lying in front of those made later at the same place.
 */
#include "controls/static.h"

#include "controls/button.h"
#include "controls/string_table.h"
#include "media/pixels/surface.h"
#include "support/ui_test.h"
#include "ui/tip_window.h"

namespace {

class StaticTest : public ControlTest
{ };

} // namespace

TEST_F(StaticTest, ALabelLeavesThePressToWhatLiesUnderIt)
{
    auto& label = Make<ozu_Static>("string\ttext\t\"Go\"\n");
    auto& button = Make<ozu_Button>();
    Run(20);
    Click(50, 15);
    EXPECT_EQ(TakeReports(), (Reports { { &button, 0, 0 }, { &button, 1, 0 }, { &button, 3, 0 } }));

    // Of all that happens to it, only a new text is worth drawing.
    EXPECT_EQ(label.GetDirty(), 0u);
    // The label drops this flag instead of storing it, so a passing pointer or a press causes no
    // drawing.
    label.SetDirty(dirty::k_Activated);
    EXPECT_EQ(label.GetDirty(), 0u);
    label.SetText("Stop");
    EXPECT_EQ(label.GetDirty(), dirty::k_Redraw);

    // The last argument limits the text to 6 characters, which cuts "A long text" to "A long".
    auto& made = New<ozu_Static>(1, 0, 0, 50, 20, "A long text", 6u);
    EXPECT_STREQ(made.GetText(), "A long");
}

TEST_F(StaticTest, ANewTextLeavesTheTextBehindItWhereItIs)
{
    auto& label = Make<ozu_Static>("int\txpix\t60\nstring\ttext\t\"new\"\n");
    Make<ozu_Static>("int\twidthpix\t200\nint\theightpix\t40\nstring\ttext\t\"What a panel is called\"\n");
    const ozu_Surface& surface = *m_window.GetColourSurface();
    // Copies the top 60 rows, which reach past the panel's lower edge at 50, so the later drawing
    // cannot alter the first picture.
    const auto getPixels = [&] { return std::string(surface.GetBits(), surface.GetBits() + 60 * surface.GetPitch()); };
    m_window.DrawTree({});
    const std::string whole = getPixels();
    // Drawing the label alone must renew what lies behind it within its own area. Otherwise the
    // panel's text would be missing there, or the label would be drawn over its old pixels.
    label.DrawTree({});
    EXPECT_TRUE(getPixels() == whole);
}

TEST_F(StaticTest, AStringTableNumbersItsTexts)
{
    const struct
    {
        const char* block;
        // Without numstrings the count ends at the first gap, so string3 after string1 is left
        // out. As an integer numstrings fixes the count, and slots without a text stay null; an
        // empty text is still a text. A negative number gives an empty table, and one too large
        // fails with count 0.
        i32 result, count;
        const char* last; // null: an empty slot
    } k_Cases[] = {
        { "string\tstring0\t\"a\"\nstring\tstring1\t\"b\"\nstring\tstring3\t\"d\"\n", 0, 2, "b" },
        { "int\tnumstrings\t5\nstring\tstring0\t\"a\"\n", 0, 5, nullptr },
        { "string\tnumstrings\t\"5\"\nstring\tstring0\t\"a\"\n", 0, 1, "a" },
        { "string\tstring0\t\"\"\n", 0, 1, "" },
        { "int\tnumstrings\t-1\nstring\tstring0\t\"a\"\n", 0, 0, nullptr },
        { "int\tnumstrings\t2000000000\n", result::k_NoMemory, 0, nullptr },
    };
    i32 number = 0;
    for (const auto& c : k_Cases) {
        const std::string name = "texts" + std::to_string(++number);
        AddLayout(name + " {\n" + c.block + "}\n");
        // A value that no case expects, which shows that the constructor has written its result.
        i32 result = -100;
        const ozu_StringTable table(&result, name.c_str());
        EXPECT_EQ(result, c.result) << c.block;
        EXPECT_EQ(table.GetCount(), c.count) << c.block;
        EXPECT_STREQ(table.GetString(c.count - 1), c.last) << c.block;
        EXPECT_EQ(table.GetString(-1), nullptr);
        EXPECT_EQ(table.GetString(c.count), nullptr);
    }

    i32 result = result::k_Ok;
    const ozu_StringTable missing(&result, "nowhere");
    EXPECT_EQ(result, result::k_Failed);
    ozu_StringTable made(&result, 2);
    EXPECT_EQ(made.SetString(1, "x"), result::k_Ok);
    // Two slots are numbered 0 and 1, and the table does not grow for a third.
    EXPECT_EQ(made.SetString(2, "y"), result::k_Missing);
    EXPECT_STREQ(made.GetString(1), "x");
}

TEST_F(StaticTest, ATipHoldsItsText)
{
    auto& button = Make<ozu_Button>("int\txpix\t300\nint\typix\t300\n"
                                    "tipwindow {\nint\twidthpix\t80\nint\theightpix\t24\n"
                                    "tip {\nint\txpix\t7\nint\twidthpix\t5\nstring\ttext\t\"Launch\"\n}\n}\n");
    const auto& tip = dynamic_cast<const ozu_TipWindow&>(*button.GetTipWindow());
    ASSERT_NE(tip.GetLabel(), nullptr);
    EXPECT_STREQ(tip.GetLabel()->GetText(), "Launch");
    // The label fills the window, whatever place and width its own block gives.
    EXPECT_EQ(tip.GetLabel()->GetRect(), (RECT { 0, 0, 80, 24 }));
    EXPECT_EQ(tip.GetColourSurface(), nullptr);

    m_player.MoveTo({ 310, 310 });
    // The tip needs a resting pointer, and only when it appears does it join the UI and get a
    // surface.
    Run(600);
    EXPECT_EQ(tip.GetParent(), &m_ui);
    EXPECT_NE(tip.GetColourSurface(), nullptr);
    // It lies over the control's neighbours and takes no mouse from them.
    m_player.MoveTo({ 310, 301 });
    Run(50);
    EXPECT_TRUE(button.IsActive());
    m_player.Press();
    Run(20);
    // A press takes the tip down and frees its surface.
    EXPECT_EQ(tip.GetParent(), nullptr);
    EXPECT_EQ(tip.GetColourSurface(), nullptr);

    const auto& bare = Make<ozu_Button>("tipwindow {\nint\twidthpix\t80\nint\theightpix\t24\n}\n");
    EXPECT_EQ(dynamic_cast<const ozu_TipWindow&>(*bare.GetTipWindow()).GetLabel(), nullptr);
}
