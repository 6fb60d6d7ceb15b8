/*
 * Works out in 64 bits what threat a team or player may still bring, and clamps the result to the
 * 32 bits the callers get.
 */
#include "multiplayer/launch_threat.h"

#include "net/game_setup.h"
#include "net/player_profile.h"

#include <limits>

// The numbers come from others, and may be anything.
static i32 Clamp(i64 threat)
{
    using Limits = std::numeric_limits<i32>;
    return static_cast<i32>(std::clamp<i64>(threat, Limits::min(), Limits::max()));
}

i32 GetTeamThreat(const nf_GameSetup& setup)
{
    const i64 most = setup.GetMaxPlayerThreat();
    const i32 teams = setup.IsLobby() ? 0 : setup.GetTeamCount(); // its rules are not settled yet
    // With 300 for each of 8 players in 2 teams it is 300 * 8 / 2 = 1200.
    return Clamp(teams != 0 ? most * setup.GetMaxPlayers() / teams : most);
}

i32 GetOwnThreatLeft(const nf_GameSetup& setup, const NetPlayerProfile& profile)
{
    const auto granted = static_cast<i32>(profile.GetMaxThreat());
    // An allowance of 0 means that none was granted, and the limit of the rules holds.
    const i64 most = granted != 0 ? granted : setup.GetMaxPlayerThreat();
    return Clamp(most - profile.GetGearThreat());
}

i32 GetTeamThreatLeft(const nf_GameSetup& setup, const NetRecordList<NetPlayer>& players, u8 team)
{
    i64 left = GetTeamThreat(setup);
    for (const auto& player : players) {
        // Without teams the local player alone is counted.
        const bool counts = player->GetTeam() == team && (setup.GetTeamCount() != 0 || player->IsLocal());
        const i64 threat = NetPlayerProfile(*player).GetGearThreat();
        if (counts)
            left -= threat != 0 ? threat : setup.GetMaxPlayerThreat();
    }
    return Clamp(left);
}
