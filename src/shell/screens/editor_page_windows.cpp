// What the editor changes on its three inner pages: weapons, tuning, perks and flaws. The rows of its weapons, perks
// and flaws stand in the editor, too.
#include "controls/static.h"
#include "controls/switch.h"
#include "shell/controls/drag_button.h"
#include "shell/controls/shell_text_field.h"
#include "shell/screens/gear_pages.h"
#include "shell/screens/popups.h"
#include "shell/screens/window_catalogue.h"

using namespace control_id;
namespace win = window_id;

// Title, upper, lower and value come behind the slider.
static WindowRow BuildSlider(i32 window, i32 ranger, void (*use)(ShellApp& app, const Use& use))
{
    // The four ids after the ranger are passed as a first and a last one, so they must follow it
    // without a gap: a ranger with id 200 takes 201 to 204.
    return BuildWindowRanger(window, ranger, ranger + 1, ranger + 4, { nullptr, use });
}

// Names are buttons that can be dragged, entries are switches. All of them are placed in the
// window itself and not under the header.
static WindowRow BuildWindow_gear_hardpoints()
{
    WindowRow row { win::k_GearHardpoints, { { k_GearHardpoints_Header, New<ozu_Static> } } };
    for (i32 name = k_GearHardpoints_Name1; name <= k_GearHardpoints_Name6; ++name)
        row.controls.push_back(
            { name, New<DragButton>, ControlRow::k_InWindow, { nullptr, Action_gear_hardpoints_name } });
    // The slot counts from zero although the names count from one: Entry1 gets 0 and Entry6 gets
    // 5, as long as the ids are consecutive. The name buttons above get no slot.
    for (i32 entry = k_GearHardpoints_Entry1; entry <= k_GearHardpoints_Entry6; ++entry)
        row.controls.push_back({ entry, New<ozu_Switch>, ControlRow::k_InWindow,
            { nullptr, Action_gear_hardpoints_entry }, { entry - k_GearHardpoints_Entry1 } });
    return row;
}

static WindowRow BuildWindow_gear_perkflaws()
{
    WindowRow row { win::k_GearPerkflaws, { { k_GearPerkflaws_Header, New<ozu_Static> } } };
    // One run of ids covers perks and flaws, so the last perk has to come directly before
    // k_GearPerkflaws_F1.
    for (i32 key = k_GearPerkflaws_P1; key <= k_GearPerkflaws_F11; ++key) {
        // Each kind counts from its own first key: the first perk and the first flaw both get slot
        // 0, the third of either gets 2. The slot alone therefore does not say whether a perk or a
        // flaw is meant.
        const i32 first = key < k_GearPerkflaws_F1 ? k_GearPerkflaws_P1 : k_GearPerkflaws_F1;
        row.controls.push_back(
            { key, New<ozu_Switch>, ControlRow::k_InWindow, { nullptr, Action_gear_perkflaws_slot }, { key - first } });
    }
    return row.WhenShown(ShowPerkFlawKinds);
}

// Each switch brings a list of its own.
static WindowRow BuildListSwitches(
    i32 window, i32 group, i32 firstSwitch, i32 lastSwitch, void (*use)(ShellApp& app, const Use& use))
{
    WindowRow row = BuildWindowSwitchGroup(window, group, firstSwitch, lastSwitch, { nullptr, use });
    // The slot is the distance from the first switch, which gives that one 0 and the next 1. These
    // numbers must agree with the kinds given to BuildListOf: perks are 0 and flaws 1 in both
    // places. A control with an id below the first switch gets a negative slot.
    for (ControlRow& each : row.controls)
        each.serves.slot = each.control - firstSwitch;
    return row;
}

// A list of one kind, with the kind kept in its slot so that lists of several kinds can share one
// action.
static WindowRow BuildListOf(i32 window, i32 list, i32 kind, void (*use)(ShellApp& app, const Use& use))
{
    WindowRow row = BuildWindowListBox(window, list, { nullptr, use });
    // Relies on the list box being the first control in the row that BuildWindowListBox returns.
    row.controls.front().serves.slot = kind;
    return row;
}

static std::vector<WindowRow> MakeRows()
{
    // The structure sliders share one action, and so do the two structure lists. BuildSlider hands
    // over no slot, so nothing given here but the ids sets one slider apart from another.
    std::vector<WindowRow> rows {
        { win::k_GearTitleVariant,
            { { k_GearTitleVariant_Input, New<ShellTextField>, ControlRow::k_InWindow,
                { nullptr, Action_gear_title_variant } } } },
        BuildWindow_gear_hardpoints(),
        BuildWindow_gear_perkflaws(),

        BuildSlider(win::k_GearStructureManeuverability, k_GearStructureManeuverability_Ranger, Action_gear_structure),
        BuildSlider(win::k_GearStructureArmor, k_GearStructureArmor_Ranger, Action_gear_structure),
        BuildWindowStatic(win::k_GearStructureMovementTitle, k_GearStructureMovementTitle_Title),
        BuildSlider(win::k_GearStructureMovement1, k_GearStructureMovement1_WalkRanger, Action_gear_structure),
        BuildSlider(win::k_GearStructureMovement2, k_GearStructureMovement2_WheelRanger, Action_gear_structure),
        BuildSlider(win::k_GearStructureSensors, k_GearStructureSensors_Ranger, Action_gear_structure),
        BuildSlider(win::k_GearStructureFirecontrol, k_GearStructureFirecontrol_Ranger, Action_gear_structure),
        BuildWindowListBox(
            win::k_GearStructureSensorsLb, k_GearStructureSensorsLb_Lb, { nullptr, Action_GearStructureList }),
        BuildWindowListBox(
            win::k_GearStructureFirecontrolLb, k_GearStructureFirecontrolLb_Lb, { nullptr, Action_GearStructureList }),

        BuildListSwitches(win::k_GearWpnSwitch, k_GearWpnSwitch_Sw, k_GearWpnSwitch_SwProjectile,
            k_GearWpnSwitch_SwMissile, Action_gear_wpn_switch),
        BuildSlider(win::k_GearWpnAmmo, k_GearWpnAmmo_Ranger, Action_gear_wpn_ammo),
        BuildWindowPopupList(win::k_GearPopuplistHp, k_GearPopuplistHp_PlHp, { nullptr, Action_gear_popuplist_hp }),
        BuildWindowControl(win::k_LowRemoveWeapon, k_LowRemoveWeapon_Btn, { Action_low_remove_weapon }),

        BuildListSwitches(win::k_GearPfSwitch, k_GearPfSwitch_Sw, k_GearPfSwitch_SwPerk, k_GearPfSwitch_SwFlaw,
            Action_gear_pf_switch),
        BuildListOf(win::k_GearPerkLb, k_GearPerkLb_Lb, 0, Action_GearPerkFlawList).FilledBy(FillPerkFlawList),
        BuildListOf(win::k_GearFlawLb, k_GearFlawLb_Lb, 1, Action_GearPerkFlawList).FilledBy(FillPerkFlawList),
        BuildSlider(win::k_GearPfRating, k_GearPfRating_Ranger, Action_gear_pf_rating),
        BuildWindowControl(win::k_LowRemovePerkflaw, k_LowRemovePerkflaw_Btn, { Action_low_remove_perkflaw }),
    };
    // Window, list and kind advance together, from the projectile list with kind 0 up to and
    // including the missile list. The ids of windows and lists must therefore run in the same
    // order, which must also be that of the switches from k_GearWpnSwitch_SwProjectile on, or a
    // switch would stand for another list's kind.
    for (i32 kind = 0; kind <= win::k_GearWpnMissileLb - win::k_GearWpnProjectileLb; ++kind)
        rows.push_back(BuildListOf(
            win::k_GearWpnProjectileLb + kind, k_GearWpnProjectileLb_Lb + kind, kind, Action_GearWeaponList));
    return rows;
}

std::span<const WindowRow> GetEditorPageWindows()
{
    // Built once, at the first call. The vector is const and never grows again, so its rows do not
    // move and the span stays valid.
    static const std::vector<WindowRow> k_Rows = MakeRows();
    return k_Rows;
}
