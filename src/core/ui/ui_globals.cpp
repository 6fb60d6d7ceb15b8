// How the library reaches the UI root and tells its objects apart.
#include "core/base/run_reset.h"
#include "core/ui/ui.h"

#include <cstring>

ozu_UI* g_pUI = nullptr;

static i32 g_UniqueIdCounter = 0;

static const RunReset k_Reset { [] {
    g_pUI = nullptr;
    g_UniqueIdCounter = 0;
} };

i32 ozu_UniqueId()
{
    return --g_UniqueIdCounter;
}

i32 HashResourceName(const char* name)
{
    if (name == nullptr)
        return 0;

    u32 hash = 0;
    for (u32 weight = static_cast<u32>(std::strlen(name)); weight != 0; --weight, ++name)
        hash += weight * static_cast<u32>(static_cast<i8>(*name) ^ 0x65);
    return static_cast<i32>(hash);
}
