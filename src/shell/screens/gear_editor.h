// The gear editor: one machine, all that is told of it, and the way to its three inner pages.
#pragma once

#include "gamedata/gear_variant.h"
#include "shell/screens/actions.h"

#include <array>
#include <optional>
#include <string>

struct ChassisEntry;

// ---- what is edited -------------------------------------------------------------------------------------------------

extern GearVariant g_CurrentVariant; // a copy: the catalogue learns of it when the player accepts
extern GearVariant* g_SourceVariant; // of which it is one; may be null
extern bool g_VariantModified;
extern std::string g_EditChassisName, g_EditVariantName; // under which it is known
extern std::string g_NotesChassisName;                   // told of on the chassis' tab

// The inner pages work on copies of their own and give them back when the player accepts.
extern std::array<i32, 7> g_EditStats; // by Stat
extern HardpointBlock g_EditHardpoints;
extern PerkFlawBlock g_EditPerkFlaws; // its ids are the eleven slots of the page

extern bool g_StructurePageOpen, g_WeaponPageOpen, g_PerkFlawPageOpen;
extern i32 g_SelectedHardpoint;    // row of the list, -1: none
extern i32 g_SelectedPerkFlawSlot; // -1: none

void SetEditedVariant(GearVariant* variant, bool keepSource); // null: none
// Of the variant that was selected last in the catalogue, or of a copy: that one is saved and scrapped. Null: stays
// closed.
void OpenGearEditor(ShellApp& app, GearVariant* variant);
bool IsGearEditorOpen();                // its main page, also below a dialog
void Action_low_gear(ShellApp& app);    // opens it for the selected pilot slot
void Action_low_ia_gear(ShellApp& app); // for the selected row of instant action

const ChassisEntry* GetChassis(ShellApp& app, const std::string& name); // null: the game has none of that name

// Its inner pages (inner_pages.cpp). Each takes the place of a part of the editor and shows the current variant.
void Action_low_modify_item(ShellApp& app); // opens the one for the tab that is on
void OpenWeaponPage(ShellApp& app);
void OpenStructurePage(ShellApp& app);
void OpenPerkFlawPage(ShellApp& app);
void Action_low_accept_weapons(ShellApp& app);
void Action_low_accept_structure(ShellApp& app);
void Action_AcceptPage(ShellApp& app); // perks and flaws
bool IsInnerPageOpen();
void RestoreGearEditor(ShellApp& app); // after a step back to its main page

// Of a slider. It reports every step on the way there, and the value last. Limits that cross leave the upper one.
void SetRange(ShellApp& app, i32 ranger, i32 lower, i32 upper, i32 page, i32 value);

// What becomes of the edited variant (gear_saving.cpp).
void Action_low_accept_gear(ShellApp& app);
void Action_dlg_overwrite_variant_yes(ShellApp& app);
void Action_low_delete_gear(ShellApp& app);
void Action_dlg_delete_gear_yes(ShellApp& app);

// ---- its tabs: exactly one is on ------------------------------------------------------------------------------------

enum class GearTab { Chassis, Hardpoint, Stats, PerkFlaw };

extern i32 g_SelectedGearTab; // control_id; -1: none yet

std::optional<GearTab> GetGearTab(i32 control);     // nothing for a control that is no tab
void TabGroupAction(ShellApp& app, const Use& use); // every tab calls it when it is switched on or off
void Action_gear_notes_stats(ShellApp& app, const Use& use);
void Action_gear_subtitle_chassis_sw(ShellApp& app, const Use& use);

// ---- what it tells --------------------------------------------------------------------------------------------------

inline constexpr i32 k_ShownSpeed = 6; // for each point of movement

void SetGearNotesText(ShellApp& app, const std::string& text);
void ShowAllStatNotes(ShellApp& app);                   // a title and a text for each
void ShowStatNotes(ShellApp& app, i32 first, i32 last); // of text_id
void SetGearTitles(ShellApp& app, const std::string& chassis, const std::string& variant);
void ShowThreatValues(ShellApp& app, const GearVariant& variant, const std::string& chassis);
// As it would be with these; those of the current variant are passed for the rest.
void ShowVariantThreat(ShellApp& app, const std::string& chassis, const std::array<i32, 7>& stats,
    const HardpointBlock& hardpoints, const PerkFlawBlock& perkFlaws);
void ShowGearImage(ShellApp& app, const std::string& chassis);
void ShowHardpoints(ShellApp& app, const GearVariant& variant);
void ShowStatsTab(ShellApp& app, const GearVariant& variant);
void ShowPerkFlawSlots(ShellApp& app, const GearVariant& variant);
void ShowGearReadouts(ShellApp& app);  // all of these, for the current variant
void ShowEditedVariant(ShellApp& app); // after another one was loaded: these, with the chassis' tab on
std::string GetSecondMovement(ShellApp& app, const std::string& chassis); // its name; empty without one

void EnableHardpointNames(ShellApp& app, bool on);
bool IsHardpointNameEditEnabled();
void EnableGearTitles(ShellApp& app, bool on); // the variant's name, and the chassis with its tab
void ShowDeleteGearButton(ShellApp& app);      // when the machine that was opened is the player's own
