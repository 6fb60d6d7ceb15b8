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

ShellResourceCache::Loaded ShellResourceCache::Read(std::string name, std::string type, u32* size)
{
    Loaded loaded { nullptr, std::move(name), std::move(type), {} };
    if (CanBeCached(loaded.name, loaded.type)) {
        loaded.data = cache_Load(loaded.name, loaded.type, size);
    } else if (auto bytes = cache_ReadFile(loaded.name, loaded.type)) {
        *size = static_cast<u32>(bytes->size());
        bytes->push_back(0);
        loaded.own = std::move(*bytes);
        loaded.data = loaded.own.data();
    }
    return loaded;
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
        loaded = Read(std::move(name), std::move(type), &bytes);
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
        // Our lock goes first: the file may have been written since, and the next reader must get it anew.
        if (found->own.empty()) {
            cache_Unlock(found->name, found->type);
            cache_Purge(found->name, found->type);
        }
        m_loaded.erase(found);
    }
    *data = nullptr;
}
