// Whole data files in memory, by NAME and TYPE as in INSTACTN.TXT. Letter case does not matter. Names count for 8
// characters, types for 4: what differs only behind them is one file to the cache.
//
// A file that is not in memory is looked for loose in the game's folder, in the project archive, then in the folders
// that "where" lists for its type. The language's own file (INSTACTN.TXTE) goes before the plain one. What the program
// writes into one of those folders must therefore never be in the archive, which would hide it.
#pragma once

#include "core/base/types.h"

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

void cache_Init(std::string_view archive, std::string_view typeConfiguration); // no archive: an empty path
void cache_Shutdown();

// The bytes of the file, with a NUL behind them that size does not count; null and size 0 when there is no such file.
// They belong to the cache. Each call is one lock, which its caller gives back with cache_Unlock.
const u8* cache_Load(std::string_view name, std::string_view type, u32* size);
const u8* cache_LoadArchived(std::string_view name, std::string_view type, u32* size); // no loose file
const u8* cache_Get(std::string_view name, std::string_view type, u32* size);          // only what is in memory
const u8* cache_Insert(std::vector<u8> bytes, std::string_view name, std::string_view type);

// A converter gives the bytes to keep in place of the file's own, or nothing to keep those.
using CacheConverter = std::optional<std::vector<u8>> (*)(std::span<const u8> file);
const u8* cache_LoadConverted(std::string_view name, std::string_view type, CacheConverter convert);

// The same search for a file that the cache could mistake for another one, by its whole name. Nothing is kept.
std::optional<std::vector<u8>> cache_ReadFile(std::string_view name, std::string_view type);

bool cache_Lock(std::string_view name, std::string_view type); // these are false when it is not in memory
bool cache_Unlock(std::string_view name, std::string_view type);

// Drops a file that nobody has locked. Without a name: the oldest such files, until the type is within its budget.
bool cache_Purge(std::string_view name, std::string_view type);
bool cache_PurgeType(std::string_view type); // every such file of the type

i32 cache_WriteStatusLog(std::string_view path);

std::pair<std::string, std::string> cache_SplitName(std::string_view file); // at the first dot
