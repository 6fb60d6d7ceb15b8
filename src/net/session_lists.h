#pragma once

#include "net/record_listener.h"
#include "net/session.h"

// The lobbies of this game that the session layer knows.
class NetSessionList : public NetRecordList<NetLobby>
{
public:
    NetLobby* FindBestLobby() const; // the fullest one with room; null: none
    void ClearBadMarks();
};

// The lists behind the boxes of the multiplayer windows.
class NetLobbyList : public NetRecordListener<NetLobby>
{
public:
    bool OnNetMessage(const NetMessage& message) override;

protected:
    NetLobbyList()
        : NetRecordListener(veln::k_ClassSession)
    { }
};

class NetGameList : public NetRecordListener<NetGame>
{
public:
    bool OnNetMessage(const NetMessage& message) override;

protected:
    NetGameList()
        : NetRecordListener(veln::k_ClassSession)
    { }
};
