// What the rules say about each weapon, and how much ammunition a vehicle carries for it.
#pragma once

#include "gamedata/keywords.h"

#include <array>
#include <span>
#include <string>
#include <vector>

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
    i32 Read(std::span<const u8> image); // 0; 1 without a known format, 3 with bytes left over

    const WeaponTableRow& At(i32 weapon) const; // a row of id -1 when there is none

private:
    void ParseText(std::string_view text);

    std::array<WeaponTableRow, k_WeaponCount> m_rows;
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
    void SetSize(i32 rows, i32 columns);
    u32* FindCell(i32 row, i32 column); // rows count from 1; null when there is none

    i32 m_rows = 0;
    i32 m_columns = 0;
    std::vector<u32> m_cells;
};
