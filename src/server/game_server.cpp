/*
 * Runs the server's connections, driven by Step with the caller's clock. Each step takes in new
 * guests, reads a few frames from each one and hands them to handlers through a table that has
 * checked their size. Handlers put answers into a guest's out buffer and report trouble by setting
 * isLost. Step sends the buffers and removes the lost guests at its end, so the list does not
 * shrink while it is walked.
 */
#include "server/game_server.h"

#include <algorithm>

namespace veln {

static constexpr int k_FramesAStep = 5; // from one connection; the rest waits in its sender
static constexpr u32 k_TendEvery = 1000, k_PingEvery = 4000;
static constexpr u32 k_LatestHello = 5000, k_LatestPong = 60'000;
static constexpr int k_MostRefusals = 10;

struct GameServer::FrameRule
{
    Frame kind;
    std::size_t least, most; // bytes of the body
    Handler handler;
};

// Sizes are inclusive, and handlers rely on them: they read their fixed fields without asking
// whether enough bytes are there. A Login of just a signature passes and gives an empty name.
const GameServer::FrameRule GameServer::k_FrameRules[] = {
    { Frame::Hello, 4, 4, &GameServer::TakeHello },
    { Frame::Login, sizeof(Signature), sizeof(Signature) + k_MostUserName, &GameServer::TakeLogin },
    { Frame::Watch, 3, 7, &GameServer::TakeWatch },
    { Frame::Unwatch, 3, 7, &GameServer::TakeUnwatch },
    { Frame::OpenAny, 0, 0, &GameServer::TakeOpenAny },
    { Frame::Open, sizeof(SessionFields), sizeof(SessionFields), &GameServer::TakeOpen },
    { Frame::OpenNamed, sizeof SessionFields::name, sizeof SessionFields::name, &GameServer::TakeOpenNamed },
    { Frame::Close, 0, 0, &GameServer::TakeClose },
    { Frame::Describe, sizeof(SessionFields), sizeof(SessionFields), &GameServer::TakeDescribe },
    { Frame::Admit, 1, 1, &GameServer::TakeAdmit },
    { Frame::CreatePlayer, k_NameSize, k_NameSize, &GameServer::TakeCreatePlayer },
    { Frame::RemovePlayer, 2, 2, &GameServer::TakeRemovePlayer },
    { Frame::SetName, k_NameSize, k_NameSize, &GameServer::TakeSetName },
    { Frame::SetBlob, 0, sizeof PlayerFields::blob, &GameServer::TakeSetBlob },
    { Frame::SetData, 0, k_MostData, &GameServer::TakeSetData },
    { Frame::Send, 3, 2 + k_MostPacket, &GameServer::TakeSend },
    { Frame::Pong, 0, 0, &GameServer::TakePong },
};

GameServer::GameServer(std::unique_ptr<plat::Listener> listener)
    : GameServer(std::move(listener), Options {})
{ }

GameServer::GameServer(std::unique_ptr<plat::Listener> listener, Options options)
    : m_listener(std::move(listener))
    , m_options(std::move(options))
{
    // Who was sent out of a game remembers its key, also after the end of this server: the next one has other keys.
    std::array<u8, 2> begin;
    FillRandom(begin);
    // The two bytes fill the upper half and the lower half starts at zero: 0x12 and 0x34 give
    // 0x12340000.
    m_lastKey = static_cast<u32>(begin[0]) << 24 | static_cast<u32>(begin[1]) << 16;
}

GameServer::~GameServer() = default;

void GameServer::Step(u32 now)
{
    m_now = now;
    Accept();
    for (const auto& guest : m_guests)
        Serve(*guest);
    // The unsigned difference stays right when the clock wraps: from 0xffffff00 to 0x00000100 it
    // is 0x200, or 512 ms.
    if (m_now - m_lastTending >= k_TendEvery)
        TendSessions();

    for (const auto& guest : m_guests) {
        if (guest->out.IsEmpty())
            continue;
        // The operator |= does not short-circuit, so a guest already marked as lost is still sent
        // its last answer, such as a final refused login.
        guest->isLost |= !guest->stream->Send(guest->out.GetBytes());
        guest->out.Clear();
    }
    // All lost guests part while every guest still exists; only then are they erased.
    for (const auto& guest : m_guests) {
        if (guest->isLost)
            Part(*guest);
    }
    std::erase_if(m_guests, [](const auto& guest) { return guest->isLost; });
}

// ---- connections ----------------------------------------------------------------------------------------------------

void GameServer::Accept()
{
    while (m_guests.size() < k_MostGuests) {
        auto stream = m_listener->Accept();
        if (!stream)
            return;
        do {
            // Ids run from 1 to k_MostGuests and 0 is not given out: after the highest, the
            // remainder is 0 and the next id is 1. Going on from the last id delays the reuse of a
            // freed one. The search ends only if some id is free, which the loop's limit ensures
            // as long as parted guests give theirs back.
            m_lastId = m_lastId % k_MostGuests + 1;
        } while (m_ids.test(m_lastId));
        m_ids.set(m_lastId);

        Guest& guest = *m_guests.emplace_back(std::make_unique<Guest>());
        guest.stream = std::move(stream);
        guest.begin = guest.lastTending = m_now;
        guest.player.id = m_lastId;
        FillRandom(guest.challenge);

        GreetingBody greeting { k_Protocol };
        if (m_options.accounts)
            std::ranges::copy(m_options.accounts->serverId, greeting.serverId);
        std::ranges::copy(guest.challenge, greeting.challenge);
        greeting.asksForLogin = m_options.accounts.has_value();
        greeting.offeredUpdate = m_options.offeredUpdate;
        greeting.playerId = m_lastId;
        guest.out.Write(Frame::Greeting, greeting);
    }
}

void GameServer::Serve(Guest& guest)
{
    for (int i = 0; i < k_FramesAStep && !guest.isLost; ++i) {
        const auto frame = guest.in.Next(*guest.stream);
        if (!frame)
            break;
        Take(guest, *frame);
    }
    guest.isLost |= guest.in.IsLost();
    if (m_now - guest.lastTending >= k_TendEvery)
        Tend(guest);
}

void GameServer::Take(Guest& guest, const ReadFrame& frame)
{
    const auto rule = std::ranges::find(k_FrameRules, frame.kind, &FrameRule::kind);
    // Hello must come first and only once: before the greeting it is the one kind accepted,
    // afterwards it ends the connection. An unknown kind or a wrong size does so too. The end test
    // must stay in front, because the others read through rule.
    const bool isGood = rule != std::end(k_FrameRules) && frame.body.size() >= rule->least
        && frame.body.size() <= rule->most && guest.isGreeted == (frame.kind != Frame::Hello);
    if (isGood)
        (this->*rule->handler)(guest, ByteReader(frame.body));
    else
        guest.isLost = true;
}

// What a connection needs once a second.
void GameServer::Tend(Guest& guest)
{
    guest.lastTending = m_now;
    const u32 sincePing = m_now - guest.pingSent;
    if (!guest.isGreeted) {
        guest.isLost |= m_now - guest.begin >= k_LatestHello;
    } else if (guest.isPingOpen) {
        // No second ping goes out while one is open; the guest has k_LatestPong to answer it.
        guest.isLost |= sincePing >= k_LatestPong;
    } else if (sincePing >= k_PingEvery || guest.toldPing == 0) {
        // The ping carries the time measured last. While toldPing is 0 the wait of k_PingEvery is
        // skipped: after a first pong of 40 ms, the next tending sends 40 at once, and from then
        // on the usual interval holds.
        guest.out.Write(Frame::Ping, PingBody { guest.ping, m_players });
        guest.toldPing = guest.ping;
        guest.pingSent = m_now;
        guest.isPingOpen = true;
    }
    if (guest.sessionsWatch != 0)
        TellNews(guest);
}

void GameServer::TakeHello(Guest& guest, ByteReader body)
{
    guest.isGreeted = body.ReadU32() == k_Protocol;
    guest.isLost |= !guest.isGreeted;
    guest.lastTending = m_now - k_TendEvery; // the first ping goes out at once
}

void GameServer::TakePong(Guest& guest, ByteReader)
{
    if (!guest.isPingOpen)
        return;
    guest.isPingOpen = false;
    // At least 1, since a toldPing of 0 means that no time has been told yet, and at most what a
    // u16 holds: 0 becomes 1, and 70000 becomes 65535.
    guest.ping = static_cast<u16>(std::clamp(m_now - guest.pingSent, 1u, 0xffffu));
    if (guest.isPlayer)
        guest.session->TellPlayer(guest, Change::Changed);
}

void GameServer::TakeLogin(Guest& guest, ByteReader body)
{
    const auto signature = body.Read<Signature>();
    if (!m_options.accounts) {
        guest.out.Write(Frame::LoginAnswer, u32 { 1 }, u32 { 0 });
        return;
    }
    const PublicKey* key = m_options.accounts->Find(body.ReadText(body.GetLeft()));
    // An unknown name and a wrong signature get the same answer. The signature must fit the
    // challenge of this very connection, and a failed attempt also undoes an earlier login.
    guest.isLoggedIn = key != nullptr && IsSignedBy(*key, guest.challenge, signature);
    guest.out.Write(Frame::LoginAnswer, u32 { 0 }, u32 { !guest.isLoggedIn });
    // A login that succeeds does not reset the count, so the tenth refusal ends the connection
    // whatever came between.
    guest.refusals += !guest.isLoggedIn;
    guest.isLost |= guest.refusals >= k_MostRefusals;
}

} // namespace veln
