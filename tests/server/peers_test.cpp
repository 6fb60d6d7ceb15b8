// Players among themselves, from the first lobby to the last game.
#include "core/base/text.h"
#include "net/dp/transport_file.h"
#include "platform/sockets.h"
#include "support/sample_game.h"
#include "support/server_test.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <functional>
#include <random>

#include <signal.h>

using namespace veln;

namespace {

using Peers = std::vector<std::unique_ptr<Peer>>;

// Until something holds.
bool Play(Peers& peers, const std::function<bool()>& holds)
{
    plat::Clock& clock = plat::Current().GetClock();
    const u32 start = clock.NowMs();
    // The condition is asked before the first step, so one that already holds costs no time.
    // Whoever calls this must look at the result: false means that it still did not hold after
    // twenty seconds.
    while (!holds()) {
        // Unsigned subtraction gives the right span even when the millisecond counter wraps
        // between the two readings.
        if (clock.NowMs() - start > 20'000)
            return false;
        clock.Wait(10);
        for (const auto& peer : peers) {
            // A slot may be empty, as Ana's is once she has left.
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
    // These are references to the slots, not to the peers. They stay good because the vector
    // neither grows nor shrinks from here on, and ana.reset() merely empties the first slot.
    auto &ana = peers[0], &ben = peers[1], &cleo = peers[2];
    const auto areAll = [&](auto what) {
        // The check is copied into the returned function, which outlives the call that made it. An
        // empty slot counts as content, so after Ana has gone the same question is put to the
        // other two.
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
    // The whole value is compared: team 2 together with the ready bit, and nothing else set.
    ASSERT_TRUE(Play(peers, [&] { return ana->FindPlayer("Ben")->GetFlags() == (2 | k_IsReady); }));

    ana->Kick("Cleo");
    ASSERT_TRUE(Play(peers, [&] { return cleo->IsInLobby() && ana->CountPlayers() == 2; }));
    ana.reset();
    // Cleo is in the lobby and Ana is gone, so Ben is the only one left to become host, with a
    // count of 1.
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

// ---- who starts a server, and where ---------------------------------------------------------------------------------

static u16 GetLocalPort()
{
    // The file must be there, must parse and must name a server, since nothing is checked here. It
    // is called from within PlayOverRealSockets only.
    return ParseTransportFile(*plat::Current().GetFiles().ReadText("veln/lan.txt"))->servers[0].address.port;
}

static void WriteTransport(const std::string& text)
{
    plat::Current().GetFiles().Replace("veln/other.txt", AsBytes(text));
}

// The one that a player has started by connecting.
static void EndStartedServer()
{
    using namespace std::string_literals;
    // Linux ends each argument in cmdline with a zero byte. The zero before the number keeps port
    // 5000 from matching 15000, and the one after it closes the last argument. The s suffix is
    // needed because a plain literal would end at its first zero.
    const std::string arguments = "\0--detach\0--port\0"s + std::to_string(GetLocalPort()) + '\0';
    for (const auto& process : std::filesystem::directory_iterator("/proc")) {
        std::ifstream file(process.path() / "cmdline");
        // Entries that are no processes yield text that does not match, so the name is turned into
        // a number only for a process.
        if (std::string(std::istreambuf_iterator(file), {}).ends_with(arguments))
            kill(std::stoi(process.path().filename()), SIGTERM);
    }
}

TEST(ServerThreads, OneWithAccountsIsStartedByNobodyElse)
{
    PlayOverRealSockets([] {
        const std::string address = "127.0.0.1:" + std::to_string(GetLocalPort());
        WriteTransport("internet Internet\n" + address + " 5f0c2a7b9d3e4f108c6b7a5d4e3f2a1b Harbour\n");
        EXPECT_FALSE(Peer("Ana", "veln/other.txt").IsConnected());
        // Listening on the port works only if nobody holds it, which shows that the failed
        // connection left no server behind.
        EXPECT_NE(plat::Current().GetNetwork().Listen(GetLocalPort(), false), nullptr) << "its place is free";
    });
}

TEST(ServerThreads, ALocalGameIsOpenedToTheNetworkWhileItRuns)
{
    if (plat::Sockets::GetOwnAddress() == "127.0.0.1")
        GTEST_SKIP() << "There is no network";
    PlayOverRealSockets([] {
        Peers peers;
        peers.push_back(std::make_unique<Peer>("Ana"));
        peers.back()->CreateLobby("Ana's");
        ASSERT_TRUE(Play(peers, [&] { return peers[0]->IsInLobby(); }));

        const std::string server
            = GetBuildFolder().string() + "/kx3server --lan --port " + std::to_string(GetLocalPort());
        // The shell prints the id of the server it has put in the background, so that the test can
        // end it later.
        FILE* output = popen((server + " & echo $!").c_str(), "r");
        pid_t process = 0;
        std::string address;
        // The shell and the server write independently, so either line may come first: a digit
        // begins the id, a space the address. The loop stops once it has both, because the server
        // keeps the pipe open and another read could wait for good.
        for (char line[256]; (process == 0 || address.empty()) && fgets(line, sizeof line, output) != nullptr;) {
            if (isdigit(line[0]) != 0)
                process = atoi(line);
            else if (line[0] == ' ')
                address = line;
        }
        WriteTransport("lan Another machine\n" + address);
        peers.push_back(std::make_unique<Peer>("Ben", "veln/other.txt"));
        peers.back()->EnterLobby();
        EXPECT_TRUE(Play(peers, [&] { return peers[0]->CountPlayers() == 2; })) << address;

        // The server of that game ends. Ben is faster than the one that leads him, and tries again.
        peers.clear();
        EndStartedServer();
        peers.push_back(std::make_unique<Peer>("Ana"));
        peers.push_back(std::make_unique<Peer>("Ben", "veln/other.txt"));
        peers[0]->EnterLobby();
        EXPECT_TRUE(Play(peers, [&] {
            // The condition also does the work: each time it is asked, a peer without a connection
            // is replaced by a new one, which is then sent to the lobby again.
            if (!peers[1]->IsConnected())
                peers[1] = std::make_unique<Peer>("Ben", "veln/other.txt");
            peers[1]->EnterLobby();
            return peers[0]->CountPlayers() == 2;
        }));
        kill(process, SIGTERM);
        pclose(output);
    });
}

// Seven players do what comes to their minds. Whatever they leave behind, in the end they all meet.
TEST_F(ServerTest, RestlessPlayersFindEachOtherAgain)
{
    for (u32 seed = 1; seed <= 3; ++seed) {
        // The seed is fixed, so the choices are the same in each run, and a failure names the seed
        // that led to it.
        std::minstd_rand random(seed);
        const auto pick = [&](u32 count) { return static_cast<u32>(random() % count); };
        Peers peers(7);
        for (int i = 0; i < 1000; ++i) {
            // The slot itself is handed over, not the peer, so that an act can fill or empty it.
            // All seven begin empty.
            ActAtRandom(&peers[pick(7)], pick);
            const u32 until = plat::NowMs() + pick(400);
            // The signed difference survives a wrap of the counter: with until at 5 and the clock
            // at 0xFFFFFFF0 it is -21, so the play goes on.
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
