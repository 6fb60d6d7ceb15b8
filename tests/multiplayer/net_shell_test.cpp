/*
 * Takes the player to a page of the network by calling the session layer, showing the matching
 * page and waiting until the session has caught up. The steps build on each other: Connect opens
 * the network first, EnterLobby connects first, and CreateGame and JoinGame expect to start from
 * the lobby. Await drives both the shell and the invited peers. The tests at the end check these
 * helpers and the fault finder.
 */
#include "multiplayer/net_shell_test.h"

#include "multiplayer/lobby_window.h"
#include "multiplayer/net_shell.h"
#include "multiplayer/player_edit_window.h"
#include "net/game_setup.h"
#include "net/missions.h"
#include "net/net_func.h"
#include "net/net_test.h"
#include "net/player_profile.h"
#include "play/shell_rules.h"
#include "shell/screens/actions.h"
#include "shell/shell_app.h"
#include "ui/ui.h"

Peer& NetShellTest::Invite(std::string name)
{
    // Peers are held by pointer, so a reference handed out stays good when later invitations make
    // the vector grow.
    return *m_peers.emplace_back(std::make_unique<Peer>(std::move(name)));
}

bool NetShellTest::Await(const std::function<bool()>& holds)
{
    constexpr u32 k_LongestMs = 30'000, k_FrameMs = 10;
    // Asks before the first frame, so what holds already costs no time. At 10 ms a round there are
    // at most 3000 rounds. The peers are stepped here and not in Run.
    for (u32 ms = 0; ms < k_LongestMs; ms += k_FrameMs) {
        if (holds())
            return true;
        Run(k_FrameMs);
        for (const auto& peer : m_peers)
            peer->Step();
    }
    return false;
}

void NetShellTest::OpenNetwork()
{
    Open(Action_splash_multi_player);
}

void NetShellTest::Connect()
{
    OpenNetwork();
    g_pNETFunc->Connect(*g_pNETFunc->GetTransports().GetAt(0));
    ASSERT_TRUE(Await([] { return g_NetState == net_state::k_Ready; }));
}

void NetShellTest::EnterLobby(const char* name)
{
    Connect();
    // The name has to be in the profile before the profile is handed over, and that before the
    // lobby is entered.
    g_NetLocalProfile.SetName(name);
    g_pNETFunc->SetLocalPlayer(g_NetLocalProfile);
    g_pNETFunc->EnterLobby();
    ShowLobby();
    ASSERT_TRUE(Await([] { return g_NetState == net_state::k_InSession; }));
    Run(100);
}

nf_GameSetup NetShellTest::MakeSetup(std::string_view name, u32 type)
{
    nf_GameSetup setup;
    setup.SetName(name);
    setup.SetLobby(false);
    setup.SetGameType(type);
    // Types 1 and 2 have no teams; type 0 and those from 3 on have two.
    setup.SetTeamCount(type >= 3 || type == 0 ? 2 : 0);
    if (const NetMission* mission = GetNetMission(0, static_cast<i32>(type)))
        setup.SetMissionCRC(mission->crc);
    return setup;
}

void NetShellTest::CreateGame(const nf_GameSetup& setup)
{
    g_GameSetup = setup;
    g_GameSetup.Write();
    ASSERT_EQ(g_pNETFunc->CreateGame(g_GameSetup), 0);
    ShowLaunchWindow();
    // Coming from a lobby, the state may still be that of the lobby's session, so the flag for a
    // game is asked for as well.
    ASSERT_TRUE(Await([] { return g_InGameSession && g_NetState == net_state::k_InSession; }));
    Run(100);
}

void NetShellTest::JoinGame(const char* name, bool hearsRules)
{
    ToldRows<NetGameList, NetGame> games;
    // Searches anew at each call, since the list changes while frames pass.
    const auto find = [&]() -> const NetGame* {
        const auto it = std::ranges::find_if(games, [&](const auto& game) { return game->GetName() == name; });
        return it != games.end() ? it->get() : nullptr;
    };
    g_pNETFunc->MonitorSessions(true);
    ASSERT_TRUE(Await([&] { return find() != nullptr; }));
    // A copy, so that the game outlasts its row in the list.
    const NetGame game = *find();
    ASSERT_EQ(g_pNETFunc->JoinGame(game, ""), 0);
    g_GameSetup = nf_GameSetup(NetGameRecord(game));
    ShowLaunchWindow();
    ASSERT_TRUE(Await([=] { return g_NetState == net_state::k_InSession && g_pNETFunc->IsNewGame() == hearsRules; }));
    Run(100);
}

// ---- the fixture itself ---------------------------------------------------------------------------------------------

TEST_F(NetShellTest, TwoPlayersMeetInALobbyAndInAGame)
{
    Peer& ben = Invite("Ben");
    ben.EnterLobby();
    EnterLobby("Ana");
    EXPECT_TRUE(Await([&] { return ben.FindPlayer("Ana") != nullptr; }));
    CreateGame(MakeSetup("Dawn"));
    ben.JoinGame("Dawn");
    EXPECT_TRUE(Await([&] { return ben.IsInGame() && ben.FindPlayer("Ana") != nullptr; }));
}

TEST_F(NetShellTest, AGuestMeetsTheHost)
{
    Peer& ben = Invite("Ben");
    ben.CreateGame("Dusk");
    EnterLobby("Ana");
    JoinGame("Dusk");
    EXPECT_TRUE(Await([&] { return ben.FindPlayer("Ana") != nullptr; }));
}

TEST_F(NetShellTest, TheRulesOfTheShellFindWhatIsWrongOnTheNetwork)
{
    Connect();
    Run(100);
    EXPECT_EQ(FindFault(), "");
    g_pUI->AddWindow(&g_pNetShell->GetLobbyWindow());
    EXPECT_EQ(FindFault(), "lobbywindow does not belong to the page");
    // Takes the stray window away again, so that the next fault is found by itself.
    g_pUI->RemoveWindow(g_pNetShell->GetLobbyWindow().GetId());

    ozu_Region& form = g_pNetShell->GetPlayerEditWindow();
    form.Enable(false, true);
    EXPECT_EQ(FindFault(), "nothing on the screen answers");
    // The form is still disabled, yet being hidden is reported first.
    form.HideTree();
    EXPECT_EQ(FindFault(), "playereditwindow is hidden");

    g_pNetShell->HideTop();
    GetApp().SetFlag(app_flag::k_Multiplayer, false);
    EXPECT_EQ(FindFault(), "the player has left the network and is still connected");
}
