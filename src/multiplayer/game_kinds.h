// The kinds of network games, and what the pages show for some of them only.
#pragma once

#include "core/base/types.h"

#include <span>

// Sets of kinds: bit n stands for game type n (nf_GameSetup::GetGameType).
namespace game_kinds {

inline constexpr u32 k_Duel = 0x01;
inline constexpr u32 k_Alone = 0x02; // each against all others
inline constexpr u32 k_Beacons = 0x04;
inline constexpr u32 k_Teams = 0x08;
inline constexpr u32 k_Flags = 0x10; // of two teams
inline constexpr u32 k_HaveTeams = k_Duel | k_Teams | k_Flags;

} // namespace game_kinds

inline constexpr i32 k_UsualGameType = 1; // k_Alone

// What ends a duel (nf_GameSetup::GetVictoryCondition). 0: its time.
inline constexpr i32 k_OneGivesUp = 1, k_OneIsDown = 2;

bool IsOneOf(u32 kinds, i32 gameType);
i32 GetKnownGameType(u32 gameType); // the usual one for what a host sent and nobody knows

struct ShownFor
{
    const char* control; // of the window
    u32 kinds;
};
void ShowForGameType(const char* window, std::span<const ShownFor> controls, i32 gameType);
