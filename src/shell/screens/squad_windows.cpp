// The places of a squad, on the launch screen and where it is chosen.
#include "controls/static.h"
#include "controls/switch.h"
#include "controls/text_box.h"
#include "shell/controls/drag_button.h"
#include "shell/screens/popups.h"
#include "shell/screens/squad.h"
#include "shell/screens/window_catalogue.h"

using namespace control_id;
namespace win = window_id;

// Builds the table of windows for the squad pages and hands it out as a span. The fixed windows
// come first, then a window for each entry of k_PilotSlots, then the numbered switches with which
// candidates are picked. The rows only tie ids to the makers of controls and to action functions;
// what happens on use lies in those functions. Controls that share an action carry a number, by
// which the action tells them apart.
static WindowRow BuildPilotSlotWindow(const PilotSlot& slot)
{
    const Serves serves { slot.number };
    WindowRow row { slot.window,
        { { slot.sw, NewCard<ozu_Switch>, ControlRow::k_InWindow, { nullptr, Action_PilotSlotSwitch }, serves } } };
    // The player's slot has -1 here and gets no image control; a row pushed for it would carry
    // that -1 as its id.
    if (slot.image >= 0)
        row.controls.push_back({ slot.image, New<DragButton>, slot.sw });
    // Chassis, variant, name and threat all name the switch as the control they belong to, which
    // is why the switch stands first in the row.
    row.controls.push_back({ slot.chassis, New<DragButton>, slot.sw, { nullptr, Action_PilotSlotChassis }, serves });
    row.controls.push_back({ slot.variant, New<DragButton>, slot.sw, { nullptr, Action_PilotSlotVariant }, serves });
    row.controls.push_back({ slot.name, New<ozu_Static>, slot.sw });
    row.controls.push_back({ slot.threat, New<ozu_Static>, slot.sw });
    return row;
}

static std::vector<WindowRow> MakeRows()
{
    constexpr ActionRow k_NoAction {}; // no page shows these
    std::vector<WindowRow> rows {
        BuildWindowControl(win::k_LowSquad, k_LowSquad_Btn, { Action_low_squad }),
        BuildWindowControl(win::k_LowChangePilot, k_LowChangePilot_Btn, k_NoAction),
        BuildWindowControl(win::k_LowAcceptPilot, k_LowAcceptPilot_Btn, k_NoAction),
        BuildWindowControl(win::k_LowAcceptSquad, k_LowAcceptSquad_Btn, { Action_low_accept_squad }),
        BuildWindowPopupList(win::k_PilotPopuplist, k_PilotPopuplist_PlPilot, k_NoAction).FilledBy(FillPilotPopupList),

        BuildWindowStatic(win::k_AwaySquadTitle, k_AwaySquadTitle_Static).Treated(treatment::k_Title),
        { win::k_PilotBio, { { k_PilotBio_Display, New<ozu_TextBox> } } },
        BuildWindowTexts(win::k_SquadLaunchThreatTotal, k_SquadLaunchThreatTotal_Body, k_SquadLaunchThreatTotal_Body),
        BuildWindowTexts(win::k_SquadLaunchThreatMax, k_SquadLaunchThreatMax_Body, k_SquadLaunchThreatMax_Body),
        BuildWindowTexts(win::k_SquadSelectThreatTotal, k_SquadSelectThreatTotal_Body, k_SquadSelectThreatTotal_Body),
        BuildWindowTexts(win::k_SquadSelectThreatMax, k_SquadSelectThreatMax_Body, k_SquadSelectThreatMax_Body),
        BuildWindowTexts(win::k_SqdlThrtpgrMax, k_SqdlThrtpgrMax_Body, k_SqdlThrtpgrMax_Body),
        BuildWindowTexts(win::k_SqdsThrtpgrMax, k_SqdsThrtpgrMax_Body, k_SqdsThrtpgrMax_Body),
    };
    for (const PilotSlot& slot : k_PilotSlots)
        rows.push_back(BuildPilotSlotWindow(slot));
    // Window and switch ids count up side by side, so both runs must stay consecutive and in the
    // same order. With i = 2, window k_RPilotS1 + 2 holds switch k_RPilotS1_Sw + 2 and serves 2,
    // counted from 0.
    for (i32 i = 0; i <= win::k_RPilotS10 - win::k_RPilotS1; ++i)
        rows.push_back({ win::k_RPilotS1 + i,
            { { k_RPilotS1_Sw + i, New<ozu_Switch>, ControlRow::k_InWindow, { nullptr, Action_r_pilot_s }, { i } } },
            layer::k_Slot });
    return rows;
}

std::span<const WindowRow> GetSquadWindows()
{
    // Built at the first call and kept, because the span returned points into this vector and must
    // outlive the call.
    static const std::vector<WindowRow> k_Rows = MakeRows();
    return k_Rows;
}
