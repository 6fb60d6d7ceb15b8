// The project archive: many NAME.TYPE files packed into one data file (.prj) with an index (.map) beside it. Read-only,
// one at a time. A file may be there once more for a language, under its type and the language's letter.
#pragma once

#include "core/base/types.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct PrjItem
{
    std::string name;
    std::string type; // without the letter of a language
    std::vector<u8> bytes;
    u32 packedSize = 0;
};

using PrjInsert = void (*)(PrjItem item);

// False when one of the two files is missing or the index is damaged. The extension of path does not matter.
bool prj_Open(std::string_view path, PrjInsert insert, char language);
void prj_Close();

// Names and types in upper case. The language's own file comes first.
std::optional<std::vector<u8>> prj_Load(std::string_view name, std::string_view type);
std::optional<PrjItem> prj_ReadItem(u32 offset);
void prj_Preload(std::string_view type); // hands every file of the type to insert

std::string ChangeExtension(std::string_view path, std::string_view extension); // a path without one stays as it is
