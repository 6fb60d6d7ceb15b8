// A small game: three missions, four characters and three vehicles.
#pragma once

#include "gamedata/game_characters.h"
#include "gamedata/game_files.h"
#include "gamedata/gear_database.h"
#include "gamedata/mission_database.h"
#include "gamedata/pilot_roster.h"
#include "gamedata/saved_game.h"
#include "kx3shell.h"
#include "support/machine_test.h"

#include <optional>

// What one run of the program has in memory.
struct GameData
{
    GameData();

    GameFiles files;
    GearDatabase gears { files };
    PilotRoster roster { files };
    GameCharacters characters { files };
    MissionDatabase missions { files };
};

class CampaignTest : public MachineTest
{
protected:
    CampaignTest();

    void StartAgain() { m_game.emplace(); } // only the files stay, and what the game reported

    void Register(std::string_view name);
    Campaign GetCampaign()
    {
        return { m_game->roster, m_game->characters, m_game->gears, m_game->missions, m_results };
    }
    PilotRecord& GetPilot() { return *m_game->roster.GetCurrent(); }
    ConfigEntry& GetSquad(i32 row) { return *m_game->characters.GetSquad().At(row); }
    GearVariant& GetVariant(const ConfigEntry& row);

    // As on the launch page: the squad for a mission, the player in a vehicle of his own.
    void BuildSquad(std::string_view mission);
    // The names in a table of rows, those who are out in brackets, a dash for a free row.
    static std::string Describe(ConfigEntryArray& rows);

    std::optional<GameData> m_game;
    ShellBlock m_results {};
};
