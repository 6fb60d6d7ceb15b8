// The gear editor: the way in and out, and what becomes of an edited machine.
#include "shell/screens/gear_editor.h"

#include "core/base/text.h"
#include "gamedata/game_files.h"
#include "gamedata/gear_database.h"
#include "gamedata/gear_record.h"
#include "shell/navigation.h"
#include "shell/screens/instant_action.h"
#include "shell/screens/launch.h"
#include "shell/screens/page_controls.h"
#include "shell/screens/popups.h"
#include "shell/screens/squad.h"
#include "shell/shell_app.h"
#include "support/full_disk.h"
#include "support/page_test.h"

// The helpers put a machine into the first friend's place in instant action and open the editor on
// it, so that tests find the saved result in GetFriend(0). The scripts act through the windows,
// while the tests reach into the database for what no window shows.
class GearEditorTest : public PageTest
{
protected:
    GearDatabase& GetGears() { return *GetApp().GetData().GetGearDatabase(); }
    ConfigEntry& GetFriend(i32 row) { return *GetIaEntry(k_Friends, row); }

    // Both names must be known, as the chassis is used without a check for null.
    void Fly(ConfigEntry& entry, const char* chassis, const char* variant)
    {
        const ChassisEntry* machine = GetChassis(GetApp(), chassis);
        SetVehicle(entry, *machine, machine->FindVariant(variant), GetGears());
        entry.state = EntryState::InUse;
    }

    // From instant action, where everything can be changed.
    void OpenEditor(const char* chassis, const char* variant)
    {
        // The flag, the selected entry and its machine must be set before the action, because the
        // editor opens on what is selected.
        GetApp().SetFlag(app_flag::k_InstantAction, true);
        g_pSelectedIaEntry = &GetFriend(0);
        Fly(GetFriend(0), chassis, variant);
        Open(Action_low_ia_gear);
    }

    // Without a second look at the machine.
    void SaveAs(const char* name)
    {
        // The name is put straight into the field, without keys, and then accepted as by the
        // button. A question about the name may still be open afterwards.
        ShowText(GetApp(), control_id::k_GearTitleVariant_Input, name);
        Open(Action_low_accept_gear);
    }
};

TEST_F(GearEditorTest, TellsAllOfAMachine)
{
    Open(Action_splash_all_singles);
    const IdList page = g_OpenWindows;
    OpenEditor("Lantern", "Storm");
    Play(R"(
        shot editor.png
        expect text gear_title_chassis.name "Lantern"
        expect text gear_subtitle_variant_btn.btn "Storm"
        expect enabled gear_subtitle_chassis_btn.sw.btn
        expect text gear_notes_stats.sw.movement_walk_val "48"
        expect text gear_notes_stats.sw.movement_wheel "Skates"
        expect hidden low_delete_gear
        click gear_notes_stats.sw
        key Escape
        key Escape
        expect hidden escape
        shot editor_tuning_tab.png
        doubleclick back.back
    )");
    // The same windows as before the editor: the second click of the pair must not go back one
    // page further.
    EXPECT_EQ(g_OpenWindows, page);

    OpenEditor("Ferry", "Line"); // which has no second drive
    Play(R"(
        expect text gear_notes_stats.sw.movement_wheel ""
        expect text gear_notes_stats.sw.movement_wheel_val ""
    )");
}

TEST_F(GearEditorTest, OnlyThePlayersOwnMachineIsChangedInACampaign)
{
    const struct
    {
        i32 slot;
        bool canChange;
    } k_Cases[] = { { 0, true }, { 2, false } };
    // The slot decides whether the windows for accepting and modifying are there. The chassis
    // cannot be swapped in either case.
    for (const auto& c : k_Cases) {
        g_pSelectedPilotSlot = &k_PilotSlots[c.slot];
        GetApp(); // forgets what was selected, when it starts
        g_pSelectedPilotSlot = &k_PilotSlots[c.slot];
        OpenGearEditor(GetApp(), GetGears().variants.SelectVariant("Lantern", "Storm"));
        EXPECT_EQ(IsOpen(window_id::k_LowAcceptGear), c.canChange);
        EXPECT_EQ(IsOpen(window_id::k_LowModifyItem), c.canChange);
        Play("expect disabled gear_subtitle_chassis_btn.sw.btn");
        Play("key Escape\nkey Escape"); // the escape window does not close the editor below it
        EXPECT_TRUE(GetApp().GetFlag(app_flag::k_GearEditor));
        Play("click back.back");
        EXPECT_FALSE(GetApp().GetFlag(app_flag::k_GearEditor));
    }
}

TEST_F(GearEditorTest, AChangedMachineIsSavedUnderANameOfItsOwn)
{
    OpenEditor("Lantern", "Storm");
    // An enemy with the same variant shows that saving changes the edited entry and no other.
    Fly(*GetIaEntry(k_Enemies, 3), "Lantern", "Storm");
    Play(R"(
        click gear_notes_stats.sw
        click low_modify_item.btn
        expect text gear_title_variant.input "My version"
        shot editor_tuning.png
    )");
    // Set directly in place of moving the controls. The values reach the machine only when the
    // inner page is accepted.
    g_EditStats[static_cast<std::size_t>(Stat::Armor)] = 12;
    Play(R"(
        click low_accept_structure.btn
        expect text gear_notes_stats.sw.armor_val "12"
        expect text gear_title_variant.input "My version"
        click low_accept_gear.btn
        expect hidden gear_image
    )");
    // A copy, since opening the editor again below writes over this entry.
    const ConfigEntry saved = GetFriend(0);
    EXPECT_EQ(saved.variantName, "My version");
    EXPECT_EQ(GetIaEntry(k_Enemies, 3)->variantName, "Storm");
    // The variant it was made from still has its 16.
    EXPECT_EQ(GetGears().variants.FindVariant("Lantern", "Storm")->GetStat(Stat::Armor), 16);

    // After a new start the variant has to come from its file, and its threat must be the same as
    // before.
    Play("close\nagain\nexpect shown exit");
    OpenEditor("Lantern", "My version");
    EXPECT_EQ(GetFriend(0).threat, saved.threat);
    Play(R"(
        expect text gear_notes_stats.sw.armor_val "12"
        expect shown low_delete_gear
    )");
}

TEST_F(GearEditorTest, WhatIsLeftWithBackChangesNothing)
{
    OpenEditor("Lantern", "Storm");
    Play("click gear_notes_stats.sw\nclick low_modify_item.btn");
    // A change that must be lost: the page is left with back, so the armour shows 16 again.
    g_EditStats[static_cast<std::size_t>(Stat::Armor)] = 1;
    Play(R"(
        expect disabled gear_title_variant.input
        doubleclick back.back
        expect text gear_notes_stats.sw.armor_val "16"
        expect text gear_title_variant.input "Storm"
        expect enabled gear_title_variant.input
        expect enabled gear_subtitle_chassis_btn.sw.btn
        click low_accept_gear.btn
        expect hidden gear_image
    )");
    // With the old name back in the field and nothing changed, accepting neither asks nor makes a
    // new variant.
    EXPECT_EQ(GetFriend(0).variantName, "Storm");
}

TEST_F(GearEditorTest, InnerPagesOfferTheirListsOnEveryVisit)
{
    OpenEditor("Lantern", "Storm");
    // Each round ends on the flaws and on the missiles. The second one shows that the pages start
    // again with perks and projectiles, whatever was chosen last.
    for (i32 visit = 0; visit < 2; ++visit) {
        Play(R"(
            click gear_perkflaws.p3
            click low_modify_item.btn
            expect shown gear_perk_lb
            click gear_pf_switch.sw.flaw
            expect hidden gear_perk_lb
            expect shown gear_flaw_lb
            click back.back
            click gear_hardpoints.entry6
            click low_modify_item.btn
            expect shown gear_wpn_projectile_lb
            click gear_wpn_switch.sw.missile
            expect hidden gear_wpn_projectile_lb
            click back.back
        )");
    }
}

// In a name field, letter case does not make another machine.
TEST_F(GearEditorTest, NamesThatAreTakenAreRefusedOrAskedFor)
{
    OpenEditor("Lantern", "Storm");
    // An empty or blank name does not save. The editor stays open and offers a name.
    for (const char* nothing : { "", "  " }) {
        SaveAs(nothing);
        Play("expect shown gear_image\n expect text gear_title_variant.input \"My version\"");
    }
    // This is "Line" but for its case, a name that cannot be overwritten, so the player is only
    // told.
    SaveAs("line");
    Play(R"(
        expect shown dlg_reserved_name
        click dlg_reserved_name.pane.ok
    )");
    SaveAs("Mine");
    EXPECT_FALSE(IsOpen(window_id::k_GearImage));

    OpenEditor("Lantern", "Line");
    // Finds "Mine" despite the small letter and asks. No leads back to the editor, and yes saves.
    SaveAs("mine");
    Play(R"(
        click dlg_overwrite_variant.pane.no
        expect shown gear_image
        click low_accept_gear.btn
        doubleclick dlg_overwrite_variant.pane.yes
        expect hidden dlg_overwrite_variant
        expect hidden gear_image
    )");
    // The spelling of the first save stays, though "mine" was entered.
    EXPECT_EQ(GetFriend(0).variantName, "Mine");
    const GearVariant* line = GetGears().variants.FindVariant("Lantern", "Line");
    // The first save had the stats of Storm, so equal stats prove that it was overwritten.
    EXPECT_EQ(GetGears().variants.FindVariant("Lantern", "Mine")->stats, line->stats);
}

TEST_F(GearEditorTest, WhoeverFliesAScrappedMachineGetsAnother)
{
    OpenEditor("Lantern", "Storm");
    SaveAs("Mine");
    OpenEditor("Lantern", "Mine");
    // A second pilot in the same machine, who must not be left with a variant that is gone.
    Fly(*GetIaEntry(k_Enemies, 2), "Lantern", "Mine");
    Play(R"(
        click low_delete_gear.btn
        click dlg_delete_gear.pane.no
        click low_delete_gear.btn
        shot editor_delete.png
        click dlg_delete_gear.pane.yes
        expect hidden low_delete_gear
        expect text gear_title_variant.input "Line"
    )");
    EXPECT_EQ(GetChassis(GetApp(), "Lantern")->FindVariant("Mine"), nullptr);
    EXPECT_EQ(GetFriend(0).variantName, "Line");
    EXPECT_EQ(GetIaEntry(k_Enemies, 2)->variantName, "Line");
}

// Whoever saves or flies it has it again, and so have all others.
TEST_F(GearEditorTest, AMachineThatAnotherProgramScrapsKeepsItsFile)
{
    // A second database on the same files stands for the other program. It must find "Mine" before
    // it deletes it, so each later call also proves that the machine was written again in between.
    const auto scrap = [](const char* when) {
        SCOPED_TRACE(when);
        GameFiles files;
        GearDatabase other(files);
        other.Load();
        ASSERT_NE(other.variants.SelectVariant("Lantern", "Mine"), nullptr);
        EXPECT_EQ(other.variants.DeleteCurrentVariant(), 0);
    };
    OpenEditor("Lantern", "Storm");
    SaveAs("Mine");
    OpenEditor("Lantern", "Mine");
    scrap("with the editor open");
    // Opening the list of variants takes notice of the deletion, but the machine in the editor is
    // kept and can be saved again.
    Open(Action_gear_subtitle_variant_btn); // nobody else can choose it any more
    EXPECT_EQ(GetChassis(GetApp(), "Lantern")->FindVariant("Mine"), nullptr);
    Open(Action_low_accept_gear);
    EXPECT_FALSE(IsOpen(window_id::k_GearImage)); // there is nothing to ask

    OpenEditor("Lantern", "Mine");
    scrap("first");
    Open(Action_gear_subtitle_variant_btn);
    Open(Action_dlg_delete_gear_yes); // it is gone, as he wants
    EXPECT_EQ(ReadText(GetApp(), control_id::k_GearTitleVariant_Input), "Line");

    OpenEditor("Lantern", "Storm");
    SaveAs("Mine");
    OpenEditor("Lantern", "Mine");
    Open(Action_low_accept_gear);
    // The question was asked while the file was there. Yes must still save when there is nothing
    // left to overwrite.
    scrap("behind the question");
    Open(Action_dlg_overwrite_variant_yes);
    EXPECT_FALSE(IsOpen(window_id::k_GearImage));

    scrap("on the way into a game");
    Open(Action_low_launch_ia);
    // The launch record names the variant by its file, so that file has to exist again when the
    // game starts.
    const std::string file = GetField(m_record.launch.single.pilots[0].vehicle.variant);
    EXPECT_NE(ReadGameFile("data\\" + file + ".VAR"), "");
    GetApp();
    scrap("after the game"); // for it is listed
}

// SCRAP means the machine that was opened, not another one whose name stands in the field by now.
TEST_F(GearEditorTest, NobodyScrapsAMachineThatIsNotOpen)
{
    // Both must exist, or the wrong one could not be scrapped.
    for (const char* name : { "My version", "Mine" }) {
        OpenEditor("Lantern", "Storm");
        SaveAs(name);
    }
    OpenEditor("Lantern", "Storm");
    // Accepting the inner page writes "My version" into the field, which is also a saved machine.
    // Storm is the one that is open, so there is nothing to scrap.
    Play(R"(
        click gear_notes_stats.sw
        click low_modify_item.btn
        click low_accept_structure.btn
        expect text gear_title_variant.input "My version"
        expect hidden low_delete_gear
        click back.back
    )");
    OpenEditor("Lantern", "Mine");
    // The last letter is typed and entered, so that the field itself handles the change to the
    // other machine's name.
    ShowText(GetApp(), control_id::k_GearTitleVariant_Input, "My versio");
    Play(R"(
        click gear_title_variant.input
        key End
        type "n"
        key Enter
        click low_delete_gear.btn
        click dlg_delete_gear.pane.yes
    )");
    EXPECT_EQ(GetChassis(GetApp(), "Lantern")->FindVariant("Mine"), nullptr);
    EXPECT_NE(GetChassis(GetApp(), "Lantern")->FindVariant("My version"), nullptr);
}

TEST_F(GearEditorTest, AFullDiskKeepsTheMachineAsItWas)
{
    OpenEditor("Lantern", "Storm");
    SaveAs("Mine");
    OpenEditor("Lantern", "Mine");
    // Changed directly, so that 1 and the saved 16 tell the new state from the old.
    g_CurrentVariant.SetStat(Stat::Armor, 1);
    {
        // The disk is full only within this block.
        const FullDisk disk;
        Open(Action_low_accept_gear);
        Open(Action_dlg_overwrite_variant_yes);
        EXPECT_TRUE(IsOpen(window_id::k_LowAcceptGear)); // to try again
        EXPECT_EQ(GetGears().variants.FindVariant("Lantern", "Mine")->GetStat(Stat::Armor), 16);
        SaveAs("Another");
        // A variant that could not be written must not be listed either.
        EXPECT_EQ(GetChassis(GetApp(), "Lantern")->FindVariant("Another"), nullptr);
    }
    // The field still says "Another" and the change is still there, so accepting once more is
    // enough.
    Open(Action_low_accept_gear);
    EXPECT_FALSE(IsOpen(window_id::k_LowAcceptGear));
    EXPECT_EQ(GetFriend(0).variantName, "Another");
    EXPECT_EQ(GetGears().variants.FindVariant("Lantern", "Another")->GetStat(Stat::Armor), 1);
    EXPECT_EQ(GetGears().variants.FindVariant("Lantern", "Mine")->GetStat(Stat::Armor), 16);
}
