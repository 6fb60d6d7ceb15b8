// kx3play: the shell on a machine without a screen, played by a script in a copy of the game.
#include "host/host.h"
#include "play/script_player.h"

#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>

#include <stdlib.h>

namespace fs = std::filesystem;

namespace {

// What a play leaves behind must not meet the next one.
class GameCopy
{
public:
    explicit GameCopy(const fs::path& game)
    {
        std::string name = fs::temp_directory_path() / "kx3play-XXXXXX";
        if (mkdtemp(name.data()) == nullptr)
            throw fs::filesystem_error("no folder for the game", name, std::error_code(errno, std::generic_category()));
        m_path = name;
        fs::copy(game, m_path, fs::copy_options::recursive);
    }
    ~GameCopy()
    {
        std::error_code error;
        fs::remove_all(m_path, error);
    }
    GameCopy(const GameCopy&) = delete;
    GameCopy& operator=(const GameCopy&) = delete;

    const fs::path& GetPath() const { return m_path; }

private:
    fs::path m_path;
};

} // namespace

static bool PlayScript(const HostOptions& options, const std::string& script, const fs::path& game)
{
    auto owned = std::make_unique<plat::HeadlessMachine>(plat::HeadlessMachine::Options { .root = game });
    plat::HeadlessMachine& machine = *owned;
    plat::Install(std::move(owned));

    const plat::WindowId window = options.ownWindow ? machine.GetWindows().Open("kx3play", 640, 480) : 0;
    ScriptPlayer player(machine, script, fs::current_path());
    bool ended = true;
    do {
        ended = RunHost(ShellMain, window, options.commandLine, [&](LaunchRecord* record) {
            player.PlayMission(record);
            return !player.IsDone();
        });
    } while (ended && player.StartsAgain());
    if (!player.GetFailure().empty())
        std::cerr << options.script << ":" << player.GetFailure() << "\n";
    else if (!ended)
        std::cerr << "The shell did not end as it should\n";
    return ended && player.IsDone();
}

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
    const GameCopy game(options->game);
    return PlayScript(*options, script, game.GetPath()) ? 0 : 1;
}
