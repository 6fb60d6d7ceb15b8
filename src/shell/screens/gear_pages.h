// The editor's three inner pages: weapons, tuning, perks and flaws. Each changes a copy (gear_editor.h) and shows at
// once how dangerous the machine would be.
#pragma once

#include "shell/screens/actions.h"

struct GearVariant;

void ForgetChoice(ShellApp& app, i32 list); // any row of it can be chosen next, also the same (inner_pages.cpp)

// ---- tuning (structure_page.cpp)
void Action_gear_structure(ShellApp& app, const Use& use); // each of the six sliders
void Action_GearStructureList(ShellApp& app, const Use& use);
void Action_gear_title_variant(ShellApp& app, const Use& use);

// ---- weapons (weapon_page.cpp)
void Action_gear_hardpoints_entry(ShellApp& app, const Use& use); // Serves::slot is the row
void Action_gear_wpn_switch(ShellApp& app, const Use& use);       // Serves::slot is the kind of weapon, as in its list
void Action_GearWeaponList(ShellApp& app, const Use& use);
void Action_gear_wpn_ammo(ShellApp& app, const Use& use);
void Action_gear_popuplist_hp(ShellApp& app, const Use& use);
void Action_low_remove_weapon(ShellApp& app);

// ---- perks and flaws (perk_flaw_page.cpp)
void Action_gear_perkflaws_slot(ShellApp& app, const Use& use); // Serves::slot
void Action_gear_pf_switch(ShellApp& app, const Use& use);      // Serves::slot: 0 perks, 1 flaws, as in their lists
void Action_GearPerkFlawList(ShellApp& app, const Use& use);
void Action_gear_pf_rating(ShellApp& app, const Use& use);
void Action_low_remove_perkflaw(ShellApp& app);
void FillPerkFlawList(ShellApp& app, i32 window);
void ShowPerkFlawKinds(ShellApp& app, i32 window);

// Of the two keys in a slot's place one shows, for a perk or for a flaw. Returns its control_id; id -1: a free slot.
i32 ShowPerkFlawSlotKind(ShellApp& app, i32 slot, i32 id);
i32 PerkFlawRatingValue(i32 id, i32 rating, const GearVariant& variant); // as the player is told
