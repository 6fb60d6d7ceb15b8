#pragma once

#include "net/player_lists.h"

#include <set>

// Hears first what comes from outside, and lets in only what its sender may say and what has its full length. Whoever
// handles a message relies on that.
class NetGatekeeper
{
public:
    explicit NetGatekeeper(const NetGamePlayerList& teams)
        : m_teams(teams)
    { }

    bool Admits(const NetMessage& message);
    void BeginSession() { m_introduced.clear(); }

private:
    bool IsCaptainOfOwnTeam(u16 player) const;
    bool AdmitsIntroduction(const NetMessage& message);
    bool AdmitsChange(const NetMessage& message);

    const NetGamePlayerList& m_teams;
    std::set<u16> m_introduced;
};
