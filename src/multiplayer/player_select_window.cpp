#include "multiplayer/player_select_window.h"

#include "multiplayer/lists/net_lists.h"

PlayerSelectWindow::PlayerSelectWindow(i32* result)
    : NetWindow(result, "playerselectwindow")
{
    m_players = Add<PlayerListBox>(result, "playernamelistbox");
}

NetPlayerProfile& PlayerSelectWindow::FindOrAddProfile(const NetPlayer&)
{
    return g_NetLocalProfile;
}

void PlayerSelectWindow::AddProfile(NetPlayerProfile&) { }

void PlayerSelectWindow::KeepProfile(const NetPlayerProfile&) { }

void PlayerSelectWindow::SetParent(ozu_Region* parent)
{
    NetWindow::SetParent(parent);
}

void PlayerSelectWindow::Tick()
{
    ReceiveMessages([](const NetMessage&) {});
}
