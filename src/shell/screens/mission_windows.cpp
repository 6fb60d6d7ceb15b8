// The lists of missions and saved games, with what is told of each.
#include "shell/screens/window_catalogue.h"

std::span<const WindowRow> GetMissionWindows()
{
    static const WindowRow k_Rows[] = {
        BuildWindowControl(window_id::k_SplashSingleHistorical, control_id::k_SplashSingleHistorical_Enter, k_ToCome),
        BuildWindowControl(window_id::k_SplashTraining, control_id::k_SplashTraining_Btn, k_ToCome),
    };
    return k_Rows;
}
