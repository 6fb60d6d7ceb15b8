// Both sides of a quick battle, and where it is fought.
#include "shell/screens/window_catalogue.h"

std::span<const WindowRow> GetInstantWindows()
{
    static const WindowRow k_Rows[] = {
        BuildWindowControl(window_id::k_SplashInstantAction, control_id::k_SplashInstantAction_Enter, k_ToCome),
    };
    return k_Rows;
}
