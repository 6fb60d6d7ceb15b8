/*
 * Tests reading files out of an archive made of an index and a data file. Each archive test builds
 * both in memory with the writer; Open stores them as game files, opens them through prj_Open and
 * collects what the callback reports. Load then asks for a single file and turns a miss into a
 * dash. The cases cover the choice by language and damage to either part; the last test changes
 * the extension of a path on its own.
 */
#include "media/resources/project_archive.h"

#include "packer/project_archive_writer.h"
#include "support/machine_test.h"
#include "support/mutation.h"

class ProjectArchiveTest : public MachineTest
{
protected:
    bool Open(const ArchiveBytes& archive, char language = 'E')
    {
        WriteGameFile("a.map", archive.index);
        WriteGameFile("a.prj", archive.data);
        s_inserted.clear();
        // The names of index and data are derived from this one, so neither its extension nor its
        // case has to match.
        return prj_Open(
            "A.xyz", [](PrjItem item) { s_inserted.push_back(item.name + '.' + item.type); }, language);
    }

    static std::string Load(const char* name, const char* type)
    {
        const auto bytes = prj_Load(name, type);
        return bytes ? std::string(bytes->begin(), bytes->end()) : "-";
    }

    // Static because the callback captures nothing and could not reach a member of the test.
    inline static std::vector<std::string> s_inserted;
};

TEST_F(ProjectArchiveTest, TheLanguagesOwnFileComesFirst)
{
    // A file for one language carries its letter at the end of the type: TXTE wins over TXT for E,
    // while F has no file of its own and gets the plain one.
    const auto archive = WriteProjectArchive({ { "EIGHTLET", "TXT", "stored" }, { "ONE", "TXT", "plain" },
        { "TWO", "TXT", std::string(4000, 'a'), true }, { "ONE", "TXTE", "english" } });
    const struct
    {
        char language;
        const char *name, *type;
        std::string text;
    } k_Cases[] = { { 'E', "ONE", "TXT", "english" }, { 'F', "ONE", "TXT", "plain" },
        { 'E', "EIGHTLET", "TXT", "stored" }, { 'E', "EIGHTLETTERS", "TXT", "-" },
        { 'E', "TWO", "TXT", std::string(4000, 'a') }, { 'E', "ONE", "BMP", "-" }, { 'E', "THREE", "TXT", "-" } };
    for (const auto& c : k_Cases) {
        ASSERT_TRUE(Open(archive, c.language));
        EXPECT_EQ(Load(c.name, c.type), c.text) << c.name << c.language;
    }

    prj_Preload("TXTE");
    prj_Preload("TXT");
    // The language's file is reported as TXT, without its letter, so ONE appears twice.
    EXPECT_EQ(s_inserted, (std::vector<std::string> { "ONE.TXT", "EIGHTLET.TXT", "ONE.TXT", "TWO.TXT" }));
    prj_Close();
    EXPECT_EQ(Load("ONE", "TXT"), "-");
}

TEST_F(ProjectArchiveTest, DamageCostsTheFileAndNothingElse)
{
    const auto whole
        = WriteProjectArchive({ { "ONE", "TXT", "first" }, { "TWO", "TXT", std::string(400, 'a'), true } });
    // ONE is stored unpacked in 5 bytes, so the header of TWO begins here.
    const std::size_t second = sizeof(PrjItemHeader) + 5;
    const struct
    {
        const char* what;
        std::size_t offset;
        u32 value;
    } k_Cases[]
        = { { "an unpacker that the index does not name", second + offsetof(PrjItemHeader, method), 0x01900002 },
              { "packed bytes beyond the file", second + offsetof(PrjItemHeader, packedSize), 4000 },
              { "more than could ever be packed", second + offsetof(PrjItemHeader, unpackedSize), 0xFFFFFFF0 },
              { "damaged packed bytes", second + sizeof(PrjItemHeader), 0xFFFFFFFF } };
    for (const auto& c : k_Cases) {
        ArchiveBytes damaged = whole;
        std::memcpy(damaged.data.data() + c.offset, &c.value, sizeof(c.value));
        ASSERT_TRUE(Open(damaged)) << c.what;
        EXPECT_EQ(Load("ONE", "TXT"), "first") << c.what;
        EXPECT_EQ(Load("TWO", "TXT"), "-") << c.what;
    }

    // Every index shorter than the whole must fail to open, even an empty one.
    for (std::size_t size = 0; size < whole.index.size(); size++) {
        ArchiveBytes cut = whole;
        cut.index.resize(size);
        ASSERT_FALSE(Open(cut)) << size;
    }
}

TEST_F(ProjectArchiveTest, DamagedArchivesAreReadWithinTheirBounds)
{
    const auto whole = WriteProjectArchive({ { "ONE", "TXT", "first" }, { "TWO", "TXT", "second second", true } });
    // Results are ignored: a damaged archive may yield a file or nothing, but reading it has to
    // return.
    const auto readAll = [] {
        for (const char* name : { "ONE", "TWO" })
            prj_Load(name, "TXT");
        prj_Preload("TXT");
    };
    ReadDamaged(whole.index, [&](std::span<const u8> index) {
        Open({ { index.begin(), index.end() }, whole.data });
        readAll();
    });
    ReadDamaged(whole.data, [&](std::span<const u8> data) {
        Open({ whole.index, { data.begin(), data.end() } });
        readAll();
    });
}

TEST(ChangeExtension, OnlyOfTheFileItself)
{
    // Only a dot in the last part of the path starts an extension; in a.b\file it belongs to the
    // folder.
    const struct
    {
        const char *path, *changed;
    } k_Cases[] = { { "KX3SHELL.PRJ", "KX3SHELL.map" }, { "a.b.c", "a.b.map" }, { "name", "name" },
        { "a.b\\file", "a.b\\file" }, { "a.b/file.x", "a.b/file.map" } };
    for (const auto& c : k_Cases)
        EXPECT_EQ(ChangeExtension(c.path, "map"), c.changed);
}
