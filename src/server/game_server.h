#pragma once

#include "core/base/byte_reader.h"
#include "server/accounts.h"
#include "server/guest.h"

#include <bitset>

namespace veln {

// Brings players together in lobbies and games and carries what they say. It has no thread, socket or clock of its own.
class GameServer
{
public:
    struct Options
    {
        std::optional<Accounts> accounts; // without them everybody is welcome
        u32 offeredUpdate = 0;
    };

    explicit GameServer(std::unique_ptr<plat::Listener> listener);
    GameServer(std::unique_ptr<plat::Listener> listener, Options options);
    ~GameServer();

    void Step(u32 now); // every 10 ms, or less often: then more goes into each packet

    std::size_t CountGuests() const { return m_guests.size(); }
    void SetAccounts(Accounts accounts) { m_options.accounts = std::move(accounts); }

private:
    using Handler = void (GameServer::*)(Guest&, ByteReader);
    struct FrameRule;
    static const FrameRule k_FrameRules[];

    void Accept();
    void Serve(Guest& guest);
    void Tend(Guest& guest);
    void TendSessions();
    void Take(Guest& guest, const ReadFrame& frame);

    void TakeHello(Guest& guest, ByteReader body);
    void TakeLogin(Guest& guest, ByteReader body);
    void TakePong(Guest& guest, ByteReader body);
    void TakeWatch(Guest& guest, ByteReader body);
    void TakeUnwatch(Guest& guest, ByteReader body);
    void TakeOpenAny(Guest& guest, ByteReader body);
    void TakeOpen(Guest& guest, ByteReader body);
    void TakeOpenNamed(Guest& guest, ByteReader body);
    void TakeClose(Guest& guest, ByteReader body);
    void TakeDescribe(Guest& guest, ByteReader body);
    void TakeAdmit(Guest& guest, ByteReader body);
    void TakeCreatePlayer(Guest& guest, ByteReader body);
    void TakeRemovePlayer(Guest& guest, ByteReader body);
    void TakeSetName(Guest& guest, ByteReader body);
    void TakeSetBlob(Guest& guest, ByteReader body);
    void TakeSetData(Guest& guest, ByteReader body);
    void TakeSend(Guest& guest, ByteReader body);

    // Sessions.
    Session* FindSession(u32 key) const;
    Session& MakeSession(const SessionFields& wish, bool isListed);
    bool MayOpen(Guest& guest); // refuses him otherwise
    void Enter(Guest& guest, Session& session);
    void Leave(Guest& guest);
    void Part(Guest& guest); // with a lost connection
    void End(Session& session);
    void Touch(Session& session); // something in its block has changed
    void TellNews(Guest& guest);

    const std::unique_ptr<plat::Listener> m_listener;
    Options m_options;
    u32 m_now = 0;
    u32 m_lastTending = 0;

    std::vector<std::unique_ptr<Guest>> m_guests;
    std::bitset<k_MostGuests + 1> m_ids; // in use
    u16 m_lastId = 0;
    u16 m_players = 0; // in sessions, at the last count

    std::map<u32, std::shared_ptr<Session>> m_sessions; // by key
    std::map<u32, std::shared_ptr<Session>> m_news;     // by the number of their last change; also some that have ended
    std::bitset<0x10000> m_keyEnds;                     // in use
    u32 m_lastKey = 0;
    u32 m_lastChange = 0;
};

} // namespace veln
