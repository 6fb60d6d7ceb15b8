/*
 * Keeps whole files in memory, grouped by type, each type with its own hash table and memory
 * budget. A load looks in memory first, then reads from disk or the project archive and inserts
 * the result with one lock for the caller. Locked items are never purged; unlocked ones stay for
 * reuse until a purge takes them, the least recently used first when room is needed. cache_Init
 * must come before loading, since it opens the archive and reads the folder list and the type
 * settings, and cache_Shutdown ends all pointers given out, locked or not.
 */
#include "media/resources/resource_cache.h"

#include "core/base/result.h"
#include "core/base/run_reset.h"
#include "core/base/text.h"
#include "media/resources/project_archive.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <list>
#include <map>
#include <sstream>

static constexpr std::size_t k_NameLength = 8;
static constexpr std::size_t k_TypeLength = 4;
static constexpr i32 k_DefaultBuckets = 1021;
static constexpr i32 k_MostBuckets = 65536;
static constexpr u32 k_DefaultBudget = 1048576;
static constexpr std::size_t k_MostWhereTypes = 64;
static constexpr std::size_t k_MostWhereFolders = 16;
// It is appended to paths like a real letter, so without a language NAME.TXTX is still tried
// before NAME.TXT.
static constexpr char k_NoLanguage = 'X';

struct CacheItem
{
    std::string name;
    // An item starts out locked by whoever inserts it.
    i32 locks = 1;
    u64 time = 0;          // of the last use, in uses of the cache
    std::vector<u8> bytes; // and a NUL

    u32 GetSize() const { return static_cast<u32>(bytes.size() - 1); }
};

using CacheBucket = std::list<CacheItem>; // newest first

// The memory of a type is the sum of GetSize over its items, locked ones included and the NULs
// left out. The budget is a soft limit: it sets off purges but never refuses an item.
struct CacheType
{
    std::string name;
    u32 budget = k_DefaultBudget;
    u32 memory = 0;
    i32 items = 0;
    std::vector<CacheBucket> buckets = std::vector<CacheBucket>(k_DefaultBuckets);
};

static std::map<std::string, CacheType> g_CacheTypes;                  // by the characters that count
static std::map<std::string, std::vector<std::string>> g_WhereFolders; // by type
static u64 g_nCacheTime = 0;
static bool g_bArchiveOpen = false;

static const RunReset k_Reset { cache_Shutdown };

static std::string_view Trim(std::string_view text, std::string_view blanks)
{
    const std::size_t first = text.find_first_not_of(blanks);
    // Text of blanks alone gives an empty view. For "  ab " first is 2 and the last is 3, so the
    // length is 3 - 2 + 1 = 2.
    return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(blanks) - first + 1);
}

// ---- types and items

static CacheType* FindType(std::string_view type)
{
    const auto found = g_CacheTypes.find(ToUpper(type.substr(0, k_TypeLength)));
    return found != g_CacheTypes.end() ? &found->second : nullptr;
}

static CacheType& FindOrMakeType(std::string_view type)
{
    const std::string name = ToUpper(type.substr(0, k_NameLength));
    // Types that agree in their first four characters share one entry: TEXTURE and TEXT are both
    // kept under TEXT. The longer name, up to eight characters, is that of the first use and
    // serves the status log.
    CacheType& made = g_CacheTypes[name.substr(0, k_TypeLength)];
    if (made.name.empty())
        made.name = name;
    return made;
}

static CacheBucket& FindBucket(CacheType& type, const std::string& name)
{
    // A short name is padded with zeros to two words of four bytes. The remainder can be negative,
    // so abs comes after it: -5 % 1021 is -5 and gives bucket 5. As the result depends on the
    // number of buckets, a type that holds items must keep its number.
    i32 words[2] = {};
    std::memcpy(words, name.data(), std::min(name.size(), sizeof(words)));
    return type.buckets[std::abs((words[0] ^ words[1]) % static_cast<i32>(type.buckets.size()))];
}

static CacheItem* FindItem(std::string_view name, std::string_view type)
{
    CacheType* owner = FindType(type);
    if (owner == nullptr)
        return nullptr;
    const std::string key = ToUpper(name.substr(0, k_NameLength));
    CacheBucket& bucket = FindBucket(*owner, key);
    // Insert puts new items in front, so of two items with the same name the newer one is found.
    const auto found = std::ranges::find(bucket, key, &CacheItem::name);
    return found != bucket.end() ? &*found : nullptr;
}

static void RemoveItem(CacheType& type, CacheBucket& bucket, CacheBucket::iterator item)
{
    // The counters go first, because the erase destroys the item whose size is needed.
    --type.items;
    type.memory -= item->GetSize();
    bucket.erase(item);
}

// Drops the unlocked items, oldest first, for as long as goOn says so after each.
template <class GoOn> static void RemoveUnlocked(CacheType& type, GoOn&& goOn)
{
    struct Candidate
    {
        CacheBucket* bucket;
        CacheBucket::iterator item;
    };
    // Age runs across the buckets, so the candidates are collected and sorted before the first one
    // goes. Erasing from a list leaves the iterators to its other items valid.
    std::vector<Candidate> candidates;
    for (CacheBucket& bucket : type.buckets) {
        for (auto item = bucket.begin(); item != bucket.end(); ++item) {
            if (item->locks == 0)
                candidates.push_back({ &bucket, item });
        }
    }
    std::ranges::sort(candidates, {}, [](const Candidate& candidate) { return candidate.item->time; });

    for (const Candidate& candidate : candidates) {
        RemoveItem(type, *candidate.bucket, candidate.item);
        // The question comes after a removal, so at least one unlocked item goes if there is one,
        // even when the type is within its budget.
        if (!goOn())
            return;
    }
}

// ---- set-up

static void cache_ReadWhereFile()
{
    static constexpr const char* k_Blanks = " \t\r\n";
    std::istringstream lines(plat::Current().GetFiles().ReadText("where").value_or(""));
    for (std::string line; std::getline(lines, line);) {
        const std::size_t equals = line.find('=');
        if (line.starts_with('#') || equals == line.npos)
            continue;

        // The type ends at the first blank or the equals sign, whichever comes first: "TXT = a; b"
        // gives TXT with the folders a and b. It is not cut to four characters, since the search
        // uses the whole type.
        const std::string type = ToUpper(line.substr(0, std::min(equals, line.find_first_of(" \t"))));
        // The limit stops new types only; further lines for a known type still add to its folders.
        if (!g_WhereFolders.contains(type) && g_WhereFolders.size() == k_MostWhereTypes)
            continue;
        std::vector<std::string>& folders = g_WhereFolders[type];
        std::istringstream list(line.substr(equals + 1));
        for (std::string folder; std::getline(list, folder, ';') && folders.size() < k_MostWhereFolders;) {
            if (const auto trimmed = Trim(folder, k_Blanks); !trimmed.empty())
                folders.emplace_back(trimmed);
        }
    }
}

static void cache_ReadTypeConfig(std::string_view path)
{
    std::istringstream lines(plat::Current().GetFiles().ReadText(path).value_or(""));
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        std::string name;
        i64 buckets = 0, budget = 0;
        if (line.starts_with('#') || !(words >> name >> buckets >> budget))
            continue;

        CacheType& type = FindOrMakeType(name);
        // At least one bucket is needed, as FindBucket divides by their number. Values out of
        // range fall back to the default.
        type.buckets.resize(buckets >= 1 && buckets <= k_MostBuckets ? buckets : k_DefaultBuckets);
        // A budget of 0 is allowed: each insertion then first drops all unlocked items of the
        // type.
        type.budget = budget >= 0 ? static_cast<u32>(std::min<i64>(budget, UINT32_MAX)) : k_DefaultBudget;
    }
}

static char cache_LanguageLetter()
{
    static constexpr std::string_view k_Key = "language =";
    const std::string text = plat::Current().GetFiles().ReadText("lang.ini").value_or("");
    const std::string_view line = std::string_view(text).substr(0, text.find('\n'));
    const std::size_t key = line.find(k_Key);
    const auto value = key != line.npos ? Trim(line.substr(key + k_Key.size()), " \t\r") : std::string_view();
    // Only the last character of the value counts, and only on the first line of the file: a value
    // of abc gives C.
    return value.empty() ? k_NoLanguage : ToUpper(value).back();
}

void cache_Init(std::string_view archive, std::string_view typeConfiguration)
{
    cache_Shutdown();
    // The archive takes a plain function pointer, so this lambda must not capture anything. Items
    // that come in this way hold one lock, like any other insertion.
    const auto insert = [](PrjItem item) { cache_Insert(std::move(item.bytes), item.name, item.type); };
    g_bArchiveOpen = !archive.empty() && prj_Open(archive, insert, cache_LanguageLetter());
    cache_ReadWhereFile();
    cache_ReadTypeConfig(typeConfiguration);
}

void cache_Shutdown()
{
    g_CacheTypes.clear();
    g_WhereFolders.clear();
    prj_Close();
    g_bArchiveOpen = false;
}

// ---- files

static std::optional<std::vector<u8>> ReadPlain(const std::string& path)
{
    // The files would read this from anywhere on the machine, and names come out of the game's data.
    if (path.starts_with('/'))
        return std::nullopt;
    return plat::Current().GetFiles().Read(path);
}

static std::optional<std::vector<u8>> ReadForLanguage(const std::string& path, char language)
{
    // The letter goes behind the type, at the very end of the path.
    auto bytes = ReadPlain(path + language);
    return bytes ? std::move(bytes) : ReadPlain(path);
}

static std::optional<std::vector<u8>> ReadFromWhereFolders(
    const std::string& file, const std::string& type, char language)
{
    const auto found = g_WhereFolders.find(type);
    if (found == g_WhereFolders.end())
        return std::nullopt;

    // Both forms are tried in one folder before the next, so a plain file in the first folder
    // beats the language's own file in the second.
    for (const std::string& folder : found->second) {
        if (auto bytes = ReadForLanguage(folder + '\\' + file, language))
            return bytes;
    }
    return std::nullopt;
}

std::optional<std::vector<u8>> cache_ReadFile(std::string_view name, std::string_view type)
{
    const std::string upperName = ToUpper(name), upperType = ToUpper(type);
    const std::string file = upperName + '.' + upperType;
    const char language = cache_LanguageLetter();
    // A plain loose file is already enough here and goes before a language's own file in the
    // archive.
    if (auto bytes = ReadForLanguage(file, language))
        return bytes;
    if (auto bytes = prj_Load(upperName, upperType))
        return bytes;
    return ReadFromWhereFolders(file, upperType, language);
}

// ---- what is in memory

static const u8* GiveOut(const CacheItem* item, u32* size)
{
    if (size != nullptr)
        *size = item != nullptr ? item->GetSize() : 0;
    // The address holds until the item is removed: list items do not move, and their bytes are not
    // changed after insertion.
    return item != nullptr ? item->bytes.data() : nullptr;
}

static CacheItem* Insert(std::vector<u8> bytes, std::string_view name, std::string_view type)
{
    CacheType& owner = FindOrMakeType(type);
    const std::string key = ToUpper(name.substr(0, k_NameLength));
    // This must run before the new item is counted. With a budget of 1000, 900 in use and 200 to
    // come, 1000 <= 1100 starts a purge, which stops once the memory in use is below 1000. The new
    // bytes play no part in that stop, so the type can still end above its budget.
    if (owner.budget <= bytes.size() + owner.memory)
        cache_Purge({}, type);

    ++owner.items;
    // Counted before the NUL is added, to match what RemoveItem takes off through GetSize.
    owner.memory += static_cast<u32>(bytes.size());
    bytes.push_back(0);
    return &FindBucket(owner, key).emplace_front(CacheItem { key, 1, ++g_nCacheTime, std::move(bytes) });
}

const u8* cache_Insert(std::vector<u8> bytes, std::string_view name, std::string_view type)
{
    return GiveOut(Insert(std::move(bytes), name, type), nullptr);
}

const u8* cache_Get(std::string_view name, std::string_view type, u32* size)
{
    CacheItem* item = FindItem(name, type);
    if (item != nullptr) {
        ++item->locks;
        // The new time makes the item the youngest of its type, so a purge for room reaches it
        // last.
        item->time = ++g_nCacheTime;
    }
    return GiveOut(item, size);
}

const u8* cache_Load(std::string_view name, std::string_view type, u32* size)
{
    if (const u8* data = cache_Get(name, type, size))
        return data;
    auto bytes = cache_ReadFile(name, type);
    return GiveOut(bytes ? Insert(std::move(*bytes), name, type) : nullptr, size);
}

const u8* cache_LoadArchived(std::string_view name, std::string_view type, u32* size)
{
    // A copy in memory is given out wherever it came from, even from a loose file.
    if (const u8* data = cache_Get(name, type, size))
        return data;
    auto bytes = prj_Load(ToUpper(name), ToUpper(type));
    return GiveOut(bytes ? Insert(std::move(*bytes), name, type) : nullptr, size);
}

const u8* cache_LoadConverted(std::string_view name, std::string_view type, CacheConverter convert)
{
    // A copy in memory comes back as it is; the converter runs only on bytes that are read now.
    if (const u8* data = cache_Get(name, type, nullptr))
        return data;

    const std::string upperName = ToUpper(name), upperType = ToUpper(type);
    const std::string file = upperName + '.' + upperType;
    auto bytes = ReadPlain(file);
    // The search differs from cache_ReadFile: the loose file is read without a language letter,
    // and the listed folders are used only when no archive is open.
    if (!bytes)
        bytes = g_bArchiveOpen ? prj_Load(upperName, upperType)
                               : ReadFromWhereFolders(file, upperType, cache_LanguageLetter());
    if (!bytes)
        return nullptr;
    if (convert != nullptr) {
        if (auto converted = convert(*bytes))
            bytes = std::move(converted);
    }
    return cache_Insert(std::move(*bytes), name, type);
}

bool cache_Lock(std::string_view name, std::string_view type)
{
    CacheItem* item = FindItem(name, type);
    // The time of last use stays as it was, unlike in cache_Get.
    if (item != nullptr)
        ++item->locks;
    return item != nullptr;
}

bool cache_Unlock(std::string_view name, std::string_view type)
{
    // One unlock too many must not take the lock of the next user.
    CacheItem* item = FindItem(name, type);
    if (item == nullptr || item->locks == 0)
        return false;
    // At zero locks the item stays in memory and can be found again; it has only become open to
    // purging.
    --item->locks;
    return true;
}

bool cache_Purge(std::string_view name, std::string_view type)
{
    CacheType* owner = FindType(type);
    if (name.empty()) {
        // With a budget of 1000, 1200 in use and unlocked items of 150, 100 and 300 from the
        // oldest on, the first two go: 1050 goes on, 950 stops. The result tells only whether the
        // type is known, not whether something was dropped.
        if (owner != nullptr)
            RemoveUnlocked(*owner, [owner] { return owner->memory >= owner->budget; });
        return owner != nullptr;
    }
    if (owner == nullptr)
        return false;

    const std::string key = ToUpper(name.substr(0, k_NameLength));
    CacheBucket& bucket = FindBucket(*owner, key);
    // The lock is part of the search, so a locked item is passed over for an unlocked one of the
    // same name further back.
    const auto found
        = std::ranges::find_if(bucket, [&key](const CacheItem& item) { return item.name == key && item.locks == 0; });
    if (found == bucket.end())
        return false;
    RemoveItem(*owner, bucket, found);
    return true;
}

bool cache_PurgeType(std::string_view type)
{
    CacheType* owner = FindType(type);
    // The type itself remains, with its budget, its buckets and its locked items.
    if (owner != nullptr)
        RemoveUnlocked(*owner, [] { return true; });
    return owner != nullptr;
}

i32 cache_WriteStatusLog(std::string_view path)
{
    std::ostringstream log;
    u32 lockedBytes = 0, unlockedBytes = 0, allBytes = 0;
    log << "---- Cache Status Log ----\n";
    for (const auto& [key, type] : g_CacheTypes) {
        log << "\ntype=" << type.name << "\nhashSize=" << type.buckets.size() << "\nCache items=" << type.items
            << " mem=" << type.memory << '\n';
        // This count starts anew for each type, while the byte totals run over all types.
        i32 locked = 0;
        for (std::size_t i = 0; i < type.buckets.size(); i++) {
            if (type.buckets[i].size() >= 5)
                log << "warning hash " << i << " has " << type.buckets[i].size() << " items\n";
            for (const CacheItem& item : type.buckets[i]) {
                locked += item.locks != 0;
                (item.locks != 0 ? lockedBytes : unlockedBytes) += item.GetSize();
            }
        }
        log << "Total lock item: " << locked << "\nTotal unlock item: " << type.items - locked << '\n';
        allBytes += type.memory;
    }
    log << "\nLocked cache memory: " << lockedBytes << "\nUnlocked cache memory: " << unlockedBytes
        << "\nTotal cache memory: " << allBytes << "\n\n---- End of Log ----\n";

    const bool written = plat::Current().GetFiles().Replace(path, AsBytes(log.str()));
    return written ? result::k_Ok : result::k_Failed;
}

std::pair<std::string, std::string> cache_SplitName(std::string_view file)
{
    const std::size_t dot = file.find('.');
    if (dot == file.npos)
        return { std::string(file), "" };
    // Further dots stay in the type: "a.b.c" gives "a" and "b.c". ShellResourceCache::Load relies
    // on this to notice such a path and split it at the last dot instead.
    return { std::string(file.substr(0, dot)), std::string(file.substr(dot + 1)) };
}
