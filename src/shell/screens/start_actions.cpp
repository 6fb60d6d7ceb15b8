// How a run begins and ends, and the escape window, which lies over whatever page there is.
#include "bindings/bindings_manager.h"
#include "controls/drop_down.h"
#include "core/base/run_reset.h"
#include "kx3shell.h"
#include "shell/controls/shell_list_box.h"
#include "shell/multiplayer.h"
#include "shell/navigation.h"
#include "shell/screens/actions.h"
#include "shell/screens/bindings_page.h"
#include "shell/screens/game_start.h"
#include "shell/shell_app.h"
#include "ui/app.h"
#include "ui/control.h"
#include "ui/ui.h"
#include "ui/window.h"

#include <algorithm>
#include <utility>

static void PlayTitle(ShellApp& app)
{
    const ShellConfig& config = app.GetConfig();
    const bool plays = !config.hasPlayTitleMovie || config.playTitleMovie;
    app.GetMusic().ChangeTrack(asset::k_MenuMusic, !plays); // else the film starts it when it has ended
    if (plays) {
        constexpr RECT k_Page { 0, 0, 640, 480 };
        app.PlayMovie("title.avi", 640, 360, &k_Page, true);
    }
    app.GetShellBlock()->playTitleMovie = 0;
}

void ShowFirstPage(ShellApp& app, bool returnedFromGame)
{
    app.SetFlag(app_flag::k_EscapeAllowed, true);

    if (app.GetFlag(app_flag::k_LobbyStart)) {
        if (returnedFromGame) { // the lobby that sent the player here awaits him
            app.GetApp()->RequestQuit();
            return;
        }
        StartNetwork(app);
        EnterNetShell(NetEntry::LaunchFile);
        return;
    }
    ShellBlock* block = app.GetShellBlock();
    if (returnedFromGame && block != nullptr) {
        OpenDebriefing(app);
        return;
    }

    app.ShowBackgroundImage(background::k_Menu);
    if (block != nullptr && block->playTitleMovie == 1)
        PlayTitle(app);
    g_OpenWindows = { window_id::k_Exit, window_id::k_SplashAllSingles, window_id::k_SplashMultiPlayer,
        window_id::k_SplashOptions, window_id::k_SplashCredit };
    TakeStep(app, { background::k_Menu, g_OpenWindows, {}, {} });
}

void Action_exit(ShellApp& app)
{
    app.GetApp()->RequestQuit();
}

// ---- the multiplayer front end --------------------------------------------------------------------------------------

void SetNetShellActive()
{
    if (g_pShellApp != nullptr)
        g_pShellApp->SetFlag(app_flag::k_Multiplayer, true);
}

// Nothing is left of the pages before it.
void ReturnToMainShell()
{
    if (g_pShellApp == nullptr)
        return;
    ShellApp& app = *g_pShellApp;
    ClearPages();
    OpenPage(app, background::k_Menu,
        { window_id::k_SplashAllSingles, window_id::k_SplashMultiPlayer, window_id::k_SplashOptions,
            window_id::k_SplashCredit, window_id::k_Exit });
    app.GetMusic().ChangeTrack(asset::k_MenuMusic);
    app.SetFlag(app_flag::k_Multiplayer, false);

    // Whoever came from a lobby's launch file has left that lobby, too.
    app.SetFlag(app_flag::k_LobbyStart, false);
    if (LaunchRecord* record = app.GetLaunchRecord())
        record->lobbyLaunch = 0;
}

// ---- the escape window ----------------------------------------------------------------------------------------------

static bool ShowsEscape(const PageStep& step)
{
    return std::ranges::find(step.shown, window_id::k_Escape) != step.shown.end();
}

bool IsEscapeOpen()
{
    return std::ranges::any_of(g_Pages, ShowsEscape);
}

static ozu_Control* g_pWaitingForKeys = nullptr; // had them when the escape window came

static const RunReset k_Reset { [] { g_pWaitingForKeys = nullptr; } };

// Somebody may be in the middle of a line.
static void GiveKeysBack()
{
    ozu_Control* control = std::exchange(g_pWaitingForKeys, nullptr);
    const ozu_Window* window = IsLive(control) ? control->GetOwnerWindow() : nullptr;
    if (window != nullptr && g_pUI->FindChild(window->GetId()) != nullptr && !control->IsHidden())
        control->TakeFocus();
}

void ToggleEscapeWindow(ShellApp& app)
{
    if (!IsEscapeOpen()) {
        if (g_pEngagedControl != nullptr)
            g_pEngagedControl->CancelPress(); // what it would do belongs to the page behind
        g_pWaitingForKeys = g_pFocusControl;
        OpenShellWindow(app, window_id::k_Escape);
        return;
    }
    // While the controls wait for an input, the player calls only that off.
    if (app.GetWindows().IsWindowShown(window_id::k_BindingsConfigWindow) && GetBindingsList(app)->IsCapturing()) {
        StopCapture(app);
        return;
    }
    // First the pages that were opened from it.
    while (!ShowsEscape(g_Pages.back()))
        Action_back(app);
    app.GetData().GetBindings()->ClearBindingList(); // what was changed there and not accepted
    Action_back(app);
    GiveKeysBack();
    app.ApplyVolume(); // the sound window may have been open, with another one tried out
}

void PressEscape(ShellApp& app)
{
    if (app.GetWindows().IsWindowShown(g_OpenPopupWindowId))
        ClosePopup(app);
    else if (!ozu_DropDown::CloseOpenOne())
        ToggleEscapeWindow(app);
}
