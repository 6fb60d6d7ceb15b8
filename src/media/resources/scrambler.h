// Saved files are not stored in the clear. Set the key, then scramble or unscramble: every such call uses the key up.
#pragma once

#include "core/base/types.h"

#include <span>

void ScrambleSetKey(std::span<const u8, 14> key);

// In place; null, and the key is kept, when there is nothing to do. Unscramble with the length of the scrambling.
u8* ScrambleBuffer(u8* buffer, i32 length);
u8* UnscrambleBuffer(u8* buffer, i32 length);
