// The texts that say where the servers are. One in the folder of transports:
//
//     internet Internet                                              # the kind, lan or internet, and its name
//     play.example 5f0c2a7b9d3e4f108c6b7a5d4e3f2a1b Harbour Lights   # address, the server's id, name
//     127.0.0.1:40000 0 This machine                                 # 0: it has no accounts
//
// The lines of a local network have no ids. A launch file names one session:
//
//     server 192.168.1.5
//     session Friday evening
//     player Ana
#pragma once

#include "net/dp/login.h"

#include <vector>

namespace veln {

struct ServerLine
{
    plat::Address address;
    ServerId id {};
    std::string name;
};

struct TransportFile
{
    bool isInternet = false;
    std::string name;
    std::vector<ServerLine> servers;
};

struct LaunchFile
{
    plat::Address server;
    std::string session, player;
};

std::optional<plat::Address> ParseAddress(std::string_view text); // "host" or "host:port"

// Lines that cannot be understood are passed over; nothing when the first one can't.
std::optional<TransportFile> ParseTransportFile(std::string_view text);
std::optional<LaunchFile> ParseLaunchFile(std::string_view text);

} // namespace veln
