// Three players, one of them with the session layer, from the first lobby to the game and back.
#include "core/base/run_reset.h"
#include "net/network_api.h"
#include "net/window.h"
#include "support/server_test.h"

namespace {

// The steps build on each other. Ana must see Cleo's flag before she launches, and k_Launch must
// have come back to her before the game connects to the session that her window still holds.
void Launch(Window& ana, Peer& cleo, Network_API& game)
{
    cleo.SetReady(true);
    ASSERT_TRUE(PlayUntil(ana, { &cleo }, [&] { return ana.FindPlayer("Cleo")->HasFlag20(); }));
    EXPECT_EQ(ana->Launch(), 0);
    ASSERT_TRUE(PlayUntil(ana, { &cleo }, [&] { return ana.Count(net_message::k_Launch) == 1; }));
    ASSERT_TRUE(game.ConnectExisting(ana->GetSession(), ana->GetLocalPlayer()));
    game.StoreNSGameSetup(nf_GameSetup(g_CurrentGame));
    // The game has connected to the session by now, so Ana's window can let go of it without
    // ending her part in it.
    ana->ReleaseSession();
    game.StartKeepAliveThread();
}

// There is no session layer, and the next run of the shell puts all state back.
void PlayGame(Peer& cleo)
{
    Peer dora("Dora");
    dora.JoinGame("Dusk");
    const u32 start = plat::NowMs();
    while (cleo.CountPlayers() < 3 && plat::NowMs() - start < 10'000) {
        RunReset::RunAll();
        plat::Current().GetClock().Wait(10);
        cleo.Step();
        dora.Step();
    }
    // Cleo, Dora and the player that the game took over from Ana. A reset that cost the game its
    // connection would show here as two.
    EXPECT_EQ(cleo.CountPlayers(), 3u);
}

void PlayEvening()
{
    RunReset::RunAll();
    // Ana and Ben are held by pointer because both go in mid-evening, Ben for good and Ana while
    // the game runs. Cleo stays from beginning to end.
    auto ana = std::make_unique<Window>("Ana");
    auto ben = std::make_unique<Peer>("Ben");
    Peer cleo("Cleo");
    // Both pointers are read anew at each call, so the helper still works after ben.reset() and
    // with Ana's second window.
    const auto play = [&](const std::function<bool()>& holds) {
        return ben ? PlayUntil(*ana, { ben.get(), &cleo }, holds) : PlayUntil(*ana, { &cleo }, holds);
    };

    ana->EnterLobby();
    ben->EnterLobby();
    cleo.EnterLobby();
    ASSERT_TRUE(play([&] { return ana->CountPlayers() == 3 && ben->CountPlayers() == 3 && cleo.CountPlayers() == 3; }));
    EXPECT_EQ((*ana)->SendChat(nullptr, "who plays?"), 0);
    EXPECT_EQ((*ana)->SendChat(ana->FindPlayer("Cleo"), "you?"), 0);
    ASSERT_TRUE(play([&] { return cleo.GetLines().size() == 2 && !ben->GetLines().empty(); }));
    ben->Say("I do");
    ASSERT_TRUE(play([&] { return ana->GetLines().size() == 3; }));
    EXPECT_THAT(ana->GetLines(), testing::ElementsAre("Ana: who plays?", "Ana: you?", "Ben: I do"));
    EXPECT_EQ(ben->GetLines().size(), 1u) << "the other line was for Cleo alone";

    // A game of two teams, each with its captain.
    EXPECT_EQ((*ana)->CreateGame(MakeGameRecord("Dawn", 2)), 0);
    // Nothing was played between the two calls, so the first creation is still under way and the
    // second is turned down.
    EXPECT_EQ((*ana)->CreateGame(MakeGameRecord("Dawn", 2)), NETFunc::k_NotNow) << "a second click";
    ben->JoinGame("Dawn");
    // Ben has to be in before Cleo joins, as the teams expected below follow the order of arrival:
    // Ana 1, Ben 2, Cleo 1 again.
    ASSERT_TRUE(play([&] { return ben->IsInGame() && ana->IsInGame(); }));
    cleo.JoinGame("Dawn");
    // Reads the flags as Cleo sees them, so a match proves that they have travelled. A player she
    // does not know yet gives 0, which none of the waits accepts.
    const auto flagsOf = [&](const char* name) {
        const veln::PlayerFields* player = cleo.FindPlayer(name);
        return player != nullptr ? player->GetFlags() : 0;
    };
    ASSERT_TRUE(play([&] {
        return flagsOf("Ana") == (1 | veln::k_IsCaptain) && flagsOf("Ben") == (2 | veln::k_IsCaptain)
            && flagsOf("Cleo") == 1;
    })) << flagsOf("Ana")
        << " " << flagsOf("Ben") << " " << flagsOf("Cleo");
    EXPECT_EQ((*ana)->SetTeamCaptain(*ana->FindPlayer("Cleo")), 0);
    ASSERT_TRUE(play([&] { return flagsOf("Ana") == 1 && flagsOf("Cleo") == (1 | veln::k_IsCaptain); }));
    EXPECT_EQ((*ana)->KickPlayer(*ana->FindPlayer("Cleo")), 0);
    ASSERT_TRUE(play([&] { return cleo.IsInLobby() && ana->CountPlayers() == 2; }));

    // In Ben's game Ana is a guest, until he is gone.
    ana->EnterLobby();
    ben->CreateGame("Dusk");
    // The wait also guards the next lines, which dereference what FindGame returns.
    ASSERT_TRUE(play([&] { return ana->IsInLobby() && ana->FindGame("Dusk") != nullptr; }));
    EXPECT_EQ((*ana)->JoinGame(*ana->FindGame("Dusk"), "any"), NETFunc::k_WrongPassword);
    EXPECT_EQ((*ana)->JoinGame(*ana->FindGame("Dusk"), ""), 0);
    ASSERT_TRUE(play([&] { return ana->IsInGame() && (*ana)->IsNewGame(); }));
    EXPECT_FALSE((*ana)->IsHost());
    ben.reset();
    ASSERT_TRUE(play([&] { return ana->Count(net_message::k_IsHostNow) == 1; }));
    EXPECT_TRUE((*ana)->IsHost());
    cleo.JoinGame("Dusk");
    ASSERT_TRUE(play([&] { return ana->CountPlayers() == 2; }));

    Network_API game;
    Launch(*ana, cleo, game);
    // Ana's window must be gone before PlayGame, which resets the state on every turn. The
    // connection lives on in the game object.
    ana.reset();
    PlayGame(cleo);
    game.StopKeepAliveThread();
    ana = std::make_unique<Window>("Ana");
    // The new window takes over the game's connection, so the game may disconnect only after this
    // call.
    EXPECT_EQ((*ana)->Resume(game.GetDP(), &game.GetNSPlayerStats(), false, "Ana"), 0);
    game.Disconnect();
    plat::Current().GetClock().Wait(100);
    (*ana)->StopPump();
    ana->EnterLobby();
    cleo.EnterLobby();
    ASSERT_TRUE(play([&] { return ana->IsInLobby() && ana->CountPlayers() == 2 && cleo.CountPlayers() == 2; }));
    EXPECT_EQ(ana->FindPlayer("Ana")->GetId(), (*ana)->GetLocalPlayer().GetId());
}

} // namespace

TEST(NetEvening, IsTheSameEachTime)
{
    ExpectTheSameEachTime(PlayEvening);
}

TEST(NetEveningThreads, IsPlayedOverRealSockets)
{
    PlayOverRealSockets(PlayEvening);
}
