// The lobbies that there are, and the way into another one.
#pragma once

#include "multiplayer/net_window.h"

class LobbyChangeWindow : public NetWindow
{
public:
    explicit LobbyChangeWindow(i32* result);

    void SetParent(ozu_Region* parent) override;
    void Tick() override;
};
