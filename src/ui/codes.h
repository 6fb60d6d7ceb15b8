// The small numbers that regions speak with each other. What a control tells its action stands in its own class.
#pragma once

#include "core/base/types.h"

// How far an input event got. A region only ever raises the result of a dispatch.
namespace input {

inline constexpr i32 k_Unhandled = 50;
inline constexpr i32 k_Handled = 51;
inline constexpr i32 k_Taken = 52;

} // namespace input

// Why a region asks for a redraw. ozu_Region::SetDirty lets through what the region's mask allows.
namespace dirty {

inline constexpr u32 k_Redraw = 0x1;
inline constexpr u32 k_Activated = 0x2;
inline constexpr u32 k_Deactivated = 0x4;
inline constexpr u32 k_DragEntered = 0x20;
inline constexpr u32 k_DragLeft = 0x40;
inline constexpr u32 k_PressedByMouse = 0x2000;
inline constexpr u32 k_Released = 0x8000;
inline constexpr u32 k_ReleasedOutside = 0x10000;
inline constexpr u32 k_PressedByKey = 0x4000000;
inline constexpr u32 k_FocusChanged = 0x8000000;

} // namespace dirty
