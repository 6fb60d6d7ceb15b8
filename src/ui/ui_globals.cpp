// How the library reaches the UI root and tells its objects apart.
#include "core/base/run_reset.h"
#include "ui/ui.h"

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
