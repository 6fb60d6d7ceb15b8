#include "shell/screens/gear_pages.h"

#include "gamedata/gear_variant.h"
#include "shell/screens/page_controls.h"
#include "shell/shell_app.h"

i32 ShowPerkFlawSlotKind(ShellApp& app, i32 slot, i32 id)
{
    constexpr i32 k_FirstFlaw = 30;
    const i32 perk = control_id::k_GearPerkflaws_P1 + slot;
    const i32 flaw = control_id::k_GearPerkflaws_F1 + slot;
    const bool isFlaw = id >= k_FirstFlaw;
    SetShown(app, perk, !isFlaw);
    SetShown(app, flaw, isFlaw);
    return isFlaw ? flaw : perk;
}

i32 PerkFlawRatingValue(i32, i32 rating, const GearVariant&)
{
    return rating; // to come
}
