/*
 * Holds the shared device table and registers a reset to its defaults.
 */
#include "media/devices.h"

#include "core/base/run_reset.h"

Devices g_Devices;

static const RunReset k_Reset { [] { g_Devices = {}; } };
