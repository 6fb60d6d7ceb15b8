#include "shell/screens/pilots.h"

void Action_splash_single_player(ShellApp&) { } // to come

void Action_low_new_pilot(ShellApp&) { } // to come
