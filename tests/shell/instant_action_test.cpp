// Instant action with files that are damaged, or come from another state of the game.
#include "shell/screens/instant_action.h"

#include "core/base/text.h"
#include "gamedata/scrambled_file.h"
#include "shell/shell_app.h"
#include "support/page_test.h"

using InstantActionTest = PageTest;

// Names come one to a line, their files in fields of 16 bytes, and the two are matched by
// position.
TEST_F(InstantActionTest, GroundsAreListedUpToAnEmptyLine)
{
    std::string files = "ridge";
    // Filled up with zeros, so that the second name starts at byte 16; that one takes its whole
    // field and has no zero at its end.
    files.resize(16);
    WriteGameFile("INSTACTN.TXT", "Ridge\nDam\r\nHill\r\n\r\nnot for players\r\n");
    WriteGameFile("INSTCTNF.TXT", files + "sixteen_letters_"); // and nothing for the third
    Open(Action_splash_instant_action);
    Play("expect rows ia_terrain.lb 3");
    EXPECT_EQ(g_IaTerrainFile, "ridge");
    Play("click ia_terrain.lb row 2");
    EXPECT_EQ(g_IaTerrainFile, "sixteen_letters_");
    Play("wait 300\nclick ia_terrain.lb row 3");
    EXPECT_EQ(g_IaTerrainName, "Hill");
    // The third ground has a name but no file, so the file chosen before stays.
    EXPECT_EQ(g_IaTerrainFile, "sixteen_letters_");
}

// What cannot be used is replaced: no ground, 77 fire teams, nobody in play, a variant that does
// not exist.
TEST_F(InstantActionTest, ASavedBattleIsMadeGood)
{
    InstantActionRecord record { .terrain = -1, .fireTeams = 77 };
    for (auto& side : record.sides) {
        for (SavedCharacterEntry& entry : side)
            entry.status = static_cast<i32>(EntryState::Out);
    }
    GearRecord& gear = record.sides[k_Friends][1].gear;
    SetField(gear.chassisName, "Lantern");
    // The chassis is known and is kept; only the variant gives way to "Line".
    SetField(gear.variantName, "scrapped since");
    ASSERT_TRUE(WriteRecordFile("INSTANTA.SGM", record));

    Open(Action_splash_instant_action);
    EXPECT_EQ(GetIaEntry(k_Friends, 1)->variantName, "Line");
    EXPECT_EQ(GetIaEntry(k_Friends, 0)->chassisName, "Lantern"); // his own; none was saved
    EXPECT_EQ(GetIaEntry(k_Friends, 0)->state, EntryState::InUse);
    EXPECT_EQ(GetIaEntry(k_Enemies, 0)->state, EntryState::InUse);
    EXPECT_EQ(g_IaFireTeams, 1);
    EXPECT_NE(g_IaTerrainName, "");
    Play("shot made_good.png");
}
