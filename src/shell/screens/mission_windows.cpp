// The lists of missions and saved games, with what is told of each.
#include "shell/screens/window_catalogue.h"

std::span<const WindowRow> GetMissionWindows()
{
    return {};
}
