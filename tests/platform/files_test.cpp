/*
 * Checks file access below a root folder on a real disk: finding names, listing, reading,
 * replacing, locking, and what is left after a kill or a failed write. The root is the folder
 * "game" inside a larger temporary folder, so a test can also put files beside it. Most tests
 * change the disk with m_outside and look through m_files, or the other way round, so that neither
 * side vouches for itself.
 */
#include "platform/files.h"

#include "support/bytes.h"
#include "support/child_process.h"
#include "support/full_disk.h"
#include "support/temp_folder.h"

#include <gtest/gtest.h>

#include <fcntl.h>
#include <sys/stat.h>

#include <cerrno>
#include <csignal>

namespace fs = std::filesystem;

class FilesTest : public testing::Test
{
protected:
    std::string Read(std::string_view path)
    {
        // A missing file gives a text of its own, so it cannot pass for an empty one.
        const auto bytes = m_files.Read(path);
        return bytes ? std::string(bytes->begin(), bytes->end()) : "(not found)";
    }

    std::vector<std::string> List(std::string_view folder, std::string_view pattern)
    {
        std::vector<std::string> names;
        for (const auto& found : m_files.List(folder, pattern))
            names.push_back(found.name);
        return names;
    }

    std::vector<std::string> NamesOnDisk(const fs::path& folder)
    {
        std::vector<std::string> names;
        for (const auto& entry : fs::directory_iterator(folder))
            names.push_back(entry.path().filename());
        return names;
    }

    // As a disk that counts whole seconds would tell it, or one whose clock is wrong.
    void SetFolderTime(std::time_t seconds)
    {
        // Access and modification time both get whole seconds. Adding or removing an entry moves
        // the folder's time, so tests set it again after a change to take that hint away.
        const timespec k_Times[] = { { seconds, 0 }, { seconds, 0 } };
        ASSERT_EQ(utimensat(AT_FDCWD, m_root.c_str(), k_Times, 0), 0);
    }

    TempFolder m_outside;
    // The comma creates the folder before its path is used. The order of the members matters too:
    // m_outside has to exist before m_root, and m_root before m_files.
    fs::path m_root = (fs::create_directory(m_outside.GetPath() / "game"), m_outside.GetPath() / "game");
    plat::DiskFiles m_files { m_root };
};

TEST_F(FilesTest, NamesAreFoundInAnyCaseAndWithEitherSeparator)
{
    // Two names that differ only in case can stand side by side only on a disk that tells case
    // apart, which this test needs.
    m_outside.Write("game/Shell/Pilots.txt", "pilots");
    m_outside.Write("game/Shell/PILOTS.txt", "twin");

    // The file name itself is spelled exactly in each path, because the twin would match as well;
    // what varies is the folder's case, the separators and the dots. There is no folder "mission",
    // so "mission\.." has to cancel out without a look at the disk.
    for (const char* path : { "Shell\\Pilots.txt", "Shell/Pilots.txt", ".\\SHELL\\Pilots.txt", "\\shell\\\\Pilots.txt",
             "mission\\..\\Shell\\Pilots.txt" })
        EXPECT_EQ(Read(path), "pilots") << path;
    EXPECT_EQ(Read("shell\\PILOTS.txt"), "twin"); // of two, the one that is written exactly so
    // Exists means a file: a folder does not count, and a path cannot lead on through a file.
    EXPECT_FALSE(m_files.Exists("Shell"));
    EXPECT_FALSE(m_files.Exists("Shell\\Pilots.txt\\x"));

    // A name that appears later is seen, though the folder was just looked at.
    EXPECT_FALSE(m_files.Exists("shell\\late.txt"));
    // Written past m_files, so the earlier "no" for this name must not be remembered as final.
    m_outside.Write("game/Shell/LATE.txt", "late");
    EXPECT_TRUE(m_files.Exists("Shell\\late.txt"));
    EXPECT_TRUE(m_files.Remove("Shell\\late.txt"));
    EXPECT_FALSE(m_files.Exists("Shell\\LATE.txt"));
}

TEST_F(FilesTest, NewNamesAreSeenOnDisksWithCoarseTimes)
{
    const std::time_t now = std::time(nullptr), k_LongAgo = 1'000'000'000;
    // The folder shows the same second before and after "theirs" appears, so its time cannot give
    // the new file away. As that second is so recent, an earlier look at the folder must not be
    // relied on.
    SetFolderTime(now - 1);
    EXPECT_FALSE(m_files.Exists("theirs"));
    m_outside.Write("game/theirs", "");
    SetFolderTime(now - 1);
    EXPECT_TRUE(m_files.Exists("theirs"));

    // What the program writes itself is there at once, whatever the time says: it may be 0 as well.
    for (const std::time_t time : { k_LongAgo, std::time_t { 0 } }) {
        // The root's time is put back before each look, so it reads the same whether the file was
        // just made or just removed. The right answer has to come from what m_files knows of its
        // own changes.
        const auto expect = [&](bool exists, const char* path) {
            SetFolderTime(time);
            EXPECT_EQ(m_files.Exists(path), exists) << path << " at " << time;
        };
        expect(false, "ours");
        EXPECT_TRUE(m_files.Replace("Ours", Bytes("x")));
        expect(true, "ours");
        expect(false, "sub\\ours");
        EXPECT_TRUE(m_files.MakeFolders("Sub"));
        EXPECT_TRUE(m_files.Append("sub\\Ours", "x"));
        expect(true, "SUB\\ours");
        EXPECT_TRUE(m_files.Remove("ours"));
        EXPECT_TRUE(m_files.Remove("sub\\ours"));
        // Works only on an empty folder, hence the Remove before it. The second round then begins
        // without "Sub", though m_files is still the same object.
        fs::remove(m_root / "Sub");
    }
}

TEST_F(FilesTest, NoPathLeavesTheRoot)
{
    m_outside.Write("secret.txt", "secret");
    m_outside.Write("game/inside.txt", "inside");
    const std::string absolute = m_outside.GetPath() / "secret.txt";

    // "x\..\..\secret.txt" goes one down and two up, so it ends beside the root like the first
    // path. The last one is given its length of 12 to keep the zero byte and the "x" behind it;
    // cut off at the zero it would name inside.txt, which exists.
    for (const std::string& path : { std::string("..\\secret.txt"), std::string("x\\..\\..\\secret.txt"), absolute,
             std::string("inside.txt\0x", 12) }) {
        EXPECT_FALSE(m_files.Exists(path)) << path;
        EXPECT_FALSE(m_files.ReadText(path)) << path;
        EXPECT_FALSE(m_files.Open(path)) << path;
        EXPECT_FALSE(m_files.Replace(path, Bytes("x"))) << path;
        EXPECT_FALSE(m_files.Append(path, "x")) << path;
        EXPECT_FALSE(m_files.Remove(path)) << path;
    }
    EXPECT_FALSE(m_files.MakeFolders("..\\sub"));
    EXPECT_EQ(m_outside.Read("secret.txt"), "secret");
    // Read accepts the absolute path that ReadText, Open and the writing calls above refuse.
    EXPECT_EQ(Read(absolute), "secret"); // named by the player himself
}

TEST_F(FilesTest, LinksOfThePlayerLeadToOtherDisks)
{
    m_outside.Write("disk/ana.chr", "old");
    // The link is "SAVE" and the paths say "save", so links are matched in any case, and so are
    // the names behind them.
    fs::create_directory_symlink(m_outside.GetPath() / "disk", m_root / "SAVE");
    fs::create_symlink(m_outside.GetPath() / "disk/ana.chr", m_root / "pilot");
    fs::create_symlink(m_outside.GetPath() / "missing", m_root / "dangling");

    EXPECT_EQ(Read("save\\ANA.chr"), "old");
    EXPECT_FALSE(m_files.Exists("save\\Bob\\bob.chr"));
    EXPECT_TRUE(m_files.MakeFolders("save\\Bob"));
    EXPECT_TRUE(m_files.Replace("save\\bob\\bob.chr", Bytes("bob")));
    EXPECT_EQ(m_outside.Read("disk/Bob/bob.chr"), "bob");
    // Only ana.chr counts: bob.chr lies one folder deeper, and a listing does not descend.
    EXPECT_EQ(List("save", "*.chr").size(), 1u);

    // What is written through a link leaves it in place; what is removed is the link.
    EXPECT_TRUE(m_files.Replace("pilot", Bytes("new")));
    // "pilot" and "save\ana.chr" lead to the same file, so a write through one has to show through
    // the other.
    EXPECT_EQ(Read("save\\ana.chr"), "new");
    EXPECT_TRUE(fs::is_symlink(m_root / "pilot"));
    EXPECT_TRUE(m_files.Remove("pilot"));
    EXPECT_FALSE(m_files.Exists("pilot"));
    EXPECT_TRUE(m_files.Exists("save\\ana.chr"));

    EXPECT_FALSE(m_files.Replace("dangling", Bytes("x"))); // the disk is not there
    EXPECT_FALSE(m_files.MakeFolders("dangling\\sub"));
}

TEST_F(FilesTest, ListingsAreSortedAndKnowDosPatterns)
{
    // The last two must not appear in a listing: one begins with a dot, and "folder.ann" fits
    // "*.ann" by name but is a folder.
    for (const char* name : { "b.ANN", "A.ann", "c.an", "d", "e.annx", ".hidden.ann", "folder.ann/x" })
        m_outside.Write(std::string("game/Mission/") + name, "12");

    using Names = std::vector<std::string>;
    EXPECT_EQ(List("mission", "*.ann"), (Names { "A.ann", "b.ANN" }));
    EXPECT_EQ(List("mission\\", "*.???"), (Names { "A.ann", "b.ANN", "c.an", "d" }));
    EXPECT_EQ(List("mission", "*.*"), (Names { "A.ann", "b.ANN", "c.an", "d", "e.annx" }));
    EXPECT_EQ(List("mission", "?.a*"), (Names { "A.ann", "b.ANN", "c.an", "e.annx" }));
    EXPECT_EQ(List("missing", "*.*"), Names());
    EXPECT_GT(m_files.List("mission", "d").at(0).written, 1'000'000'000);
}

TEST_F(FilesTest, TextsLoseTheirCarriageReturnsAndEmptyFilesAreFiles)
{
    m_outside.Write("game/text", "a\r\nb\rc\n\r\r\n\r");
    m_outside.Write("game/empty", "");
    // Only a carriage return right before a line feed is dropped. "\r\r\n" therefore becomes
    // "\r\n", and the ones before "c" and at the very end stay.
    EXPECT_EQ(m_files.ReadText("TEXT"), "a\nb\rc\n\r\n\r");
    EXPECT_EQ(m_files.ReadText("empty"), "");
}

TEST_F(FilesTest, PiecesAreReadAsFarAsTheFileGoes)
{
    m_outside.Write("game/archive", "0123456789");
    const auto archive = m_files.Open("ARCHIVE");
    ASSERT_TRUE(archive);
    EXPECT_EQ(archive->Size(), 10u);
    const auto read = [&](plat::u64 offset, plat::u64 size) {
        const auto bytes = archive->Read(offset, size);
        // A refused piece gives "-", to tell it from a piece of no bytes.
        return bytes ? std::string(bytes->begin(), bytes->end()) : "-";
    };
    EXPECT_EQ(read(7, 3), "789");
    // Offset 10 is the end of the file, where nothing can still be read; 11 lies beyond it. A
    // piece that goes past the end is refused whole, not shortened.
    EXPECT_EQ(read(10, 0), "");
    EXPECT_EQ(read(7, 4), "-");
    EXPECT_EQ(read(11, 0), "-");
    // 1 + UINT64_MAX wraps to 0, so a test of offset plus size against the file's size would let
    // this through.
    EXPECT_EQ(read(1, UINT64_MAX), "-");
    EXPECT_FALSE(m_files.Open("."));
}

TEST_F(FilesTest, WritingKeepsTheNameOnDiskAndTellsWhyItFailed)
{
    EXPECT_TRUE(m_files.MakeFolders("Save\\Ana\\Campaign"));
    EXPECT_TRUE(m_files.MakeFolders("SAVE\\ANA\\CAMPAIGN"));
    EXPECT_TRUE(m_files.Replace("save\\ana\\Game.sav", Bytes("one")));
    EXPECT_TRUE(m_files.Replace("SAVE\\ANA\\GAME.SAV", Bytes("two")));
    EXPECT_TRUE(m_files.Append("save\\ana\\game.sav", ", three"));
    EXPECT_EQ(m_outside.Read("game/Save/Ana/Game.sav"), "two, three");
    // The two are Campaign and Game.sav. A third name would be a second spelling of either, or
    // something left over from writing.
    EXPECT_EQ(NamesOnDisk(m_root / "Save/Ana").size(), 2u);

    EXPECT_FALSE(m_files.Replace("nowhere\\game.sav", Bytes("x")));
    // errno has to be read right after the call that failed, before another call can set it.
    EXPECT_EQ(errno, ENOENT);
    EXPECT_FALSE(m_files.Replace("save\\ana", Bytes("x")));
    EXPECT_EQ(errno, EISDIR);
    EXPECT_EQ(NamesOnDisk(m_root / "Save").size(), 1u);
}

TEST_F(FilesTest, AFileKeepsItsModeAndReadOnlyMeansNo)
{
    m_outside.Write("game/pilot", "old");
    fs::permissions(m_root / "pilot", fs::perms(0640));
    EXPECT_TRUE(m_files.Replace("pilot", Bytes("new")));
    EXPECT_EQ(fs::status(m_root / "pilot").permissions(), fs::perms(0640));

    // On POSIX, removing a name asks for write permission on the folder, not on the file. That
    // Remove refuses below must therefore come from a look at the file's own mode.
    fs::permissions(m_root / "pilot", fs::perms(0444));
    EXPECT_FALSE(m_files.Replace("pilot", Bytes("x")));
    EXPECT_EQ(errno, EACCES);
    EXPECT_FALSE(m_files.Append("pilot", "x"));
    EXPECT_FALSE(m_files.Remove("pilot"));
    EXPECT_EQ(m_outside.Read("game/pilot"), "new");
    EXPECT_TRUE(m_files.ClearReadOnly("pilot"));
    EXPECT_TRUE(m_files.Remove("pilot"));
}

TEST_F(FilesTest, WhatIsTooLargeForItsKindCannotBeRead)
{
    // The limit depends on the ending: 70 MB are read as .wav but not as .bmp. The second case is
    // 2^20 megabytes, that is 2^40 bytes, which fits because the count is 64 bits wide before it
    // is shifted.
    const struct
    {
        const char* name;
        plat::u64 megabytes;
        bool isRead;
    } k_Cases[] = { { "a.wav", 70, true }, { "b.wav", 1 << 20, false }, { "a.bmp", 20, true }, { "b.bmp", 70, false } };
    for (const auto& c : k_Cases) {
        m_outside.Write(std::string("game/") + c.name, "");
        fs::resize_file(m_root / c.name, c.megabytes << 20); // takes no place on the disk
        EXPECT_EQ(m_files.Read(c.name).has_value(), c.isRead) << c.name;
    }
    // The same 20 MB that were read as a picture are too much for a text.
    EXPECT_FALSE(m_files.ReadText("a.bmp"));
    EXPECT_EQ(errno, EFBIG);
}

TEST_F(FilesTest, AProcessKilledWhileItReplacesLeavesTheOldFileOrTheNew)
{
    const std::string old(100'000, 'o'), fresh(200'000, 'n');
    int stoppedWithOld = 0, stoppedWithNew = 0, leftOvers = 0;
    // Each round lets the replacement get one step further before it is killed, until one runs to
    // its end and breaks the loop. The old content is put back first, so each round starts alike.
    for (int steps = 0;; steps++) {
        m_outside.Write("game/pilot", old);
        const bool isKilled = IsKilledAfter(steps, [&] { m_files.Replace("pilot", Bytes(fresh)); });
        const std::string now = m_outside.Read("game/pilot");
        if (!isKilled) {
            EXPECT_TRUE(now == fresh);
            break;
        }
        EXPECT_TRUE(now == old || now == fresh) << "stopped at step " << steps;
        (now == old ? stoppedWithOld : stoppedWithNew)++;

        // What it had begun to write goes when the game looks there again.
        leftOvers += NamesOnDisk(m_root).size() > 1;
        // A new DiskFiles stands for the game started again: it remembers nothing of the folder
        // and has to find the left-over itself.
        EXPECT_TRUE(plat::DiskFiles(m_root).Exists("pilot"));
        EXPECT_EQ(NamesOnDisk(m_root).size(), 1u);
    }
    // Without these counts the test would also pass if the kills never fell in the middle of the
    // work.
    EXPECT_GE(stoppedWithOld, 5);
    EXPECT_GE(stoppedWithNew, 1);
    EXPECT_GE(leftOvers, 5);
}

TEST_F(FilesTest, ProgramsThatAddToOneFileWaitForEachOther)
{
    const auto add = [this](char letter) {
        plat::DiskFiles files(m_root);
        for (int i = 0; i < 20; ++i) {
            // The second lock must not wait for the first, as both are held by the same object.
            // They last to the end of the round and so cover reading and writing; otherwise both
            // processes could read the same list and one letter would be lost.
            const auto lock = files.Lock(), again = files.Lock();
            files.Replace("list", Bytes(files.ReadText("list").value_or("") + letter));
        }
    };
    InChild([&] {
        const auto lock = m_files.Lock();
        raise(SIGKILL); // that ends it, too
    });
    const pid_t other = fork();
    if (other == 0) {
        add('a');
        // Leaves without running the destructors and exit handlers that the child copied from the
        // test.
        _exit(0);
    }
    add('b');
    waitpid(other, nullptr, 0);
    // 20 letters from each process.
    EXPECT_EQ(m_outside.Read("game/list").size(), 40u);
}

TEST_F(FilesTest, AFullDiskKeepsTheOldFile)
{
    m_outside.Write("game/pilot", "old");
    {
        const FullDisk disk(100'000);
        EXPECT_FALSE(m_files.Replace("pilot", Bytes(std::string(200'000, 'n'))));
        // Read inside the block, before the end of FullDisk can touch errno.
        EXPECT_EQ(errno, EFBIG);
    }
    EXPECT_EQ(m_outside.Read("game/pilot"), "old");
    EXPECT_EQ(NamesOnDisk(m_root).size(), 1u);
}

TEST_F(FilesTest, FacesOfOtherSystemsHaveATwinHere)
{
    // Names are matched in any case, and a face that is here already is its own twin. A path gives
    // nothing, even when its last part is a known face. Only file names are compared, as the
    // folder of the fonts differs between systems.
    const std::pair<const char*, const char*> k_Cases[] = {
        { "arial.ttf", "LiberationSans-Regular.ttf" },
        { "ARIALBD.TTF", "LiberationSans-Bold.ttf" },
        { "arialn.ttf", "LiberationSansNarrow-Regular.ttf" },
        { "liberationmono-regular.ttf", "LiberationMono-Regular.ttf" },
        { "no such face.ttf", "" },
        { "../liberation/LiberationMono-Regular.ttf", "" },
        { "", "" },
    };
    for (const auto& [face, file] : k_Cases)
        EXPECT_EQ(fs::path(m_files.FontPath(face)).filename(), file) << face;
}
