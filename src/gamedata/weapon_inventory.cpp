/*
 * Loads the weapons from a text or a binary image and finds them by number or name. Categories
 * hold entries, entries hold mounts, and mounts refer to the list of model names, which therefore
 * has to be read first. In a text, ParseText, ParseCategory, ParseEntry and ParseMounts call one
 * another in that order and share one view, so each must leave it where its caller goes on.
 * Lookups give the first match or null; their pointers lead into the vectors, and another Read may
 * make them invalid.
 */
#include "gamedata/weapon_inventory.h"

#include "core/base/byte_reader.h"
#include "core/base/text.h"
#include "core/base/text_scanner.h"
#include "gamedata/data_image.h"
#include "gamedata/text_values.h"

#include <algorithm>

namespace {

// Bounds the list before it is allocated, as its length comes from the file.
constexpr u32 k_MostModelNames = 65536;
constexpr std::size_t k_NameCapacity = 64;

// clang-format off
constexpr KeywordEntry k_WeaponInventoryKeywords[] = {
    { "}", 1 }, { "{", 2 }, { "*", 3 }, { ":", 4 }, { "+", 5 },
    { "projectile", 6 }, { "energy", 7 }, { "indirect", 8 }, { "missile", 9 },
    { "sub_handtohand", 10 }, { "sub_projectile", 11 }, { "sub_energy", 12 }, { "sub_indirect", 13 },
    { "sub_rockets", 14 }, { "sub_guidedmissiles", 15 },
    { "gear", 16 }, { "smallgear", 17 }, { "largegear", 18 }, { "strider", 19 }, { "frame", 20 }, { "mount", 21 },
    { "wheel", 22 }, { "hover", 23 }, { "vtol", 24 },
    { "ammoless", 25 },
};
// clang-format on
enum { k_Category = 3, k_Entry = 5, k_Projectile = 6, k_HandToHand = 10, k_Gear = 16, k_Ammoless = 25 };

// The keyword's place among those from first up to end, or otherwise.
i32 GetPlace(i32 token, i32 first, i32 end, i32 otherwise)
{
    // For sub-classes, from 10 up to 16, "sub_energy" with 12 gives 2, while "energy" with 7 gives
    // otherwise.
    return token >= first && token < end ? token - first : otherwise;
}

std::string ReadName(std::string_view& text)
{
    return ReadTextValue(text, k_NameCapacity);
}

// The pointer is const when the list is, which lets ParseCategory get a category that it can add
// to.
template <class List, class Matches> auto* FindFirst(List& list, Matches matches)
{
    const auto found = std::ranges::find_if(list, matches);
    return found != list.end() ? &*found : nullptr;
}

} // namespace

const WeaponMount* WeaponList::FindById(i32 vehicleType) const
{
    return FindFirst(*this, [&](const WeaponMount& mount) { return mount.vehicleType == vehicleType; });
}

const WeaponMount* WeaponList::FindByIdAndFlags(i32 vehicleType, u32 hardpoints) const
{
    return FindFirst(*this, [&](const WeaponMount& mount) {
        // One common bit is enough: a mask of 6 finds a mount with 4. A mask of 0 finds nothing.
        return mount.vehicleType == vehicleType && (mount.hardpoints & hardpoints) != 0;
    });
}

const WeaponMount* WeaponList::FindByName(const char* modelName) const
{
    // The null test has to come first, because comparing a string with a null pointer is
    // undefined.
    return FindFirst(
        *this, [&](const WeaponMount& mount) { return modelName != nullptr && mount.modelName == modelName; });
}

u32 WeaponList::GetHardpoints(i32 vehicleType) const
{
    u32 hardpoints = 0;
    // Joins the bits of all mounts of this type: 1 and 4 give 5. Without such a mount the result
    // is 0.
    for (const WeaponMount& mount : *this)
        hardpoints |= mount.vehicleType == vehicleType ? mount.hardpoints : 0u;
    return hardpoints;
}

const WeaponInventoryEntry* WeaponCategory::FindEntry(i32 weapon) const
{
    return FindFirst(entries, [&](const WeaponInventoryEntry& entry) { return entry.weapon == weapon; });
}

const WeaponInventoryEntry* WeaponCategory::FindEntryByName(const char* text) const
{
    return FindFirst(entries, [&](const WeaponInventoryEntry& entry) {
        // Either name will do, in the same letter case.
        return text != nullptr && (entry.shortName == text || entry.name == text);
    });
}

const WeaponCategory* WeaponInventory::FindCategory(i32 id) const
{
    return FindFirst(m_categories, [&](const WeaponCategory& category) { return category.id == id; });
}

const WeaponInventoryEntry* WeaponInventory::FindWeapon(i32 weapon) const
{
    for (const WeaponCategory& category : m_categories) {
        if (const WeaponInventoryEntry* entry = category.FindEntry(weapon))
            return entry;
    }
    return nullptr;
}

i32 WeaponInventory::FindModelIndex(std::string_view name) const
{
    const auto found = std::ranges::find(m_modelNames, name);
    // Counted from 1, as in binary files: the first name gives 1, a missing one -1.
    return found != m_modelNames.end() ? static_cast<i32>(found - m_modelNames.begin()) + 1 : -1;
}

i32 WeaponInventory::Read(std::span<const u8> image)
{
    return ReadImage(
        image, [this](std::string_view text) { ParseText(text); }, [this](ByteReader& reader) { ParseBinary(reader); });
}

void WeaponInventory::ParseText(std::string_view text)
{
    // Only the first file has an identifier: a second one adds to it.
    if (!m_identifier)
        ScanLine(&text, "%X", &m_identifier.emplace());

    // A later text starts right here, since the identifier line is read only while there is none.
    u32 modelCount = 0;
    ScanLine(&text, "%u", &modelCount);
    m_modelNames.assign(std::min(modelCount, k_MostModelNames), {});
    for (std::string& name : m_modelNames)
        name = ReadName(text);

    // Lives across the categories: one whose keyword is not known takes the number of the one
    // before it, or -1 at the start.
    i32 id = -1;
    while (const i32 token = NextInBlock(k_WeaponInventoryKeywords, text)) {
        if (token == k_Category)
            ParseCategory(text, &id);
    }
}

void WeaponInventory::ParseCategory(std::string_view& text, i32* id)
{
    *id = GetPlace(NextKeyword(k_WeaponInventoryKeywords, text), k_Projectile, k_HandToHand, *id);
    // A category that is already there is extended and keeps its name.
    auto* category = FindFirst(m_categories, [&](const WeaponCategory& other) { return other.id == *id; });
    if (category == nullptr)
        category = &m_categories.emplace_back(WeaponCategory { *id, ReadName(text), {} });

    // The pointer stays valid during the loop, because ParseEntry adds to this category's entries
    // and never to m_categories.
    while (const i32 token = NextInBlock(k_WeaponInventoryKeywords, text)) {
        if (token == k_Entry)
            ParseEntry(text, category);
    }
}

void WeaponInventory::ParseEntry(std::string_view& text, WeaponCategory* category)
{
    WeaponInventoryEntry entry;
    entry.weaponClass = NextKeyword(k_GearFileKeywords, text);
    entry.subClass = GetPlace(NextKeyword(k_WeaponInventoryKeywords, text), k_HandToHand, k_Gear, -1);
    entry.weapon = NextKeyword(k_WeaponTokens, text) - k_FirstWeaponToken;
    // The first entry for a weapon in this category stays. The repeated one is skipped up to the
    // next closing brace, which keeps its mounts from being read as part of the category.
    if (category->FindEntry(entry.weapon) != nullptr) {
        while (NextInBlock(k_WeaponInventoryKeywords, text)) { }
        return;
    }

    entry.shortName = ReadName(text);
    entry.name = ReadName(text);
    entry.pictureName = ReadName(text);
    i32 mountCount = 0; // the lines themselves tell
    // Read only to get past it; ParseMounts goes on to the closing brace whatever the number says.
    ReadInt(text, &mountCount);
    entry.defaultLoads = ParseInt(ReadName(text));
    entry.maximumLoads = ParseInt(ReadName(text));
    entry.roundsPerLoad = ParseInt(ReadName(text));
    ParseMounts(text, &entry);
    // Follows the mounts' closing brace in the text, so it can be read only after ParseMounts.
    entry.description = ReadTextValue(text);
    category->entries.push_back(std::move(entry));
}

void WeaponInventory::ParseMounts(std::string_view& text, WeaponInventoryEntry* entry)
{
    while (const i32 token = NextInBlock(k_WeaponInventoryKeywords, text)) {
        // Must be tested before the vehicle types: 25 is above k_Gear as well and would otherwise
        // become a mount for type 9.
        if (token == k_Ammoless) {
            entry->ammoless = true;
        } else if (token >= k_Gear) {
            WeaponMount mount;
            // "gear" gives 0, "strider" with 19 gives 3.
            mount.vehicleType = token - k_Gear;
            mount.modelName = ReadName(text);
            // The mark has to go before the lookup below, which compares whole names. Only one is
            // removed.
            if (mount.modelName.starts_with('~'))
                mount.modelName.erase(0, 1);
            mount.modelIndex = FindModelIndex(mount.modelName);
            u32 hardpoints = 0;
            ScanLine(&text, "%X", &hardpoints);
            mount.hardpoints = static_cast<u16>(hardpoints);
            entry->mounts.push_back(std::move(mount));
        }
    }
}

void WeaponInventory::ParseBinary(ByteReader& reader)
{
    m_identifier = reader.ReadU32();
    m_modelNames.assign(reader.ReadCount(sizeof(u32), k_MostModelNames), {});
    for (std::string& name : m_modelNames)
        name = reader.ReadString();

    // The counts come from the image, so the loops also stop when the reader fails; a huge count
    // in a short image ends at the first read that finds no data.
    for (u32 categories = reader.ReadU32(); categories > 0 && !reader.HasFailed(); --categories) {
        WeaponCategory category;
        category.id = reader.ReadI32();
        category.name = reader.ReadString();
        for (u32 entries = reader.ReadU32(); entries > 0 && !reader.HasFailed(); --entries)
            category.entries.push_back(ReadEntry(reader));
        m_categories.push_back(std::move(category));
    }
}

WeaponInventoryEntry WeaponInventory::ReadEntry(ByteReader& reader) const
{
    WeaponInventoryEntry entry;
    entry.weaponClass = reader.ReadI32();
    entry.subClass = reader.ReadI32();
    entry.weapon = reader.ReadI32();
    entry.ammoless = reader.ReadU32() != 0;
    entry.shortName = reader.ReadString();
    entry.name = reader.ReadString();
    entry.pictureName = reader.ReadString();
    entry.description = reader.ReadString();
    // The number of mounts comes before the loads, the mounts themselves after them, so it is kept
    // until the loop.
    i32 mounts = reader.ReadI32();
    entry.defaultLoads = reader.ReadI32();
    entry.maximumLoads = reader.ReadI32();
    entry.roundsPerLoad = reader.ReadI32();
    for (; mounts > 0 && !reader.HasFailed(); --mounts) {
        WeaponMount mount;
        mount.vehicleType = reader.ReadI32();
        mount.hardpoints = reader.ReadU16();
        const i32 model = reader.ReadI32();
        // Model numbers start at 1, so 1 means m_modelNames[0]. With a number outside the list the
        // mount is still added, but without a model name and with its default index.
        if (model >= 1 && static_cast<std::size_t>(model) <= m_modelNames.size()) {
            mount.modelIndex = model;
            mount.modelName = m_modelNames[static_cast<std::size_t>(model) - 1];
        }
        entry.mounts.push_back(std::move(mount));
    }
    return entry;
}
