// What the library shall report on, by k_ObjectChanged. "On" brings all that there is; "off" empties the lists.
#pragma once

#include "net/key.h"

// 1: the library refuses. The lists are emptied all the same.
i32 WatchServers(bool on);
i32 WatchSessions(bool on);
// Receive first what the library holds: reports on these players that still wait in the queue are dropped.
i32 WatchPlayers(bool on, const NetKeyData& session);
