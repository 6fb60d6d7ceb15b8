// The sample game as a player starts it: kx3host loads the library, which finds the machine by itself.
#include "support/sample_game.h"
#include "support/source_folder.h"
#include "support/virtual_screen.h"

#include <gtest/gtest.h>

#include <filesystem>

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {

// Owns one running kx3host: the constructor starts it, WaitForStatus collects its exit code, and
// the destructor kills it if it has not been seen to end.
class HostProcess
{
public:
    HostProcess(const fs::path& game, const char* option)
        : m_id(::fork())
    {
        // From the fork on, two processes run this constructor: the test returns here with the
        // child's id, while the child goes on to become the host.
        if (m_id != 0)
            return;
        ::setenv("SDL_AUDIODRIVER", "dummy", 1);
        ::setenv("DBUS_SESSION_BUS_ADDRESS", "disabled:", 1); // SDL would start one, and wait for it
        ::setenv("LSAN_OPTIONS", ("suppressions=" + GetSourceFolder() + "/tests/lsan.supp").c_str(), 1);
        ::execl((GetBuildFolder() / "kx3host").c_str(), "kx3host", "--game", game.c_str(), option, nullptr);
        ::_exit(127);
    }
    ~HostProcess()
    {
        if (!m_ended && ::kill(m_id, SIGKILL) == 0)
            ::waitpid(m_id, nullptr, 0);
    }
    // A copy would kill and wait for the same process a second time.
    HostProcess(const HostProcess&) = delete;
    HostProcess& operator=(const HostProcess&) = delete;

    int WaitForStatus() // -1: it does not end
    {
        int status = 0;
        // Looks every 10 ms, for about ten seconds. With WNOHANG waitpid gives 0 while the host
        // still runs, and its id once it has ended.
        for (int i = 0; i < 1000 && !m_ended; ++i) {
            ::usleep(10'000);
            m_ended = ::waitpid(m_id, &status, WNOHANG) == m_id;
        }
        return m_ended && WIFEXITED(status) ? WEXITSTATUS(status) : -1;
    }

private:
    const pid_t m_id;
    // Once set, the id has been given back to the system and may belong to another process, so it
    // must not be signalled any more.
    bool m_ended = false;
};

} // namespace

TEST(Host, ShowsTheMenuInItsOwnWindowOrTheShells)
{
    const TempFolder game;
    CopySampleGame(game);
    game.Write("kx3shell.cfg", "exclusive false playtitlemovie false");
    const struct
    {
        // Null ends the argument list early, so the host starts without an option.
        const char* option;
        const char* title;
        int x; // somewhere in the picture; on the full screen near its left edge
    } k_Cases[] = {
        { nullptr, "kx3shell", VirtualScreen::k_Width / 2 },
        { "--own-window", "kx3host", VirtualScreen::k_Width / 2 },
        { "--fullscreen", "kx3host", 64 },
    };
    for (const auto& c : k_Cases) {
        SCOPED_TRACE(c.title);
        // Declared before the host so that it outlives it: the host is gone before its screen is.
        const VirtualScreen screen;
        HostProcess host(game.GetPath(), c.option);
        screen.FindWindow(c.title);
        // Any colour but 0 at this point, halfway down the screen, counts as the menu being drawn.
        const auto isLit = [&] { return screen.GetColor(c.x, VirtualScreen::k_Height / 2) != 0; };
        for (int i = 0; i < 1000 && !isLit(); ++i)
            ::usleep(10'000);
        EXPECT_TRUE(isLit());
        screen.PressCloseButton(c.title);
        // The close button alone must end the host; one that hangs or crashes gives -1.
        EXPECT_EQ(host.WaitForStatus(), 0);
    }
}
