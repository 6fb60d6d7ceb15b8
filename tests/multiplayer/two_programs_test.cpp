// Two programs may run in one game folder. What each of them adds and deletes holds, whoever writes last.
#include "gamedata/game_files.h"
#include "gamedata/gear_database.h"
#include "gamedata/pilot_roster.h"
#include "media/resources/project_archive.h"
#include "media/resources/shell_resource_cache.h"
#include "multiplayer/lists/net_lists.h"
#include "server/accounts.h"
#include "support/sample_game.h"
#include "support/ui_test.h"

#include <algorithm>
#include <filesystem>

// Lets several Program objects, each with its own idea of the lists, work on one game folder in
// turn. A Program loads its gears and pilots when it is made, so the moment of its making decides
// what it knows of the others' work. The rows of k_Lists give every kind of list the same three
// operations, add, remove and read, and the first two tests run one story over them. What holds is
// checked twice, in the memory of a program that took part and in a fresh one that has to read it
// anew.
class TwoProgramsTest : public ControlTest
{
protected:
    TwoProgramsTest()
    {
        WriteGameFile("OUTPUTFP.TXT", "VAR = cars\\\nCHR = chars\\\nTXT = texts\\\n");
        WriteGameFile("GRINVTRY.TXT", "cccca\nCOUNTER\n* Scout SCT gear sms_none r_single grp_light p 0\n{ }\n");
        for (const char* folder : { "cars", "chars", "texts" })
            std::filesystem::create_directory(m_gameFolder.GetPath() / folder);
        m_reader.emplace("", "");
    }

    struct Program
    {
        // The profiles and games belong to list boxes that the fixture makes, so Program keeps
        // only references to them.
        explicit Program(TwoProgramsTest& test)
            : profiles(test.MakeList<PlayerListBox>())
            , games(test.MakeList<GameListBox>())
            , accounts(test.m_gameFolder.GetPath() / "accounts.txt")
        {
            gears.Load();
            roster.Load("CHINVTRY");
        }

        GameFiles files; // each program knows for itself which files were damaged
        // Gears and roster are built on the files object above, and members are initialised in the
        // order of their declaration, so it must stay before them.
        GearDatabase gears { files };
        PilotRoster roster { files };
        PlayerListBox& profiles;
        GameListBox& games;
        const std::string accounts;
    };

    // The functions are plain pointers, so the lambdas in the table may capture nothing and get
    // all they need through Program.
    struct List
    {
        const char* file;
        void (*add)(Program&, const char* name);
        void (*remove)(Program&, const char* name); // null: nobody can
        std::vector<std::string> (*read)(const Program&);
    };
    static const List k_Lists[];

    using Names = std::vector<std::string>;
    // Sorts the names because the programs add them in turns, and the order in which a list keeps
    // them is not what is tested.
    static Names Read(const List& list, const Program& program)
    {
        Names names = list.read(program);
        std::ranges::sort(names);
        return names;
    }

private:
    template <class ListBox> ListBox& MakeList() { return Make<ListBox>("item {\n}\n"); }

    std::optional<ShellResourceCache> m_reader;
};

template <class ListBox> static void AddRecord(ListBox& list, const char* name)
{
    typename ListBox::Record record;
    record.SetName(name);
    list.AddOrUpdate(record);
    list.Save();
}

template <class ListBox> static void RemoveRecord(ListBox& list, const char* name)
{
    // DeleteSelected works on the selection, so the row has to be found and selected first.
    for (i32 row = 0; row < list.GetRowCount(); ++row) {
        if (list.GetRecordOfRow(row)->GetName() == name)
            list.SelectItem(row);
    }
    list.DeleteSelected();
    list.Save();
}

// std::invoke takes a pointer to a data member as well as a lambda, which is why one helper serves
// the table's different kinds of entries.
template <class Entries> static std::vector<std::string> GetNames(const Entries& entries, auto getName)
{
    std::vector<std::string> names;
    for (const auto& entry : entries)
        names.push_back(std::invoke(getName, entry));
    return names;
}

static void AddAccount(const std::string& file, const char* name)
{
    const std::string program = GetBuildFolder() / "kx3server";
    const std::string command
        = "echo secret | '" + program + "' --accounts '" + file + "' --add " + name + " >/dev/null";
    // The command must end with 0 even for a name that is already taken, since the first test adds
    // "Di" twice.
    EXPECT_EQ(std::system(command.c_str()), 0);
}

// WhoIsInUseComesBackWithHisFile picks rows 0 and 1 by number, so pilots and variants must stay in
// the first two places.
const TwoProgramsTest::List TwoProgramsTest::k_Lists[] = {
    { "texts\\CHINVTRY.TXT",
        [](Program& program, const char* name) {
            program.roster.AddNewPilot();
            // The result is not looked at here, nor for the variants below. A name that is refused
            // shows only in the list that is read afterwards.
            program.roster.SavePilot(name, false);
            program.roster.Save("CHINVTRY");
        },
        [](Program& program, const char* name) {
            program.roster.LoadPilot(nullptr, name);
            program.roster.DeletePilot();
        },
        [](const Program& program) { return GetNames(program.roster.GetIndex(), &TxtEntry::key); } },
    { "texts\\00000001.TXT",
        [](Program& program, const char* name) {
            program.gears.LoadChassisEntries("Scout"); // as the editor does first
            program.gears.variants.NewVariant();
            program.gears.variants.SaveVariantFile("Scout", name, false);
            program.gears.SaveChassisEntries("Scout");
            program.gears.gearInventory.SaveVariantCounter();
        },
        [](Program& program, const char* name) {
            program.gears.variants.SelectVariant("Scout", name);
            program.gears.variants.DeleteCurrentVariant();
        },
        [](const Program& program) {
            return GetNames(program.gears.gearInventory.FindChassis("Scout")->variants, &VariantRecord::name);
        } },
    { "players.cfg", [](Program& program, const char* name) { AddRecord(program.profiles, name); },
        [](Program& program, const char* name) { RemoveRecord(program.profiles, name); },
        [](const Program& program) {
            return GetNames(program.profiles, [](const auto& profile) { return profile->GetName(); });
        } },
    { "games.cfg", [](Program& program, const char* name) { AddRecord(program.games, name); },
        [](Program& program, const char* name) { RemoveRecord(program.games, name); },
        [](const Program& program) {
            return GetNames(program.games, [](const auto& game) { return game->GetName(); });
        } },
    { "accounts.txt", [](Program& program, const char* name) { AddAccount(program.accounts, name); }, nullptr,
        [](const Program&) {
            // The accounts are read from the file and not from the Program, which keeps only the
            // path. A file that cannot be read counts as empty text, and text that does not parse
            // gives no names.
            const auto text = plat::Current().GetFiles().ReadText("accounts.txt");
            const auto accounts = veln::Accounts::Parse(text.value_or(""));
            return accounts ? GetNames(accounts->keys, [](const auto& account) { return account.first; }) : Names {};
        } },
};

TEST_F(TwoProgramsTest, WhatEachAddsAndDeletesHolds)
{
    for (const List& list : k_Lists) {
        SCOPED_TRACE(list.file);
        Program first(*this);
        list.add(first, "Ana");
        list.add(first, "Bo");
        // The second program starts when only Ana and Bo exist. It therefore learns of Cy, and the
        // first one of Di and of Ana's end, only through the shared file.
        Program second(*this);
        list.add(first, "Cy");
        if (list.remove != nullptr)
            list.remove(second, "Ana");
        list.add(second, "Di");
        list.add(first, "Di"); // the name is taken
        list.add(first, "Ed");
        // Ana is gone although the first program wrote after her deletion, Cy stays although the
        // second never added him, and Di appears once. Where nobody can remove, Ana is expected
        // too.
        const Names expected
            = list.remove != nullptr ? Names { "Bo", "Cy", "Di", "Ed" } : Names { "Ana", "Bo", "Cy", "Di", "Ed" };
        EXPECT_EQ(Read(list, first), expected);
        // A third program, made only now, shows that the file agrees with what the first one holds
        // in memory.
        EXPECT_EQ(Read(list, Program(*this)), expected);
    }
}

// Whoever still knows what was in it writes it again. The damaged one is kept, whoever writes next.
TEST_F(TwoProgramsTest, AListThatIsDamagedOrGoneCostsNobodyHisEntries)
{
    WriteGameFile("CHINVTRY.TXT", "cccca\n0\n{ + Guest \"~GUEST\" }\n"); // came with the game
    WriteGameFile("GUEST.CHR", "came with the game");
    for (const List& list : k_Lists) {
        if (list.remove == nullptr) // no program keeps it
            continue;
        SCOPED_TRACE(list.file);
        Program first(*this);
        // The list need not start empty, as a pilot is written above and other rows may leave
        // entries. What is there at first is expected to the end.
        Names expected = Read(list, first);
        for (const char* name : { "Ana", "Bo" })
            list.add(first, name);
        std::string damaged = ReadGameFile(list.file);
        // One missing character at the end is enough to make the file count as damaged.
        damaged.pop_back();
        WriteGameFile(list.file, damaged);
        // The second program meets the damaged file at its start, while the first still remembers
        // Ana and Bo from before.
        Program second(*this);
        list.add(first, "Cy");
        list.add(second, "Di");
        // Both programs have written since the damage, yet the backup must still hold the damaged
        // bytes. A second backup made from the repaired file would fail here.
        EXPECT_EQ(ReadGameFile(ChangeExtension(list.file, "BAK")), damaged);
        EXPECT_TRUE(plat::Current().GetFiles().Remove(list.file));
        // Now the file is gone altogether, and the second program writes first. Names from both
        // sides must survive this as well.
        list.add(second, "Ed");
        list.add(first, "Fay");

        expected.insert(expected.end(), { "Ana", "Bo", "Cy", "Di", "Ed", "Fay" });
        std::ranges::sort(expected);
        EXPECT_EQ(Read(list, first), expected);
        EXPECT_EQ(Read(list, Program(*this)), expected);
    }
}

TEST_F(TwoProgramsTest, WhoIsInUseComesBackWithHisFile)
{
    Program first(*this);
    k_Lists[0].add(first, "Ana");
    k_Lists[1].add(first, "Mine");
    k_Lists[1].add(first, "Other");
    const ChassisEntry& scout = *first.gears.gearInventory.FindChassis("Scout");
    // Noted before the deletion, so that the name can be compared once the pilot is back.
    const std::string pilotFile = first.roster.GetFileName("Ana");
    Program second(*this);
    k_Lists[0].remove(second, "Ana");
    k_Lists[1].remove(second, "Mine");
    k_Lists[1].remove(second, "Other");

    // The number marks the record in memory. Finding 7 again at the end proves that it was this
    // one that was written, not a new pilot of the same name.
    first.roster.GetCurrent()->stats.kills = 7;
    EXPECT_EQ(first.roster.SavePilot({}, true), PilotRoster::k_Ok);
    EXPECT_NE(first.gears.KeepVariant(scout, "Mine"), nullptr);
    EXPECT_NE(first.gears.KeepVariant(scout, "Other"), nullptr); // no longer listed here, either
    // Only a variant that this program has known can be brought back; a name it never had gives
    // null.
    EXPECT_EQ(first.gears.KeepVariant(scout, "nothing"), nullptr);

    Program next(*this);
    ASSERT_NE(next.roster.LoadPilot(nullptr, "Ana"), nullptr);
    EXPECT_EQ(next.roster.GetCurrent()->stats.kills, 7);
    EXPECT_EQ(next.roster.GetFileName("Ana"), pilotFile); // his saved games lie in a folder of that name
    for (const char* vehicle : { "Mine", "Other" })
        EXPECT_NE(next.gears.variants.FindVariant("Scout", vehicle), nullptr) << vehicle;
}
