// All that the pages know of the multiplayer front end, which runs in their place. It stands above them, and says here
// what it does for them (src/multiplayer/net_shell.cpp).
#pragma once

class ShellApp;

void StartNetwork(ShellApp& app); // what the front end needs, unless it is there already
void StopNetwork(ShellApp& app);

enum class NetEntry {
    MainMenu,
    LaunchFile, // a lobby's, which the command line named
    AfterGame,
    GearEditor // back from there
};
void EnterNetShell(NetEntry from);

enum class NetExit {
    MainMenu,
    Game,
    GearEditor // for the player's own machine; everything else goes on
};
void LeaveNetShell(NetExit to);

bool CloseNetMenu(); // of a player. False: none is open
