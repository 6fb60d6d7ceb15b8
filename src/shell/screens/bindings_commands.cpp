// What the player does to bindings beside giving an action a new control.
#include "bindings/bindings_manager.h"
#include "controls/button.h"
#include "controls/ranger.h"
#include "controls/switch.h"
#include "shell/controls/shell_list_box.h"
#include "shell/screens/bindings_page.h"
#include "shell/screens/page_controls.h"
#include "shell/shell_app.h"

using namespace control_id;

// For changes that may alter what can be undone. The refill also refreshes the controls beside the
// list.
static void ShowChange(ShellApp& app)
{
    ShowUndoButton(app);
    RefillBindingsList(app);
}

void Action_bindings_config_undo(ShellApp& app)
{
    BindingsManager& bindings = GetBindings(app);
    const i32 restored = bindings.UndoBindingChange();
    // The section of the restored action is brought up so that the player sees what came back.
    // Sections below k_Movement have no switch and no kept view, so they must not reach
    // ShowBindingsSection. When nothing was restored, the page is just drawn anew.
    if (restored >= 0 && bindings.GetRecord(restored).section >= section::k_Movement)
        ShowBindingsSection(app, bindings.GetRecord(restored).section);
    ShowChange(app);
}

void Action_bindings_config_clear_conflict(ShellApp& app)
{
    const i32 selected = GetSelectedBinding(app);
    if (selected < 0)
        return;
    GetBindings(app).ClearBindingConflict(selected);
    // The refill hides the button just pressed once the conflict is gone, so the focus goes to the
    // list first.
    GetBindingsList(app)->TakeFocus();
    RefillBindingsList(app);
}

void Action_bindings_config_clear_selected(ShellApp& app)
{
    const i32 selected = GetSelectedBinding(app);
    if (selected < 0)
        return;
    BindingsManager& bindings = GetBindings(app);
    bindings.SaveBindingForUndo(selected);
    // An action without a control holds the word for "unbound" as its control, with an empty link.
    bindings.AssignBinding(selected, bindings.GetNames().GetWords().unbound, "");
    ShowChange(app);
}

// At the press; a button that is held tells of it again and again.
void Action_bindings_config_clear_all(ShellApp& app, const Use& use)
{
    if (use.event != ozu_Button::k_Pressed || use.data != 0)
        return;
    GetBindings(app).ClearAllBindings();
    ShowChange(app);
}

void Action_bindings_config_reset_default(ShellApp& app)
{
    GetBindings(app).LoadDefaultBindings();
    ShowChange(app);
}

// ---- inversion and sensitivity --------------------------------------------------------------------------------------

// Also a switch that is on reports a click as switching on.
static bool IsClick(const Use& use)
{
    return use.event == ozu_Switch::k_SwitchedOn && !ArrangingBindings::IsGoingOn();
}

// Turns over the value in the record, whatever the switch itself shows. The refresh then sets the
// switch and its text from the record.
static void Invert(ShellApp& app, i32 number)
{
    BindingRecord record = GetBindings(app).GetRecord(number);
    record.inverted = !record.inverted;
    GetBindings(app).StoreBinding(number, record);
    RefreshBindingsControls(app);
}

void Action_bindings_config_invert_switch(ShellApp& app, const Use& use)
{
    const i32 selected = GetSelectedBinding(app);
    if (!IsClick(use) || selected < 0)
        return;
    GetBindings(app).SaveBindingForUndo(selected);
    ShowUndoButton(app);
    Invert(app, selected);
}

// Works on the vertical reticle whichever row is chosen, so it needs no selection.
void Action_bindings_config_invert_mouse_y(ShellApp& app, const Use& use)
{
    if (IsClick(use))
        Invert(app, action::k_TargetReticleY);
}

void Action_bindings_config_sensitivity(ShellApp& app, const Use& use)
{
    const i32 selected = GetSelectedBinding(app);
    // ShowSensitivity sets the slider too. Without the guard its rounded value would be written
    // back: 0.333 is shown as 33 and would become 0.33.
    if (use.event != ozu_Ranger::k_Changed || ArrangingBindings::IsGoingOn() || selected < 0)
        return;
    const i32 percent = static_cast<const ozu_Ranger*>(use.region)->GetValue().x;
    BindingRecord record = GetBindings(app).GetRecord(selected);
    // The slider counts in percent, the record in parts of one: 150 is stored as 1.5.
    record.sensitivity = static_cast<f32>(percent) / 100;
    GetBindings(app).StoreBinding(selected, record);
    ShowNumber(app, k_BindingsConfigWindow_BkgndSensitivityValue, percent);
}
