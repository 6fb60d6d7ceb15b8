#include "media/resources/scrambler.h"

#include "core/base/run_reset.h"

#include <array>

static std::array<u8, 7> g_ScramblePattern {}; // all zero: no key
static const RunReset k_Reset { [] { g_ScramblePattern = {}; } };

void ScrambleSetKey(std::span<const u8, 14> key)
{
    for (std::size_t i = 0; i < g_ScramblePattern.size(); i++)
        g_ScramblePattern[i] = key[i] ^ key[13 - i];
}

u8* ScrambleBuffer(u8* buffer, i32 length)
{
    if (buffer == nullptr || length <= 0)
        return nullptr;

    // Saved files depend on this: the pattern is counted from the end.
    for (i32 i = 0; i < length; i++)
        buffer[i] ^= g_ScramblePattern[(length - i) % g_ScramblePattern.size()];
    g_ScramblePattern = {};
    return buffer;
}

u8* UnscrambleBuffer(u8* buffer, i32 length)
{
    return ScrambleBuffer(buffer, length);
}
