// What pages of the campaign ask: where the player stands in it, and his saves.
#pragma once

#include "gamedata/saved_game.h"

#include <optional>

class ShellApp;
struct MissionRecord;

std::optional<Campaign> GetCampaign(ShellApp& app); // nothing before its data are loaded

// Of past battles while the player is there, else of the campaign. Null: none yet.
const MissionRecord* GetCurrentMission(ShellApp& app);

// How the campaign goes on after a save.
struct NextMission
{
    u32 saveKind = k_SavedAfterMission; // k_SavedBeforeMission: with the mission that the save names
    i32 outcome = 2;                    // else with what follows it after this outcome
};

// LoadGame, and what the shell needs besides. Its result; next changes with a success only.
i32 LoadSave(ShellApp& app, std::string_view path, NextMission* next);

// Machines whose variant is gone are replaced by the first variant of their chassis: in the squad, among those who can
// join it, and in instant action.
void ReplaceLostVariants(ShellApp& app);
