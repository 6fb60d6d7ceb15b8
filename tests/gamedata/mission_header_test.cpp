/*
 * Checks how the title and other fields are read from the start of a mission file, and the path of
 * the save from a file of notes. Both readers must bear files that end early or give wrong
 * lengths, and then return empty or shortened texts.
 */
#include "core/base/byte_writer.h"
#include "gamedata/mission_header.h"
#include "support/mutation.h"

#include <gtest/gtest.h>

TEST(MissionHeader, TellsWhichMissionItIs)
{
    ByteWriter mission;
    mission.WriteU32(0x12345678);
    mission.WriteU32(0);
    // Four bytes of the number and two of the text behind it make 6, so the title begins right
    // after xx.
    mission.WriteU32(6); // with itself
    mission.WriteText("xx");
    mission.WriteText("Salt road");
    mission.WriteU8(0);
    mission.WriteText("SALTROAD.TXT");
    mission.WriteU8(0);
    mission.WriteText(std::string(65, 'x'));
    const std::size_t flags = mission.GetBytes().size();
    mission.WriteU32(MissionHeader::k_SinglePlayer | 4);

    const MissionHeader header = ReadMissionHeader(mission.GetBytes());
    EXPECT_EQ(header.crc, 0x12345678u);
    EXPECT_EQ(header.title, "Salt road");
    EXPECT_EQ(header.briefingFile, "SALTROAD.TXT");
    EXPECT_EQ(header.flags, 6u);

    // The bytes end just before the flags. What was read until then stays, and the flags are 0.
    EXPECT_EQ(ReadMissionHeader(mission.GetBytes().first(flags)).title, "Salt road");
    EXPECT_EQ(ReadMissionHeader(mission.GetBytes().first(flags)).flags, 0u);
    EXPECT_EQ(ReadMissionHeader({}).title, "");
    ReadDamaged(mission.GetBytes(), [](auto bytes) { EXPECT_LE(ReadMissionHeader(bytes).title.size(), 267u); });
}

TEST(SaveFileTitle, StandsBehindTheFirstText)
{
    ByteWriter notes;
    notes.WriteText("ANN 0001");
    notes.WriteU32(6);
    notes.WriteText("abTitle of the notes");
    notes.WriteU8(0);
    notes.WriteField("SAVE\\ana\\0\\0000001A.SGM", 64);
    EXPECT_EQ(ReadSaveFileTitle(notes.GetBytes()), "SAVE\\ana\\0\\0000001A.SGM");

    // All these lengths end before the title is complete, so no path can follow.
    for (const std::size_t length : { 0, 7, 11, 14, 20 })
        EXPECT_EQ(ReadSaveFileTitle(notes.GetBytes().first(length)), "") << length;
    ReadDamaged(notes.GetBytes(), [](auto bytes) { EXPECT_LE(ReadSaveFileTitle(bytes).size(), 63u); });
    // Offset 8 is the length of the skipped text, which now points far beyond the end.
    notes.PatchU32(8, 0xFFFFFFF0);
    EXPECT_EQ(ReadSaveFileTitle(notes.GetBytes()), "");

    // Twelve zeros are the eight first bytes and a length of 0. The title is empty, and the 80
    // letters without an end are cut to 63.
    ByteWriter endless;
    endless.WriteText(std::string(12, '\0'));
    endless.WriteU8(0);
    endless.WriteText(std::string(80, 'x'));
    EXPECT_EQ(ReadSaveFileTitle(endless.GetBytes()), std::string(63, 'x'));
}
