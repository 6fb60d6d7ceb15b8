// What everybody has achieved in a game, over the page that asks for it.
#pragma once

#include "multiplayer/net_window.h"

class PlayerStatsWindow : public NetWindow
{
public:
    explicit PlayerStatsWindow(i32* result);

    void SetGameType(i32 type); // of nf_GameSetup: it decides what is counted
};
