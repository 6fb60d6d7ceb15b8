/*
 * Checks how layout text becomes a tree of named blocks with typed attributes, and how faults in
 * the text reach the user. Read empties the fixture's parser, parses a text and hands back one
 * block from the result. Faults show up as message boxes on the simulated machine, and
 * TakeMessages collects those that came since it was last called. Boxes pile up over several
 * reads, so a test that compares messages exactly has to take them after the read that caused
 * them. The later tests cover setters, number limits, reading time and damaged input.
 */
#include "core/layout/layout.h"
#include "support/machine_test.h"
#include "support/mutation.h"

#include <algorithm>
#include <ctime>

// What a text makes of an empty database.
class LayoutTest : public MachineTest
{
protected:
    const ldl_DataBlock& Read(std::string_view text, const char* block)
    {
        // Blocks of an earlier text would otherwise still be found by name or serve as templates.
        // It also ends the life of what the previous Read returned, so finish with one result
        // before reading again.
        m_layout.DeleteAllBlocks();
        m_layout.ParseText(text);
        const ldl_DataBlock* found = m_layout.FindDataBlock(block);
        EXPECT_NE(found, nullptr) << block;
        // A missing block has already failed the test above; a new empty one lets the caller go on
        // with a valid reference instead of a null pointer.
        return found != nullptr ? *found : *m_layout.CreateBlock(block);
    }

    std::string TakeMessages()
    {
        std::string messages;
        const auto boxes = m_machine.GetWindows().GetBoxes();
        // The index lives on in the fixture, so a box is given out once. Two new boxes "x" and "y"
        // come back as "x|y|", and a second call gives an empty string.
        for (; m_seenBoxes < boxes.size(); ++m_seenBoxes)
            messages += boxes[m_seenBoxes].text + "|";
        return messages;
    }

    ldl_Parser m_layout { nullptr, nullptr, false };

private:
    std::size_t m_seenBoxes = 0;
};

TEST_F(LayoutTest, AttributesOfEveryTypeAreReadInAnyLetterCase)
{
    // The text mixes tabs with spaces, CR LF with a lone CR or LF, and has a brace in a comment
    // that must not open a block. The word after -12 is ignored without a message.
    const auto& block = Read("# a comment {\r\n"
                             "menu {\r\n"
                             "\tint\twidth\t-12 pixels\n"
                             "\tDouble up 2.5\r\tdouble down -2.5\n"
                             "\tdouble\tless\t2.4999\n"
                             "\tstring title\t\"say \\\"a\\\\b\\\"\\n\\q\"\n"
                             "\tbool on true\n\tbool off 1\n"
                             "\trect\tarea\t[1, -2 ,3,4]\n"
                             "}\n",
        "menu");
    EXPECT_EQ(TakeMessages(), "");
    EXPECT_EQ(block.GetInt("WIDTH"), -12);
    // A double read as an int is rounded to the nearest, with halves going up: 2.5 gives 3, -2.5
    // gives -2 and 2.4999 gives 2.
    EXPECT_EQ(block.GetInt("up"), 3);
    EXPECT_EQ(block.GetInt("down"), -2);
    EXPECT_EQ(block.GetInt("less"), 2);
    EXPECT_EQ(block.GetDouble("up"), 2.5);
    // The conversion does not work the other way: an int attribute asked for as a double gives
    // 0.0, not -12.0.
    EXPECT_EQ(block.GetDouble("width"), 0.0);
    // A backslash before a quote or a backslash keeps that character, \n becomes a line feed, and
    // an unknown escape such as \q loses its backslash.
    EXPECT_STREQ(block.GetString("title"), "say \"a\\b\"\nq");
    EXPECT_TRUE(block.GetBool("on"));
    // The digit 1 does not count as true for a bool.
    EXPECT_FALSE(block.GetBool("off"));
    EXPECT_EQ(block.GetRect("area", "", "", "").bottom, 4);
    // When the first name is no rect, the four names are read as single numbers for the sides, so
    // left comes from width.
    EXPECT_EQ(block.GetRect("width", "up", "x", "down").left, -12);
    EXPECT_EQ(block.GetAttributeType("area"), ldl_Type::Rect);
    EXPECT_EQ(block.GetAttributeType("nothing"), ldl_Type::None);
    EXPECT_EQ(block.GetString("nothing"), nullptr);
}

TEST_F(LayoutTest, FaultsAreReportedWithTheirLineAndReadingGoesOn)
{
    const std::string longName(64, 'x');
    // Each text holds one fault and must give exactly one message. Blank lines count towards the
    // line number, a template must stand above the block that uses it, and a block with too long a
    // name is skipped together with what it holds, so the attribute in it causes no second
    // message.
    const struct
    {
        std::string text;
        std::string message;
    } k_Cases[] = {
        { "}\nint a 1", "Adding an attribute to an uninstantiated datablock." },
        { "a {\n\n string s text\n}", "Error line 3 file \"\" -\n\nStrings must be enclosed in quotes." },
        { "a {\n color s 1\n}", "Error line 2 file \"\" -\n\nUnrecognized attribute type \"color\"" },
        { "a {\n rect r [1, 2]\n}", "Error line 2 file \"\" -\n\nIllegal formatting for RECT." },
        { "a {\n int\n}", "Syntax Error - line 2 file \"\"" },
        { "a..b {\n int i 1\n}", "Syntax Error - line 1 file \"\"" },
        { "import file.ldl", "Error line 1 file \"\"\n\nSyntax for import files is -\n\timport \"<filename>\"" },
        { "import \"none.ldl\"", "Error line 1 file \"\"\n\nCould not find import file \"none.ldl\"" },
        { "a :b {\n}\nb {\n}", "Error -\n\n'b' template data block not found - line 1." },
        { longName + " {\n b {\n }\n int lost 1\n}",
            "Error line 1 file \"\" -\n\nName \"" + longName + "\" is too long." },
        { "a {\n int i 1\n string i \"x\"\n}", "Error line #3\n\nAttribute type doesn't match template data." },
    };
    for (const auto& c : k_Cases) {
        // The block added behind the fault shows that the parser found its way back to the
        // outermost level. Had it lost count of the braces, next would not be found under its
        // plain name.
        const auto& next = Read(c.text + "\nnext {\n int i 5\n}", "next");
        EXPECT_EQ(TakeMessages(), c.message + "|") << c.text;
        EXPECT_EQ(next.GetInt("i"), 5) << c.text;
    }
    EXPECT_EQ(m_layout.FindDataBlock("b"), nullptr);
}

TEST_F(LayoutTest, BracesDecideWhereALineBelongs)
{
    // A dotted name opens b inside a, and the one closing brace leaves both, so next is an
    // outermost block again. Closing c returns to b, which is why inB belongs there. Nothing
    // behind the dollar sign is read.
    Read("a.b {\n"
         " c {\n }\n"
         " int inB 1\n"
         "}\n"
         "next {\n int inNext 1\n}\n"
         "$ the text ends here\n"
         "late {\n}\n",
        "a.b.c");
    EXPECT_TRUE(m_layout.FindDataBlock("a.b")->HasAttribute("inB"));
    EXPECT_TRUE(m_layout.FindDataBlock("next")->HasAttribute("inNext"));
    EXPECT_EQ(m_layout.FindDataBlock("late"), nullptr);
    // With a second argument the name is looked up among the children of that block, again in any
    // letter case.
    EXPECT_EQ(m_layout.FindDataBlock("B", m_layout.FindDataBlock("a")), m_layout.FindDataBlock("a.b"));
}

TEST_F(LayoutTest, TheFirstTemplateWinsAndTheBodyWinsOverAll)
{
    const std::string templates = "first {\n int w 5\n part {\n  int w 50\n }\n}\n"
                                  "second {\n int w 7\n int h 8\n part {\n  int w 70\n  int h 80\n }\n}\n";
    // Both templates set w, and the first one named gives 5; h comes from second because first has
    // none. Children of the same name are merged by the same rule, giving 50 and 80.
    const auto& plain = Read(templates + "a : first:second {\n}", "a");
    EXPECT_EQ(plain.GetInt("w"), 5);
    EXPECT_EQ(plain.GetInt("h"), 8);
    ASSERT_EQ(plain.GetChildren().size(), 1u);
    EXPECT_EQ(plain.GetChildren()[0]->GetInt("w"), 50);
    EXPECT_EQ(plain.GetChildren()[0]->GetInt("h"), 80);
    // Merging fills the copy in a, so the template's own part must not gain the h of second.
    EXPECT_EQ(m_layout.FindDataBlock("first.part")->GetInt("h"), 0);

    // The word template before the name changes nothing here, nor does a missing space before the
    // brace. What the body sets replaces inherited values, also in a child: h becomes 90 while w
    // stays 50.
    const auto& own = Read(templates + "template a :first:second{\n int w 9\n part {\n  int h 90\n }\n}", "a");
    EXPECT_EQ(own.GetInt("w"), 9);
    EXPECT_EQ(m_layout.FindDataBlock("a.part")->GetInt("w"), 50);
    EXPECT_EQ(m_layout.FindDataBlock("a.part")->GetInt("h"), 90);
}

TEST_F(LayoutTest, ABlockIsNoTemplateOfItselfOrOfWhatItHolds)
{
    // While a is open it cannot be copied into c, as the copy would contain itself. Opening a
    // again under its own name is refused in the same way, yet the blocks it already had remain.
    Read("a {\n b {\n  c :a {\n  }\n }\n}\na :a {\n}", "a.b.c");
    EXPECT_EQ(TakeMessages(),
        "Error -\n\n'a' template data block not found - line 3.|"
        "Error -\n\n'a' template data block not found - line 7.|");
    EXPECT_TRUE(m_layout.FindDataBlock("a.b.c")->GetChildren().empty());

    // Blocks that double with each template end somewhere too.
    std::string doubling = "t0 {\n int i 1\n}\n";
    // Each block holds two copies of the one before, so t10 comes to 2047 blocks counting itself,
    // and t59 would come to 2 to the power of 60, less one. Reading must stop with a message long
    // before that, but still keep t10.
    for (int i = 1; i < 60; ++i) {
        const std::string one = std::to_string(i), last = std::to_string(i - 1);
        doubling += "t" + one + " {\n a :t" + last + " {\n }\n b :t" + last + " {\n }\n}\n";
    }
    Read(doubling, "t10");
    EXPECT_NE(TakeMessages(), "");
}

TEST_F(LayoutTest, SettersConvertNumbersAndRefuseOtherTypes)
{
    Read("a {\n double d 1\n int i 1\n string s \"x\"\n}", "a");
    ldl_DataBlock& block = *m_layout.FindDataBlock("a");
    EXPECT_TRUE(block.SetInt("d", 3));
    EXPECT_EQ(block.GetDouble("d"), 3.0);
    // Setting an int from a double rounds as reading does, so 2.5 is stored as 3.
    EXPECT_TRUE(block.SetDouble("i", 2.5));
    EXPECT_EQ(block.GetInt("i"), 3);
    EXPECT_EQ(TakeMessages(), "");

    EXPECT_FALSE(block.SetInt("s", 3));
    // Setters change attributes that exist and never add one; DefineBool below is the call that
    // creates it.
    EXPECT_FALSE(block.SetBool("retired", true));
    EXPECT_NE(TakeMessages().find("Cannot set attribute value 'retired' .. attribute not found"), std::string::npos);
    EXPECT_STREQ(block.GetString("s"), "x");
    EXPECT_TRUE(block.DefineBool("retired", true));
    EXPECT_TRUE(block.GetBool("retired"));
}

TEST_F(LayoutTest, CancelEndsTheProgram)
{
    m_machine.GetWindows().AnswerNext(plat::Answer::Cancel);
    // The exit happens in a child process started by the death test, so the test program itself
    // goes on.
    EXPECT_EXIT(ldl_Error("%s", "fault"), testing::ExitedWithCode(1), "");
}

TEST_F(LayoutTest, NumbersCanBeAddedAndMultiplied)
{
    const auto& block = Read("a {\n int i 2147483647\n int j -2147483648\n double d 1e300\n int colour 16777215\n"
                             " rect r [-3000000000, 5, 3000000000, 5]\n}",
        "a");
    // Numbers beyond this limit are cut to it on either side, even those too large for 32 bits.
    // The sum of two then fits an i32, and so does a product with up to 128: 16777215 * 128 is
    // 2147483520. The limit is 0xFFFFFF, so a full 24-bit number comes through unchanged.
    constexpr i32 k_Most = 16777215;
    EXPECT_EQ(block.GetInt("i"), k_Most);
    EXPECT_EQ(block.GetInt("j"), -k_Most);
    EXPECT_EQ(block.GetInt("d"), k_Most);
    EXPECT_EQ(block.GetInt("colour"), k_Most);
    EXPECT_EQ(block.GetRect("r", "", "", ""), (RECT { -k_Most, 5, k_Most, 5 }));
}

TEST_F(LayoutTest, ReadingTakesTimeByTheSizeOfATextNotByItsSquare)
{
    const struct
    {
        const char *begin, *line, *end; // the line's number follows its first letters
    } k_Cases[] = {
        { "a {\n", "int a%d 1\n", "}\n" },
        { "a {\n", "b%d {\n}\n", "}\n" },
        { "", "b%d {\n}\n", "" },
        { "a {\n}\n", "t%1$d {\n}\na :t%1$d {\n}\n", "" },
    };
    // Takes the shortest of three runs, as other work on the machine can only make a run longer.
    // The limit of 20 used below lies between the factor 8 expected for eight times the lines and
    // the 64 of quadratic reading.
    const auto measure = [&](const auto& c, int lines) {
        std::string text = std::string("first {\n}\n") + c.begin;
        for (int i = 0; i < lines; ++i) {
            char line[100];
            std::snprintf(line, sizeof(line), c.line, i);
            text += line;
        }
        std::clock_t best = 0;
        for (int i = 0; i < 3; ++i) {
            const std::clock_t start = std::clock();
            Read(text + c.end, "first");
            const std::clock_t time = std::clock() - start;
            best = i == 0 ? time : std::min(best, time);
        }
        return best;
    };
    for (const auto& c : k_Cases)
        EXPECT_LT(measure(c, 8'000), 20 * measure(c, 1'000)) << c.line; // 64 times as much by its square
}

TEST_F(LayoutTest, DamagedTextIsReadToItsEnd)
{
    constexpr std::string_view text = "base {\n"
                                      " int w 5\n"
                                      " double d 1.5\n"
                                      " part :x {\n"
                                      "  string s \"a\\tb\\\\\"\n"
                                      " }\n"
                                      "}\n"
                                      "import \"a\"\n"
                                      "template w.a :base:base.part {\n"
                                      " rect r [1, 2, 3, 4]\n"
                                      " part {\n"
                                      "  bool b TRUE\n"
                                      " }\n"
                                      "}\n"
                                      "# end\n"
                                      "$\n";
    // Nothing is expected of the blocks; ParseText only has to come back. A new parser for each
    // call keeps one text from influencing the next, and the size is passed along because the
    // bytes need not end in a zero.
    ReadDamaged(text, [](auto bytes) {
        ldl_Parser layout(nullptr, nullptr, false);
        layout.ParseText({ reinterpret_cast<const char*>(bytes.data()), bytes.size() });
    });
}
