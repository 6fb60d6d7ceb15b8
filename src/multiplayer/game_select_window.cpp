#include "multiplayer/game_select_window.h"

#include "multiplayer/lists/net_lists.h"

GameSelectWindow::GameSelectWindow(i32* result)
    : NetWindow(result, "gameselectwindow")
{
    m_games = Add<GameListBox>(result, "gamenamelistbox");
}

nf_GameSetup& GameSelectWindow::FindOrAddGame(const NetSession&)
{
    return g_GameSetup;
}

void GameSelectWindow::AddGame(nf_GameSetup&) { }

void GameSelectWindow::KeepGame(const nf_GameSetup&) { }

void GameSelectWindow::SetParent(ozu_Region* parent)
{
    NetWindow::SetParent(parent);
}

void GameSelectWindow::Tick()
{
    ReceiveMessages([](const NetMessage&) {});
}
