// The machine and all that is told of it, with the editor's keys in the bar at the bottom.
#include "controls/static.h"
#include "controls/switch.h"
#include "controls/text_box.h"
#include "shell/controls/drag_button.h"
#include "shell/screens/gear_editor.h"
#include "shell/screens/popups.h"
#include "shell/screens/window_catalogue.h"

using namespace control_id;
namespace win = window_id;

// Takes the finished row from BuildWindowTexts and then sets its layer and treatment. The four
// numbers come later from ShowThreatValues in gear_editor.cpp, which addresses them by control id.
static WindowRow BuildWindow_gear_threat()
{
    WindowRow row = BuildWindowTexts(win::k_GearThreat, k_GearThreat_Total, k_GearThreat_MiscVal);
    row.layer = layer::k_Readout;
    row.treatment = treatment::k_Blind;
    return row;
}

// The whole stats block is one switch, with the labels as its children: the switch is placed with
// k_InWindow, while the labels name k_GearNotesStats_Sw in the same place. A press on the block
// thus turns on the stats tab of the editor.
static WindowRow BuildWindow_gear_notes_stats()
{
    // The handler stands second in its pair because it takes a Use and must tell on from off.
    // Handlers that take the app alone, such as Action_low_gear, stand first.
    WindowRow row { win::k_GearNotesStats,
        { { k_GearNotesStats_Sw, New<ozu_Switch>, ControlRow::k_InWindow, { nullptr, Action_gear_notes_stats } } } };
    // Runs over the ids themselves, both ends included. They must therefore stay consecutive, and
    // an id inserted between them becomes a static label here. ShowStatsTab writes the values into
    // some of these labels.
    for (i32 label = k_GearNotesStats_SwMovement; label <= k_GearNotesStats_SwFirecontrolVal; ++label)
        row.controls.push_back({ label, New<ozu_Static>, k_GearNotesStats_Sw });
    return row;
}

// Two controls, one inside the other: the switch is the chassis tab, and the button in it carries
// the chassis name that SetGearTitles writes. They have separate actions, and the button can be
// disabled alone, as EnableChassisChoice does in a campaign.
static WindowRow BuildWindow_gear_subtitle_chassis_btn()
{
    return { win::k_GearSubtitleChassisBtn,
        {
            { k_GearSubtitleChassisBtn_Sw, New<ozu_Switch>, ControlRow::k_InWindow,
                { nullptr, Action_gear_subtitle_chassis_sw } },
            { k_GearSubtitleChassisBtn_SwBtn, New<DragButton>, k_GearSubtitleChassisBtn_Sw,
                { Action_gear_subtitle_chassis_btn } },
        } };
}

// Hands out a view of the table, not a copy. In both dialogs the yes key has an action of its own,
// while the no key takes Action_back.
std::span<const WindowRow> GetEditorWindows()
{
    // Static because the returned span merely points at the rows; an ordinary local array would be
    // gone on return. The rows are built on the first call, and later calls get the same ones.
    static const WindowRow k_Rows[] = {
        BuildWindowStatic(win::k_GearImage, k_GearImage_Image),
        BuildWindow_gear_threat(),
        BuildWindowStatic(win::k_GearNotesGeneralTitle, k_GearNotesGeneralTitle_Title).Treated(treatment::k_Title),
        { win::k_GearNotesGeneral, { { k_GearNotesGeneral_Textbox, New<ozu_TextBox> } } },
        BuildWindow_gear_notes_stats(),
        BuildWindowTexts(win::k_GearTitleChassis, k_GearTitleChassis_Name, k_GearTitleChassis_Name),
        BuildWindowStatic(win::k_GearSubtitleChassis, k_GearSubtitleChassis_Chassis).Treated(treatment::k_Title),
        BuildWindow_gear_subtitle_chassis_btn(),
        BuildWindowStatic(win::k_GearSubtitleVariant, k_GearSubtitleVariant_Variant).Treated(treatment::k_Title),
        BuildWindowDragButton(
            win::k_GearSubtitleVariantBtn, k_GearSubtitleVariantBtn_Btn, { Action_gear_subtitle_variant_btn }),

        BuildWindowControl(win::k_LowGear, k_LowGear_Btn, { Action_low_gear }),
        BuildWindowControl(win::k_LowIaGear, k_LowIaGear_Btn, { Action_low_ia_gear }),
        BuildWindowControl(win::k_LowModifyItem, k_LowModifyItem_Btn, { Action_low_modify_item }),
        BuildWindowControl(win::k_LowDeleteGear, k_LowDeleteGear_Btn, { Action_low_delete_gear }),
        BuildWindowControl(win::k_LowAcceptGear, k_LowAcceptGear_Btn, { Action_low_accept_gear }),
        BuildWindowControl(win::k_LowAcceptStructure, k_LowAcceptStructure_Btn, { Action_low_accept_structure }),
        BuildWindowControl(win::k_LowAcceptWeapons, k_LowAcceptWeapons_Btn, { Action_low_accept_weapons }),
        BuildWindowControl(win::k_LowAcceptPerkflaws, k_LowAcceptPerkflaws_Btn, { Action_AcceptPage }),
        BuildDialogYesNo(win::k_DlgDeleteGear, k_DlgDeleteGear_Pane, k_DlgDeleteGear_PaneMsg, k_DlgDeleteGear_PaneYes,
            { Action_dlg_delete_gear_yes }, k_DlgDeleteGear_PaneNo, { Action_back }),
        BuildDialogYesNo(win::k_DlgOverwriteVariant, k_DlgOverwriteVariant_Pane, k_DlgOverwriteVariant_PaneMsg,
            k_DlgOverwriteVariant_PaneYes, { Action_dlg_overwrite_variant_yes }, k_DlgOverwriteVariant_PaneNo,
            { Action_back }),

        // No page shows these.
        BuildWindowTexts(win::k_GearNotesChassis, k_GearNotesChassis_Title, k_GearNotesChassis_Body),
        BuildWindowTexts(
            win::k_GearNotesManeuverability, k_GearNotesManeuverability_Title, k_GearNotesManeuverability_Body),
        BuildWindowTexts(win::k_GearNotesWeapon, k_GearNotesWeapon_Title, k_GearNotesWeapon_Ammo),
        BuildWindowTexts(win::k_GearNotesCapability, k_GearNotesCapability_Title, k_GearNotesCapability_Body),
        BuildWindowTexts(win::k_GearNotesBattlearm, k_GearNotesBattlearm_Title, k_GearNotesBattlearm_ThreatVal),
        BuildWindowControl(win::k_LowAcceptSound, k_LowAcceptSound_Btn, { Action_AcceptPage }),
        BuildWindowControl(win::k_LowAcceptGraphics, k_LowAcceptGraphics_Btn, { Action_AcceptPage }),
    };
    return k_Rows;
}
