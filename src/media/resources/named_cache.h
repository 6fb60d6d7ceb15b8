// Pictures, fonts, sounds and films are loaded once and shared: each Load is a use that somebody gives back with
// Release.
#pragma once

#include "core/base/list.h"
#include "core/base/object.h"
#include "core/base/run_reset.h"
#include "core/base/text.h"
#include "media/forward.h"

#include <algorithm>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// T is made from (result, resolved name), keeps that name (GetPath) and has a load step, LoadResource().
template <class T> class ozu_NamedCache
{
public:
    ozu_NamedCache() { ++s_instances; }
    // Entries hold bare pointers that GiveBack deletes, so a copy would delete them twice.
    ozu_NamedCache(const ozu_NamedCache&) = delete;
    ozu_NamedCache& operator=(const ozu_NamedCache&) = delete;
    ~ozu_NamedCache()
    {
        // The folders go with the last cache of the class, and a later cache starts without any.
        if (--s_instances == 0)
            s_folders.clear();
    }

    T* Load(const char* name) // null: it cannot be had
    {
        if (name == nullptr)
            return nullptr;
        // A name that is known already costs neither a search of the folders nor a load.
        if (Entry* entry = Find(name)) {
            ++entry->uses;
            return entry->object;
        }

        const std::string path = Resolve(name);
        i32 result = result::k_Ok;
        T* object = Make<T>(&result, path.c_str());
        if (object == nullptr)
            return nullptr;
        // A failed object is not entered, so the next Load of the name tries again.
        if (object->LoadResource() != result::k_Ok) {
            delete object;
            return nullptr;
        }
        // Kept under the name asked for and under the resolved path, with the caller as its first
        // use.
        m_entries.push_back({ object, name, HashResourceName(name), path, HashResourceName(path.c_str()), 1 });
        return object;
    }

    void Release(T* object)
    {
        // Only the pointer is compared, without touching the object; one that is not in the cache
        // is ignored.
        const auto found = std::ranges::find(m_entries, object, &Entry::object);
        if (found != m_entries.end())
            GiveBack(&*found);
    }

    void ReleaseByName(const char* name)
    {
        if (name != nullptr)
            GiveBack(Find(name));
    }

    // Folders are shared by all caches of the class. A closing backslash is dropped.
    static i32 AddSearchPath(std::string_view folder)
    {
        if (folder.empty() || folder.size() > 260)
            return result::k_Missing;
        s_folders.emplace_back(WithoutBackslash(folder));
        return result::k_Ok;
    }

    static void RemoveSearchPath(std::string_view folder)
    {
        // Takes out one entry only: a folder added twice is still searched after one removal.
        const auto found = std::find(s_folders.begin(), s_folders.end(), WithoutBackslash(folder));
        if (found != s_folders.end())
            s_folders.erase(found);
    }

    // The file in the first folder that has it, else the name itself.
    static std::string Resolve(std::string_view name)
    {
        // A name with a colon or with two leading backslashes is a full path and skips the
        // folders.
        const bool absolute = name.find(':') != name.npos || name.starts_with("\\\\");
        if (!absolute) {
            // The order of adding decides: a file in an earlier folder hides one of the same name
            // in a later folder.
            for (const std::string& folder : s_folders) {
                std::string path = folder + '\\' + std::string(name);
                if (plat::Current().GetFiles().Exists(path))
                    return path;
            }
        }
        return std::string(name);
    }

    template <class Do> void ForEach(Do&& act)
    {
        // The callback must not load or release in this cache, as that changes the vector under
        // the loop.
        for (const Entry& entry : m_entries)
            act(*entry.object);
    }

    u32 GetCount() const { return static_cast<u32>(m_entries.size()); }

private:
    // A pointer to an entry holds only until the next one is added or erased, since the vector
    // moves its elements.
    struct Entry
    {
        T* object;
        std::string name;
        i32 nameHash;
        std::string path;
        i32 pathHash;
        u32 uses;
    };

    static std::string_view WithoutBackslash(std::string_view folder)
    {
        return folder.ends_with('\\') ? folder.substr(0, folder.size() - 1) : folder;
    }

    Entry* Find(std::string_view name)
    {
        const i32 hash = HashResourceName(std::string(name).c_str());
        for (Entry& entry : m_entries) {
            // With the folder "pics", "logo.bmp" is stored with the path "pics\logo.bmp", and
            // either text finds it later. The hashes spare most string comparisons; the texts
            // decide, as different names can share a hash.
            if ((entry.nameHash == hash && entry.name == name) || (entry.pathHash == hash && entry.path == name))
                return &entry;
        }
        return nullptr;
    }

    void GiveBack(Entry* entry)
    {
        if (entry != nullptr && --entry->uses == 0) {
            T* object = entry->object;
            // Erased before the delete, so the object's destructor never finds itself in the
            // cache. The pointer difference is the index, as a vector lies in one piece.
            m_entries.erase(m_entries.begin() + (entry - m_entries.data()));
            delete object;
        }
    }

    std::vector<Entry> m_entries; // oldest first

    inline static std::vector<std::string> s_folders;
    inline static u32 s_instances = 0;
    inline static const RunReset k_Reset { [] {
        s_folders.clear();
        s_instances = 0;
    } };
};
