// What all pages share: the empty places of the bar at the bottom, and the notes that say why something cannot be done.
#include "shell/screens/window_catalogue.h"

namespace win = window_id;

// A note's message and key come behind its pane in the list of controls.
static WindowRow BuildNote(i32 window, i32 pane)
{
    return BuildDialogOk(window, pane, pane + 1, pane + 2, { Action_back });
}

static std::vector<WindowRow> BuildRows()
{
    using namespace control_id;
    std::vector<WindowRow> rows {
        BuildNote(win::k_DlgInvalidWpn, k_DlgInvalidWpn_Pane),
        BuildNote(win::k_DlgInvalidHp, k_DlgInvalidHp_Pane),
        BuildNote(win::k_DlgExceedMaxThreat, k_DlgExceedMaxThreat_Pane),
        BuildNote(win::k_DlgExceedGearMaxThreat, k_DlgExceedGearMaxThreat_Pane),
        BuildNote(win::k_DlgPfAlreadySelected, k_DlgPfAlreadySelected_Pane),
        BuildNote(win::k_DlgReservedName, k_DlgReservedName_Pane),
        BuildNote(win::k_DlgPfconflict, k_DlgPfconflict_Pane),
        BuildNote(win::k_DlgPfalwaysarms, k_DlgPfalwaysarms_Pane),
        BuildNote(win::k_DlgNozerog, k_DlgNozerog_Pane),
        BuildNote(win::k_DlgMinsquad, k_DlgMinsquad_Pane),
        BuildNote(win::k_DlgRequiredBindings, k_DlgRequiredBindings_Pane),
    };
    for (i32 place = 0; win::k_LowBlank61 + place <= win::k_LowBlank55; ++place)
        rows.push_back(BuildWindowStatic(win::k_LowBlank61 + place, k_LowBlank61_Static + place, layer::k_Bar));
    return rows;
}

std::span<const WindowRow> GetCommonWindows()
{
    static const std::vector<WindowRow> k_Rows = BuildRows();
    return k_Rows;
}
