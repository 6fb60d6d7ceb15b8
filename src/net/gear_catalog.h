// The machines that players of network games may bring. Each has a value by which other players know it.
#pragma once

#include "core/base/types.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

struct GearCatalogVariant
{
    std::string name;
    u8 flag = 0;
};

struct GearCatalogEntry
{
    const GearCatalogVariant* GetVariant(i32 index) const; // null: there is none

    std::string name; // of the chassis
    u32 value = 0;
    std::vector<GearCatalogVariant> variants;
};

// Names are found only as they are written. Indices are -1 and pointers null for what is not there.
class GearCatalog
{
public:
    void LoadValues(); // from "MSTRGEAR.BIN"; the entries go
    void ReadValues(std::span<const u8> file);
    void Free();

    // In the order of their values. One that is there already stays as it is.
    void AddEntry(std::string_view chassisName);
    void AddVariant(std::string_view name, u8 flag); // to the last entry
    void DeleteEntries() { m_entries.clear(); }

    std::span<const GearCatalogEntry> GetEntries() const { return m_entries; }
    const GearCatalogEntry* GetEntry(i32 index) const;
    i32 FindByName(std::string_view name) const;
    i32 FindByValue(u32 value) const;
    i32 FindVariant(i32 index, std::string_view name) const;

private:
    std::vector<GearCatalogEntry> m_entries;
    std::vector<u32> m_values; // by place; those beyond are 0
};

extern GearCatalog g_GearCatalog; // empty while the multiplayer front end is closed
