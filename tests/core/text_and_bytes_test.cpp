/*
 * Checks a string that owns its buffer, and a writer and reader for binary data. Bytes go from the
 * writer straight to a reader, which must return the same values in the same order. A reader that
 * has run past the end stays failed, so callers can read on and ask once at the end.
 */
#include "core/base/byte_reader.h"
#include "core/base/byte_writer.h"
#include "core/base/heap_string.h"

#include <gtest/gtest.h>

TEST(HeapString, AssigningNothingKeepsTheText)
{
    HeapString text("abc");
    // Neither a string without a buffer nor a null pointer replaces the text, but an empty text
    // does.
    text = HeapString();
    text = static_cast<const char*>(nullptr);
    EXPECT_STREQ(text.c_str(), "abc");

    text = HeapString("");
    EXPECT_STREQ(text.c_str(), "");
    EXPECT_EQ(text.GetCapacity(), 4u);

    EXPECT_EQ(HeapString(static_cast<const char*>(nullptr)).c_str(), nullptr);
    EXPECT_EQ(HeapString().GetLength(), 0u);
}

TEST(HeapString, TheBufferOnlyGrows)
{
    // Capacity includes the closing zero, so 9 characters need 10; a copy takes only what its text
    // needs.
    HeapString text(9u);
    text = "ab";
    EXPECT_EQ(text.GetCapacity(), 10u);
    EXPECT_EQ(HeapString(text).GetCapacity(), 3u);
    text = "0123456789";
    EXPECT_EQ(text.GetCapacity(), 11u);
    // The source lies inside the string's own buffer, so the characters must survive the move.
    text = text.c_str() + 4;
    EXPECT_STREQ(text.c_str(), "456789");

    // Zero and UINT32_MAX are refused and leave the text alone, while a successful Reserve empties
    // it.
    EXPECT_EQ(text.Reserve(0), 0u);
    EXPECT_STREQ(text.c_str(), "456789");
    EXPECT_EQ(text.Reserve(UINT32_MAX), 0u);
    EXPECT_EQ(text.GetCapacity(), 11u);
    EXPECT_EQ(text.Reserve(5), 5u);
    EXPECT_STREQ(text.c_str(), "");
}

TEST(Bytes, WhatIsWrittenIsRead)
{
    ByteWriter writer;
    writer.WriteU32(0);
    writer.WriteString("pilot");
    // A field of 4 holds 3 characters and a zero; shorter text is padded.
    writer.WriteField("too long", 4);
    writer.WriteField("ab", 4);
    writer.WriteF32(1.5f);
    writer.PatchU32(0, 0x01020304);

    ByteReader reader(writer.GetBytes());
    EXPECT_EQ(reader.ReadU8(), 4); // little-endian
    EXPECT_TRUE(reader.Seek(4));
    EXPECT_EQ(reader.ReadString(), "pilot");
    EXPECT_EQ(reader.ReadText(4), "too");
    EXPECT_EQ(reader.ReadText(4), "ab");
    EXPECT_EQ(reader.ReadF32(), 1.5f);
    EXPECT_EQ(reader.GetLeft(), 0u);
    EXPECT_FALSE(reader.HasFailed());
}

TEST(Bytes, NothingIsReadPastTheEnd)
{
    ByteWriter writer;
    writer.WriteU32(UINT32_MAX);
    writer.WriteText("ab");
    const auto bytes = writer.GetBytes();

    ByteReader string(bytes);
    EXPECT_EQ(string.ReadString(), "ab");
    EXPECT_TRUE(string.HasFailed());

    ByteReader count(bytes);
    EXPECT_EQ(count.ReadCount(1, UINT32_MAX), 0u);
    EXPECT_TRUE(count.HasFailed());
    EXPECT_EQ(count.ReadU8(), 0); // though there is one

    // Three of the six bytes are left, too few for a u32.
    ByteReader number(bytes.subspan(3));
    EXPECT_EQ(number.ReadU32(), 0u);
    EXPECT_TRUE(number.HasFailed());
    EXPECT_FALSE(number.Seek(0));
}
