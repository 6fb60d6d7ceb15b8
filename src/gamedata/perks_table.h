// What perks and flaws cost in threat points: a small postfix formula for each (PERKSTBL).
#pragma once

#include "core/base/id_array.h"

#include <initializer_list>
#include <span>
#include <string>
#include <string_view>

class ByteReader;

inline constexpr i32 k_PerkFormulaCount = 53;

struct PerksTableRow
{
    i32 number = 0;
    std::string name;
    std::string formula;
};

class PerksTable
{
public:
    PerksTable() { m_rows.SetSize(k_PerkFormulaCount); }

    i32 Read(std::span<const u8> image); // 0; 1 without a known format, 2 with bytes left over

    const PerksTableRow& At(i32 number) const { return m_rows.At(number); } // an empty formula when there is none

private:
    void ParseText(std::string_view text);
    void ReadRows(ByteReader& reader);

    IdArray<PerksTableRow> m_rows;
};

// The binding names the variable of each value by a letter behind a "%": "%R%S" with a rating and a size.
f32 EvaluatePerkFormula(
    const PerksTable& table, i32 number, std::string_view binding = {}, std::initializer_list<i32> values = {});
