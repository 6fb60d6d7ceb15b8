// Mouse and keys as people use them: who a press belongs to, and who gets the keys.
#include "controls/button.h"
#include "controls/drop_down.h"
#include "controls/list_box.h"
#include "controls/ranger.h"
#include "controls/static.h"
#include "controls/text_field.h"
#include "support/ui_test.h"

#include <algorithm>

namespace {

// Buttons from MakeButton report to one shared recorder, and WasClicked asks that recorder. A test
// sets up a scene, plays input and then asks who was clicked.
class InputTest : public ControlTest
{
protected:
    bool WasClicked(const ozu_Control& button)
    {
        // Takes the reports of every control, not just this button's, so an answer covers what
        // came since the last question. Asking about a second button right afterwards finds
        // nothing left.
        const Reports reports = TakeReports();
        return std::ranges::any_of(
            reports, [&](const Report& r) { return r.control == &button && r.event == ozu_Button::k_Clicked; });
    }

    // The position is relative to the parent. At (10, 10) in a window that begins at (0, 0), a
    // button covers the point (20, 15) that the presses below aim at.
    ozu_Button& MakeButton(ozu_Region& parent, i32 x, i32 y)
    {
        auto& button = New<ozu_Button>(ozu_UniqueId(), x, y, 100, 20, nullptr, &m_recorder);
        parent.AddChild(&button);
        return button;
    }
};

} // namespace

// ---- presses ----------------------------------------------------------------------------------------------------

TEST_F(InputTest, APressThatTurnsThePageClicksNothingOnTheNextOne)
{
    auto& list = Make<ozu_ListBox>("int heightpix 100\n");
    for (int i = 0; i < 3; ++i)
        list.AddItem(&New<ozu_Static>(ozu_UniqueId(), 0, 0, 100, 20, "", 0u));
    // Stays out of the UI until the double click adds it. Its button lies under the same point as
    // the list's first row.
    auto& page = New<ozu_Window>(ozu_UniqueId(), 0, 0, 640, 480, 0u, 0u);
    ozu_Button& next = MakeButton(page, 10, 10);
    list.SetCallback(
        [&](ozu_Control*, i32 event, std::intptr_t) {
            // The windows change places inside the report, so whatever remains of the double click
            // could fall on the new button.
            if (event == ozu_ListBox::k_DoubleClicked) {
                m_ui.RemoveWindow(m_window.GetId());
                m_ui.AddWindow(&page);
            }
        },
        nullptr);

    DoubleClick(20, 15);
    EXPECT_NE(page.GetParent(), nullptr);
    EXPECT_FALSE(WasClicked(next));
    // Long enough that the next click does not join the double click before it.
    Run(300);
    Click(20, 15);
    EXPECT_TRUE(WasClicked(next)) << "a press of its own";
}

TEST_F(InputTest, WhatLiesBehindIsNotPressedWhenTheFrontGoesAway)
{
    ozu_Button& behind = MakeButton(m_window, 10, 10);
    ozu_Window& front = OpenWindow({ 0, 0, 200, 200 });
    // Covers the other button exactly and removes its own window as soon as it is pressed, so the
    // release of the same click comes when only the button behind is left there.
    MakeButton(front, 10, 10)
        .SetCallback(
            [&](ozu_Control*, i32 event, std::intptr_t) {
                if (event == ozu_Button::k_Pressed)
                    m_ui.RemoveWindow(front.GetId());
            },
            nullptr);
    Click(20, 15);
    // Shows that the callback ran. Otherwise the next check would also pass for a press that
    // reached nobody.
    EXPECT_EQ(front.GetParent(), nullptr);
    EXPECT_FALSE(WasClicked(behind));
}

TEST_F(InputTest, ASecondButtonPressesNothingElse)
{
    ozu_Button& first = MakeButton(m_window, 10, 10);
    auto& ranger = Make<ozu_Ranger>("int ypix 60\nstring orientation \"horizontal\"\n");
    m_player.MoveTo({ 20, 15 });
    Run(20);
    m_player.Press();
    Run(20);
    m_player.MoveTo({ 90, 70 });
    Run(20);
    m_player.Press(plat::Player::Right); // would set the ranger
    Run(20);
    EXPECT_EQ(ranger.GetValue(), POINT {});
    m_player.Release(plat::Player::Right);
    // Back over the first button before the left release, so the press ends where it began.
    m_player.MoveTo({ 20, 15 });
    Run(20);
    m_player.Release();
    Run(20);
    EXPECT_TRUE(WasClicked(first)) << "it has kept the press";
}

// ---- tips -------------------------------------------------------------------------------------------------------

TEST_F(InputTest, ATipThatGoesChangesNothingForOthers)
{
    ozu_Window& front = OpenWindow({ 100, 100, 400, 300 });
    // A press that fell through to the window would drag it, so a lost press shows up in GetX.
    front.SetDraggable(true);
    // The field ends up two levels deep and covers (110, 110) to (210, 130) on the screen, so the
    // pointer at (130, 115) is on it.
    auto& group = New<ozu_Static>(ozu_UniqueId(), 10, 10, 200, 40, "", 0u);
    front.AddChild(&group);
    auto& field = New<ozu_TextField>(ozu_UniqueId(), 0, 0, 100, 20, "", nullptr, nullptr);
    group.AddChild(&field);
    ozu_Window& tip = New<ozu_Window>(ozu_UniqueId(), 0, 0, 40, 10, 0u, ozu_Window::k_TipLayer);
    field.SetTipWindow(&tip);
    m_player.MoveTo({ 130, 115 });
    Run(700);
    ASSERT_NE(tip.GetParent(), nullptr);

    m_player.Press();
    Run(50);
    EXPECT_EQ(tip.GetParent(), nullptr);
    EXPECT_EQ(g_pFocusControl, &field);
    // 20 pixels below the field, with the button still held. A drag would have moved the window by
    // 50, to x = 150.
    m_player.MoveTo({ 180, 150 });
    Run(50);
    EXPECT_EQ(front.GetX(), 100) << "the window stays where it is";
    m_player.Release();
    Run(50);
    EXPECT_EQ(g_pFocusControl, &field);
}

// ---- away -------------------------------------------------------------------------------------------------------

TEST_F(InputTest, OnlyAPressThatTheProgramSawBeginCounts)
{
    ozu_Button& button = MakeButton(m_window, 10, 10);
    m_player.MoveTo({ 20, 15 });
    Run(20);
    TakeReports();

    // Both ways go through the same rounds on the same button, so state left over from the first
    // would show in the second.
    const struct
    {
        const char* what;
        std::function<void()> leave, comeBack;
    } k_Ways[] = {
        { "loading", [&] { m_mouse->Suspend(true); }, [&] { m_mouse->Resume(); } },
        { "another program", [&] { m_ui.Deactivate(); }, [&] { m_ui.Activate(); } },
    };
    for (const auto& way : k_Ways) {
        way.leave();
        m_player.Press();
        Run(50);
        way.comeBack();
        Run(50);
        m_player.Release();
        Run(50);
        EXPECT_FALSE(WasClicked(button)) << "pressed during " << way.what;

        // The other half: the button sees the press but not the release, and must not stay down on
        // the return.
        m_player.Press();
        Run(50);
        way.leave();
        m_player.Release();
        Run(50);
        way.comeBack();
        Run(50);
        EXPECT_FALSE(WasClicked(button)) << "let go during " << way.what;
        EXPECT_FALSE(button.IsPressed());

        Click(20, 15);
        EXPECT_TRUE(WasClicked(button)) << "after " << way.what;
    }

    button.TakeFocus();
    m_player.PressKey("Space");
    Run(50);
    EXPECT_TRUE(button.IsPressed());
    m_ui.Deactivate();
    // There is no Run in between: Deactivate itself lets the button go, not a later frame.
    EXPECT_FALSE(button.IsPressed());
    m_player.ReleaseKey("Space");
    m_ui.Activate();
    Run(50);
    EXPECT_FALSE(WasClicked(button));
}

// ---- keys -------------------------------------------------------------------------------------------------------

TEST_F(InputTest, NoKeyGoesBehindAModalWindow)
{
    ozu_Button& behind = MakeButton(m_window, 10, 10);
    behind.TakeFocus();
    TapKey("Enter");
    // Proves that Enter reaches this button while no dialog is open. Without that, the check after
    // the dialog would say nothing.
    ASSERT_TRUE(WasClicked(behind));

    ozu_Window& dialog = OpenWindow({ 100, 100, 300, 200 });
    dialog.SetModal(true);
    ozu_Button& answer = MakeButton(dialog, 0, 0);
    TapKey("Enter");
    EXPECT_FALSE(WasClicked(behind));
    EXPECT_EQ(g_pFocusControl, nullptr);

    TapKey("Tab");
    EXPECT_EQ(g_pFocusControl, &answer);
    TapKey("Tab");
    EXPECT_EQ(g_pFocusControl, &answer) << "there is nothing else that can be reached";
    // Refused while the modal dialog is shown, even though the program asks. Hiding the dialog
    // lifts that, without removing it.
    behind.TakeFocus();
    EXPECT_EQ(g_pFocusControl, &answer);

    dialog.HideTree();
    behind.TakeFocus();
    TapKey("Enter");
    EXPECT_TRUE(WasClicked(behind));
}

TEST_F(InputTest, AKeyThatIsHeldPressesNobodyElse)
{
    ozu_Button& first = MakeButton(m_window, 10, 10);
    ozu_Button& second = MakeButton(m_window, 10, 40);
    first.TakeFocus();
    m_player.PressKey("Space");
    Run(50);
    // The focus changes hands with Space still down, so the second button gets a release whose
    // press it did not have.
    second.TakeFocus();
    Run(50);
    EXPECT_FALSE(second.IsPressed());
    m_player.ReleaseKey("Space");
    Run(50);
    EXPECT_FALSE(WasClicked(second));
}

TEST_F(InputTest, TabGoesRoundWhatCanBeReached)
{
    ozu_Button& first = MakeButton(m_window, 10, 10);
    auto& label = New<ozu_Static>(ozu_UniqueId(), 0, 60, 100, 100, "", 0u);
    m_window.AddChild(&label);
    ozu_Button& inside = MakeButton(label, 0, 0);
    auto& ranger = Make<ozu_Ranger>("int ypix 200\n");
    MakeButton(m_window, 10, 300).Enable(false);
    ozu_Window& hidden = OpenWindow({ 300, 0, 400, 100 });
    MakeButton(hidden, 0, 0).TakeFocus();
    hidden.HideTree();
    ozu_Window& other = OpenWindow({ 300, 100, 400, 200 });
    ozu_Button& last = MakeButton(other, 0, 0);

    for (int round = 0; round < 2; ++round) {
        // The label itself, the disabled button and the hidden window are passed over, while the
        // button inside the label is a stop. The second round shows that the order closes on
        // itself.
        for (const ozu_Control* next : std::initializer_list<const ozu_Control*> { &last, &first, &inside, &ranger }) {
            TapKey("Tab");
            EXPECT_EQ(g_pFocusControl, next) << "round " << round;
        }
    }

    // A scroll bar's button has the focus after a click on it, and Tab goes on behind the scroll bar.
    static_cast<ozu_Control*>(ranger.GetChildAt(1))->TakeFocus();
    TapKey("Tab");
    EXPECT_EQ(g_pFocusControl, &last);
}
