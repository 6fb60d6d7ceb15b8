// The controls of the game.
#include "shell/screens/window_catalogue.h"

std::span<const WindowRow> GetBindingsWindows()
{
    return {};
}
