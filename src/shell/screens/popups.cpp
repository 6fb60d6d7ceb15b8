/*
 * Offers machines and their variants in popup lists and hands the picked one to whoever is to have
 * it: the editor, a row of instant action or a pilot slot. A key selects its slot or row, then
 * fills and opens a list. A picked weight group opens the list of machines, and a picked machine
 * brings its first variant. The pick passes through TakePick and TakeVehicle, which chooses the
 * receiver by the app's flags. The receiver is not passed along with the list but held in globals,
 * so it must be selected before the list opens.
 */
#include "shell/screens/popups.h"

#include "controls/button.h"
#include "gamedata/game_characters.h"
#include "gamedata/gear_database.h"
#include "gamedata/gear_record.h"
#include "shell/controls/list_items.h"
#include "shell/controls/popup_list.h"
#include "shell/navigation.h"
#include "shell/screens/campaign.h"
#include "shell/screens/gear_editor.h"
#include "shell/screens/instant_action.h"
#include "shell/screens/page_controls.h"
#include "shell/screens/squad.h"
#include "shell/shell_app.h"

// ---- what the lists offer -------------------------------------------------------------------------------------------

i32 FillChassisList(ShellApp& app, Availability availability, WeightGroup group)
{
    constexpr i32 k_List = control_id::k_GearPopuplistChassis_PlChassis;
    // Emptied before the database is looked for, so a missing database leaves an empty list and
    // not the rows of the last call.
    app.GetWindows().ClearPopupItems(k_List);
    const GearDatabase* gears = app.GetData().GetGearDatabase();
    if (gears == nullptr)
        return 0;
    i32 count = 0;
    for (const ChassisEntry& chassis : gears->gearInventory.GetChassis()) {
        // None lifts a condition. Single with the group None lists the single player machines of
        // all weights; None with a group lists that weight whatever the availability.
        const bool isAvailable = availability == Availability::None || availability == chassis.availability;
        if (!isAvailable || (group != WeightGroup::None && group != chassis.weightGroup))
            continue;
        app.GetWindows().AddPopupItem(k_List, list_item_id::k_GearListboxText, chassis.name);
        ++count;
    }
    return count;
}

i32 FillVariantList(ShellApp& app, std::string_view chassisName, bool forWingmen)
{
    constexpr i32 k_List = control_id::k_GearPopuplistVariant_PlVariant;
    app.GetWindows().ClearPopupItems(k_List);
    const ChassisEntry* chassis = GetChassis(app, std::string(chassisName));
    if (chassis == nullptr)
        return 0;
    i32 count = 0;
    for (const VariantRecord& variant : chassis->variants) {
        // Hidden variants are left out for everybody. A wingman is offered just the fixed ones,
        // while the player also sees those that are not.
        if (variant.hidden || (forWingmen && !variant.fixed))
            continue;
        app.GetWindows().AddPopupItem(k_List, list_item_id::k_GearListboxText, variant.name);
        ++count;
    }
    return count;
}

// Only here the player is free to take any machine, and there are so many that he chooses a weight first.
static bool IsAnyChassisAllowed(ShellApp& app)
{
    return app.GetFlag(app_flag::k_InstantAction) || app.GetFlag(app_flag::k_Multiplayer)
        || app.GetFlag(app_flag::k_Historical);
}

static bool IsWingmanSelected(ShellApp& app)
{
    // Historical missions count as squad play here although any chassis is allowed in them, so
    // wingmen are held to fixed variants there as well. Number 0 is the player's own slot.
    const bool isSquad = !app.GetFlag(app_flag::k_InstantAction) && !app.GetFlag(app_flag::k_Multiplayer);
    return isSquad && g_pSelectedPilotSlot != nullptr && g_pSelectedPilotSlot->number != 0;
}

// An empty list stays away.
static void OfferRows(ShellApp& app, i32 window, i32 count)
{
    if (count > 0)
        OpenPopup(app, window);
    else
        app.GetWindows().HideWindowById(window);
}

static void OfferChassis(ShellApp& app, Availability availability, WeightGroup group)
{
    // The window is shown before its rows are counted, which is why OfferRows has to hide it again
    // when there are none.
    app.GetWindows().ShowWindowById(window_id::k_GearPopuplistChassis);
    OfferRows(app, window_id::k_GearPopuplistChassis, FillChassisList(app, availability, group));
}

static void OfferVariants(ShellApp& app, const std::string& chassis)
{
    // The chassis travels by name, and FillVariantList looks its entry up after this reload, so no
    // entry from before it is used.
    if (GearDatabase* gears = app.GetData().GetGearDatabase())
        gears->LoadChassisEntries(chassis); // other programs may have saved and scrapped some
    app.GetWindows().ShowWindowById(window_id::k_GearPopuplistVariant);
    OfferRows(app, window_id::k_GearPopuplistVariant, FillVariantList(app, chassis, IsWingmanSelected(app)));
}

// ---- the keys that open them ----------------------------------------------------------------------------------------

static void SelectSlotOf(ShellApp& app, const Use& use)
{
    // A slot that is selected already is left alone. SelectPilotSlot works by turning the slot's
    // switch, and Action_PilotSlotSwitch then sets g_pSelectedPilotSlot.
    if (g_pSelectedPilotSlot == nullptr || g_pSelectedPilotSlot->number != use.serves.slot)
        SelectPilotSlot(app, use.serves.slot);
}

void Action_PilotSlotChassis(ShellApp& app, const Use& use)
{
    if (use.event != ozu_Button::k_Clicked)
        return;
    SelectSlotOf(app, use);
    if (IsAnyChassisAllowed(app))
        OpenPopup(app, window_id::k_GearPopuplistChassisGroup);
    else
        OfferChassis(app, Availability::Single, WeightGroup::None);
}

void Action_PilotSlotVariant(ShellApp& app, const Use& use)
{
    if (use.event != ozu_Button::k_Clicked)
        return;
    SelectSlotOf(app, use);
    if (g_pSelectedPilotSlot != nullptr)
        OfferVariants(app, ReadText(app, g_pSelectedPilotSlot->chassis));
}

void Action_IaSlotChassis(ShellApp& app, const Use& use)
{
    if (use.event != ozu_Button::k_Clicked)
        return;
    // The pick goes to g_pSelectedIaEntry and learns nothing of this row, so the row's switch has
    // to be turned before the list opens.
    TurnSwitch(app, GetIaRow(use.serves.table, use.serves.slot).sw, true);
    OpenPopup(app, window_id::k_GearPopuplistChassisGroup);
}

void Action_IaSlotVariant(ShellApp& app, const Use& use)
{
    if (use.event != ozu_Button::k_Clicked)
        return;
    const IaRow row = GetIaRow(use.serves.table, use.serves.slot);
    TurnSwitch(app, row.sw, true);
    OfferVariants(app, ReadText(app, row.chassis));
}

void Action_gear_subtitle_chassis_btn(ShellApp& app)
{
    if (!IsAnyChassisAllowed(app))
        return;
    OpenPopup(app, window_id::k_GearPopuplistChassisGroup);
    if (app.GetFlag(app_flag::k_GearEditor))
        TurnSwitch(app, control_id::k_GearSubtitleChassisBtn_Sw, true);
}

void Action_gear_subtitle_variant_btn(ShellApp& app)
{
    OfferVariants(app, ReadText(app, control_id::k_GearSubtitleChassisBtn_SwBtn));
}

// ---- where a weapon can go ------------------------------------------------------------------------------------------

// Bit 0 is HP1, as in the game's tables.
static u32 FindPlaces(ShellApp& app, const ChassisEntry& chassis, const HardpointSlot& slot)
{
    const WeaponInventory& weapons = app.GetData().GetGearDatabase()->weaponInventory;
    const WeaponInventoryEntry* weapon = slot.used ? weapons.FindWeapon(slot.weapon) : nullptr;
    // A place must be open to the weapon on this type of machine and present on the chassis:
    // mounts 0110 and hardpoints 0011 leave 0010, which is HP2. An unused slot or an unknown
    // weapon has no place.
    return weapon != nullptr ? weapon->mounts.GetHardpoints(chassis.type) & chassis.hardpoints : 0;
}

static i32 FillHardpointPopup(ShellApp& app, i32 vehicleType, u32 places)
{
    constexpr i32 k_List = control_id::k_GearPopuplistHp_PlHp;
    app.GetWindows().ClearPopupItems(k_List);
    i32 count = 0;
    for (i32 place = 0; place < k_HardpointCount; ++place) {
        // The shift binds tighter than the &, so this tests the bit of one place. The mask 101
        // gives rows for the places 0 and 2.
        if ((places >> place & 1) == 0)
            continue;
        const char* text
            = app.GetData().GetGearDatabase()->hardpointTexts.GetHardpointText(vehicleType, k_FirstHardpoint + place);
        // A place without a text still gets an empty row, so the count agrees with the list.
        app.GetWindows().AddPopupItem(k_List, list_item_id::k_GearPopuplistHpEntry, text != nullptr ? text : "");
        ++count;
    }
    return count;
}

void Action_gear_hardpoints_name(ShellApp& app, const Use& use)
{
    // The controls of the rows must have consecutive ids: k_GearHardpoints_Name1 is row 0. The row
    // serves as an index only after it has been found equal to the selected hardpoint.
    const i32 row = use.control - control_id::k_GearHardpoints_Name1;
    const ChassisEntry* chassis = GetChassis(app, g_EditChassisName);
    if (use.event != ozu_Button::k_Clicked || !g_WeaponPageOpen || row != g_SelectedHardpoint || chassis == nullptr)
        return;
    const u32 places = FindPlaces(app, *chassis, g_EditHardpoints.slots[row]);
    app.GetWindows().ShowWindowById(window_id::k_GearPopuplistHp);
    OfferRows(app, window_id::k_GearPopuplistHp, FillHardpointPopup(app, chassis->type, places));
}

// ---- who has it from now on -----------------------------------------------------------------------------------------

static void EditVehicle(ShellApp& app, const ChassisEntry& chassis, const VariantRecord& variant)
{
    GearVariant* vehicle = app.GetData().GetGearDatabase()->variants.SelectVariant(chassis.name, variant.name);
    // Tested before any global is changed, so a variant that cannot be selected leaves the editor
    // on its present machine.
    if (vehicle == nullptr)
        return;
    SetEditedVariant(vehicle, true);
    g_EditChassisName = g_NotesChassisName = chassis.name;
    g_EditVariantName = variant.name;
    ShowGearReadouts(app);
    TurnSwitch(app, g_SelectedGearTab, true); // tells of the new machine
    ShowDeleteGearButton(app);
}

static void SetIaVehicle(ShellApp& app, const ChassisEntry& chassis, const VariantRecord& variant)
{
    if (g_pSelectedIaEntry == nullptr)
        return;
    SetVehicle(*g_pSelectedIaEntry, chassis, &variant, *app.GetData().GetGearDatabase());
    ShowInstantAction(app);
}

// The player has the first row, and his name may be that of a wingman. -1: he stays at home.
static i32 FindSquadRow(GameCharacters& characters, const PilotSlot& slot, const std::string& name)
{
    // For the player the loop does not run at all and the result is 0. A wingman is looked for
    // from row 1 on, and an entry with his name that is not in use does not count.
    for (i32 row = 1; slot.number != 0 && row < k_SquadSize; ++row) {
        const ConfigEntry* entry = characters.GetSquad().At(row);
        if (entry != nullptr && entry->state == EntryState::InUse && entry->name == name)
            return row;
    }
    return slot.number == 0 ? 0 : -1;
}

void SetSlotVehicle(ShellApp& app, const ChassisEntry& chassis, const VariantRecord& variant)
{
    GameCharacters* characters = app.GetData().GetGameCharacters();
    const PilotSlot* slot = g_pSelectedPilotSlot;
    if (characters == nullptr || slot == nullptr)
        return;
    GearDatabase& gears = *app.GetData().GetGearDatabase();
    const std::string name = ReadText(app, slot->name);
    // A wingman can stand in two places, the candidates and the squad, and both get the machine.
    // The player has no candidate entry.
    ConfigEntry* candidate = slot->number != 0 ? characters->GetCandidates().FindByName(name, nullptr, true) : nullptr;
    if (candidate != nullptr) {
        SetVehicle(*candidate, chassis, &variant, gears);
        ShowPilotSlot(app, *slot, candidate);
    }
    const i32 row = FindSquadRow(*characters, *slot, name);
    // The row can be -1 here; the code relies on At giving null for it, which also keeps it from
    // serving as an index below.
    if (ConfigEntry* entry = characters->GetSquad().At(row)) {
        SetVehicle(*entry, chassis, &variant, gears);
        // The slot shown is that of the squad row, which differs from the selected one when the
        // pilot was selected among the candidates.
        ShowPilotSlot(app, k_PilotSlots[static_cast<std::size_t>(row)], entry);
        const auto campaign = GetCampaign(app);
        const GearVariant* vehicle = gears.variants.FindVariant(chassis.name, variant.name);
        // The save game is changed in a campaign alone. Historical missions are left out even when
        // a campaign is there.
        if (campaign && vehicle != nullptr && !app.GetFlag(app_flag::k_Historical))
            UpdateSaveGame(*campaign, row, *vehicle);
    }
    ShowSquadTotal(app);
}

// ---- what was chosen ------------------------------------------------------------------------------------------------

static bool IsEdited(ShellApp& app)
{
    return app.GetFlag(app_flag::k_GearEditor) || app.GetFlag(app_flag::k_Multiplayer);
}

static void TakeVehicle(ShellApp& app, const ChassisEntry& chassis, const VariantRecord& variant)
{
    if (app.GetData().GetGearDatabase()->variants.FindVariant(chassis.name, variant.name) == nullptr)
        return; // its file is damaged: everybody keeps what he has
    // The order decides when several flags are set: the editor and multiplayer come before instant
    // action, and the pilot slot takes what remains. GetPresentChassis must ask in the same order.
    if (IsEdited(app))
        EditVehicle(app, chassis, variant);
    else if (app.GetFlag(app_flag::k_InstantAction))
        SetIaVehicle(app, chassis, variant);
    else
        SetSlotVehicle(app, chassis, variant);
}

std::string TakePick(ShellApp& app, const Use& use)
{
    auto* list = static_cast<PopupList*>(use.region);
    const ListItemBase* row = list->GetSelectedItem();
    // Copied into a string before the selection is dropped, as the row can no longer be asked for
    // afterwards.
    const std::string text = row != nullptr ? row->GetText() : "";
    list->DeselectIndex(list->GetSelectedIndex());
    ClosePopup(app);
    return text;
}

void Action_gear_popuplist_chassis_group(ShellApp& app, const Use& use)
{
    if (use.event != PopupList::k_Picked)
        return;
    // Called for its effect, which is to close this list before the next one opens; the text is
    // not needed.
    TakePick(app, use);
    // The groups in the list start at row 0, the weight groups at 1: row 0 asks for group 1 and
    // row 3 for group 4.
    OfferChassis(app, app.GetFlag(app_flag::k_Multiplayer) ? Availability::Multi : Availability::None,
        static_cast<WeightGroup>(use.data + 1));
}

void Action_gear_popuplist_chassis(ShellApp& app, const Use& use)
{
    if (use.event != PopupList::k_Picked)
        return;
    const ChassisEntry* chassis = GetChassis(app, TakePick(app, use));
    // A chassis without variants changes nothing, as there would be no first one to take.
    if (chassis != nullptr && !chassis->variants.empty())
        TakeVehicle(app, *chassis, chassis->variants.front());
}

static std::string GetPresentChassis(ShellApp& app)
{
    // The same cases as in TakeVehicle, so the variant is looked up on the chassis of the one who
    // will receive it.
    if (IsEdited(app))
        return g_EditChassisName;
    if (app.GetFlag(app_flag::k_InstantAction))
        return g_pSelectedIaEntry != nullptr ? g_pSelectedIaEntry->chassisName : "";
    return g_pSelectedPilotSlot != nullptr ? ReadText(app, g_pSelectedPilotSlot->chassis) : "";
}

void Action_gear_popuplist_variant(ShellApp& app, const Use& use)
{
    if (use.event != PopupList::k_Picked)
        return;
    const std::string name = TakePick(app, use);
    // The list gives just the variant's name, which has meaning only together with a chassis. If
    // either is not found, everything stays as it is.
    const ChassisEntry* chassis = GetChassis(app, GetPresentChassis(app));
    const VariantRecord* variant = chassis != nullptr ? chassis->FindVariant(name) : nullptr;
    if (variant != nullptr)
        TakeVehicle(app, *chassis, *variant);
}
