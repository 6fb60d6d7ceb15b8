/*
 * Checks that the last instant action battle is saved and set up again on a fresh page. The battle
 * holds references to the gears, both squads and the page, so saving reads from them and loading
 * writes into them. Between the two, OpenPage replaces all of these with empty ones, and what
 * appears afterwards has come from the file.
 */
#include "gamedata/instant_action.h"

#include "campaign_test.h"
#include "core/base/run_reset.h"
#include "support/mutation.h"

// The page, as far as the set-up reaches it.
class FakePage : public InstantActionView
{
public:
    void SetRowSwitch(i32 side, i32 row, bool on) override { switches[side][row] = on; }
    void SetFireTeams(u32 count) override { fireTeams = count; }
    void SelectTerrain(i32 row) override { terrain = row; }
    std::optional<u32> GetFireTeams() const override { return fireTeams; }
    std::optional<i32> GetTerrain() const override { return terrain; }

    bool switches[2][k_InstantActionRows] {};
    std::optional<u32> fireTeams;
    std::optional<i32> terrain;
};

class InstantActionTest : public CampaignTest
{
protected:
    InstantActionTest() { OpenPage(); }

    void OpenPage()
    {
        StartAgain();
        RunReset::RunAll();
        m_player.Resize(k_InstantActionRows);
        m_enemy.Resize(k_InstantActionRows);
        // A new page has all switches off and neither fire teams nor terrain, so a value found
        // later was set by loading.
        m_page = {};
    }

    InstantAction GetBattle() { return { m_game->gears, m_player, m_enemy, m_page }; }

    ConfigEntryArray m_player, m_enemy;
    FakePage m_page;
};

TEST_F(InstantActionTest, TheLastBattleComesBack)
{
    // There is no saved battle yet. Loading fails and must leave the page alone.
    EXPECT_EQ(LoadInstantAction(GetBattle()), -1);
    EXPECT_EQ(m_page.fireTeams, std::nullopt);

    *m_player.At(0) = { "Ana", "Hunter", "HUNT", "Heavy", "V3", 0, EntryState::InUse };
    *m_player.At(2) = { "Cy", "Jaeger", "JAGR", "Scout", "V2", 0, EntryState::InUse };
    *m_enemy.At(4) = { "Foe", "Hunter", "HUNT", "Standard", "V1", 0, EntryState::InUse };
    *m_enemy.At(3) = { "Foe", "Hunter", "HUNT", "Standard", "V1", 0, EntryState::Out };
    // Changed in memory only. The saved battle does not carry the 21, and the armor is 15 again
    // after loading.
    GetVariant(*m_player.At(0)).stats[2] = 21;
    m_page.fireTeams = 4;
    m_page.terrain = 2;
    EXPECT_EQ(SaveInstantAction(GetBattle()), 0);

    OpenPage();
    m_player.At(0)->name = "Bo";
    EXPECT_EQ(LoadInstantAction(GetBattle()), 0);
    EXPECT_EQ(m_page.fireTeams, 4u);
    EXPECT_EQ(m_page.terrain, 2);
    // Rows 0 and 2 of the player and row 4 of the enemy were in use. Row 3 of the enemy was out
    // and stays off. Both sides of five rows are compared as ten values in a row.
    const bool k_Switches[2][k_InstantActionRows] = { { true, false, true }, { false, false, false, false, true } };
    EXPECT_TRUE(std::equal(&k_Switches[0][0], &k_Switches[0][0] + 10, &m_page.switches[0][0]));
    EXPECT_EQ(m_player.At(0)->name, "Bo"); // names and states are the page's
    EXPECT_EQ(m_player.At(0)->state, EntryState::Unused);
    EXPECT_EQ(m_player.At(0)->variantName, "Heavy");
    EXPECT_EQ(GetVariant(*m_player.At(0)).GetStat(Stat::Armor), 15); // as its file has it
    EXPECT_EQ(GetVariant(*m_enemy.At(4)).hardpoints.Amount, 1u);
}

TEST_F(InstantActionTest, Damaged)
{
    *m_player.At(0) = { "Ana", "Hunter", "HUNT", "Heavy", "V3", 0, EntryState::InUse };
    EXPECT_EQ(SaveInstantAction(GetBattle()), 0);
    ReadDamaged(ReadGameFile("INSTANTA.SGM"), [&](std::span<const u8> damaged) {
        // Loading takes no bytes but opens the file by its name, so each damaged copy has to take
        // its place.
        WriteGameFile("INSTANTA.SGM", damaged);
        LoadInstantAction(GetBattle());
    });
}
