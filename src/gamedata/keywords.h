// The words of the game's data files. A text is walked keyword by keyword; unknown words are passed over.
#pragma once

#include "core/base/types.h"

#include <span>
#include <string_view>

struct KeywordEntry
{
    std::string_view name;
    i32 token; // positive; braces are 1 "}" and 2 "{" where a table has them
};

using KeywordTable = std::span<const KeywordEntry>;

// Whole words, any letter case, the first match in table order; null when there is none.
const KeywordEntry* LookupKeyword(KeywordTable table, std::string_view word);

// The token of the next word that the table knows, 0 at the end of the text. The cursor is the text that is left; it
// stands right behind the word afterwards. A brace is a word of its own only where it begins one.
i32 NextKeyword(KeywordTable table, std::string_view& cursor);
// The same inside of a block: 0 also behind the brace that closes it.
i32 NextInBlock(KeywordTable table, std::string_view& cursor);

namespace keyword {

inline constexpr i32 k_End = 0;
inline constexpr i32 k_Close = 1;
inline constexpr i32 k_Open = 2;

} // namespace keyword

extern const KeywordTable k_GearFileKeywords;
extern const KeywordTable k_WeaponTokens;     // token - 6 is the weapon's id
extern const KeywordTable k_PerkFlawKeywords; // token - 3 is the perk's or flaw's id

inline constexpr i32 k_WeaponCount = 90;
inline constexpr i32 k_FirstWeaponToken = 6;
inline constexpr i32 k_PerkFlawCount = 45;
inline constexpr i32 k_FirstFlaw = 30; // ids below are perks
inline constexpr i32 k_FirstPerkFlawToken = 3;
inline constexpr i32 k_FirstHardpoint = 164; // HP1 to HP8, then GRE
inline constexpr i32 k_HardpointCount = 9;

// Kinds of vehicle, in the order of every table: gear, smallgear, largegear, strider, frame, mount, wheel, hover, vtol.
inline constexpr i32 k_VehicleTypeCount = 9;
