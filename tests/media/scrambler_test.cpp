/*
 * Checks that scrambling lays a repeating key pattern over a buffer, that unscrambling takes it
 * off again, and that a key must be set before each call.
 */
#include "media/resources/scrambler.h"

#include <gtest/gtest.h>

#include <array>

static constexpr std::array<u8, 14> k_Key { 0x11, 0x22, 0x33, 0x44, 0x55, 0x66, 0x77, 0, 0, 0, 0, 0, 0, 0 };

TEST(Scrambler, ThePatternIsCountedFromTheEnd)
{
    std::array<u8, 9> buffer {};
    ScrambleSetKey(k_Key);
    EXPECT_EQ(ScrambleBuffer(buffer.data(), 9), buffer.data());
    // The buffer was zero, so this is the pattern itself: key[bytes left % 7]. The first byte has
    // 9 left and gets key[2], the last has 1 and gets key[1].
    EXPECT_EQ(buffer, (std::array<u8, 9> { 0x33, 0x22, 0x11, 0x77, 0x66, 0x55, 0x44, 0x33, 0x22 }));

    ScrambleSetKey(k_Key);
    UnscrambleBuffer(buffer.data(), 9);
    EXPECT_EQ(buffer, (std::array<u8, 9> {}));
}

TEST(Scrambler, AKeyServesOneCallThatHadSomethingToDo)
{
    u8 byte = 0;
    ScrambleSetKey(k_Key);
    EXPECT_EQ(ScrambleBuffer(nullptr, 1), nullptr);
    EXPECT_EQ(ScrambleBuffer(&byte, 0), nullptr);
    EXPECT_EQ(ScrambleBuffer(&byte, -1), nullptr);
    ScrambleBuffer(&byte, 1);
    EXPECT_EQ(byte, 0x22);
    // The key was used up above, so the byte stays.
    ScrambleBuffer(&byte, 1);
    EXPECT_EQ(byte, 0x22);
}
