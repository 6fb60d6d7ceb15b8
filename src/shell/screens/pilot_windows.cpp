// The list of pilots and the sheet that a new one fills in.
#include "shell/screens/window_catalogue.h"

std::span<const WindowRow> GetPilotWindows()
{
    static const WindowRow k_Rows[] = {
        BuildWindowControl(window_id::k_SplashSinglePlayer, control_id::k_SplashSinglePlayer_Enter, k_ToCome),
    };
    return k_Rows;
}
