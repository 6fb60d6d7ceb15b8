// The video cards that the game may use, with what they offer.
#pragma once

#include "core/base/types.h"

#include <string>
#include <vector>

struct DisplayDevice
{
    std::string driver;
    std::string description;
    u32 index = 0; // its place in the table
    bool trilinear = false;
    u32 renderDepths = 0; // display::k_Renders16, k_Renders32
    u64 memory = 0;       // bytes in all
    std::vector<plat::Mode> modes;
};

using DisplayDeviceTable = std::vector<DisplayDevice>;

// Filled when the UI root takes the display. The options screen may change the letter case of the descriptions.
extern DisplayDeviceTable g_DisplayDeviceTable;

namespace display {

inline constexpr u32 k_Renders16 = 0x400;
inline constexpr u32 k_Renders32 = 0x100;

// At most 8 cards, only those with 3D hardware; each with at most 31 modes in which it can render.
DisplayDeviceTable ListDevices(const std::vector<plat::Adapter>& adapters);

} // namespace display
