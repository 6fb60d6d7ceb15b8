// Finds things by their name, in any letter case. The names are those that the things keep themselves.
#pragma once

#include <string_view>
#include <unordered_map>

struct NameHash
{
    std::size_t operator()(std::string_view name) const;
};

struct SameName
{
    bool operator()(std::string_view a, std::string_view b) const;
};

template <class T, class Same = SameName> class NameMap
{
public:
    T* Find(std::string_view name) const // null: there is none
    {
        const auto found = m_things.find(name);
        return found != m_things.end() ? found->second : nullptr;
    }
    void Add(std::string_view name, T* thing) { m_things.try_emplace(name, thing); } // the first of a name counts
    void Replace(std::string_view name, T* thing) { m_things.insert_or_assign(name, thing); }
    void Clear() { m_things.clear(); }

private:
    std::unordered_map<std::string_view, T*, NameHash, Same> m_things;
};
