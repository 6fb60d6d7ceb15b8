// How a run begins and ends, and the escape window, which lies over whatever page there is.
#include "core/app/app.h"
#include "kx3shell.h"
#include "shell/navigation.h"
#include "shell/screens/actions.h"
#include "shell/shell_app.h"

#include <algorithm>

static constexpr i32 k_MainMenuBackground = 0;

void StartAction::Execute(ozu_Control*, i32, std::intptr_t returnedFromGame)
{
    if (m_owner == nullptr)
        return;
    m_owner->SetFlag(app_flag::k_EscapeAllowed, true);

    // There is no multiplayer front end yet that could take a lobby's game over: the game finds what it asked for in
    // the launch record.
    if (m_owner->GetFlag(app_flag::k_LobbyStart)) {
        m_owner->GetApp()->RequestQuit();
        return;
    }
    ShellBlock* block = m_owner->GetShellBlock();
    if (returnedFromGame != 0 && block != nullptr)
        block->returnedFromGame = 0;

    m_owner->ShowBackgroundImage(k_MainMenuBackground);
    g_PageStack.push_back(k_MainMenuBackground);
    m_owner->ClearBackground();
    if (block != nullptr && block->playTitleMovie == 1)
        PlayTitle();
    ShowMainMenu();
}

void StartAction::PlayTitle()
{
    const ShellConfig& config = m_owner->GetConfig();
    const bool plays = !config.hasPlayTitleMovie || config.playTitleMovie;
    m_owner->ChangeTrack(asset::k_MenuMusic, !plays); // else the film starts it when it has ended
    if (plays) {
        constexpr RECT k_Page { 0, 0, 640, 480 };
        m_owner->PlayMovie("title.avi", 640, 360, &k_Page, true);
    }
    m_owner->ClearBackground();
    m_owner->GetShellBlock()->playTitleMovie = 0;
}

void StartAction::ShowMainMenu()
{
    g_OpenWindows = { window_id::k_Exit, window_id::k_SplashAllSingles, window_id::k_SplashMultiPlayer,
        window_id::k_SplashOptions, window_id::k_SplashCredit };
    PushShownWindows(*m_owner, g_OpenWindows);
    PushNothingToRestore();
    g_HiddenWindowsStack.push_back(std::nullopt);
}

// ---- the multiplayer front end --------------------------------------------------------------------------------------

void ShellReturnAction::Execute(ozu_Control*, i32 event, std::intptr_t)
{
    if (m_owner == nullptr || event != event::k_Execute)
        return;
    ClearPages();
    HideBlankBar5(*m_owner);
    OpenPage(*m_owner, k_MainMenuBackground,
        { window_id::k_SplashAllSingles, window_id::k_SplashMultiPlayer, window_id::k_SplashOptions,
            window_id::k_SplashCredit, window_id::k_Exit });
    m_owner->ChangeTrack(asset::k_MenuMusic);
}

void SetNetShellActive()
{
    if (g_pShellApp != nullptr)
        g_pShellApp->SetFlag(app_flag::k_Multiplayer, true);
}

void ReturnToMainShell()
{
    if (g_pShellApp == nullptr)
        return;
    ShellReturnAction(g_pShellApp).Execute(nullptr, event::k_Execute, 0);
    g_pShellApp->SetFlag(app_flag::k_Multiplayer, false);
}

// ---- the end --------------------------------------------------------------------------------------------------------

void Action_exit::Execute(ozu_Control*, i32 event, std::intptr_t)
{
    if (m_owner != nullptr && event == event::k_Execute)
        m_owner->GetApp()->RequestQuit();
}

// ---- the escape window ----------------------------------------------------------------------------------------------

void Action_ToggleEscape::Execute(ozu_Control*, i32, std::intptr_t)
{
    if (m_owner == nullptr)
        return;
    if (g_bEscapeOpen) {
        CloseEscapeWindow();
    } else {
        OpenShellWindow(*m_owner, window_id::k_Escape, g_PageStack.empty() ? k_MainMenuBackground : g_PageStack.back());
        g_bEscapeOpen = true;
    }
}

void Action_ToggleEscape::CloseEscapeWindow()
{
    // First the pages that were opened from it.
    const auto showsEscape = [] {
        const auto& shown = g_OpenedWindowsStack.back();
        return !shown || std::find(shown->begin(), shown->end(), window_id::k_Escape) != shown->end();
    };
    Action_back back(m_owner);
    while (!g_OpenedWindowsStack.empty() && !showsEscape())
        back.Execute(nullptr, event::k_Execute, 0);
    back.Execute(nullptr, event::k_Execute, 0);
    g_bEscapeOpen = false;
}

void ShellApp::ToggleEscapeMenu()
{
    Action_ToggleEscape(this).Execute(nullptr, 0, 0);
}
