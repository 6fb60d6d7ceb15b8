// How far the rules let a vehicle go: movement points, maneuverability and armor.
#pragma once

#include "gamedata/keywords.h"

#include <array>
#include <span>
#include <vector>

class ByteReader;

enum class MovementType { Walker, Ground, Hover, Naval, Submarine };
inline constexpr std::size_t k_MovementTypeCount = 5;

struct MaxMpRow
{
    i32 lower_size = 0;
    i32 upper_size = 0;
    i32 maximum_mp = 0;
};

// The most movement points for each size (MAXMPTBL).
class MaxMpTable
{
public:
    i32 Read(std::span<const u8> image); // 0; 1 without a known format, 2 with bytes left over

    i32 GetMaxMp(MovementType type, i32 size) const; // by the first row that covers the size, 0 without one

private:
    void ParseText(std::string_view text);
    void ReadRows(ByteReader& reader);

    std::array<std::vector<MaxMpRow>, k_MovementTypeCount> m_rows;
};

struct ManeuverRow
{
    i32 lower = 0;
    i32 upper = 0;
};

// Between which ratings a vehicle maneuvers (MNVRTABL).
class ManeuverTable
{
public:
    i32 Read(std::span<const u8> image); // as MaxMpTable

    const ManeuverRow& Get(MovementType type) const { return m_rows[static_cast<std::size_t>(type)]; }

private:
    void ParseText(std::string_view text);

    std::array<ManeuverRow, k_MovementTypeCount> m_rows;
};

// The best armor of each kind of vehicle (ARMORTBL).
class ArmorTable
{
public:
    i32 Read(std::span<const u8> image); // as MaxMpTable

    i32 GetMaxRating(i32 vehicleType) const; // 0 when the file has none: a ranger needs at least 1

private:
    void ParseText(std::string_view text);

    std::array<i32, k_VehicleTypeCount> m_ratings {};
};
