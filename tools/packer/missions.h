#pragma once

#include "packer/game_folder.h"

class GearDatabase;

// The game's characters from pilots.txt, the lists of missions with their files, and the grounds of instant action.
// Warns of people, machines and missions that a mission names and the game lacks.
void PackPilots(const std::filesystem::path& rules, const GearDatabase& database, GameFolder& game);
void PackMissions(const std::filesystem::path& sample, const GearDatabase& database, GameFolder& game);
void PackTerrains(const std::filesystem::path& rules, GameFolder& game);
