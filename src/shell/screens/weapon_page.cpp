// Which weapon sits where, and with how much ammunition.
#include "shell/screens/gear_pages.h"

void OpenWeaponPage(ShellApp&) { } // to come
