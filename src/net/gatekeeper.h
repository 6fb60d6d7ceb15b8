#pragma once

#include "net/player_lists.h"

#include <set>

// Hears first what comes from outside, and lets in only what its sender may say and what has its full length. Whoever
// handles a message relies on that.
class NetGatekeeper
{
public:
    // Everybody's teams, the player here, and the connection: as they are when a message comes.
    NetGatekeeper(const NetGamePlayerList& teams, const NetPlayer& local, veln::dp_s* const& session)
        : m_teams(teams)
        , m_local(local)
        , m_session(session)
    { }

    bool IsHost(u16 player) const;
    bool Admits(const NetMessage& message);
    void BeginSession() { m_introduced.clear(); }

private:
    bool IsCaptainOfOwnTeam(u16 player) const;
    bool AdmitsIntroduction(const NetMessage& message);
    bool AdmitsChange(const NetMessage& message);

    const NetGamePlayerList& m_teams;
    const NetPlayer& m_local;
    veln::dp_s* const& m_session;
    std::set<u16> m_introduced;
};
