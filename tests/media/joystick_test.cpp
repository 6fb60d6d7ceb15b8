/*
 * Plugs sticks into the test machine, moves their parts through m_player and checks what
 * ozu_DirectJoystick says about it. A test plugs in first and calls Open afterwards, since opening
 * with no stick at all fails. A Poll returns a result code and brings the event behind
 * GetJoystickEvent up to date in place, so a reference to it stays good across polls. Axes, hats
 * and buttons are moved by offset into the stick's state, but events name them by object number.
 */
#include "media/input/direct_joystick.h"
#include "platform/keys.h"
#include "support/machine_test.h"

#include <memory>

using namespace plat;

namespace {

// One bit for an axis, lowest first: the 0b11 further down gives a stick an X Axis and a Y Axis.
constexpr u32 k_AllAxes = 0xFF;

class JoystickTest : public MachineTest
{
protected:
    std::unique_ptr<ozu_DirectJoystick> Open()
    {
        // Make leaves its result code in m_result, which tells why the pointer is null when
        // opening fails.
        return std::unique_ptr<ozu_DirectJoystick>(Make<ozu_DirectJoystick>(&m_result, -1000, 1000));
    }

    i32 m_result = -1;
};

} // namespace

TEST_F(JoystickTest, ReportsTheFirstThingThatChanged)
{
    const u32 stick = m_player.PlugInStick("Stick", k_AllAxes, 1, 8);
    // Offset 24 is axis 6, at four bytes an axis. It moves before Open to show that a stick found
    // away from its centre is not taken for a change, while axes[6] still has the value at the
    // end.
    m_player.MoveStick(stick, 24, -1000); // a throttle at its end
    const auto joystick = Open();
    ASSERT_NE(joystick, nullptr);
    EXPECT_EQ(joystick->Poll(), ozu_Input::k_NothingNew) << "nobody has touched it yet";

    // The rows build on one another, as the stick keeps its state. X counts beyond 250 and X
    // Rotation beyond 500. Hat directions are objects 8 to 11, so 9000 and 4500 both give 11, and
    // centring the hat keeps the last one. Buttons start at 12, so button 3 is 15. Two buttons
    // pressed between polls give one event, for the lower, and the next poll has nothing new.
    const struct
    {
        std::vector<std::pair<u32, i32>> moves; // offset and value
        i32 result;
        u32 object;
        const char* name;
    } k_Steps[] = {
        { { { 0, 250 } }, ozu_Input::k_NothingNew, 0, "" },
        { { { 0, 251 } }, result::k_Ok, 0, "X Axis" },
        { { { 12, 500 } }, ozu_Input::k_NothingNew, 0, "X Axis" },
        { { { 12, 501 } }, result::k_Ok, 3, "X Rotation" },
        { { { 0, 900 }, { 4, 900 } }, result::k_Ok, 1, "Y Axis" },
        { { { k_StickHats, 9000 } }, result::k_Ok, 11, "POV 0" },
        { { { k_StickHats, 4500 } }, result::k_Ok, 11, "POV 0" },
        { { { k_StickHats, 0 } }, result::k_Ok, 8, "POV 0" },
        { { { k_StickHats, 18000 } }, result::k_Ok, 9, "POV 0" },
        { { { k_StickHats, 27000 } }, result::k_Ok, 10, "POV 0" },
        { { { k_StickHats, k_HatCentred } }, result::k_Ok, 10, "POV 0" },
        { { { k_StickButtons + 3, 0x80 }, { k_StickButtons + 5, 0x80 } }, result::k_Ok, 15, "Button 3" },
        { {}, ozu_Input::k_NothingNew, 15, "Button 3" },
        { { { k_StickButtons + 3, 0 } }, result::k_Ok, 15, "Button 3" },
        { { { 0, 0 }, { k_StickButtons, 0x80 } }, result::k_Ok, 0, "X Axis" },
        { {}, ozu_Input::k_NothingNew, 0, "X Axis" },
    };
    for (std::size_t i = 0; i < std::size(k_Steps); ++i) {
        for (const auto& [offset, value] : k_Steps[i].moves)
            m_player.MoveStick(stick, offset, value);
        Run(10);
        EXPECT_EQ(joystick->Poll(), k_Steps[i].result) << i;
        const ozu_JoystickEvent& event = joystick->GetJoystickEvent();
        EXPECT_EQ(event.changed, k_Steps[i].result == result::k_Ok) << i;
        // Object and name stay those of the last change when a poll finds nothing, whereas the
        // time below moves on with each poll.
        EXPECT_EQ(event.object, k_Steps[i].object) << i;
        EXPECT_STREQ(event.name, k_Steps[i].name) << i;
        EXPECT_EQ(event.time, NowMs()) << i;
    }
    // The event also carries the whole state, so a change that was not reported, such as button 5
    // going down with button 3, is still found here.
    const ozu_JoystickEvent& event = joystick->GetJoystickEvent();
    EXPECT_EQ(event.axes[1], 900);
    EXPECT_EQ(event.axes[6], -1000);
    EXPECT_EQ(event.pov[0], 0xFFFFFFFF);
    EXPECT_EQ(event.buttons[5], 0x80);
}

TEST_F(JoystickTest, DirectionsHaveTheNamesOfFourHatsWhereThereAreSoMany)
{
    const u32 stick = m_player.PlugInStick("Stick", 0, 3);
    const auto joystick = Open();
    ASSERT_NE(joystick, nullptr);
    // With three hats a direction takes the name of the hat of the same number: 9000 is direction
    // 1, hence POV 1. For 27000 there is no fourth hat and the name falls back to POV 0.
    const std::pair<i32, const char*> k_Directions[]
        = { { 0, "POV 0" }, { 9000, "POV 1" }, { 18000, "POV 2" }, { 27000, "POV 0" } };
    for (const auto& [angle, name] : k_Directions) {
        m_player.MoveStick(stick, k_StickHats, angle);
        EXPECT_EQ(joystick->Poll(), result::k_Ok);
        EXPECT_STREQ(joystick->GetJoystickEvent().name, name) << angle;
    }
}

TEST_F(JoystickTest, ListsSticksAndTheirObjects)
{
    EXPECT_EQ(Open(), nullptr);
    EXPECT_EQ(m_result, ozu_Input::k_OpenFailed);

    m_player.PlugInStick("Stick", 0b11, 1, 2);
    // Differs from the first stick in case alone, so it is left out: the count below is 2 and its
    // axes are not listed.
    m_player.PlugInStick("STICK", k_AllAxes, 1, 2);
    m_player.PlugInStick("Wheel", 0b1, 0, 1);
    const auto joystick = Open();
    ASSERT_NE(joystick, nullptr);
    EXPECT_EQ(joystick->GetObjectNames(),
        (std::vector<std::string> { "PLACEHOLDER1", "X Axis", "Y Axis", "Button 0", "Button 1", "KX3_POV",
            "PLACEHOLDER2", "X Axis", "Button 0" }));

    EXPECT_EQ(joystick->GetCount(), 2u);
    // Sticks are numbered from 1, so with two of them 0 and 3 are both out of range.
    EXPECT_EQ(joystick->FindObject(0), nullptr);
    EXPECT_EQ(joystick->FindObject(3), nullptr);
    EXPECT_EQ(joystick->FindObject(1)->GetProductName(), "Stick");
    EXPECT_STREQ(joystick->FindObject(1)->GetPovName(), "POV 0");
    // A stick without a hat gives an empty name here, but a button it does not have gives null
    // below.
    EXPECT_STREQ(joystick->FindObject(2)->GetPovName(), "");
    EXPECT_STREQ(joystick->FindObject(2)->GetObjectName(k_StickButtons), "Button 0");
    EXPECT_EQ(joystick->FindObject(2)->GetObjectName(k_StickButtons + 1), nullptr);
}

TEST_F(JoystickTest, SticksAreReadInTurnAndOneThatIsPulledOutFallsSilent)
{
    const u32 first = m_player.PlugInStick("Stick"), second = m_player.PlugInStick("Wheel");
    const auto joystick = Open();
    ASSERT_NE(joystick, nullptr);
    const ozu_JoystickEvent& event = joystick->GetJoystickEvent();
    // One Poll serves one stick and the next Poll the other, so the number of the stick has to be
    // checked at each call to see that the turn is kept.
    const auto poll = [&](u32 expectedStick) {
        const i32 result = joystick->Poll();
        EXPECT_EQ(event.joystick, expectedStick);
        return result;
    };

    m_player.MoveStick(first, k_StickButtons, 0x80);
    m_player.MoveStick(second, k_StickButtons + 1, 0x80);
    EXPECT_EQ(poll(1), result::k_Ok);
    EXPECT_EQ(event.object, 12u);
    EXPECT_EQ(poll(2), result::k_Ok);
    EXPECT_EQ(event.object, 13u);

    m_player.PullOutStick(first);
    // The stick that is gone keeps its turn. It reports the loss once and then that it is not
    // acquired, with changed cleared, and the other stick goes on being read in between.
    for (i32 i = 0; i < 3; ++i) {
        EXPECT_EQ(poll(1), i == 0 ? ozu_Input::k_InputLost : ozu_Input::k_NotAcquired);
        EXPECT_EQ(event.changed, 0u);
        // Swings from end to end, so that there is news on this stick in each round.
        m_player.MoveStick(second, 0, i % 2 == 0 ? 1000 : -1000);
        EXPECT_EQ(poll(2), result::k_Ok);
        EXPECT_EQ(event.changed, 1u);
    }
}

TEST_F(JoystickTest, StickOfAProgramInTheBackgroundIsNotRead)
{
    const u32 stick = m_player.PlugInStick("Stick");
    const auto joystick = Open();
    ASSERT_NE(joystick, nullptr);
    EXPECT_EQ(joystick->Unacquire(), result::k_Ok);
    m_player.MoveStick(stick, k_StickButtons, 0x80);
    EXPECT_EQ(joystick->Poll(), ozu_Input::k_NotAcquired);

    EXPECT_EQ(joystick->Acquire(), result::k_Ok);
    // The button is up again before the first poll after Acquire, so the press made in between
    // leaves no trace.
    m_player.MoveStick(stick, k_StickButtons, 0);
    EXPECT_EQ(joystick->Poll(), ozu_Input::k_NothingNew);
}
