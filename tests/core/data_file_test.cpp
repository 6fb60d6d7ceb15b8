/*
 * Checks the byte level of data files: the checksum, the envelope around a body and the calls that
 * read and write memory. An envelope is four bytes of checksum, a format letter and the body, with
 * the checksum taken over letter and body. The memory calls move a cursor and lower a count of
 * bytes left, so each call goes on where the one before stopped.
 */
#include "core/base/crc32.h"
#include "core/base/envelope.h"
#include "core/base/memory_stream.h"
#include "support/bytes.h"

#include <gtest/gtest.h>

#include <array>
#include <cstring>
#include <string>

TEST(Crc32, MatchesThePublishedCheckValue)
{
    // This is the value of the CRC-32 that bzip2 uses, which takes the high bit first. The one
    // known from zip gives 0xCBF43926 for the same digits.
    EXPECT_EQ(Crc32(Bytes("123456789")), 0xFC891918u);
    EXPECT_EQ(Crc32({}), 0u);
}

TEST(Envelope, WhatIsWrappedIsOpened)
{
    const auto file = WrapBody(BodyFormat::Binary, Bytes("body"));
    u32 checksum;
    std::memcpy(&checksum, file.data(), 4);
    EXPECT_EQ(checksum, Crc32(Bytes("bbody")));
    EXPECT_EQ(OpenEnvelope(file)->format, BodyFormat::Binary);
    EXPECT_EQ(OpenEnvelope(file)->GetText(), "body");

    const auto text = WrapPlainText("variant");
    EXPECT_EQ(OpenEnvelope(text)->format, BodyFormat::Text);
    // Plain text gets a newline in front of it, which stays part of the body.
    EXPECT_EQ(OpenEnvelope(text)->GetText(), "\nvariant");

    // Five bytes are the least: checksum and letter with an empty body. The letter must be a known
    // one, and "c" is not.
    EXPECT_TRUE(OpenEnvelope(Bytes("xxxxa")));
    EXPECT_FALSE(OpenEnvelope(Bytes("xxxx")));
    EXPECT_FALSE(OpenEnvelope(Bytes("xxxxcbody")));
    EXPECT_FALSE(OpenEnvelope({}));
}

TEST(MemoryStream, OnlyWholeRecordsAreCopied)
{
    const std::array<u8, 10> source { 1, 2, 3, 4, 5, 6, 7, 8, 9, 10 };
    u32 records[3] {};
    const u8* cursor = source.data();
    u32 left = 10;
    // Ten bytes hold two whole records of four; the two bytes over stay unread and are still
    // counted.
    EXPECT_EQ(MemRead(records, 4, 3, &cursor, &left), 2u);
    EXPECT_EQ(left, 2u);
    EXPECT_EQ(cursor, source.data() + 8);
    // Bytes 5 to 8, lowest first.
    EXPECT_EQ(records[1], 0x08070605u);

    EXPECT_EQ(MemRead(records, 1, 0, &cursor, &left), 0u);
    const u8* missing = nullptr;
    EXPECT_EQ(MemRead(records, 1, 1, &missing, &left), 0u);
    EXPECT_EQ(left, 2u);
}

TEST(MemoryStream, AStringNeverTakesMoreThanThereIs)
{
    std::array<u8, 32> buffer {};
    u8* out = buffer.data();
    u32 room = buffer.size();
    MemWriteString("pilot", &out, &room);
    MemWriteString(HeapString(), &out, &room);
    // A string takes four bytes of length and its characters, without a closing zero: 4 + 5 for
    // "pilot" and 4 for the empty one.
    EXPECT_EQ(room, 32u - 9 - 4);

    HeapString text;
    const u8* cursor = buffer.data();
    u32 left = buffer.size() - room;
    // The result counts the characters and one for the closing zero, hence 6, and 1 for an empty
    // string.
    EXPECT_EQ(MemReadString(&text, &cursor, &left), 6u);
    EXPECT_EQ(MemReadString(&text, &cursor, &left), 1u);
    EXPECT_STREQ(text.c_str(), "pilot"); // an empty one changes nothing
    EXPECT_EQ(left, 0u);

    // A length of 0xFFFFFFFF would wrap to 0 if one were added. Of seven bytes four are the
    // length, so only "pil" can be read.
    buffer[0] = buffer[1] = buffer[2] = buffer[3] = 0xFF;
    cursor = buffer.data();
    left = 7;
    EXPECT_EQ(MemReadString(&text, &cursor, &left), 4u);
    EXPECT_STREQ(text.c_str(), "pil");

    cursor = buffer.data();
    left = 4;
    // Here a length is stored but no character is left, and the text does become empty, unlike
    // with a stored length of 0.
    EXPECT_EQ(MemReadString(&text, &cursor, &left), 1u);
    EXPECT_STREQ(text.c_str(), "");
}
