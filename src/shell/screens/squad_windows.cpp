// The places of a squad, on the launch screen and where it is chosen.
#include "shell/screens/window_catalogue.h"

std::span<const WindowRow> GetSquadWindows()
{
    return {};
}
