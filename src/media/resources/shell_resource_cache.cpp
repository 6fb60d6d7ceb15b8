#include "media/resources/shell_resource_cache.h"

#include "media/resources/resource_cache.h"

#include <algorithm>

// The cache tells names apart by 8 characters and types by 4, and its names have no folder and no dot.
static bool CanBeCached(std::string_view name, std::string_view type)
{
    return name.size() <= 8 && type.size() <= 4 && name.find_first_of(".\\/") == name.npos
        && type.find_first_of(".\\/") == type.npos;
}

ShellResourceCache::ShellResourceCache(const char* archive, const char* typeConfiguration)
{
    cache_Init(archive, typeConfiguration);
}

ShellResourceCache::~ShellResourceCache()
{
    cache_Shutdown();
}

ShellResourceCache::Loaded ShellResourceCache::Read(const std::string& name, const std::string& type, u32* size)
{
    Loaded loaded { nullptr, name, type, {} };
    if (CanBeCached(name, type)) {
        loaded.data = cache_Load(name, type, size);
    } else if (auto bytes = cache_ReadFile(name, type)) {
        *size = static_cast<u32>(bytes->size());
        bytes->push_back(0);
        loaded.own = std::move(*bytes);
        loaded.data = loaded.own.data();
    }
    return loaded;
}

void ShellResourceCache::GiveBack(const Loaded& loaded)
{
    // Our lock goes first: the file may have been written since, and the next reader must get it anew.
    if (loaded.own.empty()) {
        cache_Unlock(loaded.name, loaded.type);
        cache_Purge(loaded.name, loaded.type);
    }
}

u8* ShellResourceCache::Load(const char* path, u32* size)
{
    u32 bytes = 0;
    Loaded loaded;
    if (path != nullptr) {
        auto [name, type] = cache_SplitName(path);
        if (!CanBeCached(name, type)) {
            // A dot in a folder or in the name itself does not begin the type.
            const std::string_view whole(path);
            const std::size_t dot = whole.rfind('.');
            name = whole.substr(0, dot);
            type = dot != whole.npos ? whole.substr(dot + 1) : "";
        }
        loaded = Read(name, type, &bytes);
    }
    if (size != nullptr)
        *size = bytes;
    u8* data = const_cast<u8*>(loaded.data);
    if (data != nullptr)
        m_loaded.push_back(std::move(loaded));
    return data;
}

void ShellResourceCache::Free(u8** data)
{
    if (data == nullptr)
        return;
    const auto found = std::ranges::find(m_loaded, *data, &Loaded::data);
    if (found != m_loaded.end()) {
        GiveBack(*found);
        m_loaded.erase(found);
    }
    *data = nullptr;
}

const u8* ShellResourceCache::GetData(const char* name, const char* type, u32* size)
{
    u32 bytes = 0;
    Loaded loaded;
    if (name != nullptr && type != nullptr)
        loaded = Read(name, type, &bytes);
    if (size != nullptr)
        *size = bytes;
    const u8* data = loaded.data;
    if (!loaded.own.empty())
        m_own.push_back(std::move(loaded));
    return data;
}

void ShellResourceCache::Release(const char* name, const char* type)
{
    if (name == nullptr || type == nullptr)
        return;
    if (CanBeCached(name, type)) {
        GiveBack({ nullptr, name, type, {} });
        return;
    }
    const auto found
        = std::ranges::find_if(m_own, [&](const Loaded& loaded) { return loaded.name == name && loaded.type == type; });
    if (found != m_own.end())
        m_own.erase(found);
}
