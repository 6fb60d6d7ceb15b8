/*
 * Lets tests act as clients of a game server and compare what they hear. A Program wraps one dp
 * handle; its callbacks and packets become short words in a line of news that TakeNews hands out.
 * RunWith moves the clock in small steps and gives each program or peer its turn in between. The
 * last part plays whole scenes on machines of its own, twice to compare their traces or over real
 * sockets, and has a peer act at random.
 */
#include "support/server_test.h"

#include "core/base/byte_reader.h"
#include "core/base/text.h"
#include "support/temp_folder.h"

#include <unistd.h>

using namespace veln;

Program::Program(const char* transport)
{
    dpFileInfo file {};
    // Copies at most one character less than fits into the zeroed struct, so a long path is cut
    // but still ends in a zero.
    std::string_view(transport).copy(file.path, sizeof file.path - 1);
    dpCreate(&m_handle, &file, nullptr, nullptr);
}

std::unique_ptr<Program> Program::FromLaunchFile(const char* name)
{
    dp_s* handle = nullptr;
    const i32 result = dpCreate(&handle, nullptr, nullptr, name);
    // Success and a handle must come together; without a handle the caller gets null.
    EXPECT_EQ(result == 0, handle != nullptr);
    return std::unique_ptr<Program>(handle != nullptr ? new Program(handle) : nullptr);
}

i32 Program::Open(const SessionBlock* block)
{
    // Captures nothing, so it can serve as a plain callback; the program travels as the context
    // and must stay at its address until the answer comes. A null block means failure and clears
    // the session.
    const auto onOpen = [](const SessionBlock* opened, void* context) {
        Program& program = *static_cast<Program*>(context);
        program.m_news += opened != nullptr ? "open " : "failed ";
        program.session = opened != nullptr ? ToFields(*opened) : SessionFields {};
    };
    return dpOpen(m_handle, block, onOpen, this);
}

i32 Program::CreatePlayer(const char* name)
{
    const auto onPlayer = [](u16 id, const char* created, void* context) {
        Program& program = *static_cast<Program*>(context);
        program.m_news += created != nullptr ? "player " : "failed ";
        // Taken over on failure too, so the news tells whether the id counts.
        program.id = id;
    };
    return dpCreatePlayer(m_handle, onPlayer, this, name);
}

i32 Program::WatchPlayers(bool on)
{
    const u8* key = session.key;
    // The class is followed by the four key bytes of the session, so Open must have been answered
    // before this.
    const u8 players[] = { k_ClassPlayer, key[0], key[1], key[2], key[3] };
    return Watch(players, on);
}

i32 Program::Send(u16 to, std::string_view packet)
{
    // Sends as the player in id, which the answer to CreatePlayer fills in.
    return dpSend(m_handle, id, to, true, AsBytes(packet));
}

i32 Program::Receive()
{
    // Hears packets until dpReceive gives something other than 0, so the result is never 0.
    for (;;) {
        u16 to;
        u8 packet[255];
        // Set anew in each turn, since the call replaces the room with the length of the packet.
        u32 size = sizeof packet;
        if (const i32 result = dpReceive(m_handle, &lastFrom, &to, packet, &size); result != 0)
            return result;
        Hear({ packet, size });
    }
}

void Program::Hear(std::span<const u8> packet)
{
    ByteReader body(packet);
    const u16 type = body.ReadU16();
    packets.emplace_back(packet.begin(), packet.end());
    // Other types are not taken apart: type 0x0102 adds "0102 " to the news, and its bytes stay in
    // packets.
    if (type != 0x2B64) {
        m_news += FormatText("%04x ", type);
        return;
    }
    // The type is part of the head, so reading starts over.
    body.Seek(0);
    const auto head = heads.emplace_back(body.Read<DeltaHead>());
    std::string name;
    // The first byte of the set decides which fields follow. Those of players and sessions are
    // kept, those of a server give only the name.
    if (head.set.bytes[0] == k_ClassPlayer)
        name = GetText(players.emplace_back(body.Read<PlayerFields>()).name);
    else if (head.set.bytes[0] == k_ClassSession)
        name = GetText(sessions.emplace_back(body.Read<SessionFields>()).name);
    else
        name = GetText(body.Read<ServerFields>().name);
    EXPECT_FALSE(body.HasFailed());
    // A change of 0x1A for Ana with the flags for own player and host reads "+Ana*! ".
    m_news += head.change == 0x15 ? "-" : head.change == 0x1A ? "+" : "=";
    m_news += name;
    m_news += (head.flags & k_IsOwnPlayer) != 0 ? "*" : "";
    m_news += (head.flags & k_IsHost) != 0 ? "!" : "";
    m_news += (head.flags & k_IsInOpenSession) != 0 ? "@ " : " ";
}

std::string Program::TakeNews()
{
    // Empties the news, so the next call tells only what came later. Each word ends in a space,
    // and the last one is dropped.
    std::string news = std::exchange(m_news, {});
    if (!news.empty())
        news.pop_back();
    return news;
}

ServerTest::ServerTest(plat::HeadlessMachine::Options options)
    : MachineTest(std::move(options))
{
    WriteGameFile("veln/lan.txt", "lan Local network\n127.0.0.1 This machine\n");
}

template <class Hear> static void RunEach(plat::Clock& clock, u32 ms, Hear hear)
{
    const u32 start = clock.NowMs();
    // Waits first and hears at least once, even for 0 ms; 50 ms make about five turns.
    do {
        clock.Wait(10);
        hear();
    } while (clock.NowMs() - start < ms);
}

void ServerTest::RunWith(u32 ms, std::initializer_list<Program*> programs)
{
    RunEach(m_machine.GetClock(), ms, [&] {
        for (Program* program : programs)
            program->Receive();
    });
}

void ServerTest::RunWith(u32 ms, std::initializer_list<Peer*> peers)
{
    RunEach(m_machine.GetClock(), ms, [&] {
        for (Peer* peer : peers)
            peer->Step();
    });
}

void ServerTest::Enter(Program& program, const SessionBlock& block, const char* name)
{
    program.Open(&block);
    // Time for the answer, because WatchPlayers needs the session key that it brings.
    RunWith(50, { &program });
    program.CreatePlayer(name);
    program.WatchPlayers();
    RunWith(50, { &program });
}

static SessionBlock MakeWish(std::string_view name, u16 mostPlayers, u16 flags)
{
    SessionFields wish;
    wish.flags = flags;
    wish.mostPlayers = mostPlayers;
    TakeText(wish.name, name);
    return ToBlock(wish);
}

SessionBlock MakeGame(std::string_view name, u16 mostPlayers)
{
    // The flags differ from those of a lobby in the bit 0x10 alone.
    return MakeWish(name, mostPlayers, 0x41);
}

SessionBlock MakeLobby(std::string_view name, u16 mostPlayers)
{
    return MakeWish(name, mostPlayers, 0x51);
}

// ---- whole evenings -------------------------------------------------------------------------------------------------

static auto TracePlay(void (*play)())
{
    // Replaces the installed machine and leaves none behind, so it does not fit into a test whose
    // fixture still needs its own.
    TempFolder folder;
    folder.Write("veln/lan.txt", "lan Local network\n127.0.0.1 This machine\n");
    plat::HeadlessMachine::Options options;
    options.root = folder.GetPath();
    options.keepsTrace = true;
    auto owned = std::make_unique<plat::HeadlessMachine>(options);
    plat::HeadlessMachine& machine = *owned;
    plat::Install(std::move(owned));
    {
        // The inner block ends the server before the trace is read and while its machine still
        // exists.
        const LocalServer server(machine);
        play();
    }
    // A copy, which outlives the machine.
    const auto trace = machine.GetTrace();
    plat::Install(nullptr);
    return trace;
}

void ExpectTheSameEachTime(void (*play)())
{
    const auto first = TracePlay(play);
    // Two empty traces would be equal too, so the scene must have left enough to compare.
    EXPECT_GT(first.size(), 100u);
    EXPECT_EQ(first, TracePlay(play));
}

void PlayOverRealSockets(void (*play)())
{
    TempFolder folder;
    plat::HeadlessMachine::Options options;
    options.root = folder.GetPath();
    options.realTime = true;
    plat::Install(std::make_unique<plat::HeadlessMachine>(options));
    plat::Network& network = plat::Current().GetNetwork();
    // Programs side by side mostly begin at different ports: process 41234 tries 21234 first, and
    // moves up while a port is taken.
    u16 port = static_cast<u16>(20'000 + getpid() % 20'000);
    while (!network.Listen(port, false))
        ++port;
    // Written only now, because the port is not known earlier, and before the play that may look
    // for it.
    folder.Write("veln/lan.txt", "lan Local network\n127.0.0.1:" + std::to_string(port) + " This machine\n");
    play();
    plat::Install(nullptr);
}

// Takes its chances only from pick, so the same numbers give the same actions. pick(count) has to
// stay below count.
void ActAtRandom(std::unique_ptr<Peer>* peer, const std::function<u32(u32 count)>& pick)
{
    const auto pickName = [&] { return "Player " + std::to_string(pick(20)); };
    const std::string game = "Game " + std::to_string(pick(3));
    // A new peer acts in the same call, and may be dropped again at once.
    if (*peer == nullptr)
        *peer = std::make_unique<Peer>(pickName());
    // Of eight equal chances joining has two and leaving one. A kick names Ana half of the time,
    // otherwise one of twenty names that may belong to nobody.
    switch (pick(8)) {
    case 0: (*peer)->EnterLobby(); break;
    case 1: (*peer)->CreateGame(game); break;
    case 2:
    case 3: (*peer)->JoinGame(game); break;
    case 4: (*peer)->Say("hello"); break;
    case 5: (*peer)->SetTeam(static_cast<u8>(pick(3))); break;
    case 6: (*peer)->Kick(pick(2) == 0 ? "Ana" : pickName()); break;
    default: peer->reset(); break;
    }
}
