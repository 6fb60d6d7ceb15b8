#pragma once

#include "packer/drawing.h"
#include "packer/game_folder.h"
#include "packer/sounds.h"

// Makes the films that the recipes in sample/films describe, into SHELL/MOVIES.
void PackFilms(const std::filesystem::path& sample, DrawingTable& drawings, const Sounds& sounds, GameFolder& game);
