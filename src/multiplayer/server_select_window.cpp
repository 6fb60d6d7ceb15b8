#include "multiplayer/server_select_window.h"

ServerSelectWindow::ServerSelectWindow(i32* result)
    : NetWindow(result, "serverselectwindow")
{ }

void ServerSelectWindow::Tick()
{
    ReceiveMessages([](const NetMessage&) {});
}
