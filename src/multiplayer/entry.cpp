// The way into the multiplayer front end and out of it.
#include "core/base/debug_log.h"
#include "multiplayer/game_select_window.h"
#include "multiplayer/gear_lab.h"
#include "multiplayer/hand_off.h"
#include "multiplayer/launch_create_window.h"
#include "multiplayer/lobby_window.h"
#include "multiplayer/net_shell.h"
#include "net/game_setup.h"
#include "net/net_func.h"
#include "net/player_profile.h"
#include "shell/multiplayer.h"
#include "shell/screens/actions.h"
#include "shell/shell_app.h"
#include "ui/ui.h"

// Does nothing when the front end is already there. The order is fixed: the session of a finished
// game first, then g_pNETFunc, then the shell that works with it. When the shell fails, g_pNETFunc
// goes too, and EnterNetShell and LeaveNetShell check g_pNetShell for this case.
void StartNetwork(ShellApp& app)
{
    if (g_pNetShell != nullptr)
        return;
    TakeBackSession(app);
    // TakeBackSession may have made one that holds the resumed session; a second one must not
    // replace it.
    if (g_pNETFunc == nullptr)
        CreateNETFunc();
    i32 result = result::k_Ok;
    if (Make<NetShell>(&result, app) == nullptr) {
        DebugLog("The multiplayer front end cannot be built: result %d", result);
        DestroyNETFunc();
    }
}

void StopNetwork(ShellApp& app)
{
    delete g_pNetShell;
    DestroyNETFunc();
    // After a launch request the game still needs the kept session; otherwise it ends here.
    if (!app.IsLaunchRequested())
        EndKeptSession();
}

// ---- in -------------------------------------------------------------------------------------------------------------

static void MeetFromLaunchFile(const std::string& file)
{
    if (g_pNETFunc->Thaw(file.c_str()) != 0) {
        CloseProgram();
        return;
    }
    if (g_pNETFunc->IsHost()) {
        PushLayer(NetLayer::Launch);
        SettleRules();
    } else {
        // For a guest the rules are not settled yet, and this mark says so.
        g_GameSetup.SetLobby(true);
        ShowLaunchWindow();
    }
}

static void ReturnToLobby()
{
    // Found by the player's name and copied, then given back to the session before the game is
    // left.
    g_NetLocalProfile = FindOrAddProfile(g_pNETFunc->GetLocalPlayer());
    g_pNETFunc->SetLocalPlayer(g_NetLocalProfile);
    g_pNETFunc->LeaveGame();
    PushLayer(NetLayer::Lobby);
    g_pNetShell->GetLobbyWindow().Forget();
    g_pNetShell->GetLobbyWindow().WaitForLobby();
}

static void ReturnFromGame()
{
    g_pNETFunc->StopPump();
    if (g_NetState == net_state::k_Idle) // the connection was lost meanwhile
        PushLayer(NetLayer::Connection);
    else
        ReturnToLobby();
    // Comes after the page, because a change of page takes off whatever lies over it.
    ShowStatistics(static_cast<i32>(g_GameSetup.GetGameType()));
}

// While the player is in the gear editor his page is off the screen, but its window stays a hidden part of it: that
// one serves the session.

static NetWindow& GetServingWindow()
{
    if (g_pNetShell->IsOn(NetLayer::Launch))
        return g_pNetShell->GetLaunchWindow();
    return g_pNetShell->GetLobbyWindow();
}

static void GoToGearEditor(ShellApp& app)
{
    // Checked before anything is hidden, so that a missing machine leaves the page as it is.
    if (!FindNetVehicle(app))
        return;
    NetWindow& window = GetServingWindow();
    g_pNetShell->GetCurrent()->Hide();
    window.HideTree();
    EditNetVehicle(app);
    // Added by itself, since the page to which it belongs is hidden now.
    g_pUI->AddWindow(&window);
}

static void ReturnFromGearEditor(ShellApp& app)
{
    // The edited machine has to be in the profile before the profile goes to the others.
    TakeNetVehicle(app);
    PublishLocalPlayer();
    NetWindow& window = GetServingWindow();
    // Undoes the AddWindow of GoToGearEditor before the page comes back with this window in it.
    g_pUI->RemoveWindow(window.GetId());
    window.ShowTree();
    g_pNetShell->GetCurrent()->Show();
    if (g_pNetShell->IsOn(NetLayer::Launch))
        g_pNetShell->GetLaunchWindow().Prepare();
    else
        g_pNetShell->GetLobbyWindow().Prepare();
}

void EnterNetShell(NetEntry from)
{
    ShellApp& app = *g_pShellApp;
    if (g_pNetShell == nullptr) {
        from == NetEntry::LaunchFile ? CloseProgram() : ReturnToMainShell();
        return;
    }
    // The hum was not stopped and the page not dropped on the way to the editor, so neither is
    // started anew.
    if (from == NetEntry::GearEditor) {
        ReturnFromGearEditor(app);
        return;
    }
    SetNetShellActive();
    switch (from) {
    case NetEntry::LaunchFile: MeetFromLaunchFile(app.GetLobbyFilePath()); break;
    case NetEntry::AfterGame: ReturnFromGame(); break;
    default: PushLayer(NetLayer::Connection);
    }
    g_pNetShell->PlayHum(true);
}

// ---- out ------------------------------------------------------------------------------------------------------------

static void GoToMainMenu()
{
    g_pNETFunc->Close();
    g_pNETFunc->WaitUntilIdle();
    g_pNetShell->HideTop();
    ReturnToMainShell();
}

void LeaveNetShell(NetExit to)
{
    if (g_pNetShell == nullptr)
        return;
    ShellApp& app = *g_pShellApp;
    if (to == NetExit::GearEditor) {
        GoToGearEditor(app);
        return;
    }
    g_pNetShell->PlayHum(false);
    if (to == NetExit::Game) {
        g_pNetShell->HideTop();
        // On success the session has left g_pNETFunc, so GoToMainMenu, which closes it, is reached
        // only after a failure or when the player goes to the menu.
        if (HandOffToNetworkAPI(app))
            return;
    }
    GoToMainMenu();
    if (to == NetExit::Game)
        plat::Current().GetWindows().Ask(
            g_pUI->GetWindow(), plat::Alert::Warning, "Ironvale", "The game cannot start.", false);
}
