/*
 * Reads the command line, then lets the shell and a game take turns until the shell asks for no
 * further game. One LaunchRecord passes between them: the shell fills in what to launch, the game
 * callback prints it, EndMission writes the outcome back, and the next call of the shell gets the
 * same record. ReadTitle opens files by a relative path, so the present folder has to be the
 * game's before a network game is described.
 */
#include "host/host.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>
#include <string_view>
#include <utility>

// ---- arguments ------------------------------------------------------------------------------------------------------

static constexpr const char* k_HostHelp = "kx3host [--game FOLDER] [--fullscreen] [--own-window]\n"
                                          "    [--outcome success|partial|failure|none] [-- COMMAND LINE]\n\n"
                                          "Runs the shell with the game's files in FOLDER. Its missions are played on "
                                          "paper: a window shows who flies what\n"
                                          "and asks how it ended. With --outcome nobody is asked.\n";

static constexpr const char* k_PlayHelp
    = "kx3play [--game FOLDER] [--own-window] [--real] SCRIPT [-- COMMAND LINE]\n"
      "kx3play [--game FOLDER] [--own-window] --random SEED [--steps 400]\n\n"
      "Plays the shell without a screen, in a copy of the game's files in FOLDER: by a script, of which\n"
      "src/play/script_player.h tells how it reads, or anyhow. Pictures go to the present folder, and so does a script "
      "of\n"
      "what was played at random when it shows a fault. With --real time and network are real, and several can\n"
      "meet in FOLDER itself.\n";

// The place in k_Outcomes is the result itself: failure 0, partial 1, success 2. The order must
// stay, since EndMission calculates with these numbers. Another name gives nothing.
std::optional<std::int32_t> FindOutcome(std::string_view name)
{
    constexpr std::string_view k_Outcomes[] = { "failure", "partial", "success" };
    const auto* found = std::ranges::find(k_Outcomes, name);
    if (found == std::end(k_Outcomes))
        return std::nullopt;
    return static_cast<std::int32_t>(found - k_Outcomes);
}

static bool ReadOutcome(std::string_view name, HostOptions* options)
{
    // Asking is switched off even for a wrong name, but then false sends ReadHostOptions to its
    // error branch and the options are dropped. For none the outcome stays empty and the answer is
    // still true.
    options->asks = false;
    options->outcome = FindOutcome(name);
    return options->outcome || name == "none";
}

// The layout lies in the folder or in the game's archive.
static bool HasGame(const std::string& folder)
{
    // With the error code, a folder that cannot be opened gives an empty loop instead of an
    // exception, and so ends in the message below.
    std::error_code error;
    for (const auto& file : std::filesystem::directory_iterator(folder, error)) {
        const std::string name = file.path().filename();
        if (strcasecmp(name.c_str(), "kx3shell.prj") == 0 || strcasecmp(name.c_str(), "kx3shell.ldl") == 0)
            return true;
    }
    std::cerr << "There is no game in the folder " << std::filesystem::absolute(folder).string() << "\n";
    return false;
}

std::optional<HostOptions> ReadHostOptions(int count, char** arguments, bool plays)
{
    HostOptions options;
    for (int i = 1; i < count; ++i) {
        const std::string_view argument = arguments[i];
        // Null for the last argument, so an option that lacks its value matches no branch of its
        // own and is reported as not understood. The others take theirs with ++i, or it would be
        // read as the next option.
        const char* value = i + 1 < count ? arguments[i + 1] : nullptr;
        if (argument == "--") {
            // Takes all that is left, joined with single spaces, and so ends the outer loop too:
            // -- a b gives the command line a b.
            for (++i; i < count; ++i)
                options.commandLine += (options.commandLine.empty() ? "" : " ") + std::string(arguments[i]);
        } else if (argument == "--fullscreen" && !plays) {
            options.fullScreen = true;
        } else if (argument == "--own-window") {
            options.ownWindow = true;
        } else if (argument == "--game" && value != nullptr) {
            options.game = arguments[++i];
        } else if (argument == "--script" && plays && value != nullptr) {
            options.script = arguments[++i];
        } else if (argument == "--real" && plays) {
            options.real = true;
        } else if (argument == "--random" && plays && value != nullptr) {
            // strtoul gives 0 for a text without a number, so --random x plays with seed 0.
            options.seed = std::strtoul(arguments[++i], nullptr, 10);
        } else if (argument == "--steps" && plays && value != nullptr) {
            options.steps = std::strtoul(arguments[++i], nullptr, 10);
        } else if (plays && !argument.starts_with('-') && options.script.empty()) {
            options.script = argument;
        } else if (argument == "--outcome" && !plays && value != nullptr && ReadOutcome(value, &options)) {
            ++i;
        } else {
            if (argument != "--help" && argument != "-h")
                std::cerr << "Not understood: " << argument << "\n\n";
            std::cout << (plays ? k_PlayHelp : k_HostHelp);
            return std::nullopt;
        }
    }
    if (plays && options.script.empty() && !options.seed) {
        std::cout << k_PlayHelp;
        return std::nullopt;
    }
    return HasGame(options.game) ? std::optional(options) : std::nullopt;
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
    // A full field may have no zero at its end, so strnlen stops at its size, which the template
    // takes from the array type.
    return std::string(field, strnlen(field, size));
}

static void PrintVehicle(const LaunchVehicle& vehicle, std::ostream& out)
{
    out << Text(vehicle.chassis) << " \"" << Text(vehicle.variant) << "\"\n";
    const std::uint32_t count = std::min<std::uint32_t>(vehicle.nWeapons, std::size(vehicle.weapons));
    for (std::uint32_t i = 0; i < count; ++i) {
        const LaunchWeapon& weapon = vehicle.weapons[i];
        // activeWeapon counts from 1: with 2 the arrow stands at weapons[1], with 0 at none.
        out << (i + 1 == vehicle.activeWeapon ? "      > " : "        ") << Text(weapon.fileName) << ", " << weapon.ammo
            << " rounds\n";
    }
}

static void PrintPilots(const char* title, const LaunchPilot* pilots, std::uint32_t count, std::ostream& out)
{
    // A pointer does not tell the size of its array, so this caps the count: 7 pilots print as 5.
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

static void DescribePilots(const LaunchPilot* pilots, std::uint32_t count, std::string* text)
{
    for (std::uint32_t i = 0; i < count; ++i)
        *text += Text(pilots[i].name) + ": " + Text(pilots[i].vehicle.chassis) + "\n";
}

// The record has the file of a network game's ground. Its title follows a block that begins with its own length.
static std::string ReadTitle(const std::string& ground)
{
    constexpr std::streamoff k_Block = 8;
    std::ifstream file("mission/" + ground, std::ios::binary);
    std::uint32_t length = 0;
    // With a length of 100 at byte 8 the title begins at 108 and runs to a zero byte. If the file
    // does not open, the stream stays failed, the title stays empty and the file's name is
    // returned.
    file.seekg(k_Block).read(reinterpret_cast<char*>(&length), sizeof length);
    std::string title;
    std::getline(file.seekg(k_Block + length), title, '\0');
    return title.empty() ? ground : title;
}

std::string DescribeMission(const LaunchRecord& record)
{
    const LaunchBlock& launch = record.launch;
    const bool isNetGame = launch.gameType == GAME_MULTI_PLAYER;
    const std::string mission = isNetGame ? ReadTitle(Text(launch.mission)) : Text(record.shell.missionName);
    std::string text = mission + " (" + GetGameName(launch.gameType) + ")\n\n";
    if (isNetGame) {
        const std::string own = Text(record.shell.pilotName);
        text += own + ": " + Text(launch.net.netVehicle.chassis) + "\n";
        bool isListed = false; // others may have his name
        for (const auto& player : launch.net.players) {
            const std::string name = Text(player);
            // The player's own name stands above already, so its first match is skipped. For own
            // name A and players A, B, A the list adds B and A; exchange is reached only on a
            // match, so B leaves the flag alone.
            if (!name.empty() && (name != own || std::exchange(isListed, true)))
                text += name + "\n";
        }
        return text;
    }
    DescribePilots(launch.single.pilots, launch.single.nPilots, &text);
    if (launch.gameType == GAME_INSTANT_ACTION) {
        text += "\nagainst\n";
        DescribePilots(launch.single.instantAction.opponents, launch.single.instantAction.nOpponents, &text);
    }
    return text;
}

// ---- what comes of it -----------------------------------------------------------------------------------------------

// The place in the squad of a wingman by his name; 0: he did not fly. Empty places have no pilot in the record.
static std::size_t FindSquadPlace(const LaunchRecord& record, std::string_view name)
{
    const ShellBlock& block = record.shell;
    const LaunchPilot* pilot = record.launch.single.pilots;
    for (std::size_t place = 1; place < std::size(block.squadCharacters); ++place) {
        if (record.launch.gameType == GAME_SINGLE_PLAYER && block.squadCharacters[place] < 0)
            continue;
        // For GAME_SINGLE_PLAYER the pilots are packed while places can be empty: if place 1 is
        // empty, pilots[1] flies in place 2. The step comes before the comparison, so pilots[0] is
        // not searched.
        if (Text((++pilot)->name) == name)
            return place;
    }
    return 0;
}

bool EndMission(const MissionEnd& end, LaunchRecord* record)
{
    ShellBlock& block = record->shell;
    block.missionResult = end.result;
    // The figures follow the result alone: success gives 2 + 2 = 4 kills and 10 + 5 * 2 = 20 hits
    // of 40 shots, failure 2 and 10.
    block.kills = 2 + end.result;
    block.shotsFired = 40;
    block.shotsHit = 10 + 5 * end.result;
    if (end.lost.empty())
        return true;
    const std::size_t place = FindSquadPlace(*record, end.lost);
    // Place 0 means the name was not found; it keeps its status, and the result and figures above
    // remain written although false is returned.
    block.squadStatus[place] = place != 0 ? -1 : block.squadStatus[place];
    return place != 0;
}

// ---- the shell ------------------------------------------------------------------------------------------------------

bool RunHost(ShellEntry shell, std::uint32_t window, std::string_view commandLine, const GameEntry& game)
{
    constexpr std::int32_t k_RunGame = 2;
    LaunchRecord record {};
    record.shell.playTitleMovie = 1;
    char buffer[256] = {};
    // At most 255 characters are copied into the zeroed buffer, so a zero byte stays at the end
    // and a longer command line is cut.
    commandLine.copy(buffer, sizeof buffer - 1);

    std::int32_t result = 0;
    do
        result = shell(nullptr, nullptr, buffer, 0, window, &record);
    while (result == k_RunGame && game(&record));
    // k_RunGame is left over when game returned false, and counts as a proper end like 0. Other
    // values from the shell mean failure.
    return result == 0 || result == k_RunGame;
}

bool RunHost(const HostOptions& options, ShellEntry shell, std::uint32_t window, std::ostream& out, const Question& ask)
{
    return RunHost(shell, window, options.commandLine, [&](LaunchRecord* record) {
        PrintLaunch(record->launch, out);
        out.flush(); // the question can have a process of its own, which would print it again
        // With --outcome partial this writes 1 for every mission. An empty outcome, whether the
        // player's or from none, skips EndMission, so the record goes back as the shell left it.
        if (const auto outcome = options.asks ? ask(*record) : options.outcome)
            EndMission({ *outcome, "" }, record);
        return true;
    });
}
