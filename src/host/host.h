// A game executable as small as it can be: enters the shell, shows what it is given to run, and comes back as after
// that game.
#pragma once

#include "kx3shell.h"

#include <functional>
#include <optional>
#include <ostream>
#include <string>

struct HostOptions
{
    std::string game = "."; // the folder with the game's files
    bool fullScreen = false;
    bool ownWindow = false;              // the shell runs in a window of the host's
    bool asks = true;                    // how a mission ends
    std::optional<std::int32_t> outcome; // where it does not; nothing: the mission is left
    std::string commandLine;

    // kx3play: what the player does, or the seed of one who does anything.
    std::string script;
    std::optional<std::uint32_t> seed;
    std::uint32_t steps = 400;
    bool real = false; // a real clock and real sockets
};

// Nothing, after a message, when the arguments are wrong, when there is no game, or when they only ask for help.
std::optional<HostOptions> ReadHostOptions(int count, char** arguments, bool plays);

// ---- the game

struct MissionEnd
{
    std::int32_t result; // 2 success, 1 success in part, 0 failure
    std::string lost;    // a wingman; empty: nobody
};

std::optional<std::int32_t> FindOutcome(std::string_view name); // success, partial, failure

// Writes what a game would that was played so. False: the one who was lost did not fly.
bool EndMission(const MissionEnd& end, LaunchRecord* record);

void PrintLaunch(const LaunchBlock& launch, std::ostream& out);
std::string DescribeMission(const LaunchRecord& record); // what it is, and who flies what: a few lines

// ---- the shell

using ShellEntry = decltype(&ShellMain);

// Runs what the shell has launched. False: the program ends there.
using GameEntry = std::function<bool(LaunchRecord* record)>;

// Shell and game in turn. True: the shell ended as it should.
bool RunHost(ShellEntry shell, std::uint32_t window, std::string_view commandLine, const GameEntry& game);

// The game is played on paper: the player says how it ended. Nothing: he left it.
using Question = std::function<std::optional<std::int32_t>(const LaunchRecord& record)>;
bool RunHost(
    const HostOptions& options, ShellEntry shell, std::uint32_t window, std::ostream& out, const Question& ask);
