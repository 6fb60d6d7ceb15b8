// From the editor to its inner pages, and back with what was changed there.
#include "controls/ranger.h"
#include "core/base/text.h"
#include "gamedata/gear_database.h"
#include "shell/controls/shell_list_box.h"
#include "shell/navigation.h"
#include "shell/screens/gear_editor.h"
#include "shell/screens/gear_pages.h"
#include "shell/screens/page_controls.h"
#include "shell/shell_app.h"

#include <algorithm>

namespace win = window_id;

// Takes these windows off the editor, with its keys and the list of versions.
static void OpenInnerPage(ShellApp& app, IdList leaving, const IdList& coming)
{
    leaving.insert(leaving.end(),
        { win::k_GearNotesStats, win::k_LowModifyItem, win::k_LowAcceptGear, win::k_LowDeleteGear,
            win::k_GearSubtitleVariantBtn });
    ChangePage(app, background::k_Missions, leaving, coming);
    EnableGearTitles(app, false);
}

// Each kind has its list, which comes when its switch goes on. A group learns only from the mouse that code has turned
// one of its switches, and on a second visit the one of before would still be on, without a list.
static void TurnKindsOff(ShellApp& app, i32 first, i32 last)
{
    for (i32 kind = first; kind <= last; ++kind)
        TurnSwitch(app, kind, false);
}

void OpenWeaponPage(ShellApp& app)
{
    using namespace control_id;
    OpenInnerPage(
        app, { win::k_GearPerkflaws }, { win::k_GearWpnSwitch, win::k_LowAcceptWeapons, win::k_LowRemoveWeapon });
    TurnKindsOff(app, k_GearWpnSwitch_SwProjectile, k_GearWpnSwitch_SwMissile);
    TurnSwitch(app, k_GearWpnSwitch_SwProjectile, true);

    EnableHardpointNames(app, true);
    g_EditHardpoints = g_CurrentVariant.hardpoints;
    g_WeaponPageOpen = true;
    TurnSwitch(app, g_SelectedGearTab, true); // it shows its weapon in the lists
}

void OpenPerkFlawPage(ShellApp& app)
{
    OpenInnerPage(
        app, { win::k_GearHardpoints }, { win::k_GearPfSwitch, win::k_LowAcceptPerkflaws, win::k_LowRemovePerkflaw });
    TurnKindsOff(app, control_id::k_GearPfSwitch_SwPerk, control_id::k_GearPfSwitch_SwFlaw);
    g_EditPerkFlaws = g_CurrentVariant.perkFlaws;
    g_PerkFlawPageOpen = true;
    TurnSwitch(app, g_SelectedGearTab, true);
}

void ForgetChoice(ShellApp& app, i32 control)
{
    auto* list = app.GetWindows().GetControl<ShellListBox>(control);
    if (list == nullptr)
        return;
    list->SetSelectionRequired(false);
    list->DeselectItem(list->GetSelectedIndex());
}

// ---- sliders -------------------------------------------------------------------------------------------------------

void SetRange(ShellApp& app, i32 control, i32 lower, i32 upper, i32 page, i32 value)
{
    auto* ranger = dynamic_cast<ozu_Ranger*>(app.GetWindows().GetControl(control));
    if (ranger == nullptr)
        return;
    lower = std::min(lower, upper);
    ranger->SetMinValue(std::min(lower, ranger->GetMinValue().x), 0); // the new range may lie beside the old one
    ranger->SetMaxValue(upper, 0);
    ranger->SetMinValue(lower, 0);
    ranger->SetPageValue(std::max(page, ranger->GetIncValue().x), ranger->GetPageValue().y);
    ranger->SetValue(std::min(std::max(value, lower), upper), 0);
}

// ---- tuning ---------------------------------------------------------------------------------------------------------

// Its labels follow it: title, upper, lower, value. The value is the ranger's own to show.
struct Dial
{
    i32 ranger;
    Stat stat;
    i32 lower, upper; // by the rules
    i32 limit;        // of the chassis, which goes before both
    i32 shown = 1;    // the player reads so many times the value
};

static void SetDial(ShellApp& app, const Dial& dial)
{
    const i32 upper = std::min(dial.upper, dial.limit);
    const i32 lower = std::min(dial.lower, upper);
    i32& stat = g_EditStats[static_cast<std::size_t>(dial.stat)];
    const i32 value = std::min(std::max(stat, lower), upper);
    SetRange(app, dial.ranger, lower, upper, upper - lower, value);
    stat = value;
    ShowNumber(app, dial.ranger + 2, upper * dial.shown);
    ShowNumber(app, dial.ranger + 3, lower * dial.shown);
}

static void SetDials(ShellApp& app, const ChassisLimits& limits)
{
    using namespace control_id;
    const GearDatabase& gears = *app.GetData().GetGearDatabase();
    const i32 size = g_EditStats[static_cast<std::size_t>(Stat::Size)];
    const ManeuverRow& agility = gears.maneuverTable.Get(MovementType::Walker);
    const i32 walking = std::max(gears.maxMpTable.GetMaxMp(MovementType::Walker, size), 1);
    const i32 driving = gears.maxMpTable.GetMaxMp(MovementType::Ground, size);
    const Dial dials[] = {
        { k_GearStructureManeuverability_Ranger, Stat::Maneuverability, agility.lower, agility.upper,
            limits.maneuverability },
        { k_GearStructureMovement1_WalkRanger, Stat::Movement1, 1, walking, limits.movement1, k_ShownSpeed },
        { k_GearStructureMovement2_WheelRanger, Stat::Movement2, 0, driving, limits.movement2, k_ShownSpeed },
        { k_GearStructureArmor_Ranger, Stat::Armor, 1, gears.armorTable.GetMaxRating(0), limits.armor },
        { k_GearStructureSensors_Ranger, Stat::Sensors, gears.sensorRange.lower, gears.sensorRange.upper,
            limits.sensors },
        { k_GearStructureFirecontrol_Ranger, Stat::FireControl, gears.fireControlRange.lower,
            gears.fireControlRange.upper, limits.fireControl },
    };
    for (const Dial& dial : dials)
        SetDial(app, dial);
}

void OpenStructurePage(ShellApp& app)
{
    const ChassisEntry* chassis = GetChassis(app, g_CurrentVariant.chassisName);
    if (chassis == nullptr)
        return;
    g_EditStats = g_CurrentVariant.stats;
    g_StructurePageOpen = true;
    IdList coming { win::k_GearStructureManeuverability, win::k_GearStructureArmor, win::k_GearStructureMovementTitle,
        win::k_GearStructureMovement1, win::k_GearStructureSensors, win::k_GearStructureSensorsLb,
        win::k_GearStructureFirecontrol, win::k_GearStructureFirecontrolLb, win::k_LowAcceptStructure };
    const std::string second = GetSecondMovement(app, chassis->name);
    if (!second.empty())
        coming.push_back(win::k_GearStructureMovement2);
    OpenInnerPage(app, { win::k_GearHardpoints, win::k_GearPerkflaws }, coming);
    ShowText(app, control_id::k_GearStructureMovement2_WheelTitle, second);
    SetDials(app, chassis->limits);
}

// ---- the way in -----------------------------------------------------------------------------------------------------

// What came with the game stays as it is: a changed one needs a name of its own.
static void ProposeName(ShellApp& app)
{
    g_EditVariantName = ReadText(app, control_id::k_GearTitleVariant_Input);
    const ChassisEntry* chassis = GetChassis(app, g_EditChassisName);
    const VariantRecord* variant = chassis != nullptr ? chassis->FindVariant(g_EditVariantName) : nullptr;
    if (variant != nullptr && variant->fixed)
        ShowOwnText(app, control_id::k_GearTitleVariant_Input, text_id::k_NewVariant);
}

void Action_low_modify_item(ShellApp& app)
{
    const std::optional<GearTab> tab = GetGearTab(g_SelectedGearTab);
    if (tab == GearTab::Hardpoint)
        OpenWeaponPage(app);
    else if (tab == GearTab::Stats)
        OpenStructurePage(app);
    else if (tab == GearTab::PerkFlaw)
        OpenPerkFlawPage(app);
    else
        return;
    ProposeName(app);
}

// ---- and back -------------------------------------------------------------------------------------------------------

static void AcceptInnerPage(ShellApp& app)
{
    const std::string name = ReadText(app, control_id::k_GearTitleVariant_Input);
    if (!TrimBlanks(name).empty())
        g_CurrentVariant.variantName = name;
    Action_back(app);
    g_VariantModified = true;
}

void Action_low_accept_weapons(ShellApp& app)
{
    g_CurrentVariant.hardpoints = g_EditHardpoints;
    AcceptInnerPage(app);
}

void Action_low_accept_structure(ShellApp& app)
{
    g_CurrentVariant.stats = g_EditStats;
    AcceptInnerPage(app);
}

void Action_AcceptPage(ShellApp& app)
{
    g_CurrentVariant.perkFlaws = g_EditPerkFlaws;
    AcceptInnerPage(app);
}

bool IsInnerPageOpen()
{
    return g_WeaponPageOpen || g_StructurePageOpen || g_PerkFlawPageOpen;
}

void RestoreGearEditor(ShellApp& app)
{
    app.SetFlag(app_flag::k_GearEditor, true);
    EnableGearTitles(app, true);
    if (IsInnerPageOpen()) {
        g_WeaponPageOpen = g_StructurePageOpen = g_PerkFlawPageOpen = false;
        g_EditVariantName = g_CurrentVariant.variantName;
        ShowGearReadouts(app);
        TurnSwitch(app, g_SelectedGearTab, true); // the workshop speaks of it again
    }
    ShowDeleteGearButton(app);
}
