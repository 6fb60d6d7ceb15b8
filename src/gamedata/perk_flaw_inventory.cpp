#include "gamedata/perk_flaw_inventory.h"

#include "core/base/byte_reader.h"
#include "core/base/envelope.h"
#include "gamedata/text_values.h"

#include <cstdlib>

i32 PerkFlawInventory::Read(std::span<const u8> image)
{
    if (image.empty())
        return 1;
    const auto envelope = OpenEnvelope(image);
    if (!envelope)
        return 2;
    if (envelope->format == BodyFormat::Text)
        ParseText(envelope->GetText());
    else
        ParseBinary(envelope->body);
    return 0;
}

void PerkFlawInventory::ParseText(std::string_view text)
{
    // A closing brace ends the text, even one inside a description.
    while (const i32 token = NextKeyword(k_PerkFlawKeywords, text)) {
        if (token == keyword::k_Close)
            return;
        if (token == keyword::k_Open)
            continue;
        const i32 id = token - k_FirstPerkFlawToken;
        PerkFlawEntry& entry = m_entries[static_cast<std::size_t>(id)];
        entry.id = id;
        entry.name = ReadTextValue(text, 32);
        entry.listText = ReadTextValue(text, 32);
        entry.ratingBits = std::atoi(ReadTextValue(text, 32).c_str());
        entry.description = ReadTextValue(text, text.size() + 1);
    }
}

void PerkFlawInventory::ParseBinary(std::span<const u8> body)
{
    ByteReader reader(body);
    while (reader.GetLeft() >= sizeof(i32)) {
        PerkFlawEntry entry;
        entry.id = reader.ReadI32();
        entry.name = reader.ReadString();
        entry.listText = reader.ReadString();
        entry.ratingBits = reader.ReadI32();
        entry.description = reader.ReadString();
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
        if (IsListed(id) && n-- == 0)
            return id;
    }
    return -1;
}

i32 PerkFlawInventory::CountListed(i32 first, i32 last) const
{
    if (last < first)
        return 0;
    i32 count = last - first;
    for (i32 id = first; id <= last; ++id)
        count -= IsListed(id) ? 0 : 1;
    return count;
}
