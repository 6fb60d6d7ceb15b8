// The player's pilots: their list, what is known of each, and the sheet for a new one.
#pragma once

#include "shell/screens/actions.h"

void Action_splash_single_player(ShellApp& app); // opens the list, or the sheet while there is nobody

// ---- the list
void ShowPilotKeys(ShellApp& app); // in the bar: what can be done with the chosen one
void Action_character_listbox(ShellApp& app, const Use& use);
void Action_low_delete_pilot(ShellApp& app); // asks first
void Action_dlg_delete_pilot_yes(ShellApp& app);

// ---- the sheet for a new pilot
void Action_low_new_pilot(ShellApp& app);
void FillInitChassisList(ShellApp& app, i32 window); // with the machines that a new pilot can have
void Action_character_initchassis_btn(ShellApp& app);
void Action_character_initchassis_popuplist(ShellApp& app, const Use& use);
void Action_low_register_pilot(ShellApp& app);
void Action_dlg_character_exists_ok(ShellApp& app);
