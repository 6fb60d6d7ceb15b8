// From the editor to its inner pages, and back with what was changed there.
#include "shell/screens/gear_editor.h"

void OpenWeaponPage(ShellApp&) { } // to come

void OpenStructurePage(ShellApp&) { } // to come

void OpenPerkFlawPage(ShellApp&) { } // to come
