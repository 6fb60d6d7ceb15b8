#include "shell/page_test.h"

#include "core/app/app.h"
#include "core/base/object.h"
#include "core/base/run_reset.h"
#include "core/base/text.h"
#include "shell/screens/actions.h"
#include "shell/shell_app.h"
#include "support/sample_game.h"

#include <gmock/gmock.h>

#include <algorithm>

static constexpr plat::u32 k_Moment = 40;

static std::string MakePictureFolder()
{
    const auto folder = GetBuildFolder() / "pages";
    std::filesystem::create_directories(folder);
    return folder;
}

PageTest::PageTest()
    : m_script(m_machine, "", MakePictureFolder())
{
    CopySampleGame(m_gameFolder);
    m_script.LetProgramRun();
}

PageTest::~PageTest()
{
    if (m_app != nullptr)
        EndShell();
}

// ---- the program, as ShellMain runs it ------------------------------------------------------------------------------

void PageTest::StartShell()
{
    RunReset::RunAll();
    i32 result = result::k_Ok;
    m_app = std::make_unique<ShellApp>(&result, 0, "kx3shell", 640, 480, 16, &m_record);
    g_pShellApp = m_app.get();
    m_app->ResetState();
    m_app->ReadShellConfig("kx3shell.cfg");
    if (m_app->Initialize() != result::k_Ok)
        throw std::runtime_error("the shell does not start");
    ShowFirstPage(*m_app, m_record.shell.returnedFromGame != 0);
}

void PageTest::EndShell()
{
    m_app->Cleanup();
    m_app.reset();
    g_pShellApp = nullptr;
    EXPECT_EQ(g_nLiveObjects, 0) << "library objects that nobody deleted";
    DestroyShellHeap();
    CreateShellHeap();
}

void PageTest::RunFrame()
{
    ozu_App& window = *m_app->GetApp();
    window.ProcessMessages();
    if (!window.IsQuitting())
        window.RunFrame();
    if (!window.IsQuitting())
        return;

    const bool launched = m_app->IsLaunchRequested();
    EndShell();
    if (launched)
        m_script.PlayMission(&m_record);
    else if (m_script.StartsAgain())
        m_record = {};
}

// ---- what tests do with it ------------------------------------------------------------------------------------------

ShellApp& PageTest::GetApp()
{
    if (m_app == nullptr)
        StartShell();
    return *m_app;
}

// Without a shell the time passes, too.
void PageTest::Run(plat::u32 ms)
{
    const plat::u32 start = plat::NowMs();
    while (m_app != nullptr && plat::NowMs() - start < ms)
        RunFrame();
    if (const plat::u32 past = plat::NowMs() - start; past < ms)
        MachineTest::Run(ms - past);
}

void PageTest::Open(void (*page)(ShellApp& app))
{
    page(GetApp());
    Run(k_Moment);
}

void PageTest::Play(std::string_view script)
{
    m_script.Read(script);
    while (!m_script.IsDone() && m_script.GetFailure().empty()) {
        GetApp();
        RunFrame();
    }
    ASSERT_EQ(m_script.GetFailure(), "");
    Run(k_Moment); // until the program has seen the last movement
}

// ---- the fixture itself ---------------------------------------------------------------------------------------------

TEST_F(PageTest, APageIsOpenedPlayedAndLookedAt)
{
    Open(Action_splash_credit);
    EXPECT_TRUE(GetApp().GetWindows().IsWindowShown(window_id::k_CreditBox));
    Play(R"(
        expect shown credit_box
        click credit_back.btn
    )");
    EXPECT_FALSE(GetApp().GetWindows().IsWindowShown(window_id::k_CreditBox));
}

TEST_F(PageTest, TheProgramIsLeftAndStartedAgain)
{
    WriteGameFile("note", "still here");
    Play(R"(
        doubleclick exit.exit
        again
        expect shown exit
        close
    )");
    EXPECT_EQ(ReadGameFile("note"), "still here");
    EXPECT_TRUE(GetApp().GetWindows().IsWindowShown(window_id::k_Exit));
}

// As a launching page does it, for a pilot with two wingmen and an empty place between them.
static void LaunchQuarry(ShellApp& app)
{
    ShellBlock& block = *app.GetShellBlock();
    block.returnedFromGame = 1;
    const i32 squad[] = { -1, 4, -1, 2, -1 };
    std::ranges::copy(squad, block.squadCharacters);

    LaunchBlock& launch = *app.GetLaunchBlock();
    SetField(launch.mission, "Quarry");
    launch.single.nPilots = 3;
    SetField(launch.single.pilots[1].name, "Ida");
    SetField(launch.single.pilots[2].name, "Vera");
    app.RequestLaunch();
    app.GetApp()->RequestQuit();
}

TEST_F(PageTest, AGameEndsAsTheScriptSays)
{
    Play("mission partial lost Vera");
    Open(LaunchQuarry);
    Play("expect launch campaign Quarry");
    EXPECT_EQ(m_record.shell.missionResult, 1);
    EXPECT_THAT(m_record.shell.squadStatus, testing::ElementsAre(0, 0, 0, -1, 0));
    Play("expect shown dbrf_body");

    m_record.shell.missionResult = -1;
    Open(LaunchQuarry);
    EXPECT_EQ(m_record.shell.missionResult, -1); // it was left
}

// ---- the escape window ----------------------------------------------------------------------------------------------

TEST_F(PageTest, EnterPressesNothingBehindTheEscapeWindow)
{
    Open(Action_splash_credit);
    Play(R"(
        key Tab
        key Escape
        until shown escape 1000
        key Enter
        wait 100
        expect shown escape
        expect shown credit_box
        key Escape
        until hidden escape 1000
        expect shown credit_box
        click credit_back.btn
        until shown exit.exit 1000
    )");
}
