// The editor's three inner pages: weapons, tuning, perks and flaws. Each changes a copy (gear_editor.h) and shows at
// once how dangerous the machine would be.
#pragma once

#include "shell/screens/actions.h"

struct GearVariant;

// Of the two keys in a slot's place one shows, for a perk or for a flaw. Returns its control_id; id -1: a free slot.
i32 ShowPerkFlawSlotKind(ShellApp& app, i32 slot, i32 id);
i32 PerkFlawRatingValue(i32 id, i32 rating, const GearVariant& variant); // as the player is told
