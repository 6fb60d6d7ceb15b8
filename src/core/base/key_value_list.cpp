/*
 * Picks "key = value" pairs out of a text and finds them again by a linear search. Load appends to
 * what is there, so after several loads the earliest pair of a key still wins.
 */
#include "core/base/key_value_list.h"

#include "core/base/text.h"
#include "core/base/text_scanner.h"

#include <cctype>

i32 KeyValueList::Load(const char* text, u32 length)
{
    if (text == nullptr)
        return 1;

    std::string_view cursor(text, length);
    for (std::string line; !(line = ReadTextLine(&cursor, cursor.size())).empty();) {
        // The cast matters: isalnum is undefined for negative values, which plain char can give
        // for bytes above 127.
        if (!std::isalnum(static_cast<unsigned char>(line.front())))
            continue;
        std::string_view rest = line;
        const std::string_view key = TakeWord(&rest);
        rest = SkipBlanks(rest);
        if (!rest.starts_with('='))
            continue;
        rest.remove_prefix(1);
        // A key without a value adds no pair.
        if (const std::string_view value = TakeWord(&rest); !value.empty())
            AddTail({ key, value });
    }
    return 0;
}

HeapString KeyValueList::Lookup(std::string_view key) const
{
    for (const KeyValue& pair : *this) {
        if (pair.key.View() == key)
            return pair.value;
    }
    return "";
}
