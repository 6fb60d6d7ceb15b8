#pragma once

#include "packer/game_folder.h"

// Makes the sounds that sounds.txt describes.
void PackSounds(const std::filesystem::path& sample, GameFolder& game);
