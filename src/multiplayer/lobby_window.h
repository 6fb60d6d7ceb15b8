// Where players meet: they talk, look at the games of the others, and join one or make their own.
#pragma once

#include "multiplayer/dialog_box_window.h"

class LobbyWindow : public NetWindow
{
public:
    explicit LobbyWindow(i32* result);

    void Prepare();                                   // for what is selected in its lists
    void WaitForLobby() { m_bShowJoinDialog = true; } // until one has been entered
    void Forget();                                    // name and players of the last lobby: the player was in a game
    void NoteLobbyEntered(const NetMessage& message); // k_InLobby, which another page has received

    void SetParent(ozu_Region* parent) override;
    void Tick() override;

private:
    bool m_bShowJoinDialog = false;
};
