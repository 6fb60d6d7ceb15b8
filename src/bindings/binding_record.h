// What drives one action of the game.
#pragma once

#include "bindings/binding_symbols.h"

#include <string>

struct BindingRecord
{
    static constexpr f32 k_NoSensitivity = -1.0f;

    std::string action;            // as files name it; empty until one does
    std::string displayName;       // as the player reads it
    std::string control;           // as the player reads it; the unbound word, or nothing, without one
    std::string link;              // display name of the modifier that is held with it; empty: none
    i32 section = section::k_None; // where the last file had it; without one no page shows it
    i32 conflict = -1;             // number of another action with the same control and link
    i32 partner = -1;              // number of the action that does the opposite
    bool axisCapable = false;      // takes an axis
    bool invertible = false;
    bool inverted = false; // never without invertible
    f32 sensitivity = k_NoSensitivity;

    bool HasPartner() const { return partner >= 0; }
    bool operator==(const BindingRecord&) const = default;
};

using BindingRecords = std::array<BindingRecord, action::k_Count>; // by the numbers of the actions

namespace binding_result {

inline constexpr i32 k_Unreadable = 3; // missing, empty, or not a whole bindings file
inline constexpr i32 k_NoName = 4;     // or none that a file may have
inline constexpr i32 k_NotWritten = 7;
inline constexpr i32 k_NoBlock = 8;       // a section without its brace
inline constexpr i32 k_UnknownAction = 9; // in the last section
inline constexpr i32 k_Conflict = 10;

} // namespace binding_result
