// The shell from the outside: as the game enters it and as a player goes through it.
#include "core/base/object.h"
#include "kx3shell.h"
#include "play/script_player.h"
#include "shell/layout_names.h"
#include "support/film_file.h"
#include "support/machine_test.h"

#include <malloc.h>

#include <cstring>

class ShellMainTest : public MachineTest
{
protected:
    explicit ShellMainTest(plat::HeadlessMachine::Options options = {})
        : MachineTest(std::move(options))
    {
        m_record.shell.playTitleMovie = 0;
        WriteGameFile("KX3SHELL.LDL", MakeLayout());
        WriteGameFile("ACCEPT.WAV", "RIFF");
        WriteGameFile("CREDIT.TXT", "somebody\n");
        WriteGameFile("kx3shell.cfg", "exclusive false");
    }

    // A column of windows with a button each, enough for the pages that there are.
    static std::string MakeLayout()
    {
        std::string text = "kx3_strings {\nint\tnumstrings\t1\n}\nkx3_asset_strings {\nint\tnumstrings\t1\n}\n"
                           "loadscrn {\nint\twidthpix\t100\nint\theightpix\t10\n}\n"
                           "movie {\nint\twidthpix\t640\nint\theightpix\t480\nscreen {\n}\n}\n";
        const std::string colour = "color0 {\nint\tfontcolorred\t255\n}\n";
        const std::string size = "int\twidthpix\t100\nint\theightpix\t20\n";
        i32 y = 0;
        for (const i32 control : { control_id::k_Exit_Exit, control_id::k_SplashAllSingles_Btn,
                 control_id::k_SplashMultiPlayer_Enter, control_id::k_SplashOptions_Escape,
                 control_id::k_SplashCredit_Btn, control_id::k_CreditBack_Btn, control_id::k_CreditBox_Cb }) {
            const std::string path = g_ControlPaths[control];
            const std::size_t dot = path.find('.');
            text += path.substr(0, dot) + " {\n" + size + "int\typix\t" + std::to_string(y) + "\n"
                + path.substr(dot + 1) + " {\n" + size + colour + "}\n}\n";
            y += 30;
        }
        text += "escape {\nint\txpix\t200\nint\twidthpix\t200\nint\theightpix\t200\nbkgnd {\nint\twidthpix\t200\n"
                "int\theightpix\t200\n";
        y = 0;
        for (const char* button : { "splash", "graphics", "sound", "control_config", "exit" }) {
            text += std::string(button) + " {\nint\typix\t" + std::to_string(y) + "\n" + size + colour + "}\n";
            y += 30;
        }
        return text + "}\n}\n";
    }

    // Runs the shell once; a script that does not hold fails the test.
    i32 Play(const std::string& script)
    {
        ScriptPlayer player(m_machine, script, m_gameFolder.GetPath());
        const i32 result = ShellMain(nullptr, nullptr, m_commandLine, 0, m_hostWindow, &m_record);
        EXPECT_EQ(player.GetFailure(), "");
        EXPECT_TRUE(player.IsDone()) << "the shell ended before the script";
        return result;
    }

    LaunchRecord m_record {};
    char m_commandLine[256] = "menu";
    plat::WindowId m_hostWindow = 0;
};

TEST_F(ShellMainTest, APlayerLooksAroundAndLeaves)
{
    EXPECT_EQ(Play(R"(
        until shown splash_credit 2000
        expect disabled splash_all_singles.btn     # its pages are still to come
        click splash_credit.btn
        expect shown credit_box
        expect hidden splash_options
        key Escape                                 # over any page
        expect shown escape
        expect disabled escape.bkgnd.sound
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
    EXPECT_STREQ(m_commandLine, "menu");
    EXPECT_EQ(g_nLiveObjects, 0);
}

TEST_F(ShellMainTest, TheWindowsOwnButtonEndsItToo)
{
    EXPECT_EQ(Play("until shown exit 2000\nclose\n"), 0);
}

TEST_F(ShellMainTest, AGameEntersItAgainAndAgain)
{
    WriteGameFile("kx3shell.cfg", "exclusive false hush true"); // this machine remembers what it heard
    std::size_t used = 0; // the allocator's own housekeeping grows a little; a picture that stays would be seen
    for (i32 i = 0; i < 20; ++i) {
        m_record.shell.returnedFromGame = i % 2;
        ASSERT_EQ(Play("until shown exit 2000\nclick splash_credit.btn\nkey Escape\nclick escape.bkgnd.exit\n"), 0)
            << i;
        EXPECT_EQ(m_record.shell.returnedFromGame, 0u);
        const std::size_t now = mallinfo2().uordblks;
        if (i == 4)
            used = now;
        EXPECT_TRUE(i <= 4 || now < used + 100000) << i << ": " << now << " after " << used;
    }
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
        for (const char* settings : { "exclusive true", "exclusive false" }) {
            SCOPED_TRACE(settings);
            WriteGameFile("kx3shell.cfg", settings);
            m_record.shell.playTitleMovie = 1;
            const u32 stick = m_player.PlugInStick("Stick");
            plat::HeadlessClock& clock = m_machine.GetClock();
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

TEST_F(ShellMainTest, ALobbysGameIsRemembered)
{
    std::strcpy(m_commandLine, "  \"C:\\my games\\lobby.veln517\" more");
    EXPECT_EQ(Play(""), 0);
    EXPECT_EQ(m_record.lobbyLaunch, 1u);

    m_record.lobbyLaunch = 0;
    std::strcpy(m_commandLine, "lobby.veln518");
    EXPECT_EQ(Play("until shown exit 2000\nclose\n"), 0);
    EXPECT_EQ(m_record.lobbyLaunch, 0u);
}

TEST_F(ShellMainTest, DamagedSettingsAndNoRecordAreNoReasonToStop)
{
    WriteGameFile("kx3shell.cfg", "exclusive false hush true aspect " + std::string(5000, '9') + "\0\xFF{{");
    WriteGameFile("OPTIONS.CFG", std::string(3000, '{'));
    EXPECT_EQ(Play("until shown exit 2000\nclick exit.exit\n"), 0);
    ScriptPlayer player(m_machine, "until shown exit 2000\nclick exit.exit\n", ".");
    EXPECT_EQ(ShellMain(nullptr, nullptr, nullptr, 0, 0, nullptr), 0);
}

// ---- machines on which it cannot run --------------------------------------------------------------------------------

struct BadMachine
{
    const char* name;
    void (*spoil)(plat::HeadlessMachine::Options& options);
    const char* missing; // a file of the game
    const char* text;
};

static void PrintTo(const BadMachine& machine, std::ostream* out)
{
    *out << machine.name;
}

static const BadMachine k_BadMachines[] = {
    { "Memory", [](auto& options) { options.memory = 100 << 20; }, nullptr,
        "Low Virtual Memory. You may free more disk space to increase virtual memory." },
    { "Depth", [](auto& options) { options.display.offeredDepth = 24; }, nullptr, "Please set display to 16 bit." },
    { "NoDisplay", [](auto& options) { options.display.level = 0; }, nullptr,
        "DirectX not detected: Make sure DirectX is installed." },
    { "OldDisplay", [](auto& options) { options.display.level = 0x500; }, nullptr,
        "DirectX 6 not detected: Make sure DirectX 6 is installed." },
    { "DisplayRefused", [](auto& options) { options.display.refuses = true; }, nullptr, "Unknown Error Detected" },
    { "NoLayout", [](auto&) {}, "KX3SHELL.LDL", "Unknown Error Detected" },
};

class ShellStartTest : public ShellMainTest, public testing::WithParamInterface<BadMachine>
{
protected:
    ShellStartTest()
        : ShellMainTest(Spoil())
    { }

    static plat::HeadlessMachine::Options Spoil()
    {
        plat::HeadlessMachine::Options options;
        GetParam().spoil(options);
        return options;
    }
};

TEST_P(ShellStartTest, TellsThePlayerWhyItCannotStart)
{
    if (GetParam().missing != nullptr)
        m_machine.GetFiles().Remove(GetParam().missing);
    EXPECT_EQ(Play(""), 0);
    const auto boxes = m_machine.GetWindows().GetBoxes();
    ASSERT_EQ(boxes.size(), 1u);
    EXPECT_EQ(boxes[0].title, "Ironvale");
    EXPECT_EQ(boxes[0].text, GetParam().text);
    EXPECT_EQ(g_nLiveObjects, 0);
}

INSTANTIATE_TEST_SUITE_P(
    , ShellStartTest, testing::ValuesIn(k_BadMachines), [](const auto& info) { return std::string(info.param.name); });
