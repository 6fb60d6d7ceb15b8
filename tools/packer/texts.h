#pragma once

#include "packer/game_folder.h"

// Layout files and texts go into the project archive; what lies in loose/ goes
// into the game folder as it is. Comes after pictures and
// sounds, whose names layouts use.
void PackTexts(const std::filesystem::path& sample, GameFolder& game);
