// Values between the keywords of a data file. The cursor is the text that is left; each reader moves it on.
#pragma once

#include "core/base/types.h"

#include <string>
#include <string_view>

// A quoted text or a bare word, cut to capacity - 1 characters. The cursor passes the whole value; a "}" that ends it
// is left for the caller.
std::string ReadTextValue(std::string_view& cursor, std::size_t capacity = std::string::npos);

// In place: white space is skipped, line ends included. When no number follows, value and cursor stay as they are.
// Integers may be written 26, 0x1A or 032.
bool ReadInt(std::string_view& cursor, i32* value);
bool ReadFloat(std::string_view& cursor, f32* value);

// A value on a line of its own: everything up to it is skipped, and so is what follows it on the line.
bool ReadLineInt(std::string_view& cursor, i32* value);
bool ReadLineFloat(std::string_view& cursor, f32* value);
