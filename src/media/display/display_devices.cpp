/*
 * Turns the adapters that the platform reports into the table of usable cards. An adapter without
 * a render depth is passed over, and the rest are copied with shortened names and a filtered list
 * of modes.
 */
#include "media/display/display_devices.h"

#include "core/base/run_reset.h"

#include <algorithm>

DisplayDeviceTable g_DisplayDeviceTable;

static const RunReset k_Reset { [] { g_DisplayDeviceTable.clear(); } };

static constexpr std::size_t k_MostDevices = 8;
static constexpr std::size_t k_MostModes = 31;
static constexpr std::size_t k_LongestDriver = 31;
static constexpr std::size_t k_LongestDescription = 63;

// Other depths are refused, so a 24-bit mode is left out whatever the card renders.
static bool CanRender(const plat::Adapter& adapter, u32 depth)
{
    return (depth == 16 && (adapter.renderDepths & display::k_Renders16) != 0)
        || (depth == 32 && (adapter.renderDepths & display::k_Renders32) != 0);
}

// A mode is offered once for each refresh rate.
static std::vector<plat::Mode> ListModes(const plat::Adapter& adapter)
{
    std::vector<plat::Mode> modes;
    for (const plat::Mode& mode : adapter.modes) {
        const auto isSame = [&](const plat::Mode& listed) {
            return listed.width == mode.width && listed.height == mode.height && listed.depth == mode.depth;
        };
        // The first of several equal modes stays: 800x600x16 at 60 Hz and then at 75 Hz gives one
        // entry, the one at 60 Hz.
        if (modes.size() < k_MostModes && CanRender(adapter, mode.depth) && std::ranges::none_of(modes, isSame))
            modes.push_back(mode);
    }
    return modes;
}

DisplayDeviceTable display::ListDevices(const std::vector<plat::Adapter>& adapters)
{
    DisplayDeviceTable table;
    for (const plat::Adapter& adapter : adapters) {
        if (adapter.renderDepths == 0 || table.size() == k_MostDevices)
            continue;
        // The index is the size before the push, hence the place in this table and not among the
        // adapters: if the first adapter is skipped, the second gets 0.
        table.push_back({ adapter.driver.substr(0, k_LongestDriver),
            adapter.description.substr(0, k_LongestDescription), static_cast<u32>(table.size()), adapter.trilinear,
            adapter.renderDepths, adapter.memory, ListModes(adapter) });
    }
    return table;
}
