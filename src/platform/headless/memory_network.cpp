/*
 * Joins programs within one process by shared buffers instead of sockets. Connect looks for a
 * listener that hears the address, makes a Line and gives one end to the caller and the other to
 * the listener, where Accept fetches it. Each stream appends to its own end and reads from the
 * other's. There are no locks, so everything must run on one thread, and Wait turns the clock
 * itself. The network must outlive its streams and listeners.
 */
#include "platform/headless/memory_network.h"

#include <algorithm>
#include <cstring>
#include <deque>

namespace plat {

// A connection: what each of its two ends has sent and the other has not read.
struct MemoryNetwork::Line
{
    // The bytes before read are done with but may still lie in the buffer: 10 sent and 4 read
    // leave 6 unread.
    struct End
    {
        std::vector<u8> sent;
        std::size_t read = 0; // by the other end
        bool closed = false;

        std::size_t GetUnread() const { return sent.size() - read; }
    };

    std::size_t number;
    End ends[2];
};

class MemoryNetwork::MemoryStream final : public Stream
{
public:
    MemoryStream(MemoryNetwork& network, std::shared_ptr<Line> line, int end)
        : m_network(network)
        , m_line(std::move(line))
        , m_own(m_line->ends[end])
        , m_other(m_line->ends[1 - end])
    { }
    // The Line is shared, so the other end can still read what was sent before it notices the
    // closing.
    ~MemoryStream() override { m_own.closed = true; }

    bool Send(std::span<const u8> bytes) override
    {
        if (m_own.closed || m_other.closed)
            return false;
        m_network.m_journal.Note("connection %zu: %zu bytes", m_line->number, bytes.size());
        if (m_network.m_hear)
            m_network.m_hear(bytes);
        // Bytes that were read are dropped only when many have piled up, as erasing at the front
        // moves all the rest. Receive empties the buffer more cheaply whenever the reader catches
        // up.
        if (m_own.read > k_MostUnread) {
            m_own.sent.erase(m_own.sent.begin(), m_own.sent.begin() + static_cast<std::ptrdiff_t>(m_own.read));
            m_own.read = 0;
        }
        m_own.sent.insert(m_own.sent.end(), bytes.begin(), bytes.end());
        // A reader that falls too far behind loses the connection. The bytes of this call are
        // already queued and can still be read, though the sender gets false.
        m_own.closed = m_own.GetUnread() > k_MostUnread;
        return !m_own.closed;
    }

    // Gives what is there, up to the size of the room. Zero means nothing yet, and no value means
    // that either end is closed and nothing is left to read; unread bytes always come before the
    // closing.
    std::optional<std::size_t> Receive(std::span<u8> room) override
    {
        const std::size_t count = std::min(room.size(), m_other.GetUnread());
        if (count == 0)
            return m_own.closed || m_other.closed ? std::nullopt : std::optional<std::size_t>(0);
        std::memcpy(room.data(), m_other.sent.data() + m_other.read, count);
        m_other.read += count;
        if (m_other.GetUnread() == 0) {
            m_other.sent.clear();
            m_other.read = 0;
        }
        return count;
    }

    void Wait(u32 ms) override
    {
        const u32 start = m_network.m_clock.NowMs();
        const auto isQuiet = [this] { return m_other.GetUnread() == 0 && !m_other.closed; };
        // Time moves in steps of 1, so that whatever the clock sets off in between can send or
        // close and end the wait early. The difference of unsigned times stays right when the
        // clock wraps round.
        while (!m_own.closed && isQuiet() && m_network.m_clock.NowMs() - start < ms)
            m_network.m_clock.Pass(1);
    }

private:
    MemoryNetwork& m_network;
    const std::shared_ptr<Line> m_line;
    Line::End& m_own;
    Line::End& m_other;
};

// Registers itself with the network for as long as it lives. Guests that nobody accepted go with
// it, and their callers then find the connection closed.
class MemoryNetwork::MemoryListener final : public Listener
{
public:
    MemoryListener(MemoryNetwork& network, u16 port, bool wholeNetwork)
        : m_network(network)
        , m_port(port)
        , m_wholeNetwork(wholeNetwork)
    {
        m_network.m_listeners.push_back(this);
    }
    ~MemoryListener() override { std::erase(m_network.m_listeners, this); }

    std::unique_ptr<Stream> Accept() override
    {
        if (m_waiting.empty())
            return nullptr;
        auto guest = std::move(m_waiting.front());
        m_waiting.pop_front();
        return guest;
    }

    void Add(std::unique_ptr<Stream> guest) { m_waiting.push_back(std::move(guest)); }
    bool HasPort(u16 port) const { return port == m_port; }
    bool Hears(const Address& address) const
    {
        // Without the whole network, only callers that use an address of this machine get through.
        return HasPort(address.port) && (m_wholeNetwork || address.IsThisMachine());
    }

private:
    MemoryNetwork& m_network;
    const u16 m_port;
    const bool m_wholeNetwork;
    std::deque<std::unique_ptr<Stream>> m_waiting;
};

MemoryNetwork::MemoryNetwork(Journal& journal, HeadlessClock& clock)
    : m_journal(journal)
    , m_clock(clock)
{ }

MemoryNetwork::~MemoryNetwork() = default;

// Gives one entry for each server, in the same order, with null where no listener hears. Nothing
// here takes time, so the time limit has no use.
std::vector<std::unique_ptr<Stream>> MemoryNetwork::Connect(std::span<const Address> servers, u32)
{
    std::vector<std::unique_ptr<Stream>> result;
    for (const Address& server : servers) {
        const auto hears = [&](const MemoryListener* listener) { return listener->Hears(server); };
        const auto found = std::ranges::find_if(m_listeners, hears);
        if (found == m_listeners.end()) {
            result.push_back(nullptr);
            continue;
        }
        // The size is read before the line is added, so the number is also the index that Cut
        // takes: the first connection is 0. The list keeps each line, so numbers stay good after
        // the streams are gone.
        const auto line = m_lines.emplace_back(std::make_shared<Line>(Line { m_lines.size() }));
        (*found)->Add(std::make_unique<MemoryStream>(*this, line, 1));
        result.push_back(std::make_unique<MemoryStream>(*this, line, 0));
    }
    return result;
}

std::unique_ptr<Listener> MemoryNetwork::Listen(u16 port, bool wholeNetwork)
{
    const auto hasPort = [&](const MemoryListener* listener) { return listener->HasPort(port); };
    // A port has one listener at a time, whether or not it hears the whole network; destroying
    // that one frees the port.
    if (std::ranges::any_of(m_listeners, hasPort))
        return nullptr;
    return std::make_unique<MemoryListener>(*this, port, wholeNetwork);
}

void MemoryNetwork::Cut(std::size_t connection)
{
    // A number that was never given out makes at() throw.
    for (Line::End& end : m_lines.at(connection)->ends)
        end.closed = true;
}

} // namespace plat
