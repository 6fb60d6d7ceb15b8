#include "controls/string_table.h"

#include "core/layout/layout.h"

#include <algorithm>

ozu_StringTable::ozu_StringTable(i32* result, const char* block)
{
    *result = InitFromLdl(block);
}

ozu_StringTable::ozu_StringTable(i32* result, i32 count)
{
    *result = Init(count);
}

i32 ozu_StringTable::Init(i32 count)
{
    if (count > k_MaxCount)
        return result::k_NoMemory;
    m_strings.resize(static_cast<std::size_t>(std::max(count, 0)));
    return result::k_Ok;
}

i32 ozu_StringTable::InitFromLdl(const char* name)
{
    const ldl_DataBlock* block = FindBlock(name);
    if (block == nullptr)
        return result::k_Failed;

    const auto read = [&](i32 index) { return block->GetString(("string" + std::to_string(index)).c_str()); };
    i32 found = 0;
    while (read(found) != nullptr)
        ++found;

    const i32 result = Init(block->GetInt("numstrings", found));
    for (i32 i = 0; i < GetCount(); ++i)
        SetString(i, read(i));
    return result;
}

const char* ozu_StringTable::GetString(i32 index) const
{
    if (index < 0 || index >= GetCount())
        return nullptr;
    const std::optional<std::string>& string = m_strings[static_cast<std::size_t>(index)];
    return string ? string->c_str() : nullptr;
}

i32 ozu_StringTable::SetString(i32 index, const char* text)
{
    if (index < 0 || index >= GetCount())
        return result::k_Missing;
    std::optional<std::string>& string = m_strings[static_cast<std::size_t>(index)];
    if (text != nullptr)
        string = text;
    else
        string.reset();
    return result::k_Ok;
}

std::vector<std::string> ReadStrings(const char* block)
{
    i32 result = result::k_Ok;
    const std::unique_ptr<ozu_StringTable> table(Make<ozu_StringTable>(&result, block));
    std::vector<std::string> strings;
    for (i32 i = 0; table != nullptr && i < table->GetCount(); ++i)
        strings.emplace_back(table->GetString(i) != nullptr ? table->GetString(i) : "");
    return strings;
}
