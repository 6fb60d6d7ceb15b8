/*
 * Checks that the keyboard hands out presses and releases one to a Poll, in the order they were
 * made, and what it returns when input is lost or given up. GetKeyEvent holds the latest change
 * and GetState the table of keys, and both follow the polls rather than the player's hand.
 */
#include "platform/keys.h"
#include "support/ui_test.h"

namespace {

class KeyboardTest : public UiTest
{
protected:
    void Run(u32 ms) override { MachineTest::Run(ms); }

    u32 StateOf(u32 scanCode)
    {
        // One byte for a scan code, so scanCode must be below 256.
        u8 state[256];
        EXPECT_EQ(m_keyboard.GetState(state), result::k_Ok);
        return state[scanCode];
    }

    ozu_Keyboard& m_keyboard { *m_ui.GetKeyboard() };
};

} // namespace

TEST_F(KeyboardTest, EachPollTakesOnePressOrRelease)
{
    m_player.TapKey("Space");
    m_player.PressKey("Left Ctrl");
    Run(20);

    // A tap is two changes and takes two polls. The last row finds nothing and leaves the event as
    // it was.
    const struct
    {
        i32 result;
        u32 scanCode, down;
        const char* name;
    } k_Polls[] = {
        { result::k_Ok, plat::k_ScanSpace, 0x80, "Space" },
        { result::k_Ok, plat::k_ScanSpace, 0, "Space" },
        { result::k_Ok, plat::k_ScanLeftCtrl, 0x80, "Left Ctrl" },
        { ozu_Input::k_NothingNew, plat::k_ScanLeftCtrl, 0x80, "Left Ctrl" },
    };
    for (const auto& poll : k_Polls) {
        Run(10);
        EXPECT_EQ(m_keyboard.Poll(), poll.result);
        const ozu_KeyEvent& event = m_keyboard.GetKeyEvent();
        EXPECT_EQ(event.scanCode, poll.scanCode);
        EXPECT_EQ(event.down, poll.down);
        EXPECT_STREQ(event.name, poll.name);
        // The time is that of the poll, not that of the press, which was made before the loop.
        EXPECT_EQ(event.time, plat::NowMs());
        // After the first poll Space still reads 0x80 although the player has long let go, as its
        // release is taken by the second.
        EXPECT_EQ(StateOf(poll.scanCode), poll.down);
    }
    EXPECT_EQ(m_keyboard.GetState(nullptr), result::k_Missing);
}

TEST_F(KeyboardTest, KeyLetGoElsewhereIsUpOnReturn)
{
    m_player.PressKey("Left Alt");
    m_keyboard.Poll();
    m_player.SwitchAway();
    m_player.ReleaseKey("Left Alt");
    EXPECT_EQ(m_keyboard.Poll(), ozu_Input::k_InputLost);
    EXPECT_EQ(m_keyboard.Poll(), ozu_Input::k_NotAcquired);

    m_player.SwitchBack();
    // The poll that takes the device back reports a loss once more. The release went to another
    // program, so the table must be cleared here or Left Alt would stay down.
    EXPECT_EQ(m_keyboard.Poll(), ozu_Input::k_InputLost) << "taken back";
    EXPECT_EQ(StateOf(plat::k_ScanLeftAlt), 0u);
    EXPECT_EQ(m_keyboard.GetKeyEvent().down, 0u);

    m_player.PressKey("A");
    EXPECT_EQ(m_keyboard.Poll(), result::k_Ok);
    EXPECT_STREQ(m_keyboard.GetKeyEvent().name, "A");
}

TEST_F(KeyboardTest, GivenUpItStaysSilentUntilItIsTakenAgain)
{
    EXPECT_EQ(m_keyboard.Unacquire(), result::k_Ok);
    m_player.TapKey("A");
    EXPECT_EQ(m_keyboard.Poll(), ozu_Input::k_NotAcquired);
    EXPECT_EQ(m_keyboard.Acquire(), result::k_Ok);
    EXPECT_EQ(m_keyboard.Poll(), ozu_Input::k_NothingNew);
}
