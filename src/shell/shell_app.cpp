/*
 * Runs the shell from its start to its end: it checks the machine, opens the window, loads the
 * data, turns the message and frame loop, then saves and takes everything apart. The command line
 * and the shell config are read into members that Initialize uses or that later code asks for, so
 * they have to be read before it. The launch record, which may be absent, carries options and the
 * lobby mark between the shell and its caller. Films, the loading screen and the background
 * pictures are served from here as well, and failed saves are collected into one message.
 */
#include "shell/shell_app.h"

#include "core/base/text.h"
#include "gamedata/game_files.h"
#include "kx3shell.h"
#include "media/audio/sound_manager.h"
#include "media/input/mouse.h"
#include "media/resources/image.h"
#include "media/resources/named_cache.h"
#include "shell/controls/movie_screen.h"
#include "shell/controls/movie_window.h"
#include "shell/loading_screen.h"
#include "shell/multiplayer.h"
#include "shell/screens/instant_action.h"
#include "shell/screens/launch.h"
#include "shell/shell_app_window.h"
#include "ui/direct_ui.h"
#include "ui/ui.h"

#include <algorithm>
#include <cstring>
#include <utility>

ShellApp* g_pShellApp = nullptr;

ShellApp::ShellApp(
    i32* result, plat::WindowId hostWindow, const char* name, u32 width, u32 height, u32 depth, LaunchRecord* record)
    : ozu_AppRunner(result, hostWindow, name, width, height, depth, app_flag::k_Count, 0, 1)
    , m_pLaunchRecord(record)
{ }

ShellApp::~ShellApp() = default;

// ---- what the game asks for -----------------------------------------------------------------------------------------

void ShellApp::ResetState()
{
    // This one flag keeps its value through a reset; the others are cleared.
    constexpr u32 k_Unused = 6;
    for (u32 flag = 0; flag < app_flag::k_Count; ++flag) {
        if (flag != k_Unused)
            SetFlag(flag, false);
    }
}

// The first word, or all that stands in quotation marks.
static std::string_view TakeFirstArgument(std::string_view line)
{
    line = SkipBlanks(line);
    // With no closing quote, find gives npos and substr stops at the end of the line, so the whole
    // rest is taken. For "a b" c in the line, the closing quote is at 4 and the three characters a
    // b are returned.
    if (line.starts_with('"'))
        return line.substr(1, line.find('"', 1) - 1);
    return TakeWord(&line);
}

// Looks only at the first argument and leaves flag, record and lobby file alone unless it contains
// the lobby extension. The mark in the record is what CheckLobbyLaunch later turns back into the
// flag.
void ShellApp::ParseCommandLine(std::string_view commandLine)
{
    constexpr std::string_view k_LobbyFile = ".veln517"; // the kind of network game that the shell plays
    constexpr std::size_t k_LongestPath = 259;
    const std::string_view path = TakeFirstArgument(commandLine).substr(0, k_LongestPath);
    if (path.find(k_LobbyFile) == path.npos)
        return;
    SetFlag(app_flag::k_LobbyStart, true);
    if (m_pLaunchRecord != nullptr)
        m_pLaunchRecord->lobbyLaunch = 1;
    m_lobbyFile = path;
}

void ShellApp::CheckLobbyLaunch()
{
    if (m_pLaunchRecord != nullptr && m_pLaunchRecord->lobbyLaunch == 1)
        SetFlag(app_flag::k_LobbyStart, true);
}

// A file that cannot be read leaves the present config as it was.
void ShellApp::ReadShellConfig(std::string_view path)
{
    if (const auto text = plat::Current().GetFiles().ReadText(path))
        m_config = ParseShellConfig(*text);
}

void ShellApp::GetLaunchCommand(char* buffer, std::size_t size) const
{
    std::memset(buffer, 0, size);
    // The buffer was zeroed and at most size - 1 characters are copied, so a longer command is cut
    // but still ends in a zero. The size must be at least 1.
    GetStringOption(0).View().copy(buffer, size - 1);
}

// The pointer leads into the launch record itself, so writes through it change the record. Callers
// have to expect null when there is none.
ShellBlock* ShellApp::GetShellBlock() const
{
    return m_pLaunchRecord != nullptr ? &m_pLaunchRecord->shell : nullptr;
}

LaunchBlock* ShellApp::GetLaunchBlock() const
{
    return m_pLaunchRecord != nullptr ? &m_pLaunchRecord->launch : nullptr;
}

char ShellApp::GetMovieDrive() const
{
    return m_pLaunchRecord != nullptr ? static_cast<char>(m_pLaunchRecord->movieDrive) : '\0';
}

// ---- start ----------------------------------------------------------------------------------------------------------

i32 ShellApp::Refuse(plat::Alert alert, const char* text) const
{
    // Shows the text and always returns k_StartFailed, so a start step can report and fail in one
    // statement. TellWhatWasNotSaved uses it for the message alone and drops the result.
    plat::Current().GetWindows().Ask(m_hostWindow, alert, "Ironvale", text, false);
    return k_StartFailed;
}

i32 ShellApp::Initialize()
{
    // With a window already there, the checks and the start are skipped and only the data is
    // loaded again.
    if (GetApp() == nullptr) {
        // Exclusive is the default: only a config that names the setting and turns it off gives a
        // windowed start.
        const bool exclusive = !m_config.hasExclusive || m_config.exclusive;
        i32 result = CheckMachine(exclusive);
        if (result == result::k_Ok)
            result = StartWindow(exclusive);
        if (result != result::k_Ok)
            return result;
    }
    // The pointer's thread would draw over a screen that is not there yet.
    ozu_Mouse* mouse = g_pUI->GetMouse();
    if (mouse != nullptr)
        mouse->Suspend(true);
    LoadData();
    if (mouse != nullptr)
        mouse->Resume();
    return result::k_Ok;
}

i32 ShellApp::CheckMachine(bool exclusive) const
{
    constexpr u64 k_LeastMemory = 150 << 20;
    if (plat::Current().TotalMemory() < k_LeastMemory)
        return Refuse(
            plat::Alert::Stop, "Low Virtual Memory. You may free more disk space to increase virtual memory.");
    const u32 depth = plat::Current().GetDisplay().OfferedDepth(exclusive);
    // Exclusive mode accepts 16 bits or more, but a window needs exactly 16: an offered depth of
    // 32 passes in the first case and is refused in the second.
    if (exclusive ? depth < 16 : depth != 16)
        return Refuse(plat::Alert::Stop, "Please set display to 16 bit.");
    return result::k_Ok;
}

static std::string DescribeFailure(i32 result)
{
    // Tested before the code, because without a screen the result alone would lead to misleading
    // advice.
    if (plat::Current().GetDisplay().Level() == 0) // the window may have failed before it was looked at
        return "There is no screen to show the game on. Start it from a desktop.";
    switch (result) {
    case ozu_DirectUI::k_DisplayTooOld: return "The driver of the screen is too old for the game. Update it.";
    case ozu_DirectUI::k_ModeRefused:
    case result::k_NoMemory: // there is no window
        return "The screen cannot show the game. If kx3shell.cfg sets its size, take that line out.";
    case ShellAppWindow::k_NoSound: return "The sounds of the game are missing or damaged. Install it again.";
    case result::k_NoBlock:
        return "Files of the game are missing or damaged. Start it from its own folder, or install it again.";
    default: return FormatText("The game cannot start (error %d). Restart the computer and try again.", result);
    }
}

i32 ShellApp::StartWindow(bool exclusive)
{
    // A size from the config replaces both width and height for the window, while m_width and
    // m_height keep their values.
    const u32 width = m_config.hasAspect ? m_config.width : m_width;
    const u32 height = m_config.hasAspect ? m_config.height : m_height;
    const bool mayCoverScreen = m_hostWindow == 0; // a window of the game's stays as it is
    const i32 created = CreateApp(m_hostWindow, m_name.c_str(), width, height, m_depth, exclusive && mayCoverScreen);
    // A failure to create is passed on without a message; one from Startup below is described to
    // the player and becomes k_StartFailed.
    if (created != result::k_Ok)
        return created;

    const i32 started = GetApp()->Startup();
    if (started != result::k_Ok)
        return Refuse(plat::Alert::Warning, DescribeFailure(started).c_str());
    g_pUI->SetBackgroundColor(0);
    return result::k_Ok;
}

i32 ShellApp::CreateApp(plat::WindowId hostWindow, const char* name, u32 width, u32 height, u32 depth, bool exclusive)
{
    // The constructor reports through result, which stays k_Ok unless it writes a failure there.
    // The window is kept in m_app either way.
    i32 result = result::k_Ok;
    m_app = std::make_unique<ShellAppWindow>(&result, hostWindow, *this, name, width, height, depth, exclusive);
    return result;
}

void ShellApp::LoadData()
{
    // The launch block may be null here, as there may be no record.
    m_data.Load(GetLaunchBlock());
    // Only the first failure is kept until TellWhatWasNotSaved empties the text. Both callbacks
    // below hold a pointer to this object, so it must outlive any call to them.
    const auto note = [this](std::string_view path, const char* why) {
        if (m_notSaved.empty()) // one message for all files that a press of a key writes
            m_notSaved = std::string(path) + why;
    };
    m_data.GetFiles()->onRefused = [note](std::string_view path) {
        note(path, " is damaged, and no copy of it can be kept. It stays as it is: nothing is saved.");
    };
    g_OnNotSaved = [note](std::string_view path) {
        note(path,
            " cannot be written: the disk is full, or the game's folder is read-only. Nothing is saved until that "
            "changes.");
    };
    ApplyVolume();
    CreateLoadingScreen();
}

void ShellApp::TellWhatWasNotSaved()
{
    // The exchange empties m_notSaved before the message opens, so a failure noted meanwhile
    // starts a new text. The old text lives on as a temporary until Refuse returns.
    if (!m_notSaved.empty())
        Refuse(plat::Alert::Warning, std::exchange(m_notSaved, {}).c_str());
}

void ShellApp::ApplyVolume()
{
    const LaunchBlock* options = GetLaunchBlock();
    // Clamped before the cast, since a negative volume would become a huge unsigned number: -1
    // gives 0 and 9 gives 5.
    if (options != nullptr)
        SetShellVolume(static_cast<u32>(std::clamp(options->shellVolume, 0, 5)));
}

// ---- the run and its end --------------------------------------------------------------------------------------------

i32 ShellApp::Run()
{
    if (GetApp() == nullptr)
        return result::k_Missing;
    // Quitting is tested again after the messages, because they may have asked for it; no frame is
    // then run on the way out.
    do {
        GetApp()->ProcessMessages();
        if (!GetApp()->IsQuitting())
            GetApp()->RunFrame();
    } while (!GetApp()->IsQuitting());

    // No pointer is drawn over what is taken apart from here on.
    if (ozu_Mouse* mouse = g_pUI->GetMouse())
        mouse->Suspend(true);
    return result::k_Ok;
}

// The order matters: the debriefing is left and both saves are made before the player is told what
// failed, and the message comes while the windows still exist. Windows go before the strings are
// freed, and Stop comes last.
i32 ShellApp::Cleanup()
{
    m_music.StopTrack();
    m_music.Speak("");
    LeaveDebriefing(*this);
    m_data.SaveChanges();
    SaveInstantActionPage(*this);
    StopNetwork(*this);
    TellWhatWasNotSaved();
    DeleteLoadingScreen();
    ReleaseWindowImages();
    m_windows.DestroyAllWindows();
    m_data.FreeStrings();
    return Stop();
}

// ---- films ----------------------------------------------------------------------------------------------------------

void ShellApp::PlayMovie(const char* file, i32 width, i32 height, const RECT* box, bool restartMusic)
{
    // Without a box the film is centred on the whole screen, measured by m_width and m_height.
    const RECT screen { 0, 0, static_cast<i32>(m_width), static_cast<i32>(m_height) };
    const RECT& place = box != nullptr ? *box : screen;
    // Shifted, not divided: a film that is larger than its box hangs over evenly.
    const i32 left = place.left + ((place.right - place.left - width) >> 1);
    // A film 800 wide in a box from 0 to 640 gives -160 >> 1 = -80, so it runs from -80 to 720.
    const i32 top = place.top + ((place.bottom - place.top - height) >> 1);
    PlayMovieAt(file, { left, top, left + width, top + height }, restartMusic);
}

void ShellApp::PlayMovieAt(const char* file, const RECT& rect, bool restartMusic)
{
    if (file == nullptr)
        return;
    // The window is shown before it is fetched and may still be missing, in which case the film is
    // dropped.
    m_windows.ShowWindowById(window_id::k_Movie);
    auto* window = static_cast<MovieWindow*>(m_windows.GetWindow(window_id::k_Movie));
    if (window == nullptr)
        return;
    // Set before the film is queued. A false argument does not clear the window's setting, it
    // leaves it as it was.
    if (restartMusic)
        window->SetStopMusic(true);
    window->QueueMovie(file, rect.left, rect.top, rect.right, rect.bottom);
}

// ---- the loading screen ---------------------------------------------------------------------------------------------

void ShellApp::CreateLoadingScreen()
{
    // When there is no loading screen, the text, begin, step and end calls below do nothing, so
    // callers need no check of their own.
    i32 result = result::k_Ok;
    m_pLoadingScreen.reset(Make<LoadingScreen>(&result, ozu_UniqueId(), "loadscrn"));
}

void ShellApp::DeleteLoadingScreen()
{
    if (m_pLoadingScreen == nullptr)
        return;
    // Its end resumes the pointer, which must stay off the screen now.
    if (ozu_Mouse* mouse = g_pUI->GetMouse())
        mouse->Suspend(true);
    m_pLoadingScreen.reset();
}

void ShellApp::SetLoadingText(const char* text)
{
    if (m_pLoadingScreen != nullptr && text != nullptr)
        m_pLoadingScreen->SetText(text);
}

void ShellApp::BeginLoading(i32 steps, bool threaded)
{
    if (m_pLoadingScreen != nullptr)
        m_pLoadingScreen->Begin(steps, threaded);
}

void ShellApp::StepLoading(i32 step)
{
    if (m_pLoadingScreen != nullptr)
        m_pLoadingScreen->Step(step);
}

void ShellApp::EndLoading()
{
    if (m_pLoadingScreen != nullptr)
        m_pLoadingScreen->End();
}

// ---- the picture behind the windows ---------------------------------------------------------------------------------

void ShellApp::ShowBackgroundImage(i32 background)
{
    // The same number picks the slot in m_backgrounds and the asset string that names the picture,
    // so the two must keep the same order.
    if (GetApp() == nullptr || background < 0 || background >= k_Backgrounds)
        return;
    // A reference to the slot, so that the loaded picture is stored there. A load that gives null
    // is tried again on the next call.
    ozu_Image*& image = m_backgrounds[background]; // stays loaded
    if (image == nullptr)
        image = g_pUI->GetImageCache()->Load(m_data.GetAssetString(background));
    g_pUI->SetBackgroundImage(image, 0, 0);
    g_pUI->InvalidateRect(0, 0, g_pUI->GetWidth(), g_pUI->GetHeight());
}

void ShellApp::ReleaseWindowImages()
{
    if (g_pUI == nullptr)
        return;
    // The screen lets go of its picture first, so that it does not hold one that the cache has
    // taken back. Emptied slots make a second call harmless and let ShowBackgroundImage load anew.
    g_pUI->SetBackgroundImage(nullptr, 0, 0);
    for (ozu_Image*& image : m_backgrounds) {
        if (image != nullptr)
            g_pUI->GetImageCache()->Release(image);
        image = nullptr;
    }
}
