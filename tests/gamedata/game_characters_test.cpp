/*
 * Checks which characters can join a squad and what they fly. BuildSquad weighs the mission's
 * rules, the player's history and the vehicles in the inventory, then fills a table of candidates
 * and the squad itself. GetCandidates runs it and puts the candidates into words, so that a test
 * compares names and vehicles in one step. Tests that change the inventory have to call StartAgain
 * before the new vehicles count.
 */
#include "campaign_test.h"

class GameCharactersTest : public CampaignTest
{
protected:
    // Who can fly, in which vehicle: "Bo: Hunter Heavy".
    std::vector<std::string> GetCandidates(const MissionRecord& mission, const PilotRecord* player, bool past = false)
    {
        const i32 count = m_game->characters.BuildSquad(mission, player, m_game->gears, past);
        std::vector<std::string> names;
        for (const ConfigEntry& entry : m_game->characters.GetCandidates()) {
            if (entry.state == EntryState::InUse)
                names.push_back(entry.name + ": " + entry.chassisName + ' ' + entry.variantName);
        }
        // The returned count has to agree with the rows in use.
        EXPECT_EQ(names.size(), static_cast<std::size_t>(count));
        return names;
    }
};

using Names = std::vector<std::string>;

TEST_F(GameCharactersTest, EachIsReadOnceUnderHisNameInTheTable)
{
    i32 error = -1;
    PilotRecord* bo = m_game->characters.FindByName(&error, "Bo");
    ASSERT_NE(bo, nullptr);
    EXPECT_EQ(error, 0);
    // The same pointer shows that the file was not read into a second record; the error argument
    // may be null.
    EXPECT_EQ(m_game->characters.FindByName(nullptr, "Bo"), bo);
    EXPECT_EQ(m_game->characters.FindByName(&error, "bo"), nullptr);
    EXPECT_EQ(error, GameCharacters::k_NotListed);
    // Cy has not been asked for yet, so his file is first read now, after the damage.
    WriteGameFile("C2.CHR", "damaged");
    EXPECT_EQ(m_game->characters.FindByName(&error, "Cy"), nullptr);
    EXPECT_EQ(error, GameCharacters::k_Unreadable);
    EXPECT_EQ(m_game->characters.LoadGameCharacters("NOTHING"), GameCharacters::k_NoTable);
}

TEST_F(GameCharactersTest, WhoHasNoVehicleGetsTheFirstOne)
{
    // Di names the Jaeger but no variant and gets its first, Scout. Ed names nothing and gets the
    // first variant of the first vehicle.
    EXPECT_EQ(GetCandidates({}, nullptr),
        (Names { "Bo: Hunter Heavy", "Cy: Jaeger Scout", "Di: Jaeger Scout", "Ed: Hunter Standard" }));
    EXPECT_EQ(m_game->characters.GetSquad().GetCount(), 1u); // a mission for the player alone
}

TEST_F(GameCharactersTest, TheLastMissionDecidesWhoFlies)
{
    // Bo is wounded, Cy lost, Di unhurt in another vehicle than his own.
    PilotRecord player;
    PilotHistoryEntry last { "First", MissionSituation::Return, 4, {} };
    // The first slot is the player. In the others the number tells the condition: 1 wounded, -1
    // lost, 0 unhurt. Di's codes are in lower case and must still lead to Hunter Heavy.
    last.slots = { { { "Ana" }, { "Bo", "HUNT", "V1", 1 }, { "Cy", "JAGR", "V2", -1 }, { "Di", "hunt", "v3", 0 } } };
    player.history = { last };

    MissionRecord mission;
    mission.squadLimit = 4;
    EXPECT_EQ(GetCandidates(mission, &player), (Names { "Di: Hunter Heavy", "Ed: Hunter Standard" }));
    EXPECT_EQ(Describe(m_game->characters.GetSquad()), "- Di Ed -");

    mission.everyCharacterAllowed = false;
    // The flag true lets the wounded Bo fly, but does not bring back Cy. Bo keeps the V1 he last
    // flew, Hunter Standard, instead of the Heavy from his own file. Stranger has no file and gets
    // the first vehicle.
    mission.allowedCharacters = { { "Ed", false }, { "Cy", true }, { "Bo", true }, { "Stranger", false } };
    EXPECT_EQ(GetCandidates(mission, &player),
        (Names { "Bo: Hunter Standard", "Ed: Hunter Standard", "Stranger: Hunter Standard" }));

    // One mission without him, and Bo is fit again.
    player.history.push_back({ "Second", MissionSituation::Return, 1, { { { "Ana" } } } });
    mission.allowedCharacters = { { "Cy", true }, { "Bo", false } };
    EXPECT_EQ(GetCandidates(mission, &player), Names { "Bo: Hunter Standard" });
}

TEST_F(GameCharactersTest, PastMissionsAreFlownInVehiclesOfTheirTime)
{
    std::string inventory = "cccca\nCOUNTER\n";
    // Names follow the position in the inventory, and 46 entries are needed for Old45 to exist.
    // For past missions the Hunter gives way to Old9 and the Jaeger to Old45, each in its first
    // variant.
    for (int i = 0; i < 46; ++i) {
        const std::string name = i == 0 ? "Hunter" : i == 1 ? "Jaeger" : "Old" + std::to_string(i);
        inventory += "* " + name + " X gear sms_none r_single grp_light p 0\n{ + First V1 + Heavy V3 }\n";
    }
    WriteGameFile("GRINVTRY.TXT", inventory);
    WriteGameFile("C3.CHR", "cccca\nname Di dfltgear Old2 Heavy\n"); // whose replacement is not there
    StartAgain();
    EXPECT_EQ(GetCandidates({}, nullptr, true),
        (Names { "Bo: Old9 First", "Cy: Old45 First", "Di: Old34 First", "Ed: Old9 First" }));
    EXPECT_EQ(GetCandidates({}, nullptr, false)[0], "Bo: Hunter Heavy");
}
