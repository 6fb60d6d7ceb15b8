/*
 * Holds the perks and flaws in an array whose index is their id, filled from a text or a binary
 * image. An entry whose id is still -1 counts as absent. The list functions translate between ids
 * and rows by stepping over what IsListed refuses.
 */
#include "gamedata/perk_flaw_inventory.h"

#include "core/base/text.h"
#include "gamedata/data_image.h"
#include "gamedata/text_values.h"

i32 PerkFlawInventory::Read(std::span<const u8> image)
{
    if (image.empty())
        return 1;
    const i32 result = ReadTableImage(
        image, 0, [this](std::string_view text) { ParseText(text); },
        [this](ByteReader& reader) { ReadEntries(reader); });
    // Any failure of ReadTableImage becomes 2, since 1 is kept for an empty image.
    return result == 0 ? 0 : 2;
}

void PerkFlawInventory::ParseText(std::string_view text)
{
    // A closing brace ends the text, even one inside a description.
    while (const i32 token = NextInBlock(k_PerkFlawKeywords, text)) {
        if (token == keyword::k_Open)
            continue;
        // The text does not state ids: the keyword's place among the tokens gives it.
        const i32 id = token - k_FirstPerkFlawToken;
        PerkFlawEntry& entry = m_entries[static_cast<std::size_t>(id)];
        entry.id = id;
        entry.name = ReadTextValue(text, 32);
        entry.listText = ReadTextValue(text, 32);
        entry.ratingBits = ParseInt(ReadTextValue(text, 32));
        entry.description = ReadTextValue(text);
    }
}

void PerkFlawInventory::ReadEntries(ByteReader& reader)
{
    while (reader.GetLeft() >= sizeof(i32)) {
        PerkFlawEntry entry;
        entry.id = reader.ReadI32();
        entry.name = reader.ReadString();
        entry.listText = reader.ReadString();
        entry.ratingBits = reader.ReadI32();
        entry.description = reader.ReadString();
        // An unknown id is dropped only after its texts were read, so the next entry still starts
        // in the right place.
        if (entry.id >= 0 && entry.id < k_PerkFlawCount)
            m_entries[static_cast<std::size_t>(entry.id)] = entry;
    }
}

const PerkFlawEntry* PerkFlawInventory::Find(i32 id) const
{
    if (id < 0 || id >= k_PerkFlawCount)
        return nullptr;
    const PerkFlawEntry& entry = m_entries[static_cast<std::size_t>(id)];
    return entry.id == id ? &entry : nullptr;
}

i32 PerkFlawInventory::GetListedId(i32 first, i32 n) const
{
    for (i32 id = first; id < k_PerkFlawCount; ++id) {
        // n goes down only at listed ids, so 0 means the first of them.
        if (IsListed(id) && n-- == 0)
            return id;
    }
    return -1;
}

i32 PerkFlawInventory::CountListed(i32 first, i32 last) const
{
    if (last < first)
        return 0;
    // Starts as if all ids were listed, then takes off the others, last included. From 10 to 18
    // with only 16 unlisted, 8 - 1 gives row 7.
    i32 count = last - first;
    for (i32 id = first; id <= last; ++id)
        count -= IsListed(id) ? 0 : 1;
    return count;
}
