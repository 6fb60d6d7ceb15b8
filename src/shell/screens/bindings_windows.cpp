// The controls of the game.
#include "bindings/binding_symbols.h"
#include "controls/ranger.h"
#include "controls/static.h"
#include "controls/step_switch.h"
#include "controls/switch_group.h"
#include "shell/controls/color_switch.h"
#include "shell/controls/color_text_button.h"
#include "shell/controls/shell_list_box.h"
#include "shell/controls/shell_text_field.h"
#include "shell/controls/text_bg_static.h"
#include "shell/screens/bindings_page.h"
#include "shell/screens/page_controls.h"
#include "shell/screens/window_catalogue.h"
#include "shell/shell_app.h"

using namespace control_id;
namespace win = window_id;

// Takes the parent ahead of the control, though the row itself wants the control first. Both are
// plain i32 ids, so swapped arguments would compile and hang the page under its own button.
static ControlRow Button(i32 parent, i32 control, ActionRow action)
{
    return { control, New<ColorTextButton>, parent, action };
}

// The list is a template argument because a row's hook is a plain function of the app and a window
// number, with no room for a list id. Each list thus gets a function of its own, and the window
// number is not needed.
template <i32 list> static void RequireSelectionIn(ShellApp& app, i32)
{
    RequireSelection(app, list, true);
}

// The row grows in three steps: the fixed controls, then the labels of the sensitivity ranger,
// then the list of bindings. Only after that are the two hooks attached, so a control added here
// belongs before the list box is pushed.
static WindowRow BuildWindow_bindings_config_window()
{
    constexpr i32 k_Page = k_BindingsConfigWindow_Bkgnd;
    // The section switches share one action, so the slot is what tells them apart. It must be the
    // section's own number and not its place among the switches: k_Movement goes with the movement
    // switch, wherever that stands in the list.
    const auto section = [](i32 control, i32 number) {
        return ControlRow { control, New<ColorSwitch>, k_Page, { .use = Action_bindings_config_section },
            { .slot = number } };
    };
    // A parent stands ahead of the controls that name it: the page comes first, and each switch
    // group comes before the step switch inside it. The two step switches in groups name the group
    // as parent, while the one for the mouse's Y axis hangs on the page directly.
    WindowRow row { win::k_BindingsConfigWindow,
        {
            { k_Page, New<ozu_Static> },
            Button(k_Page, k_BindingsConfigWindow_BkgndMainMenu, { Action_bindings_config_main_menu }),
            Button(k_Page, k_BindingsConfigWindow_BkgndAccept, { Action_bindings_config_accept }),
            Button(k_Page, k_BindingsConfigWindow_BkgndUndo, { Action_bindings_config_undo }),
            Button(k_Page, k_BindingsConfigWindow_BkgndClearConflict, { Action_bindings_config_clear_conflict }),
            Button(k_Page, k_BindingsConfigWindow_BkgndClearSelected, { Action_bindings_config_clear_selected }),
            Button(k_Page, k_BindingsConfigWindow_BkgndClearAll, { .use = Action_bindings_config_clear_all }),
            Button(k_Page, k_BindingsConfigWindow_BkgndResetDefault, { Action_bindings_config_reset_default }),
            Button(k_Page, k_BindingsConfigWindow_BkgndBindingsKeys, { Action_bindings_config_bindings_keys }),
            Button(k_Page, k_BindingsConfigWindow_BkgndLoad, { Action_bindings_config_load }),
            Button(k_Page, k_BindingsConfigWindow_BkgndSave, { Action_bindings_config_save }),
            section(k_BindingsConfigWindow_BkgndMovement, section::k_Movement),
            section(k_BindingsConfigWindow_BkgndTargetingHud, section::k_TargetingHud),
            section(k_BindingsConfigWindow_BkgndSquadNetwork, section::k_SquadNetwork),
            section(k_BindingsConfigWindow_BkgndMisc, section::k_Miscellaneous),
            { k_BindingsConfigWindow_BkgndBindSwitch, New<ozu_SwitchGroup>, k_Page },
            { k_BindingsConfigWindow_BkgndBindSwitchBind, New<ozu_StepSwitch>, k_BindingsConfigWindow_BkgndBindSwitch,
                { .use = Action_bindings_config_bind_switch } },
            { k_BindingsConfigWindow_BkgndInvertMouseY, New<ozu_StepSwitch>, k_Page,
                { .use = Action_bindings_config_invert_mouse_y } },
            { k_BindingsConfigWindow_BkgndInvertSwitch, New<ozu_SwitchGroup>, k_Page },
            { k_BindingsConfigWindow_BkgndInvertSwitchInvert, New<ozu_StepSwitch>,
                k_BindingsConfigWindow_BkgndInvertSwitch, { .use = Action_bindings_config_invert_switch } },
            { k_BindingsConfigWindow_BkgndConflictText, New<ozu_Static>, k_Page },
            { k_BindingsConfigWindow_BkgndConflictAlert, New<ozu_Static>, k_Page },
            { k_BindingsConfigWindow_BkgndSensitivityCommandText, New<ozu_Static>, k_Page },
            { k_BindingsConfigWindow_BkgndSensitivityRanger, New<ozu_Ranger>, k_Page,
                { .use = Action_bindings_config_sensitivity } },
        },
        layer::k_Dialog, treatment::k_Modal };
    // Both ends are included, and the loop counts through the ids between them. They have to stay
    // one unbroken run: an id put between the title and the last label would become a text label
    // of this page as well.
    for (i32 label = k_BindingsConfigWindow_BkgndSensitivityTitle; label <= k_BindingsConfigWindow_BkgndSensitivityHigh;
         ++label)
        row.controls.push_back({ label, New<TextBgStatic>, k_Page });
    // Last: while it waits for an input it must know whether a press was for another control.
    row.controls.push_back({ k_BindingsConfigWindow_BkgndBindingslb, New<DoubleClickListBox>, k_Page,
        { .use = Action_bindings_config_bindingslb } });
    // The first hook gets this window's own list as its template argument. The second runs when
    // the window is shown, and brings the controls up to date before it deals with the undo
    // button.
    return row.FilledBy(RequireSelectionIn<k_BindingsConfigWindow_BkgndBindingslb>).WhenShown([](ShellApp& app, i32) {
        RefreshBindingsControls(app);
        ShowUndoButton(app);
    });
}

// Lets the player pick from a list of bindings. The OK button is built with a working action, but
// the last function hides it, so the way on is the list's own action and the way out is Cancel.
// Whoever drops that function gets a second way to confirm.
static WindowRow BuildWindow_dlg_bindings_keys()
{
    constexpr i32 k_Pane = k_DlgBindingsKeys_Pane;
    return { win::k_DlgBindingsKeys,
        {
            { k_Pane, New<ozu_Static> },
            { k_DlgBindingsKeys_PaneMsg, New<ozu_Static>, k_Pane },
            { k_DlgBindingsKeys_PaneListbox, New<ShellListBox>, k_Pane, { .use = Action_dlg_bindings_keys_listbox } },
            Button(k_Pane, k_DlgBindingsKeys_PaneOk, { Action_dlg_bindings_keys_ok }),
            Button(k_Pane, k_DlgBindingsKeys_PaneCancel, { Action_back }),
        },
        layer::k_Dialog, treatment::k_Modal, NewPageWindow, FillBindingsKeys,
        // A click on a row is enough.
        [](ShellApp& app, i32) { SetShown(app, k_DlgBindingsKeys_PaneOk, false); } };
}

// The functions at the end are matched by position: NewPageWindow has to stay between the
// treatment and the selection hook. The hook must name the list of this very window, as the Load
// button and the list have separate actions.
static WindowRow BuildWindow_load_window()
{
    return { win::k_LoadWindow,
        {
            { k_LoadWindow_Bkgnd, New<ozu_Static> },
            { k_LoadWindow_BkgndListbox, New<ShellListBox>, k_LoadWindow_Bkgnd, { .use = Action_load_window_listbox } },
            Button(k_LoadWindow_Bkgnd, k_LoadWindow_BkgndLoad, { Action_load_window_load }),
            Button(k_LoadWindow_Bkgnd, k_LoadWindow_BkgndCancel, { Action_back }),
        },
        layer::k_Dialog, treatment::k_Modal, NewPageWindow, RequireSelectionIn<k_LoadWindow_BkgndListbox> };
}

// Enter in the name field and the Save button lead to the same action, so a change to saving
// reaches both. Unlike the window for loading, this one asks for no selected row: a name can be
// typed that is not in the list.
static WindowRow BuildWindow_save_bindings()
{
    return { win::k_SaveBindings,
        {
            { k_SaveBindings_Bkgnd, New<ozu_Static> },
            { k_SaveBindings_BkgndNameInput, New<ShellTextField>, k_SaveBindings_Bkgnd,
                { nullptr, OnEnter<Action_save_bindings_save> } },
            { k_SaveBindings_BkgndNamePrompt, New<ozu_Static>, k_SaveBindings_Bkgnd },
            { k_SaveBindings_BkgndListbox, New<ShellListBox>, k_SaveBindings_Bkgnd,
                { .use = Action_save_bindings_listbox } },
            Button(k_SaveBindings_Bkgnd, k_SaveBindings_BkgndSave, { Action_save_bindings_save }),
            Button(k_SaveBindings_Bkgnd, k_SaveBindings_BkgndCancel, { Action_back }),
        },
        layer::k_Dialog, treatment::k_Modal };
}

// The rows are built at the first call and then kept until the program ends, so the span handed
// out stays valid and later calls cost nothing.
std::span<const WindowRow> GetBindingsWindows()
{
    // The array takes its size from this list, and the span takes it from the array: a new window
    // needs only its entry here. Of the dialogs, the one for overwriting has an action of its own
    // for No, while refusing the reset and closing the error just go back.
    static const WindowRow k_Rows[] = {
        BuildWindow_bindings_config_window(),
        BuildWindow_dlg_bindings_keys(),
        BuildWindow_load_window(),
        BuildWindow_save_bindings(),
        BuildDialogYesNo(win::k_DlgOverwriteBindings, k_DlgOverwriteBindings_Pane, k_DlgOverwriteBindings_PaneMsg,
            k_DlgOverwriteBindings_PaneYes, { Action_dlg_overwrite_bindings_yes }, k_DlgOverwriteBindings_PaneNo,
            { Action_dlg_overwrite_bindings_no }),
        BuildDialogOk(win::k_DlgBindingsError, k_DlgBindingsError_Pane, k_DlgBindingsError_PaneMsg,
            k_DlgBindingsError_PaneOk, { Action_back }),
        BuildDialogYesNo(win::k_DlgBindingsReset, k_DlgBindingsReset_Pane, k_DlgBindingsReset_PaneMsg,
            k_DlgBindingsReset_PaneOk, { Action_dlg_bindings_reset_ok }, k_DlgBindingsReset_PaneCancel,
            { Action_back }),
    };
    return k_Rows;
}
