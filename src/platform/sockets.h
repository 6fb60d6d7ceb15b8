// The network of a machine that has one: plain sockets, and no SDL.
#pragma once

#include "platform/platform.h"

namespace plat {

class Sockets : public Network
{
public:
    std::vector<std::unique_ptr<Stream>> Connect(std::span<const Address> servers, u32 ms) override;
    std::unique_ptr<Listener> Listen(u16 port, bool wholeNetwork) override;
    std::unique_ptr<Listener> Listen(const Address& own); // there alone; null: taken
    static std::string GetOwnAddress(); // by which others on the network reach this machine; 127.0.0.1: by none
    bool Run(std::string_view program, std::span<const std::string> arguments) override;
};

} // namespace plat
