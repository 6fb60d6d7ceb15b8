#pragma once

#include "play/local_server.h"
#include "play/peer.h"

// Who else is on the network while a script plays: a game server, and players by their names.
//
//     peer Ben lobby
//     peer Ben create "Dawn"            a game, which he hosts; with a password and a game type, if they follow
//     peer Ben join "Dawn"              as soon as there is such a game
//     peer Ben say "hello"              also team 2, ready, leave (the game), vanish (his connection ends)
//     peer Ben kick "Ana"               as the host, like launch
//     server stop                       also freeze: it is there, but silent; start: it works again
class Company
{
public:
    explicit Company(plat::Machine& machine);

    bool Do(const std::vector<std::string>& words); // one of these lines; false: it is none
    void Step();                                    // often

private:
    void StartServer();
    bool DoServer(const std::string& verb);
    bool DoPeer(const std::string& name, const std::string& verb, std::span<const std::string> values);

    plat::Machine& m_machine;
    std::optional<LocalServer> m_server; // none where another program has the port: then that one serves
    std::map<std::string, std::unique_ptr<Peer>> m_peers;
};
