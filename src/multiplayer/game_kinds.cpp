/*
 * Tests game types against sets of kinds and shows or hides a window's controls accordingly.
 */
#include "multiplayer/game_kinds.h"

#include "net/missions.h"
#include "ui/region.h"
#include "ui/registry.h"

#include <string>

bool IsOneOf(u32 kinds, i32 gameType)
{
    // For k_HaveTeams, 0x19, type 3 gives 0x19 >> 3 = 3, whose lowest bit is set. A negative type
    // must not reach the shift.
    return gameType >= 0 && (kinds >> gameType & 1) != 0;
}

i32 GetKnownGameType(u32 gameType)
{
    return gameType < k_NetGameTypes ? static_cast<i32>(gameType) : k_UsualGameType;
}

void ShowForGameType(const char* window, std::span<const ShownFor> controls, i32 gameType)
{
    for (const ShownFor& row : controls) {
        ozu_Region& control = *ozu_Ldl::GetRegion((std::string(window) + '.' + row.control).c_str());
        control.SetTreeShown(IsOneOf(row.kinds, gameType));
    }
}
