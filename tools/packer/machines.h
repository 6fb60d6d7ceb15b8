#pragma once

#include "packer/game_folder.h"

class GearDatabase;

// GRINVTRY and a file for each version, from machines.txt and kits.txt. The rules hold everything else already; they
// get the machines too.
void PackMachines(const std::filesystem::path& rules, GearDatabase& database, GameFolder& game);
