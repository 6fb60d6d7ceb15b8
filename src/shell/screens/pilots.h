// The player's pilots: their list, what is known of each, and the sheet for a new one.
#pragma once

#include "shell/screens/actions.h"

void Action_splash_single_player(ShellApp& app); // opens the list, or the sheet while there is nobody
void Action_low_new_pilot(ShellApp& app);        // opens the sheet
