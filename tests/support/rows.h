#pragma once

#include "controls/list_box.h"

#include <string>
#include <vector>

// What stands in the rows of a list.
inline std::vector<std::string> GetRowTexts(const ozu_ListBox& list)
{
    std::vector<std::string> texts;
    for (i32 row = 0; row < list.GetRowCount(); ++row)
        texts.emplace_back(list.GetItem(row)->GetText());
    return texts;
}
