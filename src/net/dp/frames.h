// What travels between a player and the game server: a 16-bit length, a kind and a body of that length.
#pragma once

#include "core/base/types.h"

#include <cstring>
#include <optional>
#include <span>
#include <type_traits>
#include <utility>
#include <vector>

namespace veln {

inline constexpr u16 k_DefaultPort = 27517; // below those that Linux gives to outgoing connections
inline constexpr u32 k_Protocol = 0x3158'4b01;
inline constexpr std::size_t k_MostBody = 512;
inline constexpr std::size_t k_MostData = 255;   // what is kept for a player
inline constexpr std::size_t k_MostPacket = 255; // from player to player
inline constexpr u8 k_FromLibrary = 'd';         // packets that begin so are never sent from player to player
inline constexpr std::size_t k_NameSize = 24;
inline constexpr std::size_t k_MostUserName = 63;

enum class Frame : u8 {
    // From a player.
    Hello,     // u32 k_Protocol
    Login,     // signature, then the user name
    Watch,     // u16 number, then {1} for sessions or {3, session key} for the players of one
    Unwatch,   // the same
    OpenAny,   //
    Open,      // SessionBlock
    OpenNamed, // char name[32] of a session that only its launch files know
    Close,
    Describe,     // SessionBlock
    Admit,        // u8
    CreatePlayer, // char name[24]
    RemovePlayer, // u16 id
    SetName,      // char name[24]
    SetBlob,      // at most 16 bytes
    SetData,
    Send, // u16 to, then the packet
    Pong,

    // From the server.
    Greeting = 64, // GreetingBody
    Ping,          // PingBody
    LoginAnswer,   // u32 status, u32 result, as in 0x2D64
    Session,       // u16 number, u8 change, SessionBlock
    Player,        // u16 number, u8 change, u16 ping, PlayerBlock
    Closed,

    // From the server, of the session that is open or about to be.
    Opened, // u16 host, SessionBlock
    NotOpened,
    Host,          // u16 id
    PlayerCreated, // char name[24]; the id is that of the greeting
    Removed,       // the receiver, by the host
    Data,          // u16 id, then what is kept for that player
    Gone,          // u16 id, whose connection has ended
    Packet,        // u16 from, u16 to, then the packet
};

#pragma pack(push, 1)
struct GreetingBody
{
    u32 protocol;
    u8 serverId[16];
    u8 challenge[32];
    u8 asksForLogin;
    u32 offeredUpdate;
    u16 playerId;
};
struct PingBody
{
    u16 ping;    // of the receiver, in ms; 0: not yet known
    u16 players; // on this server
};
#pragma pack(pop)

inline bool IsOfSession(Frame kind)
{
    return kind >= Frame::Opened;
}

// Frames as they are written, one after the other.
class FrameWriter
{
public:
    template <class... Parts> void Write(Frame kind, const Parts&... parts)
    {
        const std::size_t start = m_bytes.size();
        m_bytes.resize(start + 3);
        (Put(parts), ...);
        const u16 size = static_cast<u16>(m_bytes.size() - start - 3);
        std::memcpy(&m_bytes[start], &size, sizeof size);
        m_bytes[start + 2] = static_cast<u8>(kind);
    }

    bool IsEmpty() const { return m_bytes.empty(); }
    std::span<const u8> GetBytes() const { return m_bytes; }
    void Clear();

private:
    void Put(std::span<const u8> bytes) { m_bytes.insert(m_bytes.end(), bytes.begin(), bytes.end()); }
    template <class T>
    requires std::is_trivially_copyable_v<T> &&(!std::is_convertible_v<const T&, std::span<const u8>>)void Put(
        const T& value)
    {
        Put(std::span(reinterpret_cast<const u8*>(&value), sizeof value));
    }

    std::vector<u8> m_bytes;
};

struct ReadFrame
{
    Frame kind;
    std::span<const u8> body; // until the next call to the reader
};

// Finds the frames in what a connection brings.
class FrameReader
{
public:
    // The next whole one. Reads on when there is none. Nothing: not yet, or the connection is lost.
    std::optional<ReadFrame> Next(plat::Stream& stream);

    bool IsLost() const { return m_lost; } // closed, or not what a game sends; everything before was handed out
    bool TakeArrival() { return std::exchange(m_arrival, false); } // has something come since the last question?

private:
    std::optional<ReadFrame> Take();

    std::vector<u8> m_bytes;
    std::size_t m_start = 0; // of what was not handed out
    bool m_lost = false;
    bool m_arrival = false;
};

} // namespace veln
