#include "shell/screens/instant_action.h"

#include "core/base/run_reset.h"
#include "shell/screens/page_controls.h"
#include "shell/screens/page_loading.h"
#include "shell/shell_app.h"

#include <vector>

static std::array<ConfigEntryArray, 2> MakeTables()
{
    std::array<ConfigEntryArray, 2> tables;
    for (ConfigEntryArray& table : tables)
        table.Resize(k_InstantActionRows);
    return tables;
}

std::array<ConfigEntryArray, 2> g_IaTables = MakeTables();
ConfigEntry* g_pSelectedIaEntry = nullptr;
i32 g_IaFireTeams = 1;
std::string g_IaTerrainName;
std::string g_IaTerrainFile;

static const RunReset k_Reset { [] {
    g_IaTables = MakeTables();
    g_pSelectedIaEntry = nullptr;
    g_IaFireTeams = 1;
    g_IaTerrainName.clear();
    g_IaTerrainFile.clear();
} };

// ---- both sides -----------------------------------------------------------------------------------------------------

IaRow GetIaRow(i32 side, i32 row)
{
    constexpr i32 k_Controls = control_id::k_IaPilot1_Sw - control_id::k_IaPilot0_Sw; // of each row
    const bool isFriend = side == k_Friends;
    const i32 sw = (isFriend ? control_id::k_IaPilot0_Sw : control_id::k_IaEnemy1_Sw) + row * k_Controls;
    const i32 use = (isFriend ? control_id::k_IaPilotS0_Sw : control_id::k_IaEnemyS1_Sw) + row;
    return { sw, sw + 1, sw + 2, sw + 3, sw + 4, use };
}

ConfigEntry* GetIaEntry(i32 side, i32 row)
{
    return side == k_Friends || side == k_Enemies ? g_IaTables[side].At(row) : nullptr;
}

i32 IaTableThreat(i32 side)
{
    i32 threat = 0;
    for (const ConfigEntry& entry : g_IaTables[side])
        threat += entry.state == EntryState::InUse ? entry.threat : 0;
    return threat;
}

static void ShowIaRow(ShellApp& app, i32 side, i32 row)
{
    const ConfigEntry* entry = GetIaEntry(side, row);
    if (entry == nullptr)
        return;
    const IaRow controls = GetIaRow(side, row);
    ShowNumber(app, controls.threat, text_id::k_Threat, entry->threat);
    ShowText(app, controls.chassis, entry->chassisName);
    ShowText(app, controls.variant, entry->variantName);
}

static void ShowIaTotals(ShellApp& app)
{
    ShowNumber(app, control_id::k_IaPlayerSquadThreat_Line, text_id::k_Total, IaTableThreat(k_Friends));
    ShowNumber(app, control_id::k_IaEnemyFireteamsThreat_Line, text_id::k_Total, IaTableThreat(k_Enemies));
}

void ShowInstantAction(ShellApp& app)
{
    for (const i32 side : { k_Friends, k_Enemies }) {
        for (i32 row = 0; row < k_InstantActionRows; ++row)
            ShowIaRow(app, side, row);
    }
    ShowIaTotals(app);
}

// ---- the page -------------------------------------------------------------------------------------------------------

void LoadInstantActionPages(ShellApp& app)
{
    std::vector<i32> windows { window_id::k_Back, window_id::k_LowLaunchIa, window_id::k_IaFireTeams };
    for (i32 slot = window_id::k_IaPlayerSquadHeader; slot <= window_id::k_IaEnemyS5; ++slot)
        windows.push_back(slot);
    windows.insert(windows.end(), { window_id::k_IaTerrain, window_id::k_LowIaGear });
    app.SetLoadingText(app.GetData().GetString(text_id::k_LoadingInstantAction));
    PrebuildWindows(app, windows);
}

void Action_splash_instant_action(ShellApp&) { } // to come

void SaveInstantActionPage(ShellApp&) { } // to come
