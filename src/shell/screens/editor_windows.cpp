// The machine and all that is told of it.
#include "shell/screens/window_catalogue.h"

std::span<const WindowRow> GetEditorWindows()
{
    return {};
}
