/*
 * Takes characters, lines and fields off the front of a text by shortening the caller's view. The
 * two scanning functions copy their line or field into a string first, because vsscanf needs a
 * terminated text and must not read on into what follows.
 */
#include "core/base/text_scanner.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>

static bool IsAtEnd(std::string_view cursor)
{
    return cursor.empty() || cursor.front() == '\0';
}

// Codes count as signed here, so the upper half of the character set lies below the blank.
static void SkipCodesUpTo(std::string_view* cursor, signed char most)
{
    while (!IsAtEnd(*cursor) && static_cast<signed char>(cursor->front()) <= most)
        cursor->remove_prefix(1);
}

template <class Stop> static std::string TakeUntil(std::string_view* cursor, Stop isStop)
{
    const auto end = std::ranges::find_if(*cursor, [&](char c) { return c == '\0' || isStop(c); });
    std::string field(cursor->begin(), end);
    cursor->remove_prefix(field.size());
    return field;
}

char ReadChar(std::string_view* cursor)
{
    if (IsAtEnd(*cursor))
        return '\0';
    const char c = cursor->front();
    cursor->remove_prefix(1);
    return c;
}

std::string ReadTextLine(std::string_view* cursor, std::size_t most)
{
    std::string line;
    while (!IsAtEnd(*cursor) && line.size() < most) {
        const char c = ReadChar(cursor);
        // A dropped carriage return does not count towards the limit, while the line feed does.
        if (c != '\r')
            line += c;
        if (c == '\n')
            break;
    }
    return line;
}

i32 ScanLine(std::string_view* cursor, const char* format, ...)
{
    // Line feeds go too, so empty lines are passed over, as is the line feed that the call before
    // left.
    SkipCodesUpTo(cursor, ' ');
    const std::string line = TakeUntil(cursor, [](char c) { return c == '\n'; });

    std::va_list outputs;
    va_start(outputs, format);
    const i32 filled = std::vsscanf(line.c_str(), format, outputs);
    va_end(outputs);
    // vsscanf gives a negative number when the text ends before the first field; callers see 0.
    return std::max(filled, 0);
}

i32 ScanField(std::string_view* cursor, i32 stop, const char* format, ...)
{
    const bool digits = stop == k_StopAfterDigits;
    SkipCodesUpTo(cursor, digits ? ' ' : ' ' - 1);
    // With k_StopAfterDigits "12,7" gives the field "12" and leaves "7", the comma being passed
    // below.
    const std::string field
        = TakeUntil(cursor, [&](char c) { return digits ? c < '0' || c > '9' : c == static_cast<char>(stop); });
    ReadChar(cursor);

    std::va_list outputs;
    va_start(outputs, format);
    const i32 filled = std::vsscanf(field.c_str(), format, outputs);
    va_end(outputs);
    return std::max(filled, 0);
}
