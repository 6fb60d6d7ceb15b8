// Two programs in one game folder, each played by a script of its own, meet on a server that the first of them starts.
#include "support/sample_game.h"
#include "support/source_folder.h"
#include "support/temp_folder.h"

#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <thread>

#include <sys/wait.h>
#include <unistd.h>

namespace fs = std::filesystem;

class TogetherTest : public testing::Test
{
protected:
    TogetherTest()
    {
        CopySampleGame(m_game);
        // The port is 20000 plus the process id modulo 20000, so process 45123 gets 25123. It
        // stays the same for the whole test, which lets the launch files name this server too.
        m_game.Write("veln/lan.txt", "lan Local network\n" + GetServer() + " This machine\n");
    }
    ~TogetherTest() override
    {
        // ExpectAllPlayed takes programs off the list as they end, so only those not yet waited
        // for are killed here.
        for (const pid_t program : m_programs)
            kill(program, SIGKILL);
    }

    // Each test has a server of its own.
    static std::string GetServer() { return "127.0.0.1:" + std::to_string(20'000 + getpid() % 20'000); }

    // Its pictures stay in the build folder, in together/ and a folder of the script's name.
    void Start(const std::string& script, const std::string& commandLine = "")
    {
        const std::string program = GetBuildFolder() / "kx3play";
        const std::string path = GetSourceFolder() + "/tests/play/together/" + script;
        // The script file_host.play gets the folder file_host, where the launch file test looks
        // for its picture.
        const fs::path pictures = GetPictures() / fs::path(script).stem();
        const pid_t child = fork();
        // Only the child changes its working folder; the test program stays where it was.
        if (child == 0) {
            fs::create_directories(pictures);
            fs::current_path(pictures);
            execl(program.c_str(), program.c_str(), "--real", "--game", m_game.GetPath().c_str(), path.c_str(), "--",
                commandLine.c_str(), nullptr);
            // Reached only if the program could not be started. _exit keeps the child from running
            // on as a second copy of the tests, and 127 makes ExpectAllPlayed fail.
            _exit(127);
        }
        m_programs.push_back(child);
    }

    void ExpectAllPlayed()
    {
        while (!m_programs.empty()) {
            int status = 0;
            // The order does not matter, since a program that has ended keeps its status until it
            // is waited for. Zero means it exited by itself with code 0; death by a signal gives
            // another value.
            waitpid(m_programs.back(), &status, 0);
            m_programs.pop_back();
            EXPECT_EQ(status, 0);
        }
    }

    static fs::path GetPictures() { return GetBuildFolder() / "together"; }

    TempFolder m_game;

private:
    std::vector<pid_t> m_programs;
};

TEST_F(TogetherTest, TwoPlayersSpendAnEvening)
{
    Start("host.play");
    Start("guest.play");
    ExpectAllPlayed();
}

TEST_F(TogetherTest, OneLaunchFileLeadsBothIntoItsGame)
{
    const auto write = [&](const char* player) {
        m_game.Write(std::string(player) + ".veln517",
            "server " + GetServer() + "\nsession Friday evening\nplayer " + player + "\n");
    };
    write("Ana");
    write("Ben");
    const fs::path sign = GetPictures() / "file_host" / "there.png";
    // A picture left by an earlier run would let the second program start too early.
    fs::remove(sign);
    Start("file_host.play", "Ana.veln517");
    // Waits up to 600 times 100 ms, a minute, then starts the second program in any case.
    for (int tries = 0; tries < 600 && !fs::exists(sign); ++tries)
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    Start("file_guest.play", "Ben.veln517");
    ExpectAllPlayed();
}
