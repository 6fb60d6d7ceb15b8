/*
 * Checks how key bindings pass between the game's text files and the records of a BindingsManager.
 * Most tests put a file into the fixture's game folder, load it by name and compare the shown
 * controls, or save and compare the text. A new start between the steps drops the records, so what
 * is found afterwards comes from the files and the sticks attached at that moment. The last test
 * calls the parser and the writer directly, on damaged bytes.
 */
#include "bindings/bindings_text.h"
#include "bindings_test.h"
#include "support/mutation.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

// The fixture has loaded BINDINGS.DEF and translated its names, so a save made at once has to undo
// that translation to the letter.
TEST_F(BindingsTest, WhatIsSavedIsReadAgain)
{
    const std::string before = ReadGameFile("BINDINGS.DEF");
    ASSERT_EQ(m_bindings->SaveBindings(k_BindingsName, BindingsFile::Current), 0);
    EXPECT_EQ(ReadGameFile("BINDINGS.DEF"), before);
    // Saving leaves the records in their translated form; only the text in the file goes back to
    // the file's own names and counts.
    EXPECT_EQ(GetControl("Clear Artillery Target"), "Ctrl + N");
    EXPECT_EQ(GetControl("Weapon Fire"), "Mouse Button 1"); // the file counts from 0
    EXPECT_EQ(GetControl("Camera Up"), "Up");               // a key, no direction of a hat
    EXPECT_EQ(GetControl("Stand Up"), "Page Up");
}

TEST_F(BindingsTest, AStickKeepsItsBindingsWhileItIsAway)
{
    const u32 stick = PlugInLever();
    // The fixture started before the lever was there, and a stick becomes known only at a start.
    Start();
    ASSERT_EQ(m_bindings->LoadBindings("STICK", BindingsFile::Set), 0);
    EXPECT_EQ(GetControl("Forward"), "Joystick1 Y Axis");
    EXPECT_EQ(GetControl("Jump Jets"), "Joystick1 Button 3");
    EXPECT_EQ(GetControl("Camera Right"), "Joystick1 Hat Right");
    EXPECT_FALSE(m_bindings->HasConflict());
    const std::vector<std::string> before = GetControls();

    ASSERT_EQ(m_bindings->SaveBindings(k_BindingsName, BindingsFile::Current), 0);
    // With a stick attached, the current file is the set with a section in front that names the
    // stick. The blank before the line break belongs to the name "Lever ".
    EXPECT_EQ(ReadGameFile("BINDINGS.DEF"), "[CUSTOM]\nJoystick0 = Lever \n\n" + ReadGameFile("STICK.DFF"));

    m_player.PullOutStick(stick);
    Start();
    EXPECT_FALSE(m_bindings->HasConflict());
    // The number follows the shown names, Joystick1, and not the Joystick0 of the file.
    EXPECT_THAT(m_bindings->FindMissingSticks(), ElementsAre(1));
    ASSERT_EQ(m_bindings->SaveBindings(k_BindingsName, BindingsFile::Current), 0);
    // The bindings to the absent stick are still written; only the section that names attached
    // sticks is gone.
    EXPECT_EQ(ReadGameFile("BINDINGS.DEF"), ReadGameFile("STICK.DFF"));

    PlugInLever();
    Start();
    EXPECT_EQ(GetControls(), before);
    EXPECT_FALSE(m_bindings->HasConflict());
}

// A hat serves two opposite actions as an axis: the file marks the other half of it.
TEST_F(BindingsTest, DirectionsOfAHatKeepTheirInversion)
{
    PlugInLever();
    // For Forward, Hat Up and Hat Left are marked when the record is inverted, Hat Right and Hat
    // Down when it is not. Target ReticleY takes Hat Right the other way round: marked when
    // inverted. So the mark depends on action, direction and inversion together.
    const struct
    {
        const char* action;
        const char* direction;
        bool inverted, marked;
    } k_Cases[] = {
        { "Forward", "Hat Up", false, false },
        { "Forward", "Hat Up", true, true },
        { "Forward", "Hat Right", false, true },
        { "Forward", "Hat Right", true, false },
        { "Forward", "Hat Down", true, false },
        { "Forward", "Hat Left", true, true },
        { "Target ReticleY", "Hat Right", false, false },
        { "Target ReticleY", "Hat Right", true, true },
    };
    for (const auto& c : k_Cases) {
        SCOPED_TRACE(FormatText("%s on %s, %d", c.action, c.direction, c.inverted));
        Start();
        const std::string control = std::string("Joystick1 ") + c.direction;
        BindingRecord record = Find(c.action);
        record.control = control;
        record.inverted = c.inverted;
        m_bindings->StoreBinding(FindAction(c.action), record);
        ASSERT_EQ(m_bindings->SaveBindings("HAT", BindingsFile::Set), 0);
        // Searching from "Abort" on keeps an INVERTED of an earlier entry from answering for the
        // hat. If the word were absent, substr would throw and the test would fail.
        const std::string hats = ReadGameFile("HAT.DFF").substr(ReadGameFile("HAT.DFF").find("Abort"));
        EXPECT_EQ(hats.find("INVERTED") != hats.npos, c.marked);
        EXPECT_THAT(hats, HasSubstr("\tBINDINGS \"POV_"));

        // Starting anew throws the stored record away, so the direction and inversion below can
        // only come from HAT.DFF.
        Start();
        ASSERT_EQ(m_bindings->LoadBindings("HAT", BindingsFile::Set), 0);
        EXPECT_EQ(Find(c.action).control, control);
        EXPECT_EQ(Find(c.action).inverted, c.inverted);
    }
}

TEST_F(BindingsTest, FilesFromOtherHandsAreUnderstood)
{
    // Result 3 does not mean that nothing was taken over: "Fly" is no action, yet the "Jump" after
    // it still gets K. "Insert" is what Jump has from the fixture's files, so it stands for a
    // binding left alone. Mouse buttons and sticks count one higher when shown: "Mouse Button 2"
    // becomes 3 and "Joystick1 Button 0" becomes "Joystick2 Button 0", its button unchanged. A
    // stick number too large for 32 bits stays as written.
    const struct
    {
        const char* text;
        i32 result;
        const char* action;
        const char* control;
    } k_Cases[] = {
        { "MOVEMENT { BINDINGS Jump CONTROL J}", 0, "Jump", "J" },
        { "movement\n{\nbindings \"jump\"\n\n control \"Page Up\" }", 0, "Jump", "Page Up" },
        { "MOVEMENT { BINDINGS \"Jump\" CONTROL \"J\" LINK \"ALT\" }", 0, "Jump", "Alt + J" },
        { "MOVEMENT { BINDINGS \"Jump\" CONTROL \"J\" LINK \"Nothing\" }", 0, "Jump", "J" },
        { "MOVEMENT { BINDINGS \"Jump\" CONTROL \"Mouse Button 2\" } TARGETING_HUD BINDINGS }", 3, "Jump",
            "Mouse Button 3" }, // a section without its brace ends the reading; what was read is translated
        { "MOVEMENT { * BINDINGS \"Jump\" CONTROL \"J\" }", 0, "Jump", "Insert" }, // the star ended the section
        { "MOVEMENT { BINDINGS \"Fly\" CONTROL \"J\"\n BINDINGS \"Jump\" CONTROL \"K\" }", 3, "Jump", "K" },
        { "MOVEMENT { BINDINGS \"Jump\" BINDINGS \"Fly\"\n CONTROL \"J\" }", 3, "Jump", "Insert" },
        { "MOVEMENT { BINDINGS \"Fly\" }\n SYSTEM { }", 0, "Jump", "Insert" }, // only the last section's actions count
        { "MOVEMENT { BINDINGS \"Jump\" CONTROL \"Joystick1 Button 0\" }", 0, "Jump", "Joystick2 Button 0" },
        { "MOVEMENT { BINDINGS \"Jump\" CONTROL \"Joystick99999999999 X\" }", 0, "Jump", "Joystick99999999999 X" },
        { "MOVEMENT { BINDINGS \"Jump\" CONTROL \"Joystick\" }", 0, "Jump", "Joystick" },
        { "MOVEMENT { BINDINGS \"POV_UP\" CONTROL \"JOYSTICK4 POV 0\" BINDINGS \"Jump\" CONTROL \"JOYSTICK4 POV 0\" }",
            0, "Jump", "Joystick5 Hat Right" },
        { "[CUSTOM]\nJoystick0 = a MOVEMENT { pad\n\nMOVEMENT { BINDINGS \"Jump\" CONTROL \"J\" }", 0, "Jump", "J" },
        { "[CUSTOM]\nJoystick0 = pad", 3, "Jump", "Insert" },
        { "Hello", 3, "Previous Target", "Ctrl + T" },
        { "", 3, "Jump", "Insert" },
    };
    for (const auto& c : k_Cases) {
        SCOPED_TRACE(c.text);
        Start();
        WriteGameFile("HAND.DFF", c.text);
        EXPECT_EQ(m_bindings->LoadBindings("HAND", BindingsFile::Set), c.result);
        EXPECT_EQ(GetControl(c.action), c.control);
        EXPECT_EQ(GetControl("Weapon Fire"), "Mouse Button 1"); // as before, and not counted up again
    }
}

TEST_F(BindingsTest, SensitivityIsReadToTheEndOfTheLine)
{
    const struct
    {
        const char* text;
        f32 sensitivity;
    } k_Cases[] = { { "0.25", 0.25f }, { "\t 1", 1 }, { "nan", 0.5f }, { "inf", 0.5f }, { "much", 0.5f } };
    for (const auto& c : k_Cases) {
        Start();
        // The value takes the rest of its line, so the closing brace needs a line of its own.
        WriteGameFile("HAND.DFF", FormatText("MOVEMENT {\nBINDINGS \"Forward\" SENSITIVITY %s\n}", c.text));
        m_bindings->LoadBindings("HAND", BindingsFile::Set);
        EXPECT_EQ(Find("Forward").sensitivity, c.sensitivity) << c.text;
    }
}

// Translations are read as pairs. The first pair for a name decides what is shown, while the way
// back also knows later ones, in whatever case: "einf" still leads to "Insert".
TEST_F(BindingsTest, TheFirstTranslationOfAControlHolds)
{
    WriteGameFile("BINDINGS.TRA",
        "TRANSLATION { \"Jump\" \"Hop\" \"Fly\" \"Soar\" }\n"
        "KEY_TRANSLATION { \"Insert\" \"Ins\" \"Insert\" \"Einf\" \"Space\" }");
    Start();
    EXPECT_EQ(Find("Jump").displayName, "Hop");
    EXPECT_EQ(Find("Crouch").displayName, "Crouch"); // as the bindings file has it
    EXPECT_EQ(GetControl("Jump"), "Ins");
    EXPECT_EQ(GetControl("Jump Jets"), "Space"); // its translation is missing
    EXPECT_EQ(m_bindings->GetNames().UntranslateBindingName("einf"), "Insert");

    WriteGameFile("BINDINGS.TRA", "TRANSLATION { }"); // without the second block buttons count as in files
    Start();
    EXPECT_EQ(GetControl("Weapon Fire"), "Mouse Button 0");
}

TEST_F(BindingsTest, WithoutACurrentFileTheDefaultsHold)
{
    // The file is there but holds no bindings, which counts the same as having none.
    WriteGameFile("BINDINGS.DEF", "MOVEMENT");
    Start();
    EXPECT_EQ(GetControl("Jump"), "Insert");

    // Now the manager has bindings, so loading the same useless file again must not put the
    // defaults over J.
    Assign("Jump", "J");
    m_bindings->LoadCurrentBindings(); // there is something to go on with
    EXPECT_EQ(GetControl("Jump"), "J");
}

// Cuts the file at every character from the name of one action to the end of its line. Neither a
// half-read entry nor the entries after the cut may change a control.
TEST_F(BindingsTest, WhatACutHasTakenComesFromTheDefaults)
{
    const std::string whole = ReadGameFile("BINDINGS.DEF");
    const std::vector<std::string> before = GetControls();
    std::size_t end = whole.find("\"Clear Artillery Target\"");
    for (; whole[end] != '\n'; ++end) {
        WriteGameFile("BINDINGS.DEF", whole.substr(0, end));
        Start();
        EXPECT_EQ(GetControls(), before) << "up to " << whole.substr(end - 20, 20);
    }
    // Makes sure that the cuts went through the whole entry, up to its link: "CTRL" with its
    // quotes is six characters.
    EXPECT_EQ(whole.substr(end - 6, 6), "\"CTRL\"");
}

TEST_F(BindingsTest, NoNameLeadsOutOfTheFolder)
{
    for (const char* name : { "", "..", "..\\x", "a/b", "C:x" }) {
        EXPECT_EQ(m_bindings->SaveBindings(name, BindingsFile::Set), binding_result::k_NoName) << name;
        EXPECT_EQ(m_bindings->LoadBindings(name, BindingsFile::Set), binding_result::k_NoName) << name;
    }
    // These hold no separator and name no parent folder, but saving refuses them too.
    for (const char* unlisted : { ".mine", "  " })
        EXPECT_EQ(m_bindings->SaveBindings(unlisted, BindingsFile::Set), binding_result::k_NoName) << unlisted;
}

TEST_F(BindingsTest, WhatCannotBeWrittenIsReported)
{
    WriteGameFile("FULL.DFF\\FILE", ""); // a folder stands where the file should
    // The name itself is good, so the result must differ from k_NoName.
    EXPECT_EQ(m_bindings->SaveBindings("FULL", BindingsFile::Set), binding_result::k_NotWritten);
}

TEST_F(BindingsTest, DamagedFilesAreReadWithoutHarm)
{
    PlugInLever();
    const Sticks sticks = LookAtSticks();
    const auto read = [&](std::span<const u8> bytes) {
        // Records and names are copied for each input, so what one damaged text changes does not
        // reach the next.
        BindingRecords records = m_bindings->GetRecords();
        ControlNames names = m_bindings->GetNames();
        const std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
        ParseBindings(ReadCustomSection(text).rest, sticks, &records, &names);
        // Whatever was read must still be writable. The attached lever is what makes the text
        // begin with its section.
        EXPECT_THAT(WriteBindings(records, names, sticks), StartsWith("[CUSTOM]\n"));
    };
    ReadDamaged("[CUSTOM]\nJoystick0 = Lever\n\n" + ReadGameFile("STICK.DFF"), read);
    // A translation file is no bindings file, so here the parser meets blocks of another kind.
    ReadDamaged(ReadGameFile("BINDINGS.TRA"), read);
    ReadDamaged("MOVEMENT { BINDINGS \"POV_UP\" CONTROL \"JOYSTICK0 POV 0\" INVERTED SENSITIVITY 1\n}", read);
}
