// Every result code of the program. Functions return them as i32; 0 is success.
#pragma once

#include "core/base/types.h"

namespace result {

inline constexpr i32 k_Ok = 0;
inline constexpr i32 k_Failed = -1;
inline constexpr i32 k_NoMemory = 3; // or a part of the object could not be made
inline constexpr i32 k_Missing = 4;  // a needed argument or service is not there
inline constexpr i32 k_OutOfRange = 5;
inline constexpr i32 k_NoBlock = 55; // the layout has no such block

} // namespace result
