// Pairs from a text of "key = value" lines. The shell's list of folders for each kind of file is one.
#pragma once

#include "core/base/heap_string.h"
#include "core/base/list.h"

#include <string_view>

struct KeyValue
{
    HeapString key;
    HeapString value;
};

class KeyValueList : public ozu_List<KeyValue>
{
public:
    // Appends a pair for each line that begins with a letter or digit; others are comments. A value ends at the first
    // blank. 1 when there is no text.
    i32 Load(const char* text, u32 length);

    // The value of the first such key, letter case counting; an empty text without one.
    HeapString Lookup(std::string_view key) const;
};
