#include "core/base/byte_writer.h"
#include "gamedata/save_file_title.h"
#include "support/mutation.h"

#include <gtest/gtest.h>

TEST(SaveFileTitle, StandsBehindTheFirstText)
{
    ByteWriter notes;
    notes.WriteText("ANN 0001");
    notes.WriteU32(6);
    notes.WriteText("abTitle of the notes");
    notes.WriteU8(0);
    notes.WriteField("SAVE\\ana\\0\\0000001A.SGM", 64);
    EXPECT_EQ(ReadSaveFileTitle(notes.GetBytes()), "SAVE\\ana\\0\\0000001A.SGM");

    for (const std::size_t length : { 0, 7, 11, 14, 20 })
        EXPECT_EQ(ReadSaveFileTitle(notes.GetBytes().first(length)), "") << length;
    ReadDamaged(notes.GetBytes(), [](auto bytes) { EXPECT_LE(ReadSaveFileTitle(bytes).size(), 63u); });
    notes.PatchU32(8, 0xFFFFFFF0);
    EXPECT_EQ(ReadSaveFileTitle(notes.GetBytes()), "");

    ByteWriter endless;
    endless.WriteText(std::string(12, '\0'));
    endless.WriteU8(0);
    endless.WriteText(std::string(80, 'x'));
    EXPECT_EQ(ReadSaveFileTitle(endless.GetBytes()), std::string(63, 'x'));
}
