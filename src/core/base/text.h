// Small questions about texts. Texts are bytes: only the letters A to Z have two cases.
#pragma once

#include "core/base/types.h"

#include <cstdarg>
#include <cstring>
#include <span>
#include <string>
#include <string_view>

bool IsBlank(char c); // blank, tab, line ends, form feed
std::string_view SkipBlanks(std::string_view text);
std::string_view TrimBlanks(std::string_view text); // at both ends
std::string_view TakeWord(std::string_view* text);  // skips blanks, then takes all up to the next one

bool EqualsNoCase(std::string_view a, std::string_view b);
bool StartsWithNoCase(std::string_view text, std::string_view start);
std::string ToUpper(std::string_view text);
std::string ToLower(std::string_view text);

// As atoi reads it: blanks, a sign, digits; 0 without digits. Numbers beyond 32 bits give the nearest one.
i32 ParseInt(std::string_view text);

// Paths part their names with '\' or '/'.
std::string_view GetFileName(std::string_view path);
std::string_view GetFolder(std::string_view path);        // with its last '\', empty without one
std::string_view GetFileExtension(std::string_view path); // after the last '.' of the file name, empty without one

i32 HashResourceName(const char* name); // 0 without a name

// For whoever writes or sends it.
inline std::span<const u8> AsBytes(std::string_view text)
{
    return { reinterpret_cast<const u8*>(text.data()), text.size() };
}

std::string FormatText(const char* format, ...) __attribute__((format(printf, 1, 2)));
std::string FormatTextV(const char* format, std::va_list arguments) __attribute__((format(printf, 1, 0)));

// Texts in records of a fixed size. One that has no NUL ends with its field; one that is too long is cut.
template <std::size_t N> std::string GetField(const char (&field)[N])
{
    return { field, strnlen(field, N) };
}

template <std::size_t N> void SetField(char (&field)[N], std::string_view text)
{
    std::memset(field, 0, N);
    text.copy(field, N - 1);
}
