// One player's profile, over the page that asks for it.
#pragma once

#include "multiplayer/flow.h"
#include "multiplayer/net_window.h"
#include "net/player_profile.h"

class PlayerEditWindow : public NetWindow
{
public:
    explicit PlayerEditWindow(i32* result);

    // Before it is shown. The profile is the caller's, and is changed in place; null: a new one.
    void SetProfile(NetPlayerProfile* profile, ProfileMode mode);
    // False: the data is none. The window keeps the profile.
    bool SetPeerProfile(const NetPlayer& player, const NetMessage& playerData, ProfileMode mode);
};
