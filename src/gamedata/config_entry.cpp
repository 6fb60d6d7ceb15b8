/*
 * Holds the rows of a squad or candidate list and finds them by index or name.
 */
#include "gamedata/config_entry.h"

#include <algorithm>

void ConfigEntryArray::Resize(u32 count)
{
    // Replaces all rows, so earlier pointers into the array become invalid.
    m_entries = std::vector<ConfigEntry>(count);
}

ConfigEntry* ConfigEntryArray::At(i32 index)
{
    static ConfigEntry s_default;
    // The shared row is reset on each call, wiping what was written to it before.
    if (m_entries.empty())
        return &(s_default = {});
    return index >= 0 && static_cast<u32>(index) < GetCount() ? &m_entries[static_cast<u32>(index)] : nullptr;
}

ConfigEntry* ConfigEntryArray::FindByName(std::string_view name, i32* index, bool inUseOnly)
{
    const auto found = std::ranges::find_if(m_entries, [&](const ConfigEntry& entry) {
        // Without inUseOnly, rows that are Out match too.
        const bool counts = inUseOnly ? entry.state == EntryState::InUse : entry.state != EntryState::Unused;
        return counts && entry.name == name;
    });
    if (found == m_entries.end())
        return nullptr;
    if (index != nullptr)
        *index = static_cast<i32>(found - m_entries.begin());
    return &*found;
}

i32 ConfigEntryArray::CountFree() const
{
    return static_cast<i32>(std::ranges::count(m_entries, EntryState::InUse, &ConfigEntry::state));
}
