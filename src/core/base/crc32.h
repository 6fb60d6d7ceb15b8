#pragma once

#include "core/base/types.h"

#include <span>

// The checksum of the game's files: the highest bit goes first (polynomial 0x04C11DB7, as bzip2 has it).
u32 Crc32(std::span<const u8> bytes);
