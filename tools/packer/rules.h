#pragma once

#include "packer/game_folder.h"

// All that sample/rules says about weapons, machines, pilots and missions, in the tables that the shell reads. What it
// could not use, or would misread without a word, is named with its file and line.
void PackRules(const std::filesystem::path& sample, GameFolder& game);
