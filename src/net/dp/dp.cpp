/*
 * Puts a flat set of functions with number results in front of dp_s, which does the work behind a
 * handle. dpCreate reads a transport file or a launch file, lets FindServers connect and if need
 * be start a server on this machine, and gives the links to a new dp_s. From then on the calls go
 * to that object, and ToResult turns its yes or no into 0 or 1. What the server sends is taken in
 * by dp_s::Receive, so somebody has to keep calling it: EnterSession while dpCreate blocks, the
 * caller through dpReceive later. The handle is the caller's until dpDestroy.
 */
#include "net/dp/dp.h"

#include "net/dp/session_handle.h"

#include <algorithm>

namespace veln {

// Two names share the value 1: from dpReceive it means nothing now, elsewhere a failure.
static constexpr i32 k_Done = 0, k_Failed = 1, k_NothingNow = 1, k_NothingToDownload = 2, k_NotReady = 6, k_Lost = 12;

static i32 ToResult(bool done)
{
    return done ? k_Done : k_Failed;
}

// ---- ways to connect ------------------------------------------------------------------------------------------------

static dpDriverInfo MakeDriver(std::string_view name, bool isInternet)
{
    dpDriverInfo driver {};
    TakeText(driver.name, name);
    driver.capsA = isInternet ? 0x21 : 0x01;
    return driver;
}

// A file that cannot be read or parsed is skipped and the result is still 0. The callback runs
// before this returns and gets references to temporaries, so it has to copy what it wants to keep.
i32 dpEnumTransports(const char* folder, dpOnTransport onTransport, void* context)
{
    plat::Files& files = plat::Current().GetFiles();
    for (const plat::Found& found : files.List(folder, "*.txt")) {
        const std::string path = std::string(folder) + "/" + found.name;
        dpFileInfo info {};
        const auto text = files.ReadText(path);
        const auto file = text ? ParseTransportFile(*text) : std::nullopt;
        // At most 127 characters fit. The copy below adds no end mark: the last byte stays zero
        // from the initialisation of info.
        if (!file || path.size() >= sizeof info.path)
            continue;
        path.copy(info.path, sizeof info.path - 1);
        onTransport(info, MakeDriver(file->name, file->isInternet), context);
    }
    return k_Done;
}

i32 dpEnumPorts(const dpFileInfo&, std::span<dpPort>, i32* count)
{
    *count = 0;
    return k_Done;
}

using Links = std::vector<std::unique_ptr<ServerLink>>;

static bool IsHere(const ServerLine& server)
{
    return server.address.IsThisMachine();
}

// One with accounts is started by its owner: another one in its place would let everybody in.
static bool MayStart(const ServerLine& server)
{
    return IsHere(server) && server.id == ServerId {};
}

// Begins the server of this machine, which ends when nobody is left.
static Links StartServer(const ServerLine& server)
{
    plat::Machine& machine = plat::Current();
    // The port comes from the same line that Connect uses below, so the new server is looked for
    // where it was told to listen.
    const std::string arguments[] = { "--detach", "--port", std::to_string(server.address.port) };
    machine.GetNetwork().Run("kx3server", arguments);
    // Another shell may have been faster: then its server is there.
    return Connect(machine.GetClock(), machine.GetNetwork(), { &server, 1 });
}

// The internet offers all servers that answer, a local network the first one, another machine before this one.
static Links FindServers(std::span<const ServerLine> servers, bool isInternet)
{
    plat::Machine& machine = plat::Current();
    Links links = Connect(machine.GetClock(), machine.GetNetwork(), servers);

    const auto here = std::ranges::find_if(servers, MayStart);
    const auto isLinkHere = [](const auto& link) { return IsHere(link->GetServer()); };
    // Say two other machines answer and the list has a line that may be started here. On the
    // internet a server is still started, because none of the links leads to this machine; on a
    // local network the two are enough.
    const bool hasEnough = isInternet ? std::ranges::any_of(links, isLinkHere) : !links.empty();
    if (here != servers.end() && !hasEnough)
        std::ranges::move(StartServer(*here), std::back_inserter(links));
    if (!isInternet && links.size() > 1) {
        // Other machines move to the front and keep their order, then all but the first link are
        // destroyed. With this machine, B and C the order becomes B, C, this machine, and B stays.
        std::ranges::stable_partition(links, std::not_fn(isLinkHere));
        links.resize(1);
    }
    return links;
}

// Waits until the player is in the session that the file names.
static i32 EnterSession(dp_s* handle, const LaunchFile& file)
{
    enum class Stage { Opening, Open, Inside, Failed } stage = Stage::Opening;
    // Neither callback captures anything, so both can be passed as plain function pointers; the
    // stage reaches them through the context instead.
    const auto onOpen = [](const SessionBlock* block, void* context) {
        *static_cast<Stage*>(context) = block != nullptr ? Stage::Open : Stage::Failed;
    };
    const auto onPlayer = [](u16, const char* name, void* context) {
        *static_cast<Stage*>(context) = name != nullptr ? Stage::Inside : Stage::Failed;
    };
    handle->OpenNamed(file.session, onOpen, &stage);

    constexpr u32 k_LongestMs = 5000;
    const plat::Clock& clock = plat::Current().GetClock();
    const u32 start = clock.NowMs();
    // The unsigned difference stays right when the clock wraps: from 0xFFFFFF00 to 0x100 it gives
    // 512 ms.
    while (stage != Stage::Inside && stage != Stage::Failed && clock.NowMs() - start < k_LongestMs) {
        Packet packet;
        // Called for what it sets off: the callbacks run inside it, and without them the stage
        // would never move.
        if (handle->Receive(&packet) == dp_s::Arrival::Lost)
            return k_Lost;
        if (stage == Stage::Open)
            handle->CreatePlayer(file.player, onPlayer, &stage);
        if (stage != Stage::Inside)
            handle->Wait(k_LongestMs);
    }
    return ToResult(stage == Stage::Inside);
}

static i32 CreateFromLaunchFile(dp_s** handle, const char* name)
{
    const auto bytes = plat::Current().GetFiles().Read(name);
    const auto file
        = bytes ? ParseLaunchFile({ reinterpret_cast<const char*>(bytes->data()), bytes->size() }) : std::nullopt;
    if (!file)
        return k_Failed;
    const ServerLine server { file->server };
    // As for a local network, so at most one link comes back.
    Links links = FindServers({ &server, 1 }, false);
    if (links.empty())
        return k_Failed;
    // Owned here until the player is inside. On a failure or timeout the object is destroyed with
    // its links, and the caller's handle stays null.
    auto created = std::make_unique<dp_s>(dpFileInfo {}, MakeDriver(file->session, false), std::move(links));
    const i32 result = EnterSession(created.get(), *file);
    if (result == k_Done)
        *handle = created.release();
    return result;
}

// The launch file counts only when info is null; with both null the call fails. The handle is set
// to null first, so it is null after each failure.
i32 dpCreate(dp_s** handle, const dpFileInfo* info, const dpParams*, const char* launchFile)
{
    *handle = nullptr;
    if (info == nullptr)
        return launchFile != nullptr ? CreateFromLaunchFile(handle, launchFile) : k_Failed;
    // The file is read anew, so what it says now counts, not what it said when the transports were
    // listed.
    const auto text = plat::Current().GetFiles().ReadText(info->path);
    const auto file = text ? ParseTransportFile(*text) : std::nullopt;
    if (!file)
        return k_Failed;
    Links links = FindServers(file->servers, file->isInternet);
    if (links.empty())
        return k_Failed;
    *handle = new dp_s(*info, MakeDriver(file->name, file->isInternet), std::move(links));
    return k_Done;
}

// Null is allowed and gives 0, not 12 as in most calls with a handle: delete does nothing then.
i32 dpDestroy(dp_s* handle)
{
    delete handle;
    return k_Done;
}

i32 dpGetCurrentTransportInfo(dp_s* handle, dpFileInfo* file, dpDriverInfo* driver)
{
    if (handle == nullptr)
        return k_Lost;
    *file = handle->GetFile();
    *driver = handle->GetDriver();
    return k_Done;
}

// ---- the game server ------------------------------------------------------------------------------------------------

i32 dpSetGameServerEx(dp_s* handle, const char* name)
{
    if (handle == nullptr)
        return k_Lost;
    if (name != nullptr)
        return ToResult(handle->SelectServer(name));
    handle->LeaveServer();
    return k_Done;
}

i32 _dala(dp_s* handle, const char* user, const char* password)
{
    return handle != nullptr ? ToResult(handle->Login(user, password)) : k_Lost;
}

void _daoot(dp_s*) { }

i32 dpGetAppVersion(dp_s* handle, dpVersion* version)
{
    return handle != nullptr ? ToResult(handle->IsUpdateOffered(&version->offered)) : k_Lost;
}

i32 dpDownloadUpdate(dp_s*, const dpVersion&)
{
    return k_NothingToDownload;
}

i32 dpRequestObjectDeltas(dp_s* handle, bool on, std::span<const u8> key)
{
    if (handle == nullptr)
        return k_Lost;
    return ToResult(on ? handle->Watch(key) : handle->Unwatch(key));
}

// ---- sessions -------------------------------------------------------------------------------------------------------

i32 dpOpen(dp_s* handle, const SessionBlock* block, dpOnOpen onOpen, void* context)
{
    return handle != nullptr ? ToResult(handle->Open(block, onOpen, context)) : k_Lost;
}

i32 dpClose(dp_s* handle)
{
    return handle != nullptr ? ToResult(handle->Close()) : k_Lost;
}

// A null handle counts as ready, since there is no close to wait for.
i32 dpReadyToFreeze(dp_s* handle)
{
    return handle != nullptr && handle->IsClosing() ? k_NotReady : k_Done;
}

i32 dpGetSessionDesc(dp_s* handle, SessionBlock* block)
{
    if (handle == nullptr || !handle->IsInSession())
        return handle == nullptr ? k_Lost : k_Failed;
    *block = ToBlock(handle->GetSession());
    return k_Done;
}

i32 dpSetSessionDesc(dp_s* handle, const SessionBlock& block)
{
    return handle != nullptr ? ToResult(handle->Describe(ToFields(block))) : k_Lost;
}

i32 dpEnableNewPlayers(dp_s* handle, bool on)
{
    return handle != nullptr ? ToResult(handle->Admit(on)) : k_Lost;
}

// Works from the block alone and leaves the handle unused. The length is only written, never read
// as room, so the key buffer must hold a whole session key.
void dpGetSessionId(dp_s*, const SessionBlock& block, u8* key, i32* length)
{
    const SessionFields session = ToFields(block);
    *length = session.GetKey() != 0 ? sizeof session.key : 0;
    std::copy_n(session.key, *length, key);
}

i32 dpGetCaps(dp_s* handle, dpCaps* caps)
{
    if (handle == nullptr)
        return k_Lost;
    *caps = { sizeof *caps, handle->IsHost(), handle->GetHost() };
    return k_Done;
}

i32 dpSetPingIntervals(dp_s* handle, u32, u32)
{
    return handle != nullptr ? k_Done : k_Lost;
}

// ---- players --------------------------------------------------------------------------------------------------------

i32 dpCreatePlayer(dp_s* handle, dpOnPlayer onPlayer, void* context, const char* name)
{
    return handle != nullptr ? ToResult(handle->CreatePlayer(name, onPlayer, context)) : k_Lost;
}

i32 dpDestroyPlayer(dp_s* handle, u16 id)
{
    return handle != nullptr ? ToResult(handle->RemovePlayer(id)) : k_Lost;
}

i32 dpSetPlayerName(dp_s* handle, u16 id, const char* name)
{
    return handle != nullptr ? ToResult(handle->SetName(id, name)) : k_Lost;
}

i32 dpSetPlayerBlob(dp_s* handle, u16 id, std::span<const u8> blob)
{
    return handle != nullptr ? ToResult(handle->SetBlob(id, blob)) : k_Lost;
}

i32 dpSetPlayerData(dp_s* handle, u16 id, std::span<const u8> data)
{
    return handle != nullptr ? ToResult(handle->SetData(id, data)) : k_Lost;
}

// With 100 bytes kept and room for 64, the first 64 are copied, size becomes 64 and the result is
// 0. After a failure size is as it was.
i32 dpGetPlayerData(dp_s* handle, u16 id, u8* data, i32* size)
{
    const std::vector<u8>* known = handle != nullptr ? handle->GetData(id) : nullptr;
    // A negative room has to be caught here: std::min below would choose it over the real length.
    if (known == nullptr || *size < 0)
        return handle == nullptr ? k_Lost : k_Failed;
    *size = std::min(*size, static_cast<i32>(known->size()));
    std::copy_n(known->begin(), *size, data);
    return k_Done;
}

// ---- messages -------------------------------------------------------------------------------------------------------

i32 dpSend(dp_s* handle, u16, u16 to, bool, std::span<const u8> bytes)
{
    return handle != nullptr ? ToResult(handle->Send(to, bytes)) : k_Lost;
}

i32 dpReceive(dp_s* handle, u16* from, u16* to, u8* bytes, u32* size)
{
    // Size becomes 0 before anything can return, so a caller who gets no packet never sees its own
    // room as a length.
    const std::size_t room = std::exchange(*size, 0);
    if (handle == nullptr)
        return k_Lost;
    Packet packet;
    switch (handle->Receive(&packet)) {
    case dp_s::Arrival::Lost: return k_Lost;
    case dp_s::Arrival::Nothing: return k_NothingNow;
    case dp_s::Arrival::Packet: break;
    }
    *from = packet.from;
    *to = packet.to;
    *size = static_cast<u32>(std::min(room, packet.bytes.size()));
    // A packet longer than the room is cut: of 120 bytes with room for 100, the first 100 are
    // copied, size says 100 and the result is still 0.
    std::copy_n(packet.bytes.begin(), *size, bytes);
    return k_Done;
}

} // namespace veln
