/*
 * Builds the UI root and its devices step by step, runs messages and frames over them, and takes
 * everything down in reverse. The UI root is told of each device after it is made and told null
 * before it is deleted, so the root must exist before the devices and outlast them. Window
 * messages arrive through a static entry that finds the application in g_pApp, which is set once
 * every required step has succeeded. Losing and regaining the foreground suspends or rebuilds the
 * mouse, depending on whether the screen is held exclusively.
 */
#include "ui/app.h"

#include "core/base/debug_log.h"
#include "core/base/run_reset.h"
#include "kx3shell.h"
#include "media/audio/sound_manager.h"
#include "media/input/direct_joystick.h"
#include "media/input/direct_keyboard.h"
#include "media/input/direct_mouse.h"
#include "media/pixels/blitter.h"
#include "media/resources/file_formats.h"
#include "media/video/movie.h"
#include "ui/direct_ui.h"
#include "ui/ui.h"

static constexpr u32 k_MostSounds = 16;
static constexpr i32 k_StickRange = 1000;
static constexpr char k_MouseBlock[] = "mouse";

static constexpr u32 k_ConfigProbePeriod = 120000; // milliseconds
static constexpr char k_ConfigFile[] = "KX3.CFG";

ozu_App* g_pApp = nullptr;
u32 g_ConfigProbeTick = 0;

// Puts the globals of this file back to their initial values; another global that must not carry
// over into a new run belongs here too.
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

// Shutdown may have run already, and a second pass finds nothing left to release. Overrides in a
// subclass are out of reach at this point, so a subclass that needs its own Shutdown must have it
// called earlier.
ozu_App::~ozu_App()
{
    ozu_App::Shutdown();
}

// ---- start and end ------------------------------------------------------------------------------------------------

template <class Device> using Tell = void (ozu_UI::*)(Device*); // the UI root knows a device as long as it is there

// make may report a failure through result or just return null; null with k_Ok becomes k_NoMemory.
// The UI root is told what the place now holds in either case.
template <class Device> static i32 Install(ozu_UI* ui, std::unique_ptr<Device>* place, Tell<Device> tell, auto make)
{
    if (ui == nullptr)
        return ozu_App::k_NoUI;
    i32 result = result::k_Ok;
    place->reset(make(&result));
    (ui->*tell)(place->get());
    return result == result::k_Ok && *place == nullptr ? result::k_NoMemory : result;
}

template <class Device> static void Remove(ozu_UI* ui, std::unique_ptr<Device>* place, Tell<Device> tell)
{
    // The UI root forgets the device first, so it is not left with a pointer to a deleted object.
    if (ui != nullptr)
        (ui->*tell)(nullptr);
    place->reset();
}

i32 ozu_App::Startup()
{
    // The steps are pointers to virtual methods, so a subclass's override runs in its place in the
    // order. A failed step leaves the earlier objects standing until Shutdown.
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
    for (const auto& step : k_Steps) {
        const i32 result = (this->*step.create)();
        if (result != result::k_Ok && !step.mayFail)
            return result;
    }
    // Set last: until then WindowProc finds no application and passes ordinary messages to the
    // default handling, so no handler meets a half-built object.
    g_pApp = this;
    return result::k_Ok;
}

void ozu_App::Shutdown()
{
    // The mouse thread stops before the mouse is deleted. The UI root goes after all devices,
    // because each Remove still speaks to it, and the window goes after the UI that was built on
    // it.
    ReleaseMouse();
    Remove(m_ui.get(), &m_mouse, &ozu_UI::SetMouse);
    Remove(m_ui.get(), &m_joystick, &ozu_UI::SetJoystick);
    Remove(m_ui.get(), &m_keyboard, &ozu_UI::SetKeyboard);
    Remove(m_ui.get(), &m_movieManager, &ozu_UI::SetMovieManager);
    Remove(m_ui.get(), &m_soundManager, &ozu_UI::SetSoundManager);
    Remove(m_ui.get(), &m_blitter, &ozu_UI::SetBlitter);
    Remove(m_ui.get(), &m_fileFormats, &ozu_UI::SetFileFormats);
    m_ui.reset();
    if (m_ownsWindow)
        Windows().Close(m_window);
    m_ownsWindow = false;
    m_window = 0;
    if (g_pApp == this)
        g_pApp = nullptr;
}

i32 ozu_App::CreateMainWindow()
{
    // A window given by the host is used as it is, and m_ownsWindow stays false so that Shutdown
    // does not close it.
    if (m_window != 0)
        return result::k_Ok;

    m_window = Windows().Open(m_name.View(), static_cast<i32>(m_width), static_cast<i32>(m_height));
    m_ownsWindow = m_window != 0;
    return m_ownsWindow ? result::k_Ok : result::k_NoMemory;
}

i32 ozu_App::CreateUI()
{
    i32 result = result::k_Ok;
    m_ui.reset(Make<ozu_DirectUI>(&result, m_window, m_width, m_height, m_depth, nullptr, m_exclusive));
    return result;
}

// ---- devices --------------------------------------------------------------------------------------------------------

i32 ozu_App::CreateFileFormats()
{
    return Install(m_ui.get(), &m_fileFormats, &ozu_UI::SetFileFormats, [](i32*) { return new ozu_FileFormats; });
}

i32 ozu_App::CreateBlitter()
{
    return Install(m_ui.get(), &m_blitter, &ozu_UI::SetBlitter, [](i32*) { return new ozu_Blitter; });
}

i32 ozu_App::CreateSoundManager()
{
    return Install(
        m_ui.get(), &m_soundManager, &ozu_UI::SetSoundManager, [](i32*) { return new ozu_SoundManager(k_MostSounds); });
}

i32 ozu_App::CreateMovieManager()
{
    return Install(
        m_ui.get(), &m_movieManager, &ozu_UI::SetMovieManager, [](i32*) { return new ozu_DirectMovieResource; });
}

i32 ozu_App::CreateKeyboard()
{
    return Install(
        m_ui.get(), &m_keyboard, &ozu_UI::SetKeyboard, [](i32* result) { return Make<ozu_DirectKeyboard>(result); });
}

i32 ozu_App::CreateJoystick()
{
    return Install(m_ui.get(), &m_joystick, &ozu_UI::SetJoystick,
        [](i32* result) { return Make<ozu_DirectJoystick>(result, -k_StickRange, k_StickRange); });
}

i32 ozu_App::CreateMouse()
{
    if (m_ui == nullptr)
        return k_NoUI;

    i32 result = result::k_Ok;
    m_mouse.reset(Make<ozu_DirectMouse>(&result, k_MouseBlock, CoversScreen()));
    // These codes are taken to mean that the picture could not be loaded, and the mouse is made
    // again without one. Any other failure goes back to the caller without a second attempt.
    const bool pictureFailed = result == result::k_Failed || result == result::k_NoBlock
        || result == ozu_ImageFormat::k_Undecodable || result == result::k_OutOfRange;
    if (pictureFailed) {
        DebugLog("The pointer has no picture: result %d", result);
        m_mouse.reset(Make<ozu_DirectMouse>(&result, nullptr, CoversScreen()));
    }
    m_ui->SetMouse(m_mouse.get());
    return result;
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
    // Without a mouse there is nothing to undo, which lets Shutdown and RestartInput call this at
    // any time.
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
    // m_quitting is tested before the next message is fetched, so whatever follows the one that
    // ended the run stays in the queue.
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
    // A message just moves the time forward; the file is touched after a quiet stretch. With the
    // last message at 5000, the first idle pass later than 125000 touches it and starts the next
    // period.
    if (!gotMessage && now <= g_ConfigProbeTick + k_ConfigProbePeriod)
        return;
    g_ConfigProbeTick = now;
    if (!gotMessage)
        plat::Current().GetFiles().Open(k_ConfigFile); // touched, not read
}

void ozu_App::WindowProc(const plat::Message& message)
{
    ozu_App* app = g_pApp;
    const bool runs = app != nullptr && !app->m_quitting;
    // The application sees a message before the UI does, and k_Handled from either one ends it.
    // Close and quit messages can be claimed this way, too.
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
    return input::k_Unhandled;
}

void ozu_App::Quit()
{
    m_quitting = true;
    // A mouse that is suspended already is not suspended a second time.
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
    // The exchange makes a repeated call do nothing, so the mouse is not suspended twice for one
    // loss of the foreground.
    if (!std::exchange(m_active, false))
        return;

    m_ui->Deactivate();
    if (m_exclusive) {
        ReturnCursorToSystem();
    } else if (m_mouse != nullptr && m_mouse->GetSuspendDepth() == 0) {
        m_mouse->Suspend(false);
        m_mouse->Unacquire();
    }
}

// m_active starts out true, so a call without an earlier Deactivate does nothing.
i32 ozu_App::Activate()
{
    if (std::exchange(m_active, true))
        return result::k_Ok;

    m_ui->Activate();
    if (m_exclusive)
        return RestartInput();

    PlaceCursorAtSystemPointer();
    // Resume is called once for each level of suspension, with the depth read before the loop: at
    // depth 2 the mouse is acquired and resumed twice.
    for (i32 depth = m_mouse != nullptr ? m_mouse->GetSuspendDepth() : 0; depth > 0; --depth) {
        m_mouse->Acquire();
        m_mouse->Resume();
    }
    return result::k_Ok;
}

void ozu_App::ReturnCursorToSystem()
{
    // The system pointer is moved while it is still hidden, so it appears where the program last
    // drew its own.
    if (CoversScreen() && m_mouse != nullptr)
        Windows().MovePointer({ m_mouse->GetState().x, m_mouse->GetState().y });
    ReleaseMouse();
}

// The mouse is built anew rather than resumed. If making or capturing it fails, that code is what
// Activate returns, and the pointer is not placed.
i32 ozu_App::RestartInput()
{
    ReleaseMouse();
    Remove(m_ui.get(), &m_mouse, &ozu_UI::SetMouse);
    i32 result = CreateMouse();
    if (result == result::k_Ok)
        result = CaptureMouse();
    if (result == result::k_Ok)
        PlaceCursorAtSystemPointer();
    return result;
}

void ozu_App::PlaceCursorAtSystemPointer()
{
    if (CoversScreen() && m_mouse != nullptr) {
        const POINT pointer = Windows().PointerPosition();
        m_mouse->SetPosition(&pointer);
    }
}
