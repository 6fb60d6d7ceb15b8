// Where the game enters the shell.
#include "core/base/debug_log.h"
#include "core/base/object.h"
#include "core/base/run_reset.h"
#include "kx3shell.h"
#include "media/input/mouse.h"
#include "shell/screens/actions.h"
#include "shell/shell_app.h"
#include "ui/app.h"
#include "ui/ui.h"

#include <locale.h>

#include <cstring>
#include <exception>
#include <mutex>
#include <thread>

// Bounds both the reading of the caller's command line and the writing of the launch command into
// the same buffer, which must therefore have room for this many characters.
static constexpr std::size_t k_CommandLineSize = 256;

static constexpr i32 k_Quit = 0;
static constexpr i32 k_RunGame = 2;
static constexpr i32 k_Failed = -1;

static std::mutex g_runLock;
// Guarded by g_runLock, as ShellWindowProc may be called on another thread. A default id means
// that no shell runs.
static std::thread::id g_runThread; // the one that runs the shell, if any

static void SetRunThread(std::thread::id thread)
{
    const std::scoped_lock lock(g_runLock);
    g_runThread = thread;
}

// What nobody can foresee, such as memory that runs out, ends the shell but not the game around it. False: it happened.
template <class Step> static bool Survive(Step&& step)
{
    try {
        step();
        return true;
    } catch (const std::exception& error) {
        DebugLog("*** The shell ends: %s", error.what());
        return false;
    }
}

static void RunPages(ShellApp& app, const char* commandLine)
{
    app.ResetState();
    if (commandLine != nullptr)
        app.ParseCommandLine({ commandLine, strnlen(commandLine, k_CommandLineSize) });
    app.CheckLobbyLaunch();
    app.ReadShellConfig("kx3shell.cfg");
    // A refused start is not an exception: RunPages returns normally, and without a launch request
    // RunShell answers k_Quit, not k_Failed.
    if (app.Initialize() == result::k_Ok) {
        const ShellBlock* block = app.GetShellBlock();
        ShowFirstPage(app, block != nullptr && block->returnedFromGame != 0);
        app.Run();
    }
}

static void ReportEnd()
{
    // The run can break off before there is a UI or a mouse, so both are tested.
    if (g_pUI != nullptr && g_pUI->GetMouse() != nullptr)
        g_pUI->GetMouse()->Suspend(true);
    plat::Current().GetWindows().Ask(
        0, plat::Alert::Stop, "Ironvale", "Something has failed, and the game cannot go on. Start it again.", false);
}

static i32 RunShell(ShellApp& app, char* commandLine)
{
    const bool isWhole = Survive([&] { RunPages(app, commandLine); });
    if (!isWhole)
        ReportEnd();
    // Cleanup stands first in the condition so that it also runs after a broken run.
    if (!Survive([&] { app.Cleanup(); }) || !isWhole)
        return k_Failed;
    if (!app.IsLaunchRequested())
        return k_Quit;
    if (commandLine != nullptr)
        app.GetLaunchCommand(commandLine, k_CommandLineSize);
    return k_RunGame;
}

i32 ShellMain(void*, void*, char* commandLine, i32, u32 hostWindow, LaunchRecord* record)
{
    const plat::DefaultMachine machine;
    // The game may have set the player's own locale, in which a half is "0,5". The files say "0.5" everywhere.
    const locale_t before = uselocale(newlocale(LC_ALL_MASK, "C", nullptr));
    SetRunThread(std::this_thread::get_id());
    RunReset::RunAll();
    CreateShellHeap();
    SetDebugMode(k_DebugOff);

    i32 result = k_Failed;
    // The app lives inside this lambda, so it is destroyed before the shell heap goes. If building
    // it fails or throws, result stays k_Failed.
    Survive([&] {
        i32 built = result::k_Ok;
        ShellApp app(&built, hostWindow, "kx3shell", 640, 480, 16, record);
        g_pShellApp = &app;
        if (built == result::k_Ok)
            result = RunShell(app, commandLine);
    });
    g_pShellApp = nullptr;
    DebugLog("*** EXIT SHELL ***");
    DestroyShellHeap();
    SetRunThread({});
    // uselocale puts the caller's locale back and returns the "C" one made above, which is then
    // freed.
    freelocale(uselocale(before));
    return result;
}

std::intptr_t ShellWindowProc(u32 window, u32 code, std::uintptr_t a, std::intptr_t b)
{
    const plat::Message message { window, code, a, b };
    std::unique_lock lock(g_runLock);
    // The lock is dropped before dispatching, because a handler can cause another message on this
    // thread, and std::mutex cannot be locked twice by one thread. A message from another thread
    // is posted under the lock, so the run cannot be marked as ended in between. With no run, it
    // is dropped.
    if (g_runThread == std::this_thread::get_id()) {
        lock.unlock();
        ozu_App::WindowProc(message);
    } else if (g_runThread != std::thread::id()) {
        plat::Current().GetWindows().Post(message);
    }
    return 0;
}
