// What the game server costs with a full house: a step every 10 ms.
#include "net/dp/frames.h"
#include "platform/headless/headless_machine.h"
#include "play/peer.h"
#include "server/game_server.h"

#include <benchmark/benchmark.h>

#include <ctime>
#include <filesystem>
#include <fstream>
#include <random>

namespace {

constexpr u32 k_StepMs = 10;
// Mean times in milliseconds for one player. At 10 ms a step that is a chance of 1 in 2,000 to
// speak and 1 in 6,000 to move.
constexpr u32 k_SpeaksEvery = 20'000, k_MovesEvery = 60'000;

// Of this thread, in seconds: other programs don't count.
double GetProcessorTime()
{
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + 1e-9 * static_cast<double>(time.tv_nsec);
}

// Players who chat, and wander between lobbies and games.
class House
{
public:
    explicit House(std::size_t players)
        : m_ticker(m_machine.GetClock().Every(1, [this] { m_server.Step(plat::NowMs()); }))
    {
        for (std::size_t i = 0; i < players; ++i) {
            m_peers.push_back(std::make_unique<Peer>("Player " + std::to_string(i)));
            // Comes after the player is in the list, because Move reckons the number of games from
            // its size.
            Move(*m_peers.back());
        }
        // From here on only Step drives the server, so none of its work escapes the measurement.
        m_ticker->Pause();
        // 6,000 steps before anything is timed, in which a player moves once on average, so the
        // house is well mixed.
        for (u32 ms = 0; ms < k_MovesEvery; ms += k_StepMs)
            Step();
    }
    ~House()
    {
        m_peers.clear();
        m_ticker.reset();
    }

    // Returns what the server took of it, in seconds.
    double Step()
    {
        m_machine.GetClock().Wait(k_StepMs);
        for (const auto& peer : m_peers) {
            peer->Step();
            if (m_random() % (k_SpeaksEvery / k_StepMs) == 0)
                peer->Say("Does anybody know where the others went after the last game?");
            if (m_random() % (k_MovesEvery / k_StepMs) == 0)
                Move(*peer);
        }
        // Only the server's step lies between the two readings; what the players do above is not
        // counted.
        const double start = GetProcessorTime();
        m_server.Step(plat::NowMs());
        return GetProcessorTime() - start;
    }

private:
    static plat::HeadlessMachine& MakeMachine()
    {
        const auto folder = std::filesystem::temp_directory_path() / "kx3bench-server";
        std::filesystem::create_directories(folder / "veln");
        std::ofstream(folder / "veln/lan.txt") << "lan Local network\n127.0.0.1 This machine\n";
        auto machine = std::make_unique<plat::HeadlessMachine>(plat::HeadlessMachine::Options { .root = folder });
        // Taken before the ownership moves to Install, since the pointer is empty afterwards.
        plat::HeadlessMachine& result = *machine;
        plat::Install(std::move(machine));
        return result;
    }

    void Move(Peer& peer)
    {
        // About one name for 16 players: 200 of them share Game 0 to Game 12. The 1 added keeps
        // the divisor above zero in a small house.
        const std::string game = "Game " + std::to_string(m_random() % (m_peers.size() / 16 + 1));
        // Of eight draws one opens a game, three join one and four go to the lobby.
        switch (m_random() % 8) {
        case 0: peer.CreateGame(game); break;
        case 1:
        case 2:
        case 3: peer.JoinGame(game); break;
        default: peer.EnterLobby(); break;
        }
    }

    // The first member, as the server's network and the ticker's clock come from it.
    plat::HeadlessMachine& m_machine = MakeMachine();
    veln::GameServer m_server { m_machine.GetNetwork().Listen(veln::k_DefaultPort, false) };
    std::unique_ptr<plat::Ticker> m_ticker; // while they come in
    std::vector<std::unique_ptr<Peer>> m_peers;
    // Starts from its default seed, so each run draws the same numbers.
    std::minstd_rand m_random;
};

void Step(benchmark::State& state)
{
    House house(static_cast<std::size_t>(state.range(0)));
    // Reports the server's share alone as the time of the pass.
    for (auto _ : state)
        state.SetIterationTime(house.Step());
}
// The 2,000 passes are fixed and cover 20 seconds of the house's time, whatever the number of
// players.
BENCHMARK(Step)
    ->Name("server/step")
    ->Arg(200)
    ->Arg(1000)
    ->Arg(2000)
    ->Arg(5000)
    ->Iterations(2000)
    ->UseManualTime()
    ->Unit(benchmark::kMicrosecond);

} // namespace
