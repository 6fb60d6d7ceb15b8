// What pages of the campaign ask: where the player stands in it, and his saves.
#pragma once

#include "gamedata/saved_game.h"

#include <optional>
#include <string>

class ShellApp;
struct MissionRecord;

std::optional<Campaign> GetCampaign(ShellApp& app); // nothing before its data are loaded

// Of past battles while the player is there, else of the campaign. Null: none yet.
const MissionRecord* GetCurrentMission(ShellApp& app);

// A mission's result as the game gives it, as a number of MissionOutcome: whatever is no success is a failure.
i32 GetOutcome(i32 missionResult);

// LoadGame, and what the shell needs besides. Its result; after a success next, which may be null, is the mission that
// is to be played now: the one that was saved, or the one that follows it.
i32 LoadSave(ShellApp& app, std::string_view path, std::string* next);

// The same, and the pilot goes on from there. False: he cannot, and his last save is the one that it was.
bool ReturnToSave(ShellApp& app, std::string_view path);

// Old machines that a save has put back are for its own pilot: everybody else flies them as their files have them.
void ForgetRestoredMachines(ShellApp& app);

// False when the campaign ended with it. One that cannot be read leads on: the campaign begins anew.
bool LeadsOn(ShellApp& app, std::string_view save);

// Machines whose variant is gone are replaced by the first variant of their chassis: in the squad, among those who can
// join it, and in instant action.
void ReplaceLostVariants(ShellApp& app);
