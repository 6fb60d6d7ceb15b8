#include "multiplayer/game_edit_window.h"

GameEditWindow::GameEditWindow(i32* result)
    : NetWindow(result, "gameeditwindow")
{ }

void GameEditWindow::SetRecord(nf_GameSetup*) { }

void GameEditWindow::SetParent(ozu_Region* parent)
{
    NetWindow::SetParent(parent);
}
