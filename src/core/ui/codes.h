// The small numbers that regions, controls and actions speak with each other.
#pragma once

#include "core/base/types.h"

// What a control tells its action. The first five are the same for every control; what data holds depends on the
// control.
namespace event {

inline constexpr i32 k_Activation = 0; // the pointer entered (IsActive) or left
inline constexpr i32 k_Engage
    = 1; // a press began; data counts its repeats. Lists: the selection changed, data is the list of selected rows
inline constexpr i32 k_Disengage = 2; // the press ended elsewhere. Lists: a double click, data is the row
inline constexpr i32 k_Execute = 3;   // released over itself; a switch was switched on, data is its state
inline constexpr i32 k_SwitchOff = 4;
inline constexpr i32 k_DoublePress = 5; // buttons that can be dragged: the second of two quick presses
inline constexpr i32 k_LongHold = 6;    // each repeat from the sixth on
inline constexpr i32 k_RightPress = 7;  // lists: data is the row
inline constexpr i32 k_RightRelease = 9;
inline constexpr i32 k_KeyCaught = 103; // lists that catch the next input; data is its record
inline constexpr i32 k_JoystickCaught = 104;
inline constexpr i32 k_MouseCaught = 105;
inline constexpr i32 k_CatchBegins = 106; // by a double click, whose record is data
inline constexpr i32 k_Order = 2000;      // program code has the action do its work without asking the player
inline constexpr i32 k_Lock = 2001;       // the action ignores its control until k_Unlock
inline constexpr i32 k_Unlock = 2002;

} // namespace event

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
