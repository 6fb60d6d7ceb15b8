/*
 * Checks that a named cache shares one object between its users, frees it when the last one lets
 * go, and finds files through folders registered for the whole class. Thing is the cached object:
 * its constructor reports success through a result pointer, LoadResource asks the platform whether
 * the file exists, and s_alive shows whether the cache has deleted what it made. The first test
 * follows the count of users, the second the path that a name turns into.
 */
#include "media/resources/named_cache.h"

#include "support/machine_test.h"

class Thing : public ozu_Base
{
public:
    Thing(i32* result, const char* path)
        : m_path(path)
    {
        *result = m_path == "cannot be made" ? result::k_Failed : result::k_Ok;
        // Counts failed objects too, so the cache must delete those as well before the count can
        // return to zero.
        ++s_alive;
    }
    ~Thing() override { --s_alive; }

    i32 LoadResource() { return plat::Current().GetFiles().Exists(m_path) ? result::k_Ok : result::k_Failed; }
    const std::string& GetPath() const { return m_path; }

    inline static int s_alive = 0;

private:
    std::string m_path;
};

class NamedCacheTest : public MachineTest
{
protected:
    using Cache = ozu_NamedCache<Thing>;
};

TEST_F(NamedCacheTest, AnObjectLivesAsLongAsSomebodyUsesIt)
{
    WriteGameFile("a.txt", "");
    Cache cache;
    Thing* thing = cache.Load("a.txt");
    ASSERT_NE(thing, nullptr);
    EXPECT_EQ(cache.Load("a.txt"), thing);
    EXPECT_NE(cache.Load("A.TXT"), thing);
    EXPECT_EQ(Thing::s_alive, 2);

    cache.Release(thing);
    EXPECT_EQ(Thing::s_alive, 2);
    // Two loads of a.txt need two releases; those by pointer and by name draw on the same count.
    cache.ReleaseByName("a.txt");
    EXPECT_EQ(Thing::s_alive, 1);
    cache.Release(thing); // nobody knows it any more
    cache.ReleaseByName("a.txt");
    cache.ReleaseByName("A.TXT");
    EXPECT_EQ(Thing::s_alive, 0);

    // What failed is tried again.
    EXPECT_EQ(cache.Load(nullptr), nullptr);
    EXPECT_EQ(cache.Load("cannot be made"), nullptr);
    EXPECT_EQ(cache.Load("late.txt"), nullptr);
    EXPECT_EQ(Thing::s_alive, 0);
    WriteGameFile("late.txt", "");
    EXPECT_NE(cache.Load("late.txt"), nullptr);
    cache.ReleaseByName("late.txt");
}

TEST_F(NamedCacheTest, NamesAreLookedForInTheFoldersOfTheClass)
{
    for (const char* file :
        { "first/both.txt", "second/both.txt", "second/one.txt", "one.txt", "plain.txt", "first/d/x" })
        WriteGameFile(file, "");
    Cache cache;
    EXPECT_EQ(Cache::AddSearchPath(""), result::k_Missing);
    EXPECT_EQ(Cache::AddSearchPath(std::string(261, 'a')), result::k_Missing);
    EXPECT_EQ(Cache::AddSearchPath("first\\"), result::k_Ok);
    EXPECT_EQ(Cache::AddSearchPath("second"), result::k_Ok);

    // Leading backslashes keep a name as it stands, although second holds a one.txt; d exists
    // under first, but as a folder and not a file.
    const struct
    {
        const char *name, *path; // null: not loaded
    } k_Cases[] = { { "both.txt", "first\\both.txt" }, { "one.txt", "second\\one.txt" }, { "plain.txt", "plain.txt" },
        { "\\\\one.txt", "\\\\one.txt" }, { "c:both.txt", nullptr }, { "d", nullptr } };
    for (const auto& c : k_Cases) {
        Thing* thing = cache.Load(c.name);
        ASSERT_EQ(thing != nullptr, c.path != nullptr) << c.name;
        if (thing != nullptr) {
            EXPECT_EQ(thing->GetPath(), c.path);
            EXPECT_EQ(cache.Load(c.path), thing);
            cache.Release(thing);
            // Loading by the full path took a second use of the same object, so two releases are
            // due.
            cache.Release(thing);
        }
    }

    Cache::RemoveSearchPath("first\\");
    Thing* both = cache.Load("both.txt");
    EXPECT_EQ(both->GetPath(), "second\\both.txt");
    cache.Release(both);
}
