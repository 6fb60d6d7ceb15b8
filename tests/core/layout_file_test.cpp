/*
 * Writes small layout files, reads them with the parser and compares whole databases as text. The
 * usual round is to describe what was read, let the parser write its files, read those with a new
 * parser and expect the same description. Fixed cases cover templates, imports, messages and
 * folders; LayoutMaker adds random files that are the same for the same seed. Files are created in
 * the game folder before the parser that reads them.
 */
#include "core/base/text.h"
#include "core/layout/layout.h"
#include "support/machine_test.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <random>
#include <sstream>
#include <utility>

class LayoutFileTest : public MachineTest
{
protected:
    // Every value of a database, one a line, in an order that does not depend on the text that it was read from.
    static std::string Describe(const ldl_Parser& layout)
    {
        std::vector<std::string> lines;
        for (const auto& block : layout.GetBlocks())
            Describe(*block, lines);
        // The writer may put blocks in another order than the source, so only sorted lines can be
        // compared.
        std::ranges::sort(lines);
        std::string text;
        for (const std::string& line : lines)
            text += line + "\n";
        return text;
    }

    // The parser lives only for this call, so nothing but the files connects one reading with the
    // next.
    std::string ReadAndDescribe(const char* file) { return Describe(ldl_Parser(file, nullptr, true)); }

    // Writes what was read back to its files and reads those.
    std::string RewriteAndDescribe(const char* file)
    {
        EXPECT_TRUE(ldl_Parser(file, nullptr, true).WriteFiles());
        return ReadAndDescribe(file);
    }

    std::string GetMessages()
    {
        std::string messages;
        for (const plat::Box& box : m_machine.GetWindows().GetBoxes())
            messages += box.text + "|";
        return messages;
    }

private:
    // A block has a line of its own, so empty ones count as well, and that line names its file, so
    // a block that moves to another file shows up. Full names keep lines of different blocks apart
    // after sorting.
    static void Describe(const ldl_DataBlock& block, std::vector<std::string>& lines)
    {
        lines.push_back(block.GetFullName() + " in " + block.GetDefiningFile()->name);
        for (const auto& [name, value] : block.GetAttributes()) {
            const auto print = [&]<class T>(const T& v) {
                std::ostringstream text;
                text << block.GetFullName() << "." << name << " = ";
                // A RECT cannot be printed with <<, so its sides are written one by one; the
                // branch is chosen at compile time for each type in the variant.
                if constexpr (std::is_same_v<T, RECT>)
                    text << v.left << " " << v.top << " " << v.right << " " << v.bottom;
                else
                    text << v;
                lines.push_back(text.str());
            };
            std::visit(print, value);
        }
        for (const auto& child : block.GetChildren())
            Describe(*child, lines);
    }
};

TEST_F(LayoutFileTest, AFileIsWrittenInItsSections)
{
    // The file is created in capitals and opened in small letters; the same file must be found and
    // written back, while its heading uses the name that was asked for.
    WriteGameFile("MAIN.LDL",
        "import \"b.ldl\"\n"
        "look {\n string font \"a\\\\b\"\n rect r [1,2,3,4]\n part {\n  int i 1\n }\n}\n"
        "menu :look {\n double d 0.5\n string font \"A\\\\b\"\n}\n");
    WriteGameFile("b.ldl", "other {\n bool on TRUE\n}");
    std::filesystem::permissions(m_gameFolder.GetPath() / "MAIN.LDL", std::filesystem::perms(0444)); // no obstacle
    EXPECT_TRUE(ldl_Parser("main.ldl", nullptr, true).WriteFiles());

    // Both are 39 characters wide: 2 + 35 + 2 for the second.
    const std::string rule(39, '#'), line = "##" + std::string(35, '-') + "##\n";
    std::string text = ReadGameFile("MAIN.LDL");
    const std::size_t date = text.find("# Last Access: ");
    ASSERT_NE(date, text.npos);
    // The date changes with each run, so its whole line is cut out, newline included.
    text.erase(date, text.find('\n', date) + 1 - date);
    // look goes among the templates because menu uses it. menu repeats the rect that it has from
    // look but not the part, and the imported block is left to its own file.
    EXPECT_EQ(text,
        rule + "\n# File: main.ldl\n" + rule + "\n" + line + "##              Imports              ##\n" + line
            + "import \"b.ldl\"\n" + "\n" + line + "##             Templates             ##\n" + line
            + "look {\n\tstring\tfont\t\"a\\\\b\"\n\trect\tr\t[1, 2, 3, 4]\n\tpart {\n\t\tint\ti\t1\n\t}\n}\n\n" + "\n"
            + line + "##                Data               ##\n" + line
            + "menu:look {\n\tstring\tfont\t\"A\\\\b\"\n\trect\tr\t[1, 2, 3, 4]\n\tdouble\td\t0.500000\n}\n\n"
            + "\n$\n");
}

TEST_F(LayoutFileTest, WritingLosesNothing)
{
    // Each case is a place where a value could be lost because a template seems to supply it. With
    // w at 5 in t1 and 7 in t2, leaving out the 7 of the block itself could turn it into 5 on the
    // next reading.
    const struct
    {
        const char* what;
        const char* text;
    } k_Cases[] = {
        { "a template of a template", "zz {\n int w 1\n}\na :zz {\n int h 2\n}\nmenu :a {\n}" },
        { "a template inside another block", "zz {\n part {\n  int w 1\n }\n}\na {\n x :zz.part {\n }\n}" },
        { "a template beside the block", "a {\n z {\n  int w 1\n }\n x :a.z {\n }\n}\nb :a {\n}" },
        { "the value of the template applied first", "t1 {\n int w 5\n}\nt2 {\n int w 7\n}\na :t1:t2 {\n int w 7\n}" },
        { "a list opened twice", "t1 {\n int w 5\n}\nt2 {\n int w 7\n int h 1\n}\na :t1 {\n}\na :t2:t1 {\n}" },
        { "a copy that lists templates",
            "u {\n int w 1\n int h 1\n c {\n  int i 1\n }\n}\n"
            "t {\n part :u {\n  int w 2\n  c {\n   int i 2\n  }\n }\n}\na :t {\n}\nb :a {\n part {\n  int h 3\n }\n}" },
        { "letter case of texts", "t {\n string s \"Yes\"\n}\na :t {\n string s \"YES\"\n}" },
        { "names that mean something else",
            "template #a {\n int w 1\n}\ntemplate import {\n}\ntemplate $x {\n int i 1\n}" },
        { "a text without quotes", "a {\n string s \"\n string t a\\\"b\n}" },
        { "a template for an imported file", "t {\n int w 1\n}\nimport \"sub\\b.ldl\"\nc :bb {\n int w 2\n}" },
    };
    // Uses t from the file that imports it, so it can only be read after t. Only the last case
    // imports it.
    WriteGameFile("sub\\b.ldl", "bb :t {\n int h 1\n}");
    for (const auto& c : k_Cases) {
        WriteGameFile("main.ldl", c.text);
        const std::string before = ReadAndDescribe("main.ldl");
        // Two empty descriptions would be equal, so a file that could not be read must fail here.
        EXPECT_NE(before, "") << c.what;
        EXPECT_EQ(RewriteAndDescribe("main.ldl"), before) << c.what;
        // The second round starts from the writer's own output, which must survive as well as the
        // text written by hand.
        EXPECT_EQ(RewriteAndDescribe("main.ldl"), before) << c.what;
    }
    // Looks at the last case: bb belongs to the imported file, even though its template is in the
    // main one.
    EXPECT_EQ(ReadGameFile("main.ldl").find("bb:t"), std::string::npos);
    EXPECT_NE(ReadGameFile("sub\\b.ldl").find("bb:t"), std::string::npos);
}

// Templates are complete before their first use, as the writer leaves them.
class LayoutMaker
{
public:
    // The seed alone decides the files, so a failing one can be made again from its number.
    explicit LayoutMaker(u32 seed)
        : m_random(seed)
    { }

    // Three files; the first imports the second, somewhere one of them the third.
    std::array<std::string, 3> Make()
    {
        std::array<std::string, 3> files;
        MakeFile(files, 0);
        return files;
    }

private:
    // The limit must not be 0. The remainder gives the same numbers with every library, which the
    // standard distributions do not promise.
    u32 Below(u32 limit) { return m_random() % limit; }

    // Blocks are made in the order in which the parser will meet them: the imported file is made
    // in full at the place of its import, so blocks after it may use its templates. The import
    // index is below the count and is therefore always reached; the last file imports nothing,
    // which ends the recursion.
    void MakeFile(std::array<std::string, 3>& files, std::size_t number)
    {
        const u32 count = 1 + Below(8);
        const u32 import = Below(count);
        for (u32 i = 0; i < count; ++i) {
            if (i == import && number + 1 < files.size()) {
                files[number] += "import \"" + std::to_string(number + 1) + ".ldl\"\n";
                MakeFile(files, number + 1);
            }
            const std::string name = "top" + std::to_string(m_random());
            m_open = { name };
            MakeBlock(files[number], name, 0);
            Ended();
        }
    }

    // Expects the full name of the block as the last entry of m_open. A top block lists up to
    // three templates. Deeper down Below(8) / 6 is 1 only for 6 and 7, so about one block in four
    // has a single one.
    void MakeBlock(std::string& text, const std::string& name, std::size_t depth)
    {
        const std::string indent(depth, '\t');
        text += indent + name;
        // Few inside others: blocks would multiply.
        for (u32 i = depth == 0 ? Below(4) : Below(8) / 6; i > 0 && !m_templates.empty(); --i)
            text += ":" + m_templates[Below(static_cast<u32>(m_templates.size()))];
        text += " {\n";
        // There are only three names for each type, so a block often sets one twice or sets one
        // that a template has too.
        for (u32 i = Below(5); i > 0; --i)
            text += indent + MakeAttribute();
        // Below(1) is 0, so blocks at depth 2 have no children and the nesting ends there.
        for (u32 i = Below(depth < 2 ? 4 : 1); i > 0; --i) {
            // With four letters to choose from, the same child is at times opened twice or meets
            // one from a template.
            const std::string child(1, static_cast<char>('a' + Below(4)));
            m_open.push_back(m_open.back() + "." + child);
            MakeBlock(text, child, depth + 1);
            // A finished child waits here until its top block is closed; as a template at once, it
            // could be used inside a block that is still open.
            m_ended.push_back(m_open.back());
            m_open.pop_back();
        }
        text += indent + "}\n";
    }

    // Runs after a top block is closed and makes it and everything inside it available as
    // templates.
    void Ended()
    {
        m_templates.push_back(m_open.front());
        m_templates.insert(m_templates.end(), m_ended.begin(), m_ended.end());
        m_ended.clear();
    }

    // Names start with a letter for their type, so one name cannot occur with two types. Fractions
    // of .25 are exact in binary and fit into the six decimals that are written.
    std::string MakeAttribute()
    {
        const std::string number = std::to_string(Below(3));
        switch (Below(5)) {
        case 0: return "\tint\ti" + number + "\t" + std::to_string(Below(4)) + "\n";
        case 1: return "\tdouble\td" + number + "\t" + std::to_string(Below(4)) + ".25\n";
        // One of the two texts has an escaped newline and quote, which the writer must escape
        // again.
        case 2: return "\tstring\ts" + number + "\t\"" + (Below(2) != 0 ? "\\n\\\"" : "Text") + number + "\"\n";
        case 3: return "\tbool\tb" + number + "\t" + (Below(2) != 0 ? "TRUE" : "FALSE") + "\n";
        default: return "\trect\tr" + number + "\t[0, 1, 2, " + std::to_string(Below(3)) + "]\n";
        }
    }

    std::mt19937 m_random;
    // m_open is the path of open blocks as full names, the innermost last; m_ended holds finished
    // children of the current top block; m_templates holds all that may be used.
    std::vector<std::string> m_open, m_ended, m_templates;
};

TEST_F(LayoutFileTest, EveryFileIsTheSameAfterItWasWritten)
{
    // RewriteAndDescribe only expects that writing succeeds and goes on, so the loop itself has to
    // stop after a failure.
    for (u32 seed = 0; seed < 15 && !HasFailure(); ++seed) {
        const auto files = LayoutMaker(seed).Make();
        for (std::size_t i = 0; i < files.size(); ++i)
            WriteGameFile(std::to_string(i) + ".ldl", files[i]);
        const std::string before = ReadAndDescribe("0.ldl");
        // A message would mean that something was not read, and a database with a gap could still
        // equal itself after writing.
        ASSERT_EQ(GetMessages(), "") << files[0] << files[1] << files[2];
        ASSERT_EQ(RewriteAndDescribe("0.ldl"), before) << "seed " << seed << "\n" << files[0] << files[1] << files[2];
        ASSERT_EQ(RewriteAndDescribe("0.ldl"), before) << "seed " << seed;
    }
}

TEST_F(LayoutFileTest, FilesAreImportedOnceAndMissingOnesStayMissing)
{
    // main.ldl leads to one.ldl, that to deep.ldl in the same folder, and that back to main.ldl,
    // which is being read already. two.ldl is first reached from deep.ldl, so the import in
    // main.ldl adds nothing. "ONE.ldl" counts as the file read from sub, so only none.ldl is
    // reported missing.
    WriteGameFile(
        "main.ldl", "import \"sub\\one.ldl\"\nimport \"two.ldl\"\nimport \"ONE.ldl\"\nimport \"none.ldl\"\nlast {\n}");
    WriteGameFile("sub\\one.ldl", "import \"deep.ldl\"\none {\n$\n}");
    WriteGameFile("sub\\deep.ldl", "import \"..\\main.ldl\"\nimport \"..\\two.ldl\"\ndeep {\n}");
    WriteGameFile("two.ldl", "two {\n}\n\nfault");

    ldl_Parser layout("main.ldl", nullptr, true);
    EXPECT_EQ(Describe(layout), "deep in deep.ldl\nlast in main.ldl\none in one.ldl\ntwo in two.ldl\n");
    EXPECT_EQ(GetMessages(),
        "Adding an attribute to an uninstantiated datablock.|"
        "Error line 4 file \"main.ldl\"\n\nCould not find import file \"none.ldl\"|");

    EXPECT_TRUE(layout.WriteFiles());
    // Writing must not create the file that could not be found.
    EXPECT_FALSE(m_machine.GetFiles().Exists("none.ldl"));
    EXPECT_EQ(ReadGameFile("main.ldl").find("two.ldl"), std::string::npos); // sub\deep.ldl has it
    EXPECT_EQ(ReadAndDescribe("main.ldl"), Describe(layout));
}

TEST_F(LayoutFileTest, WritingStopsAtAFileThatHasNoPlace)
{
    WriteGameFile("main.ldl", "a {\n}");
    // A file with the name that is later asked for as a folder.
    WriteGameFile("taken", "a plain file");

    // The second argument is the folder to write to; both of its levels are created.
    EXPECT_TRUE(ldl_Parser("main.ldl", "written\\here", true).WriteFiles());
    EXPECT_EQ(ReadAndDescribe("written\\here\\main.ldl"), "a in main.ldl\n");
    EXPECT_EQ(GetMessages(), "");

    EXPECT_FALSE(ldl_Parser("main.ldl", "taken", true).WriteFiles());
    EXPECT_EQ(GetMessages(), "Couldn't create folder \"taken\\\"|");

    // Without a file name of its own the parser can still load text, but the blocks belong to no
    // file and there is nowhere to write them.
    ldl_Parser nameless(nullptr, nullptr, true);
    nameless.LoadFile("main.ldl");
    EXPECT_EQ(Describe(nameless), "a in \n");
    EXPECT_FALSE(nameless.WriteFiles());

    WriteGameFile("main.ldl", "b {\n odd i 1\n}");
    nameless.LoadFile("main.ldl");
    // Only the end is compared, because messages from before come first. The block stays without
    // the attribute, and a from the earlier load is still there.
    EXPECT_TRUE(GetMessages().ends_with("Error line 2 file \"main.ldl\" -\n\nUnrecognized attribute type \"odd\"|"));
    EXPECT_EQ(Describe(nameless), "a in \nb in \n");
}

// As the shell's resource cache does: the bytes of the file and nothing behind them.
class BareLoader : public ozu_FileLoader
{
public:
    u8* Load(const char*, u32* size) override
    {
        // Ends in the middle of a number, with no brace, newline or zero behind it, so a reader
        // that goes by anything but the size runs past the buffer.
        constexpr std::string_view text = "a {\n int i 12";
        *size = text.size();
        return static_cast<u8*>(std::memcpy(new u8[text.size()], text.data(), text.size()));
    }
    // Clears the caller's pointer before deleting, so a second call with it does nothing.
    void Free(u8** data) override { delete[] std::exchange(*data, nullptr); }
};

TEST_F(LayoutFileTest, TextsAreReadThroughTheLoaderWithinTheirSize)
{
    // Declared before the parser and so destroyed after it, as the parser keeps a pointer to its
    // loader.
    BareLoader loader, other;
    ldl_Parser layout(nullptr, nullptr, true);
    EXPECT_EQ(layout.SetFileLoader(&loader), nullptr);
    // A null loader is refused: the call gives back null and the first loader stays, as the load
    // after it and the last check show.
    EXPECT_EQ(layout.SetFileLoader(nullptr), nullptr);
    EXPECT_TRUE(layout.LoadFile("any"));
    // The block counts although it was not closed, and the number ends where the text does.
    EXPECT_EQ(layout.FindDataBlock("a")->GetInt("i"), 12);
    EXPECT_EQ(layout.SetFileLoader(&other), &loader);
}
