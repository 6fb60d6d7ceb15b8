// The page of the controls: a list of what the player can do in the game and what drives it, and all that can be done
// about the chosen row. What the page shows follows from the model (bindings/bindings_manager.h) and that row: whoever
// changes either calls one of the functions below.
#pragma once

#include "shell/screens/actions.h"

#include <string>

class BindingsManager;
class DoubleClickListBox;

BindingsManager& GetBindings(ShellApp& app);
DoubleClickListBox* GetBindingsList(ShellApp& app); // null: the page is not there yet
i32 GetSelectedBinding(ShellApp& app);              // number of the action; -1: none

// While one lives, the program sets switches, lists and sliders, and what they report is not the player's doing.
class ArrangingBindings
{
public:
    ArrangingBindings() { ++s_count; }
    ~ArrangingBindings() { --s_count; }
    ArrangingBindings(const ArrangingBindings&) = delete;
    ArrangingBindings& operator=(const ArrangingBindings&) = delete;

    static bool IsGoingOn() { return s_count > 0; }

private:
    static inline i32 s_count = 0;
};

void ShowBindingsSection(ShellApp& app, i32 section); // as the player left it
void RefillBindingsList(ShellApp& app);               // after changes; the player stays where he is
void RefreshBindingsControls(ShellApp& app);          // all that is beside the list
void ShowUndoButton(ShellApp& app);                   // while there is something to undo

// ---- the page itself (bindings_page.cpp)
void Action_escape_control_config(ShellApp& app);                   // opens it
void Action_bindings_config_section(ShellApp& app, const Use& use); // the slot is the section
void Action_bindings_config_accept(ShellApp& app);
void Action_bindings_config_main_menu(ShellApp& app);

// ---- a new control for the chosen row (bindings_capture.cpp)
void Action_bindings_config_bindingslb(ShellApp& app, const Use& use);
void Action_bindings_config_bind_switch(ShellApp& app, const Use& use);
void Action_bindings_config_bindings_keys(ShellApp& app);
void Action_dlg_bindings_keys_listbox(ShellApp& app, const Use& use);
void Action_dlg_bindings_keys_ok(ShellApp& app);
void FillBindingsKeys(ShellApp& app, i32 window);
void StopCapture(ShellApp& app);

// ---- what else can be done about bindings (bindings_commands.cpp)
void Action_bindings_config_undo(ShellApp& app);
void Action_bindings_config_clear_conflict(ShellApp& app);
void Action_bindings_config_clear_selected(ShellApp& app);
void Action_bindings_config_clear_all(ShellApp& app, const Use& use);
void Action_bindings_config_reset_default(ShellApp& app);
void Action_bindings_config_invert_switch(ShellApp& app, const Use& use);
void Action_bindings_config_invert_mouse_y(ShellApp& app, const Use& use);
void Action_bindings_config_sensitivity(ShellApp& app, const Use& use);

// ---- sets under names, and sticks that are away (bindings_sets.cpp)
void Action_bindings_config_load(ShellApp& app);
void Action_load_window_listbox(ShellApp& app, const Use& use);
void Action_load_window_load(ShellApp& app);
void Action_bindings_config_save(ShellApp& app);
void Action_save_bindings_listbox(ShellApp& app, const Use& use);
void Action_save_bindings_save(ShellApp& app);
void Action_dlg_overwrite_bindings_yes(ShellApp& app);
void Action_dlg_overwrite_bindings_no(ShellApp& app);
void CheckBindingsJoysticks(ShellApp& app);
void Action_dlg_bindings_reset_ok(ShellApp& app);
