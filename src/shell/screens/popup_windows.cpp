// Machines and their versions, chosen in a list at the pointer.
#include "shell/screens/window_catalogue.h"

std::span<const WindowRow> GetPopupWindows()
{
    return {};
}
