// Lobbies and games, and who hears what of them.
#include "server/game_server.h"

#include <algorithm>
#include <utility>

namespace veln {

// Carries out what guests ask about sessions and passes the changes on. Touch is the centre of it:
// it sends a changed session to its members at once and gives it a new number in m_news, from
// which TellNews later brings other guests up to date. Members and watchers are raw pointers, so
// Leave, Part and End undo them before a guest or a session goes. A listed session outlives its
// last member in m_news, until those who watch the list have heard of its end.
static constexpr std::size_t k_MostNews = 500; // sessions in one telling; the rest comes a second later
static constexpr std::size_t k_MostWatched = 8;

// ---- what is told ---------------------------------------------------------------------------------------------------

Guest* Session::FindPlayer(u16 id) const
{
    // A guest has his id before he has a player, so isPlayer must be asked as well.
    const auto found
        = std::ranges::find_if(members, [&](const Guest* guest) { return guest->isPlayer && guest->player.id == id; });
    return found != members.end() ? *found : nullptr;
}

void Session::TellPlayer(const Guest& about, Change change) const
{
    for (const Watcher& watcher : watchers)
        watcher.guest->out.Write(Frame::Player, watcher.number, change, about.ping, about.player);
}

// To be called after the change, for the members get the fields as they are now. m_news is ordered
// by last change: when m_lastChange is 12, a session with changed 7 moves from key 7 to 13 and so
// to the end, where TellNews finds it for whoever has heard less.
void GameServer::Touch(Session& session)
{
    for (Guest* member : session.members)
        member->out.Write(Frame::Session, member->sessionsWatch, Change::Changed, session.fields);
    // An unlisted session has no entry in m_news, so there is no node to take out and key anew.
    if (!session.isListed)
        return;
    auto news = m_news.extract(session.changed);
    session.changed = ++m_lastChange;
    news.key() = session.changed;
    m_news.insert(m_news.end(), std::move(news));
}

// The sessions that have changed since he heard of them last. Of his own he hears at once.
void GameServer::TellNews(Guest& guest)
{
    // Kept from before the loop: guest.heard moves on with each entry, but isNew is judged by what
    // he knew at the start.
    const u32 before = guest.heard;
    // A new watch sets heard to 0 and watchBegin to the present change. Until he has caught up
    // with that, which may take several calls, living sessions go to him as Created.
    const bool isWholeSet = before < guest.watchBegin;
    std::size_t told = 0;
    for (auto news = m_news.upper_bound(before); told < k_MostNews && news != m_news.end(); ++news) {
        const Session& session = *news->second;
        // Entries skipped below count as heard, too, but not towards k_MostNews.
        guest.heard = news->first;
        const bool isNew = session.created > before;
        // Say he has heard up to 7. A session created at 9 and ended at 12 was unknown to him and
        // is skipped; created at 5, it goes to him as Deleted. His own is skipped because Touch
        // has told him, except while he gets the whole set.
        if (session.HasEnded() ? isNew : &session == guest.session && !isWholeSet)
            continue;
        const Change change = session.HasEnded() ? Change::Deleted
            : isNew || isWholeSet                ? Change::Created
                                                 : Change::Changed;
        guest.out.Write(Frame::Session, guest.sessionsWatch, change, session.fields);
        ++told;
    }
}

static u32 ReadKey(ByteReader* body)
{
    SessionFields fields;
    const auto bytes = body->ReadBytes(sizeof fields.key);
    std::ranges::copy(bytes, fields.key);
    return fields.GetKey();
}

// guest.watched and session.watchers mirror each other, so both entries go together. Does nothing
// if he does not watch it.
static void StopWatching(Guest& guest, Session& session)
{
    std::erase_if(session.watchers, [&](const Session::Watcher& watcher) { return watcher.guest == &guest; });
    std::erase(guest.watched, &session);
}

void GameServer::TakeWatch(Guest& guest, ByteReader body)
{
    const u16 number = body.ReadU16();
    const u8 kind = body.ReadU8();
    if (kind == k_ClassSession) {
        guest.sessionsWatch = number;
        guest.heard = 0;
        guest.watchBegin = m_lastChange;
        TellNews(guest);
        return;
    }
    Session* session = FindSession(ReadKey(&body));
    if (kind != k_ClassPlayer || session == nullptr)
        return;
    // Asked for again, a session gets the new number and moves to the back of watched, so the
    // front stays the oldest.
    StopWatching(guest, *session);
    if (guest.watched.size() >= k_MostWatched) { // he must know who speaks in his own
        // At most one of the watched sessions is his own, so another one is found.
        const auto oldest = std::ranges::find_if(guest.watched, [&](const Session* s) { return s != guest.session; });
        StopWatching(guest, **oldest);
    }
    guest.watched.push_back(session);
    session->watchers.push_back({ &guest, number });
    for (const Guest* member : session->members) {
        if (member->isPlayer)
            guest.out.Write(Frame::Player, number, Change::Created, member->ping, member->player);
    }
}

void GameServer::TakeUnwatch(Guest& guest, ByteReader body)
{
    const u16 number = body.ReadU16();
    if (guest.sessionsWatch == number) {
        guest.sessionsWatch = 0;
        return;
    }
    body.ReadU8();
    if (Session* session = FindSession(ReadKey(&body)))
        StopWatching(guest, *session);
}

// ---- sessions -------------------------------------------------------------------------------------------------------

Session* GameServer::FindSession(u32 key) const
{
    const auto found = m_sessions.find(key);
    return found != m_sessions.end() ? found->second.get() : nullptr;
}

// What a host may change of it. Shells take a session with the user word of a lobby for one, and go there.
static void Describe(Session& session, const SessionFields& wish)
{
    constexpr u16 k_MostPlayers = 30;
    session.fields.TakeDescription(wish);
    // The plus makes a copy, so that std::min gets no reference to the field itself. A wish for 64
    // players becomes 30.
    session.fields.mostPlayers = std::min<u16>(+session.fields.mostPlayers, k_MostPlayers);
    if (session.isListed && !session.fields.Has(k_IsLobby) && session.fields.userWord == k_LobbyWord)
        session.fields.userWord = 0;
}

// The new session has no members yet, which HasEnded takes for an end, so the caller has to hand
// it to Enter at once.
Session& GameServer::MakeSession(const SessionFields& wish, bool isListed)
{
    // Lists of players know their session by the key's last two bytes, and take these two for none.
    const auto isUsable = [this](u16 end) { return end != 0 && end != 3 && !m_keyEnds.test(end); };
    // After 0x0001FFFF the counter skips 0x00020000, whose end is 0, and takes 0x00020001 unless a
    // living session has the end 1. There are 65534 usable ends, and a session lives by its
    // members, so k_MostGuests guests cannot use them up.
    do {
        ++m_lastKey;
    } while (!isUsable(static_cast<u16>(m_lastKey)));
    m_keyEnds.set(static_cast<u16>(m_lastKey));

    auto session = std::make_shared<Session>();
    session->fields.SetKey(m_lastKey);
    session->fields.order = static_cast<i16>(m_lastKey & 0x7fff);
    session->fields.flags = static_cast<u16>(k_AdmitsPlayers | (wish.flags & k_IsLobby));
    session->isListed = isListed;
    // Reads isListed and the lobby flag, so both are set before.
    Describe(*session, wish);
    if (isListed) {
        session->created = session->changed = ++m_lastChange;
        m_news.emplace(m_lastChange, session);
    }
    return *m_sessions.emplace(m_lastKey, std::move(session)).first->second;
}

// Sends the refusal itself, so the callers just return.
bool GameServer::MayOpen(Guest& guest)
{
    const bool may = guest.session == nullptr && (!m_options.accounts || guest.isLoggedIn);
    if (!may)
        guest.out.Write(Frame::NotOpened);
    return may;
}

void GameServer::Enter(Guest& guest, Session& session)
{
    // Asked before he is added: the first member of a game becomes its host, while a lobby keeps
    // null.
    if (session.members.empty() && !session.fields.Has(k_IsLobby))
        session.host = &guest;
    guest.session = &session;
    session.members.push_back(&guest);
    ++session.fields.players;
    // Written after the counting, so that he is in the number of players, and before Touch, whose
    // Session frame would otherwise reach him first.
    guest.out.Write(Frame::Opened, session.GetHostId(), session.fields);
    for (const Guest* member : session.members) {
        if (member->isPlayer && !member->data.empty())
            guest.out.Write(Frame::Data, member->GetId(), std::span<const u8>(member->data));
    }
    Touch(session);
}

// The guest is taken out of the session's lists first, so the frames to members and watchers go to
// those who stay. If he was the last one, End may destroy the session, which must not be used
// after that.
void GameServer::Leave(Guest& guest)
{
    if (guest.session == nullptr)
        return;
    Session& session = *std::exchange(guest.session, nullptr);
    const bool wasPlayer = std::exchange(guest.isPlayer, false);
    StopWatching(guest, session);
    std::erase(session.members, &guest);
    --session.fields.players;
    // With created 9 and heard 7, TellNews will bring him the session as Created if it goes on, so
    // what he has of it is taken back here.
    if (guest.sessionsWatch != 0 && session.created > guest.heard) // he knows it only from within
        guest.out.Write(Frame::Session, guest.sessionsWatch, Change::Deleted, session.fields);
    if (session.members.empty()) {
        End(session);
        return;
    }
    // The new host must know it before he hears who left: it is he who gives that player's team a captain.
    if (session.host == &guest) {
        // The first player in order of arrival, or else the first member; the list is not empty
        // here.
        const auto heir = std::ranges::find_if(session.members, &Guest::isPlayer);
        session.host = heir != session.members.end() ? *heir : session.members.front();
        session.TellMembers(Frame::Host, session.GetHostId());
        if (session.host->isPlayer)
            session.TellPlayer(*session.host, Change::Changed);
    }
    if (wasPlayer)
        session.TellPlayer(guest, Change::Deleted);
    Touch(session);
}

// The members are copied because Leave changes their list and may end the session. The id is freed
// last, when the frames that name it have been written.
void GameServer::Part(Guest& guest)
{
    const Session* session = guest.session;
    const auto others = session != nullptr ? session->members : std::vector<Guest*>();
    Leave(guest);
    for (Guest* other : others) {
        if (other != &guest)
            other->out.Write(Frame::Gone, guest.GetId());
    }
    while (!guest.watched.empty())
        StopWatching(guest, *guest.watched.back());
    m_ids.reset(guest.player.id);
}

void GameServer::End(Session& session)
{
    // The watchers' pointers to the session must go before it does.
    while (!session.watchers.empty())
        StopWatching(*session.watchers.back().guest, session);
    Touch(session); // the news keep it until everybody has heard
    m_keyEnds.reset(static_cast<u16>(session.fields.GetKey()));
    m_sessions.erase(session.fields.GetKey());
}

void GameServer::TendSessions()
{
    m_lastTending = m_now;
    m_players = 0;
    // Becomes the lowest number heard among those who watch the list. With guests at 15 and 18, a
    // session that ended at 12 is dropped and one that ended at 17 stays. If nobody watches, it
    // stays at m_lastChange and the ended ones all go.
    u32 heardByAll = m_lastChange;
    for (const auto& guest : m_guests) {
        m_players += guest->isPlayer;
        if (guest->sessionsWatch != 0)
            heardByAll = std::min(heardByAll, guest->heard);
    }
    std::erase_if(m_news, [&](const auto& news) { return news.second->HasEnded() && news.first <= heardByAll; });
}

void GameServer::TakeOpenAny(Guest& guest, ByteReader)
{
    if (!MayOpen(guest))
        return;
    Session* fullest = nullptr;
    for (const auto& [key, session] : m_sessions) {
        const SessionFields& fields = session->fields;
        if (fields.Has(k_IsLobby) && fields.HasRoom() && (!fullest || fields.players > fullest->fields.players))
            fullest = session.get();
    }
    SessionFields wish;
    wish.Set(k_IsLobby, true);
    wish.userWord = k_LobbyWord;
    TakeText(wish.name, "Lobby");
    Enter(guest, fullest != nullptr ? *fullest : MakeSession(wish, true));
}

void GameServer::TakeOpen(Guest& guest, ByteReader body)
{
    const auto wish = body.Read<SessionFields>();
    if (!MayOpen(guest))
        return;
    // The flag tells a wish for a new session from a request to join the one with this key.
    if (wish.Has(k_IsWish)) {
        Enter(guest, MakeSession(wish, true));
        return;
    }
    Session* session = FindSession(wish.GetKey());
    // An unlisted session is refused like an unknown key: the way into it is by name.
    const bool admits = session != nullptr && session->isListed && session->fields.Has(k_AdmitsPlayers);
    if (admits && session->fields.HasRoom())
        Enter(guest, *session);
    else
        guest.out.Write(Frame::NotOpened);
}

// Whoever comes first makes it, and hosts.
void GameServer::TakeOpenNamed(Guest& guest, ByteReader body)
{
    SessionFields wish;
    TakeText(wish.name, body.ReadText(sizeof wish.name));
    if (!MayOpen(guest))
        return;
    // Listed sessions of the same name do not count. If the one found is full or closed, he is
    // refused and no second one is made beside it.
    const auto found = std::ranges::find_if(m_sessions, [&](const auto& entry) {
        return !entry.second->isListed && GetText(entry.second->fields.name) == GetText(wish.name);
    });
    if (found == m_sessions.end())
        Enter(guest, MakeSession(wish, false));
    else if (found->second->fields.Has(k_AdmitsPlayers) && found->second->fields.HasRoom())
        Enter(guest, *found->second);
    else
        guest.out.Write(Frame::NotOpened);
}

void GameServer::TakeClose(Guest& guest, ByteReader)
{
    Leave(guest);
    guest.out.Write(Frame::Closed);
}

// ---- what a host may do ---------------------------------------------------------------------------------------------

void GameServer::TakeDescribe(Guest& guest, ByteReader body)
{
    // IsHost is false outside a session, so guest.session can be used below. A lobby has no host,
    // so nobody can describe one.
    if (!guest.IsHost())
        return;
    Describe(*guest.session, body.Read<SessionFields>());
    Touch(*guest.session);
}

void GameServer::TakeAdmit(Guest& guest, ByteReader body)
{
    if (!guest.IsHost())
        return;
    guest.session->fields.Set(k_AdmitsPlayers, body.ReadU8() != 0);
    Touch(*guest.session);
}

void GameServer::TakeRemovePlayer(Guest& guest, ByteReader body)
{
    Guest* player = guest.IsHost() ? guest.session->FindPlayer(body.ReadU16()) : nullptr;
    if (player == nullptr || player == &guest)
        return;
    player->out.Write(Frame::Removed);
    // The host stays behind, so this cannot end the session.
    Leave(*player);
}

// ---- players --------------------------------------------------------------------------------------------------------

void GameServer::TakeCreatePlayer(Guest& guest, ByteReader body)
{
    if (guest.session == nullptr || guest.isPlayer)
        return;
    // The id belongs to the connection and must outlive the reset; data and captaincy from an
    // earlier session must not.
    const u16 id = guest.player.id;
    guest.player = {};
    guest.player.id = id;
    guest.data.clear();
    guest.mayBeCaptain = false;
    guest.isPlayer = true;
    TakeText(guest.player.name, body.ReadText(k_NameSize));
    guest.out.Write(Frame::PlayerCreated, guest.player.name);
    guest.session->TellPlayer(guest, Change::Created);
}

void GameServer::TakeSetName(Guest& guest, ByteReader body)
{
    if (!guest.isPlayer)
        return;
    TakeText(guest.player.name, body.ReadText(k_NameSize));
    guest.session->TellPlayer(guest, Change::Changed);
}

// The captain's mark is the host's to give, and holds for one team.
void GameServer::TakeSetBlob(Guest& guest, ByteReader body)
{
    if (!guest.isPlayer)
        return;
    // Read before SetBlob overwrites the flags. A player made captain in team 1 who sends a blob
    // for team 2 loses mayBeCaptain, and with it the mark in blob[0].
    const int team = guest.player.GetFlags() & k_TeamBits;
    guest.player.SetBlob(body.ReadBytes(body.GetLeft()));
    guest.mayBeCaptain &= (guest.player.GetFlags() & k_TeamBits) == team;
    if (!guest.mayBeCaptain && !guest.IsHost())
        guest.player.blob[0] &= static_cast<u8>(~k_IsCaptain);
    guest.session->TellPlayer(guest, Change::Changed);
}

void GameServer::TakeSetData(Guest& guest, ByteReader body)
{
    if (!guest.isPlayer)
        return;
    const auto data = body.ReadBytes(body.GetLeft());
    // Kept for those who come later: Enter sends it to them.
    guest.data.assign(data.begin(), data.end());
    for (Guest* member : guest.session->members) {
        if (member != &guest)
            member->out.Write(Frame::Data, guest.GetId(), data);
    }
}

// The host's message to a player that he is captain now, or no longer.
static std::optional<bool> ReadCaptainMark(std::span<const u8> packet)
{
    // 6E 08 01 gives true and 6E 08 00 false. Other packets give nothing, and TakeSend then leaves
    // mayBeCaptain as it is.
    const bool isMark = packet.size() >= 3 && packet[0] == 0x6E && packet[1] == 0x08;
    return isMark ? std::optional(packet[2] != 0) : std::nullopt;
}

void GameServer::TakeSend(Guest& guest, ByteReader body)
{
    const u16 to = body.ReadU16();
    const auto packet = body.ReadBytes(body.GetLeft());
    if (!guest.isPlayer || packet[0] == k_FromLibrary)
        return;
    const auto mark = guest.IsHost() ? ReadCaptainMark(packet) : std::nullopt;
    for (Guest* member : guest.session->members) {
        // With to 0 the packet goes to the players except the sender; with 7 it goes to the player
        // with the id 7 alone.
        if (!member->isPlayer || (to == 0 ? member == &guest : member->player.id != to))
            continue;
        member->out.Write(Frame::Packet, guest.GetId(), to, packet);
        member->mayBeCaptain = mark.value_or(member->mayBeCaptain);
    }
}

} // namespace veln
