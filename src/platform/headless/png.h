#pragma once

#include "platform/platform.h"

namespace plat {

// Rows of red, green and blue bytes, packed.
bool SavePng(const std::string& hostPath, u32 width, u32 height, std::span<const u8> rgb);

} // namespace plat
