/*
 * Sends lines to the debug log in its different modes and looks for them where they should arrive:
 * the text screen, standard error, a message box or a file. The mode is shared state and decides
 * at the time of the call, so it is set before a line is logged. The same goes for the title and
 * owner of a box.
 */
#include "core/base/debug_log.h"
#include "support/machine_test.h"

#include <string>

class DebugLogTest : public MachineTest
{
protected:
    // A cell of the screen has two bytes, the character first, hence the step of 2. Returning
    // through c_str() cuts the row at its first zero, so unused cells do not count.
    static std::string Row(u32 row)
    {
        std::string text;
        for (u32 column = 0; column < k_DebugColumns; ++column)
            text += static_cast<char>(GetDebugScreen()[(row * k_DebugColumns + column) * 2]);
        return text.c_str();
    }
};

TEST_F(DebugLogTest, LongLinesTakeSeveralRowsOfTheTextScreen)
{
    SetDebugMode(k_DebugScreen);
    DebugLog("%s", "older");
    // 80 + 80 + 10 characters fill three rows. New lines come in at the bottom, row 24, and push
    // "older" up from there to row 21.
    DebugLog("%s%s%s", std::string(80, 'a').c_str(), std::string(80, 'b').c_str(), "0123456789");
    EXPECT_EQ(Row(21), "older");
    EXPECT_EQ(Row(22), std::string(80, 'a'));
    EXPECT_EQ(Row(23), std::string(80, 'b'));
    EXPECT_EQ(Row(24), "0123456789");

    DebugLog("%s", std::string(300, 'x').c_str());
    // A line is cut at 255 characters: three full rows of 80 and 15 in the last.
    EXPECT_EQ(Row(24), std::string(255 - 3 * 80, 'x'));
}

TEST_F(DebugLogTest, ModesThatDoNotExistChangeNothing)
{
    SetDebugMode(k_DebugBox);
    EXPECT_EQ(SetDebugMode(5), 2);
    EXPECT_EQ(SetDebugMode(-1), 2);
    EXPECT_EQ(GetDebugMode(), k_DebugBox);

    SetDebugMode(k_DebugOutput);
    // Must come before the line is logged, or there is nothing to collect.
    testing::internal::CaptureStderr();
    DebugLog("result %d", 5);
    // Standard error gets a newline after the line; the file further down gets only what the text
    // itself has.
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "result 5\n");
}

TEST_F(DebugLogTest, LinesGoToABoxOrAFile)
{
    SetDebugMode(k_DebugBox);
    SetDebugTitle("%s", std::string(100, 't').c_str());
    DebugLog("nobody owns the box, so there is none");
    SetDebugOwner(GetWindow());
    DebugLog("result %d", 5);
    const auto boxes = m_machine.GetWindows().GetBoxes();
    // Asserted, since the next lines use the first box.
    ASSERT_EQ(boxes.size(), 1u);
    EXPECT_EQ(boxes[0].text, "result 5");
    // Titles are cut to 79 characters.
    EXPECT_EQ(boxes[0].title, std::string(79, 't'));
    EXPECT_EQ(boxes[0].alert, plat::Alert::Note);

    SetDebugMode(k_DebugFile);
    DebugLog("one");
    DebugLog("two\n");
    EXPECT_EQ(ReadGameFile("debug.log"), "onetwo\n");
}
