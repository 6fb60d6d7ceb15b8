/*
 * Checks the table of keys and texts that stands behind lists such as that of the pilots. Tables
 * are read from text, saved in the text and the binary form and read back, and the flag for
 * unsaved changes is followed through saves that work and saves that don't. At the end both forms
 * are read in damaged copies.
 */
#include "gamedata/txt_table.h"

#include "gamedata/game_files.h"
#include "support/bytes.h"
#include "support/machine_test.h"
#include "support/mutation.h"

namespace {

class TxtTableTest : public MachineTest
{
protected:
    GameFiles m_files;
};

// Mixes quoted and bare words, a brace that touches a word, and an entry with an empty key behind
// the closing brace, which still counts as the third.
constexpr std::string_view k_Text = "cccca\n0X0000001F comment\n{\n"
                                    "\t+ \"Ana Lee\"\t\"~00000003\"\n"
                                    "\t+ ana 00000004}\n : + \"\" \"two words\"\n";

} // namespace

TEST_F(TxtTableTest, ATextIsReadWithItsLocks)
{
    TxtTable table;
    EXPECT_EQ(table.LoadTxtTable(Bytes(k_Text)), 0);
    EXPECT_EQ(table.id, 0x1Fu);
    ASSERT_EQ(table.GetCount(), 3u);
    EXPECT_TRUE(table.FindTxtEntry("Ana Lee")->locked);
    // The ~ becomes the lock and is no part of the text.
    EXPECT_EQ(table.FindTxtEntry("Ana Lee")->text, "00000003");
    EXPECT_EQ(table.FindTxtEntry("ana")->text, "00000004");
    EXPECT_EQ(table.At(2)->text, "two words");
    // The case matters and the whole key has to match, so neither "ana" nor "Ana Lee" is found.
    EXPECT_EQ(table.FindTxtEntry("Ana"), nullptr);
    EXPECT_EQ(table.IndexOf("ana"), 1);
    EXPECT_EQ(table.IndexOf("nobody"), -1);
    EXPECT_EQ(table.At(3), nullptr);
    EXPECT_EQ(table.At(-1), nullptr);

    TxtTable plain;
    EXPECT_EQ(plain.LoadTxtTable(Bytes("cccca{ + a b }\n")), 0);
    // A table without a number before its brace gets the id 0.
    EXPECT_EQ(plain.id, 0u);
    EXPECT_EQ(plain.GetCount(), 1u);
    // No bytes at all and a wrong letter at the end of the header are the same error, 2.
    EXPECT_EQ(plain.LoadTxtTable({}), 2);
    EXPECT_EQ(plain.LoadTxtTable(Bytes("ccccx")), 2);
}

TEST_F(TxtTableTest, BothFormsComeBackAsTheyWereSaved)
{
    for (const BodyFormat format : { BodyFormat::Text, BodyFormat::Binary }) {
        TxtTable table;
        table.id = 10;
        table.AddTxtEntry("Ana", "0000000A");
        table.AddTxtEntry("Bo", "two words", true);
        table.AddTxtEntry("Cy", "");
        EXPECT_TRUE(table.HasChanged());
        ASSERT_EQ(table.SaveTxtTable(m_files, "TABLE", format), 0);
        EXPECT_FALSE(table.HasChanged());

        TxtTable read;
        EXPECT_EQ(read.LoadTxtTable(Bytes(ReadGameFile("TABLE.TXT"))), 0);
        EXPECT_EQ(read.id, 10u);
        ASSERT_EQ(read.GetCount(), 3u);
        for (i32 i = 0; i < 3; ++i) {
            EXPECT_EQ(read.At(i)->key, table.At(i)->key);
            EXPECT_EQ(read.At(i)->text, table.At(i)->text);
            EXPECT_EQ(read.At(i)->locked, table.At(i)->locked);
        }
    }
}

TEST_F(TxtTableTest, ATableThatCannotBeWrittenStaysChanged)
{
    TxtTable table;
    // Removing what isn't there is reported as 3 and doesn't count as a change.
    EXPECT_EQ(table.RemoveTxtEntry("Ana"), 3);
    EXPECT_FALSE(table.HasChanged());
    table.AddTxtEntry("Ana", "1");
    EXPECT_EQ(table.SaveTxtTable(m_files, "..\\TABLE"), 2);
    // The flag survives a failed save, so the change can still be saved later.
    EXPECT_TRUE(table.HasChanged());
    EXPECT_EQ(table.RemoveTxtEntry("Ana"), 0);
    EXPECT_EQ(table.SaveTxtTable(m_files, "EMPTY"), 0);
    // The saved form is binary unless asked otherwise. The length is given because the text has
    // zero bytes in it, and a plain literal would end at the first.
    EXPECT_EQ(ReadGameFile("EMPTY.TXT").substr(4), std::string("b\0\0\0\0\0\0\0\0", 9));
}

TEST_F(TxtTableTest, Damaged)
{
    // Each damaged copy gets a fresh table, so nothing carries over. The result is ignored: what
    // counts is that the reading ends.
    const auto read = [](std::span<const u8> image) { TxtTable().LoadTxtTable(image); };
    ReadDamaged(k_Text, read);
    TxtTable table;
    table.LoadTxtTable(Bytes(k_Text));
    table.SaveTxtTable(m_files, "TABLE");
    ReadDamaged(ReadGameFile("TABLE.TXT"), read);
}
