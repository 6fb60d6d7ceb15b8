/*
 * Checks how bindings behave when they are edited: which assignments clash, what opposite actions
 * share on an axis, and what undo brings back. The tests work on m_bindings, partly through
 * helpers of the fixture, and compare the control names that come out, with "- -" for an action
 * without one. The tables call Start() anew for each case, so that no case builds on the changes
 * of the one before.
 */
#include "bindings_test.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

TEST_F(BindingsTest, ActionsOnOneControlAreInConflict)
{
    const struct
    {
        const char* action;
        const char* control;
        const char* link;
        const char* conflict;
    } k_Cases[] = {
        { "Weapon Fire", "insert", "", "Jump" }, // in any letter case
        { "Weapon Fire", "Insert", "Ctrl", "" },
        { "Weapon Fire", "N", "Ctrl", "Clear Artillery Target" },
        { "Weapon Fire", "- -", "", "" },
        { "Backward", "W", "", "Forward" },            // a key has no two halves
        { "Backward", "Joystick1 Y Axis", "", "" },    // Forward comes along
        { "Roll Left", "Joystick1 Button 1", "", "" }, // Roll Right does not
        { "Weapon Fire", "Mouse X Axis", "", "Target ReticleX" },
    };
    PlugInLever();
    for (const auto& c : k_Cases) {
        SCOPED_TRACE(FormatText("%s on %s", c.action, c.control));
        Start();
        const bool conflict = *c.conflict != '\0';
        // A conflict is reported, but the assignment stands: the clash is saved and found again
        // after the load below.
        EXPECT_EQ(m_bindings->AssignBinding(FindAction(c.action), c.control, c.link),
            conflict ? binding_result::k_Conflict : 0);
        EXPECT_EQ(m_bindings->HasConflict(), conflict);
        EXPECT_EQ(GetConflict(c.action), c.conflict);
        if (conflict) {
            EXPECT_EQ(GetConflict(c.conflict), c.action);
        }

        // A file that was saved like that shows it as well.
        ASSERT_EQ(m_bindings->SaveBindings("CLASH", BindingsFile::Set), 0);
        Start();
        m_bindings->LoadBindings("CLASH", BindingsFile::Set);
        EXPECT_EQ(GetConflict(c.action), c.conflict);
    }
}

TEST_F(BindingsTest, OppositeActionsShareTheAxisOfAStick)
{
    PlugInLever();
    Start();
    Assign("Forward", "Joystick1 Y Axis");
    EXPECT_EQ(GetControl("Backward"), "Joystick1 Y Axis");
    BindingRecord forward = Find("Forward");
    forward.inverted = true;
    forward.sensitivity = 0.75f;
    m_bindings->StoreBinding(FindAction("Forward"), forward);
    EXPECT_TRUE(Find("Backward").inverted);
    EXPECT_EQ(Find("Backward").sensitivity, 0.75f);

    Assign("Forward", "W"); // both give the axis up
    EXPECT_EQ(GetControl("Backward"), "- -");

    // Two assignments were made with a StoreBinding between them, and two undos empty the history:
    // StoreBinding adds no step of its own. The first undo brings back the shared axis, the second
    // the keys W and S.
    m_bindings->UndoBindingChange();
    EXPECT_EQ(GetControl("Backward"), "Joystick1 Y Axis");
    m_bindings->UndoBindingChange();
    EXPECT_EQ(GetControl("Forward"), "W");
    EXPECT_EQ(GetControl("Backward"), "S");
    EXPECT_FALSE(m_bindings->CanUndo());
}

TEST_F(BindingsTest, TheWinnerOfAConflictKeepsItsControl)
{
    Assign("Weapon Fire", "N", "Ctrl");
    Assign("Jump", "N", "Ctrl");
    EXPECT_EQ(GetConflict("Weapon Fire"), "Jump"); // the newcomer
    // The argument is the winner. Three actions hold Ctrl + N here, Clear Artillery Target among
    // them, and the two others lose it in one step, which a single undo takes back.
    m_bindings->ClearBindingConflict(FindAction("Weapon Fire"));
    EXPECT_FALSE(m_bindings->HasConflict());
    EXPECT_EQ(GetControl("Weapon Fire"), "Ctrl + N");
    EXPECT_EQ(GetControl("Jump"), "- -");
    EXPECT_EQ(GetControl("Clear Artillery Target"), "- -");

    m_bindings->UndoBindingChange();
    EXPECT_EQ(GetControl("Jump"), "Ctrl + N");
    EXPECT_EQ(GetControl("Clear Artillery Target"), "Ctrl + N");
    EXPECT_TRUE(m_bindings->HasConflict());
}

TEST_F(BindingsTest, EveryChangeCanBeUndone)
{
    const struct
    {
        const char* name;
        std::function<void()> change;
        const char* control; // of Jump afterwards
    } k_Cases[] = {
        { "one control", [&] { Assign("Jump", "J"); }, "J" },
        { "all", [&] { m_bindings->ClearAllBindings(); }, "- -" },
        { "all, twice", [&] { m_bindings->ClearAllBindings(), m_bindings->ClearAllBindings(); }, "- -" },
        { "defaults", [&] { m_bindings->LoadDefaultBindings(); }, "Insert" },
    };
    // Gives Jump a control other than its default Insert, so an undo that merely loaded the
    // defaults would fail.
    WriteGameFile("OTHER.DFF", "TARGETING_HUD { BINDINGS \"Jump\" CONTROL \"H\" LINK \"SHIFT\" }");
    for (const auto& c : k_Cases) {
        SCOPED_TRACE(c.name);
        Start();
        m_bindings->LoadBindings("OTHER", BindingsFile::Set);
        Assign("Crouch", "Y");
        const std::vector<std::string> before = GetControls();
        c.change();
        EXPECT_EQ(GetControl("Jump"), c.control);
        // One undo must suffice in each case, also after clearing all twice: the second clearing
        // changes nothing and may not add a step.
        EXPECT_GE(m_bindings->UndoBindingChange(), 0);
        EXPECT_EQ(GetControls(), before);
        EXPECT_EQ(Find("Jump").section, section::k_TargetingHud);

        // For a change of one control the result is the index of its action; -1 means that nothing
        // was left to undo.
        EXPECT_EQ(m_bindings->UndoBindingChange(), FindAction("Crouch"));
        EXPECT_EQ(GetControl("Crouch"), "Page Down");
        EXPECT_FALSE(m_bindings->CanUndo());
        EXPECT_EQ(m_bindings->UndoBindingChange(), -1);
    }
}

TEST_F(BindingsTest, AMissingStickGivesItsControlsBack)
{
    EXPECT_THAT(m_bindings->FindMissingSticks(), IsEmpty());
    WriteGameFile("BINDINGS.DEF", "[CUSTOM]\nJoystick0 = LEVER\nJoystick1 = Wheel\n\n" + ReadGameFile("STICK.DFF"));
    PlugInLever();
    // The file counts sticks from 0 and the result from 1: Joystick1, the Wheel, is stick 2, whose
    // controls are called Joystick2.
    EXPECT_THAT(m_bindings->FindMissingSticks(), ElementsAre(2));

    Start();
    Assign("Jump", "Joystick2 Button 1");
    Assign("Crouch", "Joystick2 Button 1");
    // Jump and Crouch clash on stick 2; unbinding it frees both and ends the conflict, while
    // Forward keeps the axis of stick 1.
    m_bindings->UnbindSticks({ 2 });
    EXPECT_EQ(GetControl("Jump"), "- -");
    EXPECT_EQ(GetControl("Forward"), "Joystick1 Y Axis");
    EXPECT_FALSE(m_bindings->HasConflict());
}

TEST_F(BindingsTest, TheGameKeepsSixKeysForItself)
{
    // Both ends of the range 1 to 6 are tried, and 7 just beyond it. A link such as Ctrl makes a
    // digit free.
    EXPECT_TRUE(BindingsManager::IsReservedBinding("1", ""));
    EXPECT_TRUE(BindingsManager::IsReservedBinding("6", ""));
    EXPECT_FALSE(BindingsManager::IsReservedBinding("3", "Ctrl"));
    EXPECT_FALSE(BindingsManager::IsReservedBinding("7", ""));
    EXPECT_FALSE(BindingsManager::IsReservedBinding("F1", ""));
}
