#include "shell/screens/gear_editor.h"

#include "controls/switch.h"
#include "core/base/run_reset.h"
#include "gamedata/gear_database.h"
#include "gamedata/threat_value.h"
#include "shell/screens/page_controls.h"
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
static bool g_HardpointNameEditEnabled = false;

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

// ---- what is edited -------------------------------------------------------------------------------------------------

void SetEditedVariant(GearVariant* variant, bool keepSource)
{
    if (!keepSource)
        g_SourceVariant = variant;
    if (variant != nullptr)
        g_CurrentVariant = *variant;
    g_VariantModified = false;
}

void OpenGearEditor(ShellApp&, GearVariant*) { } // to come

// ---- its tabs -------------------------------------------------------------------------------------------------------

std::optional<GearTab> GetGearTab(i32 control)
{
    if (control == control_id::k_GearSubtitleChassisBtn_Sw)
        return GearTab::Chassis;
    if (control == control_id::k_GearNotesStats_Sw)
        return GearTab::Stats;
    if (control >= control_id::k_GearHardpoints_Entry1 && control <= control_id::k_GearHardpoints_Entry6)
        return GearTab::Hardpoint;
    if (control >= control_id::k_GearPerkflaws_P1 && control <= control_id::k_GearPerkflaws_F11)
        return GearTab::PerkFlaw;
    return std::nullopt;
}

void TabGroupAction(ShellApp& app, const Use& use)
{
    if (use.event == ozu_Switch::k_SwitchedOff && use.control == g_SelectedGearTab) {
        TurnSwitch(app, use.control, true); // only another tab replaces it
    } else if (use.event == ozu_Switch::k_SwitchedOn && use.control != g_SelectedGearTab) {
        const i32 before = std::exchange(g_SelectedGearTab, use.control);
        TurnSwitch(app, before, false);
    }
}

// ---- what it tells --------------------------------------------------------------------------------------------------

static const ChassisEntry* FindChassis(ShellApp& app, const std::string& name)
{
    const GearDatabase* gears = app.GetData().GetGearDatabase();
    return gears != nullptr ? gears->gearInventory.FindChassis(name) : nullptr;
}

void SetGearNotesText(ShellApp& app, const std::string& text)
{
    ShowFromTop(app, control_id::k_GearNotesGeneral_Textbox, text);
}

void ShowAllStatNotes(ShellApp& app)
{
    std::string notes;
    for (i32 text = text_id::k_FirstStatNote; text <= text_id::k_LastStatNote; ++text)
        notes += app.GetData().GetString(text);
    SetGearNotesText(app, notes);
}

void SetGearTitles(ShellApp& app, const std::string& chassis, const std::string& variant)
{
    ShowText(app, control_id::k_GearTitleChassis_Name, chassis);
    ShowText(app, control_id::k_GearTitleVariant_Input, variant);
    ShowText(app, control_id::k_GearSubtitleChassisBtn_SwBtn, chassis);
    ShowText(app, control_id::k_GearSubtitleVariantBtn_Btn, variant);
    EnableControl(app, control_id::k_GearSubtitleChassisBtn_SwBtn,
        app.GetFlag(app_flag::k_InstantAction) || app.GetFlag(app_flag::k_Multiplayer));
}

void ShowThreatValues(ShellApp& app, const GearVariant& variant, const std::string& chassisName)
{
    const ChassisEntry* chassis = FindChassis(app, chassisName);
    if (chassis == nullptr)
        return;
    i32 offensive = 0, defensive = 0, miscellaneous = 0;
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
    GearVariant variant = g_CurrentVariant;
    variant.stats = stats;
    variant.hardpoints = hardpoints;
    variant.perkFlaws = perkFlaws;
    ShowThreatValues(app, variant, chassis);
}

void ShowGearImage(ShellApp& app, const std::string& chassisName)
{
    if (const ChassisEntry* chassis = FindChassis(app, chassisName))
        ShowPicture(app, control_id::k_GearImage_Image, chassis->picture);
}

void ShowHardpoints(ShellApp&, const GearVariant&) { }    // to come
void ShowStatsTab(ShellApp&, const GearVariant&) { }      // to come
void ShowPerkFlawSlots(ShellApp&, const GearVariant&) { } // to come

void ShowGearReadouts(ShellApp& app)
{
    SetGearTitles(app, g_EditChassisName, g_EditVariantName);
    ShowThreatValues(app, g_CurrentVariant, g_EditChassisName);
    ShowGearImage(app, g_EditChassisName);
    ShowHardpoints(app, g_CurrentVariant);
    ShowStatsTab(app, g_CurrentVariant);
    ShowPerkFlawSlots(app, g_CurrentVariant);
}

// ---- what can be used -----------------------------------------------------------------------------------------------

void EnableHardpointNames(ShellApp& app, bool on)
{
    g_HardpointNameEditEnabled = on;
    for (i32 name = control_id::k_GearHardpoints_Name1; !on && name <= control_id::k_GearHardpoints_Name6; ++name)
        EnableControl(app, name, false);
}

bool IsHardpointNameEditEnabled()
{
    return g_HardpointNameEditEnabled;
}

void EnableVariantTitle(ShellApp& app, bool on)
{
    EnableWindow(app, window_id::k_GearTitleVariant, on);
}

void EnableVariantButton(ShellApp& app, bool on)
{
    EnableWindow(app, window_id::k_GearSubtitleVariantBtn, on);
}

void EnableChassisButton(ShellApp& app, bool on)
{
    EnableWindow(app, window_id::k_GearSubtitleChassisBtn, on);
}

void ShowDeleteGearButton(ShellApp&, const std::string&, const std::string&) { } // to come
