/*
 * Holds the state that page actions share; a new run clears the pointer at once, the perk slots
 * when the next PerkFlawPageMixin is built.
 */
#include "shell/screens/page_actions.h"

#include "core/base/run_reset.h"

std::array<i32, 11> g_PerkFlawSlots {};
const void* g_pSelectedPilotSlot = nullptr;
static bool g_perkFlawSlotsEmptied = false;

static const RunReset k_Reset { [] {
    g_pSelectedPilotSlot = nullptr;
    g_perkFlawSlotsEmptied = false;
} };

PerkFlawPageMixin::PerkFlawPageMixin()
{
    if (!g_perkFlawSlotsEmptied)
        g_PerkFlawSlots.fill(-1);
    g_perkFlawSlotsEmptied = true;
}
