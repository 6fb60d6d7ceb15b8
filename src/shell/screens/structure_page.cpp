// How fast and how agile the machine is, what it stands and what it sees.
#include "shell/screens/gear_pages.h"

void OpenStructurePage(ShellApp&) { } // to come
