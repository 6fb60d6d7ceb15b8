// Both sides of a quick battle, and where it is fought.
#include "shell/screens/window_catalogue.h"

std::span<const WindowRow> GetInstantWindows()
{
    return {};
}
