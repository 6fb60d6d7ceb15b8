// The one number that tells how dangerous a vehicle is.
#pragma once

#include "core/base/types.h"

class GearDatabase;
struct GearVariant;

// The kind of chassis does not change the result. Each part may be null; without a variant the result is 0 and the
// parts stay as they are.
u32 ComputeThreatValue(const GearDatabase& database, const GearVariant* variant, i32 chassisType,
    i32* offensive = nullptr, i32* defensive = nullptr, i32* miscellaneous = nullptr);

// What the perks add to it, less what the flaws take away; 0 where the flaws outweigh them.
f64 GetPerkFlawThreat(const GearDatabase& database, const GearVariant& variant);
