#pragma once

#include "net/player_lists.h"

// The base of the chat box. It hears only what the player wants to read.
class NetChatListener : public NetListener
{
public:
    enum Kind : char { k_Public = 'p', k_Private = 'r', k_Team = 'g', k_System = 's' };

    bool OnNetMessage(const NetMessage& message) override;

    // Sender: null for lines of the system. Only those can be errors.
    virtual void AddLine(const NetPlayer* sender, Kind kind, std::string_view text, bool isError) = 0;

private:
    NetSharedPlayerList::Use m_players = NetSharedPlayerList::Acquire();
};
