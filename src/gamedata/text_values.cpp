/*
 * Reads words, quoted texts and numbers from the front of a string view and shortens the view by
 * what was used. Calls therefore have to follow the order of the values in the text. The line
 * readers first cut out one line and then run the plain number readers on it.
 */
#include "gamedata/text_values.h"

#include "core/base/text.h"

#include <cctype>
#include <charconv>

namespace {

// Skips what a line value is written behind: blanks, control characters and bytes beyond ASCII. Returns the rest of the
// line and leaves the cursor at its end.
std::string_view TakeLine(std::string_view& cursor)
{
    // As signed char, bytes from 0x80 up are negative and so are skipped like blanks. A zero byte
    // ends the text and stops the loop.
    while (!cursor.empty() && cursor.front() != '\0' && static_cast<signed char>(cursor.front()) <= ' ')
        cursor.remove_prefix(1);
    const std::string_view line = cursor.substr(0, cursor.find_first_of(std::string_view("\n\0", 2)));
    cursor.remove_prefix(line.size());
    return line;
}

std::string TakeQuoted(std::string_view& cursor)
{
    std::string value;
    // A closing brace or a zero byte ends the text too, so a missing quote cannot swallow the
    // blocks that follow.
    while (!cursor.empty() && cursor.front() != '\0' && cursor.front() != '}') {
        const char c = cursor.front();
        cursor.remove_prefix(1);
        if (c == '"')
            break;
        const bool control = static_cast<unsigned char>(c) < ' ' && c != '\n' && c != '\t' && c != '\b';
        if (!control)
            value += c;
    }
    return value;
}

std::string TakeBareWord(std::string_view& cursor)
{
    std::size_t length = 0;
    while (length < cursor.size() && cursor[length] != '\0' && !IsBlank(cursor[length]))
        ++length;
    // ReadTextValue has seen a letter, digit or minus in front, so length is at least 1 here.
    if (cursor[length - 1] == '}')
        --length;
    std::string value(cursor.substr(0, length));
    cursor.remove_prefix(length);
    return value;
}

} // namespace

std::string ReadTextValue(std::string_view& cursor, std::size_t capacity)
{
    cursor = SkipBlanks(cursor);
    if (cursor.empty() || cursor.front() == '\0')
        return {};

    std::string value;
    if (cursor.front() == '"') {
        cursor.remove_prefix(1);
        value = TakeQuoted(cursor);
    } else if (std::isalnum(static_cast<unsigned char>(cursor.front())) || cursor.front() == '-') {
        value = TakeBareWord(cursor);
    }
    // Capacity must be at least 1. With 8, a text of ten characters keeps seven.
    if (value.size() >= capacity)
        value.resize(capacity - 1);
    return value;
}

bool ReadInt(std::string_view& cursor, i32* value)
{
    std::string_view text = SkipBlanks(cursor);
    const bool negative = text.starts_with('-');
    if (negative || text.starts_with('+'))
        text.remove_prefix(1);

    int base = 10;
    if (text.size() > 2 && text[0] == '0' && (text[1] | 0x20) == 'x'
        && std::isxdigit(static_cast<unsigned char>(text[2]))) {
        base = 16;
        text.remove_prefix(2);
    } else if (text.starts_with('0')) {
        base = 8;
    }

    // Flag words use all 32 bits: 0xFFFFFFFF is a value, not an overflow.
    u64 magnitude = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), magnitude, base);
    if (error == std::errc::invalid_argument)
        return false;
    // Only a number beyond 64 bits gets here; smaller ones keep their low 32 bits.
    if (error == std::errc::result_out_of_range)
        magnitude = 0x7FFFFFFF;
    *value = static_cast<i32>(static_cast<u32>(negative ? 0 - magnitude : magnitude));
    // end points into the same text as cursor, so the distance includes blanks, sign and 0x.
    cursor.remove_prefix(static_cast<std::size_t>(end - cursor.data()));
    return true;
}

bool ReadFloat(std::string_view& cursor, f32* value)
{
    std::string_view text = SkipBlanks(cursor);
    if (text.starts_with('+'))
        text.remove_prefix(1);
    f32 number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error == std::errc::invalid_argument)
        return false;
    // A number out of range is passed over, but value keeps what it had.
    if (error == std::errc())
        *value = number;
    cursor.remove_prefix(static_cast<std::size_t>(end - cursor.data()));
    return true;
}

bool ReadLineInt(std::string_view& cursor, i32* value)
{
    // The line is gone from cursor even when it holds no number and the result is false.
    std::string_view line = TakeLine(cursor);
    return ReadInt(line, value);
}

bool ReadLineFloat(std::string_view& cursor, f32* value)
{
    std::string_view line = TakeLine(cursor);
    return ReadFloat(line, value);
}
