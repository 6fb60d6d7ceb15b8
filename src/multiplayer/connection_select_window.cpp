#include "multiplayer/connection_select_window.h"

ConnectionSelectWindow::ConnectionSelectWindow(i32* result)
    : NetWindow(result, "connectionselectwindow")
{ }

void ConnectionSelectWindow::SetParent(ozu_Region* parent)
{
    NetWindow::SetParent(parent);
}

void ConnectionSelectWindow::Tick()
{
    ReceiveMessages([](const NetMessage&) {});
}
