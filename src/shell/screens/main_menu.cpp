// The main menu's own actions, and the way back to it from anywhere.
#include "kx3shell.h"
#include "shell/controls/credit_box.h"
#include "shell/multiplayer.h"
#include "shell/navigation.h"
#include "shell/screens/actions.h"
#include "shell/screens/campaign.h"
#include "shell/screens/gear_editor.h"
#include "shell/screens/instant_action.h"
#include "shell/screens/launch.h"
#include "shell/screens/squad.h"
#include "shell/shell_app.h"

// Only opens the page. Clearing away what was open, the mode flags and the music are left to the
// callers.
void OpenMainMenu(ShellApp& app)
{
    OpenPage(app, background::k_Menu,
        { window_id::k_Exit, window_id::k_SplashAllSingles, window_id::k_SplashMultiPlayer, window_id::k_SplashOptions,
            window_id::k_SplashCredit });
}

void Action_splash_all_singles(ShellApp& app)
{
    OpenPage(app, background::k_Menu,
        { window_id::k_SplashSinglePlayer, window_id::k_SplashSingleHistorical, window_id::k_SplashInstantAction,
            window_id::k_SplashTraining, window_id::k_SplashBack });
}

void Action_splash_credit(ShellApp& app)
{
    OpenPage(app, background::k_Menu, { window_id::k_CreditBox, window_id::k_CreditBack });
    // The control can only be asked for once the page is open. The text is set before the box
    // starts running.
    if (auto* credits = app.GetWindows().GetControl<CreditBox>(control_id::k_CreditBox_Cb)) {
        credits->SetText("CREDIT", "TXT");
        credits->SetRunning(true);
    }
}

void Action_splash_multi_player(ShellApp& app)
{
    ForgetRestoredMachines(app);
    StartNetwork(app);
    // An empty page takes the old windows away, and clearing the pages leaves none to go back to
    // under the multiplayer front end.
    OpenPage(app, background::k_Menu, {});
    ClearPages();
    EnterNetShell(NetEntry::MainMenu);
    // The flag tells whether the front end is active, see SetNetShellActive. If it is not, the
    // music of the menu plays on.
    if (app.GetFlag(app_flag::k_Multiplayer))
        app.GetMusic().StopTrack();
}

// ---- back to the main menu ------------------------------------------------------------------------------------------

void ResetPagesForMainMenu(ShellApp& app)
{
    // The call is a toggle: without the check it would open the window instead of closing it.
    if (IsEscapeOpen())
        ToggleEscapeWindow(app);
    for (const i32 window : g_OpenWindows)
        app.GetWindows().HideWindowById(window);
    ClearPages();
    CoverBar(app);
    // These globals outlive the pages they describe, so they are put back by hand.
    g_WeaponPageOpen = g_StructurePageOpen = g_PerkFlawPageOpen = false;
    g_PilotSlotMode = 0;
}

static void ClearPageModeFlags(ShellApp& app)
{
    for (const u32 flag : { app_flag::k_InstantAction, app_flag::k_GearEditor, app_flag::k_Multiplayer,
             app_flag::k_Historical, app_flag::k_Training })
        app.SetFlag(flag, false);
}

void Action_MainMenu(ShellApp& app)
{
    LeaveDebriefing(app);
    SaveInstantActionPage(app); // it may lie below the editor
    // Read before ClearPageModeFlags wipes the flag.
    const bool isInGearEditor = app.GetFlag(app_flag::k_GearEditor);
    ResetPagesForMainMenu(app);
    // In multiplayer the front end is left first and the flags fall afterwards. Neither the first
    // page nor the menu music is started on this path; ReturnToMainShell does the like.
    if (app.GetFlag(app_flag::k_Multiplayer)) {
        if (isInGearEditor)
            EnterNetShell(NetEntry::GearEditor);
        LeaveNetShell(NetExit::MainMenu);
        ClearPageModeFlags(app);
        return;
    }
    // The flags go before the first page is shown, so that it does not open under the mode just
    // left.
    ClearPageModeFlags(app);
    app.GetMusic().ChangeTrack(asset::k_MenuMusic);
    ShowFirstPage(app, false);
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
    // Can be called when there is no shell, and then does nothing.
    if (g_pShellApp == nullptr)
        return;
    ShellApp& app = *g_pShellApp;
    ClearPages();
    OpenMainMenu(app);
    app.GetMusic().ChangeTrack(asset::k_MenuMusic);
    app.SetFlag(app_flag::k_Multiplayer, false);

    // Whoever came from a lobby's launch file has left that lobby, too.
    app.SetFlag(app_flag::k_LobbyStart, false);
    if (LaunchRecord* record = app.GetLaunchRecord())
        record->lobbyLaunch = 0;
}
