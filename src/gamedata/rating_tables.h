// Ratings of sensors, fire control and maneuverability: what they may be, what they are worth and how they read.
#pragma once

#include "core/base/types.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

class ByteReader;

// What a rating multiplies in the threat value (TGTMLTBL, MNVMLTBL).
class RangeMultiplierTable
{
public:
    i32 Read(
        std::span<const u8> image); // 0; 1 without a known format, 2 for a text without its bounds, 3 with bytes left

    f32 At(i32 rating) const; // 0 outside the range

private:
    i32 ParseText(std::string_view text);
    void ParseValues(std::string_view& text);
    void SetRange(i32 lower, i32 upper);

    i32 m_lower = 0;
    std::vector<f32> m_values;
};

// The lowest and the highest rating (SNSRRTBL, FCRATTBL).
struct RangeRatingTable
{
    i32 lower = 0;
    i32 upper = 0;

    i32 Read(std::span<const u8> image); // as RangeMultiplierTable; 2 also for bounds in the wrong order

private:
    i32 ParseText(std::string_view text);
};

struct RatingDescEntry
{
    i32 id = 0; // the rating
    std::string listText;
    std::string secondText; // not shown
    std::string notes;
};

// The texts of each rating (FCDSCTBL, SNDSCTBL).
class RatingDescTable
{
public:
    i32 Read(std::span<const u8> image); // 0; 1 without a known format, 3 with bytes left over

    const RatingDescEntry* Find(i32 rating) const; // null when there is none

private:
    void ParseText(std::string_view text);
    void ReadEntries(ByteReader& reader);

    std::vector<RatingDescEntry> m_entries;
};
