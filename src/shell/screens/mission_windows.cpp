// The lists of missions and saved games, with what is told of each.
#include "controls/static.h"
#include "controls/text_box.h"
#include "shell/controls/frame_cycle_control.h"
#include "shell/controls/movie_screen.h"
#include "shell/screens/missions.h"
#include "shell/screens/window_catalogue.h"

using namespace control_id;
namespace win = window_id;

// Ties the windows of the mission pages to their handlers. A list box has null as its first action
// and takes the second, which gets the Use, as the handlers must tell a chosen row from other
// events. The training and historical lists name a function that fills them. That of saved games
// does not: Action_low_load_game fills it, and WhenShown only tells of the chosen row again.
std::span<const WindowRow> GetMissionWindows()
{
    // Built once, on the first call. The film's stop and play keys share one window, so a page
    // shows or leaves out both together, as the screen of past battles does.
    static const WindowRow k_Rows[] = {
        BuildWindowControl(
            win::k_SplashSingleHistorical, k_SplashSingleHistorical_Enter, { Action_splash_single_historical }),
        BuildWindowControl(win::k_SplashTraining, k_SplashTraining_Btn, { Action_splash_training }),
        BuildWindowControl(win::k_LowLoadGame, k_LowLoadGame_Btn, { Action_low_load_game }),

        BuildWindowListBox(win::k_MissionsPast, k_MissionsPast_Lb, { nullptr, Action_missions_past })
            .WhenShown(TellOfChosenSave),
        BuildWindowStatic(win::k_MissionsPastTime, k_MissionsPastTime_Static),
        BuildWindowListBox(win::k_MissionsTraining, k_MissionsTraining_Lb, { nullptr, Action_missions_training })
            .FilledBy(FillMissionsTrainingList),
        BuildWindowListBox(win::k_MissionsHistorical, k_MissionsHistorical_Lb, { nullptr, Action_missions_historical })
            .FilledBy(FillMissionsHistoricalList),

        BuildWindowStatic(win::k_LnBrfVideoTitle, k_LnBrfVideoTitle_Static).Treated(treatment::k_Title),
        { win::k_LnBrfVideo, { { k_LnBrfVideo_Display, New<MovieScreen> } } },
        { win::k_LnBrfVideoController,
            { { k_LnBrfVideoController_Stop, New<FrameCycleControl>, ControlRow::k_InWindow,
                  { Action_ln_brf_video_stop } },
                { k_LnBrfVideoController_Play, New<FrameCycleControl>, ControlRow::k_InWindow,
                    { Action_ln_brf_video_play } } } },
        BuildWindowStatic(win::k_LnBrfSummaryTitle, k_LnBrfSummaryTitle_Static).Treated(treatment::k_Title),
        { win::k_LnBrfSummary, { { k_LnBrfSummary_Display, New<ozu_TextBox> } } },
    };
    // The static array outlives the call, so the span stays valid for the caller.
    return k_Rows;
}
