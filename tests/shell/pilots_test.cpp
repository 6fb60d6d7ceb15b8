// The pages of the player's pilots.
#include "gamedata/game_files.h"
#include "gamedata/pilot_roster.h"
#include "shell/controls/list_items.h"
#include "shell/controls/shell_list_box.h"
#include "shell/navigation.h"
#include "shell/screens/page_controls.h"
#include "shell/screens/pilots.h"
#include "shell/shell_app.h"
#include "support/bytes.h"
#include "support/full_disk.h"
#include "support/page_test.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

class PilotsTest : public PageTest
{
protected:
    PilotsTest()
    {
        Open(Action_splash_all_singles);
        Open(Action_splash_single_player);
    }

    void SignOn(const std::string& name)
    {
        if (!IsOpen(window_id::k_CharacterRegister))
            Play("click low_new_pilot.btn");
        ShowText(GetApp(), control_id::k_CharacterRegister_NameInput, name);
        Play("click low_register_pilot.btn");
    }

    const PilotRoster& GetRoster() { return *GetApp().GetData().GetRoster(); }

    // The marked one in brackets.
    std::vector<std::string> GetRows()
    {
        const auto* list = GetApp().GetWindows().GetControl<ShellListBox>(control_id::k_CharacterListbox_LbName);
        std::vector<std::string> rows;
        for (i32 i = 0; i < list->GetRowCount(); ++i) {
            const auto* row = static_cast<const ListItemBase*>(list->GetItem(i));
            rows.push_back(row->IsSelected() ? '[' + std::string(row->GetText()) + ']' : row->GetText());
        }
        return rows;
    }
};

TEST_F(PilotsTest, ANameIsNoLongerThanTheGameCanTell)
{
    SignOn(std::string(32, 'a'));
    EXPECT_THAT(GetRows(), ElementsAre('[' + std::string(31, 'a') + ']'));
    EXPECT_EQ(GetRoster().GetCurrent()->defaultChassis, "Lantern");
}

TEST_F(PilotsTest, NobodySignsOnWithoutANameAndAMachine)
{
    SignOn("  ");
    ShowText(GetApp(), control_id::k_CharacterInitchassisBtn_Btn, "CHOOSE");
    SignOn("Ana");
    EXPECT_EQ(GetRoster().GetIndex().GetCount(), 0u);
    EXPECT_TRUE(IsOpen(window_id::k_CharacterRegister));

    OpenPopup(GetApp(), window_id::k_CharacterInitchassisPopuplist);
    Play(R"(
        click character_initchassis_popuplist.pl_chassis "Badger"
        expect hidden character_initchassis_popuplist
        expect text character_initchassis_btn.btn "Badger"
    )");
    SignOn("Ana");
    EXPECT_EQ(GetRoster().GetCurrent()->defaultChassis, "Badger");
}

TEST_F(PilotsTest, WhoCannotBeSavedDoesNotPlay)
{
    SignOn("Ana");
    {
        const FullDisk disk;
        SignOn("Bo");
    }
    EXPECT_THAT(m_machine.GetWindows().GetBoxes(), testing::SizeIs(1)); // for all that was not written
    EXPECT_TRUE(IsOpen(window_id::k_CharacterRegister));
    EXPECT_THAT(GetRows(), ElementsAre("[Ana]"));
    EXPECT_EQ(GetRoster().GetCurrent()->name, "Ana");
    SignOn("Bo");
    EXPECT_THAT(GetRows(), ElementsAre("Ana", "[Bo]"));
}

// Until then other programs in the same folder wait, and he may not be there to read it.
TEST_F(PilotsTest, WhatCannotBeSavedIsToldWhenAllIsWritten)
{
    GetApp();
    {
        const FullDisk disk;
        const auto lock = plat::Current().GetFiles().Lock();
        EXPECT_FALSE(SaveGameFile("a", Bytes("more than there is room for")));
        EXPECT_THAT(m_machine.GetWindows().GetBoxes(), testing::IsEmpty());
    }
    Run(20);
    EXPECT_THAT(m_machine.GetWindows().GetBoxes(), testing::SizeIs(1));
}

TEST_F(PilotsTest, OnlyTheMarkedPilotIsSentHome)
{
    for (const char* name : { "Ana", "Bo", "Cleo" })
        SignOn(name);
    const std::string file = "data\\" + GetRoster().GetFileName("Bo") + ".CHR";
    WriteGameFile(file, ReadGameFile(file) + "damaged");
    Play("key Escape\nclick escape.bkgnd.exit\nagain");
    Open(Action_splash_single_player);
    EXPECT_THAT(GetRows(), ElementsAre("[Ana]", "Bo", "Cleo"));
    Play("click character_listbox.lb_name \"Bo\"");
    EXPECT_THAT(GetRows(), ElementsAre("[Ana]", "Bo", "Cleo"));

    {
        const FullDisk disk; // the list cannot be written: he stays
        Play("click low_delete_pilot.btn\nclick dlg_delete_pilot.pane.yes");
    }
    EXPECT_THAT(GetRows(), ElementsAre("[Ana]", "Bo", "Cleo"));
    Play("click low_delete_pilot.btn\nclick dlg_delete_pilot.pane.yes");
    EXPECT_THAT(GetRows(), ElementsAre("Bo", "[Cleo]"));
    EXPECT_EQ(GetRoster().GetCurrent()->name, "Cleo");
}

TEST_F(PilotsTest, WhoIsDismissedInAnotherProgramLeavesTheList)
{
    for (const char* name : { "Ana", "Bo", "Cleo" })
        SignOn(name);
    GameFiles files;
    PilotRoster other(files);
    EXPECT_EQ(other.Load("CHINVTRY"), 0);
    const auto dismiss = [&](const char* name) {
        other.LoadPilot(nullptr, name);
        EXPECT_EQ(other.DeletePilot(), 0);
    };
    Play("key Escape\nclick escape.bkgnd.exit\nagain");
    Open(Action_splash_single_player);
    dismiss("Bo");
    Play("click character_listbox.lb_name \"Bo\"");
    EXPECT_THAT(GetRows(), ElementsAre("[Ana]", "Cleo"));

    dismiss("Ana"); // who plays here
    Play("click back_character_scrn.back");
    Open(Action_splash_single_player);
    EXPECT_THAT(GetRows(), ElementsAre("[Cleo]"));
    SignOn("Ana");
    EXPECT_THAT(GetRows(), ElementsAre("Cleo", "[Ana]"));
    for (const char* name : { "Cleo", "Ana" }) {
        other.Update();
        dismiss(name);
    }
    Play("click character_listbox.lb_name \"Cleo\"");
    EXPECT_THAT(GetRows(), ElementsAre());
    Play("expect hidden low_delete_pilot");

    // Only one is left, and he cannot be read.
    SignOn("Bo");
    SignOn("Dan");
    const std::string file = "data\\" + GetRoster().GetFileName("Bo") + ".CHR";
    WriteGameFile(file, ReadGameFile(file) + "damaged");
    Play("key Escape\nclick escape.bkgnd.exit\nagain");
    Open(Action_splash_single_player);
    Play("click character_listbox.lb_name \"Dan\"");
    other.Update();
    dismiss("Dan");
    Play("click back_character_scrn.back");
    Open(Action_splash_single_player);
    EXPECT_THAT(GetRows(), ElementsAre("[Bo]"));
}

TEST_F(PilotsTest, TheCardTellsOfTheOneWhoPlays)
{
    SignOn("Ana");
    GetRoster().GetCurrent()->stats = { .difficulty = 2, .kills = 31, .killed = 3, .accuracy = 0.75F, .sorties = 14 };
    Play(R"(
        rightclick character_listbox.lb_name row 1
        expect text character_stats.bg.diff_val "2"
        expect text character_stats.bg.kills_val "31"
        expect text character_stats.bg.killed_val "3"
        expect text character_stats.bg.acc_val "75.00 %"
        expect text character_stats.bg.sorties_val "14"
    )");
    Open(Action_low_new_pilot); // by a key: no click outside has closed it
    Play("expect hidden character_stats");
}
