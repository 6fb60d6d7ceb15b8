#include "play/company.h"

Company::Company(plat::Machine& machine)
{
    if (auto listener = machine.GetNetwork().Listen(veln::k_DefaultPort, false))
        m_server.emplace(machine, std::move(listener), LocalServer::Options {});
}

void Company::Step()
{
    for (const auto& [name, peer] : m_peers)
        peer->Step();
}

bool Company::Do(const std::vector<std::string>& words)
{
    if (words.size() == 2 && words[0] == "server" && (words[1] == "stop" || words[1] == "freeze")) {
        if (words[1] == "stop")
            m_server.reset();
        else if (m_server)
            m_server->Freeze();
        return true;
    }
    if (words.size() < 3 || words.size() > 4 || words[0] != "peer")
        return false;
    if (words[2] == "vanish")
        return m_peers.erase(words[1]) > 0;
    auto& peer = m_peers[words[1]];
    if (!peer)
        peer = std::make_unique<Peer>(words[1]);
    return DoPeer(*peer, words[2], words.size() == 4 ? words[3] : "");
}

bool Company::DoPeer(Peer& peer, const std::string& verb, const std::string& value)
{
    if (verb == "lobby" || verb == "leave")
        peer.EnterLobby();
    else if (verb == "ready")
        peer.SetReady(true);
    else if (verb == "create" && !value.empty())
        peer.CreateGame(value);
    else if (verb == "join" && !value.empty())
        peer.JoinGame(value);
    else if (verb == "say" && !value.empty())
        peer.Say(value);
    else
        return false;
    return true;
}
