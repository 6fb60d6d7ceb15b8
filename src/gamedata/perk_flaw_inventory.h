// Which perks and flaws exist, their texts and how fine their ratings are (PFINVTRY).
#pragma once

#include "gamedata/keywords.h"

#include <array>
#include <span>
#include <string>

class ByteReader;

struct PerkFlawEntry
{
    i32 id = -1;          // -1: the file does not have it
    std::string name;     // label of a slot
    std::string listText; // row of a list
    i32 ratingBits = 0;   // 1: on or off
    std::string description;
};

class PerkFlawInventory
{
public:
    static constexpr i32 k_NeverListed = 16; // manipulator arms come with the chassis

    i32 Read(std::span<const u8> image); // 0; 1 without an image, 2 for a format nobody knows

    const PerkFlawEntry* Find(i32 id) const; // null when there is none
    bool Has(i32 id) const { return Find(id) != nullptr; }

    // Lists leave out what is absent and what is never listed.
    i32 GetListedId(i32 first, i32 n) const;    // the nth from first on, -1 when there are fewer
    i32 CountListed(i32 first, i32 last) const; // the row of last in a list that begins at first

private:
    void ParseText(std::string_view text);
    void ReadEntries(ByteReader& reader);
    bool IsListed(i32 id) const { return id != k_NeverListed && Has(id); }

    std::array<PerkFlawEntry, k_PerkFlawCount> m_entries;
};
