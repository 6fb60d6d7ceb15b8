/*
 * Turns the words of a script line into deeds of a game server and of named players, who live in
 * this process. Do chooses DoServer or DoPeer by the first word, and DoPeer finds the deed in
 * k_Deeds by its verb and its number of values. Creating or joining a game only leaves a wish with
 * the Peer, so Step has to be called again and again before anything comes of it.
 */
#include "play/company.h"

#include "core/base/text.h"

#include <algorithm>

Company::Company(plat::Machine& machine)
    : m_machine(machine)
{
    StartServer();
}

// A server that is there is thawed and keeps its connections. Without a listener m_server stays
// empty, and a later start tries again.
void Company::StartServer()
{
    if (m_server)
        m_server->Thaw();
    else if (auto listener = m_machine.GetNetwork().Listen(veln::k_DefaultPort, false))
        m_server.emplace(m_machine, std::move(listener), LocalServer::Options {});
}

void Company::Step()
{
    for (const auto& [name, peer] : m_peers)
        peer->Step();
}

bool Company::Do(const std::vector<std::string>& words)
{
    if (words.size() == 2 && words[0] == "server")
        return DoServer(words[1]);
    // "peer Ben say hello" gives the name Ben, the verb say and one value; three words leave the
    // values empty.
    return words.size() >= 3 && words[0] == "peer" && DoPeer(words[1], words[2], std::span(words).subspan(3));
}

bool Company::DoServer(const std::string& verb)
{
    if (verb == "start")
        StartServer();
    else if (verb == "stop")
        m_server.reset();
    else if (verb != "freeze")
        return false;
    else if (m_server)
        m_server->Freeze();
    // Also where there was no server to stop or freeze: the line itself was understood.
    return true;
}

// ---- players --------------------------------------------------------------------------------------------------------

namespace {

struct Deed
{
    std::string_view verb;
    // The exact number a line must bring, so act can index its values without a test of its own.
    std::size_t values;
    void (*act)(Peer& peer, std::span<const std::string> values);
};

} // namespace

static constexpr Deed k_Deeds[] = {
    { "lobby", 0, [](Peer& peer, auto) { peer.EnterLobby(); } },
    { "leave", 0, [](Peer& peer, auto) { peer.EnterLobby(); } },
    { "create", 1, [](Peer& peer, auto values) { peer.CreateGame(values[0]); } },
    { "create", 2, [](Peer& peer, auto values) { peer.CreateGame(values[0], values[1]); } },
    { "create", 3,
        [](Peer& peer, auto values) { peer.CreateGame(values[0], values[1], static_cast<u8>(ParseInt(values[2]))); } },
    { "join", 1, [](Peer& peer, auto values) { peer.JoinGame(values[0]); } },
    { "say", 1, [](Peer& peer, auto values) { peer.Say(values[0]); } },
    { "team", 1, [](Peer& peer, auto values) { peer.SetTeam(static_cast<u8>(ParseInt(values[0]))); } },
    { "ready", 0, [](Peer& peer, auto) { peer.SetReady(true); } },
    { "kick", 1, [](Peer& peer, auto values) { peer.Kick(values[0]); } },
    { "launch", 0, [](Peer& peer, auto) { peer.Launch(); } },
};

bool Company::DoPeer(const std::string& name, const std::string& verb, std::span<const std::string> values)
{
    if (verb == "vanish") {
        m_peers.erase(name);
        return true;
    }
    const auto* deed = std::ranges::find_if(
        k_Deeds, [&](const Deed& each) { return each.verb == verb && each.values == values.size(); });
    // Must come before m_peers[name], which would add an entry even for a line that is none.
    if (deed == std::end(k_Deeds))
        return false;
    auto& peer = m_peers[name];
    // A lost connection is not mended: a new Peer takes over the name and starts without the old
    // one's game.
    if (peer == nullptr || !peer->IsConnected())
        peer = std::make_unique<Peer>(name);
    deed->act(*peer, values);
    return true;
}
