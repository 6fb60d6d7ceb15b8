// How .ANN files begin: the missions of the folder "mission", and the notes that the game writes beside a saved game.
#pragma once

#include "core/base/types.h"

#include <span>
#include <string>

struct MissionHeader
{
    static constexpr u32 k_SinglePlayer = 0x02; // the other flags stand for kinds of multiplayer games

    u32 crc = 0; // other players know the mission by it
    std::string title;
    std::string briefingFile; // in the same folder
    u32 flags = 0;            // the lists that it is in
};

// What a short or damaged file lacks is empty.
MissionHeader ReadMissionHeader(std::span<const u8> file);

// The path that notes carry in place of a briefing: that of the saved game they belong to. At most 63 characters, empty
// when the file is damaged.
std::string ReadSaveFileTitle(std::span<const u8> file);
