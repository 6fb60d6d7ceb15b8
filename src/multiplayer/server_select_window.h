// On the internet: which game server, and as whom.
#pragma once

#include "multiplayer/dialog_box_window.h"

class ServerSelectWindow : public NetWindow
{
public:
    explicit ServerSelectWindow(i32* result);

    void Tick() override;
};
