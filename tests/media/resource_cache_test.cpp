/*
 * Checks the resource cache at two levels: the global cache_ functions, which keep files under a
 * name and a type, and the shell's wrapper, which takes whole file names. A file is sought loose,
 * then in the archive, then in listed folders, and stays in memory once found. Loading, getting
 * and inserting each leave a lock that has to be given back before the file can be purged. The
 * state is global, so the tests call cache_Init or make a shell cache after writing the settings
 * they need.
 */
#include "media/resources/resource_cache.h"

#include "media/resources/shell_resource_cache.h"
#include "packer/project_archive_writer.h"
#include "support/machine_test.h"
#include "support/mutation.h"

class ResourceCacheTest : public MachineTest
{
protected:
    // Index and data go into two files that belong together. Their names differ in case from the
    // "KX3SHELL.PRJ" that the tests open.
    void WriteArchive(const std::vector<ArchiveFile>& files)
    {
        const ArchiveBytes archive = WriteProjectArchive(files);
        WriteGameFile("Kx3Shell.map", archive.index);
        WriteGameFile("kx3shell.PRJ", archive.data);
    }

    // The text of a file, "-" when there is none. The lock is given back and the file stays in memory.
    static std::string Load(const char* name, const char* type)
    {
        // The odd start value shows whether a failed load really sets the size to 0 or just leaves
        // it alone.
        u32 size = 99;
        const u8* data = cache_Load(name, type, &size);
        if (data == nullptr)
            return size == 0 ? "-" : "no data, but a size";
        // A NUL follows the content and is not counted in the size, which lets other tests compare
        // the data as C strings.
        EXPECT_EQ(data[size], 0);
        cache_Unlock(name, type);
        return { reinterpret_cast<const char*>(data), size };
    }
};

// Three of these make 180 bytes, exactly the budget that the eviction test sets for TXT.
static const std::vector<u8> k_SixtyBytes(60, 1);

TEST_F(ResourceCacheTest, TheSearchGoesFromTheLanguagesLooseFileToTheListedFolders)
{
    // The value is lower case with a blank behind it, and must still turn type TXT into TXTE.
    WriteGameFile("lang.ini", "language = e \r\nsecond line\r\n");
    // The line for "txt" adds to the one for "TXT" rather than replacing it, which gives none,
    // texts, more in that order. Blanks and the closing backslash are dropped, the missing folder
    // is passed over, and "MSN" without a value does no harm.
    WriteGameFile("where", "# type=folders\r\nTXT = none ; texts\\ \t\r\ntxt=more\r\nMSN\r\n");
    WriteGameFile("one.txte", "loose, english");
    WriteGameFile("one.txt", "loose");
    WriteGameFile("two.txt", "loose");
    WriteGameFile("texts/five.txt", "listed");
    WriteGameFile("more/five.txt", "listed last");
    WriteGameFile("more/six.txt", "listed last");
    WriteGameFile("more/six.txte", "listed last, english");
    WriteGameFile("texts/three.txt", "hidden");
    // The place counts before the language: the loose two.txt wins over the archived TWO.TXTE.
    // Within one place the language goes first, as with THREE.
    WriteArchive({ { "FOUR", "TXT", std::string(5000, 'x'), true }, { "ONE", "TXT", "hidden" },
        { "THREE", "TXT", "archived" }, { "THREE", "TXTE", "archived, english" }, { "TWO", "TXTE", "hidden" } });
    cache_Init("KX3SHELL.PRJ", "CACHE.INI");

    const struct
    {
        const char* name;
        std::string text;
    } k_Cases[] = { { "one", "loose, english" }, { "TWO", "loose" }, { "Three", "archived, english" },
        { "FOUR", std::string(5000, 'x') }, { "FIVE", "listed" }, { "SIX", "listed last, english" }, { "SEVEN", "-" } };
    for (const auto& c : k_Cases)
        EXPECT_EQ(Load(c.name, "txt"), c.text) << c.name;

    // From memory now, and the archive alone knows nothing of loose files.
    WriteGameFile("two.txt", "changed");
    EXPECT_EQ(Load("two", "TXT"), "loose");
    // The archive has no FIVE, but the earlier loop left it in memory, so both calls give the same
    // pointer. After the next cache_Init the memory is empty and the same request finds nothing.
    EXPECT_EQ(cache_LoadArchived("FIVE", "TXT", nullptr), cache_Get("FIVE", "TXT", nullptr));
    cache_Init("KX3SHELL.PRJ", "CACHE.INI");
    EXPECT_EQ(cache_LoadArchived("FIVE", "TXT", nullptr), nullptr);
    EXPECT_NE(cache_LoadArchived("FOUR", "TXT", nullptr), nullptr);
}

TEST_F(ResourceCacheTest, ALanguageIsOptional)
{
    // With no language set, the letter x is added to the type. If one of the settings below were
    // taken as E, there would be no one.txte and "plain" would come back.
    WriteGameFile("one.txtx", "no language");
    WriteGameFile("one.txt", "plain");
    cache_Init("", "");
    // Nothing, a line without "=", a value left out, and a setting on the second line, which does
    // not count.
    const char* k_Files[] = { "", "english\n", "language =\n", "\nlanguage = E\n" };
    EXPECT_EQ(Load("one", "txt"), "no language");
    for (const char* file : k_Files) {
        // Without this the next load would be answered from memory and prove nothing. It works
        // because Load has given its lock back.
        cache_PurgeType("TXT");
        WriteGameFile("lang.ini", file);
        EXPECT_EQ(Load("one", "txt"), "no language") << file;
    }
}

TEST_F(ResourceCacheTest, ALockedFileStaysInMemory)
{
    cache_Init("", "");
    // Inserting leaves one lock and the next line adds a second, so it takes two unlocks before
    // the count is 0.
    cache_Insert({ 'a' }, "LONGNAME1", "TXT");
    EXPECT_TRUE(cache_Lock("longname2", "txt")); // names count for eight characters

    EXPECT_FALSE(cache_Purge("LONGNAME", "TXT"));
    EXPECT_TRUE(cache_Unlock("LONGNAME", "TXT"));
    EXPECT_FALSE(cache_Purge("LONGNAME", "TXT"));
    EXPECT_TRUE(cache_Unlock("LONGNAME", "TXT"));
    EXPECT_FALSE(cache_Unlock("LONGNAME", "TXT")); // one too many takes nobody's lock
    // Getting the file locks it once. Had the surplus unlock taken the count to -1, this would
    // only bring it back to 0 and the purge below would succeed.
    EXPECT_NE(cache_Get("LONGNAME", "TXT", nullptr), nullptr);
    EXPECT_FALSE(cache_Purge("LONGNAME", "TXT"));
    cache_Unlock("LONGNAME", "TXT");
    EXPECT_TRUE(cache_Purge("LONGNAME", "TXT"));

    EXPECT_FALSE(cache_Lock("LONGNAME", "TXT"));
    EXPECT_FALSE(cache_Unlock("LONGNAME", "TXT"));
    EXPECT_FALSE(cache_Purge("LONGNAME", "TXT"));
    EXPECT_FALSE(cache_Purge({}, "BMP"));
    EXPECT_FALSE(cache_PurgeType("BMP"));
}

TEST_F(ResourceCacheTest, TheOldestUnlockedFilesGoWhenTheBudgetIsReached)
{
    // The later TXT line replaces the first. BMP lacks a budget and gets no entry in the log, and
    // bucket counts out of range become 1021.
    WriteGameFile(
        "cache.ini", "#TYPE buckets budget\r\nTXT 1 0\r\nTXT\t1\t180\r\nBMP 5\r\nWAV 99999999 -1\r\nLDL -1 -1\r\n");
    cache_Init("", "CACHE.INI");
    for (const char* name : { "A", "B", "C" }) {
        // C brings the sum to 3 * 60 = 180, which already counts as reached. A was used after B,
        // so B goes and 120 bytes remain.
        cache_Insert(k_SixtyBytes, name, "TXT"); // all in one bucket
        cache_Unlock(name, "TXT");
        cache_Get("A", "TXT", nullptr); // used again: B is older
        cache_Unlock("A", "TXT");
    }
    EXPECT_EQ(cache_Get("B", "TXT", nullptr), nullptr);
    // This lock and the one on C are not given back. D is locked by its insertion, so nothing can
    // make room for it and the log shows three locks.
    EXPECT_NE(cache_Get("A", "TXT", nullptr), nullptr);
    EXPECT_NE(cache_Get("C", "TXT", nullptr), nullptr);

    cache_Insert(k_SixtyBytes, "D", "TXT"); // everything is locked: the type outgrows its budget
    EXPECT_EQ(cache_WriteStatusLog("cache.log"), 0);
    EXPECT_EQ(ReadGameFile("cache.log"),
        "---- Cache Status Log ----\n"
        "\ntype=LDL\nhashSize=1021\nCache items=0 mem=0\nTotal lock item: 0\nTotal unlock item: 0\n"
        "\ntype=TXT\nhashSize=1\nCache items=3 mem=180\nTotal lock item: 3\nTotal unlock item: 0\n"
        "\ntype=WAV\nhashSize=1021\nCache items=0 mem=0\nTotal lock item: 0\nTotal unlock item: 0\n"
        "\nLocked cache memory: 180\nUnlocked cache memory: 0\nTotal cache memory: 180\n"
        "\n---- End of Log ----\n");
    EXPECT_EQ(cache_WriteStatusLog("missing\\cache.log"), -1);
}

TEST_F(ResourceCacheTest, DamagedSettingsDoNoHarm)
{
    WriteGameFile("a/one.txt", "one");
    // Returns a callback that writes one damaged variant under the given name, starts the cache
    // anew and loads a file that exists and one that does not. What is found may differ, but Load
    // still checks the closing NUL.
    const auto readAs = [this](const char* name) {
        return [this, name](std::span<const u8> file) {
            WriteGameFile(name, file);
            cache_Init("", "CACHE.INI");
            for (const char* file : { "ONE", "TWO" })
                Load(file, "TXT");
        };
    };
    ReadDamaged("#x\nTXT 10 5000\n", readAs("cache.ini"));
    ReadDamaged("#x\nTXT=b;a\n", readAs("where"));
    ReadDamaged("language = E\n", readAs("lang.ini"));
}

TEST_F(ResourceCacheTest, AFileCanBeKeptConverted)
{
    WriteGameFile("one.txt", "one");
    WriteGameFile("where", "TXT=more");
    WriteGameFile("more/two.txt", "two");
    cache_Init("", "");
    // Looks at the first byte, so the test files must not be empty. Returning nothing means that
    // the content is kept as it was read.
    const auto convert = [](std::span<const u8> file) -> std::optional<std::vector<u8>> {
        return file[0] == 'o' ? std::optional(std::vector<u8> { 'x', 'y' }) : std::nullopt;
    };
    EXPECT_STREQ(reinterpret_cast<const char*>(cache_LoadConverted("ONE", "TXT", convert)), "xy");
    EXPECT_STREQ(reinterpret_cast<const char*>(cache_LoadConverted("TWO", "TXT", convert)), "two");
    EXPECT_EQ(cache_LoadConverted("THREE", "TXT", convert), nullptr);
    // The converted bytes have replaced the file in memory, so an ordinary load gets them too,
    // with size 2.
    EXPECT_EQ(Load("one", "txt"), "xy");
}

// ---- what the shell reads through

TEST_F(ResourceCacheTest, TheShellReadsARewrittenFileAnew)
{
    WriteGameFile("pilot.chr", "before");
    ShellResourceCache shell("KX3SHELL.PRJ", "CACHE.INI");
    // The text is copied before Free, because Free may end the memory and sets the pointer to
    // null.
    const auto read = [&shell] {
        u8* data = shell.Load("pilot.chr", nullptr);
        const std::string text(reinterpret_cast<const char*>(data));
        shell.Free(&data);
        return text;
    };

    u32 size = 0;
    // Both spellings lead to the same memory, held twice. The rewritten file is read only when the
    // last holder has let go, so the first Free changes nothing for the second.
    u8* first = shell.Load("pilot.chr", &size);
    u8* second = shell.Load("PILOT.CHR", nullptr);
    EXPECT_EQ(size, 6u);
    EXPECT_EQ(first, second);
    WriteGameFile("pilot.chr", "after");
    shell.Free(&first);
    EXPECT_EQ(first, nullptr);
    EXPECT_EQ(read(), "before"); // somebody still holds it
    EXPECT_STREQ(reinterpret_cast<const char*>(second), "before");
    shell.Free(&second);
    EXPECT_EQ(read(), "after");

    EXPECT_EQ(shell.Load("nobody.chr", &size), nullptr);
    EXPECT_EQ(size, 0u);
}

TEST_F(ResourceCacheTest, TheArchiveIsAskedOnlyForNamesThatFitIt)
{
    // "longname2" has nine characters. Cut to eight it would match this archived file, so it must
    // go past the archive to the listed folder, and "longname3" must find nothing.
    WriteArchive({ { "LONGNAME", "TXT", "archived" } });
    WriteGameFile("where", "TXT=more");
    WriteGameFile("more/longname2.txt", "listed");
    ShellResourceCache shell("KX3SHELL.PRJ", "");
    EXPECT_STREQ(reinterpret_cast<char*>(shell.Load("longname.txt", nullptr)), "archived");
    EXPECT_STREQ(reinterpret_cast<char*>(shell.Load("longname2.txt", nullptr)), "listed");
    EXPECT_EQ(shell.Load("longname3.txt", nullptr), nullptr);
}

TEST_F(ResourceCacheTest, TheShellTellsNamesApartThatTheCacheCannot)
{
    // Each file contains its own path, and the names agree in their first eight characters, in the
    // part before a dot or in the last part of the path.
    const char* k_Files[] = { "sounds/click1.wav", "sounds/click2.wav", "longname1.wav", "longname2.wav", "a.b.wav",
        "a.c.wav", "a.wav", "a.b/c.wav", "a very long name of a pilot.wav" };
    for (const char* file : k_Files)
        WriteGameFile(file, file);

    ShellResourceCache shell("", "");
    std::vector<u8*> held;
    for (std::string file : k_Files) {
        std::replace(file.begin(), file.end(), '/', '\\');
        held.push_back(shell.Load(file.c_str(), nullptr));
    }
    // The comparison waits until everything is loaded, so that a later file which took the place
    // of an earlier one would be noticed.
    for (std::size_t i = 0; i < held.size(); i++)
        EXPECT_STREQ(reinterpret_cast<const char*>(held[i]), k_Files[i]);
    shell.Free(&held[0]);

    // The file exists and is held under its short name, but an absolute path is refused.
    EXPECT_EQ(shell.Load((m_gameFolder.GetPath() / "a.wav").c_str(), nullptr), nullptr); // nothing outside the game
}
