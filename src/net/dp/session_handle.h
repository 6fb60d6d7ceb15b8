/*
 * Holds all that one player's side knows of the network: the links to his servers, the sets he
 * watches, and the session with its host, his own player and the players' data. The program's
 * calls write frames to the chosen server, and Receive turns incoming frames into packets,
 * callbacks or changes of this state. Nothing here runs by itself, so callbacks come only from
 * within Receive. Session state lives from the server's consent until EndSession, while watches
 * and the choice of a server can outlast it.
 */
#pragma once

#include "net/dp/blocks.h"
#include "net/dp/server_link.h"

#include "core/base/byte_reader.h"
#include "core/base/byte_writer.h"

#include <map>

namespace veln {

struct Packet
{
    u16 from = 0, to = 0; // 0: the library
    std::vector<u8> bytes;

    template <class... Parts> void Pack(const Parts&... parts) // one that the library makes
    {
        // The parts are written in the order given, one behind the other, and replace whatever the
        // packet held before.
        ByteWriter writer;
        (writer.Write(parts), ...);
        *this = { 0, 0, writer.Take() };
    }
};

// One player on the network: his servers, the one he chose, and the session that he is in.
struct dp_s
{
public:
    dp_s(const dpFileInfo& file, const dpDriverInfo& driver, std::vector<std::unique_ptr<ServerLink>> servers);

    const dpFileInfo& GetFile() const { return m_file; }
    const dpDriverInfo& GetDriver() const { return m_driver; }

    // Lost comes only when no packet is left to hand out.
    enum class Arrival { Nothing, Packet, Lost };
    Arrival Receive(Packet* packet);
    void Wait(u32 ms); // until something came

    // All of these say whether it was done, or sent.
    bool SelectServer(std::string_view name);
    void LeaveServer();
    bool Login(std::string_view user, std::string_view password);
    bool IsUpdateOffered(u32* offered) const;
    bool Watch(std::span<const u8> key);
    bool Unwatch(std::span<const u8> key);

    bool Open(const SessionBlock* block, dpOnOpen onOpen, void* context);
    bool OpenNamed(std::string_view name, dpOnOpen onOpen, void* context);
    bool Close();
    // A lost server counts as done, so that nobody waits for an answer that cannot come.
    bool IsClosing() const { return m_server != nullptr && m_server->IsClosing() && !m_server->IsLost(); }
    bool IsInSession() const { return m_place == Place::Inside; }
    const SessionFields& GetSession() const { return m_session; }
    u16 GetHost() const { return m_host; }
    // Zero is ruled out because GetId also gives 0 when no server is chosen.
    bool IsHost() const { return IsInSession() && m_host != 0 && m_host == GetId(); }
    bool Describe(const SessionFields& session);
    bool Admit(bool on);

    bool CreatePlayer(std::string_view name, dpOnPlayer onPlayer, void* context);
    bool RemovePlayer(u16 id);
    bool SetName(u16 id, std::string_view name);
    bool SetBlob(u16 id, std::span<const u8> blob);
    bool SetData(u16 id, std::span<const u8> data);
    const std::vector<u8>* GetData(u16 id) const; // null: nothing is known
    bool Send(u16 to, std::span<const u8> packet);

private:
    // BeginOpening leads from Outside to Opening, and TakeOpened on to Inside. A refusal or
    // EndSession leads back to Outside.
    enum class Place { Outside, Opening, Inside };
    struct WatchedSet // what the server was asked to tell
    {
        // Sent along with the watch; the server's frames name the set by it.
        u16 number;
        // The class byte, followed by the session's key in a set of players.
        std::vector<u8> key;
    };
    struct ListedServer
    {
        std::unique_ptr<ServerLink> link;
        // Whether the program has been told that this server exists.
        bool isTold = false;
    };

    bool IsLost() const;
    bool IsOwnPlayer(u16 id) const { return m_hasPlayer && id == GetId(); }
    u16 GetId() const { return m_server != nullptr ? m_server->GetGreeting().playerId : 0; }
    // False without a chosen server, so the callers need no check of their own.
    template <class... Parts> bool Write(Frame kind, const Parts&... parts)
    {
        return m_server != nullptr && m_server->Write(kind, parts...);
    }

    bool TellServers(Packet* packet);
    bool BeginOpening(bool sent, dpOnOpen onOpen, void* context);
    void EndSession();

    bool Take(const ReadFrame& frame, Packet* packet); // true: there is a packet, also for the next ones
    bool TakeOfSession(Frame kind, ByteReader body, Packet* packet);
    bool TakeLoginAnswer(ByteReader body, Packet* packet);
    bool TakeSession(ByteReader body, Packet* packet);
    bool TakePlayer(ByteReader body, Packet* packet);
    bool TakeHost(u16 host, Packet* packet);
    bool TakeRemoval(Packet* packet);
    void TakeOpened(ByteReader body);
    void TakeRefusal();
    void TakePlayerCreated(ByteReader body);
    void PackPlayer(Packet* packet, Change change, std::span<const u8> set, u16 ping, const PlayerFields& player) const;
    const WatchedSet* FindWatch(u16 number, ObjectClass kind) const;

    const dpFileInfo m_file;
    const dpDriverInfo m_driver;
    std::vector<ListedServer> m_servers;
    // Not owned: it points to a link in m_servers, which stays at its address even when the vector
    // moves its entries.
    ServerLink* m_server = nullptr; // the chosen one
    bool m_listsServers = false;
    std::vector<WatchedSet> m_watches;
    // Counts on through all watches, so that a set watched anew gets a different number from the
    // one just withdrawn.
    u16 m_lastWatch = 0;

    Place m_place = Place::Outside;
    SessionFields m_session;
    u16 m_host = 0;
    // True from the server's answer to CreatePlayer until the player is removed or the session
    // ends; m_player has meaning only then.
    bool m_hasPlayer = false;
    PlayerFields m_player;
    // By player id; emptied when the session ends.
    std::map<u16, std::vector<u8>> m_data;

    // Not null only while an answer is awaited, as with the next one; emptied before it is called.
    dpOnOpen m_onOpen = nullptr;
    dpOnPlayer m_onPlayer = nullptr;
    void* m_openContext = nullptr;
    void* m_playerContext = nullptr;
};

} // namespace veln
