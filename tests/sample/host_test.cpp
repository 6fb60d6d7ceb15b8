// The sample game as a player starts it: kx3host loads the library, which finds the machine by itself.
#include "support/source_folder.h"
#include "support/temp_folder.h"
#include "support/virtual_screen.h"

#include <gtest/gtest.h>

#include <filesystem>

#include <sys/wait.h>
#include <unistd.h>

namespace fs = std::filesystem;

static const fs::path k_BuildFolder = fs::read_symlink("/proc/self/exe").parent_path();

static pid_t StartHost(const fs::path& game, const char* option)
{
    const pid_t host = ::fork();
    if (host == 0) {
        ::setenv("SDL_AUDIODRIVER", "dummy", 1);
        ::setenv("LSAN_OPTIONS", ("suppressions=" + GetSourceFolder() + "/tests/lsan.supp").c_str(), 1);
        ::execl((k_BuildFolder / "kx3host").c_str(), "kx3host", "--game", game.c_str(), option, nullptr);
        ::_exit(127);
    }
    return host;
}

TEST(Host, ShowsTheMenuInItsOwnWindowOrTheShells)
{
    const TempFolder game;
    fs::copy(k_BuildFolder / "game", game.GetPath(), fs::copy_options::recursive);
    game.Write("kx3shell.cfg", "exclusive false playtitlemovie false");
    const struct
    {
        const char* option;
        const char* title;
    } k_Cases[] = { { nullptr, "kx3shell" }, { "--own-window", "kx3host" } };
    for (const auto& c : k_Cases) {
        SCOPED_TRACE(c.title);
        const VirtualScreen screen;
        const pid_t host = StartHost(game.GetPath(), c.option);
        screen.FindWindow(c.title);
        const auto isLit
            = [&] { return screen.GetColor(VirtualScreen::k_Width / 2, VirtualScreen::k_Height / 2) != 0; };
        for (int i = 0; i < 1000 && !isLit(); ++i)
            ::usleep(10'000);
        EXPECT_TRUE(isLit());

        screen.PressCloseButton(c.title);
        int status = -1;
        for (int i = 0; i < 1000 && ::waitpid(host, &status, WNOHANG) == 0; ++i)
            ::usleep(10'000);
        EXPECT_TRUE(WIFEXITED(status)) << "it does not end";
        EXPECT_EQ(WEXITSTATUS(status), 0);
        ::kill(host, SIGKILL);
    }
}
