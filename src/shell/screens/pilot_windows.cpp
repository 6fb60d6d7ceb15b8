// The list of pilots and the sheet that a new one fills in.
#include "controls/static.h"
#include "controls/text_box.h"
#include "shell/controls/shell_text_field.h"
#include "shell/screens/pilots.h"
#include "shell/screens/window_catalogue.h"

using namespace control_id;
namespace win = window_id;

// The card stands before the lockers until the player clicks elsewhere.
static WindowRow BuildWindow_character_stats()
{
    // The row starts from the text builder's defaults. Its factory is then replaced, so the card
    // is made as a popup, and Treated returns the row with the two treatments added.
    WindowRow row = BuildWindowTexts(
        win::k_CharacterStats, k_CharacterStats_BgTitle, k_CharacterStats_BgSortiesVal, k_CharacterStats_Bg);
    row.make = NewPopupWindow;
    return row.Treated(treatment::k_CloseOnOutsideClick | treatment::k_Title);
}

// The rows are built on the first call and kept in a function-local static, so the returned span
// stays valid for the rest of the run. In the braces after a control, the first place takes an
// action that needs just the app, the second one that also receives the Use. List boxes and popup
// lists leave the first null because their actions have to tell one event from another.
std::span<const WindowRow> GetPilotWindows()
{
    // Enter in the name field and the register button both lead to Action_low_register_pilot, so
    // whatever must hold for a new name has to be tested there and not in either control.
    static const WindowRow k_Rows[] = {
        BuildWindowControl(win::k_SplashSinglePlayer, k_SplashSinglePlayer_Enter, { Action_splash_single_player }),

        BuildWindowStatic(win::k_CharacterListboxTitle, k_CharacterListboxTitle_Static).Treated(treatment::k_Title),
        BuildWindowListBox(win::k_CharacterListbox, k_CharacterListbox_LbName, { nullptr, Action_character_listbox }),
        BuildWindow_character_stats(),
        BuildWindowControl(win::k_LowNewPilot, k_LowNewPilot_Btn, { Action_low_new_pilot }),
        BuildWindowControl(win::k_LowDeletePilot, k_LowDeletePilot_Btn, { Action_low_delete_pilot }),
        BuildDialogYesNo(win::k_DlgDeletePilot, k_DlgDeletePilot_Pane, k_DlgDeletePilot_PaneMsg,
            k_DlgDeletePilot_PaneYes, { Action_dlg_delete_pilot_yes }, k_DlgDeletePilot_PaneNo, { Action_back }),

        { win::k_CharacterRegister,
            { { k_CharacterRegister_Name, New<ozu_Static> },
                { k_CharacterRegister_NameInput, New<ShellTextField>, ControlRow::k_InWindow,
                    { nullptr, OnEnter<Action_low_register_pilot> } } } },
        BuildWindowStatic(win::k_CharacterInitchassisImage, k_CharacterInitchassisImage_Static),
        { win::k_CharacterInitchassisNotes, { { k_CharacterInitchassisNotes_Tb, New<ozu_TextBox> } } },
        BuildWindowControl(
            win::k_CharacterInitchassisBtn, k_CharacterInitchassisBtn_Btn, { Action_character_initchassis_btn }),
        BuildWindowPopupList(win::k_CharacterInitchassisPopuplist, k_CharacterInitchassisPopuplist_PlChassis,
            { nullptr, Action_character_initchassis_popuplist })
            .FilledBy(FillInitChassisList),
        BuildWindowControl(win::k_LowRegisterPilot, k_LowRegisterPilot_Btn, { Action_low_register_pilot }),
        BuildDialogOk(win::k_DlgCharacterExists, k_DlgCharacterExists_Pane, k_DlgCharacterExists_PaneMsg,
            k_DlgCharacterExists_PaneOk, { Action_dlg_character_exists_ok }),
    };
    return k_Rows;
}
