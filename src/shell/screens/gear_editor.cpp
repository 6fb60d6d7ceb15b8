/*
 * Opens one machine for editing and writes all that is known of it to the page. OpenGearEditor
 * copies the chosen variant into g_CurrentVariant, opens the page and lets ShowEditedVariant fill
 * it; the readouts draw on that copy and on the chassis, which is looked up by name in the gear
 * database. The state lives in globals that the inner pages share, and k_Reset returns them to
 * their starting values. Tabs in several windows act as one group through g_SelectedGearTab, and
 * their handlers decide what the notes box says.
 */
#include "shell/screens/gear_editor.h"

#include "controls/switch.h"
#include "core/base/run_reset.h"
#include "gamedata/gear_database.h"
#include "gamedata/threat_value.h"
#include "shell/navigation.h"
#include "shell/screens/gear_pages.h"
#include "shell/screens/instant_action.h"
#include "shell/screens/page_controls.h"
#include "shell/screens/squad.h"
#include "shell/shell_app.h"

#include <utility>

GearVariant g_CurrentVariant;
GearVariant* g_SourceVariant = nullptr;
bool g_VariantModified = false;
std::string g_EditChassisName, g_EditVariantName;
std::string g_NotesChassisName;

std::array<i32, 7> g_EditStats {};
HardpointBlock g_EditHardpoints;
PerkFlawBlock g_EditPerkFlaws;

bool g_StructurePageOpen = false, g_WeaponPageOpen = false, g_PerkFlawPageOpen = false;
i32 g_SelectedHardpoint = -1;
i32 g_SelectedPerkFlawSlot = -1;
i32 g_SelectedGearTab = -1;
// Kept to this file: others set it through EnableHardpointNames and read it through
// IsHardpointNameEditEnabled.
static bool g_HardpointNameEditEnabled = false;

// Covers all the globals above. One that is added there must be added here too, or it keeps its
// value past a reset. The selections go back to -1, since 0 is a valid row or slot.
static const RunReset k_Reset { [] {
    g_CurrentVariant = {};
    g_SourceVariant = nullptr;
    g_VariantModified = false;
    for (std::string* name : { &g_EditChassisName, &g_EditVariantName, &g_NotesChassisName })
        name->clear();
    g_EditStats = {};
    g_EditHardpoints = {};
    g_EditPerkFlaws = {};
    g_StructurePageOpen = g_WeaponPageOpen = g_PerkFlawPageOpen = g_HardpointNameEditEnabled = false;
    g_SelectedHardpoint = g_SelectedPerkFlawSlot = g_SelectedGearTab = -1;
} };

// Null has two causes, no database or no chassis of that name. A result that isn't null therefore
// also proves that the database exists, on which ShowThreatValues and ShowHardpoints rely.
const ChassisEntry* GetChassis(ShellApp& app, const std::string& name)
{
    const GearDatabase* gears = app.GetData().GetGearDatabase();
    return gears != nullptr ? gears->gearInventory.FindChassis(name) : nullptr;
}

// ---- what is edited -------------------------------------------------------------------------------------------------

void SetEditedVariant(GearVariant* variant, bool keepSource)
{
    // With keepSource the values of another variant are loaded while g_SourceVariant goes on
    // pointing at the earlier one.
    if (!keepSource)
        g_SourceVariant = variant;
    // Null leaves the old contents of g_CurrentVariant in place; without keepSource just the
    // source becomes null. The modified mark is cleared in either case.
    if (variant != nullptr)
        g_CurrentVariant = *variant;
    g_VariantModified = false;
}

// In a campaign the player changes his own machine. Those of his wingmen he can only look at.
static bool CanChangeGear(ShellApp& app)
{
    const bool isOwnSlot = g_pSelectedPilotSlot != nullptr && g_pSelectedPilotSlot->number == 0;
    return isOwnSlot || app.GetFlag(app_flag::k_InstantAction) || app.GetFlag(app_flag::k_Multiplayer);
}

// Where the machine may not be changed, the keys to modify and accept are left out of the list
// altogether, so the page opens without them.
static IdList GetEditorPage(ShellApp& app)
{
    IdList windows { window_id::k_GearImage, window_id::k_GearThreat, window_id::k_Back, window_id::k_GearNotesStats,
        window_id::k_GearHardpoints, window_id::k_GearPerkflaws, window_id::k_GearTitleChassis,
        window_id::k_GearTitleVariant };
    if (CanChangeGear(app))
        windows.insert(windows.end(), { window_id::k_LowModifyItem, window_id::k_LowAcceptGear });
    windows.insert(windows.end(),
        { window_id::k_GearSubtitleChassis, window_id::k_GearSubtitleChassisBtn, window_id::k_GearSubtitleVariant,
            window_id::k_GearSubtitleVariantBtn, window_id::k_GearNotesGeneralTitle, window_id::k_GearNotesGeneral });
    return windows;
}

void OpenGearEditor(ShellApp& app, GearVariant* variant)
{
    // Returns before any state is touched, so a failed lookup leaves the present page and the
    // edited variant as they were.
    if (variant == nullptr)
        return;
    SetEditedVariant(variant, false);
    // The names are held apart from the copy because titles, threat and picture go by them, while
    // hardpoints and stats go by g_CurrentVariant.
    g_EditChassisName = variant->chassisName;
    g_EditVariantName = variant->variantName;
    OpenPage(app, background::k_Missions, GetEditorPage(app));
    app.SetFlag(app_flag::k_GearEditor, true);
    // The page is opened first, then filled. The titles are enabled last, which also settles
    // whether the chassis can be chosen.
    ShowEditedVariant(app);
    EnableGearTitles(app, true);
}

// All three windows must be open. An inner page takes the place of a part of the editor, so one
// window alone would not prove that the main page is there.
bool IsGearEditorOpen()
{
    return IsOpen(window_id::k_GearNotesStats) && IsOpen(window_id::k_GearHardpoints)
        && IsOpen(window_id::k_GearPerkflaws);
}

// Selects in the catalogue instead of merely looking up: ShowDeleteGearButton later asks the same
// catalogue for its current variant. Null, for want of a database or a match, keeps OpenGearEditor
// from opening.
static GearVariant* SelectVariant(ShellApp& app, const std::string& chassis, const std::string& variant)
{
    GearDatabase* gears = app.GetData().GetGearDatabase();
    return gears != nullptr ? gears->variants.SelectVariant(chassis, variant) : nullptr;
}

void Action_low_gear(ShellApp& app)
{
    // The names are read back from the text in the slot's controls, so what the slot displays
    // decides which machine opens. Instant action below takes them from its entry.
    if (const PilotSlot* slot = g_pSelectedPilotSlot)
        OpenGearEditor(app, SelectVariant(app, ReadText(app, slot->chassis), ReadText(app, slot->variant)));
}

void Action_low_ia_gear(ShellApp& app)
{
    if (const ConfigEntry* entry = g_pSelectedIaEntry)
        OpenGearEditor(app, SelectVariant(app, entry->chassisName, entry->variantName));
}

// ---- its tabs -------------------------------------------------------------------------------------------------------

std::optional<GearTab> GetGearTab(i32 control)
{
    if (control == control_id::k_GearSubtitleChassisBtn_Sw)
        return GearTab::Chassis;
    if (control == control_id::k_GearNotesStats_Sw)
        return GearTab::Stats;
    // Both range checks include their ends and need consecutive ids. The names beside the
    // hardpoint entries are no tabs and yield nullopt.
    if (control >= control_id::k_GearHardpoints_Entry1 && control <= control_id::k_GearHardpoints_Entry6)
        return GearTab::Hardpoint;
    if (control >= control_id::k_GearPerkflaws_P1 && control <= control_id::k_GearPerkflaws_F11)
        return GearTab::PerkFlaw;
    return std::nullopt;
}

// Keeps one tab on across windows that know nothing of each other. Suppose Entry1 is selected and
// Entry3 is switched on: Entry3 becomes the selected tab, then Entry1 is turned off. Events that
// agree with the selection, or are neither on nor off, do nothing.
void TabGroupAction(ShellApp& app, const Use& use)
{
    if (use.event == ozu_Switch::k_SwitchedOff && use.control == g_SelectedGearTab) {
        TurnSwitch(app, use.control, true); // only another tab replaces it
    } else if (use.event == ozu_Switch::k_SwitchedOn && use.control != g_SelectedGearTab) {
        // The new tab is stored before the old one is turned off. Should that be reported back
        // here as an off event, the old tab no longer matches the selection; in the reverse order
        // the first branch would turn it on again. The value is -1 when no tab was on yet.
        const i32 before = std::exchange(g_SelectedGearTab, use.control);
        TurnSwitch(app, before, false);
    }
}

void Action_gear_notes_stats(ShellApp& app, const Use& use)
{
    if (use.event == ozu_Switch::k_SwitchedOff)
        SetGearNotesText(app, "");
    TabGroupAction(app, use);
    // Written after TabGroupAction, which turns off the previous tab. That tab's handler may clear
    // the notes, and text written earlier would be lost.
    if (use.event == ozu_Switch::k_SwitchedOn)
        ShowAllStatNotes(app);
}

void Action_gear_subtitle_chassis_sw(ShellApp& app, const Use& use)
{
    const bool isOn = use.event == ozu_Switch::k_SwitchedOn;
    // Events that are neither on nor off must leave the notes and the modify key alone.
    if (isOn || use.event == ozu_Switch::k_SwitchedOff) {
        SetGearNotesText(app, "");
        EnableControl(app, control_id::k_LowModifyItem_Btn, !isOn); // the machine itself has no page for that
    }
    TabGroupAction(app, use);
    // The chassis told of is g_NotesChassisName, which can differ from the edited one. If it isn't
    // found, the box stays empty, as it was cleared above. The notes come after TabGroupAction for
    // the same reason as in the stats tab.
    if (const ChassisEntry* chassis = GetChassis(app, g_NotesChassisName); isOn && chassis != nullptr)
        SetGearNotesText(app, chassis->notes);
}

// ---- what it tells --------------------------------------------------------------------------------------------------

void SetGearNotesText(ShellApp& app, const std::string& text)
{
    ShowFromTop(app, control_id::k_GearNotesGeneral_Textbox, text);
}

void ShowAllStatNotes(ShellApp& app)
{
    ShowStatNotes(app, text_id::k_FirstStatNote, text_id::k_LastStatNote);
}

// Joins the texts first to last, both included, into one string for the notes box. If first is
// greater than last, the box is emptied.
void ShowStatNotes(ShellApp& app, i32 first, i32 last)
{
    std::string notes;
    for (i32 text = first; text <= last; ++text) {
        // A break is added where the text so far doesn't end in one: "A", "B\n" and "C" give
        // "A\nB\nC". The test for empty must come first, since back() on an empty string is
        // undefined.
        if (!notes.empty() && notes.back() != '\n')
            notes += '\n'; // a title begins with its typeface, which counts only there
        notes += app.GetData().GetString(text);
    }
    SetGearNotesText(app, notes);
}

// In a campaign a pilot keeps his machine, and chooses among its versions.
static void EnableChassisChoice(ShellApp& app)
{
    EnableControl(app, control_id::k_GearSubtitleChassisBtn_SwBtn,
        app.GetFlag(app_flag::k_InstantAction) || app.GetFlag(app_flag::k_Multiplayer));
}

// Both names appear twice, as a title and on the key below it, and are written together so that
// they agree.
void SetGearTitles(ShellApp& app, const std::string& chassis, const std::string& variant)
{
    ShowText(app, control_id::k_GearTitleChassis_Name, chassis);
    ShowText(app, control_id::k_GearTitleVariant_Input, variant);
    ShowText(app, control_id::k_GearSubtitleChassisBtn_SwBtn, chassis);
    ShowText(app, control_id::k_GearSubtitleVariantBtn_Btn, variant);
    EnableChassisChoice(app);
}

void ShowThreatValues(ShellApp& app, const GearVariant& variant, const std::string& chassisName)
{
    const ChassisEntry* chassis = GetChassis(app, chassisName);
    // An unknown chassis leaves the numbers that were shown before. Its type is taken from
    // chassisName, not from the variant's own name for it.
    if (chassis == nullptr)
        return;
    i32 offensive = 0, defensive = 0, miscellaneous = 0;
    // The database can be dereferenced here because GetChassis found a chassis in it.
    const u32 total = ComputeThreatValue(
        *app.GetData().GetGearDatabase(), &variant, chassis->type, &offensive, &defensive, &miscellaneous);
    ShowNumber(app, control_id::k_GearThreat_TotalVal, static_cast<i32>(total));
    ShowNumber(app, control_id::k_GearThreat_OffensiveVal, offensive);
    ShowNumber(app, control_id::k_GearThreat_DefensiveVal, defensive);
    ShowNumber(app, control_id::k_GearThreat_MiscVal, miscellaneous);
}

void ShowVariantThreat(ShellApp& app, const std::string& chassis, const std::array<i32, 7>& stats,
    const HardpointBlock& hardpoints, const PerkFlawBlock& perkFlaws)
{
    // Works on a local copy, so a page can show the threat of a change that isn't accepted yet
    // without altering g_CurrentVariant.
    GearVariant variant = g_CurrentVariant;
    variant.stats = stats;
    variant.hardpoints = hardpoints;
    variant.perkFlaws = perkFlaws;
    ShowThreatValues(app, variant, chassis);
}

void ShowGearImage(ShellApp& app, const std::string& chassisName)
{
    // With an unknown chassis the previous picture stays.
    if (const ChassisEntry* chassis = GetChassis(app, chassisName))
        ShowPicture(app, control_id::k_GearImage_Image, chassis->picture);
}

// Row i tells of slot i. The last slot of a machine has none.
void ShowHardpoints(ShellApp& app, const GearVariant& variant)
{
    const GearDatabase* gears = app.GetData().GetGearDatabase();
    const ChassisEntry* chassis = GetChassis(app, variant.chassisName);
    // Counted from the ids, last minus first plus one, so they must be consecutive. The same row
    // number then indexes the slots, the names and the entries.
    constexpr i32 k_Rows = control_id::k_GearHardpoints_Name6 - control_id::k_GearHardpoints_Name1 + 1;
    for (i32 row = 0; row < k_Rows; ++row) {
        const HardpointSlot& slot = variant.hardpoints.slots[row];
        const char* place = nullptr;
        const WeaponInventoryEntry* weapon = nullptr;
        // Place and weapon stay null for an unused slot or an unknown chassis. A chassis that was
        // found implies that gears isn't null.
        if (slot.used && chassis != nullptr) {
            place = gears->hardpointTexts.GetHardpointText(chassis->type, slot.hardpoint);
            weapon = gears->weaponInventory.FindWeapon(slot.weapon);
        }
        const std::string none = app.GetData().GetString(text_id::k_EmptyPlace);
        // Place and weapon fall back to the empty text separately, so a weapon still shows when
        // its place has no text.
        ShowText(app, control_id::k_GearHardpoints_Name1 + row, place != nullptr ? place : none);
        ShowText(app, control_id::k_GearHardpoints_Entry1 + row, weapon != nullptr ? weapon->shortName : none);
    }
    // Each refill also ends the editing of hardpoint names.
    EnableHardpointNames(app, false);
}

std::string GetSecondMovement(ShellApp& app, const std::string& chassisName)
{
    const ChassisEntry* chassis = GetChassis(app, chassisName);
    if (chassis == nullptr || chassis->secondaryMovement == SecondaryMovement::None)
        return "";
    // Whatever is neither None nor Skate reads as hover, so a further kind of movement would need
    // a case here.
    return app.GetData().GetString(
        chassis->secondaryMovement == SecondaryMovement::Skate ? text_id::k_Skates : text_id::k_Hover);
}

void ShowStatsTab(ShellApp& app, const GearVariant& variant)
{
    using namespace control_id;
    ShowNumber(app, k_GearNotesStats_SwManeuverabilityVal, variant.GetStat(Stat::Maneuverability));
    // Points become the speed the player sees: 5 points times k_ShownSpeed, which is 6, show as
    // 30.
    ShowNumber(app, k_GearNotesStats_SwMovementWalkVal, variant.GetStat(Stat::Movement1) * k_ShownSpeed);
    const std::string second = GetSecondMovement(app, variant.chassisName);
    ShowText(app, k_GearNotesStats_SwMovementWheel, second);
    // An empty name means that there is no second movement. The number is then blanked too, even
    // if the variant holds points for Movement2.
    ShowText(app, k_GearNotesStats_SwMovementWheelVal,
        second.empty() ? "" : std::to_string(variant.GetStat(Stat::Movement2) * k_ShownSpeed));
    ShowNumber(app, k_GearNotesStats_SwArmorVal, variant.GetStat(Stat::Armor));
    ShowNumber(app, k_GearNotesStats_SwSensorsVal, variant.GetStat(Stat::Sensors));
    ShowNumber(app, k_GearNotesStats_SwFirecontrolVal, variant.GetStat(Stat::FireControl));
}

void ShowPerkFlawSlots(ShellApp& app, const GearVariant& variant)
{
    const GearDatabase* gears = app.GetData().GetGearDatabase();
    for (i32 slot = 0; slot < static_cast<i32>(k_PerkFlawEntries); ++slot) {
        const i32 id = variant.perkFlaws.ids[slot];
        // Must come before the text: it decides which of the slot's two keys shows and returns
        // that key's id, to which the name is written.
        const i32 key = ShowPerkFlawSlotKind(app, slot, id);
        // No database and an id that isn't found both end in the empty text.
        const PerkFlawEntry* entry = gears != nullptr ? gears->perkFlawInventory.Find(id) : nullptr;
        ShowText(app, key, entry != nullptr ? entry->name : app.GetData().GetString(text_id::k_EmptyPlace));
    }
}

// Needs both g_CurrentVariant and the two edit names to be set beforehand, since the readouts draw
// on one or the other.
void ShowGearReadouts(ShellApp& app)
{
    SetGearTitles(app, g_EditChassisName, g_EditVariantName);
    ShowThreatValues(app, g_CurrentVariant, g_EditChassisName);
    ShowGearImage(app, g_EditChassisName);
    ShowHardpoints(app, g_CurrentVariant);
    ShowStatsTab(app, g_CurrentVariant);
    ShowPerkFlawSlots(app, g_CurrentVariant);
}

void ShowEditedVariant(ShellApp& app)
{
    ShowGearReadouts(app);
    // Set before the switch is turned on, because the handler of the chassis tab reads this name
    // to find the notes.
    g_NotesChassisName = g_EditChassisName;
    TurnSwitch(app, control_id::k_GearSubtitleChassisBtn_Sw, true);
    ShowDeleteGearButton(app);
}

// ---- what can be used -----------------------------------------------------------------------------------------------

void EnableHardpointNames(ShellApp& app, bool on)
{
    g_HardpointNameEditEnabled = on;
    // The condition contains !on, so the loop runs just for switching off and disables all the
    // names. Switching on merely sets the flag and enables no control.
    for (i32 name = control_id::k_GearHardpoints_Name1; !on && name <= control_id::k_GearHardpoints_Name6; ++name)
        EnableControl(app, name, false);
}

bool IsHardpointNameEditEnabled()
{
    return g_HardpointNameEditEnabled;
}

void EnableGearTitles(ShellApp& app, bool on)
{
    EnableWindow(app, window_id::k_GearTitleVariant, on);
    EnableWindow(app, window_id::k_GearSubtitleChassisBtn, on);
    // Follows the enabling of the window that holds the chassis key, so that the key ends up as
    // the mode allows: disabled in a campaign although its window is enabled.
    if (on)
        EnableChassisChoice(app);
}

// Whatever name stands in the field by now.
void ShowDeleteGearButton(ShellApp& app)
{
    const GearDatabase* gears = app.GetData().GetGearDatabase();
    // Goes by the variant selected in the catalogue, not by g_CurrentVariant or the edit names.
    // Each lookup depends on the one before, and a null anywhere along the chain takes the delete
    // key away.
    const GearVariant* opened = gears != nullptr ? gears->variants.GetCurrentVariant() : nullptr;
    const ChassisEntry* chassis = opened != nullptr ? GetChassis(app, opened->chassisName) : nullptr;
    const VariantRecord* variant = chassis != nullptr ? chassis->FindVariant(opened->variantName) : nullptr;
    // A record marked fixed can't be deleted from here. The other branch also removes a key left
    // from a machine shown earlier.
    if (variant != nullptr && !variant->fixed)
        RecordWindow(app, window_id::k_LowDeleteGear);
    else
        UnrecordWindow(app, window_id::k_LowDeleteGear);
}
