// One session layer among players who do what comes to their minds.
#include "net/window.h"
#include "support/server_test.h"

#include <random>

// Whatever they have left behind, in the end they all sit in one lobby, and he knows it.
TEST_F(ServerTest, APlayerAmongRestlessOnesFindsHisWayBack)
{
    // The sequence of std::minstd_rand is fixed by the standard, so the seed named in the trace
    // brings back the same random numbers after a failure.
    for (u32 seed = 1; seed <= 3; ++seed) {
        SCOPED_TRACE(testing::Message() << "seed " << seed);
        std::minstd_rand random(seed);
        const auto pick = [&](std::size_t count) { return static_cast<u32>(random() % count); };
        auto ana = std::make_unique<Window>("Ana");
        // All seven places start empty. ActAtRandom gets the address of a place, not the peer in
        // it, so it can fill an empty one.
        std::vector<std::unique_ptr<Peer>> peers(7);
        const auto play = [&](u32 ms) {
            const u32 start = plat::NowMs();
            while (plat::NowMs() - start < ms) {
                m_machine.GetClock().Wait(10);
                ana->Step();
                for (const auto& peer : peers) {
                    if (peer)
                        peer->Step();
                }
            }
        };
        // This is null when nobody has the drawn name, "Player 0" to "Player 19". SendChat is
        // given even the null, while cases 7 and 8 test for it first.
        const auto findPlayer = [&] { return ana->FindPlayer("Player " + std::to_string(pick(20))); };
        const auto act = [&] {
            const std::string game = "Game " + std::to_string(pick(3));
            switch (pick(10)) {
            case 0: ana->EnterLobby(); break;
            case 1: (*ana)->CreateGame(MakeGameRecord(game, pick(3))); break;
            case 2:
            case 3:
            case 4:
                if (const NetGame* found = ana->FindGame(game))
                    (*ana)->JoinGame(*found, "");
                break;
            case 5: (*ana)->SendChat(findPlayer(), "hello"); break;
            case 6: (*ana)->SetLocalPlayerState(pick(2) != 0); break;
            case 7:
                if (const NetPlayer* player = findPlayer()) {
                    (*ana)->SetTeamCaptain(*player);
                    (*ana)->SetMuted(*player, pick(2) != 0);
                }
                break;
            case 8:
                if (const NetPlayer* player = findPlayer())
                    (*ana)->KickPlayer(*player);
                break;
            default:
                // One act in ten comes here and one in five of those goes on, so about one in
                // fifty replaces the window. The old one is destroyed first, so that there are
                // never two at once.
                if (pick(5) == 0) {
                    ana.reset();
                    ana = std::make_unique<Window>("Ana");
                }
                ana->EnterLobby();
            }
        };

        constexpr u32 k_LengthMs = 10 * 60 * 1000;
        for (const u32 start = plat::NowMs(); plat::NowMs() - start < k_LengthMs;) {
            if (pick(4) == 0)
                act();
            else
                ActAtRandom(&peers[pick(peers.size())], pick);
            // The pause is 0 to 1999 ms. At 0 nobody is stepped, and two acts follow each other
            // directly.
            play(pick(2000));
        }

        ana->EnterLobby();
        for (auto& peer : peers) {
            if (!peer)
                peer = std::make_unique<Peer>("Late");
            peer->EnterLobby();
        }
        play(60'000);
        EXPECT_TRUE(ana->IsInLobby());
        // Ana and the seven peers, now that the empty places are filled.
        EXPECT_EQ(ana->CountPlayers(), 8u);
        EXPECT_FALSE((*ana)->IsHost() || g_InGameSession);
        EXPECT_EQ((*ana)->GetCurrentSession().GetPlayerCount(), 8);
    }
}
