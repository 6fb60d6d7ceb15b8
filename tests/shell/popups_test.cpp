// Machines and their versions, chosen in a list at the pointer.
#include "shell/screens/popups.h"

#include "gamedata/gear_database.h"
#include "shell/navigation.h"
#include "shell/screens/gear_editor.h"
#include "shell/shell_app.h"
#include "support/page_test.h"
#include "ui/control.h"

class PopupsTest : public PageTest
{
protected:
    void OpenEditor(u32 mode, const char* chassis, const char* variant)
    {
        GetApp().SetFlag(mode, true);
        OpenGearEditor(GetApp(), GetApp().GetData().GetGearDatabase()->variants.SelectVariant(chassis, variant));
    }
};

TEST_F(PopupsTest, AnotherMachineIsEdited)
{
    Open(Action_splash_all_singles);
    OpenEditor(app_flag::k_InstantAction, "Lantern", "Storm");
    const IdList page = g_OpenWindows;
    Play(R"(
        click gear_notes_stats.sw
        doubleclick gear_subtitle_chassis_btn.sw.btn
        shot groups.png
        click gear_popuplist_chassis_group.pl_group "Heavy"
        shot machines.png
        click gear_popuplist_chassis.pl_chassis "Badger"
        expect hidden gear_popuplist_chassis
        expect text gear_title_chassis.name "Badger"
        expect text gear_subtitle_variant_btn.btn "Line"

        click gear_notes_stats.sw
        click gear_subtitle_variant_btn.btn
        shot versions.png
        expect rows gear_popuplist_variant.pl_variant 4
        click gear_popuplist_variant.pl_variant "Siege"
        expect text gear_subtitle_variant_btn.btn "Siege"
        expect text gear_notes_stats.sw.movement_walk_val "36"
        click gear_subtitle_variant_btn.btn       # the same row once more
        click gear_popuplist_variant.pl_variant "Siege"
        expect hidden gear_popuplist_variant

        click gear_subtitle_variant_btn.btn
        click gear_title_chassis.name             # beside it
        expect hidden gear_popuplist_variant
    )");
    EXPECT_EQ(g_SelectedGearTab, control_id::k_GearNotesStats_Sw);
    EXPECT_EQ(g_OpenWindows, page);
}

TEST_F(PopupsTest, AListThatThePauseHasClosedGetsNoKeysAfterIt)
{
    Open(Action_splash_all_singles);
    OpenEditor(app_flag::k_InstantAction, "Lantern", "Storm");
    Play("click gear_subtitle_variant_btn.btn");
    GetApp().GetWindows().GetControl(control_id::k_GearPopuplistVariant_PlVariant)->TakeFocus();
    Play(R"(
        key Escape
        key Escape
        expect hidden gear_popuplist_variant
    )");
    EXPECT_EQ(g_pFocusControl, nullptr);
}
