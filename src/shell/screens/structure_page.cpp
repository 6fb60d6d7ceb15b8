// Tuning: what the machine is able to do, a slider for each stat, and what its sensors and its fire control are good
// for.
#include "controls/ranger.h"
#include "gamedata/gear_database.h"
#include "shell/controls/shell_list_box.h"
#include "shell/controls/shell_text_field.h"
#include "shell/screens/gear_editor.h"
#include "shell/screens/gear_pages.h"
#include "shell/screens/page_controls.h"
#include "shell/shell_app.h"

#include <algorithm>

using namespace control_id;

namespace {

// Keeps the tuning sliders, the edited stats and the lists that depend on them in step. A slider's
// change is written into g_EditStats, shown as a number with its notes, and followed by a refill
// of the stat's rating list, if it has one, and by a new threat figure. A choice in a rating list
// is looked up by building the same rows again from the current stat, so filling and choosing must
// go through the same function. Two constant tables tie the control ids to the stats.
struct StatSlider
{
    i32 ranger;
    Stat stat;
    i32 notes;     // its title; what is said of it comes next
    i32 shown = 1; // the player reads so many times the value
};

// Both movement stats share one pair of notes and are shown multiplied by k_ShownSpeed; the others
// show the bare value.
constexpr StatSlider k_Sliders[] = {
    { k_GearStructureSensors_Ranger, Stat::Sensors, 4 },
    { k_GearStructureManeuverability_Ranger, Stat::Maneuverability, 6 },
    { k_GearStructureArmor_Ranger, Stat::Armor, 8 },
    { k_GearStructureFirecontrol_Ranger, Stat::FireControl, 10 },
    { k_GearStructureMovement1_WalkRanger, Stat::Movement1, 12, k_ShownSpeed },
    { k_GearStructureMovement2_WheelRanger, Stat::Movement2, 12, k_ShownSpeed },
};

// A list of what the machine's rating brings, the best first.
struct RatingList
{
    i32 list;
    Stat stat;
    // These name members of the database and are applied with .* so that one routine serves both
    // lists.
    RatingDescTable GearDatabase::*texts;
    RangeRatingTable GearDatabase::*range;
};

constexpr RatingList k_Lists[] = {
    { k_GearStructureSensorsLb_Lb, Stat::Sensors, &GearDatabase::sensorDescs, &GearDatabase::sensorRange },
    { k_GearStructureFirecontrolLb_Lb, Stat::FireControl, &GearDatabase::fireControlDescs,
        &GearDatabase::fireControlRange },
};

} // namespace

// Returns a reference into the shared stats, so assigning to the result changes the edited
// machine.
static i32& EditStat(Stat stat)
{
    return g_EditStats[static_cast<std::size_t>(stat)];
}

static std::vector<const RatingDescEntry*> GetRows(const GearDatabase& gears, const RatingList& list)
{
    std::vector<const RatingDescEntry*> rows;
    // Runs down from the current rating to the lowest of the range. Ratings without an entry or a
    // list text are skipped, so a row's index is no rating: with rating 2, lowest -1 and no text
    // for 1, the rows are 2, 0 and -1.
    for (i32 rating = EditStat(list.stat); rating >= (gears.*list.range).lower; --rating) {
        const RatingDescEntry* entry = (gears.*list.texts).Find(rating);
        if (entry != nullptr && !entry->listText.empty())
            rows.push_back(entry);
    }
    return rows;
}

static void FillRatingList(ShellApp& app, const RatingList& list)
{
    app.GetWindows().ClearListItems(list.list);
    for (const RatingDescEntry* entry : GetRows(*app.GetData().GetGearDatabase(), list))
        app.GetWindows().AddListItem(list.list, list_item_id::k_GearStrctrLbItem, entry->listText);
}

void Action_gear_structure(ShellApp& app, const Use& use)
{
    const auto slider = std::ranges::find(k_Sliders, use.control, &StatSlider::ranger);
    if (use.event != ozu_Ranger::k_Changed || slider == std::end(k_Sliders))
        return;
    constexpr i32 k_ToValue = 4; // the last of the slider's labels
    const i32 value = static_cast<const ozu_Ranger&>(*use.region).GetValue().x;
    EditStat(slider->stat) = value;
    // A second movement of 0 reads as an empty place, not as the number 0.
    if (slider->stat == Stat::Movement2 && value == 0)
        ShowOwnText(app, use.control + k_ToValue, text_id::k_EmptyPlace);
    else
        ShowNumber(app, use.control + k_ToValue, value * slider->shown);
    ShowStatNotes(app, slider->notes, slider->notes + 1);

    const auto list = std::ranges::find(k_Lists, slider->stat, &RatingList::stat);
    if (list != std::end(k_Lists))
        FillRatingList(app, *list);
    // The edited stats are rated with the hardpoints of the current variant; the weapon page does
    // it the other way round.
    ShowVariantThreat(
        app, g_CurrentVariant.chassisName, g_EditStats, g_CurrentVariant.hardpoints, g_CurrentVariant.perkFlaws);
}

void Action_GearStructureList(ShellApp& app, const Use& use)
{
    const auto list = std::ranges::find(k_Lists, use.control, &RatingList::list);
    if (use.event != ShellListBox::k_Chosen || list == std::end(k_Lists))
        return;
    // The index fits these rows because a moved slider refills the list from the same function.
    const auto rows = GetRows(*app.GetData().GetGearDatabase(), *list);
    const i32 row = static_cast<const ShellListBox&>(*use.region).GetSelectedIndex();
    // With nothing selected, or an index beyond the rows, the notes stay as they are.
    if (row >= 0 && row < static_cast<i32>(rows.size()))
        SetGearNotesText(app, rows[static_cast<std::size_t>(row)]->notes);
}

void Action_gear_title_variant(ShellApp& app, const Use& use)
{
    if (use.event != ShellTextField::k_Entered)
        return;
    g_EditVariantName = ReadText(app, use.control);
    g_VariantModified = true;
}
