// The machine that a player sits at.
#pragma once

#include <memory>
#include <string>

#include "platform/platform.h"

namespace plat {

// The folder holds the game's files.
std::unique_ptr<Machine> MakeSdlMachine(const std::string& folder = ".");

} // namespace plat
