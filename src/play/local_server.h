/*
 * Ties a GameServer to the machine's clock: a ticker calls its Step every 10 ms, and pausing that
 * ticker is what freezes the server.
 */
#pragma once

#include "net/dp/frames.h"
#include "server/game_server.h"

#include <utility>

// A game server in this process: it works while the machine's time passes.
class LocalServer
{
public:
    using Options = veln::GameServer::Options;

    explicit LocalServer(plat::Machine& machine, u16 port = veln::k_DefaultPort, bool wholeNetwork = false)
        : LocalServer(machine, machine.GetNetwork().Listen(port, wholeNetwork), Options {})
    { }
    LocalServer(plat::Machine& machine, std::unique_ptr<plat::Listener> listener, Options options)
        : m_server(std::move(listener), std::move(options))
        , m_ticker(
              machine.GetClock().Every(k_StepMs, [this, &clock = machine.GetClock()] { m_server.Step(clock.NowMs()); }))
    { }

    void Freeze() // its connections stay
    {
        // Tickers can count their pauses, as ThreadTicker does: without the flag, two calls of
        // Freeze would need two of Thaw.
        if (!std::exchange(m_isFrozen, true))
            m_ticker->Pause();
    }
    void Thaw()
    {
        if (std::exchange(m_isFrozen, false))
            m_ticker->Resume();
    }

private:
    static constexpr u32 k_StepMs = 10;

    veln::GameServer m_server;
    // Declared after m_server, so it is destroyed first and no pass meets a server that is gone.
    const std::unique_ptr<plat::Ticker> m_ticker;
    bool m_isFrozen = false;
};
