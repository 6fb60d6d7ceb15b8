/*
 * Reads three kinds of rating tables and answers lookups in them: multipliers by their position in
 * a range, the bounds of a range, and texts by id. Each Read gives ReadTableImage one function for
 * a text and one for a binary image, and both fill the same members. In the multiplier table the
 * bounds have to come before the values, because SetRange sizes the array that the values go into.
 */
#include "gamedata/rating_tables.h"

#include "gamedata/data_image.h"
#include "gamedata/keywords.h"
#include "gamedata/text_values.h"

#include <algorithm>
#include <optional>

namespace {

constexpr i32 k_BadBounds = 2;
constexpr i32 k_BytesLeft = 3;
// Limits what a damaged file can make the table allocate. It is 64 bits wide because the distance
// between two i32 bounds may not fit an i32.
constexpr i64 k_MostRatings = 65536;
constexpr i32 k_MostEntries = 65536;
constexpr std::size_t k_TextCapacity = 1025;

// The braces keep the numbers of keyword::k_Close and keyword::k_Open, which the parsers compare
// with; zero is left for the end.
constexpr KeywordEntry k_MultiplierKeywords[] = { { "}", 1 }, { "{", 2 }, { "lower", 3 }, { "upper", 4 }, { ",", 5 } };
enum { k_MultiplierLower = 3, k_MultiplierUpper, k_Comma };

// No braces are looked for here, so 1 and 2 are free for the bounds.
constexpr KeywordEntry k_RatingRangeKeywords[] = { { "lower", 1 }, { "upper", 2 } };
enum { k_RangeLower = 1, k_RangeUpper };

constexpr KeywordEntry k_RatingDescKeywords[] = { { "{", 2 }, { "}", 1 } };

} // namespace

i32 RangeMultiplierTable::Read(std::span<const u8> image)
{
    const auto readValues = [this](ByteReader& reader) {
        const i32 lower = reader.ReadI32();
        const i32 upper = reader.ReadI32();
        // The image holds no count of values: the bounds tell how many follow, so this must run
        // before the loop.
        SetRange(lower, upper);
        for (f32& value : m_values)
            value = reader.ReadF32();
    };
    return ReadTableImage(
        image, k_BytesLeft, [this](std::string_view text) { return ParseText(text); }, readValues);
}

i32 RangeMultiplierTable::ParseText(std::string_view text)
{
    i32 result = 0;
    std::optional<i32> lower, upper;
    while (const i32 token = NextKeyword(k_MultiplierKeywords, text)) {
        if (token == k_MultiplierLower) {
            // The emplace marks the bound as given, which tells a lower bound of 0 from a missing
            // one.
            ReadLineInt(text, &lower.emplace());
        } else if (token == k_MultiplierUpper) {
            ReadLineInt(text, &upper.emplace());
        } else if (token == keyword::k_Open) {
            if (lower && upper) {
                SetRange(*lower, *upper);
                ParseValues(text);
            } else {
                // Stays set even if a later block can be read. A text without any block gives 0
                // and leaves the values as they are.
                result = k_BadBounds;
            }
        }
    }
    return result;
}

void RangeMultiplierTable::ParseValues(std::string_view& text)
{
    std::size_t next = 0;
    // Begins as if a comma had been read, because none stands before the first value. With room
    // for three, "1.0, 1.5" fills two and leaves the third at 0; values beyond the range are
    // ignored.
    for (i32 token = k_Comma; token != keyword::k_End; token = NextInBlock(k_MultiplierKeywords, text)) {
        if (token == k_Comma && next < m_values.size())
            ReadFloat(text, &m_values[next++]);
    }
}

// Bounds of 2 and 5 make four values, all 0 until they are read; 3 and 3, or 5 and 2, make none.
void RangeMultiplierTable::SetRange(i32 lower, i32 upper)
{
    // The rules count a single rating as none.
    const i64 count = lower < upper ? i64 { upper } - lower + 1 : 0;
    m_lower = lower;
    m_values.assign(static_cast<std::size_t>(std::min(count, k_MostRatings)), 0.0f);
}

f32 RangeMultiplierTable::At(i32 rating) const
{
    // With a lower bound of -2, rating 1 has index 3. Widened before the subtraction, which could
    // overflow an i32.
    const i64 index = i64 { rating } - m_lower;
    return index >= 0 && index < std::ssize(m_values) ? m_values[static_cast<std::size_t>(index)] : 0.0f;
}

i32 RangeRatingTable::Read(std::span<const u8> image)
{
    const auto readBounds = [this](ByteReader& reader) {
        lower = reader.ReadI32();
        upper = reader.ReadI32();
    };
    return ReadTableImage(
        image, k_BytesLeft, [this](std::string_view text) { return ParseText(text); }, readBounds);
}

i32 RangeRatingTable::ParseText(std::string_view text)
{
    bool hasLower = false, hasUpper = false;
    while (const i32 token = NextKeyword(k_RatingRangeKeywords, text)) {
        // There are just two keywords, so what is not the lower bound is the upper. A repeated one
        // replaces the earlier number.
        ReadInt(text, token == k_RangeLower ? &lower : &upper);
        (token == k_RangeLower ? hasLower : hasUpper) = true;
    }
    // Equal bounds pass as a range of one rating, while RangeMultiplierTable makes no values for
    // them.
    return hasLower && hasUpper && lower <= upper ? 0 : k_BadBounds;
}

i32 RatingDescTable::Read(std::span<const u8> image)
{
    return ReadTableImage(
        image, k_BytesLeft, [this](std::string_view text) { ParseText(text); },
        [this](ByteReader& reader) { ReadEntries(reader); });
}

void RatingDescTable::ParseText(std::string_view text)
{
    i32 count = 0;
    ReadInt(text, &count);
    // The announced count fixes the size: further blocks are read and dropped, and missing ones
    // stay as empty entries with id 0.
    m_entries.assign(static_cast<std::size_t>(std::clamp(count, 0, k_MostEntries)), {});

    std::size_t next = 0;
    while (const i32 token = NextKeyword(k_RatingDescKeywords, text)) {
        if (token != keyword::k_Open)
            continue;
        RatingDescEntry entry;
        ReadInt(text, &entry.id);
        entry.listText = ReadTextValue(text, k_TextCapacity);
        entry.secondText = ReadTextValue(text, k_TextCapacity);
        entry.notes = ReadTextValue(text, k_TextCapacity);
        if (next < m_entries.size())
            m_entries[next++] = std::move(entry);
    }
}

void RatingDescTable::ReadEntries(ByteReader& reader)
{
    // An id and three texts, at four bytes or more apiece, give ReadCount the least that an entry
    // can take up.
    constexpr std::size_t k_SmallestEntry = 4 * sizeof(u32);
    m_entries.clear();
    for (u32 count = reader.ReadCount(k_SmallestEntry, k_MostEntries); count > 0; --count) {
        RatingDescEntry entry;
        entry.id = reader.ReadI32();
        entry.listText = reader.ReadString();
        entry.secondText = reader.ReadString();
        entry.notes = reader.ReadString();
        m_entries.push_back(std::move(entry));
    }
}

const RatingDescEntry* RatingDescTable::Find(i32 rating) const
{
    // Takes the first entry with that id. The pointer leads into the vector and is void once the
    // table is read again.
    const auto found = std::ranges::find(m_entries, rating, &RatingDescEntry::id);
    return found != m_entries.end() ? &*found : nullptr;
}
