// How a run begins: with the title film and the main menu, the debriefing of a game, or the network.
#include "kx3shell.h"
#include "shell/multiplayer.h"
#include "shell/navigation.h"
#include "shell/screens/actions.h"
#include "shell/screens/launch.h"
#include "shell/shell_app.h"
#include "ui/app.h"

static void PlayTitle(ShellApp& app)
{
    const ShellConfig& config = app.GetConfig();
    const bool plays = !config.hasPlayTitleMovie || config.playTitleMovie;
    app.GetMusic().ChangeTrack(asset::k_MenuMusic, !plays); // else the film starts it when it has ended
    if (plays)
        app.PlayMovie("title.avi", 640, 360, nullptr, true);
    app.GetShellBlock()->playTitleMovie = 0;
}

void ShowFirstPage(ShellApp& app, bool returnedFromGame)
{
    app.SetFlag(app_flag::k_EscapeAllowed, true);

    if (app.GetFlag(app_flag::k_LobbyStart)) {
        if (returnedFromGame) { // the lobby that sent the player here awaits him
            app.GetApp()->RequestQuit();
            return;
        }
        StartNetwork(app);
        EnterNetShell(NetEntry::LaunchFile);
        return;
    }
    ShellBlock* block = app.GetShellBlock();
    if (returnedFromGame && block != nullptr) {
        OpenDebriefing(app);
        return;
    }

    app.ShowBackgroundImage(background::k_Menu);
    if (block != nullptr && block->playTitleMovie == 1)
        PlayTitle(app);
    OpenMainMenu(app);
}

void Action_exit(ShellApp& app)
{
    app.GetApp()->RequestQuit();
}
