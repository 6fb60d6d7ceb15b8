/*
 * Offers TCP over IPv4 as streams that block in Wait alone, and runs programs that lie beside this
 * library. Connect looks names up and tries its servers side by side within one time limit; Listen
 * gives a listener whose accepted streams share one epoll set, held by Arrivals. A stream keeps
 * what the system does not take and sends it on in later calls of Send, Receive or Wait, so its
 * owner has to go on calling. Streams of one listener share state without a lock and belong on one
 * thread.
 */
#include "platform/sockets.h"

#include <arpa/inet.h>
#include <dlfcn.h>
#include <fcntl.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <netdb.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <spawn.h>
#include <sys/epoll.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <filesystem>
#include <future>
#include <thread>
#include <utility>

namespace plat {

using Steady = std::chrono::steady_clock;
using std::chrono::milliseconds;

namespace {

// What the system may keep for one connection; the rest waits in its sender.
constexpr int k_SystemBuffer = 64 << 10;

class Descriptor
{
public:
    explicit Descriptor(int fd = -1)
        : m_fd(fd)
    { }
    Descriptor(Descriptor&& other)
        : m_fd(std::exchange(other.m_fd, -1))
    { }
    ~Descriptor()
    {
        if (m_fd >= 0)
            close(m_fd);
    }

    Descriptor& operator=(Descriptor&& other)
    {
        // The swap leaves the old descriptor to the right-hand side, whose destructor closes it.
        std::swap(m_fd, other.m_fd);
        return *this;
    }

    operator int() const { return m_fd; }

private:
    int m_fd;
};

// Knows which of a server's many connections have something: one question to the system serves them all.
class Arrivals
{
public:
    struct Flags
    {
        bool readable = false, writable = false;
        bool unwatched = false; // the system refuses to tell: every question goes to the connection itself
        u32 asked = 0;          // the round in which it was last asked
    };

    void Add(int fd, Flags* flags)
    {
        epoll_event event {};
        // EPOLLET reports a change once, so the flags have to remember it until the stream has
        // used it up. They must stay at their address while fd is open; closing fd takes it out of
        // the set.
        event.events = EPOLLIN | EPOLLOUT | EPOLLRDHUP | EPOLLET;
        event.data.ptr = flags;
        flags->unwatched = epoll_ctl(m_epoll, EPOLL_CTL_ADD, fd, &event) != 0;
    }

    // Whoever asks a second time within a round begins the next one.
    void Update(Flags& flags)
    {
        // With three idle connections, the first pass marks each with round 1 and asks nothing. In
        // the second, the first connection finds its own mark, asks and begins round 2; the other
        // two still carry 1 and use what that question brought. So each later pass costs one
        // question.
        if (!flags.readable && flags.asked == m_round)
            Ask();
        flags.asked = m_round;
    }

private:
    void Ask()
    {
        ++m_round;
        epoll_event events[512];
        int count;
        do {
            // A full array may mean that more is waiting: 700 events come as 512 and 188. The time
            // of 0 keeps this from blocking.
            count = epoll_wait(m_epoll, events, std::size(events), 0);
            for (int i = 0; i < count; ++i) {
                Flags& flags = *static_cast<Flags*>(events[i].data.ptr);
                // Errors and hang-ups set both flags, so that the next recv or send meets them.
                flags.readable |= (events[i].events & ~EPOLLOUT) != 0;
                flags.writable |= (events[i].events & ~EPOLLIN) != 0;
            }
        } while (count == std::size(events));
    }

    const Descriptor m_epoll { epoll_create1(EPOLL_CLOEXEC) };
    u32 m_round = 1;
};

class SocketStream final : public Stream
{
public:
    explicit SocketStream(Descriptor socket, std::shared_ptr<Arrivals> arrivals = nullptr)
        : m_socket(std::move(socket))
        , m_arrivals(std::move(arrivals))
    {
        const int on = 1;
        setsockopt(m_socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
        if (m_arrivals)
            m_arrivals->Add(m_socket, &m_flags);
    }

    bool Send(std::span<const u8> bytes) override
    {
        // What waits goes first, or new bytes would overtake it. If the system takes 60 of 100
        // bytes, the other 40 wait here and lead the next call.
        SendWaiting();
        if (m_waiting.empty())
            bytes = bytes.subspan(Put(bytes));
        m_waiting.insert(m_waiting.end(), bytes.begin(), bytes.end());
        m_lost |= m_waiting.size() > k_MostUnread;
        return !m_lost;
    }

    // 0 means nothing for now, nullopt the end of the connection. The room must not be empty, as
    // recv would then return 0 and look like that end.
    std::optional<std::size_t> Receive(std::span<u8> room) override
    {
        if (m_arrivals)
            m_arrivals->Update(m_flags);
        SendWaiting();
        // After a loss the flag is passed over, so that what has arrived is still read before
        // nullopt.
        if (IsWatched() && !m_flags.readable && !m_lost)
            return 0;
        ssize_t got;
        do {
            got = recv(m_socket, room.data(), room.size(), 0);
        } while (got < 0 && errno == EINTR);
        if (got > 0)
            return static_cast<std::size_t>(got);
        if (got < 0 && (errno == EAGAIN || errno == EWOULDBLOCK)) {
            // Cleared here and not after a successful read: for bytes left behind epoll reports no
            // new change, and they would lie unread.
            m_flags.readable = false;
            return m_lost ? std::nullopt : std::optional<std::size_t>(0);
        }
        return std::nullopt;
    }

    void Wait(u32 ms) override
    {
        SendWaiting();
        // Room to send matters only while bytes wait; otherwise an idle socket, which is mostly
        // writable, would end the wait at once.
        pollfd socket { m_socket, static_cast<short>(m_waiting.empty() ? POLLIN : POLLIN | POLLOUT), 0 };
        poll(&socket, 1, static_cast<int>(ms));
    }

private:
    bool IsWatched() const { return m_arrivals && !m_flags.unwatched; }

    // As many as the system takes now.
    std::size_t Put(std::span<const u8> bytes)
    {
        std::size_t put = 0;
        while (put < bytes.size()) {
            const ssize_t sent = send(m_socket, bytes.data() + put, bytes.size() - put, MSG_NOSIGNAL);
            if (sent > 0)
                put += static_cast<std::size_t>(sent);
            else if (errno == EAGAIN || errno == EWOULDBLOCK)
                break;
            else if (errno != EINTR) {
                m_lost = true; // what has arrived can still be read
                break;
            }
        }
        m_flags.writable = put == bytes.size();
        return put;
    }

    void SendWaiting()
    {
        if (m_waiting.empty() || m_lost || (IsWatched() && !m_flags.writable))
            return;
        m_waiting.erase(m_waiting.begin(), m_waiting.begin() + static_cast<std::ptrdiff_t>(Put(m_waiting)));
    }

    const Descriptor m_socket;
    const std::shared_ptr<Arrivals> m_arrivals; // null: this connection asks for itself
    Arrivals::Flags m_flags;
    std::vector<u8> m_waiting;
    bool m_lost = false;
};

class SocketListener final : public Listener
{
public:
    explicit SocketListener(Descriptor socket)
        : m_socket(std::move(socket))
    { }

    std::unique_ptr<Stream> Accept() override
    {
        Descriptor guest(accept4(m_socket, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC));
        // The socket does not block, so null also means that nobody is waiting to be let in.
        return guest >= 0 ? std::make_unique<SocketStream>(std::move(guest), m_arrivals) : nullptr;
    }

private:
    const Descriptor m_socket;
    // Shared with the accepted streams, so the epoll set lasts as long as one of them, even
    // without the listener.
    const std::shared_ptr<Arrivals> m_arrivals = std::make_shared<Arrivals>();
};

} // namespace

static Descriptor OpenSocket()
{
    Descriptor result(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0));
    // Accepted connections inherit both.
    setsockopt(result, SOL_SOCKET, SO_SNDBUF, &k_SystemBuffer, sizeof k_SystemBuffer);
    setsockopt(result, SOL_SOCKET, SO_RCVBUF, &k_SystemBuffer, sizeof k_SystemBuffer);
    return result;
}

// ---- connecting -----------------------------------------------------------------------------------------------------

static std::optional<in_addr> LookUp(const std::string& host, int flags)
{
    addrinfo wanted {}, *found = nullptr;
    wanted.ai_family = AF_INET;
    wanted.ai_socktype = SOCK_STREAM;
    wanted.ai_flags = flags;
    if (getaddrinfo(host.c_str(), nullptr, &wanted, &found) != 0 || found == nullptr)
        return std::nullopt;
    const in_addr address = reinterpret_cast<const sockaddr_in*>(found->ai_addr)->sin_addr;
    freeaddrinfo(found);
    return address;
}

using FoundHost = std::shared_future<std::optional<in_addr>>;

// A name is looked up on a thread that nobody waits for longer than he wants to: the system may take half a minute.
static FoundHost BeginLookUp(const std::string& host)
{
    std::promise<std::optional<in_addr>> promise;
    FoundHost answer = promise.get_future().share();
    // A numeric address is answered at once, without a thread. Otherwise the thread owns its copy
    // of the name and the promise, so it may finish long after Connect has returned.
    if (const auto address = LookUp(host, AI_NUMERICHOST))
        promise.set_value(address);
    else
        std::thread([host, promise = std::move(promise)]() mutable { promise.set_value(LookUp(host, 0)); }).detach();
    return answer;
}

static Descriptor BeginConnect(in_addr host, u16 port)
{
    sockaddr_in address {};
    address.sin_family = AF_INET;
    address.sin_addr = host;
    address.sin_port = htons(port);
    Descriptor result = OpenSocket();
    // EINPROGRESS is the usual answer of a socket that does not block; Connect learns the outcome
    // from poll. Another error closes the socket and gives an empty Descriptor.
    if (connect(result, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0 && errno != EINPROGRESS)
        return Descriptor();
    return result;
}

static u32 GetLeft(Steady::time_point end)
{
    // Past the end this gives 0, as poll would take a negative time for no limit.
    const auto left = std::chrono::duration_cast<milliseconds>(end - Steady::now()).count();
    return static_cast<u32>(std::max<std::int64_t>(left, 0));
}

std::vector<std::unique_ptr<Stream>> Sockets::Connect(std::span<const Address> servers, u32 ms)
{
    const auto end = Steady::now() + milliseconds(ms);
    std::vector<FoundHost> names;
    for (const Address& server : servers)
        names.push_back(BeginLookUp(server.host));

    // Nobody waits for the name of another: first those that are known already.
    std::vector<Descriptor> sockets(servers.size());
    std::vector<pollfd> open(servers.size(), { -1, POLLOUT, 0 }); // one without a socket is passed over
    // The first time is long past, so that pass takes just the names that are ready and starts
    // their connections; the second waits for the rest until end.
    for (const auto latest : { Steady::time_point(), end }) {
        for (std::size_t i = 0; i < servers.size(); ++i) {
            if (sockets[i] < 0 && names[i].wait_until(latest) == std::future_status::ready && names[i].get())
                sockets[i] = BeginConnect(*names[i].get(), servers[i].port);
            open[i].fd = sockets[i];
        }
    }

    std::vector<std::unique_ptr<Stream>> result(servers.size());
    const auto isOpen = [](const pollfd& one) { return one.fd >= 0; };
    while (std::ranges::any_of(open, isOpen) && poll(open.data(), open.size(), static_cast<int>(GetLeft(end))) > 0) {
        for (std::size_t i = 0; i < open.size(); ++i) {
            if (open[i].fd < 0 || open[i].revents == 0)
                continue;
            int error = 0;
            socklen_t size = sizeof error;
            // Writable means that the attempt is over, and SO_ERROR says how. Either way the entry
            // is then passed over, which ends the loop when none is left. A server that failed or
            // took too long stays null in result, which has the order of servers.
            getsockopt(open[i].fd, SOL_SOCKET, SO_ERROR, &error, &size);
            if (error == 0)
                result[i] = std::make_unique<SocketStream>(std::move(sockets[i]));
            open[i].fd = -1;
        }
    }
    return result;
}

std::unique_ptr<Listener> Sockets::Listen(u16 port, bool wholeNetwork)
{
    return Listen({ wholeNetwork ? "0.0.0.0" : "127.0.0.1", port });
}

std::unique_ptr<Listener> Sockets::Listen(const Address& own)
{
    sockaddr_in address {};
    address.sin_family = AF_INET;
    // The host has to be a numeric address: with AI_NUMERICHOST a name finds nothing, and value()
    // throws.
    address.sin_addr = LookUp(own.host, AI_NUMERICHOST).value();
    address.sin_port = htons(own.port);
    Descriptor result = OpenSocket();
    const int on = 1; // a port is free as soon as its last server has ended
    setsockopt(result, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    if (bind(result, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0
        || listen(result, SOMAXCONN) != 0)
        return nullptr;
    return std::make_unique<SocketListener>(std::move(result));
}

std::string Sockets::GetOwnAddress()
{
    std::string result = "127.0.0.1";
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0)
        return result;
    for (const ifaddrs* one = all; one != nullptr; one = one->ifa_next) {
        // The first IPv4 address of an interface that is up wins; with none, the loopback address
        // stays. An interface may have no address, so null is tested before the family.
        const bool isUsable = one->ifa_addr != nullptr && one->ifa_addr->sa_family == AF_INET
            && (one->ifa_flags & IFF_UP) != 0 && (one->ifa_flags & IFF_LOOPBACK) == 0;
        char text[INET_ADDRSTRLEN];
        if (isUsable
            && inet_ntop(AF_INET, &reinterpret_cast<sockaddr_in*>(one->ifa_addr)->sin_addr, text, sizeof text)) {
            result = text;
            break;
        }
    }
    freeifaddrs(all);
    return result;
}

// ---- programs -------------------------------------------------------------------------------------------------------

bool Sockets::Run(std::string_view program, std::span<const std::string> arguments)
{
    // The address of a variable in this library leads dladdr to the library's own file, and the
    // program is looked for beside it, whatever the current directory.
    static const char s_here = 0;
    Dl_info library;
    if (dladdr(&s_here, &library) == 0)
        return false;
    std::error_code error;
    const auto path = std::filesystem::canonical(library.dli_fname, error).parent_path() / program;

    // The words point into path and arguments, which must stay unchanged until posix_spawn has
    // returned.
    std::vector<char*> words { const_cast<char*>(path.c_str()) };
    for (const std::string& argument : arguments)
        words.push_back(const_cast<char*>(argument.c_str()));
    words.push_back(nullptr);

    // It gets nothing of this program but its errors' way out.
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_addopen(&files, STDIN_FILENO, "/dev/null", O_RDONLY, 0);
    posix_spawn_file_actions_addopen(&files, STDOUT_FILENO, "/dev/null", O_WRONLY, 0);
    posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);
    pid_t child = 0;
    const bool started = posix_spawn(&child, path.c_str(), &files, nullptr, words.data(), environ) == 0;
    posix_spawn_file_actions_destroy(&files);

    int status = 0;
    // The caller waits until the program has ended. A signal may interrupt waitpid, which is then
    // called again. A program that was itself killed by a signal counts as failed, like one that
    // ends with anything but 0.
    while (started && waitpid(child, &status, 0) < 0) {
        if (errno != EINTR)
            return false;
    }
    return started && WIFEXITED(status) && WEXITSTATUS(status) == 0;
}

} // namespace plat
