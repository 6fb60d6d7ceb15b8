// A game executable as small as it can be: enters the shell, prints what it is given to run, and comes back as after
// that game.
#pragma once

#include "kx3shell.h"

#include <optional>
#include <ostream>
#include <string>

struct HostOptions
{
    std::string game = "."; // the folder with the game's files
    bool fullScreen = false;
    bool ownWindow = false;              // the shell runs in a window of the host's
    bool comesBack = false;              // after a launch the shell is entered again
    std::optional<std::int32_t> outcome; // of the mission; nothing: it was left
    std::string script;                  // kx3play: what the player does
    std::string commandLine;
};

// Nothing, after a message, when the arguments are wrong or only ask for help.
std::optional<HostOptions> ReadHostOptions(int count, char** arguments, bool takesScript);

using ShellEntry = decltype(&ShellMain);

// True: the shell ended as it should.
bool RunHost(const HostOptions& options, ShellEntry shell, std::uint32_t window, std::ostream& out);

void PrintLaunch(const LaunchBlock& launch, std::ostream& out);
