/*
 * Feeds ReadHostOptions a table of command lines and checks whether options come back and, where
 * they are refused, that the message on stderr names the cause. Each row is turned into a writable
 * argv with the program's name in front.
 */
#include "host/host.h"
#include "support/temp_folder.h"

#include <gmock/gmock.h>

TEST(HostOptions, AreRefusedWithAReason)
{
    const TempFolder empty, game;
    // An empty file of this name is all that sets this folder apart from the refused one.
    game.Write("Kx3Shell.Ldl", "");
    const struct
    {
        std::vector<std::string> arguments;
        bool plays;
        std::string reason; // empty: they are taken
    } k_Cases[] = {
        { { "--game", game.GetPath(), "--fullscreen", "--outcome", "partial" }, false, "" },
        { { "--game", game.GetPath(), "page.play" }, true, "" },
        { { "--game", game.GetPath(), "--random", "7" }, true, "" },
        { { "--game", empty.GetPath() }, false, empty.GetPath() },
        { { "--game", empty.GetPath() / "none", "page.play" }, true, empty.GetPath() / "none" },
        { { "--game", game.GetPath(), "--fullscreen", "page.play" }, true, "--fullscreen" }, // it has no screen
        { { "--game", game.GetPath(), "--outcome", "victory" }, false, "--outcome" },
    };
    for (const auto& c : k_Cases) {
        std::vector<std::string> words { "kx3" };
        words.insert(words.end(), c.arguments.begin(), c.arguments.end());
        // These point into words, which must not grow or shrink from here on.
        std::vector<char*> arguments;
        for (std::string& word : words)
            arguments.push_back(word.data());

        testing::internal::CaptureStderr();
        testing::internal::CaptureStdout(); // the help
        const bool taken = ReadHostOptions(static_cast<int>(arguments.size()), arguments.data(), c.plays).has_value();
        testing::internal::GetCapturedStdout();
        // Any text contains the empty string, so for rows that are taken this checks nothing.
        EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::HasSubstr(c.reason));
        EXPECT_EQ(taken, c.reason.empty()) << testing::PrintToString(c.arguments);
    }
}
