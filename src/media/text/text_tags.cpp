/*
 * Cuts tags off the front of a text and carries them out on a style. TakeTextTag only splits a tag
 * into letter, end mark and value; ApplyTextTag judges the value and changes one field, or puts
 * the usual one back. The value is a view into the caller's characters, so these must live until
 * the tag is applied.
 */
#include "media/text/text_tags.h"

#include "core/base/text.h"

#include <algorithm>
#include <charconv>

static constexpr std::size_t k_MostTypeface = 259;
static constexpr i32 k_MostPoints = 128;

std::optional<TextTag> TakeTextTag(std::string_view* text)
{
    if (!text->starts_with('<'))
        return std::nullopt;
    const std::size_t end = text->find('>');
    std::string_view inside = text->substr(1, end != text->npos ? end - 1 : 0);
    // Without a '>' the inside stays empty, so the caller gets a tag with no letter, and
    // ApplyTextTag answers that with false.
    text->remove_prefix(end != text->npos ? end + 1 : text->size());

    TextTag tag;
    tag.isEnd = inside.starts_with('/');
    if (tag.isEnd)
        inside.remove_prefix(1);
    if (inside.empty())
        return tag;
    tag.letter = ToUpper(inside.substr(0, 1)).front();
    // Only a colon right behind the letter starts a value: "P:16" gives P and "16", but "Bold:1"
    // gives B without a value, which changes nothing.
    if (inside.substr(1).starts_with(':'))
        tag.value = inside.substr(2);
    return tag;
}

// Reading ends at the first character that does not belong to the number, so "255,0,0" gives 255.
// Nothing comes back for an empty text or a number beyond the range of i32.
static std::optional<i32> ReadNumber(std::string_view text)
{
    text = SkipBlanks(text);
    i32 number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() ? std::optional(number) : std::nullopt;
}

// Each part counts modulo 256; one that is missing stays as it was.
static u32 ReadColour(std::string_view text, u32 colour)
{
    // Red is the lowest byte: ",128" applied to 0x0000FF keeps the red and gives 0x0080FF.
    for (u32 shift = 0; shift < 24; shift += 8) {
        if (const std::optional<i32> part = ReadNumber(text))
            colour = (colour & ~(0xFFu << shift)) | (static_cast<u32>(*part) & 0xFF) << shift;
        // Without a comma all that is left goes. On an empty text size() - 1 wraps round to the
        // largest value and the + 1 brings it back to 0, so nothing is removed.
        text.remove_prefix(std::min(text.find(','), text.size() - 1) + 1);
    }
    return colour;
}

// A typeface must not name a file elsewhere, nor more fields of a font's key.
static bool IsFileName(std::string_view name)
{
    const auto isControl = [](char c) { return static_cast<u8>(c) < ' '; };
    return !name.empty() && name.find("..") == name.npos && name.find_first_of("/\\:|") == name.npos
        && std::ranges::none_of(name, isControl);
}

bool ApplyTextTag(const TextTag& tag, const ozu_TextBase::Style& usual, ozu_TextBase::Style* style)
{
    const auto set
        = [&](auto ozu_TextBase::Style::*field, auto value) { style->*field = tag.isEnd ? usual.*field : value; };
    const std::optional<i32> number = ReadNumber(tag.value);
    const bool isUsable = tag.isEnd || number;
    const i32 value = number.value_or(0);

    switch (tag.letter) {
    case 'B':
        if (isUsable)
            set(&ozu_TextBase::Style::bold, value != 0);
        return true;
    case 'I':
        if (isUsable)
            set(&ozu_TextBase::Style::italic, value != 0);
        return true;
    case 'U':
        if (isUsable)
            set(&ozu_TextBase::Style::underline, value);
        return true;
    case 'S':
        if (isUsable)
            set(&ozu_TextBase::Style::shadow, value != 0);
        return true;
    case 'P':
        // A missing number counts as 0 here and so falls out of the range by itself.
        if (tag.isEnd || (value >= 1 && value <= k_MostPoints))
            set(&ozu_TextBase::Style::fontSize, static_cast<u32>(value));
        return true;
    case 'T':
        if (tag.isEnd || IsFileName(tag.value))
            set(&ozu_TextBase::Style::fontName, std::string(tag.value.substr(0, k_MostTypeface)));
        return true;
    case 'C': set(&ozu_TextBase::Style::colour, ReadColour(tag.value, style->colour)); return true;
    case 'H': set(&ozu_TextBase::Style::shadowColour, ReadColour(tag.value, style->shadowColour)); return true;
    default: return false;
    }
}
