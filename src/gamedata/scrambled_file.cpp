/*
 * Moves records of a fixed size between files and memory, scrambled with one shared key: reading
 * checks the size, copies and unscrambles, while writing scrambles a copy and saves that.
 */
#include "gamedata/scrambled_file.h"

#include "gamedata/game_files.h"
#include "media/resources/scrambler.h"
#include "platform/platform.h"

#include <algorithm>
#include <vector>

// Every saved game that players have depends on it.
static constexpr u8 k_SaveKey[14]
    = { 0x4B, 0x9E, 0x21, 0xD3, 0x76, 0x0C, 0xB8, 0x35, 0xEA, 0x57, 0x94, 0x6D, 0x13, 0xC2 };

bool ReadScrambledFile(std::string_view path, std::span<u8> bytes)
{
    const auto file = plat::Current().GetFiles().Read(path);
    if (!file || file->size() != bytes.size())
        return false;
    std::ranges::copy(*file, bytes.begin());
    ScrambleSetKey(k_SaveKey);
    UnscrambleBuffer(bytes.data(), static_cast<i32>(bytes.size()));
    return true;
}

bool ReadScrambledHead(std::string_view path, std::size_t size, std::span<u8> head)
{
    // The size must match the whole file, though only its front is read. Unscrambling the front
    // alone relies on no byte depending on later ones.
    const auto file = plat::Current().GetFiles().Open(path);
    const auto bytes = file != nullptr && file->Size() == size ? file->Read(0, head.size()) : std::nullopt;
    if (!bytes)
        return false;
    std::ranges::copy(*bytes, head.begin());
    ScrambleSetKey(k_SaveKey);
    UnscrambleBuffer(head.data(), static_cast<i32>(head.size()));
    return true;
}

bool WriteScrambledFile(std::string_view path, std::span<const u8> bytes)
{
    // Scrambling works in place, so it gets a copy and the caller's record stays readable.
    std::vector<u8> file(bytes.begin(), bytes.end());
    ScrambleSetKey(k_SaveKey);
    ScrambleBuffer(file.data(), static_cast<i32>(file.size()));
    return SaveGameFile(path, file);
}
