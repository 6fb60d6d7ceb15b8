// A network game takes the open session over from the shell, and gives it back.
#pragma once

class ShellApp;

bool HandOffToNetworkAPI(ShellApp& app); // the program then ends, for the game to run. False: nothing has happened
void TakeBackSession(ShellApp& app);     // where such a game has just ended: makes the session layer
void EndKeptSession();                   // the game that has it does not bring it back
