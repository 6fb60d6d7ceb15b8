/*
 * Cuts, compares, converts and formats byte texts, deciding blanks and letter case without the
 * locale. What is cut off comes back as a view into the caller's text and lives no longer than
 * that; changed case and formatted texts are new strings.
 */
#include "core/base/text.h"

#include <algorithm>
#include <charconv>
#include <cstdio>

static char LowerLetter(char c)
{
    return c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c;
}

static char UpperLetter(char c)
{
    return c >= 'a' && c <= 'z' ? static_cast<char>(c - 'a' + 'A') : c;
}

bool IsBlank(char c)
{
    return c == ' ' || (c >= '\t' && c <= '\r');
}

std::string_view SkipBlanks(std::string_view text)
{
    return { std::ranges::find_if_not(text, IsBlank), text.end() };
}

std::string_view TrimBlanks(std::string_view text)
{
    text = SkipBlanks(text);
    while (!text.empty() && IsBlank(text.back()))
        text.remove_suffix(1);
    return text;
}

std::string_view TakeWord(std::string_view* text)
{
    const std::string_view rest = SkipBlanks(*text);
    // From "  ab cd" this takes "ab" and leaves " cd". When only blanks are left, both the word
    // and the rest are empty.
    const std::string_view word(rest.begin(), std::ranges::find_if(rest, IsBlank));
    *text = rest.substr(word.size());
    return word;
}

bool EqualsNoCase(std::string_view a, std::string_view b)
{
    return std::ranges::equal(a, b, {}, LowerLetter, LowerLetter);
}

bool StartsWithNoCase(std::string_view text, std::string_view start)
{
    // substr stops at the end of a shorter text, and the unequal lengths then give false. An empty
    // start fits every text.
    return EqualsNoCase(text.substr(0, start.size()), start);
}

std::string ToUpper(std::string_view text)
{
    std::string upper(text);
    std::ranges::transform(upper, upper.begin(), UpperLetter);
    return upper;
}

std::string ToLower(std::string_view text)
{
    std::string lower(text);
    std::ranges::transform(lower, lower.begin(), LowerLetter);
    return lower;
}

i32 ParseInt(std::string_view text)
{
    text = SkipBlanks(text);
    const bool negative = text.starts_with('-');
    if (negative || text.starts_with('+'))
        text.remove_prefix(1);
    u32 value = 0;
    // Without digits value stays 0. It also stays untouched when the number is too large for u32,
    // so the error has to be tested beside the limit: 3000000000 fails only the second test,
    // 99999999999 only the first.
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    const u32 most = negative ? 0x80000000 : 0x7FFFFFFF;
    if (error == std::errc::result_out_of_range || value > most)
        value = most;
    // Negated as unsigned, so that 0x80000000 becomes the lowest i32 without signed overflow.
    return static_cast<i32>(negative ? 0 - value : value);
}

std::string_view GetFileName(std::string_view path)
{
    // Without a separator npos + 1 wraps to 0, and the whole path is the name.
    return path.substr(path.find_last_of("\\/") + 1);
}

std::string_view GetFolder(std::string_view path)
{
    return path.substr(0, path.find_last_of("\\/") + 1);
}

std::string_view GetFileExtension(std::string_view path)
{
    const std::string_view name = GetFileName(path);
    // Searched in the name alone, so a dot in a folder does not count.
    const std::size_t dot = name.rfind('.');
    return dot != name.npos ? name.substr(dot + 1) : std::string_view();
}

std::string FormatText(const char* format, ...)
{
    std::va_list arguments;
    va_start(arguments, format);
    std::string text = FormatTextV(format, arguments);
    va_end(arguments);
    return text;
}

std::string FormatTextV(const char* format, std::va_list arguments)
{
    std::va_list again;
    // The measuring pass uses up arguments, so the writing pass needs its own copy.
    va_copy(again, arguments);
    const int length = std::vsnprintf(nullptr, 0, format, arguments);
    std::string text(static_cast<std::size_t>(std::max(length, 0)), '\0');
    // The extra byte is the string's own terminator. A failed measurement, with a negative length,
    // leaves an empty text.
    std::vsnprintf(text.data(), text.size() + 1, format, again);
    va_end(again);
    return text;
}

i32 HashResourceName(const char* name)
{
    if (name == nullptr)
        return 0;

    u32 hash = 0;
    // The first byte weighs as much as the name is long, the last one 1: "ab" gives 2 * 4 + 1 * 7
    // = 15. Bytes from 0x80 up enter as negative numbers, and the sum wraps at 32 bits.
    for (u32 weight = static_cast<u32>(std::strlen(name)); weight != 0; --weight, ++name)
        hash += weight * static_cast<u32>(static_cast<i8>(*name) ^ 0x65);
    return static_cast<i32>(hash);
}
