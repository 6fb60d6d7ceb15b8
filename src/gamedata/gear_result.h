// What reading and saving vehicles reports. 0 is success.
#pragma once

#include "core/base/types.h"

namespace gear_result {

inline constexpr i32 k_NoName = 1; // of a table
inline constexpr i32 k_NoChassisName = 2;
inline constexpr i32 k_NoVariantName = 3;
inline constexpr i32 k_NotFound = 4; // or the file could not be opened
inline constexpr i32 k_NoGearInventory = 5;
inline constexpr i32 k_NoWeaponInventory = 9;
inline constexpr i32 k_NoReader = 12;
inline constexpr i32 k_Exists = 13;
inline constexpr i32 k_Fixed = 14; // came with the game
inline constexpr i32 k_NotRead = 15;
inline constexpr i32 k_NotWritten = 16;
inline constexpr i32 k_NotDeleted = 17;
inline constexpr i32 k_NoCurrentVariant = 18;

} // namespace gear_result
