/*
 * Checks how words, texts and numbers are taken from the game's text files. The readers share one
 * convention: they get a cursor into the text and move it past what they used, so the tests
 * compare the value and also what is left.
 */
#include "gamedata/keywords.h"
#include "gamedata/text_values.h"

#include <gtest/gtest.h>

// A word runs to the next white space, so "HP3,", "GRE}" and "Hard_Point{" are unknown and
// skipped. A brace at the start of a word is a token of its own: "{Radar" gives 2, then 138. At
// the end 0 comes again and again.
TEST(Keywords, WordsAreWholeAndBracesStandAlone)
{
    std::string_view text = "  unknown\n\thard_POINT\n{ HP3, hp3 GRE} } Hard_Point{ {Radar";
    const i32 k_Tokens[] = { 162, 2, 166, 1, 2, 138, 0, 0 };
    for (const i32 token : k_Tokens)
        EXPECT_EQ(NextKeyword(k_GearFileKeywords, text), token) << "before: " << text;
}

// An id is the token minus the first token of its group, so renumbering a token changes the id.
TEST(Keywords, IdsFollowFromTokens)
{
    const struct
    {
        KeywordTable table;
        const char* word;
        i32 first;
        i32 id;
    } k_Cases[] = {
        { k_WeaponTokens, "aam", k_FirstWeaponToken, 0 },
        { k_WeaponTokens, "VS", k_FirstWeaponToken, 89 },
        { k_PerkFlawKeywords, "Amphibious", k_FirstPerkFlawToken, 27 },
        { k_PerkFlawKeywords, "WeakLeft", k_FirstPerkFlawToken, 44 },
    };
    for (const auto& c : k_Cases) {
        const KeywordEntry* entry = LookupKeyword(c.table, c.word);
        ASSERT_NE(entry, nullptr) << c.word;
        EXPECT_EQ(entry->token - c.first, c.id) << c.word;
    }
}

// A quoted text ends at a closing brace as well, a carriage return is dropped, and ~ is left for
// the caller. With a size of 8 only 7 characters are kept, "longer_", but the whole word is
// consumed.
TEST(TextValues, TextsEndWhereTheyShould)
{
    const struct
    {
        std::string_view text;
        std::string_view value;
        std::string_view rest;
    } k_Cases[] = {
        { " \n abc} x", "abc", "} x" },
        { "\"two words\" next", "two words", " next" },
        { "\"cut by}\" next", "cut by", "}\" next" },
        { "\"a\rb\xE9\"", "ab\xE9", "" },
        { "\"no end", "no end", "" },
        { "~mark", "", "~mark" },
        { "", "", "" },
        { "longer_than_the_buffer next", "longer_", " next" },
    };
    for (const auto& c : k_Cases) {
        std::string_view cursor = c.text;
        EXPECT_EQ(ReadTextValue(cursor, c.text.starts_with("longer") ? 8 : 64), c.value) << c.text;
        EXPECT_EQ(cursor, c.rest) << c.text;
    }
}

// A leading 0 means octal, so 017 is 15. Eight hex digits fill all 32 bits and may give -1, while
// a decimal that is too long stops at the largest value. Without a number, value and cursor stay
// as they were, including the space.
TEST(TextValues, NumbersInPlace)
{
    const struct
    {
        std::string_view text;
        bool found;
        i32 value;
        std::string_view rest;
    } k_Cases[] = {
        { "\n 0x1A,", true, 26, "," },
        { "017 ", true, 15, " " },
        { "-5}", true, -5, "}" },
        { "0XFFFFFFFF", true, -1, "" },
        { "0", true, 0, "" },
        { " word", false, 7, " word" },
        { "99999999999999999999999", true, 0x7FFFFFFF, "" },
    };
    for (const auto& c : k_Cases) {
        std::string_view cursor = c.text;
        i32 value = 7;
        EXPECT_EQ(ReadInt(cursor, &value), c.found) << c.text;
        EXPECT_EQ(value, c.value) << c.text;
        EXPECT_EQ(cursor, c.rest) << c.text;
    }
}

TEST(TextValues, ALineValueSwallowsItsLine)
{
    std::string_view cursor = "\n\t 2.5 ignored { \n 12 }\nrest";
    f32 real = 0;
    i32 whole = 0;
    EXPECT_TRUE(ReadLineFloat(cursor, &real));
    EXPECT_EQ(real, 2.5f);
    EXPECT_TRUE(ReadLineInt(cursor, &whole));
    EXPECT_EQ(whole, 12);
    // The brace behind 12 is swallowed with its line, but the line break stays until the next read
    // skips it.
    EXPECT_EQ(cursor, "\nrest");
    // A line without a number is used up too, so a caller can't get stuck on it.
    EXPECT_FALSE(ReadLineInt(cursor, &whole));
    EXPECT_EQ(cursor, "");
}
