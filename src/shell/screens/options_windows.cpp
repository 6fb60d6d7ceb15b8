// Sound and graphics, reached from the escape window.
#include "shell/screens/window_catalogue.h"

std::span<const WindowRow> GetOptionsWindows()
{
    return {};
}
