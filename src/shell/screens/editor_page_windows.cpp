// What the editor changes on its three inner pages: weapons, tuning, perks and flaws.
#include "shell/screens/window_catalogue.h"

std::span<const WindowRow> GetEditorPageWindows()
{
    return {};
}
