#include "multiplayer/game_select_window.h"

#include "multiplayer/flow.h"
#include "multiplayer/game_kinds.h"
#include "net/missions.h"
#include "net/net_func.h"

GameSelectWindow::GameSelectWindow(i32* result)
    : RecordSelectWindow(
        result, "gameselectwindow", "gamenamelistbox", "delgamemsgdialogboxwindow", [] { PushLayer(NetLayer::Lobby); })
{
    Add<ozu_Static>(result, "gamenamestatictext");
}

void GameSelectWindow::Tick()
{
    ReceiveMessages([](const NetMessage& message) {
        if (message.GetType() == net_message::k_InLobby)
            NoteLobbyEntered(message);
    });
    if (g_NetState == net_state::k_Idle)
        PushLayer(NetLayer::Connection);
    else if (g_NetState == net_state::k_Ready)
        PushLayer(NetLayer::PlayerSelect);
    RecordSelectWindow::Tick();
}

nf_GameSetup& GameSelectWindow::FindOrAddGame(const NetSession& session)
{
    for (const auto& game : GetList()) {
        if (game->GetName() == session.GetName())
            return *game;
    }
    nf_GameSetup added { NetGameRecord(NetGame(session)) };
    added.SetGameType(k_UsualGameType); // no duel: the session may have room for more than two
    added.SetLobby(false);              // the session is one until its rules are settled
    return GetList().AddOrUpdate(added);
}

void GameSelectWindow::Edit(nf_GameSetup* setup)
{
    ShowRules(setup);
}

// Not when this machine lacks its mission: another one can be chosen in its rules.
bool GameSelectWindow::CanGoOnWith(const nf_GameSetup& setup) const
{
    return g_NetState == net_state::k_InSession
        && FindNetMissionByCrc(setup.GetMissionCRC(), static_cast<i32>(setup.GetGameType())) >= 0;
}

void GameSelectWindow::GoOnWith(const nf_GameSetup& setup)
{
    g_GameSetup = setup;
    g_GameSetup.SetMissionCRC(g_GameSetup.GetMissionCRC()); // as this machine has it now
    g_GameSetup.Write();

    g_NetLocalProfile.SetMaxThreat(static_cast<u32>(g_GameSetup.GetMaxPlayerThreat()));
    g_NetLocalProfile.SetGearThreat(0);
    g_pNETFunc->SetLocalPlayer(g_NetLocalProfile);
    if (!g_GameSetup.GetMissionName().empty() && g_pNETFunc->CreateGame(g_GameSetup) == 0)
        ShowLaunchWindow();
}
