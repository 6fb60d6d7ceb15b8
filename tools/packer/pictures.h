#pragma once

#include "packer/drawing.h"
#include "packer/game_folder.h"

// Draws what pictures.txt lists and writes it for both screens: rim555.zfs,
// rim565.zfs and, where a picture has soft edges, alp.zfs.
void PackPictures(const std::filesystem::path& sample, DrawingTable& drawings, GameFolder& game);
