// The way into a game: the launch screen with its briefing and squad, the launch, and the debriefing afterwards.
#pragma once

#include "shell/navigation.h"
#include "shell/screens/campaign.h"

struct ConfigEntry;
struct PilotRecord;

// ---- the launch screen ----------------------------------------------------------------------------------------------

extern const IdList k_LaunchScreen; // in a campaign

void ShowLaunchScreen(ShellApp& app, const IdList& windows);
void FillBriefing(ShellApp& app, const MissionRecord& mission);
void FillSquadSlots(ShellApp& app, const MissionRecord& mission);              // from the squad as it is
void SetupSquad(ShellApp& app, ConfigEntry* player, const PilotRecord& pilot); // his place in a new squad

void NewOrContinueGame(ShellApp& app, NextMission next); // opens it, or goes on in the middle of a mission
void Action_NewOrContinueGame(ShellApp& app);
void Action_low_hist_game(ShellApp& app);

// ---- into the game and back -----------------------------------------------------------------------------------------

void Action_low_launch(ShellApp& app);
void OpenDebriefing(ShellApp& app); // of the game that the launch record tells of
