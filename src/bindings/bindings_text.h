// The text of bindings files: what drives each action, section by section. The directions of a hat have blocks of their
// own at the end, and [CUSTOM] at the beginning names the sticks that were attached.
#pragma once

#include "bindings/binding_record.h"
#include "bindings/control_names.h"

// A text that begins with TRANSLATION changes only the names of actions and controls. Else the result is 0, k_NoBlock
// or k_UnknownAction, and what was read until then holds.
i32 ParseBindings(std::string_view text, const Sticks& sticks, BindingRecords* records, ControlNames* names);

std::string WriteBindings(const BindingRecords& records, const ControlNames& names, const Sticks& sticks);

struct CustomSection
{
    std::vector<std::string> sticks; // their products, in the order of their numbers
    std::string_view rest;           // the text behind them
};
CustomSection ReadCustomSection(std::string_view text);
