// The keys that lead into the game, and those of the debriefing.
#include "shell/screens/window_catalogue.h"

std::span<const WindowRow> GetStartWindows()
{
    return {};
}
