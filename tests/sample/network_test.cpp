// What the pages of the network need of the game's files.
#include "controls/string_table.h"
#include "core/layout/layout.h"
#include "gamedata/game_files.h"
#include "gamedata/gear_database.h"
#include "kx3shell.h"
#include "net/gear_catalog.h"
#include "net/missions.h"
#include "sample/sample_game_test.h"

#include <algorithm>
#include <set>

// Loads the missions and the machine database from the sample game, so that the tests can compare
// the data with the limits of the network code.
class NetworkDataTest : public SampleGameTest
{
protected:
    NetworkDataTest()
    {
        LoadNetMissions();
        m_database.Load();
    }

    // True if at least one variant that is not hidden has a rating above 0 for perk 29. A variant
    // the database does not know counts as unable.
    bool CanFlyInSpace(const ChassisEntry& chassis)
    {
        constexpr i32 k_ZeroG = 29;
        return std::ranges::any_of(chassis.variants, [&](const VariantRecord& record) {
            const GearVariant* variant = m_database.variants.FindVariant(chassis.name, record.name);
            return !record.hidden && variant != nullptr && GetPerkRating(variant->perkFlaws.ratings, k_ZeroG) > 0;
        });
    }

    GameFiles m_files;
    // Keep this below m_files: it is built from it, and members are made in the order they are
    // declared.
    GearDatabase m_database { m_files };
};

// The array's length is deduced from the field passed in. The name must be shorter than that,
// which leaves room for the closing zero: a field of 16 takes 15 characters.
template <std::size_t size> static void ExpectFits(const std::string& name, const char (&)[size])
{
    EXPECT_FALSE(name.empty());
    EXPECT_LT(name.size(), size) << name;
}

TEST_F(NetworkDataTest, EveryKindOfGameHasItsGrounds)
{
    for (i32 type = 0; type < k_NetGameTypes; ++type) {
        SCOPED_TRACE(type);
        // Stops the test here if a type has no mission at all, as the next line reads from the
        // first one.
        ASSERT_NE(GetNetMission(0, type), nullptr);
        EXPECT_FALSE(GetNetMission(0, type)->isSpace) << "most machines cannot play what a new game proposes";
        // The missions of a type are numbered from 0 without gaps, and null marks the end.
        for (i32 i = 0; const NetMission* mission = GetNetMission(i, type); ++i) {
            EXPECT_FALSE(mission->title.empty() || mission->briefing.empty()) << mission->missionName;
            // Looking a mission up by its checksum must lead back to its own index. Two missions
            // of one type with the same checksum would fail here, since one of them would be found
            // as the other.
            EXPECT_EQ(FindNetMissionByCrc(mission->crc, type), i) << mission->title;
            // The temporary block only lends the size of its field.
            ExpectFits(mission->missionName, LaunchBlock().mission);
        }
    }
}

TEST_F(NetworkDataTest, EverybodyFindsAMachine)
{
    g_GearCatalog.LoadValues();
    std::set<u32> values;
    // Holds at most false and true, so a size of 2 at the end means that both kinds of machine
    // turned up.
    std::set<bool> inSpace;
    for (const ChassisEntry& chassis : m_database.gearInventory.GetChassis()) {
        if (chassis.availability != Availability::Multi)
            continue;
        SCOPED_TRACE(chassis.name);
        g_GearCatalog.AddEntry(chassis.name);
        // insert reports false when the value is already there, so two machines with one number
        // are caught at the second.
        EXPECT_TRUE(values.insert(g_GearCatalog.GetEntries().back().value).second) << "another machine has its number";
        EXPECT_TRUE(std::ranges::any_of(chassis.variants, [](const VariantRecord& record) {
            return record.fixed && !record.hidden;
        })) << "nobody can fly it where only machines of the house are allowed";
        ExpectFits(chassis.launchName, LaunchVehicle().chassis);
        // Hidden variants are measured too, unlike in the check above.
        for (const VariantRecord& record : chassis.variants)
            ExpectFits(record.fileName, LaunchVehicle().variant);
        inSpace.insert(CanFlyInSpace(chassis));
    }
    EXPECT_FALSE(values.contains(0));
    EXPECT_EQ(inSpace.size(), 2u) << "some machines can fly in space, some cannot";
}

TEST_F(NetworkDataTest, ThereAreWordsForEverything)
{
    // The counts must match exactly: a table with a row too many fails just as one with a row
    // missing does.
    static constexpr std::pair<const char*, i32> k_Tables[]
        = { { "host.types", k_NetGameTypes }, { "host.shorttypes", k_NetGameTypes }, { "host.playertypes", 2 },
              { "host.weapons", 6 }, { "host.victoryconditions", 3 } };
    for (const auto& [name, count] : k_Tables) {
        const auto& table = New<ozu_StringTable>(name);
        EXPECT_EQ(table.GetCount(), count) << name;
        for (i32 i = 0; i < count; ++i)
            EXPECT_NE(table.GetString(i), nullptr) << name << ' ' << i;
    }

    const auto& paints = New<ozu_StringTable>("cammo.files");
    EXPECT_GE(paints.GetCount(), 2); // one for each team
    // A paint without a name, or a name without a paint, would make the two counts differ.
    EXPECT_EQ(paints.GetCount(), New<ozu_StringTable>("cammo.names").GetCount());
    for (i32 i = 0; i < paints.GetCount(); ++i)
        ExpectFits(paints.GetString(i), LaunchVehicle().playerInfo);

    // An empty text fails the test, and the key is printed to tell which one it was.
    for (const char* text : { "badpassword", "chgthreat", "gameenter", "gamehost", "gamesetup", "invalidteams",
             "kicked", "launched", "lobbyenter", "maxthreat", "nogamename", "nomission", "noteam", "nothreat", "noduel",
             "nousername", "nozerog", "sessionclosed" })
        EXPECT_FALSE(ReadLdlText((std::string("strings.system.") + text).c_str()).empty()) << text;
}

// What is longer would be cut on its way to the others.
TEST_F(NetworkDataTest, FieldsTakeNoMoreThanIsSent)
{
    // Each field of the layout stands beside the most it may take. A lower limit in the layout is
    // fine as long as it is above 1: the player's name may have any from 2 to 24.
    static constexpr std::pair<const char*, i32> k_Fields[]
        = { { "playereditwindow.playernametextfield", 24 }, { "playereditwindow.playerinfotextfield", 128 },
              { "gameeditwindow.gamenametextfield", 32 }, { "gameeditwindow.passwordtextfield", 10 },
              { "lobbywindow.passwordtextfield", 10 }, { "lobbywindow.chatbox.inputfield", 246 },
              { "gameeditwindow.chatbox.inputfield", 246 }, { "launchcreatewindow.chatbox.inputfield", 246 } };
    for (const auto& [field, most] : k_Fields) {
        const i32 length = FindBlock(field)->GetInt("textfieldlength");
        EXPECT_TRUE(length > 1 && length <= most) << field << ": " << length;
    }
}
