#include "multiplayer/hand_off.h"

bool HandOffToNetworkAPI(ShellApp&)
{
    return false;
}

void TakeBackSession(ShellApp&) { }

const nf_GameSetup* FindPlayedGame(ShellApp&)
{
    return nullptr;
}
