/*
 * Fits the application base class to the shell: the Create overrides build on the base steps or
 * replace them, and each returns k_Ok or a code for what failed. The UI has to exist before
 * CreateFileFormats, whose cache then serves both the UI and the layout loader. ShellApp, held by
 * reference, supplies the configuration, the movie drive and the flags that steer these steps.
 * Messages come through two handlers, one for activation and leaving a full screen, one for an
 * Escape that nothing else took.
 */
#include "shell/shell_app_window.h"

#include "core/layout/layout.h"
#include "kx3shell.h"
#include "media/audio/sound_manager.h"
#include "media/pixels/surface.h"
#include "media/resources/shell_resource_cache.h"
#include "media/video/movie.h"
#include "platform/keys.h"
#include "shell/screens/actions.h"
#include "shell/shell_app.h"
#include "ui/modal_movie.h"
#include "ui/ui.h"

ShellAppWindow::ShellAppWindow(i32* result, plat::WindowId window, ShellApp& owner, const char* name, u32 width,
    u32 height, u32 depth, bool exclusive)
    : ozu_App(result, window, &owner, name, width, height, depth, exclusive)
    , m_shell(owner)
{ }

// ---- what the run stands on -----------------------------------------------------------------------------------------

i32 ShellAppWindow::CreateUI()
{
    const i32 result = ozu_App::CreateUI();
    // The same colour that WindowRegistry sets for windows with the title treatment; the two have
    // to agree.
    if (result == result::k_Ok && m_ui->GetScreenSurface() != nullptr)
        m_ui->GetScreenSurface()->SetChromaKey(255, 0, 255);
    return result;
}

i32 ShellAppWindow::CreateFileFormats()
{
    if (m_ui == nullptr)
        return k_NoUI;
    m_fileFormats.reset(new ShellResourceCache("KX3SHELL.PRJ", "CACHE.INI"));
    if (m_fileFormats == nullptr)
        return result::k_NoMemory;
    m_ui->SetFileFormats(m_fileFormats.get());
    // The UI and the loader get bare pointers while m_fileFormats keeps ownership. Both are set
    // before LoadFile, so that the layout itself is read through the cache.
    g_ldl->SetFileLoader(m_fileFormats.get());

    // Without any window there is nothing to show.
    const bool loaded = g_ldl->LoadFile("KX3SHELL.LDL") && !g_ldl->GetBlocks().empty();
    return loaded ? result::k_Ok : result::k_NoBlock;
}

i32 ShellAppWindow::CreateSoundManager()
{
    constexpr char k_TestSound[] = "ACCEPT.WAV";
    // A run without sound counts as a success, and no manager is made here.
    if (m_shell.GetConfig().hush)
        return result::k_Ok;
    const i32 result = ozu_App::CreateSoundManager();
    if (result != result::k_Ok)
        return result;
    // A manager that cannot load one known sound fails the step. The release below gives back the
    // use that this load took.
    if (m_soundManager->Load(k_TestSound) == nullptr)
        return k_NoSound;
    m_soundManager->Release(k_TestSound);
    return result::k_Ok;
}

i32 ShellAppWindow::CreateMovieManager()
{
    const i32 result = ozu_App::CreateMovieManager();
    // There is nothing to add paths to; the base's own result says whether that is a failure.
    if (m_movieManager == nullptr)
        return result;
    m_movieManager->AddSearchPath(".\\SHELL\\MOVIES");
    // A drive of 0 means none and adds nothing; 'D' adds "D:\SETUP\MOVIES" after the shell's own
    // folder.
    if (const char drive = m_shell.GetMovieDrive())
        m_movieManager->AddSearchPath(std::string(1, drive) + ":\\SETUP\\MOVIES");
    return result;
}

void ShellAppWindow::RunFrame()
{
    ozu_App::RunFrame();
    m_shell.TellWhatWasNotSaved();
}

// ---- messages -------------------------------------------------------------------------------------------------------

i32 ShellAppWindow::OnMessage(const plat::Message& message)
{
    if (message.window != m_window)
        return input::k_Unhandled;
    switch (message.code) {
    case k_MsgDeactivated:
        // To a field of its own, the shell has not lost anything.
        if (m_ui->IsHostedWindow(static_cast<plat::WindowId>(message.b)))
            return input::k_Unhandled;
        Deactivate();
        return input::k_Handled;
    case k_MsgActivated: Activate(); return input::k_Handled;
    case k_MsgSystemKeyUp:
        // Alt+Tab and Alt+Escape leave a full screen. In a window, the system tells when another one comes to the
        // front.
        if (!CoversScreen() || (message.a != plat::k_KeyTab && message.a != plat::k_KeyEscape))
            return input::k_Unhandled;
        Deactivate();
        // Not every desktop minimises windows. There it still stands in front, and nothing else would wake it.
        if (!plat::Current().GetWindows().IsMinimised(m_window))
            Activate();
        return input::k_Handled;
    default: return input::k_Unhandled;
    }
}

i32 ShellAppWindow::OnUnhandledMessage(const plat::Message& message)
{
    // A film has Escape for itself.
    const bool escape = message.window == m_window && message.code == k_MsgKeyDown && message.a == plat::k_KeyEscape;
    // The key is reported as unhandled even when it has opened the escape window.
    if (escape && g_pModalMovie == nullptr && m_shell.GetFlag(app_flag::k_EscapeAllowed))
        PressEscape(m_shell);
    return input::k_Unhandled;
}
