// A network game takes the open session over from the shell, and gives it back.
#pragma once

class nf_GameSetup;
class ShellApp;

bool HandOffToNetworkAPI(ShellApp& app); // the program then ends, for the game to run. False: there is nothing to play
void TakeBackSession(ShellApp& app);     // where such a game has just ended: makes the session layer
const nf_GameSetup* FindPlayedGame(ShellApp& app); // null: there was none
