/*
 * Builds the tables that lead from a number to its layout name, out of one catalogue: it is
 * included three times, each time with another macro that turns rows into pairs of number and
 * text.
 */
#include "shell/layout_names.h"

namespace {

struct Name
{
    i32 id;
    const char* text;
};

template <std::size_t count> consteval std::array<const char*, count> ById(std::initializer_list<Name> names)
{
    std::array<const char*, count> table {};
    // Gaps in the numbering stay empty texts rather than null; a number outside the table stops
    // the build.
    table.fill("");
    for (const Name& name : names)
        table[static_cast<std::size_t>(name.id)] = name.text;
    return table;
}

} // namespace

constinit const std::array<const char*, window_id::k_Count> g_WindowNames = ById<window_id::k_Count>({
#define KX3_WINDOW(id, name, block) { id, block },
#include "shell/layout_names.inc"
#undef KX3_WINDOW
});

constinit const std::array<const char*, control_id::k_Count> g_ControlPaths = ById<control_id::k_Count>({
#define KX3_CONTROL(id, name, path) { id, path },
#include "shell/layout_names.inc"
#undef KX3_CONTROL
});

constinit const std::array<const char*, list_item_id::k_Count> g_ListItemNames = ById<list_item_id::k_Count>({
#define KX3_LIST_ITEM(id, name, block) { id, block },
#include "shell/layout_names.inc"
#undef KX3_LIST_ITEM
});
