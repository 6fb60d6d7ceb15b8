/*
 * Checks the mission record, which reads one mission from text or binary form, and the mission
 * database, which finds missions through a list. The list gives each mission a key and a file;
 * selecting or finding a mission by its key reads that file into a record. Selecting also changes
 * the current mission, while finding leaves it as it is. Texts of results and debriefings are
 * asked for by number: 0 for failure, 1 for partial success, 2 for success.
 */
#include "core/base/byte_writer.h"
#include "core/base/envelope.h"
#include "gamedata/game_files.h"
#include "gamedata/mission_database.h"
#include "support/machine_test.h"
#include "support/mutation.h"

#include <algorithm>

// Holds awkward places on purpose: stray words, a brief with two texts of which the later one
// counts, sizes with a capital X, a number inside a quoted text, and a weapon name that does not
// exist.
static constexpr std::string_view k_Text
    = "title First filename m_first brief_image \"a picture\"\n"
      "fail success\n"
      "brief { \"old\" { \"text over\ntwo lines\" }\n"
      "dbrf_success { won } dbrf_fail { lost }\n"
      "intro_video \"film one\" 640X480 outro_video film2 \n"
      "mission_result success Second mission_result fail First mission_result partial_success Third\n"
      "squad_limit 4 squad_minimum 2 suspension_period 3 threat_max_gear 900 threat_max_limit \"+1500 x\"\n"
      "squad_allowed 2 { \"Ann Lee\" squad_must_allow Bo squad_cond_allow }\n"
      "weapon_filter filter_accept { LAC hmg nothing }\n"
      "space required_gear Scout \"Long Range\"\n";

static MissionRecord ReadText(std::string_view text)
{
    MissionRecord mission;
    EXPECT_EQ(mission.Read(WrapPlainText(text)), 0);
    return mission;
}

TEST(MissionRecord, ATextGivesEverything)
{
    const MissionRecord mission = ReadText(k_Text);
    EXPECT_EQ(mission.title, "First");
    EXPECT_EQ(mission.fileName, "m_first");
    EXPECT_EQ(mission.briefImage, "a picture");
    EXPECT_EQ(mission.brief, "text over\ntwo lines");
    EXPECT_STREQ(mission.GetDebriefText(0), "lost");
    // Nothing was given for a partial success, which is an empty text. A number out of range gives
    // null instead.
    EXPECT_STREQ(mission.GetDebriefText(1), "");
    EXPECT_STREQ(mission.GetDebriefText(2), "won");
    EXPECT_EQ(mission.GetDebriefText(-1), nullptr);
    EXPECT_STREQ(mission.GetResultText(0), "First");
    EXPECT_STREQ(mission.GetResultText(1), "Third");
    EXPECT_STREQ(mission.GetResultText(2), "Second");
    EXPECT_EQ(mission.GetResultText(3), nullptr);
    EXPECT_EQ(mission.intro.name, "film one");
    EXPECT_EQ(mission.intro.width, 640);
    EXPECT_EQ(mission.intro.height, 480);
    EXPECT_EQ(mission.outro.name, "film2");
    // A film without a size behind it has 0, and the word that follows is not taken for one.
    EXPECT_EQ(mission.outro.width, 0);
    EXPECT_EQ(mission.squadLimit, 4);
    EXPECT_EQ(mission.squadMinimum, 2);
    EXPECT_EQ(mission.suspensionPeriod, 3);
    EXPECT_EQ(mission.gearThreatLimit, 900);
    // The quoted value is read as far as it is a number: +1500 x gives 1500.
    EXPECT_EQ(mission.squadThreatLimit, 1500);
    EXPECT_TRUE(mission.space);
    EXPECT_EQ(mission.requiredGear[1], "Long Range");

    bool mustFly = false;
    EXPECT_TRUE(mission.IsCharacterAllowed("Ann Lee", &mustFly));
    // The word behind a name belongs to that name: Ann Lee must fly, Bo merely may.
    EXPECT_TRUE(mustFly);
    EXPECT_TRUE(mission.IsCharacterAllowed("Bo", &mustFly));
    EXPECT_FALSE(mustFly);
    // Names of characters are compared with their case, and without a list everybody is allowed.
    EXPECT_FALSE(mission.IsCharacterAllowed("bo"));
    EXPECT_TRUE(ReadText("title x\n").IsCharacterAllowed("anybody"));
}

TEST(MissionRecord, AFilterSaysWhichWeaponsMayBeFitted)
{
    const struct
    {
        std::string_view text;
        i32 allowed;
        bool lac;
        // There are 90 weapons with the ids 0 to 89. Accepting two leaves 2, rejecting two leaves
        // 90 - 2 = 88. LAC is 40 and VS is 89, so the two flags look at one in the middle and at
        // the last.
        bool last;
    } k_Cases[] = {
        { "title x\n", 90, true, true },
        { "weapon_filter filter_accept { LAC HMG }\n", 2, true, false },
        { "weapon_filter filter_reject { LAC HMG }\n", 88, false, true },
        { "weapon_filter filter_accept { VS }\n", 1, false, true },
    };
    for (const auto& c : k_Cases) {
        const MissionRecord mission = ReadText(c.text);
        EXPECT_EQ(std::ranges::count(mission.weaponFilter, true), c.allowed) << c.text;
        EXPECT_EQ(mission.IsWeaponAllowed(40), c.lac) << c.text;
        EXPECT_EQ(mission.IsWeaponAllowed(89), c.last) << c.text;
        EXPECT_FALSE(mission.IsWeaponAllowed(90));
        EXPECT_FALSE(mission.IsWeaponAllowed(-1));
    }
}

static std::vector<u8> MakeBinary(u32 lastFlag)
{
    ByteWriter body;
    const auto writeTexts = [&](std::initializer_list<const char*> texts) {
        for (const char* text : texts)
            body.WriteString(text);
    };
    const auto writeNumbers = [&](std::initializer_list<i32> numbers) {
        for (const i32 number : numbers)
            body.WriteI32(number);
    };
    writeTexts({ "title", "file", "failed", "won", "half", "chassis", "variant" });
    // The last 2 is the number of names that follow. After them come their flags, again with a
    // count: 0 for Ann and 1 for Bo, who therefore must fly.
    writeNumbers({ 4, 2, 0, 2 });
    writeTexts({ "Ann", "Bo" });
    writeNumbers({ 2, 0, 1, 3, 1, 900, 1500 });
    writeTexts({ "intro" });
    writeNumbers({ 640, 480 });
    writeTexts({ "outro" });
    writeNumbers({ 320, 240 });
    // Debriefings stand here as success, failure, partial, but the results above as failure,
    // success, partial. The reader has to bring both into the order 0, 1, 2 used for asking.
    writeTexts({ "video", "image", "brief", "d won", "d failed", "d half" });
    for (i32 i = 0; i < 88; i++)
        body.WriteU32(1);
    // With the 88 before it this makes 89 flags, for the ids 0 to 88. Weapon 89 has none of its
    // own.
    body.WriteU32(lastFlag);
    return WrapBody(BodyFormat::Binary, body.GetBytes());
}

TEST(MissionRecord, ABinaryFileSaysTheSame)
{
    MissionRecord mission;
    ASSERT_EQ(mission.Read(MakeBinary(1)), 0);
    EXPECT_STREQ(mission.GetResultText(0), "failed");
    EXPECT_STREQ(mission.GetResultText(1), "half");
    EXPECT_STREQ(mission.GetDebriefText(2), "d won");
    EXPECT_STREQ(mission.GetDebriefText(0), "d failed");
    bool mustFly = false;
    EXPECT_TRUE(mission.IsCharacterAllowed("Bo", &mustFly));
    EXPECT_TRUE(mustFly);
    EXPECT_EQ(mission.suspensionPeriod, 3);
    EXPECT_EQ(mission.gearThreatLimit, 900);
    EXPECT_EQ(mission.outro.height, 240);
    EXPECT_EQ(mission.brief, "brief");
    EXPECT_TRUE(mission.IsWeaponAllowed(89)); // the file cannot name it: it goes with the others
    // Reading into the same record again replaces its filter. A single refused weapon is enough to
    // refuse 89 as well.
    EXPECT_EQ(mission.Read(MakeBinary(0)), 0);
    EXPECT_FALSE(mission.IsWeaponAllowed(89));
}

TEST(MissionRecord, DamagedFilesDoNoHarm)
{
    const auto read = [](std::span<const u8> image) { MissionRecord().Read(image); };
    ReadDamaged(WrapPlainText(k_Text), read);
    ReadDamaged(MakeBinary(1), read);
    // The count promises two billion names and one follows, without a closing brace. Reading must
    // go by what is there and still succeed.
    ReadText("squad_allowed 2000000000 { Ann \n");

    auto longer = MakeBinary(1);
    longer.push_back(0);
    // A byte left over behind the body gives 1, an empty file 2.
    EXPECT_EQ(MissionRecord().Read(longer), 1);
    EXPECT_EQ(MissionRecord().Read({}), 2);
}

// ---- the database

class MissionDatabaseTest : public MachineTest
{
protected:
    // The list has a block to skip, a key used twice, a mission without a file and one whose first
    // line is not valid. Both mission files carry the title Two, so a search by title instead of
    // key would find the wrong one.
    MissionDatabaseTest()
    {
        WriteGameFile("list.txt",
            "mission One \"The first\" m_one\n{ other } mission Two Second m_two\nmission One again m_two\n"
            "mission Lost x m_lost\nmission Bad x m_bad\n");
        WriteGameFile("m_one.msn", "cccca\ntitle Two mission_result success Two\n");
        WriteGameFile("m_two.msn", "cccca\ntitle Two mission_result success End\n");
        WriteGameFile("m_bad.msn", "ccccx\n");
    }

    GameFiles m_files;
};

TEST_F(MissionDatabaseTest, MissionsAreReadOnceAndFoundByTheirKey)
{
    MissionDatabase missions(m_files);
    // The name is given without ending and in capitals, and list.txt is found.
    EXPECT_EQ(missions.LoadMissionDatabase("LIST"), 0);
    // The second One is kept as an entry of its own, but the key leads to the first: its success
    // text is Two, not End.
    EXPECT_EQ(missions.GetEntries().size(), 5u);
    EXPECT_EQ(missions.GetEntries()[0].displayName, "The first");
    EXPECT_STREQ(missions.FindMissionText({}, MissionDatabase::k_FirstMission), "One");

    i32 error = -1;
    const MissionRecord* one = missions.SelectMission("One", &error);
    ASSERT_NE(one, nullptr);
    EXPECT_EQ(error, 0);
    EXPECT_STREQ(one->GetResultText(2), "Two");
    const MissionRecord* two = missions.SelectMission("Two"); // the title of the first one
    EXPECT_NE(two, one);
    EXPECT_EQ(missions.FindMission("One", &error), one);
    EXPECT_STREQ(missions.FindMissionText("Two", 2), "End");
    EXPECT_EQ(missions.FindMissionText("Two", 4), nullptr);
    // One is not the current mission here. Its text is fetched without making it so, which the
    // next two lines check.
    EXPECT_STREQ(missions.FindMissionText("One", 2), "Two");
    EXPECT_EQ(missions.GetCurrentMission(), two); // asking chose nothing
    EXPECT_EQ(missions.GetCurrentName(), "Two");

    const struct
    {
        const char* name;
        i32 error;
        const char* current;
    } k_Cases[] = {
        { "two", mission_result::k_NoEntry, "Two" },
        { "", mission_result::k_NoName, "Two" },
        { "Lost", mission_result::k_NotRead, "Lost" },
        { "Bad", mission_result::k_NotRead, "Bad" },
    };
    for (const auto& c : k_Cases) {
        EXPECT_EQ(missions.SelectMission(c.name, &error), nullptr) << c.name;
        EXPECT_EQ(error, c.error) << c.name;
        EXPECT_EQ(missions.GetCurrentName(), c.current) << c.name;
        EXPECT_EQ(missions.GetCurrentMission(), two) << c.name;
    }
}

TEST_F(MissionDatabaseTest, AListWithoutFilesOrOrderAnswersSo)
{
    MissionListDatabase list(m_files);
    EXPECT_EQ(list.LoadMissionDatabase(""), mission_result::k_NoListName);
    EXPECT_EQ(list.LoadMissionDatabase("NONE"), mission_result::k_NoList);
    EXPECT_EQ(MissionDatabase(m_files).FindMissionText({}, MissionDatabase::k_FirstMission), nullptr);
    list.AddEntry({ "One", "", "m_one" });
    EXPECT_NE(list.FindMission("One"), nullptr);
    // The entry is found, but this database has no texts for it, although m_one.msn names a result
    // for success.
    EXPECT_EQ(list.FindMissionText("One", 2), nullptr);
    EXPECT_EQ(list.FindMissionText("One", MissionDatabase::k_FirstMission), nullptr);
}

TEST_F(MissionDatabaseTest, DamagedListsDoNoHarm)
{
    ReadDamaged("mission One \"The first\" m_one\nmission Two x m_two\n", [this](std::span<const u8> file) {
        WriteGameFile("damaged.txt", file);
        MissionDatabase missions(m_files);
        // Even a damaged list counts as loaded, with whatever entries could be made out.
        EXPECT_EQ(missions.LoadMissionDatabase("DAMAGED"), 0);
        // Damage may leave no entry at all, and front must not be called on an empty list.
        if (!missions.GetEntries().empty())
            missions.FindMission(missions.GetEntries().front().key);
    });
}
