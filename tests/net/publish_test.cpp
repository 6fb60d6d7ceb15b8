/*
 * Follows two records, the game's rules and a player's profile, from Publish on one machine to the
 * lists of another, over a server.
 */
#include "net/game_setup.h"
#include "net/player_profile.h"
#include "net/window.h"
#include "support/server_test.h"

TEST_F(ServerTest, PublishedRecordsReachTheOthers)
{
    Window ana("Ana");
    // Publish is given no window, so this global must point to Ana's before the first call. It is
    // cleared at the end while she still exists.
    g_pNETFunc = ana.operator->();
    ana.EnterLobby();
    ASSERT_TRUE(PlayUntil(ana, {}, [&] { return ana.IsInLobby(); }));
    nf_GameSetup game;
    game.SetName("Dawn");
    EXPECT_EQ(ana->CreateGame(game), 0);
    Peer ben("Ben");
    ben.JoinGame("Dawn");
    // Ben must know her as Ana first, or finding \"Anna\" later would not prove a change.
    ASSERT_TRUE(PlayUntil(ana, { &ben }, [&] { return ana.IsInGame() && ben.FindPlayer("Ana") != nullptr; }));

    game.SetName("Dusk");
    game.SetScoreLimit(7);
    EXPECT_EQ(game.Publish(), 0);
    NetPlayerProfile profile(ana->GetLocalPlayer());
    profile.SetName("Anna");
    profile.SetMaxThreat(1200);
    profile.SetVariantName("Lynx A");
    EXPECT_EQ(profile.Publish(), 0);
    ASSERT_TRUE(PlayUntil(ana, { &ben }, [&] { return ben.FindPlayer("Anna") != nullptr; }));
    EXPECT_TRUE(PlayUntil(ana, { &ben }, [&] { return ben.GetSessionName() == "Dusk"; }));
    EXPECT_EQ(NetPlayerProfile(NetPlayer(*ben.FindPlayer("Anna"))).GetMaxThreat(), 1200u);

    nf_GameSetup rules; // the current game keeps them all for newcomers
    EXPECT_TRUE(rules.Load(g_CurrentGame.GetPacked()));
    EXPECT_EQ(rules.GetScoreLimit(), 7);
    g_pNETFunc = nullptr;
}
