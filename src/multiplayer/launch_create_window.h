// The players of one game before it starts: their teams, colours and machines, and who is ready.
#pragma once

#include "multiplayer/dialog_box_window.h"

class LaunchCreateWindow : public NetWindow
{
public:
    explicit LaunchCreateWindow(i32* result);

    void Reset();   // for another game, which the player is about to enter
    void Prepare(); // for g_GameSetup as it is now

    void SetParent(ozu_Region* parent) override;
    void Tick() override;
};
