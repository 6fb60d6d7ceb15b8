#pragma once

#include "platform/platform.h"

#include <span>
#include <string_view>

// What a file holds, where a test has it as a text.
inline std::span<const plat::u8> Bytes(std::string_view text)
{
    return { reinterpret_cast<const plat::u8*>(text.data()), text.size() };
}
