// Whole games of every kind: from the lobby into one, back, and into the next one.
#include "core/base/text.h"
#include "multiplayer/game_select_window.h"
#include "multiplayer/lists/net_lists.h"
#include "multiplayer/net_shell.h"
#include "multiplayer/net_shell_test.h"
#include "net/net_func.h"
#include "shell/shell_app.h"

#include <set>

// Plays a session from the lobby into a game and back, once with the local player as host and once
// as guest, while Ben is a peer steered directly by the test. HostGame and FollowHost each end
// when the shell has gone and the launch record has been checked. ReturnToLobby must come between
// two games, because it brings the shell back and clears the statistics page. The parameter is the
// type of the first game.
class WholeGameTest : public NetShellTest, public testing::WithParamInterface<u32>
{
protected:
    static constexpr u32 k_Duel = 0, k_Alone = 1, k_Beacons = 2, k_Teams = 3, k_Flags = 4, k_Types = 5;

    static bool IsPlaying() { return g_pShellApp == nullptr; } // the shell has ended for the game
    // In these types the host's launch waits until the others are ready; in the rest it starts at
    // once.
    static bool StartsTogether(u32 type) { return type == k_Duel || type == k_Teams; }
    static bool HasTeamPaint(u32 type) { return type == k_Teams || type == k_Flags; }
    // Adding 3 and wrapping at 5 never gives the same type again: 0 leads to 3, 1 to 4, 2 to 0, 3
    // to 1 and 4 to 2.
    static u32 GetOtherType() { return (GetParam() + 3) % k_Types; }

    void HostGame(Peer& ben, const char* name, u32 type)
    {
        SCOPED_TRACE(name);
        nf_GameSetup game = MakeSetup(name, type);
        // The setup goes straight into the window's list, so that the script can pick it there by
        // its name.
        g_pNetShell->GetGameSelectWindow().GetList().AddOrUpdate(game);
        Play(FormatText("click lobbywindow.createbutton\n"
                        "doubleclick gameselectwindow.gamenamelistbox \"%s\"\n"
                        "until hidden entergamedialogboxwindow 9000\n"
                        "click launchcreatewindow.cammodropdown \"Moss\"",
            name));
        ben.JoinGame(name);
        ASSERT_TRUE(Await([&] { return ben.GetSessionName() == name && g_pNETFunc->GetTeams().GetCount() == 2; }));
        Run(100);
        Play("click launchcreatewindow.okbutton");
        if (StartsTogether(type)) {
            // A whole second passes with Ben not ready, and the shell must still be there.
            Run(1000);
            EXPECT_FALSE(IsPlaying()) << "Ben is not ready";
            ben.SetReady(true);
        }
        EXPECT_TRUE(Await(IsPlaying));
        ExpectRecord(type, 1, "moss.pnt");
        EXPECT_EQ(m_record.launch.net.captain, type != k_Alone && type != k_Beacons);
    }

    void OpenGame(Peer& ben, const char* name, u32 type)
    {
        ben.CreateGame(name);
        ASSERT_TRUE(Await([&] { return ben.IsInGame() && ben.GetSessionName() == name; }));
        nf_GameSetup game = MakeSetup(name, type);
        game.SetCammoFile(1, "salt.pnt");
        // The paint must be set before Write, and Write must come before GetPacked, whose bytes
        // Ben hands on.
        game.Write();
        ben.SetGame(game.GetBlock(), game.GetPacked());
        // The comparison gives team 1 when the game has teams, and otherwise 0.
        ben.SetTeam(game.GetTeamCount() != 0);
    }

    void JoinGame(const char* name)
    {
        Play(FormatText("until shown lobbywindow.gameslistbox \"%s\" 3000\n"
                        "click lobbywindow.gameslistbox \"%s\"\n"
                        "click lobbywindow.joinbutton",
            name, name));
        // Clicking join only begins it; the session and both teams must have arrived before the
        // next click.
        ASSERT_TRUE(Await([] { return g_pNETFunc->IsNewGame() && g_pNETFunc->GetTeams().GetCount() == 2; }));
        Run(100);
    }

    void FollowHost(Peer& ben, const char* name, u32 type)
    {
        SCOPED_TRACE(name);
        OpenGame(ben, name, type);
        JoinGame(name);
        Play(R"(
            click launchcreatewindow.okbutton
            expect disabled launchcreatewindow.okbutton
            click launchcreatewindow.setupbutton
        )");
        Run(1000);
        EXPECT_FALSE(IsPlaying()) << "Ben has not launched it";
        ben.Launch();
        EXPECT_TRUE(Await(IsPlaying));
        ExpectGuestRecord(type);
    }

    void ExpectGuestRecord(u32 type)
    {
        const bool isAlone = type == k_Alone || type == k_Beacons;
        // Ben gave "salt.pnt" to team index 1. Indexes start at 0, so this is the guest's team 2,
        // and his paint follows the team only in the types that have team paint.
        ExpectRecord(type, isAlone ? 1 : 2, HasTeamPaint(type) ? "salt.pnt" : "steel.pnt");
    }

    void ExpectRecord(u32 type, u32 team, const char* paint)
    {
        constexpr i32 k_Modes[] = { 6, 1, 2, 5, 3 }; // as the game numbers the types
        const MultiplayerLaunch& game = m_record.launch.net;
        EXPECT_EQ(game.netMode, k_Modes[type]);
        EXPECT_EQ(game.netTeam, team);
        // Compared as a set, so neither the order of the seats nor repeated entries matter.
        EXPECT_EQ(std::set<std::string>(std::begin(game.players), std::end(game.players)),
            (std::set<std::string> { "", "Ana", "Ben" }));
        EXPECT_STREQ(game.netVehicle.playerInfo, paint);
        EXPECT_GT(game.netVehicle.nWeapons, 0u);
        EXPECT_STRNE(m_record.launch.mission, "");
    }

    void ReturnToLobby()
    {
        // No shell runs while a game is on, so it has to be there again before the script can use
        // its windows.
        GetApp();
        Play(R"(
            until shown playerstatswindow 1000
            click playerstatswindow.okbutton
            until shown joinlobbydialogboxwindow 1000
            until hidden joinlobbydialogboxwindow 15000
        )");
    }
};

// Range leaves out its end, so this gives 0 to 4, one for each type. It must grow together with
// k_Types.
INSTANTIATE_TEST_SUITE_P(Types, WholeGameTest, testing::Range(0u, 5u));

TEST_P(WholeGameTest, TheHostPlaysAgainAtOnce)
{
    Peer& ben = Invite("Ben");
    EnterLobby("Ana");
    HostGame(ben, "Dawn", GetParam());

    Peer& cara = Invite("Cara");
    cara.JoinGame("Dawn");
    // Cara can enter a running game only in the types that do not start together.
    EXPECT_EQ(Await([&] { return cara.IsInGame(); }), !StartsTogether(GetParam())) << "while it runs";
    // Ben leaves the old game here, so that he is free to join the next one.
    ben.EnterLobby();
    ReturnToLobby();
    HostGame(ben, "Dusk", GetOtherType());
}

TEST_P(WholeGameTest, AGuestPlaysAgainAtOnce)
{
    Peer& ben = Invite("Ben");
    EnterLobby("Ana");
    FollowHost(ben, "Dawn", GetParam());
    ReturnToLobby();
    FollowHost(ben, "Dusk", GetOtherType());
}

TEST_F(WholeGameTest, AGuestComesLate)
{
    Peer& ben = Invite("Ben");
    EnterLobby("Ana");
    // GetParam may not be used in a TEST_F, so this one names its type itself.
    OpenGame(ben, "Dawn", k_Flags);
    // Ben launches before the guest joins, so the guest's OK alone must be enough to get into the
    // running game.
    ben.Launch();
    JoinGame("Dawn");
    Play("click launchcreatewindow.okbutton");
    EXPECT_TRUE(Await(IsPlaying));
    ExpectGuestRecord(k_Flags);
}
