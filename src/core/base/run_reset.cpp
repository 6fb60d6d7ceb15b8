/*
 * Chains the entries through their own m_next, without allocating, and runs their resets with the
 * latest constructed first.
 */
#include "core/base/run_reset.h"

static constinit const RunReset* g_pFirstReset = nullptr; // entered while other files still initialise

RunReset::RunReset(Reset reset)
    : m_reset(reset)
    , m_next(g_pFirstReset)
{
    g_pFirstReset = this;
}

void RunReset::RunAll()
{
    for (const RunReset* entry = g_pFirstReset; entry != nullptr; entry = entry->m_next)
        entry->m_reset();
}
