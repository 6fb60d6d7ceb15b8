#pragma once

#include "net/ai_players.h"
#include "net/game_setup.h"
#include "net/gatekeeper.h"
#include "net/player_stats.h"

#include "platform/platform.h"

// Holds a player's place in a network game while the game runs and no shell does. Beside the main thread it serves the
// connection, tells newcomers what is played when this machine hosts, and collects what everybody achieves. It uses
// nothing of the session layer's state, which the next run puts back.
class Network_API
{
public:
    Network_API() = default;
    ~Network_API(); // leaves the network, unless somebody has taken the session
    Network_API(const Network_API&) = delete;
    Network_API& operator=(const Network_API&) = delete;

    bool ConnectExisting(veln::dp_s* session, const NetPlayer& player); // false: he is in none
    void StoreNSAIPlayers(const NetAIPlayers& players) { m_aiPlayers = players; }
    void StoreNSGameSetup(const nf_GameSetup& setup);
    void StoreNSPlayerStats(const NetPlayerStats& stats) { m_stats = stats; }
    void StartKeepAliveThread();

    void StopKeepAliveThread() { m_keepAlive.reset(); } // before the next ones
    veln::dp_s* GetDP() const { return m_session; }
    const NetPlayer& GetPlayer() const { return m_player; }
    const nf_GameSetup& GetNSGameSetup() const { return m_setup; }
    const NetPlayerStats& GetNSPlayerStats() const { return m_stats; }
    void Disconnect() { m_session = nullptr; } // the session goes on, with somebody else

private:
    void Receive();
    void Hear(NetMessage message);
    void Answer(u16 newcomer) const;
    void Send(u16 to, u16 type, std::span<const u8> payload = {}) const;

    veln::dp_s* m_session = nullptr;
    NetPlayer m_player;
    nf_GameSetup m_setup;
    NetAIPlayers m_aiPlayers;
    NetPlayerStats m_stats;
    const NetGamePlayerList m_teams; // nobody has a captain's rights here
    NetGatekeeper m_gatekeeper { m_teams, m_player, m_session };
    std::unique_ptr<plat::Ticker> m_keepAlive;
};

// The game is told a ticket, by which the next run finds the session again. There is one at a time: what nobody has
// taken ends with the next one.
u32 KeepNetworkAPI(std::unique_ptr<Network_API> game);
std::unique_ptr<Network_API> TakeNetworkAPI(u32 ticket); // null: nobody knows it
