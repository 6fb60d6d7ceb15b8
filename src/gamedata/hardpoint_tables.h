// Where each kind of vehicle carries weapons, and how these places are called.
#pragma once

#include "gamedata/keywords.h"

#include <array>
#include <optional>
#include <span>
#include <string>
#include <vector>

class ByteReader;

// The mounts of each kind of vehicle (HPDSCTBL).
class HardpointDescTable
{
public:
    enum Mount : u32 { FF, T };

    i32 Read(std::span<const u8> image); // 0; 1 without a known format, 2 with bytes left over

    std::span<const u32> GetMounts(i32 vehicleType) const;

private:
    void ParseText(std::string_view text);

    std::array<std::vector<u32>, k_VehicleTypeCount> m_rows;
};

// The text of each hardpoint (HPTXTDSC). Its columns are the hardpoints' keywords: HP1 is 164, GRE 172.
class HardpointTextTable
{
public:
    i32 Read(std::span<const u8> image); // 0; 2 without a known format

    const char* GetHardpointText(i32 vehicleType, i32 hardpoint) const; // null when the file has none
    i32 FindHardpointColumn(i32 vehicleType, const char* text) const;   // letter case counts; -1 without one

private:
    using Row = std::array<std::optional<std::string>, k_HardpointCount>;

    void ParseText(std::string_view text);
    void ReadRows(ByteReader& reader);

    std::array<Row, k_VehicleTypeCount> m_rows;
};
