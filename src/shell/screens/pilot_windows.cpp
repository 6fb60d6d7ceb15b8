// The list of pilots and the sheet that a new one fills in.
#include "shell/screens/window_catalogue.h"

std::span<const WindowRow> GetPilotWindows()
{
    return {};
}
