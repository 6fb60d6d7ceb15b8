// The keys that lead into the game, and those of the debriefing.
#include "shell/screens/launch.h"
#include "shell/screens/window_catalogue.h"

using namespace control_id;
namespace win = window_id;

// Ties the keys to the actions that run when they are used. New game, continue and the
// debriefing's resume share Action_NewOrContinueGame, which works out for itself from the pilot's
// save where to go on. The launch keys each have an action of their own, because the kinds of game
// fill the launch record differently.
std::span<const WindowRow> GetLaunchWindows()
{
    // An empty action for a key that exists as a window but leads nowhere.
    constexpr ActionRow k_NoAction {}; // no page shows these
    static const WindowRow k_Rows[] = {
        BuildWindowControl(win::k_LowHistGame, k_LowHistGame_Btn, { Action_low_hist_game }),
        BuildWindowControl(win::k_LowNewGame, k_LowNewGame_Btn, { Action_NewOrContinueGame }),
        BuildWindowControl(win::k_LowContinue, k_LowContinue_Btn, { Action_NewOrContinueGame }),
        BuildWindowControl(win::k_LowLaunch, k_LowLaunch_Btn, { Action_low_launch }),
        BuildWindowControl(win::k_LowLaunchTraining, k_LowLaunchTraining_Btn, { Action_low_launch_training }),
        BuildWindowControl(win::k_LowLaunchPast, k_LowLaunchPast_Btn, { Action_low_launch_past }),
        BuildWindowControl(win::k_LowLaunchIa, k_LowLaunchIa_Btn, { Action_low_launch_ia }),
        BuildWindowControl(win::k_LowLaunchHist, k_LowLaunchHist_Btn, { Action_low_launch_hist }),

        BuildWindowControl(win::k_LowDbrfMain, k_LowDbrfMain_Btn, { Action_MainMenu }),
        BuildWindowControl(win::k_LowDbrfReplay, k_LowDbrfReplay_Btn, { Action_low_dbrf_replay }),
        BuildWindowControl(win::k_LowDbrfContinue, k_LowDbrfContinue_Btn, { Action_low_dbrf_continue }),
        BuildWindowControl(win::k_LowDbrfResume, k_LowDbrfResume_Btn, { Action_NewOrContinueGame }),
        BuildWindowControl(win::k_LowDbrfTraining, k_LowDbrfTraining_Btn, { Action_low_dbrf_training }),
        BuildWindowControl(win::k_LowDbrfHist, k_LowDbrfHist_Btn, { Action_low_dbrf_hist }),
        BuildWindowControl(win::k_LowDbrfPast, k_LowDbrfPast_Btn, k_NoAction),
        BuildWindowControl(win::k_LowDbrfIa, k_LowDbrfIa_Btn, { Action_low_dbrf_ia }),
        BuildWindowControl(win::k_LowDbrfMultiplayer, k_LowDbrfMultiplayer_Btn, { Action_MainMenu }),
    };
    // The span points into the static array, which is built on the first call and lives until the
    // program ends; an array local to the call would be gone by now.
    return k_Rows;
}
