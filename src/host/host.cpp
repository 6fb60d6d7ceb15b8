#include "host/host.h"

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <iostream>
#include <iterator>
#include <string_view>

// ---- arguments ------------------------------------------------------------------------------------------------------

static void PrintHelp(bool takesScript)
{
    std::cout
        << (takesScript ? "kx3play --script FILE" : "kx3host")
        << " [--game FOLDER] [--fullscreen] [--own-window]\n"
           "    [--outcome success|partial|failure|none] [-- COMMAND LINE]\n\n"
           "Runs the shell with the game's files in FOLDER and prints what it launches. With --outcome it goes on as\n"
           "after that mission, else it ends there.\n";
}

static bool ReadOutcome(std::string_view name, HostOptions* options)
{
    constexpr struct
    {
        std::string_view name;
        std::optional<std::int32_t> outcome;
    } k_Outcomes[] = { { "success", 2 }, { "partial", 1 }, { "failure", 0 }, { "none", std::nullopt } };

    const auto* found = std::ranges::find(k_Outcomes, name, [](const auto& outcome) { return outcome.name; });
    if (found == std::end(k_Outcomes))
        return false;
    options->comesBack = true;
    options->outcome = found->outcome;
    return true;
}

std::optional<HostOptions> ReadHostOptions(int count, char** arguments, bool takesScript)
{
    HostOptions options;
    for (int i = 1; i < count; ++i) {
        const std::string_view argument = arguments[i];
        const char* value = i + 1 < count ? arguments[i + 1] : nullptr;
        if (argument == "--") {
            for (++i; i < count; ++i)
                options.commandLine += (options.commandLine.empty() ? "" : " ") + std::string(arguments[i]);
        } else if (argument == "--fullscreen") {
            options.fullScreen = true;
        } else if (argument == "--own-window") {
            options.ownWindow = true;
        } else if (argument == "--game" && value != nullptr) {
            options.game = arguments[++i];
        } else if (argument == "--script" && takesScript && value != nullptr) {
            options.script = arguments[++i];
        } else if (argument == "--outcome" && value != nullptr && ReadOutcome(value, &options)) {
            ++i;
        } else {
            if (argument != "--help" && argument != "-h")
                std::cerr << "Not understood: " << argument << "\n\n";
            PrintHelp(takesScript);
            return std::nullopt;
        }
    }
    if (takesScript && options.script.empty()) {
        PrintHelp(takesScript);
        return std::nullopt;
    }
    return options;
}

// ---- the game -------------------------------------------------------------------------------------------------------

static const char* GetGameName(std::uint32_t type)
{
    constexpr const char* k_Names[]
        = { "campaign", "training", "past mission", "historical mission", "instant action", "multiplayer" };
    return type < std::size(k_Names) ? k_Names[type] : "unknown game";
}

template <std::size_t size> static std::string Text(const char (&field)[size])
{
    return std::string(field, strnlen(field, size));
}

static void PrintVehicle(const LaunchVehicle& vehicle, std::ostream& out)
{
    out << Text(vehicle.chassis) << " \"" << Text(vehicle.variant) << "\"\n";
    const std::uint32_t count = std::min<std::uint32_t>(vehicle.nWeapons, std::size(vehicle.weapons));
    for (std::uint32_t i = 0; i < count; ++i) {
        const LaunchWeapon& weapon = vehicle.weapons[i];
        out << (i + 1 == vehicle.activeWeapon ? "      > " : "        ") << Text(weapon.fileName) << ", " << weapon.ammo
            << " rounds\n";
    }
}

static void PrintPilots(const char* title, const LaunchPilot* pilots, std::uint32_t count, std::ostream& out)
{
    constexpr std::uint32_t k_MostPilots = 5;
    for (std::uint32_t i = 0; i < std::min(count, k_MostPilots); ++i) {
        out << "    " << title << " " << Text(pilots[i].name) << ": ";
        PrintVehicle(pilots[i].vehicle, out);
    }
}

void PrintLaunch(const LaunchBlock& launch, std::ostream& out)
{
    out << "Launch: " << GetGameName(launch.gameType) << ", mission \"" << Text(launch.mission) << "\"\n";
    if (launch.gameType == GAME_MULTI_PLAYER) {
        out << "    vehicle ";
        PrintVehicle(launch.net.netVehicle, out);
    } else {
        PrintPilots("pilot", launch.single.pilots, launch.single.nPilots, out);
        if (launch.gameType == GAME_INSTANT_ACTION) {
            const LaunchOpponents& enemies = launch.single.instantAction;
            PrintPilots("opponent", enemies.opponents, enemies.nOpponents, out);
        }
    }
    out << "    save file \"" << Text(launch.saveFile) << "\"\n"
        << "    display " << launch.displayWidth << " x " << launch.displayHeight << " x " << launch.colorDepth
        << " on \"" << Text(launch.videoCard) << "\"\n"
        << "    volumes: music " << launch.music << ", voices " << launch.voiceOver << ", effects "
        << launch.soundEffects << "\n";
}

// What a game that was played well or badly enough for this outcome would write.
static void PlayMission(std::optional<std::int32_t> outcome, ShellBlock* block)
{
    if (!outcome)
        return;
    block->missionResult = *outcome;
    block->kills = 2 + *outcome;
    block->shotsFired = 40;
    block->shotsHit = 10 + 5 * *outcome;
}

bool RunHost(const HostOptions& options, ShellEntry shell, std::uint32_t window, std::ostream& out)
{
    constexpr std::int32_t k_RunGame = 2;
    LaunchRecord record {};
    record.shell.playTitleMovie = 1;
    char commandLine[256] = {};
    options.commandLine.copy(commandLine, sizeof commandLine - 1);

    while (true) {
        const std::int32_t result = shell(nullptr, nullptr, commandLine, 0, window, &record);
        if (result != k_RunGame)
            return result == 0;
        PrintLaunch(record.launch, out);
        if (!options.comesBack)
            return true;
        PlayMission(options.outcome, &record.shell);
    }
}
