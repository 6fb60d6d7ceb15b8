// The words of bindings files: what the player can do in the game, the sections that group it, and the keywords.
#pragma once

#include "gamedata/keywords.h"

#include <array>

// An action's number is its place in this table, and that of its record.
struct BindingAction
{
    std::string_view name;
    bool axisCapable = false; // takes an axis of the mouse or of a stick
    bool invertible = false;
    bool sensitive = false;
    i32 partner = -1; // does the opposite, on the other half of the same axis
};

namespace action {

inline constexpr i32 k_Ctrl = 0; // the first three are held together with the control of another action
inline constexpr i32 k_Alt = 1;
inline constexpr i32 k_Shift = 2;
inline constexpr i32 k_TargetReticleX = 21;
inline constexpr i32 k_TargetReticleY = 22;
inline constexpr i32 k_PovUp = 81; // no actions: they stand for a direction of the hat that has none
inline constexpr i32 k_PovLeft = 82;
inline constexpr i32 k_PovDown = 83;
inline constexpr i32 k_PovRight = 84;
inline constexpr i32 k_Count = 86;

} // namespace action

extern const std::array<BindingAction, action::k_Count> k_BindingActions;

namespace section {

inline constexpr i32 k_None = -1;
inline constexpr i32 k_System = 1000; // the modifier keys
inline constexpr i32 k_Movement = 1001;
inline constexpr i32 k_TargetingHud = 1002;
inline constexpr i32 k_SquadNetwork = 1003;
inline constexpr i32 k_Miscellaneous = 1004;

} // namespace section

// Tokens of k_BindingSymbols beside those of the sections; token - k_FirstAction is an action's number.
namespace binding_symbol {

inline constexpr i32 k_FirstAction = 1;
inline constexpr i32 k_Translation = 1005;
inline constexpr i32 k_KeyTranslation = 1006;
inline constexpr i32 k_Close = 2000;
inline constexpr i32 k_Open = 2001;
inline constexpr i32 k_Bindings = 2005;
inline constexpr i32 k_Control = 2006;
inline constexpr i32 k_Link = 2007;
inline constexpr i32 k_Inverted = 2008;
inline constexpr i32 k_Sensitivity = 2009;

} // namespace binding_symbol

extern const KeywordTable k_BindingSymbols;

i32 FindAction(std::string_view name);        // in any letter case; -1: there is none
std::string_view GetSectionName(i32 section); // section::k_System to k_Miscellaneous
