/*
 * Keeps the list of chassis with their variants and gives each chassis a value from a file,
 * matched by place alone. The values have to be loaded before the entries are added, because
 * loading empties the list and an entry takes its value at the moment it is added. Variants go to
 * the entry at the end, so they are added right after it. Searches run from the front and give the
 * first match.
 */
#include "net/gear_catalog.h"

#include "core/base/byte_reader.h"
#include "core/base/run_reset.h"

#include <algorithm>

GearCatalog g_GearCatalog;

static const RunReset k_Reset { [] { g_GearCatalog.Free(); } };

static constexpr std::size_t k_LongestName = 63;

// The test for a negative index comes before the cast, so the -1 of a failed search gives null.
// The pointer leads into the vector and is void once items are added or cleared.
template <class T> static const T* GetAt(const std::vector<T>& items, i32 index)
{
    return index >= 0 && static_cast<std::size_t>(index) < items.size() ? &items[index] : nullptr;
}

template <class T, class Value, class Member> static i32 FindIn(const std::vector<T>& items, Value value, Member member)
{
    const auto it = std::ranges::find(items, value, member);
    return it != items.end() ? static_cast<i32>(it - items.begin()) : -1;
}

const GearCatalogVariant* GearCatalogEntry::GetVariant(i32 index) const
{
    return GetAt(variants, index);
}

// A block is a u32 length with that many bytes behind it.
static std::span<const u8> ReadBlock(ByteReader& reader)
{
    return reader.ReadBytes(reader.ReadU32());
}

void GearCatalog::LoadValues()
{
    Free();
    if (const auto file = plat::Current().GetFiles().Read("MSTRGEAR.BIN"))
        ReadValues(*file);
}

// Two lists of blocks; those of the second one begin with a value.
void GearCatalog::ReadValues(std::span<const u8> file)
{
    ByteReader reader(file);
    reader.ReadU32();
    const u32 size = reader.ReadU32();
    // A stated size beyond the end of the file is cut to what is left.
    ByteReader data(reader.ReadBytes(std::min<std::size_t>(size, reader.GetLeft())));
    // The test for failure ends the loop early when the count promises more blocks than the data
    // holds; a damaged count could otherwise mean billions of rounds.
    for (u32 left = data.ReadU32(); left > 0 && !data.HasFailed(); --left)
        ReadBlock(data);

    m_values.clear();
    for (u32 left = data.ReadU32(); left > 0; --left) {
        const std::span<const u8> block = ReadBlock(data);
        // Tested between reading and storing, so a block that could not be read adds no value.
        // Those read before it stay.
        if (data.HasFailed())
            break;
        m_values.push_back(ByteReader(block).ReadU32());
    }
}

void GearCatalog::Free()
{
    m_entries.clear();
    m_values.clear();
}

void GearCatalog::AddEntry(std::string_view chassisName)
{
    const std::string name(chassisName.substr(0, k_LongestName));
    // The place that the new entry would take picks its value: with the values 10 and 20, the
    // first entry gets 10, the second 20 and a third 0.
    const u32 value = m_entries.size() < m_values.size() ? m_values[m_entries.size()] : 0;
    const auto isSame = [&](const GearCatalogEntry& entry) { return entry.value == value && entry.name == name; };
    if (std::ranges::none_of(m_entries, isSame))
        m_entries.push_back({ name, value, {} });
}

void GearCatalog::AddVariant(std::string_view name, u8 flag)
{
    if (m_entries.empty())
        return;
    std::vector<GearCatalogVariant>& variants = m_entries.back().variants;
    name = name.substr(0, k_LongestName);
    const auto it = std::ranges::find(variants, name, &GearCatalogVariant::name);
    // A known name only gets the new flag, so the indices of the variants do not shift.
    if (it != variants.end())
        it->flag = flag;
    else
        variants.push_back({ std::string(name), flag });
}

const GearCatalogEntry* GearCatalog::GetEntry(i32 index) const
{
    return GetAt(m_entries, index);
}

i32 GearCatalog::FindByName(std::string_view name) const
{
    return FindIn(m_entries, name, &GearCatalogEntry::name);
}

// Entries beyond the loaded values share the value 0, so a search for 0 gives the first of them.
i32 GearCatalog::FindByValue(u32 value) const
{
    return FindIn(m_entries, value, &GearCatalogEntry::value);
}

i32 GearCatalog::FindVariant(i32 index, std::string_view name) const
{
    const GearCatalogEntry* const entry = GetEntry(index);
    // An index of -1 from a failed search for the entry comes out as -1 again.
    return entry != nullptr ? FindIn(entry->variants, name, &GearCatalogVariant::name) : -1;
}
