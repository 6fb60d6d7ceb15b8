#pragma once

#include "platform/platform.h"
#include "support/temp_folder.h"

#include <gtest/gtest.h>

#include <unistd.h>

inline constexpr plat::u32 k_LongestMs = 10'000; // for whatever is bound to happen

// What the program may expect of every machine. The tests are in machine_contract_test.cpp; whoever has a machine
// instantiates them with the function that makes one over a game folder.
using MakeMachine = std::unique_ptr<plat::Machine> (*)(const std::string& root);

class MachineContract : public testing::TestWithParam<MakeMachine>
{
protected:
    // Runs the frames of a program that does nothing, until something holds.
    bool WaitUntil(const std::function<bool()>& holds)
    {
        const plat::u32 start = m_machine->GetClock().NowMs();
        while (!holds()) {
            if (m_machine->GetClock().NowMs() - start > k_LongestMs)
                return false;
            m_machine->GetClock().Wait(10);
        }
        return true;
    }

    TempFolder m_folder;
    const std::unique_ptr<plat::Machine> m_machine = GetParam()(m_folder.GetPath());
};

// The same for its network. There are the two ends of one connection.
class NetworkContract : public MachineContract
{
protected:
    NetworkContract()
    {
        while (!(m_listener = m_network.Listen(m_address.port, false)))
            ++m_address.port;
        const plat::Address both[] = { { "127.0.0.1", 1 }, m_address };
        auto streams = m_network.Connect(both, k_LongestMs);
        EXPECT_EQ(streams[0], nullptr) << "nobody listens there";
        m_guest = std::move(streams[1]);
        EXPECT_TRUE(WaitUntil([&] { return (m_host = m_listener->Accept()) != nullptr; }));
    }

    plat::Network& m_network = m_machine->GetNetwork();
    plat::Address m_address { "127.0.0.1", static_cast<plat::u16>(20'000 + getpid() % 20'000) };
    std::unique_ptr<plat::Listener> m_listener;
    std::unique_ptr<plat::Stream> m_guest, m_host;
};
