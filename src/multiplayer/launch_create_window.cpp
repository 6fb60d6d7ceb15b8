#include "multiplayer/launch_create_window.h"

LaunchCreateWindow::LaunchCreateWindow(i32* result)
    : NetWindow(result, "launchcreatewindow")
{ }

void LaunchCreateWindow::Reset() { }

void LaunchCreateWindow::Prepare() { }

void LaunchCreateWindow::SetParent(ozu_Region* parent)
{
    NetWindow::SetParent(parent);
}

void LaunchCreateWindow::Tick()
{
    ReceiveMessages([](const NetMessage&) {});
}
