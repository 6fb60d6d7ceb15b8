// What the rules say about each weapon, and how much ammunition a vehicle carries for it.
#pragma once

#include "core/base/id_array.h"
#include "gamedata/keywords.h"

#include <span>
#include <string>

class ByteReader;

struct WeaponTableRow
{
    i32 id = -1; // -1: the file does not have it
    std::string name;
    i32 threat = 0;        // for the weapon
    f32 loadThreat = 0.0f; // for each load of ammunition
    i32 size = 0;          // the smallest vehicle that carries it
    u32 flags = 0;
};

// By weapon id (WPNTABLE).
class WeaponTable
{
public:
    WeaponTable() { m_rows.SetSize(k_WeaponCount); }

    i32 Read(std::span<const u8> image); // 0; 1 without a known format, 3 with bytes left over

    const WeaponTableRow& At(i32 weapon) const { return m_rows.At(weapon); } // a row of id -1 when there is none

private:
    void ParseText(std::string_view text);
    void ReadRows(ByteReader& reader);

    IdArray<WeaponTableRow> m_rows;
};

// Loads by the weapon's size and the room that the vehicle has left (AMMLDTBL).
class AmmoLoadTable
{
public:
    i32 Read(std::span<const u8> image); // as WeaponTable; 2 for a text whose counts come too late

    i32 GetLoad(i32 capacity, i32 size) const;

private:
    i32 ParseText(std::string_view text);
    void ParseCells(std::string_view& text);
    void ReadRows(ByteReader& reader);
    void SetSize(i32 rows, i32 columns);

    IdArray<IdArray<i32>> m_rows; // the first is for size 1
};
