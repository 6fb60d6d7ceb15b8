// Weapons: a row for each place of the machine, four lists of what fits, and how much ammunition comes along.
#include "controls/ranger.h"
#include "controls/switch.h"
#include "core/base/run_reset.h"
#include "core/base/text.h"
#include "gamedata/gear_database.h"
#include "gamedata/mission_database.h"
#include "shell/controls/popup_list.h"
#include "shell/controls/shell_list_box.h"
#include "shell/navigation.h"
#include "shell/screens/gear_editor.h"
#include "shell/screens/gear_pages.h"
#include "shell/screens/page_controls.h"
#include "shell/screens/popups.h"
#include "shell/shell_app.h"

#include <algorithm>

using namespace control_id;

// Edits the weapons in g_EditHardpoints, working on the row that g_SelectedHardpoint names.
// Selecting a row turns to the list of its weapon's kind and selects the weapon there, which comes
// back through Action_GearWeaponList. That action reloads a weapon already in the slot, or finds a
// place for another, mounts it and then loads it. The ammunition slider's change event writes the
// load into the slot. The lists are filled again only when what they depend on has changed.
static constexpr i32 k_Kinds = 4; // of weapons, in the order of their switches, lists and windows

// Null while no row is selected, so callers must check. The pointer leads into g_EditHardpoints:
// what is written through it changes the edited machine.
static HardpointSlot* GetEditedSlot()
{
    return g_SelectedHardpoint >= 0 ? &g_EditHardpoints.slots[static_cast<std::size_t>(g_SelectedHardpoint)] : nullptr;
}

// An unused slot gives null, whatever weapon number it holds.
static const WeaponInventoryEntry* FindWeapon(ShellApp& app, const HardpointSlot& slot)
{
    return slot.used ? app.GetData().GetGearDatabase()->weaponInventory.FindWeapon(slot.weapon) : nullptr;
}

// Rates the edited hardpoints with the stats of the current variant, not with edited stats.
static void ShowEditedThreat(ShellApp& app)
{
    ShowVariantThreat(
        app, g_CurrentVariant.chassisName, g_CurrentVariant.stats, g_EditHardpoints, g_CurrentVariant.perkFlaws);
}

// Counted anew from the slots, so replacing a weapon in a used slot leaves the number as it was.
// It must run after a slot's used flag has changed.
static void CountUsedSlots()
{
    g_EditHardpoints.Amount = static_cast<u32>(std::ranges::count(g_EditHardpoints.slots, true, &HardpointSlot::used));
}

// ---- the lists ------------------------------------------------------------------------------------------------------

namespace {

// What decides which weapons a list offers.
struct ListKey
{
    i32 size = -1;
    i32 vehicleType = -1;
    std::string mission; // of the campaign: each allows weapons of its own

    bool operator==(const ListKey&) const = default;
};

std::array<ListKey, k_Kinds> g_WeaponListKeys;
// Without this, a key from the run before could match, and RefreshWeaponList would leave a new
// list unfilled.
const RunReset k_Reset { [] { g_WeaponListKeys.fill({}); } };

} // namespace

// Relies on the four list ids being consecutive and in the order of the kinds.
static ShellListBox* GetList(ShellApp& app, i32 kind)
{
    return app.GetWindows().GetControl<ShellListBox>(k_GearWpnProjectileLb_Lb + kind);
}

static void FillWeaponList(ShellApp& app, i32 kind, const ListKey& key)
{
    const GearDatabase& gears = *app.GetData().GetGearDatabase();
    const MissionDatabase* missions = app.GetData().GetCampaignMissions();
    const MissionRecord* mission = missions != nullptr ? missions->GetCurrentMission() : nullptr;
    const i32 list = k_GearWpnProjectileLb_Lb + kind;
    // Cleared before the category is looked up, so a kind without one shows an empty list and not
    // old rows.
    app.GetWindows().ClearListItems(list);
    const WeaponCategory* category = gears.weaponInventory.FindCategory(kind);
    if (category == nullptr)
        return;
    for (const WeaponInventoryEntry& weapon : category->entries) {
        // Without a current campaign mission nothing is forbidden. The weapon must also have a
        // mount for this vehicle type and be no larger than the machine: at size 6, a weapon of 6
        // is offered and one of 7 is not.
        const bool isAllowed = mission == nullptr || mission->IsWeaponAllowed(weapon.weapon);
        if (isAllowed && weapon.mounts.FindById(key.vehicleType) != nullptr
            && gears.weaponTable.At(weapon.weapon).size <= key.size)
            app.GetWindows().AddListItem(list, list_item_id::k_GearWpnLbItem, weapon.name);
    }
}

static void RefreshWeaponList(ShellApp& app, i32 kind)
{
    const ChassisEntry* chassis = GetChassis(app, g_CurrentVariant.chassisName);
    ShellListBox* list = GetList(app, kind);
    if (chassis == nullptr || list == nullptr)
        return;
    const MissionDatabase* missions = app.GetData().GetCampaignMissions();
    const bool hasMission = missions != nullptr && missions->GetCurrentMission() != nullptr;
    const ListKey key { g_CurrentVariant.GetStat(Stat::Size), chassis->type,
        hasMission ? missions->GetCurrentName() : std::string() };
    if (g_WeaponListKeys[static_cast<std::size_t>(kind)] == key)
        return;
    // Stored only after the checks for chassis and list have passed, so a list that could not be
    // filled is not taken for a filled one next time.
    g_WeaponListKeys[static_cast<std::size_t>(kind)] = key;
    list->SetSelectionRequired(false);
    FillWeaponList(app, kind, key);
}

void Action_gear_wpn_switch(ShellApp& app, const Use& use)
{
    const i32 window = window_id::k_GearWpnProjectileLb + use.serves.slot;
    if (use.event == ozu_Switch::k_SwitchedOn) {
        // The window comes first, because RefreshWeaponList returns without filling anything if it
        // cannot find the list control.
        RecordWindow(app, window);
        RefreshWeaponList(app, use.serves.slot);
    } else if (use.event == ozu_Switch::k_SwitchedOff) {
        UnrecordWindow(app, window);
    }
}

// In all lists but that of one kind.
static void ForgetChoices(ShellApp& app, i32 except = -1)
{
    // Kinds count from 0, so the default of -1 spares none.
    for (i32 kind = 0; kind < k_Kinds; ++kind) {
        if (kind != except)
            ForgetChoice(app, k_GearWpnProjectileLb_Lb + kind);
    }
}

// ---- ammunition -----------------------------------------------------------------------------------------------------

static i32 GetRounds(const WeaponInventoryEntry* weapon)
{
    // At least 1, even without a weapon, because Action_gear_wpn_ammo divides by it.
    return weapon != nullptr ? std::max(weapon->roundsPerLoad, 1) : 1;
}

// The slider's value goes into the slot.
static void SetAmmo(ShellApp& app, i32 upper, i32 value)
{
    // The fifth argument is a tenth of the upper end, rounded down but at least 1: 25 for 250
    // rounds, 1 for 8.
    SetRange(app, k_GearWpnAmmo_Ranger, 1, upper, std::max(upper / 10, 1), value);
    // The labels are read back from the slider, so they show the limits it really holds.
    if (const auto* ranger = app.GetWindows().GetControl<ozu_Ranger>(k_GearWpnAmmo_Ranger)) {
        ShowNumber(app, k_GearWpnAmmo_Lower, ranger->GetMinValue().x);
        ShowNumber(app, k_GearWpnAmmo_Upper, ranger->GetMaxValue().x);
    }
}

// A weapon without ammunition gets its load of 0 written here and its slider taken away. For the
// others only the slider is set, and its change event fills slot.load, so the weapon must be in
// the slot before this is called.
static void LoadWeapon(ShellApp& app, const WeaponInventoryEntry& weapon, HardpointSlot& slot)
{
    if (weapon.ammoless) {
        slot.load = 0;
        UnrecordWindow(app, window_id::k_GearWpnAmmo);
        return;
    }
    RecordWindow(app, window_id::k_GearWpnAmmo);
    const GearDatabase& gears = *app.GetData().GetGearDatabase();
    const i32 room = g_CurrentVariant.GetStat(Stat::Size);
    const i32 needed = gears.weaponTable.At(weapon.weapon).size;
    if (needed > room)
        return;
    // The smaller of the table's load and the weapon's own maximum counts, and never less than 0,
    // which also keeps the bounds of the clamp below in order. With 5 from the table, a maximum of
    // 3, a default of 4 and 20 rounds per load, the slider stands at 60 of 60.
    const i32 loads = std::max(std::min(gears.ammoLoadTable.GetLoad(room, needed), weapon.maximumLoads), 0);
    const i32 usual = std::clamp(weapon.defaultLoads, 0, loads);
    SetAmmo(app, loads * GetRounds(&weapon), usual * GetRounds(&weapon));
}

void Action_gear_wpn_ammo(ShellApp& app, const Use& use)
{
    if (use.event != ozu_Ranger::k_Changed)
        return;
    const i32 value = static_cast<const ozu_Ranger&>(*use.region).GetValue().x;
    // The slot keeps loads, not rounds: 30 rounds at 20 per load are stored as 1.5.
    if (HardpointSlot* slot = GetEditedSlot(); slot != nullptr && slot->used)
        slot->load = static_cast<f32>(value) / static_cast<f32>(GetRounds(FindWeapon(app, *slot)));
    ShowNumber(app, k_GearWpnAmmo_Value, value);
    ShowEditedThreat(app);
}

// ---- a row of the machine is selected -------------------------------------------------------------------------------

static void TurnToKind(ShellApp& app, i32 kind)
{
    if (IsOpen(window_id::k_GearWpnProjectileLb + kind))
        return;
    // Turns one switch on and the other three off; their events open and close the list windows
    // through Action_gear_wpn_switch.
    for (i32 other = 0; other < k_Kinds; ++other)
        TurnSwitch(app, k_GearWpnSwitch_SwProjectile + other, other == kind);
}

// The id of the first category that holds the weapon, used as its kind; -1 if none does.
static i32 FindKind(ShellApp& app, i32 weapon)
{
    const auto& categories = app.GetData().GetGearDatabase()->weaponInventory.GetCategories();
    const auto found = std::ranges::find_if(
        categories, [&](const WeaponCategory& category) { return category.FindEntry(weapon) != nullptr; });
    return found != categories.end() ? found->id : -1;
}

// Shows the weapon and its place in the lists, with the ammunition that it has; without one, the machine.
static void ShowWeapon(ShellApp& app, const WeaponInventoryEntry* weapon, f32 load)
{
    ShowGearImage(app, g_EditChassisName);
    if (weapon != nullptr)
        ShowPicture(app, k_GearImage_Image, weapon->pictureName);
    // Done before the new selection, so that no list keeps the choice of the row shown earlier.
    ForgetChoices(app);
    const i32 kind = weapon != nullptr ? FindKind(app, weapon->weapon) : -1;
    // Must come before the search for the row: switching the kind on is what brings its list up to
    // date.
    if (kind >= 0)
        TurnToKind(app, kind);
    ShellListBox* list = kind >= 0 ? GetList(app, kind) : nullptr;
    const i32 row = list != nullptr ? FindRow(*list, weapon->name) : -1;
    if (row < 0) { // the mission forbids it
        UnrecordWindow(app, window_id::k_GearWpnAmmo);
        return;
    }
    list->SelectItem(row); // which loads it anew
    ShowSelectedRow(*list);
    if (!weapon->ammoless) {
        // The selection has just put the usual amount on the slider; this puts the row's own load
        // back. Adding 0.5 rounds to the nearest round, so a product of 29.99 becomes 30 and not
        // 29.
        if (const auto* ranger = app.GetWindows().GetControl<ozu_Ranger>(k_GearWpnAmmo_Ranger))
            SetAmmo(app, ranger->GetMaxValue().x, static_cast<i32>(load * static_cast<f32>(GetRounds(weapon)) + 0.5f));
    }
}

// Only what is there can be taken off, or go elsewhere.
static void EnableSlotKeys(ShellApp& app, bool isUsed)
{
    EnableControl(app, k_GearHardpoints_Name1 + g_SelectedHardpoint, isUsed);
    EnableWindow(app, window_id::k_LowRemoveWeapon, isUsed);
}

void Action_gear_hardpoints_entry(ShellApp& app, const Use& use)
{
    if (use.event == ozu_Switch::k_SwitchedOff) {
        g_SelectedHardpoint = -1;
        SetGearNotesText(app, "");
    }
    // Stands before the new index is set: the previous row's switching off sets
    // g_SelectedHardpoint to -1 and would wipe it out.
    TabGroupAction(app, use);
    if (use.event != ozu_Switch::k_SwitchedOn)
        return;
    g_SelectedHardpoint = use.serves.slot; // the row before has let go of it
    const HardpointBlock& hardpoints = g_WeaponPageOpen ? g_EditHardpoints : g_CurrentVariant.hardpoints;
    // A copy, because selecting the weapon in its list overwrites the slot's load, while
    // ShowWeapon still needs the old one.
    const HardpointSlot slot = hardpoints.slots[static_cast<std::size_t>(use.serves.slot)];
    const WeaponInventoryEntry* weapon = FindWeapon(app, slot);
    SetGearNotesText(app, weapon != nullptr ? weapon->description : "");

    // All names are disabled first; only the selected row's name is enabled again, and only if it
    // holds a weapon.
    for (i32 name = k_GearHardpoints_Name1; name <= k_GearHardpoints_Name6; ++name)
        EnableControl(app, name, false);
    if (!IsHardpointNameEditEnabled())
        return;
    EnableSlotKeys(app, slot.used);
    ShowWeapon(app, weapon, slot.load);
}

// ---- a weapon is chosen ---------------------------------------------------------------------------------------------

// HP1 can bear any number of weapons.
static bool IsTaken(i32 hardpoint)
{
    if (hardpoint == k_FirstHardpoint)
        return false;
    for (std::size_t i = 0; i < g_EditHardpoints.slots.size(); ++i) {
        const HardpointSlot& slot = g_EditHardpoints.slots[i];
        // The selected row does not count, so its weapon can be replaced, or its present place
        // picked again, without standing in its own way.
        if (slot.used && slot.hardpoint == hardpoint && static_cast<i32>(i) != g_SelectedHardpoint)
            return true;
    }
    return false;
}

// Reads the weapon from the slot, so used and weapon must be set before the call. Places are bits
// counted from the first hardpoint: the third is 1 << 2, or 4. Without a fitting mount the slot
// keeps its former file name.
static void TakePlace(ShellApp& app, HardpointSlot& slot, i32 vehicleType, i32 hardpoint)
{
    slot.hardpoint = hardpoint;
    const WeaponInventoryEntry* weapon = FindWeapon(app, slot);
    const WeaponMount* mount = weapon != nullptr
        ? weapon->mounts.FindByIdAndFlags(vehicleType, 1u << (hardpoint - k_FirstHardpoint))
        : nullptr;
    if (mount != nullptr)
        slot.fileName = mount->modelName;
    const char* text = app.GetData().GetGearDatabase()->hardpointTexts.GetHardpointText(vehicleType, hardpoint);
    ShowText(app, k_GearHardpoints_Name1 + g_SelectedHardpoint, text != nullptr ? text : "");
}

// A place counts only if both the weapon's mounts and the chassis have it: 0110 and 0011 leave
// 0010, the second place.
static u32 FindPlaces(const ChassisEntry& chassis, const WeaponInventoryEntry& weapon)
{
    return weapon.mounts.GetHardpoints(chassis.type) & chassis.hardpoints;
}

// The first of these that is free; -1: none. Grenades are in nobody's way.
static i32 FindFreePlace(u32 places)
{
    constexpr i32 k_Grenades = k_FirstHardpoint + k_HardpointCount - 1;
    for (i32 hardpoint = k_FirstHardpoint; hardpoint <= k_Grenades; ++hardpoint) {
        const bool bears = (places >> (hardpoint - k_FirstHardpoint) & 1) != 0;
        // The lowest place wins. If places 2 and 3 fit and another row holds 2, the result is 3,
        // provided that is free.
        if (bears && (hardpoint == k_Grenades || !IsTaken(hardpoint)))
            return hardpoint;
    }
    return -1;
}

static void MountWeapon(
    ShellApp& app, const WeaponInventoryEntry& weapon, HardpointSlot& slot, i32 vehicleType, i32 hardpoint)
{
    // Used and weapon are set first because TakePlace looks the weapon up through the slot, and
    // CountUsedSlots counts the flag.
    slot.used = true;
    slot.weapon = weapon.weapon;
    slot.weaponClass = weapon.weaponClass;
    TakePlace(app, slot, vehicleType, hardpoint);
    CountUsedSlots();
    EnableSlotKeys(app, true);
    ShowText(app, k_GearHardpoints_Entry1 + g_SelectedHardpoint, weapon.shortName);
    SetGearNotesText(app, weapon.description);
    ShowPicture(app, k_GearImage_Image, weapon.pictureName);
    ShowEditedThreat(app);
}

static void ChooseWeapon(ShellApp& app, i32 kind, const WeaponInventoryEntry& weapon, HardpointSlot& slot)
{
    const ChassisEntry* chassis = GetChassis(app, g_EditChassisName);
    const u32 places = chassis != nullptr ? FindPlaces(*chassis, weapon) : 0;
    // Without a chassis there are no places and the result is -1, so chassis is not null where it
    // is read below.
    const i32 hardpoint = FindFreePlace(places);
    if (hardpoint >= 0) {
        MountWeapon(app, weapon, slot, chassis->type, hardpoint);
        // Mounted before it is loaded: the slider's event writes into a used slot and divides by
        // the rounds of the weapon found there.
        LoadWeapon(app, weapon, slot);
        ForgetChoices(app, kind);
        return;
    }
    const WeaponInventoryEntry* present = FindWeapon(app, slot);
    if (present != nullptr && FindKind(app, present->weapon) == kind)
        ShowWeapon(app, present, slot.load); // what is there stays chosen
    else
        ForgetChoice(app, k_GearWpnProjectileLb_Lb + kind);
    // Reached with places only if other rows hold all of them; a weapon that fits nowhere on this
    // chassis opens no message.
    if (places != 0)
        OpenShellWindow(app, window_id::k_DlgInvalidWpn);
}

void Action_GearWeaponList(ShellApp& app, const Use& use)
{
    HardpointSlot* slot = GetEditedSlot();
    if (use.event != ShellListBox::k_Chosen || slot == nullptr)
        return;
    auto& list = static_cast<ShellListBox&>(*use.region);
    const ozu_Control* row = list.GetSelectedItem();
    const WeaponCategory* category = app.GetData().GetGearDatabase()->weaponInventory.FindCategory(use.serves.slot);
    if (row == nullptr || category == nullptr)
        return;
    // The row is matched by its text, so two weapons of one name in a category would both lead to
    // the first.
    const auto weapon = std::ranges::find(category->entries, std::string(row->GetText()), &WeaponInventoryEntry::name);
    if (weapon == category->entries.end())
        return;
    // Also the way taken when ShowWeapon selects what is already mounted: the place stays, and
    // only the ammunition is set anew.
    if (slot->used && slot->weapon == weapon->weapon)
        LoadWeapon(app, *weapon, *slot);
    else
        ChooseWeapon(app, use.serves.slot, *weapon, *slot);
    // Once the slot holds a weapon the list must keep a choice; for an empty slot it may have
    // none.
    list.SetSelectionRequired(slot->used);
}

// ---- another place for it, or none ----------------------------------------------------------------------------------

void Action_gear_popuplist_hp(ShellApp& app, const Use& use)
{
    if (use.event != PopupList::k_Picked)
        return;
    const std::string text = TakePick(app, use);
    const ChassisEntry* chassis = GetChassis(app, g_EditChassisName);
    HardpointSlot* slot = GetEditedSlot();
    if (chassis == nullptr || slot == nullptr)
        return;
    // Turns the picked text back into a place, the reverse of the lookup in TakePlace; a text
    // unknown for this vehicle type changes nothing.
    const i32 hardpoint
        = app.GetData().GetGearDatabase()->hardpointTexts.FindHardpointColumn(chassis->type, text.c_str());
    if (hardpoint < 0)
        return;
    if (IsTaken(hardpoint)) {
        OpenShellWindow(app, window_id::k_DlgInvalidHp);
        return;
    }
    TakePlace(app, *slot, chassis->type, hardpoint);
    ShowEditedThreat(app);
}

void Action_low_remove_weapon(ShellApp& app)
{
    HardpointSlot* slot = GetEditedSlot();
    if (slot == nullptr)
        return;
    if (slot->used) {
        *slot = {};
        slot->fileName = app.GetData().GetString(text_id::k_EmptyPlace);
        // The slot is already emptied, so the search cannot find it. Main_Weapon counts from 1,
        // with 0 for none: if row 0 is emptied and the first used slot has index 2, it becomes 3.
        const auto first = std::ranges::find(g_EditHardpoints.slots, true, &HardpointSlot::used);
        const bool hasNext = g_SelectedHardpoint == 0 && first != g_EditHardpoints.slots.end();
        g_EditHardpoints.Main_Weapon = hasNext ? static_cast<u32>(first - g_EditHardpoints.slots.begin()) + 1 : 0;
    }
    CountUsedSlots();
    ShowEditedThreat(app);
    ShowOwnText(app, k_GearHardpoints_Name1 + g_SelectedHardpoint, text_id::k_EmptyPlace);
    ShowOwnText(app, k_GearHardpoints_Entry1 + g_SelectedHardpoint, text_id::k_EmptyPlace);
    TurnSwitch(app, k_GearHardpoints_Entry1 + g_SelectedHardpoint, true); // selected as before, and empty
}
