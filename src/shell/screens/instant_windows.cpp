// Both sides of a quick battle, and where it is fought.
#include "controls/switch.h"
#include "shell/controls/drag_button.h"
#include "shell/controls/text_bg_static.h"
#include "shell/screens/instant_action.h"
#include "shell/screens/popups.h"
#include "shell/screens/window_catalogue.h"

using namespace control_id;
namespace win = window_id;

// One row of a side as a window. The numbers come from GetIaRow, the same source that the painting
// uses, so both address the same controls. The switch stands directly in the window and the other
// four controls name it as their place.
static WindowRow BuildIaSlotWindow(i32 side, i32 row)
{
    const IaRow at = GetIaRow(side, row);
    // The slot comes first and the table second. Swapped, the handlers would look up another
    // entry, or none.
    const Serves serves { row, side };
    return { (side == k_Friends ? win::k_IaPilot0 : win::k_IaEnemy1) + row,
        {
            { at.sw, NewCard<ozu_Switch>, ControlRow::k_InWindow, { nullptr, IaEntryAction }, serves },
            { at.name, New<TextBgStatic>, at.sw },
            { at.threat, New<TextBgStatic>, at.sw },
            { at.chassis, New<DragButton>, at.sw, { nullptr, Action_IaSlotChassis }, serves },
            { at.variant, New<DragButton>, at.sw, { nullptr, Action_IaSlotVariant }, serves },
        } };
}

// The switch for taking part has a window of its own on the slot layer. It carries the same row
// and side as the slot window, by which Action_ia_pilot_s finds the entry.
static WindowRow BuildIaSwitchWindow(i32 side, i32 row)
{
    return { (side == k_Friends ? win::k_IaPilotS0 : win::k_IaEnemyS1) + row,
        { { GetIaRow(side, row).use, New<ozu_Switch>, ControlRow::k_InWindow, { nullptr, Action_ia_pilot_s },
            { row, side } } },
        layer::k_Slot };
}

static std::vector<WindowRow> BuildInstantWindows()
{
    std::vector<WindowRow> rows {
        BuildWindowControl(win::k_SplashInstantAction, k_SplashInstantAction_Enter, { Action_splash_instant_action }),
        BuildWindowRanger(win::k_IaFireTeams, k_IaFireTeams_Ranger, k_IaFireTeams_Title, k_IaFireTeams_Upper,
            { nullptr, Action_ia_fire_teams }),
        BuildWindowTexts(win::k_IaPlayerSquadHeader, k_IaPlayerSquadHeader_Line, k_IaPlayerSquadHeader_Line),
        BuildWindowTexts(win::k_IaPlayerSquadThreat, k_IaPlayerSquadThreat_Line, k_IaPlayerSquadThreat_Line),
        BuildWindowTexts(win::k_IaEnemyFireteamsHeader, k_IaEnemyFireteamsHeader_Line, k_IaEnemyFireteamsHeader_Line),
        BuildWindowTexts(win::k_IaEnemyFireteamsThreat, k_IaEnemyFireteamsThreat_Line, k_IaEnemyFireteamsThreat_Line),
        BuildWindowListBox(win::k_IaTerrain, k_IaTerrain_Lb, { nullptr, Action_ia_terrain }).FilledBy(FillTerrainList),

        // No page shows these.
        BuildWindowRanger(win::k_IaTimeOfDay, k_IaTimeOfDay_Ranger, k_IaTimeOfDay_Title, k_IaTimeOfDay_NextDawn, {}),
        BuildWindowRanger(win::k_IaWeather, k_IaWeather_Ranger, k_IaWeather_Title, k_IaWeather_Stormy, {}),
        BuildWindowRanger(
            win::k_IaViewDistance, k_IaViewDistance_Ranger, k_IaViewDistance_Title, k_IaViewDistance_VeryFar, {}),
        BuildWindowRanger(win::k_IaDifficulty, k_IaDifficulty_Ranger, k_IaDifficulty_Title, k_IaDifficulty_Hard, {}),
        BuildWindowListBox(win::k_IaMission, k_IaMission_Lb, {}),
    };
    // Each pass adds four windows: slot and switch of the friend, then slot and switch of the
    // enemy with the same row number. The numbers of the windows must therefore run on without a
    // gap for k_InstantActionRows rows on either side.
    for (i32 row = 0; row < k_InstantActionRows; ++row) {
        for (const i32 side : { k_Friends, k_Enemies }) {
            rows.push_back(BuildIaSlotWindow(side, row));
            rows.push_back(BuildIaSwitchWindow(side, row));
        }
    }
    return rows;
}

std::span<const WindowRow> GetInstantWindows()
{
    // Built at the first call and not changed afterwards, so the span handed out stays valid for
    // later callers.
    static const std::vector<WindowRow> k_Rows = BuildInstantWindows();
    return k_Rows;
}
