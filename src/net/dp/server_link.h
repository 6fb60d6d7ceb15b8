#pragma once

#include "net/dp/frames.h"
#include "net/dp/transport_file.h"

namespace veln {

// A player's connection to one server. It answers pings, notices when the server is gone, and hands on nothing of a
// session that was closed.
class ServerLink
{
public:
    ServerLink(const plat::Clock& clock, const ServerLine& server, std::unique_ptr<plat::Stream> stream);

    bool WaitForGreeting(u32 ms); // false: none came, or not from the server that was meant
    void Wait(u32 ms) { m_stream->Wait(ms); }

    std::optional<ReadFrame> Next(); // until the next call; nothing: no more now

    // Ask when Next has nothing: whoever comes late finds everything that was sent meanwhile.
    bool IsLost() const;

    // False: the connection is lost.
    template <class... Parts> bool Write(Frame kind, const Parts&... parts)
    {
        FrameWriter frame;
        frame.Write(kind, parts...);
        return Send(frame);
    }

    bool CloseSession();
    bool IsClosing() const { return m_closes > 0; } // the server has not confirmed it

    const ServerLine& GetServer() const { return m_server; }
    const GreetingBody& GetGreeting() const { return m_greeting; }
    const PingBody& GetPing() const { return m_ping; }
    bool HasNewPing() { return std::exchange(m_hasPing, false); } // since the last question

private:
    bool Send(const FrameWriter& frame);
    bool Greet(std::span<const u8> body);
    void TakePing(std::span<const u8> body);

    const plat::Clock& m_clock;
    ServerLine m_server;
    std::unique_ptr<plat::Stream> m_stream;
    FrameReader m_reader;
    GreetingBody m_greeting {};
    PingBody m_ping {};
    bool m_hasPing = false;
    bool m_refused = false; // the last thing sent
    u32 m_lastArrival;
    u32 m_countBegin = 0, m_frames = 0; // of this second
    int m_closes = 0;                   // not confirmed
};

// Those that answer, in the order of the lines.
std::vector<std::unique_ptr<ServerLink>> Connect(
    const plat::Clock& clock, plat::Network& network, std::span<const ServerLine> servers);

} // namespace veln
