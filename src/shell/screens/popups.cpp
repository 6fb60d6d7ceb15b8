#include "shell/screens/popups.h"

i32 FillChassisList(ShellApp&, Availability, WeightGroup)
{
    return 0; // to come
}

i32 FillVariantList(ShellApp&, std::string_view, bool)
{
    return 0; // to come
}

void Action_PilotSlotChassis(ShellApp&, const Use&) { }     // to come
void Action_PilotSlotVariant(ShellApp&, const Use&) { }     // to come
void Action_IaSlotChassis(ShellApp&, const Use&) { }        // to come
void Action_IaSlotVariant(ShellApp&, const Use&) { }        // to come
void Action_gear_subtitle_chassis_btn(ShellApp&) { }        // to come
void Action_gear_subtitle_variant_btn(ShellApp&) { }        // to come
void Action_gear_hardpoints_name(ShellApp&, const Use&) { } // to come
void Action_character_initchassis_btn(ShellApp&) { }        // to come
