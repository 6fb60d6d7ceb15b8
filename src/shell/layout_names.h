// Numbers and layout names of the shell's windows, controls and list rows (the catalogue is layout_names.inc).
#pragma once

#include "core/base/types.h"

#include <array>

namespace window_id {
enum : i32 {
#define KX3_WINDOW(id, name, block) k_##name = id,
#include "shell/layout_names.inc"
#undef KX3_WINDOW
    k_Count
};
} // namespace window_id

namespace control_id {
enum : i32 {
#define KX3_CONTROL(id, name, path) k_##name = id,
#include "shell/layout_names.inc"
#undef KX3_CONTROL
    k_Count
};
} // namespace control_id

namespace list_item_id {
enum : i32 {
#define KX3_LIST_ITEM(id, name, block) k_##name = id,
#include "shell/layout_names.inc"
#undef KX3_LIST_ITEM
    k_Count
};
} // namespace list_item_id

// By number; a number that nothing has is an empty text.
extern const std::array<const char*, window_id::k_Count> g_WindowNames;
extern const std::array<const char*, control_id::k_Count> g_ControlPaths;
extern const std::array<const char*, list_item_id::k_Count> g_ListItemNames;
