// The game's own characters, who can fly with the player, and the squad that is made of them.
#pragma once

#include "gamedata/config_entry.h"
#include "gamedata/pilot_record.h"
#include "gamedata/txt_table.h"

class GameFiles;
class GearDatabase;
struct MissionRecord;

class GameCharacters
{
public:
    enum Result : i32 {
        k_Ok = 0,
        k_NoName = 1,
        k_NoTable = 3,
        k_NoCharacterName = 4,
        k_Unreadable = 6,
        k_NotListed = 8,
    };

    explicit GameCharacters(GameFiles& files) // which outlive them
        : m_files(files)
    { }

    i32 LoadGameCharacters(std::string_view name = "GAMECHRS");

    const TxtTable& GetTable() const { return m_table; } // saved games name characters by their position here
    const PilotList& GetCharacters() const { return m_characters; } // those read so far
    PilotRecord* FindByName(i32* error, std::string_view name);     // read the first time; the error may be null

    // Row 0 is the player, rows 1 to 4 the wingmen.
    ConfigEntryArray& GetSquad() { return m_squad; }
    // Who can be picked as a wingman.
    ConfigEntryArray& GetCandidates() { return m_candidates; }

    // Fills both for a mission; row 0 of the squad is left to the caller. The player may be null: nobody's history
    // counts then. In a past mission characters fly the vehicles of that time. Returns how many candidates there are.
    i32 BuildSquad(const MissionRecord& mission, const PilotRecord* player, GearDatabase& gears, bool pastMission);

private:
    i32 BuildCandidates(const MissionRecord& mission, const PilotRecord* player, GearDatabase& gears, bool pastMission);
    void FillSquad(const MissionRecord& mission);

    GameFiles& m_files;
    PilotList m_characters;
    TxtTable m_table;
    ConfigEntryArray m_squad;
    ConfigEntryArray m_candidates;
};
