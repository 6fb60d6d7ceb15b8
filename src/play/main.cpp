// kx3play: the shell on a machine without a screen, played by a script. Pictures go to the present folder.
#include "host/host.h"
#include "play/script_player.h"

#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>

int main(int count, char** arguments)
{
    const auto options = ReadHostOptions(count, arguments, true);
    if (!options)
        return 1;
    std::ifstream file(options->script);
    if (!file) {
        std::cerr << "There is no script " << options->script << "\n";
        return 1;
    }
    const std::string script { std::istreambuf_iterator<char>(file), {} };

    plat::HeadlessMachine::Options machineOptions;
    machineOptions.root = options->game;
    auto owned = std::make_unique<plat::HeadlessMachine>(machineOptions);
    plat::HeadlessMachine& machine = *owned;
    plat::Install(std::move(owned));

    const plat::WindowId window = options->ownWindow ? machine.GetWindows().Open("kx3play", 640, 480) : 0;
    ScriptPlayer player(machine, script, std::filesystem::current_path());
    const bool ended = RunHost(*options, ShellMain, window, std::cout);
    if (!player.GetFailure().empty())
        std::cerr << options->script << ":" << player.GetFailure() << "\n";
    else if (!ended)
        std::cerr << "The shell did not end as it should\n";
    else if (!player.IsDone())
        std::cerr << options->script << ": the program ended before the script\n";
    return ended && player.IsDone() ? 0 : 1;
}
