/*
 * Runs the shell inside a test, frame by frame, and lets scripts play on it. GetApp starts the
 * shell when there is none; Open, Play and Run then turn RunFrame. When the window quits, RunFrame
 * ends the shell and either plays the mission it launched or, if the script starts again, clears
 * the launch record. That record belongs to the test and outlives each shell, which is how a
 * result reaches the next start.
 */
#include "support/page_test.h"

#include "core/base/object.h"
#include "core/base/run_reset.h"
#include "core/base/text.h"
#include "shell/screens/actions.h"
#include "shell/shell_app.h"
#include "support/sample_game.h"
#include "ui/app.h"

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
    // The shell must go before the base class takes away the heap and the machine.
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
    // The exchange empties the command line, so it counts for one start only.
    m_app->ParseCommandLine(std::exchange(m_commandLine, ""));
    m_app->CheckLobbyLaunch();
    m_app->ReadShellConfig("kx3shell.cfg");
    // On failure m_app is already set, so the destructor still cleans up.
    if (m_app->Initialize() != result::k_Ok)
        throw std::runtime_error("the shell does not start");
    ShowFirstPage(*m_app, m_record.shell.returnedFromGame != 0);
}

void PageTest::EndShell()
{
    m_app->Cleanup();
    m_app.reset();
    g_pShellApp = nullptr;
    // Counted once the app is gone and before its heap is replaced, so what is left over is a
    // leak.
    EXPECT_EQ(g_nLiveObjects, 0) << "library objects that nobody deleted";
    DestroyShellHeap();
    // The next start gets an empty heap, and the base destructor still has one to destroy.
    CreateShellHeap();
}

void PageTest::RunFrame()
{
    ozu_App& window = *m_app->GetApp();
    window.ProcessMessages();
    // A message may have ended the window; then no further frame is run.
    if (!window.IsQuitting())
        window.RunFrame();
    if (!window.IsQuitting())
        return;

    // Has to be read before EndShell deletes the app.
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
    // The shell may have ended midway, or a frame may have overshot; the check keeps the
    // subtraction from wrapping.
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
        // Asked for in each turn, because the last frame may have ended the shell while the script
        // still has lines.
        GetApp();
        RunFrame();
    }
    ASSERT_EQ(m_script.GetFailure(), "");
    Run(k_Moment); // until the program has seen the last movement
}
