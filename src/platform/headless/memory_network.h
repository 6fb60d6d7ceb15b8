#pragma once

#include "platform/headless/headless_clock.h"

namespace plat {

// A network that lies in memory: what is sent is there at once and in order. For the thread that turns the clock.
class MemoryNetwork : public Network
{
public:
    MemoryNetwork(Journal& journal, HeadlessClock& clock);
    ~MemoryNetwork() override;

    std::vector<std::unique_ptr<Stream>> Connect(std::span<const Address> servers, u32 ms) override;
    std::unique_ptr<Listener> Listen(u16 port, bool wholeNetwork) override;
    bool Run(std::string_view, std::span<const std::string>) override { return false; }

    // What happens to a cable. Connections are counted from 0, in the order in which they were made.
    std::size_t CountConnections() const { return m_lines.size(); }
    void Cut(std::size_t connection); // both ends notice

    // Hears everything that is sent.
    void OnSend(std::function<void(std::span<const u8>)> hear) { m_hear = std::move(hear); }

private:
    class MemoryListener;
    class MemoryStream;
    struct Line;

    Journal& m_journal;
    HeadlessClock& m_clock;
    std::vector<MemoryListener*> m_listeners;
    std::vector<std::shared_ptr<Line>> m_lines;
    std::function<void(std::span<const u8>)> m_hear;
};

} // namespace plat
