/*
 * Feeds the packer small files written into a temporary folder and checks both what it says and
 * what it packs. The tests of faults walk through tables of a text and the complaint it must
 * cause; ListenTo joins warnings and the exception's text, so a case need not care which of the
 * two it gets. The others read the packed result back, down to single pixels and samples, or pack
 * several times over the same folder to see what stays.
 */
#include "media/resources/zfs_format.h"
#include "packer/layout_check.h"
#include "packer/pictures.h"
#include "packer/sounds.h"
#include "support/temp_folder.h"
#include "tools/complaints.h"

#include <gmock/gmock.h>

#include <cstring>

using testing::HasSubstr;

// Every test gets a new object and so an empty folder; within a test the files stay from one case
// to the next.
class PackerTest : public testing::Test
{
protected:
    TempFolder m_folder;
};

TEST_F(PackerTest, AFaultInALayoutIsNamedWithItsLine)
{
    // An empty complaint means that the packer must keep silent. The first text shows that
    // checking stops at "$", and the two with string2 that a gap in a table is a fault only where
    // numstrings does not announce it.
    const struct
    {
        const char *text, *complaint;
    } k_Cases[] = {
        { "a {\n\tint\txpix\t1\n}\nb :a {\n}\n$\nwhat follows does not count", "" },
        { "a {\n\tstring\ttext\t\"{\"\n}\n", "LDL:2: warning: a text cannot hold a brace" },
        { "a {\n\tint\txpx\t1\n}\n", "LDL:2: warning: the shell reads no int called \"xpx\"" },
        { "a {\n\tint\txpix\tl2\n}\n", "LDL:2: warning: needs a number" },
        { "a {\n}\na {\n}\n", "LDL:3: warning: changes another block" },
        { "a {\n\tint\twordwrap\t1\n}\n", "LDL:2: warning: the shell reads no int called \"wordwrap\"" },
        { "a {\n\tbool\tenabled\tTRUE \n}\n", "LDL:2: warning: has blanks behind its value" },
        { "a{\n}\n", "LDL:1: warning: is neither" },
        { "b :a {\n}\n", "LDL:1: warning: there is no \"a\" above" },
        { "a {\n\tstring\timage0\t\"none.bmp\"\n}\n", "LDL:2: warning: there is no picture or sound \"none.bmp\"" },
        { "a {\n\tstring\tstring0\t\"\"\n\tstring\tstring2\t\"\"\n}\n", "LDL:3: warning: a table without" },
        { "a {\n\tint\tnumstrings\t3\n\tstring\tstring0\t\"\"\n\tstring\tstring2\t\"\"\n}\n", "" },
        { "import \"page.ldl\"\n", "page.ldl: is missing" },
        { "a {\n", "\"a\" is not closed" },
    };
    for (const auto& c : k_Cases) {
        m_folder.Write("KX3SHELL.LDL", c.text);
        // A new LayoutCheck for each case, or blocads named "a" would count as changes to those of
        // the case before. The list holds the pictures that exist, so "none.bmp" is missing.
        const std::string said
            = ListenTo([&] { LayoutCheck(m_folder.GetPath(), { "arrow.bmp" }).Read("KX3SHELL.LDL"); });
        // Every text contains the empty one, so HasSubstr would let any warning pass here.
        if (*c.complaint == '\0')
            EXPECT_EQ(said, "") << c.text;
        else
            EXPECT_THAT(said, HasSubstr(c.complaint)) << c.text;
    }
}

TEST_F(PackerTest, AFaultInARecipeIsNamedWithItsLine)
{
    const struct
    {
        const char *text, *complaint;
    } k_Cases[] = {
        { "# nothing\n\nbeep sine pitch=high\n", "sounds.txt:3: \"high\" is no number" },
        { "beep sine fur=1\n", "sounds.txt:1: nothing here is called \"fur\"" },
        { "beep sine for=-1\n", "sounds.txt:1: a sound needs a length" },
        { "beep loop 0\nbeep sine\n", "sounds.txt:1: a loop lasts" },
        { "beep saw\n", "sounds.txt:1: no wave is called \"saw\"" },
        { "beep sine H4\n", "sounds.txt:1: \"H4\" is no note" },
        { "beep\n", "sounds.txt:1: something is missing behind \"beep\"" },
        { "beepbeepbeep sine\n", "sounds.txt:1: \"beepbeepbeep\" is no name" },
        { "sounds/beep sine\n", "sounds.txt:1: \"sounds/beep\" is no name" },
    };
    for (const auto& c : k_Cases) {
        m_folder.Write("sounds/sounds.txt", c.text);
        EXPECT_THAT(ListenTo([&] { MakeSounds(m_folder.GetPath()); }), HasSubstr(c.complaint)) << c.text;
    }
}

// The shell writes one byte a letter; editors save what they like.
TEST_F(PackerTest, LettersArriveAsTheShellWritesThem)
{
    // UTF-8 with a byte order mark and a Windows line end. The literal is broken before "e"
    // because the compiler would read that letter as one more hex digit of \x9F.
    m_folder.Write("A.TXT",
        "\xEF\xBB\xBFGr\xC3\xBC\xC3\x9F"
        "e\r\n\xE2\x80\x9CHi\xE2\x80\x9D\n");
    std::string letters;
    EXPECT_THAT(ListenTo([&] { letters = ReadLetters(m_folder.GetPath() / "A.TXT"); }),
        HasSubstr("A.TXT:2: warning: the shell has no letter \"\xE2\x80\x9C\""));
    // The mark and the carriage return are gone, the two German letters take one byte each, and
    // each curly quote, three bytes long, has become one question mark.
    EXPECT_EQ(letters,
        "Gr\xFC\xDF"
        "e\n?Hi?\n");

    // These bytes are not valid UTF-8, and the \xC3 at the end lacks its second byte. Such a text
    // has to come through unchanged.
    m_folder.Write("B.TXT",
        "Gr\xFC\xDF"
        "e \xC3");
    EXPECT_EQ(ReadLetters(m_folder.GetPath() / "B.TXT"),
        "Gr\xFC\xDF"
        "e \xC3")
        << "they are already";
}

TEST_F(PackerTest, WhatAnOpenEditorKeepsIsNoFileOfTheGame)
{
    // The last three are the kinds of swap, backup and autosave files that editors put beside the
    // real one.
    for (const char* name : { "MENU.LDL", ".MENU.LDL.swp", "MENU.LDL~", "#MENU.LDL#" })
        m_folder.Write(name, "");
    EXPECT_EQ(ListFiles(m_folder.GetPath()), std::vector { m_folder.GetPath() / "MENU.LDL" });
}

// The archive knows capitals only, and of two files with one name the first.
TEST_F(PackerTest, TextsAreFoundByTheirNames)
{
    GameFolder game(m_folder.GetPath());
    game.AddArchived("Bridge", "msn", "one");
    game.Write();
    EXPECT_THAT(m_folder.Read("KX3SHELL.prj"), HasSubstr("BRIDGE"));
    // Adding a second file of that name passes; the clash comes out when the folder is written.
    // The name differs from the first only in its case.
    game.AddArchived("BRIDGE", "MSN", "another");
    EXPECT_THAT(ListenTo([&] { game.Write(); }), HasSubstr("BRIDGE.MSN: is there twice"));
}

TEST_F(PackerTest, APictureThatCannotBeDrawnIsNamedWithItsLine)
{
    m_folder.Write("pictures/style.css", "");
    m_folder.Write("pictures/parts.svg", "<svg><defs></defs></svg>");
    // The wrong closing tag stands on the second line of the drawing, so the first case must name
    // key.svg and not the table.
    m_folder.Write("pictures/key.svg", "<svg xmlns=\"http://www.w3.org/2000/svg\">\n<g></rect>\n</svg>\n");
    DrawingTable drawings(m_folder.GetPath() / "pictures", m_folder.GetPath() / "drawn");
    GameFolder game(m_folder.GetPath() / "game");
    const struct
    {
        // A line has a name, a drawing, a size and perhaps states. Each state's name takes the
        // place of the star, so "key*" with "disabled" makes "keydisabled", which is refused.
        const char *line, *complaint;
    } k_Cases[] = {
        { "key key 8x8", "key.svg:2: Opening" },
        { "key kye 8x8", "pictures.txt:1: there is no " },
        { "key key 8", "pictures.txt:1: \"8\" is no size" },
        { "key key 8x", "pictures.txt:1: \"8x\" is no size" },
        { "key key 8x8\nkey key 9x9", "pictures.txt:2: another picture is called \"key\"" },
        { "key key", "pictures.txt:1: something is missing behind \"key\"" },
        { "key* key 8x8 normal disabled=off down=down", "pictures.txt:1: \"keydisabled\" is no name" },
    };
    for (const auto& c : k_Cases) {
        m_folder.Write("pictures/pictures.txt", c.line);
        EXPECT_THAT(ListenTo([&] { PackPictures(m_folder.GetPath(), drawings, game); }), HasSubstr(c.complaint));
    }
}

TEST_F(PackerTest, ALoopGoesOnWhereItBegan)
{
    // The tone begins at 0.9 and lasts 1 in a loop of 1, so its rest, up to 1.9, has to be laid
    // over the beginning.
    m_folder.Write("sounds/sounds.txt", "hum loop 1\nhum square at=0.9 for=1 loud=0.5 pitch=1\n");
    const std::vector<double> hum = MakeSounds(m_folder.GetPath()).at("hum");
    ASSERT_EQ(hum.size(), static_cast<std::size_t>(k_SoundRate));
    EXPECT_GT(hum[10], 0.1);
    // Ten samples before and after the seam: a jump between them would be heard at each turn.
    EXPECT_NEAR(hum[10], hum[hum.size() - 10], 0.01);
}

// The player's game writes some files again. They stay as they are until somebody changes the sample.
TEST_F(PackerTest, WhatTheGameHasWrittenStays)
{
    // Each call is a packer run of its own over the same folder and returns what PILOTS.TXT holds
    // afterwards.
    const auto pack = [&](const std::string& pilots, bool withOld) {
        GameFolder game(m_folder.GetPath());
        game.AddFile("data/PILOTS.TXT", pilots);
        if (withOld)
            game.AddFile("OLD.TXT", "old");
        game.Write();
        return m_folder.Read("data/PILOTS.TXT");
    };
    EXPECT_EQ(pack("nobody", true), "nobody");
    m_folder.Write("data/PILOTS.TXT", "Ana");
    m_folder.Write("SAVE.TXT", "the player's own");
    // The sample is the same as in the last run, so the player's version wins.
    EXPECT_EQ(pack("nobody", true), "Ana");
    EXPECT_EQ(m_folder.Read("OLD.TXT"), "old");
    // Now the sample has changed and replaces it. OLD.TXT, which an earlier run wrote and this one
    // lacks, goes; SAVE.TXT never came from the packer and stays.
    EXPECT_EQ(pack("somebody", false), "somebody");
    EXPECT_EQ(m_folder.Read("OLD.TXT"), "");
    EXPECT_EQ(m_folder.Read("SAVE.TXT"), "the player's own");
}

TEST_F(PackerTest, ColoursOfThePaletteStayAndOnlyHolesAreBlack)
{
    m_folder.Write("pictures/style.css", ".face { fill: #f8a830 } .down .face { fill: #000000 }");
    m_folder.Write("pictures/parts.svg",
        "<svg><defs><g id=\"all\"><rect class=\"face\" width=\"4\" height=\"1\"/></g></defs></svg>");
    m_folder.Write("pictures/key.svg",
        "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"9\" height=\"9\"><use href=\"parts.svg#all\"/></svg>");
    m_folder.Write("pictures/glass.svg",
        "<svg xmlns=\"http://www.w3.org/2000/svg\"><rect class=\"face\" width=\"4\" height=\"1\" "
        "opacity=\".5\"/></svg>");
    // The star makes two pictures, one for each state, so the archive holds normal, down and glass
    // as 0, 1 and 2.
    m_folder.Write("pictures/pictures.txt", "key* key 4x2 n=normal d=down\nglass glass 4x2 soft\n");

    DrawingTable drawings(m_folder.GetPath() / "pictures", m_folder.GetPath() / "drawn");
    GameFolder game(m_folder.GetPath() / "game");
    PackPictures(m_folder.GetPath(), drawings, game);
    game.Write();

    const std::string archive = m_folder.Read("game/rim565.zfs");
    // Finds a pixel by counting, which works only while all pictures are 4 x 2: each record is a
    // header and 4 * 2 pixels of two bytes. Pixel (3, 1) lies (1 * 4 + 3) * 2 = 14 bytes behind
    // its header.
    const auto pixel = [&](std::size_t picture, std::size_t x, std::size_t y) {
        static constexpr std::size_t k_Record = sizeof(RimHeader) + 4 * 2 * 2;
        u16 value = 0;
        std::memcpy(&value, &archive[sizeof(ZfsHeader) + picture * k_Record + sizeof(RimHeader) + (y * 4 + x) * 2], 2);
        return value;
    };
    // #f8a830 fits into 565 without loss: 0xf8 >> 3 is 31, 0xa8 >> 2 is 42 and 0x30 >> 3 is 6.
    EXPECT_EQ(pixel(0, 3, 0), 31 << 11 | 42 << 5 | 6);
    EXPECT_EQ(pixel(0, 3, 1), 0) << "nothing is drawn there";
    EXPECT_NE(pixel(1, 3, 0), 0) << "black that is drawn has to be seen";
    EXPECT_EQ(pixel(2, 3, 0), pixel(0, 3, 0)) << "how much of it is seen stands elsewhere";
    // One byte a pixel: half of 255, rounded up, is 0x80 in the drawn row, and the row below is
    // empty. The zeros need a count, as a literal would end at the first.
    const std::string alpha = m_folder.Read("game/alp.zfs").substr(sizeof(ZfsHeader) + sizeof(AlpHeader), 4 * 2);
    EXPECT_EQ(alpha, "\x80\x80\x80\x80" + std::string(4, '\0'));
}
