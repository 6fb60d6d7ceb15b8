// Readers for the fields and lines of a text in memory. The cursor is what is left of the text; nothing passes its end
// or a NUL in it.
#pragma once

#include "core/base/types.h"

#include <string>
#include <string_view>

char ReadChar(std::string_view* cursor); // 0 at the end

// Up to the next line feed, which belongs to the line, or to the first most characters. Carriage returns are left out.
std::string ReadTextLine(std::string_view* cursor, std::size_t most);

// Skips blanks, control characters and bytes from 0x80 up, then scans the rest of the line as sscanf does. The cursor
// stays on the line feed. Returns the number of fields filled; a %s needs a width.
i32 ScanLine(std::string_view* cursor, const char* format, ...) __attribute__((format(scanf, 2, 3)));

// Skips control characters and bytes from 0x80 up, then scans what comes before the stop character and passes that too.
inline constexpr i32 k_StopAfterDigits = -1; // skips blanks, takes decimal digits and passes the character after them
i32 ScanField(std::string_view* cursor, i32 stop, const char* format, ...) __attribute__((format(scanf, 3, 4)));
