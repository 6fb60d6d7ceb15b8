// The machine that a player sits at.
#pragma once

#include <memory>
#include <string>

#include "platform/platform.h"

namespace plat {

struct SdlOptions
{
    std::string folder = "."; // the game's files
    bool fullScreen = false;
    std::string title; // of the window; empty: the one that the shell gives it
};

std::unique_ptr<Machine> MakeSdlMachine(const SdlOptions& = {});

} // namespace plat
