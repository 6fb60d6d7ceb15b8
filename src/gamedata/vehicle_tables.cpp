/*
 * Reads three rule tables, each from a text or a binary image, and looks up limits in them. Each
 * Read gives ReadTableImage one callback for either form. The text parsers turn a type's keyword
 * into an array index with FindType, so the type keywords must stand in the order of MovementType
 * or of the vehicle type numbers; binary images have the same order and no names. Movement points
 * have a list of rows for each type, the other two tables a single element.
 */
#include "gamedata/vehicle_tables.h"

#include "gamedata/data_image.h"
#include "gamedata/text_values.h"

#include <algorithm>

namespace {

// Handed to ReadTableImage as the result for an image with bytes left over.
constexpr i32 k_BytesLeft = 2;
// Limits what a text's entry_count can make ParseMaxMpRows allocate.
constexpr i32 k_MostRows = 65536;
constexpr i32 k_FirstType = 3; // keyword of the first kind of movement or of vehicle

// clang-format off
constexpr KeywordEntry k_MaxMpKeywords[] = {
    { "}", 1 }, { "{", 2 }, { "Walker", 3 }, { "Ground", 4 }, { "Hover", 5 }, { "Naval", 6 }, { "Submarine", 7 },
    { "entry_count", 8 }, { "lower_size", 9 }, { "upper_size", 10 }, { "maximum_mp", 11 },
};
// Counts on from 8, so the names must follow the order of the last four keywords above.
enum { k_EntryCount = 8, k_LowerSize, k_UpperSize, k_MaximumMp };

constexpr KeywordEntry k_ManeuverKeywords[] = {
    { "}", 1 }, { "{", 2 }, { "Walker", 3 }, { "Ground", 4 }, { "Hover", 5 }, { "Naval", 6 }, { "Submarine", 7 },
    { "lower", 8 }, { "upper", 9 },
};
enum { k_Lower = 8, k_Upper };

constexpr KeywordEntry k_ArmorKeywords[] = {
    { "}", 1 }, { "{", 2 }, { "Gear", 3 }, { "SmallGear", 4 }, { "LargeGear", 5 }, { "Strider", 6 }, { "Frame", 7 },
    { "Mount", 8 }, { "Wheeled", 9 }, { "Hover", 10 }, { "Vtol", 11 }, { "max_rating", 12 },
};
// clang-format on

// The element that a keyword names, null when it names no type.
template <class T, std::size_t Count> T* FindType(std::array<T, Count>& elements, i32 token)
{
    // "Naval" is 6 and gives index 3, MovementType::Naval. "}" gives -2 and "entry_count" gives 5,
    // both outside the five movement types, so they yield null.
    const i32 index = token - k_FirstType;
    return index >= 0 && static_cast<std::size_t>(index) < Count ? &elements[static_cast<std::size_t>(index)] : nullptr;
}

// Row is null when the table has no room for it.
void ParseMaxMpRow(std::string_view& text, MaxMpRow* row)
{
    // Even without a row the block is read to its closing brace; otherwise the caller would take
    // that brace for the end of the whole list.
    while (const i32 token = NextInBlock(k_MaxMpKeywords, text)) {
        if (row == nullptr)
            continue;
        if (token == k_LowerSize)
            ReadLineInt(text, &row->lower_size);
        else if (token == k_UpperSize)
            ReadLineInt(text, &row->upper_size);
        else if (token == k_MaximumMp)
            ReadLineInt(text, &row->maximum_mp);
    }
}

std::vector<MaxMpRow> ParseMaxMpRows(std::string_view& text)
{
    std::vector<MaxMpRow> rows;
    std::size_t next = 0;
    while (const i32 token = NextInBlock(k_MaxMpKeywords, text)) {
        if (token == k_EntryCount) {
            i32 count = 0;
            ReadLineInt(text, &count);
            // Rows are made here and only filled below: after a count of 2, a third row is read
            // but dropped, as is one that comes before any count. A negative count makes none.
            rows.assign(static_cast<std::size_t>(std::clamp(count, 0, k_MostRows)), {});
            next = 0;
        } else if (token == keyword::k_Open) {
            ParseMaxMpRow(text, next < rows.size() ? &rows[next] : nullptr);
            ++next;
        }
    }
    return rows;
}

void ParseManeuverRow(std::string_view& text, ManeuverRow* row)
{
    // The type's opening brace arrives here as a token and is ignored.
    while (const i32 token = NextInBlock(k_ManeuverKeywords, text)) {
        if (token == k_Lower)
            ReadLineInt(text, &row->lower);
        else if (token == k_Upper)
            ReadLineInt(text, &row->upper);
    }
}

} // namespace

i32 MaxMpTable::Read(std::span<const u8> image)
{
    return ReadTableImage(
        image, k_BytesLeft, [this](std::string_view text) { ParseText(text); },
        [this](ByteReader& reader) { ReadRows(reader); });
}

void MaxMpTable::ParseText(std::string_view text)
{
    while (const i32 token = NextKeyword(k_MaxMpKeywords, text)) {
        if (std::vector<MaxMpRow>* rows = FindType(m_rows, token)) {
            // Must be taken here, since ParseMaxMpRows regards an opening brace as the start of a
            // row.
            NextKeyword(k_MaxMpKeywords, text); // its brace
            *rows = ParseMaxMpRows(text);
        }
    }
}

void MaxMpTable::ReadRows(ByteReader& reader)
{
    for (std::vector<MaxMpRow>& rows : m_rows) {
        const u32 count = reader.ReadU32();
        if (count == 0)
            continue;
        // Allocates no more rows than the remaining bytes can fill: at 12 bytes a row, a count of
        // 5 with 30 bytes left makes 2.
        rows.resize(std::min<std::size_t>(count, reader.GetLeft() / sizeof(MaxMpRow)));
        for (MaxMpRow& row : rows)
            row = reader.Read<MaxMpRow>();
    }
}

i32 MaxMpTable::GetMaxMp(MovementType type, i32 size) const
{
    // Both bounds are included and the order of rows decides overlaps: with 1 to 5 before 5 to 9,
    // size 5 takes the first. The type is used as an index unchecked and must be one of the enum's
    // values.
    for (const MaxMpRow& row : m_rows[static_cast<std::size_t>(type)]) {
        if (row.lower_size <= size && size <= row.upper_size)
            return row.maximum_mp;
    }
    return 0;
}

i32 ManeuverTable::Read(std::span<const u8> image)
{
    return ReadTableImage(
        image, k_BytesLeft, [this](std::string_view text) { ParseText(text); },
        [this](ByteReader& reader) { m_rows = reader.Read<decltype(m_rows)>(); });
}

void ManeuverTable::ParseText(std::string_view text)
{
    // A type that the text leaves out keeps the values it had.
    while (const i32 token = NextKeyword(k_ManeuverKeywords, text)) {
        if (ManeuverRow* row = FindType(m_rows, token))
            ParseManeuverRow(text, row);
    }
}

i32 ArmorTable::Read(std::span<const u8> image)
{
    return ReadTableImage(
        image, k_BytesLeft, [this](std::string_view text) { ParseText(text); },
        [this](ByteReader& reader) { m_ratings = reader.Read<decltype(m_ratings)>(); });
}

void ArmorTable::ParseText(std::string_view text)
{
    while (const i32 token = NextKeyword(k_ArmorKeywords, text)) {
        if (i32* rating = FindType(m_ratings, token))
            ReadLineInt(text, rating);
    }
}

i32 ArmorTable::GetMaxRating(i32 vehicleType) const
{
    // A type outside the table gives 0, the same as one without a rating.
    return vehicleType >= 0 && vehicleType < k_VehicleTypeCount ? m_ratings[static_cast<std::size_t>(vehicleType)] : 0;
}
