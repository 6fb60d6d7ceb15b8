// Players among themselves, from the first lobby to the last game.
#include "support/server_test.h"

#include <algorithm>
#include <functional>
#include <random>

using namespace veln;

namespace {

using Peers = std::vector<std::unique_ptr<Peer>>;

// Until something holds.
bool Play(Peers& peers, const std::function<bool()>& holds)
{
    plat::Clock& clock = plat::Current().GetClock();
    const u32 start = clock.NowMs();
    while (!holds()) {
        if (clock.NowMs() - start > 20'000)
            return false;
        clock.Wait(10);
        for (const auto& peer : peers) {
            if (peer)
                peer->Step();
        }
    }
    return true;
}

// Meets in a lobby, plays a game, loses its host and comes back.
void PlayEvening()
{
    Peers peers;
    for (const char* name : { "Ana", "Ben", "Cleo" }) {
        peers.push_back(std::make_unique<Peer>(name));
        ASSERT_TRUE(peers.back()->IsConnected());
        peers.back()->EnterLobby();
    }
    auto &ana = peers[0], &ben = peers[1], &cleo = peers[2];
    const auto areAll = [&](auto what) {
        return [&, what] { return std::ranges::all_of(peers, [&](const auto& peer) { return !peer || what(*peer); }); };
    };
    ASSERT_TRUE(Play(peers, areAll([](const Peer& peer) { return peer.IsInLobby() && peer.CountPlayers() == 3; })));
    ana->Say("who plays?");
    ASSERT_TRUE(Play(peers, [&] { return !ben->GetLines().empty() && !cleo->GetLines().empty(); }));
    EXPECT_EQ(ben->GetLines().front(), "Ana: who plays?");

    ben->JoinGame("Dawn"); // which Ana is about to make
    cleo->JoinGame("Dawn");
    ana->CreateGame("Dawn");
    ASSERT_TRUE(Play(peers, areAll([](const Peer& peer) { return peer.IsInGame() && peer.CountPlayers() == 3; })));
    EXPECT_TRUE(ana->IsHost());
    ben->SetTeam(2);
    ben->SetReady(true);
    ASSERT_TRUE(Play(peers, [&] { return ana->FindPlayer("Ben")->GetFlags() == (2 | k_IsReady); }));

    ana->Kick("Cleo");
    ASSERT_TRUE(Play(peers, [&] { return cleo->IsInLobby() && ana->CountPlayers() == 2; }));
    ana.reset();
    ASSERT_TRUE(Play(peers, [&] { return ben->IsHost() && ben->CountPlayers() == 1; }));
    ben->EnterLobby();
    ASSERT_TRUE(Play(peers, areAll([](const Peer& peer) { return peer.IsInLobby() && peer.CountPlayers() == 2; })));
}

} // namespace

TEST(Evening, IsTheSameEachTime)
{
    ExpectTheSameEachTime(PlayEvening);
}

// Nobody has started a server: the library does it.
TEST(EveningThreads, IsPlayedOverRealSockets)
{
    PlayOverRealSockets(PlayEvening);
}

// Seven players do what comes to their minds. Whatever they leave behind, in the end they all meet.
TEST_F(ServerTest, RestlessPlayersFindEachOtherAgain)
{
    for (u32 seed = 1; seed <= 3; ++seed) {
        std::minstd_rand random(seed);
        const auto pick = [&](u32 count) { return static_cast<u32>(random() % count); };
        Peers peers(7);
        for (int i = 0; i < 1000; ++i) {
            ActAtRandom(&peers[pick(7)], pick);
            const u32 until = plat::NowMs() + pick(400);
            Play(peers, [&] { return static_cast<i32>(plat::NowMs() - until) >= 0; });
        }
        for (auto& peer : peers) {
            if (!peer)
                peer = std::make_unique<Peer>("Late");
            peer->EnterLobby();
        }
        EXPECT_TRUE(Play(peers,
            [&] {
                return std::ranges::all_of(
                    peers, [](const auto& peer) { return peer->IsInLobby() && peer->CountPlayers() == 7; });
            }))
            << "seed " << seed;
    }
}
