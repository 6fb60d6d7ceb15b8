// What the file "kx3shell.cfg" sets: "exclusive true", "aspect 800x600", "hush true", "playtitlemovie false",
// "mission_cheat true". Other words are skipped.
#pragma once

#include "core/base/types.h"

#include <string_view>

struct ShellConfig
{
    bool hasExclusive = false;
    bool exclusive = false; // the whole display instead of a window
    bool hasAspect = false; // the file gives a size that the screen can have
    u32 width = 640;
    u32 height = 480;
    bool hasPlayTitleMovie = false;
    bool playTitleMovie = true;
    bool missionCheat = false; // saved games can be loaded before the first mission
    bool hush = false;         // no sound at all
};

ShellConfig ParseShellConfig(std::string_view text);
