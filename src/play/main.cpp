// kx3play: the shell on a machine without a screen, played by a script or at random in a copy of the game.
#include "host/host.h"
#include "play/restless_player.h"

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>

#include <stdlib.h>
#include <sys/wait.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {

// What a play leaves behind must not meet the next one.
class GameCopy
{
public:
    explicit GameCopy(const fs::path& game)
    {
        // mkdtemp writes the folder's real name over the six X, hence a string of its own that can
        // be changed.
        std::string name = fs::temp_directory_path() / "kx3play-XXXXXX";
        if (mkdtemp(name.data()) == nullptr)
            throw fs::filesystem_error("no folder for the game", name, std::error_code(errno, std::generic_category()));
        m_path = name;
        // The folder exists already, so the contents of game land directly in it.
        fs::copy(game, m_path, fs::copy_options::recursive);
    }
    ~GameCopy()
    {
        // With an error code remove_all reports a failure of the file system instead of throwing,
        // which in a destructor would end the program.
        std::error_code error;
        fs::remove_all(m_path, error);
    }
    // Two owners of one path would both remove the folder, the first while the other still uses
    // it.
    GameCopy(const GameCopy&) = delete;
    GameCopy& operator=(const GameCopy&) = delete;

    const fs::path& GetPath() const { return m_path; }

private:
    fs::path m_path;
};

} // namespace

static plat::HeadlessMachine& InstallMachine(const fs::path& game, bool real)
{
    auto machine
        = std::make_unique<plat::HeadlessMachine>(plat::HeadlessMachine::Options { .root = game, .realTime = real });
    // Taken before the move: the pointer changes hands, but the machine itself stays where it is.
    plat::HeadlessMachine& installed = *machine;
    plat::Install(std::move(machine));
    return installed;
}

static plat::WindowId OpenWindow(const HostOptions& options, plat::HeadlessMachine& machine)
{
    return options.ownWindow ? machine.GetWindows().Open("kx3play", 640, 480) : 0;
}

static int PlayScript(const HostOptions& options)
{
    std::ifstream file(options.script);
    if (!file) {
        std::cerr << "There is no script " << options.script << "\n";
        return 1;
    }
    const std::string script { std::istreambuf_iterator<char>(file), {} };
    // Declared out here so that the folder lasts until the play is over; it stays empty where the
    // real game is used.
    std::optional<GameCopy> copy;
    if (!options.real) // there several programs meet in the same files
        copy.emplace(options.game);
    plat::HeadlessMachine& machine = InstallMachine(copy ? copy->GetPath() : fs::path(options.game), options.real);
    ScriptPlayer player(machine, script, fs::current_path());
    const std::string failure = player.PlayShell(OpenWindow(options, machine), options.commandLine);
    if (!failure.empty())
        std::cerr << options.script << ":" << failure << "\n";
    return failure.empty() ? 0 : 1;
}

// ---- at random ------------------------------------------------------------------------------------------------------

static constexpr int k_Told = 3; // exit status of a play whose fault has been told

// Runs in the child process of PlayAtRandom, and its result becomes the exit status: 0, or 3 for a
// fault that is already written to cerr and need not be told again by the parent.
static int PlaySeed(const HostOptions& options, const fs::path& game, const std::string& script)
{
    constexpr unsigned k_Longest = 100; // seconds
    // SIGALRM ends a play that hangs; otherwise the parent would sit in waitpid for as long as it
    // does.
    alarm(k_Longest);
    plat::HeadlessMachine& machine = InstallMachine(game, false);
    RestlessPlayer player(machine, *options.seed, options.steps, script, fs::current_path());
    const std::string failure = player.PlayShell(OpenWindow(options, machine), options.commandLine);
    if (!failure.empty())
        std::cerr << "Seed " << *options.seed << ", step " << failure << "\n";
    return failure.empty() ? 0 : k_Told;
}

// The play has a process of its own, which may end in any way.
static int PlayAtRandom(const HostOptions& options)
{
    // Belongs to the parent alone: the child leaves through std::exit, which destroys no local
    // objects, so the folder is removed once, after waitpid has seen the child end.
    const GameCopy game(options.game);
    // Seed 7 gives random-7.play. Both processes know the file by this name, so the parent can
    // still read the steps when the child has broken down.
    const std::string script = "random-" + std::to_string(*options.seed) + ".play";
    const pid_t play = fork();
    if (play == 0)
        std::exit(PlaySeed(options, game.GetPath(), script));

    int status = 0;
    waitpid(play, &status, 0);
    // Stands for an ordinary exit with status 0; the steps are of no further use then.
    if (status == 0) {
        fs::remove(script);
        return 0;
    }
    // Only a child that exits with 3 has explained itself. After a signal, or any other status
    // such as 1, the parent has to do it.
    if (!WIFEXITED(status) || WEXITSTATUS(status) != k_Told) {
        std::ifstream played(script);
        // One line is taken as one step, so the count tells how far the play came.
        const auto steps = std::count(std::istreambuf_iterator<char>(played), {}, '\n');
        std::cerr << "Seed " << *options.seed << ", step " << steps << ": "
                  << (WIFSIGNALED(status) ? strsignal(WTERMSIG(status)) : "the program broke down") << "\n";
    }
    std::cerr << "What was played stands in " << script << "\n";
    return 1;
}

int main(int count, char** arguments)
{
    const auto options = ReadHostOptions(count, arguments, true);
    if (!options)
        return 1;
    // Asks whether a seed was given, not for its value: seed 0 also plays at random.
    return options->seed ? PlayAtRandom(*options) : PlayScript(*options);
}
