// What the game server knows of its players and their sessions.
#pragma once

#include "net/dp/blocks.h"
#include "net/dp/frames.h"
#include "net/dp/login.h"

#include <memory>

namespace veln {

inline constexpr u16 k_MostGuests = 63999; // ids run from 1

struct Session;

// A connection and the player behind it.
struct Guest
{
    std::unique_ptr<plat::Stream> stream;
    FrameReader in;
    FrameWriter out; // sent at the end of the step
    bool isLost = false;

    u32 begin = 0, lastTending = 0;
    Challenge challenge;
    bool isGreeted = false, isLoggedIn = false;
    int refusals = 0;

    u32 pingSent = 0;
    bool isPingOpen = false; // not answered
    u16 ping = 0, toldPing = 0;

    Session* session = nullptr;
    bool isPlayer = false; // in that session; before that he only takes up room
    PlayerFields player;   // the id is his for as long as he is connected
    std::vector<u8> data;
    bool mayBeCaptain = false; // the host has made him one in his present team

    u16 sessionsWatch = 0;         // the number of his request for sessions; 0: none
    u32 watchBegin = 0;            // the last change when he asked
    u32 heard = 0;                 // the last change that he knows
    std::vector<Session*> watched; // whose players he asked for

    bool IsHost() const;
    u16 GetId() const { return player.id; } // a copy: the block has no room for alignment
};

// A lobby or a game.
struct Session
{
    struct Watcher // of its players
    {
        Guest* guest;
        u16 number;
    };

    SessionFields fields;
    bool isListed = true;
    u32 created = 0, changed = 0;
    std::vector<Guest*> members; // who came first stands first
    Guest* host = nullptr;       // null in a lobby
    std::vector<Watcher> watchers;

    bool HasEnded() const { return members.empty(); }
    u16 GetHostId() const { return host != nullptr ? host->player.id : 0; }
    Guest* FindPlayer(u16 id) const;

    // To everybody who watches its players.
    void TellPlayer(const Guest& about, Change change) const;

    template <class... Parts> void TellMembers(Frame kind, const Parts&... parts) const
    {
        for (Guest* member : members)
            member->out.Write(kind, parts...);
    }
};

inline bool Guest::IsHost() const
{
    return session != nullptr && session->host == this;
}

} // namespace veln
