/*
 * Sets up, runs and takes down the program's window, its UI root and the devices that the UI root
 * uses. Startup goes through the Create methods in a fixed order and sets g_pApp at the end;
 * Shutdown undoes them in reverse. In between, ProcessMessages passes messages to WindowProc,
 * which works on g_pApp, and RunFrame has the UI root run one frame. Deactivate and Activate give
 * up the mouse and take it back, in one way for exclusive mode and in another otherwise. Quit sets
 * a flag and suspends the mouse, while the objects live on until Shutdown.
 */
#include "core/app/app.h"

#include "core/base/debug_log.h"
#include "core/base/run_reset.h"
#include "core/ui/direct_ui.h"
#include "core/ui/ui.h"
#include "kx3shell.h"
#include "media/audio/sound_manager.h"
#include "media/input/direct_joystick.h"
#include "media/input/direct_keyboard.h"
#include "media/input/direct_mouse.h"
#include "media/pixels/blitter.h"
#include "media/resources/file_formats.h"
#include "media/video/movie.h"

static constexpr u32 k_MostSounds = 16;
static constexpr i32 k_StickRange = 1000;
static constexpr char k_MouseBlock[] = "mouse";

static constexpr u32 k_ConfigProbePeriod = 120000; // milliseconds
static constexpr char k_ConfigFile[] = "KX3.CFG";

ozu_App* g_pApp = nullptr;
u32 g_ConfigProbeTick = 0;

// Gives both globals their starting values back; a new global that must not outlast a run needs
// its line here too.
static const RunReset k_Reset { [] {
    g_pApp = nullptr;
    g_ConfigProbeTick = 0;
} };

static plat::Windows& Windows()
{
    return plat::Current().GetWindows();
}

ozu_App::ozu_App(i32* result, plat::WindowId window, ozu_AppRunner* owner, const char* name, u32 width, u32 height,
    u32 depth, bool exclusive)
    : m_window(window)
    , m_owner(owner)
    , m_name(name)
    , m_width(width)
    , m_height(height)
    , m_depth(depth)
    , m_exclusive(exclusive)
{
    if (result != nullptr)
        *result = result::k_Ok;
}

ozu_App::~ozu_App()
{
    // May follow an earlier Shutdown: the mouse and window steps then find nothing to undo, and
    // resetting an empty pointer does nothing.
    ozu_App::Shutdown();
}

// ---- start and end ------------------------------------------------------------------------------------------------

i32 ozu_App::Startup()
{
    const struct
    {
        i32 (ozu_App::*create)();
        bool mayFail;
    } k_Steps[] = {
        { &ozu_App::CreateMainWindow, false },
        { &ozu_App::CreateUI, false }, // before any other object of the library
        { &ozu_App::CreateFileFormats, false },
        { &ozu_App::CreateBlitter, false },
        { &ozu_App::CreateSoundManager, false },
        { &ozu_App::CreateMovieManager, false },
        { &ozu_App::CreateKeyboard, false },
        { &ozu_App::CreateJoystick, true },
        { &ozu_App::CreateMouse, false },
        { &ozu_App::CaptureMouse, false },
    };
    // The first failure of a step that must succeed ends the start, and what exists by then stays
    // until Shutdown or the destructor. As g_pApp is set after the last step, WindowProc does not
    // call this app's methods before that.
    for (const auto& step : k_Steps) {
        const i32 result = (this->*step.create)();
        if (result != result::k_Ok && !step.mayFail)
            return result;
    }
    g_pApp = this;
    return result::k_Ok;
}

void ozu_App::Shutdown()
{
    // The exact reverse of Startup: the system pointer comes back while there is still a mouse,
    // and the UI root goes after the devices, because each of their Destroy methods still has to
    // reach it.
    ReleaseMouse();
    DestroyMouse();
    DestroyJoystick();
    DestroyKeyboard();
    DestroyMovieManager();
    DestroySoundManager();
    DestroyBlitter();
    DestroyFileFormats();
    DestroyUI();
    DestroyMainWindow();
    if (g_pApp == this)
        g_pApp = nullptr;
}

i32 ozu_App::CreateMainWindow()
{
    // A window given to the constructor is used as it is. m_ownsWindow is set for a window opened
    // below, and DestroyMainWindow closes no other.
    if (m_window != 0)
        return result::k_Ok;

    m_window = Windows().Open(m_name.View(), static_cast<i32>(m_width), static_cast<i32>(m_height));
    m_ownsWindow = m_window != 0;
    return m_ownsWindow ? result::k_Ok : result::k_NoMemory;
}

void ozu_App::DestroyMainWindow()
{
    if (m_ownsWindow)
        Windows().Close(m_window);
    m_ownsWindow = false;
    m_window = 0;
}

i32 ozu_App::CreateUI()
{
    i32 result = result::k_Ok;
    m_ui.reset(Make<ozu_DirectUI>(&result, m_window, m_width, m_height, m_depth, nullptr, m_exclusive));
    return result;
}

void ozu_App::DestroyUI()
{
    m_ui.reset();
}

// ---- devices: the UI root forgets each one before it goes ---------------------------------------------------------

i32 ozu_App::CreateFileFormats()
{
    if (m_ui == nullptr)
        return k_NoUI;
    m_fileFormats.reset(new ozu_FileFormats);
    m_ui->SetFileFormats(m_fileFormats.get());
    return m_fileFormats != nullptr ? result::k_Ok : result::k_NoMemory;
}

void ozu_App::DestroyFileFormats()
{
    if (m_ui != nullptr)
        m_ui->SetFileFormats(nullptr);
    m_fileFormats.reset();
}

i32 ozu_App::CreateBlitter()
{
    if (m_ui == nullptr)
        return k_NoUI;
    m_blitter.reset(new ozu_Blitter);
    m_ui->SetBlitter(m_blitter.get());
    return m_blitter != nullptr ? result::k_Ok : result::k_NoMemory;
}

void ozu_App::DestroyBlitter()
{
    if (m_ui != nullptr)
        m_ui->SetBlitter(nullptr);
    m_blitter.reset();
}

i32 ozu_App::CreateSoundManager()
{
    if (m_ui == nullptr)
        return k_NoUI;
    m_soundManager.reset(new ozu_SoundManager(k_MostSounds));
    m_ui->SetSoundManager(m_soundManager.get());
    return m_soundManager != nullptr ? result::k_Ok : result::k_NoMemory;
}

void ozu_App::DestroySoundManager()
{
    if (m_ui != nullptr)
        m_ui->SetSoundManager(nullptr);
    m_soundManager.reset();
}

i32 ozu_App::CreateMovieManager()
{
    if (m_ui == nullptr)
        return k_NoUI;
    m_movieManager.reset(new ozu_DirectMovieResource);
    m_ui->SetMovieManager(m_movieManager.get());
    return m_movieManager != nullptr ? result::k_Ok : result::k_NoMemory;
}

void ozu_App::DestroyMovieManager()
{
    if (m_ui != nullptr)
        m_ui->SetMovieManager(nullptr);
    m_movieManager.reset();
}

i32 ozu_App::CreateKeyboard()
{
    if (m_ui == nullptr)
        return k_NoUI;
    i32 result = result::k_Ok;
    m_keyboard.reset(Make<ozu_DirectKeyboard>(&result));
    m_ui->SetKeyboard(m_keyboard.get());
    return result;
}

void ozu_App::DestroyKeyboard()
{
    if (m_ui != nullptr)
        m_ui->SetKeyboard(nullptr);
    m_keyboard.reset();
}

i32 ozu_App::CreateJoystick()
{
    if (m_ui == nullptr)
        return k_NoUI;
    i32 result = result::k_Ok;
    m_joystick.reset(Make<ozu_DirectJoystick>(&result, -k_StickRange, k_StickRange));
    m_ui->SetJoystick(m_joystick.get());
    return result;
}

void ozu_App::DestroyJoystick()
{
    if (m_ui != nullptr)
        m_ui->SetJoystick(nullptr);
    m_joystick.reset();
}

i32 ozu_App::CreateMouse()
{
    if (m_ui == nullptr)
        return k_NoUI;

    i32 result = result::k_Ok;
    m_mouse.reset(Make<ozu_DirectMouse>(&result, k_MouseBlock, CoversScreen()));
    // These four results count as a missing picture and lead to a second try without the block.
    // Any other failure goes back to Startup, which stops, as this step may not fail.
    const bool pictureFailed = result == result::k_Failed || result == result::k_NoBlock
        || result == ozu_ImageFormat::k_Undecodable || result == result::k_OutOfRange;
    if (pictureFailed) {
        DebugLog("The pointer has no picture: result %d", result);
        m_mouse.reset(Make<ozu_DirectMouse>(&result, nullptr, CoversScreen()));
    }
    m_ui->SetMouse(m_mouse.get());
    return result;
}

void ozu_App::DestroyMouse()
{
    if (m_ui != nullptr)
        m_ui->SetMouse(nullptr);
    m_mouse.reset();
}

i32 ozu_App::CaptureMouse()
{
    if (m_mouse == nullptr)
        return k_NoMouse;
    m_mouse->StartThread();
    Windows().ShowPointer(false);
    return result::k_Ok;
}

i32 ozu_App::ReleaseMouse()
{
    if (m_mouse == nullptr)
        return k_NoMouse;
    m_mouse->StopThread();
    Windows().ShowPointer(true);
    return result::k_Ok;
}

// ---- the run ------------------------------------------------------------------------------------------------------

void ozu_App::RunFrame()
{
    if (m_ui == nullptr)
        return;
    m_ui->RunFrame();
    if (m_ui->GetScreenSurface() != nullptr) // without a screen the frame has waited already
        plat::Current().GetClock().Wait(k_FrameWait);
}

void ozu_App::ProcessMessages()
{
    plat::Message message;
    // m_quitting is read again before each message, as WindowProc may have called Quit; what is
    // still queued then stays there.
    while (!m_quitting && Windows().Next(m_window, message)) {
        WindowProc(message);
        OnIdle(true);
    }
    if (!m_quitting)
        OnIdle(false);
}

void ozu_App::OnIdle(bool gotMessage)
{
    const u32 now = plat::NowMs();
    // A message just moves the tick on, so the file is opened after two minutes without one: with
    // the last message at 5000, at the first quiet call after 125000, and again when two more
    // minutes have passed.
    if (!gotMessage && now <= g_ConfigProbeTick + k_ConfigProbePeriod)
        return;
    g_ConfigProbeTick = now;
    if (!gotMessage)
        plat::Current().GetFiles().Open(k_ConfigFile); // touched, not read
}

void ozu_App::WindowProc(const plat::Message& message)
{
    // Works through g_pApp instead of this, so before Startup ends, after Shutdown and while
    // quitting, the message skips the app's methods. OnMessage comes first; when it returns
    // k_Handled, the UI root does not get the message.
    ozu_App* app = g_pApp;
    const bool runs = app != nullptr && !app->m_quitting;
    if (runs
        && (app->OnMessage(message) == input::k_Handled || app->m_ui->OnWindowMessage(message) == input::k_Handled))
        return;

    switch (message.code) {
    case k_MsgQuit:
    case k_MsgClose:
    case k_MsgDestroy:
        // The window goes with its owner, after the program has drawn its last.
        if (runs)
            app->Quit();
        // These three codes do not reach the default handling, whether the app runs or not.
        return;
    default:
        if (runs)
            app->OnUnhandledMessage(message);
        Windows().Default(message);
    }
}

i32 ozu_App::OnMessage(const plat::Message&)
{
    return input::k_Unhandled;
}

i32 ozu_App::OnUnhandledMessage(const plat::Message&)
{
    // WindowProc ignores this result; the default handling follows in either case.
    return input::k_Unhandled;
}

void ozu_App::Quit()
{
    m_quitting = true;
    if (m_mouse != nullptr && m_mouse->GetSuspendDepth() == 0)
        m_mouse->Suspend(true);
}

// ---- foreground and background ------------------------------------------------------------------------------------

bool ozu_App::CoversScreen() const
{
    return m_exclusive || (m_ui != nullptr && m_ui->IsFullScreen());
}

void ozu_App::Deactivate()
{
    // exchange clears the flag and returns its old value, so a repeated call ends here.
    if (!std::exchange(m_active, false))
        return;

    m_ui->Deactivate();
    if (m_exclusive) {
        ReturnCursorToSystem();
    } else if (m_mouse != nullptr && m_mouse->GetSuspendDepth() == 0) {
        // Suspend comes before Unacquire; Activate goes the other way, with Acquire and then
        // Resume.
        m_mouse->Suspend(false);
        m_mouse->Unacquire();
    }
}

i32 ozu_App::Activate()
{
    if (std::exchange(m_active, true))
        return result::k_Ok;

    m_ui->Activate();
    if (m_exclusive)
        return RestartInput();

    PlaceCursorAtSystemPointer();
    // Undoes every suspension, not just the one from Deactivate: with a depth of 2, both calls are
    // made twice.
    for (i32 depth = m_mouse != nullptr ? m_mouse->GetSuspendDepth() : 0; depth > 0; --depth) {
        m_mouse->Acquire();
        m_mouse->Resume();
    }
    return result::k_Ok;
}

void ozu_App::ReturnCursorToSystem()
{
    // Moved before ReleaseMouse shows it, so the system pointer appears where the program's cursor
    // was.
    if (CoversScreen() && m_mouse != nullptr)
        Windows().MovePointer({ m_mouse->GetState().x, m_mouse->GetState().y });
    ReleaseMouse();
}

i32 ozu_App::RestartInput()
{
    // The old mouse has to go first: the reset in CreateMouse alone would build the new one while
    // the old one still lives. The cursor is placed after the capture has succeeded.
    ReleaseMouse();
    DestroyMouse();
    i32 result = CreateMouse();
    if (result == result::k_Ok)
        result = CaptureMouse();
    if (result == result::k_Ok)
        PlaceCursorAtSystemPointer();
    return result;
}

void ozu_App::PlaceCursorAtSystemPointer()
{
    // Positions are handed over unconverted, and just while the app covers the screen; in a window
    // the cursor is left as it is.
    if (CoversScreen() && m_mouse != nullptr) {
        const POINT pointer = Windows().PointerPosition();
        m_mouse->SetPosition(&pointer);
    }
}
