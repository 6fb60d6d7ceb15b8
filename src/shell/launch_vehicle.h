// A vehicle as the game is given it in the launch record.
#pragma once

#include "core/base/types.h"

#include <cstring>
#include <span>
#include <string_view>

class GearDatabase;
struct LaunchVehicle;

// Names in the record have at most 12 characters, whatever room their field has.
template <std::size_t size> void SetLaunchName(char (&field)[size], std::string_view name)
{
    constexpr std::size_t k_LongestName = 12;
    std::memset(field, 0, k_LongestName + 1);
    name.copy(field, k_LongestName);
}

// False: there is no such vehicle, and the record stays as it was. allowed, when it is not empty, tells for each kind
// of weapon that a network game has a switch for whether vehicles may carry it.
bool FillLaunchVehicle(GearDatabase& gears, std::string_view chassis, std::string_view variant,
    std::span<const u8> allowed, LaunchVehicle* vehicle);

// Whether the vehicle carries a weapon that these leave out.
bool HasForbiddenWeapon(
    GearDatabase& gears, std::string_view chassis, std::string_view variant, std::span<const u8> allowed);
