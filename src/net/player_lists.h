#pragma once

#include "net/player.h"
#include "net/record_listener.h"

#include <memory>

// The players of one session, as the library reports them.
class NetPlayerList : public NetRecordListener<NetPlayer>
{
public:
    void ShowPlayersOf(const NetKeyData& session); // who is reported from now on; the list is empty until then

    bool OnNetMessage(const NetMessage& message) override;

protected:
    NetPlayerList()
        : NetRecordListener(veln::k_ClassPlayer)
    { }
};

// The players among whom chat boxes look for a speaker. There is one such list while somebody uses it.
class NetSharedPlayerList : public NetPlayerList
{
public:
    using Use = std::shared_ptr<NetSharedPlayerList>;
    static Use Acquire();

    // Without a user these do nothing and find nobody.
    static void SetSession(const NetKeyData* session); // null: none
    static const NetPlayer* FindPlayerById(u16 id);

    void AddRow(const NetPlayer&) override { }
    void RemoveRow(const NetPlayer&) override { }
    void UpdateRow(const NetPlayer&) override { }
    void RemoveAllRows() override { }

private:
    NetSharedPlayerList() = default;
};

// The players of the open game. The host's list keeps the teams even, and gives each of them one captain.
class NetGamePlayerList : public NetRecordList<NetPlayer>
{
public:
    bool AreAllReady() const;
    NetPlayer* FindFirstOfTeam(u8 team) const;
    NetPlayer* FindCaptain(u8 team) const;
    u8 FindSmallestTeam() const; // for a newcomer; 0: the game has no teams
    i32 CountTeam(u8 team) const;
    bool NameCaptain(const NetKeyData& player); // of his team, as the host; false: he is not in the game

    bool OnNetMessage(const NetMessage& message); // true: nobody else needs it

private:
    bool FollowPlayer(const NetMessage& message);
    NetPlayer Settle(NetPlayer player) const; // who tells this of himself, as the host has him
    void ReplaceCaptain(u8 team);             // who may have left it
};
