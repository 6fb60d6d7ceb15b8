/*
 * Drives the page on which a player binds inputs to actions, with scripted clicks and simulated
 * keys, mouse and stick. The usual path opens the page, chooses a section and a row, makes the row
 * wait for an input, supplies one and reads the result from the bindings of the running
 * application. Changes can be undone until accept writes them to data\BINDINGS.DEF, while save
 * puts them into a named set, so some tests compare files as well. Pauses in the scripts are part
 * of the tests, because clicks that follow closely may count as a double click.
 */
#include "support/page_test.h"

#include "bindings/bindings_manager.h"
#include "core/base/text.h"
#include "platform/keys.h"
#include "shell/controls/shell_list_box.h"
#include "shell/navigation.h"
#include "shell/screens/bindings_page.h"
#include "shell/shell_app.h"

#include <gmock/gmock.h>

using testing::HasSubstr;

class BindingsPageTest : public PageTest
{
protected:
    // Scripts call the controls of the page ".accept" and so on.
    void Play(std::string script)
    {
        // Only a dot behind a space is expanded. Full names such as dlg_bindings_keys.pane.ok and
        // the quoted "..\out" therefore stay as they are. The inserted text has no such pair
        // itself, so the search moves on although its position is not advanced.
        for (std::size_t at = 0; (at = script.find(" .", at)) != script.npos;)
            script.replace(at, 2, " bindings_config_window.bkgnd.");
        PageTest::Play(script);
    }
    void Choose(const std::string& section, const std::string& shownAction)
    {
        // The row is found by the text the list shows, such as "Fire", whereas Find and GetControl
        // take the name of the action, "Weapon Fire".
        Play("click ." + section + "\n click .bindingslb \"" + shownAction + "\"");
    }
    void Catch(const std::string& shownAction)
    {
        // The first pause keeps the click that chose the row from counting towards the double
        // click. The second sets the input apart from the click that asked for it.
        Play("wait 600\n doubleclick .bindingslb \"" + shownAction + "\"\n wait 600");
    }
    void PressWith(const char* modifier, const char* key)
    {
        // The modifier has to be down before the key and until after it, or the page would see two
        // separate keys.
        m_player.PressKey(modifier);
        Run(50);
        TapKey(key);
        m_player.ReleaseKey(modifier);
        Run(50);
    }
    void ChangeFile(const std::string& before, const std::string& after) // in another program
    {
        // Replaces the first place only. The text must occur in the file, since replace throws
        // when find comes back with npos.
        std::string text = ReadGameFile("data\\BINDINGS.DEF");
        WriteGameFile("data\\BINDINGS.DEF", text.replace(text.find(before), before.size(), after));
    }

    const BindingRecord& Find(std::string_view action)
    {
        return GetApp().GetData().GetBindings()->GetRecord(FindAction(action));
    }
    std::string GetControl(std::string_view action)
    {
        const BindingRecord& record = Find(action);
        // The link is the modifier: "Ctrl" and "F" give "Ctrl + F". Without one the control stands
        // alone.
        return record.link.empty() ? record.control : record.link + " + " + record.control;
    }
    std::string GetChosen() // action
    {
        // A negative number means that no row is chosen, and it must not be used as an index.
        const i32 number = GetSelectedBinding(GetApp());
        return number < 0 ? "" : std::string(k_BindingActions[static_cast<std::size_t>(number)].name);
    }
};

// ---- a new control --------------------------------------------------------------------------------------------------

TEST_F(BindingsPageTest, TheNextInputDrivesTheAction)
{
    const u32 pad = m_player.PlugInStick("Pad", 0xFF, 1, 4);
    const auto move = [&](u32 offset, i32 value) {
        m_player.MoveStick(pad, offset, value);
        Run(200);
    };
    // The buttons are counted from 0 here and from 1 on the screen, so the offset 2 appears as
    // "Joystick1 Button 3". The second axis lies four bytes behind the first.
    constexpr u32 k_AxisX = plat::k_StickAxes, k_AxisY = k_AxisX + 4, k_Button2 = plat::k_StickButtons + 2;
    // Inputs that do not suit the action are followed by a K, which must be the one that is
    // caught. A hat at 4500 lies halfway between up at 0 and right at 9000, and an axis that moves
    // cannot fire, though it can aim.
    const struct
    {
        const char* shown; // in the second section
        const char* action;
        std::function<void()> use;
        const char* control;
    } k_Cases[] = {
        { "Fire", "Weapon Fire", [&] { TapKey("Insert"); }, "Insert" },
        { "Fire", "Weapon Fire", [&] { TapKey("Tab"); }, "Tab" }, // elsewhere these use the page
        { "Fire", "Weapon Fire", [&] { TapKey("Enter"); }, "Enter" },
        { "Fire", "Weapon Fire", [&] { TapKey("Space"); }, "Space" },
        { "Fire", "Weapon Fire", [&] { PressWith("Left Ctrl", "F"); }, "Ctrl + F" },
        { "Fire", "Weapon Fire", [&] { PressWith("Right Shift", "1"); }, "Shift + 1" },
        { "Fire", "Weapon Fire", [&] { TapKey("Left Alt"), TapKey("F"); }, "F" },
        { "Fire", "Weapon Fire", [&] { move(k_Button2, plat::k_Pressed); }, "Joystick1 Button 3" },
        { "Fire", "Weapon Fire", [&] { move(plat::k_StickHats, 9000); }, "Joystick1 Hat Right" },
        { "Fire", "Weapon Fire", [&] { move(plat::k_StickHats, 4500), TapKey("K"); }, "K" }, // neither up nor right
        { "Fire", "Weapon Fire", [&] { move(k_AxisX, 900), TapKey("K"); }, "K" },            // an axis is no button
        { "Next target", "Target Cycle", [&] { m_player.Press(plat::Player::Right); }, "Mouse Button 2" },
        { "Aim up and down", "Target ReticleY", [&] { move(k_AxisY, 900); }, "Joystick1 Y Axis" },
    };
    for (const auto& c : k_Cases) {
        SCOPED_TRACE(c.control);
        Open(Action_escape_control_config);
        Choose("targeting_hud", c.shown);
        Catch(c.shown);
        c.use();
        // Everything goes back to rest whatever the case has used, so that nothing held down
        // reaches the next one.
        m_player.Release(plat::Player::Right);
        for (const u32 offset : { k_AxisX, k_AxisY, k_Button2 })
            move(offset, 0);
        // The hat has a value of its own for rest, because 0 would mean that it points up.
        move(plat::k_StickHats, plat::k_HatCentred);
        EXPECT_EQ(GetControl(c.action), c.control);
        // Leaves without accepting, so nothing of this case is written to the file.
        Play("expect hidden dlg_bindings_error\n click .main_menu");
    }
}

TEST_F(BindingsPageTest, TheClickThatAsksForAnInputIsNone)
{
    Open(Action_escape_control_config);
    Choose("movement", "Jump");
    m_player.PressKey("K"); // is none, either
    // Both ways of asking end in one click too many. If it were caught, Jump would be on "Mouse
    // Button 1" instead of Insert.
    for (const char* ask :
        { "doubleclick .bind_switch.bind", "doubleclick .bindingslb Jump\n click .bindingslb Jump" }) {
        Play(std::string("wait 1000\n ") + ask);
        EXPECT_EQ(GetControl("Jump"), "Insert") << ask;
        Play("expect shown .accept");
    }
}

TEST_F(BindingsPageTest, APressOnAnotherKeyEndsTheWaiting)
{
    Open(Action_escape_control_config);
    Choose("movement", "Jump");
    // The button goes down over the key and comes up elsewhere. That is no click, so the key does
    // not act, but the press has already ended the waiting and the K is ignored.
    for (const char* key : { "save", "load", "bindings_keys", "accept", "misc", "invert_mouse_y" }) {
        SCOPED_TRACE(key);
        Catch("Jump");
        Play(std::string("press .") + key + "\n wait 600");
        m_player.MoveTo({ 500, 200 }); // he thinks again
        Play("release\n expect shown .accept");
        TapKey("K");
        EXPECT_EQ(GetControl("Jump"), "Insert");
    }
    // The key that asks for an input does nothing else: the pointer is still over it.
    Play("click .bind_switch.bind\n wait 600\n click .bind_switch.bind\n wait 600");
    EXPECT_EQ(GetControl("Jump"), "Mouse Button 1");
    TapKey("K");
    EXPECT_EQ(GetControl("Jump"), "Mouse Button 1");
}

TEST_F(BindingsPageTest, SomeControlsAreRefused)
{
    // The 1 is refused for Fire only on its own: with Shift it is accepted in the first test.
    // Aiming wants an axis, which X as a key is not.
    for (const auto& [action, key] : { std::pair("Fire", "1"), std::pair("Aim sideways", "X") }) {
        Open(Action_escape_control_config);
        Choose("targeting_hud", action);
        Catch(action);
        TapKey(key);
        Play("expect shown dlg_bindings_error\n click dlg_bindings_error.pane.ok");
        TapKey("J"); // nothing waits any more
        // No undo is offered, so neither the refused key nor the J has changed anything.
        Play("expect hidden .undo\n click .main_menu");
    }
}

// Whoever aims with the mouse moves it for a while; a twitch on the way to a key is nothing.
TEST_F(BindingsPageTest, AReticleTakesTheAxisThatGoesOnMoving)
{
    Open(Action_escape_control_config);
    Choose("targeting_hud", "Aim sideways");
    // Cleared first, so that the axis found at the end must have been caught here.
    Play("click .clear_selected");
    Catch("Aim sideways");
    const auto move = [&](i32 from, i32 to) {
        for (i32 x = from; x < to; x += 10) {
            m_player.MoveTo({ x, 300 });
            Run(600);
        }
    };
    // The pointer stops at 300, 310 and 320, which is still too little. The next call adds 330 to
    // 360, and somewhere on that way the axis is taken.
    move(300, 330);
    EXPECT_EQ(GetControl("Target ReticleX"), "- -");
    move(330, 370);
    EXPECT_EQ(GetControl("Target ReticleX"), "Mouse X Axis");
}

TEST_F(BindingsPageTest, AControlIsPickedFromTheList)
{
    m_player.PlugInStick("Pad", 0b11, 1, 4);
    Open(Action_escape_control_config);
    Choose("movement", "Jump");
    for (const char* click : { "click", "doubleclick" }) { // the second time it is chosen already
        // The list of controls has no ok to show: the click on a row is the decision.
        Play("click .clear_selected\n click .bindings_keys\n expect hidden dlg_bindings_keys.pane.ok");
        Play(std::string(click) + " dlg_bindings_keys.pane.listbox \"Joystick1 Hat Left\"\n wait 600");
        EXPECT_EQ(GetControl("Jump"), "Joystick1 Hat Left") << click;
    }
    TapKey("K"); // a double click over there catches nothing here
    EXPECT_EQ(GetControl("Jump"), "Joystick1 Hat Left");

    // The mouse offers two axes, but this action does not take the sideways one.
    Choose("targeting_hud", "Aim up and down");
    Play(R"(
        click .bindings_keys
        click dlg_bindings_keys.pane.listbox "Mouse X Axis"
        expect shown dlg_bindings_error
    )");
}

// ---- the page -------------------------------------------------------------------------------------------------------

TEST_F(BindingsPageTest, ASectionIsAsThePlayerLeftIt)
{
    Open(Action_escape_control_config);
    Choose("targeting_hud", "Camera down"); // further down than the list reaches
    const i32 firstRow = GetBindingsList(GetApp())->GetFirstRow();
    // At row 0 the comparison below would prove nothing, since a list that had been reset would
    // look the same.
    EXPECT_GT(firstRow, 0);
    for (const char* away : { "targeting_hud", "misc" }) { // a click on the section itself leads nowhere
        Play(std::string("click .") + away + "\n click .targeting_hud");
        EXPECT_EQ(GetChosen(), "Camera Down");
        EXPECT_EQ(GetBindingsList(GetApp())->GetFirstRow(), firstRow);
    }
}

TEST_F(BindingsPageTest, AConflictIsSettledBeforeAnythingIsSaved)
{
    Open(Action_escape_control_config);
    Choose("squad_network", "Write to everybody");
    Catch("Write to everybody");
    TapKey("Insert"); // it lets the player jump
    // While two actions share Insert, the page can be neither accepted nor saved. The key that
    // settles the conflict appears only once one of the rows concerned is chosen.
    Play(R"(
        expect hidden .accept
        expect hidden .save
        expect shown .conflict_alert
        expect text .conflict_text Jump
        click .movement                     # which is marked
        expect hidden .clear_conflict
        click .bindingslb Jump
        click .clear_conflict
        expect shown .accept
        expect hidden .conflict_alert
    )");
    // The chosen row keeps the control and the other one loses it. Jump was chosen, so the chat is
    // left with nothing.
    EXPECT_EQ(GetControl("General Chat"), "- -");

    // The first undo brings the conflict back and hides accept again. The second takes back the
    // catch itself, and then nothing is left to undo.
    Play(R"(
        click .undo
        expect hidden .accept
        click .undo
        expect shown .accept
        expect hidden .undo
    )");
    EXPECT_EQ(GetControl("General Chat"), "Home");
    EXPECT_EQ(GetChosen(), "General Chat"); // the page goes where something was undone
}

TEST_F(BindingsPageTest, EveryCommandIsOneStepToUndo)
{
    Open(Action_escape_control_config);
    Choose("movement", "Jump");
    for (const char* command : { "clear_selected", "clear_all", "reset_default", "invert_switch.invert" }) {
        // Jump is on a key, so the inversion is tried on an action that can have an axis.
        if (std::string_view(command).starts_with("invert"))
            Choose("movement", "Walk forward");
        // The command is held for 900 milliseconds and must still leave a single step: after one
        // undo there is no second.
        Play(std::string("hold .") + command + " 900\n click .undo\n expect hidden .undo");
        EXPECT_EQ(GetControl("Jump"), "Insert") << command;
        EXPECT_FALSE(Find("Forward").inverted);
    }
}

TEST_F(BindingsPageTest, BothSwitchesShowTheInversionOfTheMouse)
{
    Open(Action_escape_control_config);
    Choose("targeting_hud", "Aim up and down");
    // Each switch changes the same record: this one turns the inversion on, the other off and then
    // on again before the page is accepted.
    Play("click .invert_mouse_y");
    EXPECT_TRUE(Find("Target ReticleY").inverted);
    Play("click .invert_switch.invert");
    EXPECT_FALSE(Find("Target ReticleY").inverted);
    Play("click .invert_switch.invert\n click .accept");
    // If opening or accepting the page flipped the inversion, the check at the start of the next
    // visit would fail.
    for (int visit = 0; visit < 3; ++visit) { // looking at it changes nothing
        EXPECT_THAT(ReadGameFile("data\\BINDINGS.DEF"), HasSubstr("\"Mouse Y Axis\"\tINVERTED"));
        Open(Action_escape_control_config);
        Play("click .accept");
    }
}

TEST_F(BindingsPageTest, SensitivityFollowsTheSlider)
{
    Open(Action_escape_control_config);
    Play("expect text .sensitivity_value 50\n click .sensitivity_ranger"); // in the middle
    // The page opens with Forward chosen, so the slider belongs to it. The value is copied, to be
    // compared after the row has changed.
    const f32 sensitivity = Find("Forward").sensitivity;
    EXPECT_GT(sensitivity, 0.5f);
    Choose("movement", "Jump");
    Play("expect hidden .sensitivity_ranger");
    Choose("movement", "Walk forward");
    Play(FormatText("expect text .sensitivity_value %.0f", sensitivity * 100));
    // Compared exactly: the page shows a rounded percentage but must not write that back.
    EXPECT_EQ(Find("Forward").sensitivity, sensitivity);
}

// ---- files ----------------------------------------------------------------------------------------------------------

TEST_F(BindingsPageTest, SetsAreSavedUnderPlainNames)
{
    Open(Action_escape_control_config);
    Choose("movement", "Jump");
    Catch("Jump");
    TapKey("F4");
    // Whoever is refused goes on writing.
    Play(R"(
        click .save
        click save_bindings.bkgnd.save
        type "..\out"
        click save_bindings.bkgnd.save
        type 2
        expect text save_bindings.bkgnd.name_input "..\out2"
        click save_bindings.bkgnd.cancel
        click .save
        type Mine
        doubleclick save_bindings.bkgnd.save
        expect shown bindings_config_window
    )");
    EXPECT_THAT(ReadGameFile("data\\Mine.DFF"), HasSubstr("\"Jump\"\tCONTROL \"F4\""));

    const std::string before = ReadGameFile("data\\STICK.DFF");
    // A name from the list brings up a question, and after "no" the writing goes on: 2 makes
    // STICK2. Choosing a row replaces the whole text. None of this may touch the file, as the
    // comparison below shows.
    Play(R"(
        click .save
        doubleclick save_bindings.bkgnd.listbox STICK
        click dlg_overwrite_bindings.pane.no
        type 2
        expect text save_bindings.bkgnd.name_input STICK2
        click save_bindings.bkgnd.listbox LEFTHAND
        type 2
        expect text save_bindings.bkgnd.name_input LEFTHAND2
        click save_bindings.bkgnd.listbox LEFTHAND
        expect text save_bindings.bkgnd.name_input LEFTHAND
        click save_bindings.bkgnd.listbox STICK
    )");
    EXPECT_EQ(ReadGameFile("data\\STICK.DFF"), before);
    Play(R"(
        click save_bindings.bkgnd.save
        click dlg_overwrite_bindings.pane.yes
        expect shown bindings_config_window
    )");
    // Both sets were saved from the same bindings, and the name leaves no trace in the contents.
    EXPECT_EQ(ReadGameFile("data\\STICK.DFF"), ReadGameFile("data\\Mine.DFF"));

    // Three rows: the two sets that were there before, and Mine.
    Play(R"(
        click .load
        expect rows load_window.bkgnd.listbox 3
        doubleclick load_window.bkgnd.listbox LEFTHAND
    )");
    EXPECT_EQ(GetControl("Forward"), "I");

    WriteGameFile("data\\Mine.DFF", "nothing");
    Play("click .load\n doubleclick load_window.bkgnd.listbox Mine");
    EXPECT_EQ(GetControl("Forward"), "I");
}

TEST_F(BindingsPageTest, WhatCannotBeWrittenStaysOnTheScreen)
{
    Open(Action_escape_control_config);
    m_machine.GetFiles().Remove("data\\BINDINGS.DEF");
    WriteGameFile("data\\BINDINGS.DEF\\FILE", ""); // a folder in the place of the file
    for (const std::size_t told : { 1, 2 }) {      // why, each time
        // The page stays open, so the player's changes are not lost and he can try again.
        Play("click .accept\n expect shown bindings_config_window");
        EXPECT_EQ(m_machine.GetWindows().GetBoxes().size(), told);
    }
}

TEST_F(BindingsPageTest, WhatAnotherProgramHasAcceptedMeanwhileStays)
{
    Open(Action_escape_control_config);
    Choose("movement", "Jump");
    Catch("Jump");
    TapKey("F4");
    // The other program moves Crouch while this page is open with its older state. Accepting must
    // add the change to Jump without putting Crouch back on Page Down.
    ChangeFile("\"Page Down\"", "\"F1\"");
    Play("click .accept\n expect hidden bindings_config_window");
    const std::string both = ReadGameFile("data\\BINDINGS.DEF");
    EXPECT_THAT(both, HasSubstr("\"Jump\"\tCONTROL \"F4\""));
    EXPECT_THAT(both, HasSubstr("\"Crouch\"\tCONTROL \"F1\""));

    Open(Action_escape_control_config);
    Catch("Jump");
    TapKey("F2");
    // Now both want F2, but the page does not know it yet. Accept finds the conflict, shows it and
    // stays open. Settling it keeps Jump, which is chosen, so Crouch ends up with nothing.
    ChangeFile("\"F1\"", "\"F2\"");
    Play(R"(
        click .accept
        expect text .conflict_text Crouch
        click .clear_conflict
        click .accept
        expect hidden bindings_config_window
    )");
    EXPECT_THAT(ReadGameFile("data\\BINDINGS.DEF"), HasSubstr("\"Crouch\"\tCONTROL \"- -\""));
}

TEST_F(BindingsPageTest, AMissingStickIsAskedAbout)
{
    // The file names a stick that is not plugged in, followed by bindings that use one.
    WriteGameFile("data\\BINDINGS.DEF", "[CUSTOM]\nJoystick0 = Pad\n\n" + ReadGameFile("data\\STICK.DFF"));
    Open(Action_escape_control_config);
    // Cancel keeps the bindings of the stick. The page is then left without accepting, so the
    // question comes up again the next time.
    Play("click dlg_bindings_reset.pane.cancel\n expect shown .accept\n click .main_menu");
    EXPECT_EQ(GetControl("Forward"), "Joystick1 Y Axis");

    Open(Action_escape_control_config);
    // Ok clears what needs the stick, while Jump keeps its key. The second click of the pair must
    // do no harm on the page behind.
    Play("doubleclick dlg_bindings_reset.pane.ok\n expect shown .accept");
    EXPECT_EQ(GetControl("Forward"), "- -");
    EXPECT_EQ(GetControl("Jump"), "Insert");
}

TEST_F(BindingsPageTest, EscapeClosesWhatWasOpenedAndThenThePage)
{
    GetApp();
    Run(500);
    // A copy of the open pages, taken before anything is opened. Each round has to come back to
    // exactly this.
    const std::vector<PageStep> pages = g_Pages;
    // Each entry closes again what it has opened. The last one has a question on top of the save
    // window and therefore needs two Escapes.
    for (const char* open : { "wait 1", "click .bindings_keys\n key Escape", "click .load\n key Escape",
             "click .save\n key Escape", "click .bind_switch.bind\n key Escape",
             "click .save\n doubleclick save_bindings.bkgnd.listbox STICK\n key Escape\n key Escape" }) {
        SCOPED_TRACE(open);
        // The cleared control gives the page something to undo. That undo is still there after the
        // inner Escape shows that only the inner window was closed and the page kept its state.
        Play("key Escape\n click escape.bkgnd.control_config\n click .clear_selected\n " + std::string(open) + R"(
            wait 700
            expect shown bindings_config_window
            expect shown .undo
            key Escape
            expect hidden escape
            expect hidden bindings_config_window
            expect shown splash_options
        )");
        EXPECT_EQ(g_Pages, pages);
    }

    Open(Action_escape_control_config);
    Play("click .load\n expect rows load_window.bkgnd.listbox 2\n click load_window.bkgnd.cancel");
    Choose("movement", "Jump"); // the list waits for nothing
    EXPECT_EQ(GetControl("Jump"), "Insert");
}
