// The shell from the outside: as the game enters it and as a player goes through it.
#include "core/base/object.h"
#include "core/base/text.h"
#include "host/host.h"
#include "play/script_player.h"
#include "shell/shell_app.h"
#include "shell/small_game_test.h"
#include "support/film_file.h"
#include "support/sample_game.h"
#include "ui/app.h"

#include <gmock/gmock.h>
#include <malloc.h>

#include <algorithm>
#include <atomic>
#include <clocale>
#include <cstring>
#include <sstream>
#include <thread>

// Each test here makes one or more runs of the shell. m_record, m_commandLine and the sounds heard
// so far outlive a run, so a second Play in the same test starts from what the first one left, as
// it does for a game that enters the shell repeatedly.
class ShellMainTest : public SmallGameTest
{
protected:
    using SmallGameTest::SmallGameTest;

    // Runs the shell once; a script that does not hold fails the test.
    i32 Play(const std::string& script)
    {
        // ShellMain comes back only when the shell has ended, so the script has to be tied to the
        // machine before the call. What became of it can be asked only afterwards.
        ScriptPlayer player(m_machine, script, m_gameFolder.GetPath());
        const i32 result = ShellMain(nullptr, nullptr, m_commandLine, 0, m_hostWindow, &m_record);
        // Both checks are needed: a shell that ends too early breaks no expectation of the script,
        // it just leaves lines unplayed. They are EXPECT and not ASSERT because an ASSERT cannot
        // leave a function that returns a value.
        EXPECT_EQ(player.GetFailure(), "");
        EXPECT_TRUE(player.IsDone()) << "the shell ended before the script";
        return result;
    }

    // An array and not a literal, since the shell may write to it: a launch clears the whole of
    // it.
    char m_commandLine[256] = "menu";
    // Zero stands for no window of the game's. Tests that want the shell to run in one put it here
    // before they call Play.
    plat::WindowId m_hostWindow = 0;
};

TEST_F(ShellMainTest, APlayerLooksAroundAndLeaves)
{
    EXPECT_EQ(Play(R"(
        until shown splash_credit 2000
        click splash_credit.btn
        expect shown credit_box
        expect hidden splash_options
        key Escape                                 # over any page
        expect shown escape
        key Escape
        expect hidden escape
        expect shown credit_box
        click credit_back.btn
        expect hidden credit_box
        expect shown splash_options
        click splash_options.escape
        expect shown escape
        click escape.bkgnd.splash                  # back to the main menu, which is there already
        expect hidden escape
        expect shown splash_options
        click exit.exit
    )"),
        0);
    // Only a launch clears the command line; after an ordinary end the caller finds it as it was.
    EXPECT_STREQ(m_commandLine, "menu");
    // The count is global, so an object that outlives the run shows up here, whichever page made
    // it.
    EXPECT_EQ(g_nLiveObjects, 0);
}

TEST_F(ShellMainTest, TheWindowsOwnButtonEndsItToo)
{
    // No page is involved in this end, yet the result is the same 0 that the exit button gives.
    EXPECT_EQ(Play("until shown exit 2000\nclose\n"), 0);
}

TEST_F(ShellMainTest, TheTitleFilmLeadsToTheMenuAndItsMusic)
{
    WriteGameFile("SHELL/MOVIES/TITLE.AVI", ""); // makes the folder
    WriteFilm(m_gameFolder.GetPath() / "SHELL/MOVIES/TITLE.AVI");
    m_record.shell.playTitleMovie = 1;
    // The text stands until the callback replaces it. If the run ended before 400 ms, the
    // comparison below would fail and say why, where an empty list would pass unnoticed.
    std::vector<std::string> duringFilm { "the film was not shown" };
    // 400 ms falls within the half second of film, so what is heard by then tells whether the
    // menu's music waits for the film to end.
    m_machine.GetClock().After(400, [&] { duringFilm = GetHeard(); });
    EXPECT_EQ(Play(R"(
        until hidden movie 1000                    # half a second of film
        expect shown splash_credit
        click splash_credit.btn
        wait 200
        close
    )"),
        0);
    EXPECT_EQ(duringFilm, std::vector<std::string> {});
    EXPECT_EQ(GetHeard(), (std::vector<std::string> { "music", "touch", "press" }));
    EXPECT_EQ(m_record.shell.playTitleMovie, 0u); // once a session

    m_record.shell.playTitleMovie = 1;
    // The shell is closed 100 ms into the film and never gets to the menu. The list of sounds goes
    // on growing over the runs, so the count stays at the 1 of the first run.
    EXPECT_EQ(Play("wait 100\nexpect shown movie\nclose\n"), 0);
    EXPECT_EQ(std::ranges::count(GetHeard(), "music"), 1) << "nobody is there to hear the menu's again";

    m_record.shell.playTitleMovie = 1;
    // The key that ends the film must be used up by it. If it also reached the menu, the escape
    // page would be open at the last expectation.
    EXPECT_EQ(Play(R"(
        wait 100
        expect shown movie
        key Escape                                 # has had enough of the film
        until hidden movie 100
        wait 100
        expect hidden escape
        close
    )"),
        0);

    // The settings have the last word over the record: with the film switched off, the menu has to
    // be there within 50 ms although the record asks for the film.
    WriteGameFile("kx3shell.cfg", "exclusive false playtitlemovie false");
    m_record.shell.playTitleMovie = 1;
    EXPECT_EQ(Play("until shown exit 50\nclose\n"), 0);
    // Three of the four runs reached the menu: the first, the one where Escape cut the film short,
    // and this one. The second was closed during its film.
    EXPECT_EQ(std::ranges::count(GetHeard(), "music"), 3);
}

TEST_F(ShellMainTest, AGameEntersItAgainAndAgain)
{
    WriteGameFile("kx3shell.cfg", "exclusive false hush true"); // this machine remembers what it heard
    std::size_t used = 0; // the allocator's own housekeeping grows a little; a picture that stays would be seen
    for (i32 i = 0; i < 20; ++i) {
        // Even rounds enter the shell afresh and odd ones as if back from a game, so both ways in
        // are measured. The shell clears the flag, which is why it is set in each round.
        m_record.shell.returnedFromGame = i % 2;
        m_record.shell.lastGameType = -1;
        // ASSERT ends the loop at the first bad round, as later ones would only repeat the
        // failure.
        ASSERT_EQ(Play("until shown exit 2000\nclick splash_credit.btn\nkey Escape\nclick escape.bkgnd.exit\n"), 0)
            << i;
        EXPECT_EQ(m_record.shell.returnedFromGame, 0u);
        // The bytes that are allocated at this moment, as glibc counts them.
        const std::size_t now = mallinfo2().uordblks;
        // The first five rounds may fill caches that stay. From the fifth on the sum is fixed, and
        // the 15 rounds that follow may add less than 100000 bytes together, which is under 7000 a
        // round.
        if (i == 4)
            used = now;
        EXPECT_TRUE(i <= 4 || now < used + 100000) << i << ": " << now << " after " << used;
    }
}

// What a launching page does in the end.
TEST_F(ShellMainTest, ALaunchGivesTheGameAnEmptyCommand)
{
    // The callback is set before the run but looks up g_pShellApp when it fires, because the
    // pointer is valid only while the shell runs. The request to launch alone does not end the
    // loop; the request to quit does, and the launch then turns the result into 2.
    m_machine.GetClock().After(500, [] {
        g_pShellApp->RequestLaunch();
        g_pShellApp->GetApp()->RequestQuit();
    });
    // With every byte set beforehand, the count below proves that all 256 were cleared and not
    // just the first one.
    std::memset(m_commandLine, 'x', sizeof m_commandLine);
    EXPECT_EQ(Play("wait 5000\n"), 2);
    EXPECT_EQ(std::ranges::count(m_commandLine, '\0'), static_cast<i32>(sizeof m_commandLine));
    EXPECT_EQ(g_pShellApp, nullptr);
}

TEST(Host, ShowsWhatItIsToRunAndComesBackAsAfterIt)
{
    // Static, because the shell entry is a lambda without captures and can reach no local
    // variable. It therefore keeps its content when the test is repeated in one process, and has
    // to be cleared first.
    static std::vector<i32> results; // of the missions before each entry
    results.clear();
    const ShellEntry shell = [](void*, void*, char*, i32, u32, LaunchRecord* record) -> i32 {
        results.push_back(record->shell.missionResult);
        record->launch.gameType = GAME_INSTANT_ACTION;
        std::strcpy(record->shell.missionName, "Quarry");
        record->launch.single.nPilots = 1;
        std::strcpy(record->launch.single.pilots[0].name, "Ana");
        // The first entry answers 2, a launch, so the host runs the mission and enters the shell
        // again. The second answers 0, which ends the host's loop.
        return results.size() == 1 ? 2 : 0;
    };
    HostOptions options;
    std::ostringstream out;
    std::string shown;
    // Stands in for the person at the host: it keeps what would be shown and answers 1. That
    // answer is the mission result which the second entry finds in the record, hence 0 and then 1.
    const Question ask = [&](const LaunchRecord& record) {
        shown = DescribeMission(record);
        return 1;
    };
    EXPECT_TRUE(RunHost(options, shell, 0, out, ask));
    EXPECT_EQ(results, (std::vector<i32> { 0, 1 }));
    EXPECT_THAT(shown, testing::AllOf(testing::HasSubstr("Quarry (instant action)"), testing::HasSubstr("Ana")));
    EXPECT_THAT(out.str(), testing::HasSubstr("pilot Ana"));

    // The entry decides by the number of results, so without this it would answer 0 at once and no
    // mission would be run.
    results.clear();
    shown.clear();
    // With nobody to ask, the outcome of the options is used in place of an answer. The question
    // must not be put at all, so the text shown stays empty.
    options.asks = false;
    options.outcome = 2;
    EXPECT_TRUE(RunHost(options, shell, 0, out, ask));
    EXPECT_EQ(results, (std::vector<i32> { 0, 2 }));
    EXPECT_EQ(shown, "");
}

TEST(Host, NamesTheGroundAndThePlayersOfANetworkGame)
{
    const TempFolder game;
    CopySampleGame(game);
    // The record names only the file of the mission. Its title, Cold foundry, is expected from the
    // sample game, which has to be the current folder for that.
    std::filesystem::current_path(game.GetPath());
    LaunchRecord record {};
    record.launch.gameType = GAME_MULTI_PLAYER;
    SetField(record.launch.mission, "FOUNDRY.ann");
    SetField(record.launch.net.netVehicle.chassis, "CRANE");
    // The player's own name is in the list of players as well. One entry with that name is taken
    // to be him and not listed twice; a second one is another player who chose the same name, so
    // Ben and one Ana follow the first line.
    SetField(record.shell.pilotName, "Ana");
    SetField(record.launch.net.players[0], "Ben");
    SetField(record.launch.net.players[1], "Ana");
    SetField(record.launch.net.players[2], "Ana"); // somebody else
    EXPECT_EQ(DescribeMission(record), "Cold foundry (multiplayer)\n\nAna: CRANE\nBen\nAna\n");
}

TEST_F(ShellMainTest, ItRunsInAWindowOfTheGames)
{
    m_hostWindow = GetWindow();
    EXPECT_EQ(Play("until shown exit 2000\nclick exit.exit\n"), 0);
    EXPECT_TRUE(m_machine.GetWindows().IsForeground(m_hostWindow)); // still open
}

// Another program comes to the front, the stick is pulled out, and the film is missing, broken or just being shown.
TEST_F(ShellMainTest, ItGoesOnWhateverHappensAroundIt)
{
    // The order of the rows matters. Nothing removes the film between them, so the missing one has
    // to come first, and the broken one makes the folder into which the last row writes.
    const struct
    {
        std::function<void()> write;
        plat::u32 colour; // in the middle of the screen when the player is back
    } k_Films[] = {
        { [] {}, 0 },
        { [this] { WriteGameFile("SHELL\\MOVIES\\TITLE.AVI", "no film at all"); }, 0 },
        { [this] {
             WriteFilm(m_gameFolder.GetPath() / "SHELL/MOVIES/TITLE.AVI",
                 { .colours = std::vector<plat::u32>(60, 0xFF0000) });
         },
            0xFF0000 },
    };
    for (const auto& film : k_Films) {
        film.write();
        // Each film is tried with both settings, which makes six runs. The flag for the film and
        // the stick are set up anew in each, since the run before has used them up.
        for (const char* settings : { "exclusive true", "exclusive false" }) {
            SCOPED_TRACE(settings);
            WriteGameFile("kx3shell.cfg", settings);
            m_record.shell.playTitleMovie = 1;
            const u32 stick = m_player.PlugInStick("Stick");
            plat::HeadlessClock& clock = m_machine.GetClock();
            // The stick goes while the player is away, between 2000 and 4000 ms, so the shell
            // learns of it only on his return. Half a second after that the screen must be right
            // again: red while the long film runs on, black where there is none.
            clock.After(2000, [&] { m_player.SwitchAway(); });
            clock.After(3000, [&] { m_player.PullOutStick(stick); });
            clock.After(4000, [&] { m_player.SwitchBack(); });
            clock.After(4500, [&] { EXPECT_EQ(ColorAt(320, 240), film.colour); });
            EXPECT_EQ(Play(R"(
                wait 7000
                expect shown splash_credit
                click splash_credit.btn
                expect shown credit_box
                key Escape
                click escape.bkgnd.exit
            )"),
                0);
        }
    }
}

TEST_F(ShellMainTest, NothingIsThrownIntoTheGame)
{
    // The callback runs inside the shell's own loop, so the exception starts below ShellMain. It
    // must be turned into a message and the result -1 there, as the caller may not be able to
    // catch it.
    m_machine.GetClock().After(1000, [] { throw std::bad_alloc(); });
    EXPECT_EQ(ShellMain(nullptr, nullptr, m_commandLine, 0, 0, &m_record), -1);
    EXPECT_EQ(m_machine.GetWindows().GetBoxes().back().text,
        "Something has failed, and the game cannot go on. Start it again.");
    // The failed run must leave nothing behind that keeps the next one from starting.
    EXPECT_EQ(Play("until shown exit 2000\nclick exit.exit\n"), 0);
}

TEST_F(ShellMainTest, ALobbysGameIsRemembered)
{
    // Spaces in front, quotes, a folder with a space and a further word behind: the name has to be
    // found among all of them. The ending decides, as the second run shows with one that differs
    // only in its last digit.
    std::strcpy(m_commandLine, "  \"C:\\my games\\lobby.veln517\" more");
    // The script has nothing in it that closes the shell, so the shell has to end by itself.
    EXPECT_EQ(Play(""), 0);
    EXPECT_EQ(m_record.lobbyLaunch, 1u);

    m_record.lobbyLaunch = 0;
    std::strcpy(m_commandLine, "lobby.veln518");
    EXPECT_EQ(Play("until shown exit 2000\nclose\n"), 0);
    EXPECT_EQ(m_record.lobbyLaunch, 0u);
}

TEST_F(ShellMainTest, DamagedSettingsAndNoRecordAreNoReasonToStop)
{
    // The number has 5000 digits, more than any number type or small buffer holds, and the braces
    // of the other file are never closed. Both have to be survived by the readers of the settings.
    WriteGameFile("kx3shell.cfg", "exclusive false hush true aspect " + std::string(5000, '9') + "\0\xFF{{");
    WriteGameFile("OPTIONS.CFG", std::string(3000, '{'));
    EXPECT_EQ(Play("until shown exit 2000\nclick exit.exit\n"), 0);
    // Play always hands over a command line and a record, so the run without either is spelled out
    // here.
    ScriptPlayer player(m_machine, "until shown exit 2000\nclick exit.exit\n", ".");
    EXPECT_EQ(ShellMain(nullptr, nullptr, nullptr, 0, 0, nullptr), 0);
}

class ShellMainThreads : public ShellMainTest
{
protected:
    ShellMainThreads()
        : ShellMainTest({ .realTime = true })
    { }
};

TEST_F(ShellMainThreads, AGameHandsMessagesOnFromAThreadOfItsOwn)
{
    m_hostWindow = GetWindow();
    std::atomic<bool> ended = false;
    // No script runs in this test. The messages of this thread are also what ends the shell, so a
    // result of 0 means that a close handed over from a foreign thread has arrived.
    std::thread game([&] {
        while (!ended) { // before, during and after the run
            ShellWindowProc(m_hostWindow, k_MsgClose, 0, 0);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    });
    EXPECT_EQ(ShellMain(nullptr, nullptr, m_commandLine, 0, m_hostWindow, &m_record), 0);
    // The flag comes before the join, or the thread would never leave its loop and the join would
    // wait forever.
    ended = true;
    game.join();
}

// The files of the game know no other way.
TEST_F(ShellMainTest, AHalfIsWrittenWithADotWhateverThePlayersCountryDoes)
{
    const std::string folder = m_gameFolder.GetPath();
    WriteGameFile("comma.txt", "LC_NUMERIC\ndecimal_point \",\"\nthousands_sep \"\"\ngrouping -1\nEND LC_NUMERIC\n");
    // Builds a locale that defines nothing but its numbers, so the test does not depend on what is
    // installed. The -c makes localedef write it in spite of its warnings about the parts left
    // out.
    std::system(("localedef --quiet --no-archive -c -i " + folder + "/comma.txt " + folder + "/comma").c_str());
    ::setenv("LOCPATH", folder.c_str(), 1);
    ASSERT_NE(std::setlocale(LC_NUMERIC, "comma"), nullptr);
    const auto writeHalf = [] { return FormatText("%.1f", 0.5); };
    std::string inside;
    // Written during the run, when the shell must have its own way with numbers. The check after
    // the run shows that the caller's locale is back.
    m_machine.GetClock().After(100, [&] { inside = writeHalf(); });
    EXPECT_EQ(Play("wait 200\nclose\n"), 0);
    EXPECT_EQ(inside, "0.5");
    EXPECT_EQ(writeHalf(), "0,5") << "the game's own";
}

// A desktop that never minimises a window.
class ShellMainTiled : public ShellMainTest
{
protected:
    ShellMainTiled()
        : ShellMainTest({ .windows = { .refusesToMinimise = true } })
    { }
};

TEST_F(ShellMainTiled, ItStaysAwakeWhereNobodyMinimisesIt)
{
    // Replaces the setting of the fixture, which is exclusive false. Leaving with Alt and Tab
    // matters here because the window stays up, and the click that follows must still be answered.
    WriteGameFile("kx3shell.cfg", "exclusive true");
    EXPECT_EQ(Play(R"(
        until shown exit 2000
        key "Left Alt" Tab
        click splash_credit.btn
        expect shown credit_box
        close
    )"),
        0);
}

// ---- machines on which it cannot run --------------------------------------------------------------------------------

struct BadMachine
{
    const char* name;
    // Changes the options before the machine is made from them. A plain function pointer is
    // enough, as no row captures anything.
    void (*spoil)(plat::HeadlessMachine::Options& options);
    const char* missing; // a file of the game
    const char* text;
};

// GoogleTest finds this by its name and prints the row with it; otherwise it would print the bytes
// of the struct.
static void PrintTo(const BadMachine& machine, std::ostream* out)
{
    *out << machine.name;
}

// Each row spoils one thing and leaves the rest in order, so the text can only come from that
// cause. The memory, for example, is 100 << 20 bytes, which is 100 MiB.
static const BadMachine k_BadMachines[] = {
    { "Memory", [](auto& options) { options.memory = 100 << 20; }, nullptr,
        "Low Virtual Memory. You may free more disk space to increase virtual memory." },
    { "Depth", [](auto& options) { options.display.offeredDepth = 24; }, nullptr, "Please set display to 16 bit." },
    { "NoDisplay", [](auto& options) { options.display.level = 0; }, nullptr,
        "There is no screen to show the game on. Start it from a desktop." },
    { "OldDisplay", [](auto& options) { options.display.level = 0x500; }, nullptr,
        "The driver of the screen is too old for the game. Update it." },
    { "DisplayRefused", [](auto& options) { options.display.refuses = true; }, nullptr,
        "The screen cannot show the game. If kx3shell.cfg sets its size, take that line out." },
    { "NoLayout", [](auto&) {}, "KX3SHELL.LDL",
        "Files of the game are missing or damaged. Start it from its own folder, or install it again." },
};

class ShellStartTest : public ShellMainTest, public testing::WithParamInterface<BadMachine>
{
protected:
    ShellStartTest()
        : ShellMainTest(Spoil())
    { }

    // Runs while the base classes are still being built, so it is static and touches no member.
    // GetParam is static in GoogleTest as well and can be used this early.
    static plat::HeadlessMachine::Options Spoil()
    {
        plat::HeadlessMachine::Options options;
        GetParam().spoil(options);
        return options;
    }
};

TEST_P(ShellStartTest, TellsThePlayerWhyItCannotStart)
{
    // The constructor has written the small game by now, so a missing file has to be taken away
    // here and not in Spoil.
    if (GetParam().missing != nullptr)
        m_machine.GetFiles().Remove(GetParam().missing);
    EXPECT_EQ(Play(""), 0);
    const auto boxes = m_machine.GetWindows().GetBoxes();
    // ASSERT, because the lines below index the first box. Exactly one is expected: the player is
    // told a single reason.
    ASSERT_EQ(boxes.size(), 1u);
    EXPECT_EQ(boxes[0].title, "Ironvale");
    EXPECT_EQ(boxes[0].text, GetParam().text);
    // A start that breaks off halfway has to give back what it had already made.
    EXPECT_EQ(g_nLiveObjects, 0);
}

// The suite has no prefix, and the name of each row becomes the end of the test's name, as in
// TellsThePlayerWhyItCannotStart/Memory. Names must therefore be unique and free of spaces and
// punctuation.
INSTANTIATE_TEST_SUITE_P(
    , ShellStartTest, testing::ValuesIn(k_BadMachines), [](const auto& info) { return std::string(info.param.name); });
