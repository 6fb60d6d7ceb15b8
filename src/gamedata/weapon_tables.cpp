/*
 * Fills two rule tables from images that are either text or binary, and looks up how much
 * ammunition fits. Each Read gives ReadTableImage one parser for either form, and both fill the
 * same m_rows. Weapon rows exist from the start, while the ammunition table takes its size from
 * the file, so SetSize has to run before cells are stored.
 */
#include "gamedata/weapon_tables.h"

#include "core/base/text.h"
#include "gamedata/data_image.h"
#include "gamedata/text_values.h"

#include <algorithm>
#include <optional>

namespace {

constexpr i32 k_CountsMissing = 2;
constexpr i32 k_BytesLeft = 3;
constexpr std::size_t k_ValueCapacity = 64;
constexpr i32 k_MostCells = 65536;

// clang-format off
constexpr KeywordEntry k_AmmoLoadKeywords[] = {
    { "}", 1 }, { "{", 2 }, { "*", 3 }, { ";", 4 }, { ":", 5 }, { "entry_count", 6 }, { "increase_count", 7 },
};
// These must match the numbers in k_AmmoLoadKeywords: k_EndOfRow is 4, the semicolon, and
// k_IncreaseCount is 7.
enum { k_Star = 3, k_EndOfRow, k_Colon, k_EntryCount, k_IncreaseCount };
// clang-format on

WeaponTableRow ReadWeaponRow(ByteReader& reader)
{
    WeaponTableRow row;
    row.id = reader.ReadI32();
    row.name = reader.ReadString();
    row.threat = reader.ReadI32();
    row.loadThreat = reader.ReadF32();
    row.size = reader.ReadI32();
    row.flags = reader.ReadU32();
    return row;
}

} // namespace

i32 WeaponTable::Read(std::span<const u8> image)
{
    return ReadTableImage(
        image, k_BytesLeft, [this](std::string_view text) { ParseText(text); },
        [this](ByteReader& reader) { ReadRows(reader); });
}

void WeaponTable::ParseText(std::string_view text)
{
    while (const i32 token = NextKeyword(k_WeaponTokens, text)) {
        if (token < k_FirstWeaponToken)
            continue;
        const i32 id = token - k_FirstWeaponToken;
        WeaponTableRow& row = m_rows.At(id);
        row.id = id;
        // A text gives no flags, so row.flags stays as it was.
        row.name = ReadTextValue(text, k_ValueCapacity);
        row.threat = ParseInt(ReadTextValue(text, k_ValueCapacity));
        const std::string loadThreat = ReadTextValue(text, k_ValueCapacity);
        std::string_view number = loadThreat;
        ReadFloat(number, &row.loadThreat);
        row.size = ParseInt(ReadTextValue(text, k_ValueCapacity));
    }
}

void WeaponTable::ReadRows(ByteReader& reader)
{
    for (WeaponTableRow& target : m_rows) {
        // Read into a row of its own first, so that an image that ends in the middle of it leaves
        // the target untouched.
        WeaponTableRow row = ReadWeaponRow(reader);
        if (reader.HasFailed())
            return;
        target = std::move(row);
    }
}

i32 AmmoLoadTable::Read(std::span<const u8> image)
{
    return ReadTableImage(
        image, k_BytesLeft, [this](std::string_view text) { return ParseText(text); },
        [this](ByteReader& reader) { ReadRows(reader); });
}

i32 AmmoLoadTable::ParseText(std::string_view text)
{
    i32 result = 0;
    std::optional<i32> rows, columns;
    while (const i32 token = NextKeyword(k_AmmoLoadKeywords, text)) {
        if (token == k_EntryCount) {
            ReadLineInt(text, &rows.emplace());
        } else if (token == k_IncreaseCount) {
            ReadLineInt(text, &columns.emplace());
        } else if (token == keyword::k_Open) {
            // Both counts must stand before the brace, or the block's cells are not stored and the
            // result stays 2.
            if (rows && columns) {
                SetSize(*rows, *columns);
                ParseCells(text);
            } else {
                result = k_CountsMissing;
            }
        }
    }
    return result;
}

void AmmoLoadTable::ParseCells(std::string_view& text)
{
    i32 row = 0, column = 0;
    while (const i32 token = NextInBlock(k_AmmoLoadKeywords, text)) {
        if (token == k_EndOfRow) {
            ++row;
            column = 0;
        } else if ((token == k_Colon || token == k_Star) && m_rows.Has(row) && m_rows.At(row).Has(column)) {
            // In : 5 * 6 ; the values go to columns 0 and 1, then the semicolon starts the next
            // row. Cells outside the counts are dropped.
            ReadInt(text, &m_rows.At(row).At(column));
            ++column;
        }
    }
}

void AmmoLoadTable::ReadRows(ByteReader& reader)
{
    const i32 rows = reader.ReadI32();
    const i32 columns = reader.ReadI32();
    SetSize(rows, columns);
    for (IdArray<i32>& row : m_rows) {
        for (i32& cell : row)
            cell = reader.ReadI32();
    }
    // A single row gets no cells from SetSize, but the image has them, and unskipped they would be
    // left over.
    if (rows == 1 && columns > 0)
        reader.Skip(static_cast<std::size_t>(columns) * sizeof(i32));
}

void AmmoLoadTable::SetSize(i32 rows, i32 columns)
{
    columns = std::clamp(columns, 0, k_MostCells);
    // The rules count a single row as none.
    const bool isEmpty = rows <= 1 || columns == 0;
    // With 100 columns, at most 65536 / 100 = 655 rows are made; isEmpty keeps the division from a
    // zero.
    m_rows.SetSize(isEmpty ? 0 : static_cast<u32>(std::min(rows, k_MostCells / columns)));
    for (IdArray<i32>& row : m_rows)
        row.SetSize(static_cast<u32>(columns));
}

i32 AmmoLoadTable::GetLoad(i32 capacity, i32 size) const
{
    if (capacity < size || size < 1 || m_rows.GetCount() == 0)
        return 0;
    // Capacity 10 and size 3 read row 2, column 7. Larger sizes and more room than the table has
    // use its last row or column.
    const IdArray<i32>& row = m_rows.At(std::min(size, static_cast<i32>(m_rows.GetCount())) - 1);
    return row.At(std::min(capacity - size, static_cast<i32>(row.GetCount()) - 1));
}
