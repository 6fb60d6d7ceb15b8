// Texts that the program asks for by number, read from the attributes string0, string1, ... of a layout block.
#pragma once

#include "core/base/object.h"

#include <optional>
#include <string>
#include <vector>

class ldl_DataBlock;

class ozu_StringTable : public ozu_Base
{
public:
    static constexpr i32 k_MaxCount = 65536;

    ozu_StringTable(i32* result, const char* block);
    ozu_StringTable(i32* result, i32 count); // of empty slots

    i32 GetCount() const { return static_cast<i32>(m_strings.size()); }
    const char* GetString(i32 index) const; // null: no such slot, or nothing in it
    i32 SetString(i32 index, const char* text);

private:
    i32 Init(i32 count);
    i32 InitFromLdl(const char* name);

    std::vector<std::optional<std::string>> m_strings;
};

std::vector<std::string> ReadStrings(const char* block); // for who reads them once; empty: the layout has none
