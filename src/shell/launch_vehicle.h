// A vehicle as the game is given it in the launch record.
#pragma once

#include "core/base/types.h"

#include <span>
#include <string_view>

class GearDatabase;
struct LaunchVehicle;

// A vehicle that cannot be found leaves the record as it was. allowed, when it is not empty, tells for each kind of
// weapon that a network game has a switch for whether vehicles may carry it.
void FillLaunchVehicle(GearDatabase& gears, std::string_view chassis, std::string_view variant,
    std::span<const u8> allowed, LaunchVehicle* vehicle);
