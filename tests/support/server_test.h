#pragma once

#include "net/dp/blocks.h"
#include "play/local_server.h"
#include "play/peer.h"
#include "support/machine_test.h"

#include <gmock/gmock.h>

// A program on the network library, as the session layer is one: it remembers what it hears.
class Program
{
public:
    explicit Program(const char* transport = "veln/lan.txt");
    static std::unique_ptr<Program> FromLaunchFile(const char* name); // null: it leads nowhere
    ~Program() { veln::dpDestroy(m_handle); }
    Program(const Program&) = delete;
    Program& operator=(const Program&) = delete;

    operator veln::dp_s*() const { return m_handle; }
    bool IsClosing() const { return veln::dpReadyToFreeze(m_handle) == 6; }

    i32 Receive(); // all there is; returns what came instead of a packet

    // Since the last question, a word each: "+Ana" for a player or session that appeared, "-Ana" for one that went,
    // "=Ana" for one that changed, with '*' for his own, '!' for a host and '@' for those in the open session behind
    // it. Other packets as their type in hex digits, what callbacks tell as "open", "player" and "failed".
    std::string TakeNews();

    i32 Open(const veln::SessionBlock* block);
    i32 CreatePlayer(const char* name);
    i32 Watch(std::span<const u8> key, bool on = true) { return veln::dpRequestObjectDeltas(m_handle, on, key); }
    i32 WatchPlayers(bool on = true);
    i32 Send(u16 to, std::string_view packet);

    veln::SessionFields session; // the open one, as the callback told it
    u16 id = 0;
    u16 lastFrom = 0;
    std::vector<veln::SessionFields> sessions; // as they were reported
    std::vector<veln::PlayerFields> players;
    std::vector<std::vector<u8>> packets;
    std::vector<veln::DeltaHead> heads;

private:
    explicit Program(veln::dp_s* handle)
        : m_handle(handle)
    { }
    void Hear(std::span<const u8> packet);

    veln::dp_s* m_handle = nullptr;
    std::string m_news;
};

// A game server at work on a headless machine, and programs that use it.
class ServerTest : public MachineTest
{
protected:
    explicit ServerTest(plat::HeadlessMachine::Options options = {});

    // Lets time pass, while all of these hear what there is.
    void RunWith(u32 ms, std::initializer_list<Program*> programs);
    void RunWith(u32 ms, std::initializer_list<Peer*> peers);

    // The program in that session, with a player of that name, watching the others there.
    void Enter(Program& program, const veln::SessionBlock& block, const char* name);

    std::optional<LocalServer> m_server { std::in_place, m_machine };
};

inline constexpr u8 k_SessionsKey[] = { veln::k_ClassSession };

veln::SessionBlock MakeGame(std::string_view name, u16 mostPlayers = 8); // the wish for a new one
veln::SessionBlock MakeLobby(std::string_view name, u16 mostPlayers = 8);

// A player who does what comes to his mind, or has gone. pick chooses among so many.
void ActAtRandom(std::unique_ptr<Peer>* peer, const std::function<u32(u32 count)>& pick);

// Plays from the first lobby to the last game, on a machine of its own each time: in memory, where the machine must
// note the same twice, and over real sockets, where nobody has started a server.
void ExpectTheSameEachTime(void (*play)());
void PlayOverRealSockets(void (*play)());
