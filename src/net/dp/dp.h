// The network library: players of one server, who meet in its lobbies and games. Only the session layer calls it.
//
// Results: 0 is success. Only dpCreate blocks. A null handle counts as a lost connection. One thread at a time uses a
// handle, not always the same one. Callbacks come from inside dpReceive and may call the library again.
#pragma once

#include "core/base/types.h"

#include <array>
#include <span>

namespace veln {

struct dp_s;

// ---- ways to connect ------------------------------------------------------------------------------------------------

struct dpFileInfo
{
    char path[128]; // "veln/lan.txt"
};

struct dpDriverInfo
{
    char unused[12];
    char name[34];
    u16 capsA, capsB; // a local network 0x01 and 0, the internet 0x21 and 0
};
static_assert(sizeof(dpDriverInfo) == 50);

struct dpPort
{
    i32 number;
    char name[64];
};

// What a transport is set up with. Nothing in it is looked at.
struct dpParams
{
    u32 size, created, port, speed, unused16, modem;
    const u32* abort;
    const char* dialString;
    const char* initText;
    u32 unused36, unused40;
};

using dpOnTransport = void (*)(const dpFileInfo&, const dpDriverInfo&, void* context);

i32 dpEnumTransports(const char* folder, dpOnTransport, void* context); // one for each "*.txt" there, by name
i32 dpEnumPorts(const dpFileInfo&, std::span<dpPort>, i32* count);      // none

// Takes some seconds at most. With a launch file instead of the first two it returns when the player is in the session
// that stands there.
i32 dpCreate(dp_s**, const dpFileInfo*, const dpParams*, const char* launchFile);
i32 dpDestroy(dp_s*);
i32 dpGetCurrentTransportInfo(dp_s*, dpFileInfo*, dpDriverInfo*);

// ---- the game server ------------------------------------------------------------------------------------------------

struct dpVersion
{
    u32 offered; // non-zero: an update
};

i32 dpSetGameServerEx(dp_s*, const char* name); // answers at once; the same name again changes nothing; null: leave it
i32 _dala(dp_s*, const char* user, const char* password); // 0x2D64 answers
void _daoot(dp_s*);                                       // nothing to do
i32 dpGetAppVersion(dp_s*, dpVersion*);                   // answers at once
i32 dpDownloadUpdate(dp_s*, const dpVersion&);            // 2: there is nothing to download; also for a null handle

// Game servers {10, ...}, sessions {1} or the players of one {3, session key}. "On" brings the whole set, as 0x2B64 of
// kind 0x1A; after "off" nothing of it is handed out.
i32 dpRequestObjectDeltas(dp_s*, bool on, std::span<const u8> key);

// ---- sessions -------------------------------------------------------------------------------------------------------

using SessionBlock = std::array<u8, 95>;

struct dpCaps
{
    u32 size, flags; // bit 0: this machine hosts
    u16 host;        // the id of who does, 0 in a lobby
};

using dpOnOpen = void (*)(const SessionBlock*, void* context); // null: failed

// Null opens the fullest lobby with room, or else a new one. A block with flag 0x01 is a wish for a new session, any
// other names one that exists: it fails when that is gone, full or closed.
i32 dpOpen(dp_s*, const SessionBlock*, dpOnOpen, void* context);
i32 dpClose(dp_s*);         // from now on no callback, packet or player of that session is handed out
i32 dpReadyToFreeze(dp_s*); // 6 until the server has confirmed the close
i32 dpGetSessionDesc(dp_s*, SessionBlock*);
i32 dpSetSessionDesc(dp_s*, const SessionBlock&); // host only, like the next and dpDestroyPlayer
i32 dpEnableNewPlayers(dp_s*, bool on);
void dpGetSessionId(dp_s*, const SessionBlock&, u8* key, i32* length); // length 0: the block names no session
i32 dpGetCaps(dp_s*, dpCaps*);
i32 dpSetPingIntervals(dp_s*, u32, u32); // nothing to do: 4 s

// ---- players --------------------------------------------------------------------------------------------------------

using dpOnPlayer = void (*)(u16 id, const char* name, void* context); // null: failed

i32 dpCreatePlayer(dp_s*, dpOnPlayer, void* context, const char* name);
i32 dpDestroyPlayer(dp_s*, u16 id);
i32 dpSetPlayerName(dp_s*, u16 id, const char* name); // these three for the own player
i32 dpSetPlayerBlob(dp_s*, u16 id, std::span<const u8> blob);
i32 dpSetPlayerData(dp_s*, u16 id, std::span<const u8> data);
i32 dpGetPlayerData(dp_s*, u16 id, u8* data, i32* size); // answers at once; size: room before, length after

// ---- messages -------------------------------------------------------------------------------------------------------

// To everybody else in the session, where "to" is 0. The server puts in who sent it.
i32 dpSend(dp_s*, u16 from, u16 to, bool reliable, std::span<const u8>);

// 0: one packet; 12: the connection is lost; 1: nothing now. Size: room before, length after.
i32 dpReceive(dp_s*, u16* from, u16* to, u8* bytes, u32* size);

} // namespace veln
