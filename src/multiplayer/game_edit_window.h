// The rules of a game, over the page that asks for them. Who does not host it can only look.
#pragma once

#include "multiplayer/net_window.h"
#include "net/game_setup.h"

class GameEditWindow : public NetWindow
{
public:
    explicit GameEditWindow(i32* result);

    void SetRecord(nf_GameSetup* setup); // before it is shown. The caller's, changed in place; null: a new one

    void SetParent(ozu_Region* parent) override;
};
