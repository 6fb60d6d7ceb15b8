// The squad: who is picked, how many may come, and what the launch screen shows of it.
#include "gamedata/game_characters.h"
#include "gamedata/mission_database.h"
#include "gamedata/pilot_roster.h"
#include "shell/screens/campaign.h"
#include "shell/screens/launch.h"
#include "shell/screens/page_controls.h"
#include "shell/screens/page_loading.h"
#include "shell/screens/squad.h"
#include "shell/shell_app.h"
#include "support/page_test.h"

using Names = std::vector<std::string>;

// A new pilot's first mission, with Wil Pike and Jem Carter proposed and room for two wingmen.
class SquadTest : public PageTest
{
protected:
    // The order counts: the pilot needs his chassis before he is saved, and the two pages are
    // opened as a player would, which proposes the squad for the first mission.
    SquadTest()
    {
        LoadCharacterPages(GetApp());
        PilotRoster& roster = *GetApp().GetData().GetRoster();
        roster.AddNewPilot()->defaultChassis = "Lantern";
        roster.SavePilot("Hanna Reed", false);
        Open(Action_splash_all_singles);
        Open(Action_NewOrContinueGame);
    }

    GameCharacters& GetCharacters() { return *GetApp().GetData().GetGameCharacters(); }

    // Changes the loaded mission itself, past its const. The tests set it before they open the
    // squad page.
    void SetLimit(i32 squadLimit) { const_cast<MissionRecord*>(GetCurrentMission(GetApp()))->squadLimit = squadLimit; }

    // What stands on the numbers, from the first candidate on.
    std::string GetNumbers()
    {
        std::string numbers;
        for (i32 i = 0; i < 5; ++i) {
            // The ids of the five numbers follow one another. A dash for an empty one keeps the
            // places, so -2-1- reads as second candidate 2 and fourth candidate 1.
            const std::string number = ReadText(GetApp(), control_id::k_RPilotS1_Sw + i);
            numbers += number.empty() ? "-" : number;
        }
        return numbers;
    }

    Names GetWingmen()
    {
        Names names;
        // Slot 0 is the player himself and is left out.
        for (i32 slot = 1; slot < k_SquadSize; ++slot)
            names.push_back(ReadText(GetApp(), k_PilotSlots[static_cast<std::size_t>(slot)].name));
        return names;
    }
};

TEST_F(SquadTest, NumbersSayWhoComesAlong)
{
    Play("click low_squad.btn");
    EXPECT_EQ(GetNumbers(), "12---");
    Play("click r_pilot_s_3.sw");
    EXPECT_EQ(GetNumbers(), "12---") << "the squad is full";
    EXPECT_EQ(ReadText(GetApp(), control_id::k_SquadSelectThreatTotal_Body), "Total 498");
    // Dropping the first candidate frees number 1, while the second keeps his 2. The fourth then
    // gets the lowest free number, 1, and the third finds the squad full again.
    Play("click r_pilot_s_1.sw\nclick r_pilot_s_4.sw\nclick r_pilot_s_3.sw");
    EXPECT_EQ(GetNumbers(), "-2-1-");

    Play("click low_accept_squad.btn");
    // The numbers decide the slots and not the order of the list: Tobb has 1 and comes before Jem
    // Carter with 2.
    EXPECT_EQ(GetWingmen(), (Names { "Tobb", "Jem Carter", "Nobody", "Nobody" }));
    EXPECT_EQ(ReadText(GetApp(), control_id::k_SquadLaunchThreatTotal_Body),
        ReadText(GetApp(), control_id::k_SquadSelectThreatTotal_Body));
    EXPECT_EQ(GetCharacters().GetSquad().CountFree(), 3);

    // The player now bears the name of the first candidate. That candidate must not count as
    // picked because of it, so his number stays empty.
    GetCharacters().GetSquad().At(0)->name = "Wil Pike"; // a player may call himself what he likes
    Play("click low_squad.btn");
    EXPECT_EQ(GetNumbers(), "-2-1-") << "as they were left";
    // Changes the choice on the page and leaves by the way back, so the launch screen must still
    // show the squad accepted before.
    Play("click r_pilot_s_4.sw\nclick r_pilot_s_5.sw\nclick back.back");
    EXPECT_EQ(GetWingmen()[0], "Tobb") << "nothing was accepted";
}

TEST_F(SquadTest, AnotherMissionHasAnotherLimit)
{
    SetLimit(5);
    Play("click low_squad.btn\nclick r_pilot_s_3.sw\nclick r_pilot_s_4.sw");
    EXPECT_EQ(GetNumbers(), "1234-");
    Play("click low_accept_squad.btn");

    // The limit includes the player, so 2 leaves room for one wingman. Of the four accepted
    // before, only the first is still picked.
    SetLimit(2);
    Play("click low_squad.btn");
    EXPECT_EQ(GetNumbers(), "1----");
    Play("click r_pilot_s_1.sw\nclick r_pilot_s_5.sw");
    EXPECT_EQ(GetNumbers(), "----1");

    // The only wingman is dropped, and an empty squad can be accepted too. The selection goes back
    // to the player's own slot.
    Play("click r_pilot_s_5.sw\nclick low_accept_squad.btn");
    EXPECT_EQ(GetWingmen(), Names(4, "Nobody"));
    EXPECT_EQ(g_pSelectedPilotSlot, &k_PilotSlots[0]);
}

TEST_F(SquadTest, WhoIsInjuredStaysAtHome)
{
    // Counted from 0, so this is the third candidate, whose controls are r_pilot_3 and
    // r_pilot_s_3.
    GetCharacters().GetCandidates().At(2)->state = EntryState::Out;
    Play(R"(
        click low_squad.btn
        expect disabled r_pilot_s_3.sw
        expect disabled r_pilot_3.sw
        expect disabled r_pilot_10.sw              # nobody is there
        expect enabled r_pilot_4.sw.variant
    )");
}

TEST_F(SquadTest, OneSlotIsSelectedAndSaysItsName)
{
    // The sample game has no voices. A tune is longer than what keys say.
    for (const char* name : { "Wil Pike", "Tobb" })
        GetCharacters().FindByName(nullptr, name)->sayname = GetApp().GetData().GetAssetString(asset::k_MenuMusic);
    // Counts the voices that sound right now. The menu's own music is left out because it is
    // looped, and the sounds of the buttons because they are no longer than 22050 bytes.
    const auto countVoices = [&] {
        return std::ranges::count_if(m_machine.GetSound().GetPlays(),
            [](const auto& play) { return play.playing && !play.looped && play.samples->size() > 22050; });
    };
    Play("click low_squad.btn\nwait 1000");
    EXPECT_EQ(g_pSelectedPilotSlot, &k_PilotSlots[k_FirstCandidateSlot]);
    const std::string biography = ReadText(GetApp(), control_id::k_PilotBio_Display);
    EXPECT_NE(biography, "");
    EXPECT_EQ(countVoices(), 0) << "nobody was asked yet";

    // The second click on the same pilot must not lay another voice over the first. He is the
    // fourth candidate, so his slot is the first candidate's plus 3.
    Play("click r_pilot_4.sw\nclick r_pilot_4.sw");
    EXPECT_EQ(countVoices(), 1);
    EXPECT_EQ(g_pSelectedPilotSlot, &k_PilotSlots[k_FirstCandidateSlot + 3]);
    EXPECT_NE(ReadText(GetApp(), control_id::k_PilotBio_Display), biography);
    Play("click back.back");
    EXPECT_EQ(g_pSelectedPilotSlot, &k_PilotSlots[0]);
}
