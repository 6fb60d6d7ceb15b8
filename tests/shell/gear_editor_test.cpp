// The gear editor: the way in and out, and what becomes of an edited machine.
#include "shell/screens/gear_editor.h"

#include "gamedata/gear_database.h"
#include "gamedata/gear_record.h"
#include "shell/navigation.h"
#include "shell/page_test.h"
#include "shell/screens/instant_action.h"
#include "shell/screens/squad.h"
#include "shell/shell_app.h"

class GearEditorTest : public PageTest
{
protected:
    GearDatabase& GetGears() { return *GetApp().GetData().GetGearDatabase(); }
    ConfigEntry& GetFriend(i32 row) { return *GetIaEntry(k_Friends, row); }

    void Fly(ConfigEntry& entry, const char* chassis, const char* variant)
    {
        const ChassisEntry* machine = GetChassis(GetApp(), chassis);
        SetVehicle(entry, *machine, machine->FindVariant(variant), GetGears());
        entry.state = EntryState::InUse;
    }

    // From instant action, where everything can be changed.
    void OpenEditor(const char* chassis, const char* variant)
    {
        GetApp().SetFlag(app_flag::k_InstantAction, true);
        g_pSelectedIaEntry = &GetFriend(0);
        Fly(GetFriend(0), chassis, variant);
        Open(Action_low_ia_gear);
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
