/*
 * Carries out what the program asks of the game servers and keeps the state that the answers are
 * checked against. A request is checked against the place, the host and the own player, then
 * written as a frame to the chosen server; true means no more than that it went out. Answers come
 * later through Receive, which runs the stored callbacks or fills packets. A server must be chosen
 * before a session can be opened, and a player can be created only inside one. Leaving a server
 * undoes this in turn: session, watches, then the choice itself.
 */
#include "net/dp/session_handle.h"

#include "core/base/text.h"

#include <algorithm>

namespace veln {

dp_s::dp_s(const dpFileInfo& file, const dpDriverInfo& driver, std::vector<std::unique_ptr<ServerLink>> servers)
    : m_file(file)
    , m_driver(driver)
{
    for (auto& link : servers)
        m_servers.push_back({ std::move(link) });
    constexpr u16 k_Internet = 0x20;
    // Without this bit there is nothing to choose, and the first server is taken at once; the list
    // must not be empty then.
    if ((driver.capsA & k_Internet) == 0)
        m_server = m_servers.front().link.get();
}

// ---- servers --------------------------------------------------------------------------------------------------------

bool dp_s::IsLost() const
{
    if (m_server != nullptr)
        return m_server->IsLost();
    // With no server chosen, one that still answers is enough. An empty list counts as lost.
    return std::ranges::all_of(m_servers, [](const ListedServer& server) { return server.link->IsLost(); });
}

bool dp_s::SelectServer(std::string_view name)
{
    const auto isMeant = [&](const ListedServer& server) { return server.link->GetServer().name == name; };
    const auto found = std::ranges::find_if(m_servers, isMeant);
    // An unknown or lost server leaves the present choice as it is.
    if (found == m_servers.end() || found->link->IsLost())
        return false;
    // Choosing the same server again keeps its session and watches.
    if (found->link.get() != m_server) {
        LeaveServer();
        m_server = found->link.get();
    }
    return true;
}

void dp_s::LeaveServer()
{
    Close();
    // Unwatch erases the entry and then still sends the key, so it gets a copy and not a view into
    // the entry. Each round removes one watch, which ends the loop.
    while (!m_watches.empty())
        Unwatch(std::vector(m_watches.back().key));
    // Last, since closing and unwatching still write to this server.
    m_server = nullptr;
}

bool dp_s::Login(std::string_view user, std::string_view password)
{
    if (m_server == nullptr || user.size() > k_MostUserName)
        return false;
    const GreetingBody& greeting = m_server->GetGreeting();
    Signature signature {};
    // A server that asks for no login still gets the user's name, with the signature left as
    // initialised.
    if (greeting.asksForLogin) {
        const auto signedNow = Sign(std::to_array(greeting.challenge), m_server->GetServer().id, user, password);
        if (!signedNow)
            return false;
        signature = *signedNow;
    }
    return Write(Frame::Login, signature, AsBytes(user));
}

bool dp_s::IsUpdateOffered(u32* offered) const
{
    *offered = m_server != nullptr ? m_server->GetGreeting().offeredUpdate : 0;
    return m_server != nullptr;
}

// Game servers are told about from their greetings and pings.
bool dp_s::TellServers(Packet* packet)
{
    // Tells one change per call and starts from the front each time; isTold keeps a server from
    // being told twice.
    for (std::size_t i = 0; i < m_servers.size() && m_listsServers; ++i) {
        ListedServer& server = m_servers[i];
        const bool isThere = !server.link->IsLost();
        const bool hasChanged = server.link->HasNewPing();
        // Passed over are servers that are there, told and without a new ping, and lost ones that
        // were never told or whose end has been told.
        if (isThere == server.isTold && !(isThere && hasChanged))
            continue;

        DeltaHead head;
        head.change = static_cast<u32>(!isThere ? Change::Deleted : server.isTold ? Change::Changed : Change::Created);
        head.set = MakeObjectKey(std::to_array<u8>({ k_ClassServer }));
        // Servers are numbered from 1, low byte first: the first is 1, 0, and the 300th is 0x2C,
        // 0x01.
        const u8 number[] = { k_ClassServer, static_cast<u8>(i + 1), static_cast<u8>((i + 1) >> 8) };
        head.object = MakeObjectKey(number);
        ServerFields fields;
        TakeText(std::span(fields.name).first(64), server.link->GetServer().name);
        fields.ping = server.link->GetPing().ping;
        fields.players = server.link->GetPing().players;
        server.isTold = isThere;
        packet->Pack(head, fields);
        return true;
    }
    return false;
}

// ---- sets of objects ------------------------------------------------------------------------------------------------

bool dp_s::Watch(std::span<const u8> key)
{
    // Watching a set again starts it over. For servers this clears isTold, so those present are
    // all told as Created once more.
    Unwatch(key);
    const u8 kind = key.empty() ? u8 { 0 } : key[0];
    if (kind == k_ClassServer)
        m_listsServers = true;
    // The set of sessions is the class byte alone; a set of players adds the four bytes of the
    // session's key.
    const bool asksServer = (kind == k_ClassSession && key.size() == 1) || (kind == k_ClassPlayer && key.size() == 5);
    // Sets that the server need not be asked for are accepted without a frame. A session key of
    // another length is refused.
    if (!asksServer)
        return kind == k_ClassServer || kind == k_ClassOther || kind == k_ClassPlayer;

    // Zero is never given out: after 65535 the sum wraps to 0 in 16 bits, and the maximum makes it
    // 1.
    m_lastWatch = std::max<u16>(m_lastWatch + 1, 1);
    m_watches.push_back({ m_lastWatch, { key.begin(), key.end() } });
    return Write(Frame::Watch, m_lastWatch, key);
}

// What is still on its way carries a number that nobody knows any more.
bool dp_s::Unwatch(std::span<const u8> key)
{
    if (!key.empty() && key[0] == k_ClassServer) {
        m_listsServers = false;
        for (ListedServer& server : m_servers)
            server.isTold = false;
    }
    const auto found
        = std::ranges::find_if(m_watches, [&](const WatchedSet& watch) { return std::ranges::equal(watch.key, key); });
    // A set that was not watched counts as withdrawn, as long as there is a server at all.
    if (found == m_watches.end())
        return m_server != nullptr || !m_servers.empty();
    // Read before the erase, which ends the life of the entry.
    const u16 number = found->number;
    m_watches.erase(found);
    return Write(Frame::Unwatch, number, key);
}

const dp_s::WatchedSet* dp_s::FindWatch(u16 number, ObjectClass kind) const
{
    const auto found = std::ranges::find(m_watches, number, &WatchedSet::number);
    // The class is compared too, so that a number under the wrong kind of frame finds nothing.
    // Watch stores no empty keys, so the first byte is there. The pointer holds until m_watches
    // changes.
    return found != m_watches.end() && found->key[0] == kind ? &*found : nullptr;
}

// ---- sessions -------------------------------------------------------------------------------------------------------

bool dp_s::BeginOpening(bool sent, dpOnOpen onOpen, void* context)
{
    // The request has been written by the caller already. If that failed, the place stays Outside
    // and the callback is not kept.
    if (!sent)
        return false;
    m_place = Place::Opening;
    m_onOpen = onOpen;
    m_openContext = context;
    return true;
}

bool dp_s::Open(const SessionBlock* block, dpOnOpen onOpen, void* context)
{
    if (m_place != Place::Outside)
        return false;
    // No block means any session will do.
    return BeginOpening(block != nullptr ? Write(Frame::Open, *block) : Write(Frame::OpenAny), onOpen, context);
}

bool dp_s::OpenNamed(std::string_view name, dpOnOpen onOpen, void* context)
{
    std::array<char, sizeof SessionFields::name> field {};
    TakeText(field, name);
    // The place is checked first, so nothing is sent while a session is open or opening.
    return m_place == Place::Outside && BeginOpening(Write(Frame::OpenNamed, field), onOpen, context);
}

bool dp_s::Close()
{
    if (m_place == Place::Outside)
        return m_server != nullptr;
    // While still opening, no session key is known and there is no player set to forget.
    if (IsInSession()) {
        // The server forgets this set itself when it hears of the close.
        const u8* key = m_session.key;
        const std::vector<u8> players { k_ClassPlayer, key[0], key[1], key[2], key[3] };
        std::erase_if(m_watches, [&](const WatchedSet& watch) { return watch.key == players; });
    }
    EndSession();
    // m_server is not null here: the place leaves Outside only after a successful write, and
    // LeaveServer closes before it drops the server.
    return m_server->CloseSession();
}

void dp_s::EndSession()
{
    m_place = Place::Outside;
    m_session = {};
    m_host = 0;
    m_hasPlayer = false;
    m_data.clear();
    // Callbacks still waiting are dropped without being called.
    m_onOpen = nullptr;
    m_onPlayer = nullptr;
}

bool dp_s::Describe(const SessionFields& session)
{
    if (!IsHost())
        return false;
    // The host changes his own copy at once and does not wait for the server to send it back.
    m_session.TakeDescription(session);
    return Write(Frame::Describe, session);
}

bool dp_s::Admit(bool on)
{
    return IsHost() && Write(Frame::Admit, u8 { on });
}

// ---- players --------------------------------------------------------------------------------------------------------

bool dp_s::CreatePlayer(std::string_view name, dpOnPlayer onPlayer, void* context)
{
    // One player per session and one request at a time; a waiting callback means that the answer
    // is still due.
    if (!IsInSession() || m_hasPlayer || m_onPlayer != nullptr)
        return false;
    m_onPlayer = onPlayer;
    m_playerContext = context;
    std::array<char, k_NameSize> field {};
    TakeText(field, name);
    return Write(Frame::CreatePlayer, field);
}

bool dp_s::RemovePlayer(u16 id)
{
    // The host cannot remove himself this way.
    return IsHost() && id != GetId() && Write(Frame::RemovePlayer, id);
}

bool dp_s::SetName(u16 id, std::string_view name)
{
    if (!IsOwnPlayer(id))
        return false;
    if (GetText(m_player.name) == name) // and everybody knows it
        return true;
    TakeText(m_player.name, name);
    return Write(Frame::SetName, m_player.name);
}

bool dp_s::SetBlob(u16 id, std::span<const u8> blob)
{
    if (!IsOwnPlayer(id))
        return false;
    m_player.SetBlob(blob);
    // Sent from the stored copy, so that the others get what this side has kept.
    return Write(Frame::SetBlob, std::span<const u8>(m_player.blob, m_player.blobLength));
}

bool dp_s::SetData(u16 id, std::span<const u8> data)
{
    if (!IsOwnPlayer(id) || data.size() > k_MostData)
        return false;
    // Stored under the own id as well, so GetData answers for this player like for the others.
    m_data[id].assign(data.begin(), data.end());
    return Write(Frame::SetData, data);
}

const std::vector<u8>* dp_s::GetData(u16 id) const
{
    const auto found = m_data.find(id);
    // The pointer holds until the session ends; newer data for the same player is written into the
    // same vector.
    return found != m_data.end() ? &found->second : nullptr;
}

bool dp_s::Send(u16 to, std::span<const u8> packet)
{
    const bool isGood = !packet.empty() && packet.size() <= k_MostPacket && packet[0] != k_FromLibrary;
    // Having a player implies being in a session, since EndSession clears m_hasPlayer.
    return m_hasPlayer && isGood && Write(Frame::Send, to, packet);
}

} // namespace veln
