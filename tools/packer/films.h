#pragma once

#include "packer/drawing.h"
#include "packer/game_folder.h"
#include "packer/sounds.h"

// Makes the films that the recipes in sample/films describe, into SHELL/MOVIES.
// Takes their sounds out of the others.
void PackFilms(const std::filesystem::path& sample, DrawingTable& drawings, Sounds& sounds, GameFolder& game);
