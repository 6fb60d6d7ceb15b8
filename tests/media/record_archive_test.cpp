/*
 * Builds folders and .zfs archives in the game folder, adds them to one archive object with
 * AddPath and reads records back by name. Get turns a lookup into plain text, so a test can
 * compare found and lost records in the same way. The damage tests patch the bytes of a
 * well-formed archive through the writer's own structs, so they depend on its layout, where the
 * blocks stand at the end of the file. Close comes between rounds, because paths otherwise add up
 * and an earlier one would answer first.
 */
#include "media/resources/record_archive.h"

#include "packer/record_archive_writer.h"
#include "support/machine_test.h"
#include "support/mutation.h"

class RecordArchiveTest : public MachineTest
{
protected:
    // Gives "-" for a lost record, so no test record may have that text as its content. An empty
    // record would give an empty string instead.
    std::string Get(std::string_view name)
    {
        const auto record = m_zfs.GetRecord(name);
        return record ? std::string(record->begin(), record->end()) : "-";
    }

    static std::vector<u8> Bytes(std::string_view text) { return { text.begin(), text.end() }; }

    ozu_Zfs m_zfs;
};

TEST_F(RecordArchiveTest, TheFirstPathThatHasANameCounts)
{
    // The stored names, the added paths and the requests differ in case on purpose:
    // "loose/One.rim" is added as "Loose" and asked for as "ONE.RIM".
    WriteGameFile("loose/One.rim", "loose one");
    WriteGameFile("loose/empty.rim", "");
    WriteGameFile("loose/A name that is too long.rim", "");
    WriteGameFile("loose/.hidden", "");
    WriteGameFile("first.zfs", WriteZfs({ { "one.rim", Bytes("first one") }, { "TWO.rim", Bytes("first two") } }));
    WriteGameFile("second.zfs", WriteZfs({ { "two.rim", Bytes("second two") }, { "exactly15chars.", Bytes("cut") } }));

    EXPECT_TRUE(m_zfs.AddPath("Loose"));
    EXPECT_TRUE(m_zfs.AddPath("first.ZFS"));
    EXPECT_TRUE(m_zfs.AddPath("second.zfs"));
    const struct
    {
        // A name counts for 15 characters. "exactly15chars." has just that many, so the longer
        // request finds it. The long loose name is listed under its first 15 characters, "a name
        // that is ", and opening it under that name fails.
        const char *name, *text, *error;
    } k_Cases[] = { { "ONE.RIM", "loose one", "" }, { "Two.rim", "first two", "" },
        { "exactly15chars.and more", "cut", "" }, { "three.rim", "-", "Couldn't find record \"three.rim\"" },
        { ".hidden", "-", "Couldn't find record \".hidden\"" },
        { "empty.rim", "-", "Could not read file \"Loose\\empty.rim\"" },
        { "A name that is too long.rim", "-", "Couldn't open file \"Loose\\a name that is \"" } };
    for (const auto& c : k_Cases) {
        EXPECT_EQ(Get(c.name), c.text) << c.name;
        // The last error is compared only after a failed lookup. The rows that succeed leave its
        // text open.
        if (*c.error != 0) {
            EXPECT_EQ(m_zfs.GetLastError(), c.error);
        }
    }

    m_zfs.Close();
    EXPECT_FALSE(m_zfs.HasRecord("one.rim"));
}

// The lost numbers show 100 entries to a block, so 250 records need three blocks. Each record
// holds the square of its number, which reveals a mix-up between blocks.
TEST_F(RecordArchiveTest, BlocksAreChained)
{
    std::vector<std::pair<std::string, std::vector<u8>>> records;
    for (int i = 0; i < 250; i++)
        records.push_back({ std::to_string(i) + ".rim", Bytes(std::to_string(i * i)) });
    auto file = WriteZfs(records);

    // An empty name ends its block, a deleted entry only itself.
    const auto entry = [&file](int block, int index) {
        // Counts blocks back from the end of the file, where the first of the chain lies last. The
        // u32 that is skipped is the link to the next block, and the index then moves in whole
        // entries.
        return reinterpret_cast<ZfsEntry*>(file.data() + file.size() - (block + 1) * sizeof(ZfsBlock) + sizeof(u32))
            + index;
    };
    // Entry 50 of block 0 is record 50, so 50 to 99 are lost while the chain goes on to block 1.
    // There, entry 50 is record 150.
    entry(0, 50)->name[0] = 0;
    entry(1, 50)->flags = 3;
    // Record 151 must still be found: a value of 2 does not delete, while the 3 on its neighbour
    // does.
    entry(1, 51)->flags = 2;
    WriteGameFile("many.zfs", file);

    ASSERT_TRUE(m_zfs.AddPath("many.zfs"));
    for (int i = 0; i < 250; i++)
        EXPECT_EQ(Get(std::to_string(i) + ".rim"), (i >= 50 && i < 100) || i == 150 ? "-" : std::to_string(i * i)) << i;
}

// Each case overwrites one u32 in a fresh copy. A bad header or chain makes AddPath fail, but a
// bad entry costs only its record and AddPath still succeeds.
TEST_F(RecordArchiveTest, ADamagedArchiveAddsNothing)
{
    const auto whole = WriteZfs({ { "one.rim", Bytes("one") } });
    // One record needs one block, so this is the offset of the only block. Moving the first link
    // to block + 1 leaves the block one byte too long for the file.
    const u32 block = static_cast<u32>(whole.size() - sizeof(ZfsBlock));
    const struct
    {
        std::size_t offset;
        u32 value;
        const char* error; // null: only the record is lost
    } k_Cases[] = { { offsetof(ZfsHeader, magic), 0, "Invalid header in file \"a.zfs\"" },
        { offsetof(ZfsHeader, version), 2, "Invalid header in file \"a.zfs\"" },
        { offsetof(ZfsHeader, nameSize), 32, "Invalid header in file \"a.zfs\"" },
        { offsetof(ZfsHeader, blockEntries), 50, "Invalid header in file \"a.zfs\"" },
        { offsetof(ZfsHeader, firstBlock), block + 1, "File \"a.zfs\" is corrupt" },
        { block, block, "File \"a.zfs\" is corrupt" }, // names itself as the next one
        { block, 0xFFFFFFFF, "File \"a.zfs\" is corrupt" },
        { block + offsetof(ZfsBlock, entries) + offsetof(ZfsEntry, size), 0xFFFFFFFF, nullptr },
        { block + offsetof(ZfsBlock, entries) + offsetof(ZfsEntry, offset), 0xFFFFFFFF, nullptr } };
    for (const auto& c : k_Cases) {
        auto damaged = whole;
        std::memcpy(damaged.data() + c.offset, &c.value, sizeof(c.value));
        WriteGameFile("a.zfs", damaged);
        m_zfs.Close();
        EXPECT_EQ(m_zfs.AddPath("a.zfs"), c.error == nullptr);
        if (c.error != nullptr) {
            EXPECT_EQ(m_zfs.GetLastError(), c.error);
        }
        EXPECT_FALSE(m_zfs.HasRecord("one.rim"));
    }

    // Twenty bytes are less than a header, which has an error of its own, apart from that for a
    // file that cannot be opened.
    WriteGameFile("a.zfs", std::span(whole).first(20));
    EXPECT_FALSE(m_zfs.AddPath("a.zfs"));
    EXPECT_EQ(m_zfs.GetLastError(), "Could not read header of file \"a.zfs\"");
    EXPECT_FALSE(m_zfs.AddPath("missing.zfs"));
    EXPECT_EQ(m_zfs.GetLastError(), "Could not open file \"missing.zfs\"");
}

// The cut takes away the blocks at the end, yet "one.rim" is still found: the directory is read by
// AddPath and the content only on request. Its three bytes lie before byte 1000, while the 100,000
// of "two.rim" reach beyond it.
TEST_F(RecordArchiveTest, AnArchiveMayBeCutWhileItIsOpen)
{
    WriteGameFile("a.zfs", WriteZfs({ { "one.rim", Bytes("one") }, { "two.rim", std::vector<u8>(100'000) } }));
    ASSERT_TRUE(m_zfs.AddPath("a.zfs"));
    std::filesystem::resize_file(m_gameFolder.GetPath() / "a.zfs", 1000);
    EXPECT_EQ(Get("one.rim"), "one");
    EXPECT_EQ(Get("two.rim"), "-");
    EXPECT_EQ(m_zfs.GetLastError(), "Could not read record \"two.rim\" from \"a.zfs\"");
}

TEST_F(RecordArchiveTest, DamagedArchivesAreReadWithinTheirBounds)
{
    // No result is compared, since a damaged copy may keep or lose either record. The test is that
    // the reads end without leaving the buffers.
    ReadDamaged(
        WriteZfs({ { "one.rim", Bytes("one") }, { "two.rim", Bytes("two") } }), [this](std::span<const u8> file) {
            WriteGameFile("a.zfs", file);
            m_zfs.Close();
            m_zfs.AddPath("a.zfs");
            Get("one.rim");
            Get("two.rim");
        });
}

TEST_F(RecordArchiveTest, ThereAreSixteenPaths)
{
    // The folder has ".zfs" within its name but not at the end, so it must be taken as a folder
    // and not opened as an archive.
    WriteGameFile("a.zfs.bak/one.rim", "one");
    EXPECT_TRUE(m_zfs.AddPath("nowhere")); // takes no place
    // The same path may be added repeatedly and takes a new place each time. That 16 still fit
    // after "nowhere" proves that a missing folder is accepted without using one.
    for (int i = 0; i < 16; i++)
        EXPECT_TRUE(m_zfs.AddPath("a.zfs.bak"));
    EXPECT_FALSE(m_zfs.AddPath("a.zfs.bak"));
    EXPECT_EQ(m_zfs.GetLastError(), "Couldn't add \"a.zfs.bak\", too many paths");
    EXPECT_EQ(Get("one.rim"), "one");
}
