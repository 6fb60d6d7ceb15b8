/*
 * Lets the player pick a profile and carries it into the lobby. The chosen record is copied to
 * g_NetLocalProfile, stripped of what belongs to a single game, written and handed to g_pNETFunc
 * before the lobby is entered. The same global finds the last choice again when the window is
 * shown. Each tick handles the network's messages first and the base's buttons after them.
 */
#include "multiplayer/player_select_window.h"

#include "multiplayer/flow.h"
#include "net/net_func.h"

// One step back: to the servers where there are some.
static void LeaveServer()
{
    g_pNETFunc->LeaveServer();
    const NetTransport* transport = g_pNETFunc->GetActiveTransport();
    const bool isInternet = transport != nullptr && transport->GetKind() == NetTransport::k_Internet;
    PushLayer(isInternet ? NetLayer::Server : NetLayer::Connection);
}

PlayerSelectWindow::PlayerSelectWindow(i32* result)
    : RecordSelectWindow(result, "playerselectwindow", "playernamelistbox", "delplayermsgdialogboxwindow", LeaveServer)
{ }

void PlayerSelectWindow::SetParent(ozu_Region* parent)
{
    // The base goes first: with an empty list it opens the editor for a new profile, and there is
    // no row to select below.
    RecordSelectWindow::SetParent(parent);
    if (parent != nullptr && GetList().HasRow(g_NetLocalProfile.GetKeyData()))
        GetList().SelectRecord(g_NetLocalProfile.GetKeyData()); // who has played last
}

void PlayerSelectWindow::Tick()
{
    ReceiveMessages([](const NetMessage&) {});
    if (g_NetState == net_state::k_Idle)
        PushLayer(NetLayer::Connection);
    RecordSelectWindow::Tick();
}

NetPlayerProfile& PlayerSelectWindow::FindOrAddProfile(const NetPlayer& player)
{
    for (const auto& profile : GetList()) {
        if (profile->GetName() == player.GetName())
            return *profile;
    }
    // Only the name was compared, so a player with a listed name gets the stored profile even if
    // his key differs.
    NetPlayerProfile profile(player);
    return GetList().AddOrUpdate(profile);
}

void PlayerSelectWindow::Edit(NetPlayerProfile* profile)
{
    ShowProfile(profile, ProfileMode::Edit);
}

void PlayerSelectWindow::GoOnWith(const NetPlayerProfile& profile)
{
    g_NetLocalProfile = profile;
    g_NetLocalProfile.SetMaxThreat(0); // the game decides, and the machine is chosen there
    g_NetLocalProfile.SetGearThreat(0);
    g_NetLocalProfile.SetVariantName("");
    g_NetLocalProfile.Write();
    g_pNETFunc->SetLocalPlayer(g_NetLocalProfile);
    g_pNETFunc->EnterLobby();
    ShowLobby();
}
