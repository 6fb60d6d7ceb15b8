// Machines and their versions, chosen in a list at the pointer.
#include "shell/screens/page_controls.h"
#include "shell/screens/popups.h"
#include "shell/screens/window_catalogue.h"
#include "shell/shell_app.h"

using namespace control_id;
namespace win = window_id;

static void FillChassisGroupList(ShellApp& app, i32)
{
    constexpr i32 k_Groups = 4;
    // The four names must have consecutive text ids. Their order matters too, since
    // Action_gear_popuplist_chassis_group turns the number of the row into a weight group.
    for (i32 group = 0; group < k_Groups; ++group) {
        app.GetWindows().AddPopupItem(k_GearPopuplistChassisGroup_PlGroup, list_item_id::k_GearListboxText,
            app.GetData().GetString(text_id::k_FirstWeightGroup + group));
    }
}

std::span<const WindowRow> GetPopupWindows()
{
    // Just the weight groups get their rows from a filler given here. The other two lists depend
    // on the slot, page or chassis, and popups.cpp fills them each time it offers them.
    static const WindowRow k_Rows[] = {
        BuildWindowPopupList(win::k_GearPopuplistChassisGroup, k_GearPopuplistChassisGroup_PlGroup,
            { nullptr, Action_gear_popuplist_chassis_group })
            .FilledBy(FillChassisGroupList),
        BuildWindowPopupList(
            win::k_GearPopuplistChassis, k_GearPopuplistChassis_PlChassis, { nullptr, Action_gear_popuplist_chassis }),
        BuildWindowPopupList(
            win::k_GearPopuplistVariant, k_GearPopuplistVariant_PlVariant, { nullptr, Action_gear_popuplist_variant }),
    };
    return k_Rows;
}
