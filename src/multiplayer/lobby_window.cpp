#include "multiplayer/lobby_window.h"

LobbyWindow::LobbyWindow(i32* result)
    : NetWindow(result, "lobbywindow")
{ }

void LobbyWindow::Prepare() { }

void LobbyWindow::Forget() { }

void LobbyWindow::NoteLobbyEntered(const NetMessage&) { }

void LobbyWindow::SetParent(ozu_Region* parent)
{
    NetWindow::SetParent(parent);
}

void LobbyWindow::Tick()
{
    ReceiveMessages([](const NetMessage&) {});
}
