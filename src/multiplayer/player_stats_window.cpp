#include "multiplayer/player_stats_window.h"

PlayerStatsWindow::PlayerStatsWindow(i32* result)
    : NetWindow(result, "playerstatswindow")
{ }

void PlayerStatsWindow::SetGameType(i32) { }
