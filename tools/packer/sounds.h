#pragma once

#include "packer/game_folder.h"

#include <map>

// By name; one channel at k_SoundRate, from -1 to 1.
using Sounds = std::map<std::string, std::vector<double>>;

inline constexpr int k_SoundRate = 22050; // the shell plays 8 bits of one channel at this rate, and nothing
                                          // else

// What sounds.txt describes.
Sounds MakeSounds(const std::filesystem::path& sample);

std::vector<u8> ToBytes(const std::vector<double>& sound);
void PackSounds(const Sounds& sounds, GameFolder& game);
