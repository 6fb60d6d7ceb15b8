/*
 * Fills two tables with a row for each kind of vehicle: one holds the mounts, the other the texts
 * of the hardpoints. Each Read hands ReadTableImage two ways to fill the rows, one for text and
 * one for a binary form, and both end in the same m_rows. The text forms turn keyword tokens into
 * row and column numbers by subtracting the first token of their group. The lookups check their
 * indexes and answer with an empty span, null or -1 when these do not fit.
 */
#include "gamedata/hardpoint_tables.h"

#include "gamedata/data_image.h"
#include "gamedata/text_values.h"

#include <algorithm>

namespace {

constexpr i32 k_BytesLeft = 2;
// Caps the count that a text states, before memory is taken for it.
constexpr i32 k_MostMounts = 65536;
constexpr std::size_t k_TextCapacity = 65;

// clang-format off
constexpr KeywordEntry k_HardpointDescKeywords[] = {
    { "Gear", 1 }, { "SmallGear", 2 }, { "LargeGear", 3 }, { "Strider", 4 }, { "Frame", 5 }, { "Mount", 6 },
    { "Wheeled", 7 }, { "Hover", 8 }, { "Vtol", 9 }, { "FF", 10 }, { "T", 11 },
};
constexpr i32 k_FirstType = 1;
// Tokens less this give the values of Mount: FF is 10 - 10 = 0, T is 11 - 10 = 1.
constexpr i32 k_FirstMount = 10;

constexpr KeywordEntry k_VehicleTypeKeywords[] = {
    { "}", 1 }, { "{", 2 }, { "gear", 3 }, { "smallgear", 4 }, { "largegear", 5 }, { "strider", 6 }, { "frame", 7 },
    { "mount", 8 }, { "wheel", 9 }, { "hover", 10 }, { "vtol", 11 },
};
constexpr i32 k_FirstTextType = 3;
// clang-format on

bool IsVehicleType(i32 type)
{
    return type >= 0 && type < k_VehicleTypeCount;
}

bool IsHardpoint(i32 token)
{
    return token >= k_FirstHardpoint && token < k_FirstHardpoint + k_HardpointCount;
}

} // namespace

i32 HardpointDescTable::Read(std::span<const u8> image)
{
    const auto readRows = [this](ByteReader& reader) {
        for (std::vector<u32>& row : m_rows) {
            const u32 count = reader.ReadU32();
            // The count is held to what the remaining bytes can supply, so a damaged one cannot
            // ask for huge memory. 1000 stated with 40 bytes left gives 10 mounts.
            row.resize(std::min<std::size_t>(count, reader.GetLeft() / sizeof(u32)));
            for (u32& mount : row)
                mount = reader.ReadU32();
        }
    };
    return ReadTableImage(
        image, k_BytesLeft, [this](std::string_view text) { ParseText(text); }, readRows);
}

void HardpointDescTable::ParseText(std::string_view text)
{
    while (const i32 token = NextKeyword(k_HardpointDescKeywords, text)) {
        // A mount outside of a counted row has no place. In "Gear 1 FF T" the row takes FF, and T
        // is passed over here.
        if (token >= k_FirstMount)
            continue;
        // Stays 0 if no number is written to it, which empties the row.
        i32 count = 0;
        ReadInt(text, &count);
        std::vector<u32>& row = m_rows[static_cast<std::size_t>(token - k_FirstType)];
        row.resize(static_cast<std::size_t>(std::clamp(count, 0, k_MostMounts)));
        for (u32& mount : row)
            mount = static_cast<u32>(NextKeyword(k_HardpointDescKeywords, text) - k_FirstMount);
    }
}

std::span<const u32> HardpointDescTable::GetMounts(i32 vehicleType) const
{
    // The span looks into the row itself, so reading the table again can invalidate it.
    return IsVehicleType(vehicleType) ? m_rows[static_cast<std::size_t>(vehicleType)] : std::span<const u32>();
}

i32 HardpointTextTable::Read(std::span<const u8> image)
{
    const i32 result = ReadTableImage(
        image, 0, [this](std::string_view text) { ParseText(text); }, [this](ByteReader& reader) { ReadRows(reader); });
    // Each kind of failure is reported as 2.
    return result == 0 ? 0 : 2;
}

void HardpointTextTable::ParseText(std::string_view text)
{
    while (const i32 type = NextKeyword(k_VehicleTypeKeywords, text)) {
        if (type < k_FirstTextType)
            continue;
        Row& row = m_rows[static_cast<std::size_t>(type - k_FirstTextType)];
        while (const i32 token = NextInBlock(k_GearFileKeywords, text)) {
            // HP3 is 166 and goes to column 166 - 164 = 2. The opening brace and other words of
            // the gear files also arrive here and are ignored. A hardpoint given twice keeps its
            // last text.
            if (IsHardpoint(token))
                row[static_cast<std::size_t>(token - k_FirstHardpoint)] = ReadTextValue(text, k_TextCapacity);
        }
    }
}

void HardpointTextTable::ReadRows(ByteReader& reader)
{
    // A failed reader ends the loop early, so a damaged count does not keep it running.
    for (u32 count = reader.ReadU32(); count > 0 && !reader.HasFailed(); --count) {
        const i32 type = reader.ReadI32();
        // Takes the nine strings of an unknown kind. They have to be read all the same, or the
        // next row would start in the wrong place.
        Row dropped;
        for (std::optional<std::string>& column :
            IsVehicleType(type) ? m_rows[static_cast<std::size_t>(type)] : dropped) {
            std::string text = reader.ReadString();
            // An empty string leaves the column without a text, so that the lookup gives null and
            // not "".
            if (!text.empty())
                column = std::move(text);
        }
    }
}

const char* HardpointTextTable::GetHardpointText(i32 vehicleType, i32 hardpoint) const
{
    if (!IsVehicleType(vehicleType) || !IsHardpoint(hardpoint))
        return nullptr;
    const auto& text
        = m_rows[static_cast<std::size_t>(vehicleType)][static_cast<std::size_t>(hardpoint - k_FirstHardpoint)];
    return text ? text->c_str() : nullptr;
}

i32 HardpointTextTable::FindHardpointColumn(i32 vehicleType, const char* text) const
{
    if (!IsVehicleType(vehicleType) || text == nullptr)
        return -1;
    const Row& row = m_rows[static_cast<std::size_t>(vehicleType)];
    // A column without a text equals no string, not even an empty one. Of equal texts the first
    // column wins.
    const auto column = std::ranges::find(row, text);
    return column != row.end() ? k_FirstHardpoint + static_cast<i32>(column - row.begin()) : -1;
}
