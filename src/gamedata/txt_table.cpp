/*
 * Keeps an ordered list of keyed texts and moves it between memory and files, in a text or a
 * binary form. Loading opens the envelope and hands the body to the parser for its format, which
 * appends to m_entries; each writer produces the layout its parser reads. Adding and removing
 * entries set m_changed, and a successful save clears it.
 */
#include "gamedata/txt_table.h"

#include "core/base/byte_reader.h"
#include "core/base/byte_writer.h"
#include "core/base/shared_list.h"
#include "core/base/text.h"
#include "gamedata/game_files.h"
#include "gamedata/keywords.h"
#include "gamedata/text_values.h"

#include <algorithm>
#include <charconv>

static constexpr i32 k_EntryToken = 4;
static constexpr KeywordEntry k_TxtTableKeywords[]
    = { { "}", keyword::k_Close }, { "{", keyword::k_Open }, { ":", 3 }, { "+", k_EntryToken } };

// 2 when there is no envelope, 1 when a binary body is cut short or too long. Entries read before
// the failure stay in the table.
i32 TxtTable::LoadTxtTable(std::span<const u8> image)
{
    const auto envelope = OpenEnvelope(image);
    if (!envelope)
        return 2;
    if (envelope->format == BodyFormat::Binary)
        return ParseBinary(envelope->body) ? 0 : 1;
    ParseText(envelope->GetText());
    return 0;
}

static void ReadTableId(std::string_view& text, u32* id)
{
    std::string_view number = SkipBlanks(text);
    // from_chars takes no 0x prefix, so it is removed first; 0X0000001F gives 31.
    if (StartsWithNoCase(number, "0x"))
        number.remove_prefix(2);
    const auto [end, error] = std::from_chars(number.data(), number.data() + number.size(), *id, 16);
    if (error != std::errc::invalid_argument)
        text.remove_prefix(static_cast<std::size_t>(end - text.data()));
}

void TxtTable::ParseText(std::string_view text)
{
    text.remove_suffix(text.empty() ? 0 : 1); // a line end
    ReadTableId(text, &id);
    while (const i32 token = NextKeyword(k_TxtTableKeywords, text)) {
        if (token != k_EntryToken)
            continue;
        TxtEntry entry;
        entry.key = ReadTextValue(text);
        entry.text = ReadTextValue(text);
        // The mark has to be read before it is erased: "~Hello" becomes a locked "Hello".
        entry.locked = entry.text.starts_with('~');
        entry.text.erase(0, entry.locked ? 1 : 0);
        m_entries.push_back(entry);
    }
}

bool TxtTable::ParseBinary(std::span<const u8> body)
{
    ByteReader reader(body);
    id = reader.ReadU32();
    for (u32 count = reader.ReadU32(); count > 0; --count) {
        TxtEntry entry;
        entry.key = reader.ReadString();
        entry.locked = reader.ReadU8() == 1;
        entry.text = reader.ReadString();
        // Checked for each entry, so a count larger than the body ends the loop at the first
        // failed read.
        if (reader.HasFailed())
            return false;
        m_entries.push_back(entry);
    }
    return !reader.HasFailed() && reader.GetLeft() == 0;
}

i32 TxtTable::SaveTxtTable(GameFiles& files, std::string_view name, BodyFormat format)
{
    const std::vector<u8> body = format == BodyFormat::Text ? WriteText() : WriteBinary();
    if (!files.Save(name, "TXT", WrapBody(format, body)))
        return 2;
    m_changed = false;
    return 0;
}

void TxtTable::Follow(const TxtTable& now, const std::function<bool(const TxtEntry& entry)>& hasFile)
{
    // The higher id wins: 5 and 7 give 7. Entries are then matched by key alone, whatever their
    // text.
    id = std::max(id, now.id);
    FollowFiles(
        &m_entries, now.m_entries, hasFile, [](const TxtEntry& a, const TxtEntry& b) { return a.key == b.key; });
}

std::vector<u8> TxtTable::WriteText() const
{
    ByteWriter body;
    body.WriteText(FormatText("0X%08X\n\n{\n", id));
    for (const TxtEntry& entry : m_entries)
        body.WriteText("\t+ \"" + entry.key + "\"\t\"" + (entry.locked ? "~" : "") + entry.text + "\"\n");
    // ParseText drops the last byte, so that must be a line end and not the brace.
    body.WriteText("}\n\n");
    return body.Take();
}

std::vector<u8> TxtTable::WriteBinary() const
{
    ByteWriter body;
    body.WriteU32(id);
    body.WriteU32(GetCount());
    for (const TxtEntry& entry : m_entries) {
        body.WriteString(entry.key);
        // Written as 1 or 0; ParseBinary takes only 1 for locked.
        body.WriteU8(entry.locked);
        body.WriteString(entry.text);
    }
    return body.Take();
}

const TxtEntry* TxtTable::FindTxtEntry(std::string_view key) const
{
    // Where a key occurs twice the first entry is found. Adding or removing entries can leave the
    // returned pointer stale.
    const auto found = std::ranges::find(m_entries, key, &TxtEntry::key);
    return found != m_entries.end() ? &*found : nullptr;
}

const TxtEntry* TxtTable::At(i32 position) const
{
    return position >= 0 && static_cast<u32>(position) < GetCount() ? &m_entries[static_cast<u32>(position)] : nullptr;
}

i32 TxtTable::IndexOf(std::string_view key) const
{
    const TxtEntry* entry = FindTxtEntry(key);
    // The entries lie in one block, so the distance from the first is the position.
    return entry != nullptr ? static_cast<i32>(entry - m_entries.data()) : -1;
}

void TxtTable::AddTxtEntry(std::string_view key, std::string_view text, bool locked)
{
    // An existing key is not looked for: a second entry goes to the end, and lookups still find
    // the first.
    m_entries.push_back({ std::string(key), std::string(text), locked });
    m_changed = true;
}

i32 TxtTable::RemoveTxtEntry(std::string_view key)
{
    const auto found = std::ranges::find(m_entries, key, &TxtEntry::key);
    if (found == m_entries.end())
        return 3;
    // Later entries move up by one, so positions taken from IndexOf before no longer fit them.
    m_entries.erase(found);
    m_changed = true;
    return 0;
}
