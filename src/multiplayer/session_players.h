// Who is in a session, in lists of players.
#pragma once

#include <initializer_list>

class NetPlayerList;
struct NetKeyData;

// They fill as soon as the library reports.
void ShowPlayersOf(const NetKeyData& session, std::initializer_list<NetPlayerList*> lists);

// The same when the player has come into the session himself: chat boxes know everybody there by name.
void MeetPlayersOf(const NetKeyData& session, std::initializer_list<NetPlayerList*> lists);
