// The weapons that vehicles can carry, by category, with the places where they fit (WPINVTRY).
#pragma once

#include "gamedata/keywords.h"

#include <optional>
#include <span>
#include <string>
#include <vector>

class ByteReader;

struct WeaponMount
{
    i32 vehicleType = -1;
    u16 hardpoints = 0; // bit 0 is HP1, bit 8 GRE
    std::string modelName;
    i32 modelIndex = -1; // counted from 1 in the inventory's model names
};

// Each search gives the first match, or null.
class WeaponList : public std::vector<WeaponMount>
{
public:
    const WeaponMount* FindById(i32 vehicleType) const;
    const WeaponMount* FindByIdAndFlags(i32 vehicleType, u32 hardpoints) const; // one hardpoint of these is enough
    const WeaponMount* FindByName(const char* modelName) const;
    u32 GetHardpoints(i32 vehicleType) const; // of all its mounts for vehicles of this kind
};

struct WeaponInventoryEntry
{
    i32 weaponClass = 0; // keyword of k_GearFileKeywords
    i32 subClass = -1;   // which switch of a network game's rules allows it, -1 always
    i32 weapon = -1;
    bool ammoless = false;
    std::string shortName;
    std::string name;
    std::string pictureName;
    std::string description;
    i32 defaultLoads = 0;
    i32 maximumLoads = 0;
    i32 roundsPerLoad = 0;
    WeaponList mounts;
};

struct WeaponCategory
{
    i32 id = -1; // 0 projectile, 1 energy, 2 indirect, 3 missile
    std::string name;
    std::vector<WeaponInventoryEntry> entries;

    const WeaponInventoryEntry* FindEntry(i32 weapon) const;
    const WeaponInventoryEntry* FindEntryByName(const char* name) const; // its short name or its name
};

class WeaponInventory
{
public:
    i32 Read(std::span<const u8> image); // 0; 1 with bytes left over, 2 without a known format

    const std::vector<WeaponCategory>& GetCategories() const { return m_categories; }
    const WeaponCategory* FindCategory(i32 id) const;
    const WeaponInventoryEntry* FindWeapon(i32 weapon) const;
    i32 FindModelIndex(std::string_view name) const; // counted from 1, -1 without one

private:
    void ParseText(std::string_view text);
    void ParseCategory(std::string_view& text, i32* id);
    void ParseEntry(std::string_view& text, WeaponCategory* category);
    void ParseMounts(std::string_view& text, WeaponInventoryEntry* entry);
    void ParseBinary(ByteReader& reader);
    WeaponInventoryEntry ReadEntry(ByteReader& reader) const;

    std::optional<u32> m_identifier;
    std::vector<std::string> m_modelNames;
    std::vector<WeaponCategory> m_categories;
};
