#include "multiplayer/player_edit_window.h"

PlayerEditWindow::PlayerEditWindow(i32* result)
    : NetWindow(result, "playereditwindow")
{ }

void PlayerEditWindow::SetProfile(NetPlayerProfile*, ProfileMode) { }

bool PlayerEditWindow::SetPeerProfile(const NetPlayer&, const NetMessage&, ProfileMode)
{
    return false;
}
