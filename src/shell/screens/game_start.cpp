/*
 * Prepares the launch screen before a mission. ShowLaunchScreen clears away the roster's controls
 * and opens the page, FillBriefing puts the mission's film, limits, text and picture on it, and
 * FillSquadSlots shows who goes along. These three don't call one another, so the caller combines
 * them. The mission record is read and not changed.
 */
#include "shell/screens/game_start.h"

#include "gamedata/game_characters.h"
#include "gamedata/mission_record.h"
#include "gamedata/pilot_roster.h"
#include "shell/controls/frame_cycle_control.h"
#include "shell/screens/missions.h"
#include "shell/screens/page_controls.h"
#include "shell/screens/squad.h"
#include "shell/shell_app.h"

#include <algorithm>

// A const at namespace scope is private to its file by default; the extern declaration in
// game_start.h is what lets other files use this list.
const IdList k_LaunchScreen
    = { window_id::k_Back, window_id::k_Pilot0, window_id::k_AwaySquadTitle, window_id::k_Pilot1, window_id::k_Pilot2,
          window_id::k_Pilot3, window_id::k_Pilot4, window_id::k_SquadLaunchThreatTotal,
          window_id::k_SquadLaunchThreatMax, window_id::k_SqdlThrtpgrMax, window_id::k_LowLaunch, window_id::k_LowSquad,
          window_id::k_LowGear, window_id::k_LnBrfSummaryTitle, window_id::k_LnBrfSummary, window_id::k_LnBrfVideoTitle,
          window_id::k_LnBrfVideoController, window_id::k_LnBrfVideo };

void ShowLaunchScreen(ShellApp& app, const IdList& windows)
{
    // Without a roster there is no current pilot to pass, so this step is left out and the rest
    // goes on.
    if (const PilotRoster* roster = app.GetData().GetRoster())
        HidePilotButtons(app, roster->GetCurrent());
    HideRosterButtons(app);
    HideBlankBar6(app);
    ShowBlankBar5(app);
    OpenPage(app, 2, windows);
    // Looked up after OpenPage, when the new page is in place. The result may be null, and then no
    // video is started.
    if (auto* play = app.GetWindows().GetControl<FrameCycleControl>(control_id::k_LnBrfVideoController_Play))
        play->SetRunning(true);
}

void FillBriefing(ShellApp& app, const MissionRecord& mission)
{
    // An empty name means that the mission has no intro film. The film's size comes from the
    // record, the rectangle is fixed.
    if (!mission.intro.name.empty()) {
        constexpr RECT k_Page { 0, 0, 640, 480 };
        app.PlayMovie(mission.intro.name.c_str(), mission.intro.width, mission.intro.height, &k_Page, true);
    }
    // The same limit goes to the launch page and to the squad selection, so that both show one
    // number. The gear limit below is handled alike.
    for (const i32 control : { control_id::k_SquadLaunchThreatMax_Body, control_id::k_SquadSelectThreatMax_Body })
        ShowNumber(app, control, text_id::k_SquadLimit, mission.squadThreatLimit);
    for (const i32 control : { control_id::k_SqdlThrtpgrMax_Body, control_id::k_SqdsThrtpgrMax_Body })
        ShowNumber(app, control, text_id::k_GearLimit, mission.gearThreatLimit);
    ShowBriefingText(app, mission.brief);
    SetBriefingVideoName(mission.briefVideo);
    ShowBriefingImage(app, mission.briefImage);
}

void FillSquadSlots(ShellApp& app, const MissionRecord& mission)
{
    GameCharacters* characters = app.GetData().GetGameCharacters();
    if (characters == nullptr)
        return;
    ConfigEntryArray& squad = characters->GetSquad();
    // The smallest of the three bounds wins. With CountFree at 4, a squadLimit of 3 and a
    // k_SquadSize of 5, count is 3: slots 0 to 2 get an entry, slots 3 and 4 get null.
    const i32 count = std::min({ squad.CountFree(), mission.squadLimit, k_SquadSize });
    // Runs over the full k_SquadSize and not just to count, so that slots beyond it are passed
    // null instead of keeping a pilot shown earlier.
    for (i32 i = 0; i < k_SquadSize; ++i)
        ShowPilotSlot(app, k_PilotSlots[i], i < count ? squad.At(i) : nullptr);
    ShowSquadTotal(app);
}

void SetupSquad(ShellApp&, ConfigEntry*, const PilotRecord&) { } // to come

void NewOrContinueGame(ShellApp&, NextMission) { } // to come

void Action_NewOrContinueGame(ShellApp& app)
{
    NewOrContinueGame(app, {});
}

void Action_low_hist_game(ShellApp&) { } // to come

// ---- into the game and back -----------------------------------------------------------------------------------------

void Action_low_launch(ShellApp&) { } // to come

void OpenDebriefing(ShellApp&) { } // to come
