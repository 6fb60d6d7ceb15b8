#include "multiplayer/lobby_change_window.h"

LobbyChangeWindow::LobbyChangeWindow(i32* result)
    : NetWindow(result, "lobbychangewindow")
{ }

void LobbyChangeWindow::SetParent(ozu_Region* parent)
{
    NetWindow::SetParent(parent);
}

void LobbyChangeWindow::Tick()
{
    ReceiveMessages([](const NetMessage&) {});
}
