// The way into a game: the launch screen with its briefing and squad (launch_screen.cpp), the launch (launch.cpp), and
// the debriefing afterwards (debriefing.cpp).
#pragma once

#include "shell/screens/actions.h"

struct MissionRecord;

// ---- the launch screen ----------------------------------------------------------------------------------------------

void OpenCampaignMission(ShellApp& app, const MissionRecord& mission); // with the squad as it is
void BuildCampaignSquad(ShellApp& app, const MissionRecord& mission);  // a new one around the current pilot
void FillSquadSlots(ShellApp& app, const MissionRecord& mission);      // from the squad as it is

void Action_NewOrContinueGame(ShellApp& app); // opens it, or goes on in the middle of a mission
void Action_low_hist_game(ShellApp& app);

// ---- into the game --------------------------------------------------------------------------------------------------

void Action_low_launch(ShellApp& app);
void Action_low_launch_training(ShellApp& app);
void Action_low_launch_hist(ShellApp& app);
void Action_low_launch_ia(ShellApp& app);
void Action_low_launch_past(ShellApp& app); // goes on from a saved game

// ---- and back -------------------------------------------------------------------------------------------------------

void OpenDebriefing(ShellApp& app);  // of the game that the launch record tells of
void LeaveDebriefing(ShellApp& app); // for good: what could not be saved is tried once more

void Action_low_dbrf_replay(ShellApp& app);
void Action_low_dbrf_continue(ShellApp& app);
void Action_low_dbrf_training(ShellApp& app);
void Action_low_dbrf_hist(ShellApp& app);
void Action_low_dbrf_ia(ShellApp& app);
