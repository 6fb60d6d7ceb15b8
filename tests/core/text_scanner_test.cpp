/*
 * Checks the small text tools: key and value lists, scanning with a cursor, numbers and paths, and
 * an array that tolerates any index. The scanners take a view by pointer and move its start past
 * what they used, so calls in a row work through the text. They have to respect the end of the
 * view, as the text need not end in a zero.
 */
#include "core/base/id_array.h"
#include "core/base/key_value_list.h"
#include "core/base/text.h"
#include "core/base/text_scanner.h"

#include <gtest/gtest.h>

#include <vector>

static KeyValueList& Load(KeyValueList& list, std::string_view text)
{
    // Without a byte behind the text, as resources come.
    const std::vector<char> bytes(text.begin(), text.end());
    EXPECT_EQ(list.Load(bytes.data(), static_cast<u32>(bytes.size())), 0);
    return list;
}

TEST(KeyValueList, FindsTheFirstValueOfAKeyInItsLetterCase)
{
    KeyValueList list;
    Load(list,
        "VAR = vehicles\\\r\n# TXT = x\n TXT = x\n\nVAR = other\nno value =\nhalf\nCHR = a/long/path/that/ends the "
        "file");
    // A value ends at the first blank, so CHR loses its last two words, while the backslash before
    // the line end stays. Of two entries for VAR the earlier is found.
    EXPECT_EQ(list.GetCount(), 3u);
    EXPECT_STREQ(list.Lookup("VAR").c_str(), "vehicles\\");
    EXPECT_STREQ(list.Lookup("CHR").c_str(), "a/long/path/that/ends");
    EXPECT_STREQ(list.Lookup("var").c_str(), "");
    EXPECT_EQ(list.Load(nullptr, 5), 1);
}

TEST(TextScanner, LinesEndAtTheirLimitOrAfterTheLineFeed)
{
    std::string_view cursor = "abcdef";
    EXPECT_EQ(ReadTextLine(&cursor, 4), "abcd");
    EXPECT_EQ(cursor, "ef");

    cursor = "ab\r\ncd";
    // CR LF comes back as a single line feed.
    EXPECT_EQ(ReadTextLine(&cursor, 4), "ab\n");
    EXPECT_EQ(ReadTextLine(&cursor, 4), "cd");
    EXPECT_EQ(ReadTextLine(&cursor, 4), "");
    EXPECT_EQ(ReadChar(&cursor), '\0');
}

TEST(TextScanner, FieldsAndLinesAreScannedWithinTheText)
{
    i32 number = 0;
    std::string_view cursor = "  42,x";
    // Stops at the first character after the digits and drops it, here the comma.
    EXPECT_EQ(ScanField(&cursor, k_StopAfterDigits, "%d", &number), 1);
    EXPECT_EQ(number, 42);
    EXPECT_EQ(cursor, "x");

    char word[8] {};
    cursor = "\r\n a b;c";
    // Blank characters in front are skipped, and what the format leaves over is dropped up to and
    // including the semicolon.
    EXPECT_EQ(ScanField(&cursor, ';', "%7s", word), 1);
    EXPECT_STREQ(word, "a");
    EXPECT_EQ(cursor, "c");
    EXPECT_EQ(ScanField(&cursor, ';', "%d", &number), 0);
    EXPECT_EQ(cursor, "");

    f32 value = 0;
    cursor = "\n \xE9 1.5 metres\n7";
    // The cursor stays on the line feed, which the next call skips as it skips the leading blanks
    // and the byte 0xE9 here.
    EXPECT_EQ(ScanLine(&cursor, "%f", &value), 1);
    EXPECT_EQ(value, 1.5f);
    EXPECT_EQ(cursor, "\n7");
    EXPECT_EQ(ScanLine(&cursor, "%d", &number), 1);
    EXPECT_EQ(number, 7);

    // The explicit length takes in the zero byte, which ends the scan before the 9, so number
    // keeps its 7.
    cursor = std::string_view("  \0"
                              "9",
        4);
    EXPECT_EQ(ScanLine(&cursor, "%d", &number), 0);
    EXPECT_EQ(number, 7);
}

TEST(Text, NumbersAndPathsOfFilesAreTakenAsTheyCome)
{
    const struct
    {
        const char* text;
        i32 value;
    } k_Numbers[] = {
        { " -12x", -12 },
        { "+7", 7 },
        { "", 0 },
        { "--1", 0 },
        { "2147483648", INT32_MAX },
        { "-99999999999999999999", INT32_MIN },
    };
    for (const auto& c : k_Numbers)
        EXPECT_EQ(ParseInt(c.text), c.value) << c.text;

    // A dot in a folder name makes no extension, and both kinds of slash separate folders.
    EXPECT_EQ(GetFileExtension("a.b\\file.tga"), "tga");
    EXPECT_EQ(GetFileExtension("a.b\\file"), "");
    EXPECT_EQ(GetFolder("a\\b/c"), "a\\b/");
    EXPECT_EQ(GetFileName("c"), "c");
}

TEST(IdArray, ElementsOutsideAreFreshEachTime)
{
    IdArray<KeyValue> array;
    // An index outside the size gives a spare element that is cleared on each call, so what is
    // written there is lost.
    array.At(0).key = "lost";
    EXPECT_EQ(array.At(0).key.c_str(), nullptr);

    array.SetSize(3);
    array.At(2).key = "kept";
    array.At(3).key = "lost";
    EXPECT_STREQ(array.At(2).key.c_str(), "kept");
    EXPECT_EQ(array.At(-1).key.c_str(), nullptr);
}
