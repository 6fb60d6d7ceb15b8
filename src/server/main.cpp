// kx3server: where players meet.
#include "core/base/text.h"
#include "net/dp/server_link.h"
#include "platform/files.h"
#include "platform/sockets.h"
#include "platform/thread_clock.h"
#include "server/game_server.h"

#include <fcntl.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <termios.h>
#include <unistd.h>

#include <algorithm>
#include <charconv>
#include <filesystem>
#include <iostream>

namespace fs = std::filesystem;
using namespace veln;

namespace {

// Runs the server on its own or adds an account to its file. main reads the options and calls
// AddAccount if a name is given, otherwise Serve. Serve takes the port and then either steps a
// GameServer or, if players of this machine already have one there, passes the network's bytes on
// to it; when that one ends, it tries for the port again and may become the server itself. The
// accounts file is looked at while serving, so an account added by another process counts without
// a restart.
struct ServerOptions
{
    u16 port = k_DefaultPort;
    bool wholeNetwork = false;
    bool detaches = false;
    fs::path accounts;
    std::string newAccount;
};

// The accounts as they stand on the disk: a new one is valid at once.
class AccountsFile
{
public:
    // The folder is made absolute at once, because Detach later changes to "/" and a relative path
    // would then lead elsewhere.
    explicit AccountsFile(const fs::path& path)
        : m_folder(fs::absolute(path).parent_path())
        , m_name(path.filename())
    { }

    std::optional<Accounts> Read()
    {
        // The time is noted before the text is read: if the file is replaced in between,
        // HasChanged sees a different time and it is read again. The other way round that change
        // would be missed.
        m_written = GetTime();
        const auto text = m_folder.ReadText(m_name);
        return text ? Accounts::Parse(*text) : std::nullopt;
    }
    bool Write(const Accounts& accounts) { return m_folder.Replace(m_name, AsBytes(accounts.Format())); }
    bool HasChanged() { return GetTime() != m_written; }
    bool Exists() { return m_folder.Exists(m_name); }
    std::shared_ptr<void> Lock() { return m_folder.Lock(); }

private:
    fs::file_time_type GetTime()
    {
        std::error_code error;
        // With an error code it does not throw: a file that is not there gets the lowest time, so
        // its going and coming count as changes.
        return fs::last_write_time(m_folder.HostPath(m_name), error);
    }

    plat::DiskFiles m_folder;
    const std::string m_name;
    fs::file_time_type m_written;
};

} // namespace

static void PrintHelp()
{
    std::cout
        << "kx3server [--port " << k_DefaultPort
        << "] [--lan] [--accounts FILE] [--detach]\n"
           "kx3server --accounts FILE --add NAME\n\n"
           "Brings the players of this machine together, with --lan those of the whole network. With accounts only\n"
           "those play who have one; --add makes one and asks for its password. With --detach it runs on by itself\n"
           "and ends when nobody is left.\n";
}

static bool ReadPort(std::string_view text, u16* port)
{
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), *port);
    // The text must end in a zero, as *end is read behind the last digit. "80x" stops at the x,
    // "70000" does not fit into 16 bits, and "0" is refused.
    return error == std::errc() && *end == '\0' && *port != 0;
}

static std::optional<ServerOptions> ReadOptions(std::span<char*> arguments)
{
    ServerOptions options;
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        const std::string_view argument = arguments[i];
        // Empty behind the last argument. An option that lacks its value, or has a bad one, thus
        // falls through to the help text below.
        const std::string_view value = i + 1 < arguments.size() ? arguments[i + 1] : "";
        if (argument == "--lan") {
            options.wholeNetwork = true;
        } else if (argument == "--detach") {
            options.detaches = true;
        } else if (argument == "--port" && ReadPort(value, &options.port)) {
            ++i;
        } else if (argument == "--accounts" && !value.empty()) {
            options.accounts = arguments[++i];
        } else if (argument == "--add" && !value.empty()) {
            options.newAccount = arguments[++i];
        } else {
            PrintHelp();
            if (argument == "--help" || argument == "-h")
                std::exit(0);
            std::cerr << "\nNot understood: " << argument << "\n";
            return std::nullopt;
        }
    }
    return options;
}

// ---- accounts -------------------------------------------------------------------------------------------------------

// Without showing it, where somebody types it.
static std::string AskPassword(const std::string& name)
{
    termios before {};
    // Fails where the input is no terminal, so a password from a pipe is read without a prompt.
    const bool isTyped = tcgetattr(STDIN_FILENO, &before) == 0;
    if (isTyped) {
        std::cout << "Password of " << name << ": " << std::flush;
        termios silent = before;
        silent.c_lflag &= ~static_cast<tcflag_t>(ECHO);
        tcsetattr(STDIN_FILENO, TCSAFLUSH, &silent);
    }
    std::string password;
    std::getline(std::cin, password);
    if (isTyped) {
        // Puts back the settings from before the echo was turned off. The line break that was
        // typed did not show either, so one is printed.
        tcsetattr(STDIN_FILENO, TCSAFLUSH, &before);
        std::cout << "\n";
    }
    return password;
}

// What the fields of the login page take.
static constexpr std::size_t k_MostTyped = 31;

static bool CanBeTyped(std::string_view text)
{
    // Bytes from 0x80 up are refused whether char is signed or not: they are either negative or
    // above 0x7f.
    const bool isPlain = std::ranges::all_of(text, [](char c) { return c >= ' ' && c < 0x7f; });
    return isPlain && !text.empty() && text.size() <= k_MostTyped;
}

static bool IsUsableName(std::string_view name)
{
    // CanBeTyped comes first, for it refuses the empty text that front and back must not be called
    // on.
    return CanBeTyped(name) && name.front() != ' ' && name.back() != ' ';
}

static int AddAccount(const ServerOptions& options)
{
    const std::string& name = options.newAccount;
    if (!IsUsableName(name)) {
        std::cerr << "A name has at most " << k_MostTyped << " plain letters, and no blank at its ends\n";
        return 1;
    }
    std::string password = AskPassword(name);

    AccountsFile file(options.accounts);
    // Taken after the password is typed, so that nobody waits for the typing, and held across
    // reading and writing: otherwise two programs could start from the same accounts and the later
    // one would drop the other's.
    const auto lock = file.Lock(); // others may be adding accounts, too
    // A new set is made just where there is no file. One that exists but cannot be read leads to
    // the error below and is not overwritten.
    auto accounts = file.Exists() ? file.Read() : Accounts::Make();
    if (!accounts) {
        std::cerr << options.accounts << " holds something else, or cannot be read\n";
        return 1;
    }
    const auto key = CanBeTyped(password) ? MakePublicKey(accounts->serverId, name, password) : std::nullopt;
    // Unlike a plain memset this is not optimised away, although the text is not read again.
    explicit_bzero(password.data(), password.size());
    if (!key) {
        std::cerr << "A password has 1 to " << k_MostTyped << " plain letters\n";
        return 1;
    }
    // A name that is there already gets the new key, so --add also changes a password.
    accounts->keys[name] = *key;
    if (!file.Write(*accounts)) {
        std::cerr << options.accounts << " cannot be written\n";
        return 1;
    }
    std::cout << name << " can play now\n";
    return 0;
}

// ---- serving --------------------------------------------------------------------------------------------------------

static void PrintLine(const ServerOptions& options, const std::optional<Accounts>& accounts)
{
    char name[64] = "";
    gethostname(name, sizeof name - 1);
    std::cout << "The others write this line into " << (accounts ? "veln/online.txt" : "veln/lan.txt") << ":\n\n    "
              << plat::Sockets::GetOwnAddress();
    if (options.port != k_DefaultPort)
        std::cout << ":" << options.port;
    if (accounts)
        std::cout << " " << ToHex(accounts->serverId);
    // std::endl flushes, which matters before Detach: _exit does not write out what is still
    // buffered.
    std::cout << " " << name << "\n" << std::endl;
}

// The part that goes on returns; the other one has told whoever started it that the server listens.
static void Detach()
{
    if (fork() != 0)
        _exit(0);
    // A session of its own, so that closing the terminal does not end the server.
    setsid();
    const int nothing = open("/dev/null", O_RDWR);
    for (int file : { STDIN_FILENO, STDOUT_FILENO, STDERR_FILENO })
        dup2(nothing, file);
    [[maybe_unused]] const int result = chdir("/");
}

// Brings everybody who comes from the network to the players of this machine. Returns when their server has ended.
static void LeadTo(ServerLink& local, plat::Network& network, plat::Listener& listener)
{
    using Ends = std::array<std::unique_ptr<plat::Stream>, 2>;
    // One round in one direction, at most 64 KiB. False when receiving or sending fails, and then
    // the pair is dropped.
    const auto pass = [](plat::Stream& from, plat::Stream& to) {
        u8 room[64 << 10]; // as much as the system keeps
        const auto count = from.Receive(room);
        return count && to.Send({ room, *count });
    };
    std::vector<Ends> guests;
    plat::ThreadClock clock;
    while (!local.IsLost()) {
        while (auto guest = listener.Accept()) {
            // Each guest gets a connection of his own to the local server. If none comes about,
            // his stream is closed at the end of this round.
            auto streams = network.Connect({ &local.GetServer().address, 1 }, 1000);
            if (streams[0])
                guests.push_back({ std::move(guest), std::move(streams[0]) });
        }
        // The test does the passing itself, which works because erase_if applies it once to each
        // pair.
        std::erase_if(guests, [&](const Ends& ends) { return !pass(*ends[0], *ends[1]) || !pass(*ends[1], *ends[0]); });
        while (local.Next()) { } // answers its pings: it stays for as long as somebody does
        clock.Wait(10);
    }
}

static int ServeGuests(GameServer server, std::optional<AccountsFile>& file, bool ends)
{
    constexpr u32 k_StepMs = 30, k_LookEvery = 1000, k_EndsAfter = 10'000;
    plat::ThreadClock clock;
    // Starts as if a guest had just been there, so a server that ends by itself waits ten seconds
    // for its first one.
    u32 lastGuest = clock.NowMs(), lastLook = lastGuest;
    for (;;) {
        const u32 now = clock.NowMs();
        server.Step(now);
        if (server.CountGuests() > 0)
            lastGuest = now;
        // The unsigned difference stays right when the clock wraps around.
        if (ends && now - lastGuest >= k_EndsAfter)
            return 0;
        if (file && now - lastLook >= k_LookEvery) {
            lastLook = now;
            if (file->HasChanged())
                if (auto changed = file->Read())
                    server.SetAccounts(std::move(*changed));
        }
        clock.Wait(k_StepMs);
    }
}

namespace {

struct Place
{
    std::unique_ptr<plat::Listener> listener;       // null: the port is taken
    std::vector<std::unique_ptr<ServerLink>> local; // to the server that players of this machine have begun
};

} // namespace

static Place TakePlace(const ServerOptions& options, plat::Clock& clock, plat::Sockets& network)
{
    Place place { network.Listen(options.port, options.wholeNetwork), {} };
    if (place.listener)
        return place;
    const ServerLine here { { "127.0.0.1", options.port }, {}, "" };
    place.local = Connect(clock, network, { &here, 1 });
    if (options.wholeNetwork && !options.detaches)
        place.listener = network.Listen({ plat::Sockets::GetOwnAddress(), options.port });
    return place;
}

static int Serve(const ServerOptions& options)
{
    std::optional<AccountsFile> file;
    std::optional<Accounts> accounts;
    if (!options.accounts.empty()) {
        accounts = file.emplace(options.accounts).Read();
        if (!accounts) {
            std::cerr << options.accounts << " has no accounts that can be read: --add makes one\n";
            return 1;
        }
    }
    plat::ThreadClock clock;
    plat::Sockets network;
    for (bool isFirst = true;; isFirst = false) {
        Place place = TakePlace(options, clock, network);
        if (!place.listener) {
            if (options.detaches) // a shell has nobody to tell; another player may have been faster
                return options.wholeNetwork || place.local.empty() ? 1 : 0;
            std::cerr << "Port " << options.port << " is taken: a server runs already, or --port chooses another one\n";
            return 1;
        }
        if (options.wholeNetwork && isFirst)
            PrintLine(options, accounts);
        // Not before the port is taken, since the end of the first process means that the server
        // listens.
        if (options.detaches)
            Detach();
        // With accounts it serves the network itself even if a local server runs, instead of
        // leading guests to that one. The link is closed first, as it would keep that server
        // going.
        if (place.local.empty() || accounts) {
            place.local.clear();
            return ServeGuests(GameServer(std::move(place.listener), { accounts }), file, options.detaches);
        }
        // After this the place is given up at the end of the round, so the port is free when
        // TakePlace asks for it again.
        LeadTo(*place.local[0], network, *place.listener); // its players may begin the next one
    }
}

int main(int count, char** arguments)
{
    umask(077); // accounts are for their owner
    rlimit files {};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max; // each player takes one
    setrlimit(RLIMIT_NOFILE, &files);

    const auto options = ReadOptions({ arguments + 1, arguments + count });
    if (!options)
        return 1;
    if (!options->newAccount.empty() && options->accounts.empty()) {
        std::cerr << "--add needs --accounts FILE\n";
        return 1;
    }
    return options->newAccount.empty() ? Serve(*options) : AddAccount(*options);
}
