// Instant action: the player's squad against enemy fire teams on one page.
#pragma once

#include "gamedata/config_entry.h"
#include "gamedata/instant_action.h"
#include "shell/screens/actions.h"

#include <array>

// ---- both sides. A row's number counts from 0 -----------------------------------------------------------------------

inline constexpr i32 k_Friends = 0;
inline constexpr i32 k_Enemies = 1;

extern std::array<ConfigEntryArray, 2> g_IaTables; // k_InstantActionRows each
extern ConfigEntry* g_pSelectedIaEntry;            // whose machine the editor changes; null: none yet
extern i32 g_IaFireTeams;
extern std::string g_IaTerrainName;
extern std::string g_IaTerrainFile;

// Where a row shows what, by control_id.
struct IaRow
{
    i32 sw;
    i32 name, threat;
    i32 chassis, variant;
    i32 use; // the switch that says whether it takes part
};

IaRow GetIaRow(i32 side, i32 row);
ConfigEntry* GetIaEntry(i32 side, i32 row); // null outside the table

void ShowInstantAction(ShellApp& app); // who flies what, and how dangerous each side is

// ---- the page -------------------------------------------------------------------------------------------------------

void Action_splash_instant_action(ShellApp& app);
void SaveInstantActionPage(ShellApp& app); // whenever the player may not come back to it; nothing in other modes

void FillTerrainList(ShellApp& app, i32 window);
void Action_ia_terrain(ShellApp& app, const Use& use);
void Action_ia_fire_teams(ShellApp& app, const Use& use);

// The switches of a row: Serves::table is the side, Serves::slot the row.
void IaEntryAction(ShellApp& app, const Use& use);     // selects it, one on the whole page
void Action_ia_pilot_s(ShellApp& app, const Use& use); // says that it takes part
