// The past-missions list: a pilot's saved games and the notes (.ANN) that the game writes during a mission.
#pragma once

#include "core/base/types.h"
#include "platform/platform.h"

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

struct MissionFile
{
    std::string path;
    std::string text;    // of the row
    std::string summary; // NAME.TYPE of a text
    std::string picture;
    std::int64_t time = 0; // last written
    bool older = true;     // than another file of its folder; whoever fills the list finds the newest one
};

// One for each row of the list.
extern std::vector<MissionFile> g_MissionFiles;

// About: what ABOUTMSN holds. Folder: with its last backslash. Nothing for a file that the list does not show.
std::optional<MissionFile> ReadMissionFile(
    std::span<const u8> about, std::string_view folder, const plat::Found& found);

// How many notes belong to a saved game. Path, unless null, gets that of the notes number index, or of the newest ones
// for -1; empty when there are none.
i32 FindMissionFiles(std::string_view savePath, i32 index, std::string* path);
