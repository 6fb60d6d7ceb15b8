// Saving and loading a campaign. Each save names the one before it; a mission that is played again begins a new branch,
// with a folder of its own.
#pragma once

#include "gamedata/saved_game_record.h"

class GameCharacters;
class GearDatabase;
class MissionDatabase;
class PilotRoster;
struct PilotRecord;
struct ShellBlock;

// All that a campaign consists of. Saving reads it, loading puts it back.
struct Campaign
{
    PilotRoster& roster;
    GameCharacters& characters;
    GearDatabase& gears;
    MissionDatabase& missions;
    const ShellBlock& results; // of the mission flown last
};

// The save that was read or made last. The launch takes the characters' status from it.
extern SaveGameRecord g_SaveRecord;

// Paths of saves come out of files, and saving writes to them: one that leads elsewhere is not used.
bool IsSavePath(std::string_view path);

// Into g_SaveRecord. False when there is no such file or it is no saved game; the record then stays as it was.
bool ReadSaveRecord(std::string_view path);

// The branches in which his saves can lie, however damaged the count in his file is.
u32 CountBranches(const PilotRecord& pilot);

// Kind: k_SavedAfterMission or k_SavedBeforeMission. 0; -1 when nothing was saved: the pilot then stays as he was.
i32 SaveGame(const Campaign& campaign, u32 kind, bool newBranch);

// Bring the last save up to date after the player has changed a vehicle (row 0 to 3 of the squad) or the squad.
i32 UpdateSaveGame(const Campaign& campaign, i32 slot, const GearVariant& variant);
i32 UpdateSaveGameSquad(const Campaign& campaign);

// 0; -1 when there is no such save or nobody plays, 7 when its mission cannot be had: nothing has changed then. Kind
// may be null.
i32 LoadGame(const Campaign& campaign, std::string_view path, u32* kind);
