// Machines and their versions are chosen in lists at the pointer, which several pages open.
#pragma once

#include "gamedata/gear_inventory.h"
#include "shell/screens/actions.h"

// ---- what the lists offer. Both fill them anew and return how many there are ----------------------------------------

i32 FillChassisList(ShellApp& app, Availability availability, WeightGroup group); // None: any
i32 FillVariantList(ShellApp& app, std::string_view chassis, bool forWingmen);    // they fly what came with the game

// ---- the keys that open them ----------------------------------------------------------------------------------------

// Of a pilot slot: the row gives Serves::slot.
void Action_PilotSlotChassis(ShellApp& app, const Use& use);
void Action_PilotSlotVariant(ShellApp& app, const Use& use);
// In instant action: Serves::table is the side, Serves::slot the row.
void Action_IaSlotChassis(ShellApp& app, const Use& use);
void Action_IaSlotVariant(ShellApp& app, const Use& use);
// In the editor.
void Action_gear_subtitle_chassis_btn(ShellApp& app);
void Action_gear_subtitle_variant_btn(ShellApp& app);
void Action_gear_hardpoints_name(ShellApp& app, const Use& use);

// ---- what was chosen: the editor, or the selected slot or row, has it from now on -----------------------------------

void Action_gear_popuplist_chassis_group(ShellApp& app, const Use& use);
void Action_gear_popuplist_chassis(ShellApp& app, const Use& use);
void Action_gear_popuplist_variant(ShellApp& app, const Use& use);

// The text of the row that was picked. Closes the list, which forgets the choice: the same row can be chosen again.
std::string TakePick(ShellApp& app, const Use& use);

// The pilot of the selected slot flies it, in his last save, too.
void SetSlotVehicle(ShellApp& app, const ChassisEntry& chassis, const VariantRecord& variant);
