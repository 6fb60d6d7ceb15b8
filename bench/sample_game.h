// The machine of benchmarks that read the sample game.
#pragma once

#include "platform/headless/headless_machine.h"

#include <filesystem>

inline void UseSampleGame()
{
    plat::HeadlessMachine::Options options;
    options.root = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "game";
    plat::Install(std::make_unique<plat::HeadlessMachine>(options));
}
