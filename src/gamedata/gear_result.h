// What reading and saving vehicles reports. 0 is success.
#pragma once

#include "core/base/types.h"

namespace gear_result {

inline constexpr i32 k_Ok = 0;
inline constexpr i32 k_NoChassisName = 2;
inline constexpr i32 k_NoVariantName = 3;
inline constexpr i32 k_NotFound = 4; // or its file has a name that cannot be one
inline constexpr i32 k_Exists = 13;
inline constexpr i32 k_Fixed = 14; // came with the game
inline constexpr i32 k_NotRead = 15;
inline constexpr i32 k_NotWritten = 16;
inline constexpr i32 k_NotDeleted = 17;
inline constexpr i32 k_NoCurrentVariant = 18;

} // namespace gear_result
