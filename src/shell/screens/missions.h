// Past battles, training and saved games: a list each, and beside it what is told of the chosen one.
#pragma once

#include "shell/screens/actions.h"

#include <string>

struct PilotRecord;

// ---- the pages
void Action_splash_single_historical(ShellApp& app);
void Action_splash_training(ShellApp& app);
void Action_low_load_game(ShellApp& app);

// ---- their lists
void FillMissionsHistoricalList(ShellApp& app, i32 window);
void FillMissionsTrainingList(ShellApp& app, i32 window);
void FillSavedGameList(ShellApp& app, const PilotRecord& pilot); // and g_MissionFiles, a row each
void Action_missions_historical(ShellApp& app, const Use& use);
void Action_missions_training(ShellApp& app, const Use& use);
void Action_missions_past(ShellApp& app, const Use& use);
void TellOfChosenSave(ShellApp& app, i32 window); // again

// ---- the briefing, which the launch screen shows, too ---------------------------------------------------------------

extern std::string g_BriefingVideoName; // what the play key plays

void SetBriefingVideoName(const std::string& film); // a mission without one keeps that of the mission before
void ShowBriefingText(ShellApp& app, const std::string& text);
void ShowBriefingImage(ShellApp& app, const std::string& picture);
void ShowBriefingNote(ShellApp& app, const std::string& text); // on the screen for the film

void Action_ln_brf_video_play(ShellApp& app);
void Action_ln_brf_video_stop(ShellApp& app);
