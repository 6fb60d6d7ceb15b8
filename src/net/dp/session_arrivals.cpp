// What the server says, and what the program hears of it.
#include "net/dp/session_handle.h"

#include <algorithm>
#include <utility>

namespace veln {

// Gives at most one packet per call, so a caller who wants everything calls again until it gets
// Nothing or Lost. A loss is told last, when the chosen server's frames and the news of the server
// list have run dry.
dp_s::Arrival dp_s::Receive(Packet* packet)
{
    // Frames of servers that are not chosen are dropped; TellServers asks their links directly for
    // loss and ping.
    for (const ListedServer& server : m_servers) {
        if (server.link.get() != m_server) {
            while (server.link->Next()) { }
        }
    }
    // Callbacks may choose another server.
    while (m_server != nullptr) {
        const auto frame = m_server->Next();
        if (!frame)
            break;
        if (Take(*frame, packet))
            return Arrival::Packet;
    }
    if (TellServers(packet))
        return Arrival::Packet;
    return IsLost() ? Arrival::Lost : Arrival::Nothing;
}

void dp_s::Wait(u32 ms)
{
    if (m_server != nullptr)
        m_server->Wait(ms);
}

// True: the program gets a packet.
bool dp_s::Take(const ReadFrame& frame, Packet* packet)
{
    ByteReader body(frame.body);
    switch (frame.kind) {
    case Frame::LoginAnswer: return TakeLoginAnswer(body, packet);
    case Frame::Session: return TakeSession(body, packet);
    case Frame::Player: return TakePlayer(body, packet);
    case Frame::Opened: TakeOpened(body); return false;
    case Frame::NotOpened: TakeRefusal(); return false;
    case Frame::PlayerCreated: TakePlayerCreated(body); return false;
    // These count only inside a session, so what still arrives after Close is ignored.
    default: return IsInSession() && TakeOfSession(frame.kind, body, packet);
    }
}

bool dp_s::TakeOfSession(Frame kind, ByteReader body, Packet* packet)
{
    const u16 id = body.ReadU16();
    switch (kind) {
    case Frame::Host: return TakeHost(id, packet);
    case Frame::Removed: return TakeRemoval(packet);
    case Frame::Gone: packet->Pack(u16 { 0x3264 }, id); return true;
    case Frame::Data: {
        // Longer data is cut at k_MostData. The program gets no packet for it and reads it through
        // GetData.
        const auto data = body.ReadBytes(std::min(body.GetLeft(), k_MostData));
        m_data[id].assign(data.begin(), data.end());
        return false;
    }
    case Frame::Packet: {
        packet->from = id;
        packet->to = body.ReadU16();
        const auto bytes = body.ReadBytes(std::min(body.GetLeft(), k_MostPacket));
        packet->bytes.assign(bytes.begin(), bytes.end());
        // Send refuses the same two cases, so both ends keep one rule. The packet has been
        // overwritten by now, even when the answer is false.
        return !bytes.empty() && bytes[0] != k_FromLibrary;
    }
    default: return false;
    }
}

bool dp_s::TakeLoginAnswer(ByteReader body, Packet* packet)
{
    const u32 status = body.ReadU32(), result = body.ReadU32();
    packet->Pack(u16 { 0x2D64 }, status, result);
    return !body.HasFailed();
}

// ---- objects --------------------------------------------------------------------------------------------------------

bool dp_s::TakeSession(ByteReader body, Packet* packet)
{
    // Null when the set was withdrawn or is of another class. Reading goes on all the same,
    // because the frame may describe the open session.
    const WatchedSet* watch = FindWatch(body.ReadU16(), k_ClassSession);
    DeltaHead head;
    head.change = body.ReadU8();
    auto session = body.Read<SessionFields>();
    if (body.HasFailed())
        return false;
    Clean(&session);
    // The own copy of the open session is kept up to date even when nobody watches sessions.
    const bool isOpen = IsInSession() && session.GetKey() == m_session.GetKey();
    if (isOpen)
        m_session = session;
    if (watch == nullptr)
        return false;

    if (isOpen)
        head.flags = k_IsInOpenSession;
    head.set = MakeObjectKey(watch->key);
    head.object = MakeObjectKey(session.key);
    packet->Pack(head, session);
    return true;
}

bool dp_s::TakePlayer(ByteReader body, Packet* packet)
{
    const WatchedSet* watch = FindWatch(body.ReadU16(), k_ClassPlayer);
    const u8 change = body.ReadU8();
    const u16 ping = body.ReadU16();
    auto player = body.Read<PlayerFields>();
    if (body.HasFailed() || watch == nullptr)
        return false;
    Clean(&player);
    PackPlayer(packet, static_cast<Change>(change), watch->key, ping, player);
    return true;
}

void dp_s::PackPlayer(
    Packet* packet, Change change, std::span<const u8> set, u16 ping, const PlayerFields& player) const
{
    DeltaHead head;
    head.ping = ping;
    head.change = static_cast<u32>(change);
    head.set = MakeObjectKey(set);
    // Low byte first: player 0x0102 gets the key 02, 01.
    const u8 id[] = { static_cast<u8>(player.id), static_cast<u8>(player.id >> 8) };
    head.object = MakeObjectKey(id);
    // Behind the class byte, the key of a player set is the key of its session. Ids are compared
    // with the host and the own player only if that is the open session.
    if (IsInSession() && std::ranges::equal(set.subspan(1), m_session.key)) {
        head.flags = k_IsInOpenSession;
        if (IsOwnPlayer(player.id))
            head.flags |= k_IsOwnPlayer;
        if (player.id == m_host)
            head.flags |= k_IsHost;
    }
    packet->Pack(head, player);
}

// ---- the open session -----------------------------------------------------------------------------------------------

void dp_s::TakeOpened(ByteReader body)
{
    const u16 host = body.ReadU16();
    auto session = body.Read<SessionFields>();
    // An answer counts only while one is awaited; Close during the opening has put the place back
    // to Outside.
    if (m_place != Place::Opening || body.HasFailed())
        return;
    Clean(&session);
    m_place = Place::Inside;
    m_host = host;
    m_session = session;
    // A block of its own for the callback, which may close the session and so clear m_session.
    const SessionBlock block = ToBlock(session);
    // The pointer is emptied before the call and the state is complete, so whatever the callback
    // starts or ends is not overwritten afterwards.
    std::exchange(m_onOpen, nullptr)(&block, m_openContext);
}

void dp_s::TakeRefusal()
{
    if (m_place != Place::Opening)
        return;
    // Set before the callback runs, so that it can open another session at once. Null tells it
    // that this one failed.
    m_place = Place::Outside;
    std::exchange(m_onOpen, nullptr)(nullptr, m_openContext);
}

void dp_s::TakePlayerCreated(ByteReader body)
{
    // The waiting callback is the mark that a player was asked for. EndSession clears it, so a
    // late answer creates none.
    if (m_onPlayer == nullptr)
        return;
    m_hasPlayer = true;
    m_player = {};
    m_player.id = GetId();
    TakeText(m_player.name, body.ReadText(k_NameSize));
    // A copy, since the callback may rename the player while it still uses the text.
    const std::string name(GetText(m_player.name));
    std::exchange(m_onPlayer, nullptr)(m_player.id, name.c_str(), m_playerContext);
}

bool dp_s::TakeHost(u16 host, Packet* packet)
{
    m_host = host;
    packet->Pack(u16 { 0x3764 });
    // The new host is noted in any case, but the program hears of it only when it is this player.
    return IsHost();
}

// By the host: the program hears of its own player's end, whether it watches the others or not.
bool dp_s::TakeRemoval(Packet* packet)
{
    if (!m_hasPlayer)
        return false;
    const u8* key = m_session.key;
    const u8 set[] = { k_ClassPlayer, key[0], key[1], key[2], key[3] };
    PackPlayer(packet, Change::Deleted, set, 0, m_player);
    // Cleared after packing, because PackPlayer finds the own player's flag through m_hasPlayer.
    m_hasPlayer = false;
    return true;
}

} // namespace veln
