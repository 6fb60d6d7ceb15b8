/*
 * Connects to servers and turns each stream into a link that looks after itself. Connect keeps the
 * links whose greeting fits protocol and server id. After that the owner calls Next until it has
 * nothing and then asks IsLost; pings and confirmed closes are dealt with on the way and not
 * handed out.
 */
#include "net/dp/server_link.h"

#include <algorithm>

namespace veln {

static constexpr u32 k_LongestSilence = 20'000;
static constexpr u32 k_MostFrames = 50'000; // in a second: no game server says more
static constexpr u32 k_ConnectMs = 2000, k_GreetingMs = 2000;

ServerLink::ServerLink(const plat::Clock& clock, const ServerLine& server, std::unique_ptr<plat::Stream> stream)
    : m_clock(clock)
    , m_server(server)
    , m_stream(std::move(stream))
    , m_lastArrival(clock.NowMs())
{ }

bool ServerLink::Greet(std::span<const u8> body)
{
    if (body.size() != sizeof m_greeting)
        return false;
    std::memcpy(&m_greeting, body.data(), sizeof m_greeting);
    return m_greeting.protocol == k_Protocol && std::ranges::equal(m_greeting.serverId, m_server.id);
}

bool ServerLink::WaitForGreeting(u32 ms)
{
    const u32 start = m_clock.NowMs();
    for (;;) {
        // The first frame decides: one of another kind is a refusal and is not skipped.
        if (const auto frame = m_reader.Next(*m_stream))
            return frame->kind == Frame::Greeting && Greet(frame->body) && Write(Frame::Hello, k_Protocol);
        const u32 past = m_clock.NowMs() - start;
        if (m_reader.IsLost() || past >= ms)
            return false;
        m_stream->Wait(ms - past);
    }
}

std::optional<ReadFrame> ServerLink::Next()
{
    for (;;) {
        const auto frame = m_reader.Next(*m_stream);
        if (m_reader.TakeArrival())
            m_lastArrival = m_clock.NowMs();
        if (m_clock.NowMs() - m_countBegin >= 1000) {
            m_countBegin = m_clock.NowMs();
            m_frames = 0;
        }
        // The count also includes rounds that find no frame. Once it is over the limit the frame
        // is dropped and the link stays lost, even when the next second begins.
        m_refused |= ++m_frames > k_MostFrames;
        if (!frame || m_frames > k_MostFrames)
            return std::nullopt;
        if (frame->kind == Frame::Ping)
            TakePing(frame->body);
        else if (frame->kind == Frame::Closed)
            m_closes = std::max(m_closes - 1, 0);
        else if (m_closes == 0 || !IsOfSession(frame->kind))
            return frame;
    }
}

void ServerLink::TakePing(std::span<const u8> body)
{
    if (body.size() == sizeof m_ping)
        std::memcpy(&m_ping, body.data(), sizeof m_ping);
    m_hasPing = true;
    Write(Frame::Pong);
}

bool ServerLink::CloseSession()
{
    // A count and not a flag: after close, open and close it can be 2, and the first Closed leaves
    // 1, so Next goes on dropping session frames until the second.
    ++m_closes;
    return Write(Frame::Close);
}

bool ServerLink::IsLost() const
{
    return m_reader.IsLost() || m_refused || m_clock.NowMs() - m_lastArrival >= k_LongestSilence;
}

bool ServerLink::Send(const FrameWriter& frame)
{
    m_refused |= !m_stream->Send(frame.GetBytes());
    return !m_refused;
}

std::vector<std::unique_ptr<ServerLink>> Connect(
    const plat::Clock& clock, plat::Network& network, std::span<const ServerLine> servers)
{
    std::vector<plat::Address> addresses;
    for (const ServerLine& server : servers)
        addresses.push_back(server.address);
    auto streams = network.Connect(addresses, k_ConnectMs);

    std::vector<std::unique_ptr<ServerLink>> links;
    for (std::size_t i = 0; i < servers.size(); ++i) {
        if (streams[i])
            links.push_back(std::make_unique<ServerLink>(clock, servers[i], std::move(streams[i])));
    }
    const u32 start = clock.NowMs();
    // All links share one span of 2000 ms: if the first takes 1500, the second has 500. The
    // std::min keeps the unsigned difference from going below zero. A link left with 0 ms still
    // passes if its greeting is already there, because WaitForGreeting reads before it looks at
    // the time.
    std::erase_if(links, [&](const auto& link) {
        return !link->WaitForGreeting(k_GreetingMs - std::min(clock.NowMs() - start, k_GreetingMs));
    });
    return links;
}

} // namespace veln
