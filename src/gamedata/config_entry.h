// Who flies what: the rows of the squad, of its candidates and of both sides in instant action.
#pragma once

#include "core/base/types.h"

#include <string>
#include <string_view>
#include <vector>

enum class EntryState : i32 { Unused = -1, InUse = 0, Out = 2 };

struct ConfigEntry
{
    std::string name;
    std::string chassisName;
    std::string chassisFile; // what the game calls the chassis
    std::string variantName;
    std::string variantFile;
    i32 threat = 0;
    EntryState state = EntryState::Unused;
};

class ConfigEntryArray
{
public:
    void Resize(u32 count); // unused rows

    u32 GetCount() const { return static_cast<u32>(m_entries.size()); }
    // Null outside the array. One that was never sized gives an unused row that nobody keeps.
    ConfigEntry* At(i32 index);
    // The first of that name, letter case counting; null when there is none. Index may be null.
    ConfigEntry* FindByName(std::string_view name, i32* index, bool inUseOnly);
    i32 CountFree() const; // rows in use

    auto begin() { return m_entries.begin(); }
    auto end() { return m_entries.end(); }
    auto begin() const { return m_entries.begin(); }
    auto end() const { return m_entries.end(); }

private:
    std::vector<ConfigEntry> m_entries;
};
