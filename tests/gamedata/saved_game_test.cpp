/*
 * Plays campaigns through their save files and checks what each save and load leaves in the pilot,
 * the squad and the folder. A test registers a pilot, builds a squad, then alternates launch
 * saves, simulated flights and debriefing saves. The pilot's last save ties the steps together: it
 * decides which file is written next, which branch goes on and where a replay starts. A flight
 * hands its mission results on while the shell starts anew. The later tests cover saves that fail,
 * are missing, are unknown to the pilot or are damaged.
 */
#include "campaign_test.h"

#include "core/base/text.h"
#include "gamedata/scrambled_file.h"
#include "support/mutation.h"

#include <algorithm>

class SavedGameTest : public CampaignTest
{
protected:
    // Without newBranch a save goes on in the branch of the pilot's last save; with it, a branch
    // folder of its own is begun.
    i32 Save(u32 kind, bool newBranch = false) { return SaveGame(GetCampaign(), kind, newBranch); }

    std::string DescribeSquad() { return Describe(m_game->characters.GetSquad()); }
    std::string DescribeCandidates() { return Describe(m_game->characters.GetCandidates()); }

    // Of Bo, Cy, Di and Ed, as a save on disk has it.
    std::array<i32, 4> GetStatus(std::string_view path)
    {
        SaveGameRecord record;
        // ASSERT_TRUE needs a void function, so a failed read is only noted here, and the path
        // tells which save it was.
        EXPECT_TRUE(ReadRecordFile(path, &record)) << path;
        std::array<i32, 4> status;
        std::ranges::transform(std::span(record.characters).first(4), status.begin(), &SavedCharacterEntry::status);
        return status;
    }

    // Launches the squad; the game runs in a process of its own, and the shell begins anew.
    void FlyMission(i32 outcome, std::array<i32, 5> status, i32 kills)
    {
        // The launch is saved while pilot, mission and squad are still loaded. The pilot's last
        // save then names this file, which the debriefing will refer to as its previous save.
        EXPECT_EQ(Save(k_SavedBeforeMission), 0);
        SetField(m_results.pilotName, GetPilot().name);
        SetField(m_results.missionName, m_game->missions.GetCurrentName());
        m_results.missionResult = outcome;
        for (i32 row = 0; row < k_SquadSize; ++row) {
            const ConfigEntry* entry = m_game->characters.GetSquad().At(row);
            // Row 0 is the pilot himself. He, empty rows and entries not in use are reported as
            // -1; "Ana Bo Cy Di" gives -1, the table positions of Bo, Cy and Di, and -1 again.
            const bool flies = row > 0 && entry != nullptr && entry->state == EntryState::InUse;
            m_results.squadCharacters[row] = flies ? m_game->characters.GetTable().IndexOf(entry->name) : -1;
            // The status goes by squad row, not by character: in { 0, 1, -1, 0, 0 } the 1 is Bo's
            // only because he stands in row 1.
            m_results.squadStatus[row] = status[static_cast<std::size_t>(row)];
        }
        // All that is read from m_game has to be in m_results by now. The new shell has no pilot
        // loaded, so his name comes from the results as well.
        StartAgain();
        ASSERT_NE(m_game->roster.LoadPilot(nullptr, GetField(m_results.pilotName)), nullptr);
        // The kills are added after the launch was saved, so the launch save keeps the old count.
        // The replay further down relies on that.
        GetPilot().stats.kills += kills;
        GetPilot().stats.sorties++;
    }
};

// The path goes on with the number of the branch as a folder and the number of the save as the
// file name.
static const std::string k_Folder = "SAVE\\00000000\\";

TEST_F(SavedGameTest, ACampaignIsPlayedWithItsBranches)
{
    Register("Ana");
    BuildSquad("First");
    EXPECT_EQ(DescribeSquad(), "Ana Bo Cy Di");
    EXPECT_EQ(DescribeCandidates(), "Bo Cy Di Ed");

    // Saved, a vehicle changed, saved again at the launch: all of it is one file.
    EXPECT_EQ(Save(k_SavedBeforeMission), 0);
    // Row 2 is Cy, and stats[2] is the armor that the replay reads back as 33.
    GetVariant(GetSquad(2)).stats[2] = 33;
    EXPECT_EQ(UpdateSaveGame(GetCampaign(), 2, GetVariant(GetSquad(2))), 0);
    const std::string before = k_Folder + "00000000\\00000000.SGM";

    // Bo comes home wounded, Cy not at all.
    FlyMission(2, { 0, 1, -1, 0, 0 }, 5);
    EXPECT_EQ(GetPilot().lastsave, before);
    // The first save, the update and the save at the launch all went to number 0, so only one
    // number is used up and the debriefing gets number 1.
    EXPECT_EQ(GetPilot().savecount, 1u);
    EXPECT_EQ(GetPilot().branchcount, 1u);
    EXPECT_EQ(Save(k_SavedAfterMission), 0);
    const std::string debriefed = k_Folder + "00000000\\00000001.SGM";
    EXPECT_EQ(GetPilot().lastsave, debriefed);
    EXPECT_EQ(GetField(g_SaveRecord.previousSave), before);
    // Bo's result of 1 is stored as 2, since the next launch takes one off, while Cy's -1 stays.
    // The parentheses keep the commas within the braces from splitting the macro's arguments.
    EXPECT_EQ(GetStatus(debriefed), (std::array { 2, -1, 0, 0 }));

    // A start value that the load has to replace.
    u32 kind = 9;
    StartAgain();
    m_game->roster.LoadPilot(nullptr, "Ana");
    EXPECT_EQ(LoadGame(GetCampaign(), GetPilot().lastsave, &kind), 0);
    EXPECT_EQ(kind, k_SavedAfterMission);
    EXPECT_EQ(m_game->missions.GetCurrentName(), "First");
    // Di moves up to the row behind Ana, because Bo is wounded and Cy is lost. Cy is gone from the
    // candidates too, whereas Bo is still listed.
    EXPECT_EQ(DescribeSquad(), "Ana Di - - -");
    EXPECT_EQ(DescribeCandidates(), "(Bo) Di Ed -");
    EXPECT_EQ(GetSquad(0).variantName, "Standard");
    EXPECT_EQ(GetPilot().stats.kills, 5);

    // One mission later Bo has one left to sit out, however often the launch is saved.
    m_game->missions.SelectMission("Second");
    EXPECT_EQ(Save(k_SavedBeforeMission), 0);
    // The launch save is already the last one and is written again: the number stays 2, and Bo's
    // status goes from 2 to 1 once, not to 0.
    EXPECT_EQ(Save(k_SavedBeforeMission), 0);
    const std::string second = k_Folder + "00000000\\00000002.SGM";
    EXPECT_EQ(GetPilot().lastsave, second);
    EXPECT_EQ(GetStatus(second), (std::array { 1, -1, 0, 0 }));

    // The first mission again, from the save before it.
    GetPilot().lastsave = before;
    // The new branch takes its state from the save that lastsave names, not from memory: the kills
    // go from 5 back to 0, and Bo and Cy are fit again. The branch gets folder 1, but save numbers
    // run on across branches, so the file is number 3.
    EXPECT_EQ(Save(k_SavedBeforeMission, true), 0);
    const std::string replay = k_Folder + "00000001\\00000003.SGM";
    EXPECT_EQ(GetPilot().lastsave, replay);
    StartAgain();
    m_game->roster.LoadPilot(nullptr, "Ana");
    EXPECT_EQ(LoadGame(GetCampaign(), GetPilot().lastsave, &kind), 0);
    EXPECT_EQ(kind, k_SavedBeforeMission);
    EXPECT_EQ(DescribeSquad(), "Ana Bo Cy Di -");
    EXPECT_EQ(DescribeCandidates(), "Bo Cy Di Ed");
    EXPECT_EQ(GetVariant(GetSquad(2)).GetStat(Stat::Armor), 33);
    EXPECT_EQ(GetVariant(GetSquad(2)).hardpoints.Amount, 2u);
    EXPECT_EQ(GetPilot().stats.kills, 0);

    // This time it is half a success, and leads elsewhere. Bo must fly there, but can't be picked.
    FlyMission(1, { 0, 1, 0, 0, 0 }, 2);
    EXPECT_EQ(Save(k_SavedAfterMission), 0);
    EXPECT_EQ(GetPilot().lastsave, k_Folder + "00000001\\00000004.SGM");
    EXPECT_EQ(LoadGame(GetCampaign(), GetPilot().lastsave, nullptr), 0);
    EXPECT_EQ(GetPilot().stats.kills, 2);
    EXPECT_EQ(DescribeCandidates(), "(Bo) Ed");
    EXPECT_EQ(DescribeSquad(), "Ana - - - -");

    // The old branch goes on where it ended.
    GetPilot().lastsave = second;
    // Later saves go by lastsave, so it is set along with the load. The launch is written over
    // number 2 again, and the debriefing returns to folder 0 with number 5, the next after the
    // other branch's 4.
    EXPECT_EQ(LoadGame(GetCampaign(), second, nullptr), 0);
    EXPECT_EQ(DescribeSquad(), "Ana Di - - -");
    EXPECT_EQ(GetPilot().stats.kills, 5);
    // Empty braces make every status 0, so nobody is hurt on this flight.
    FlyMission(2, {}, 1);
    EXPECT_EQ(Save(k_SavedAfterMission), 0);
    EXPECT_EQ(GetPilot().lastsave, k_Folder + "00000000\\00000005.SGM");
    EXPECT_EQ(GetField(g_SaveRecord.previousSave), second);

    // The campaign is over: nobody is picked for a mission that does not exist.
    EXPECT_EQ(LoadGame(GetCampaign(), GetPilot().lastsave, nullptr), 0);
    EXPECT_EQ(m_game->missions.GetCurrentName(), "Second");
    EXPECT_EQ(DescribeSquad(), "Ana - - - -");
    EXPECT_EQ(GetPilot().stats.kills, 6);
}

// No launch was saved here, so the debriefing has to make the pilot's first save from the results
// alone.
TEST_F(SavedGameTest, ACampaignCanBeginWithADebriefing)
{
    Register("Ana");
    m_game->missions.SelectMission("First");
    SetField(m_results.missionName, "First");
    m_results.missionResult = 2;
    // -1 stands for a row without a character; 0 would be a valid position in the table.
    std::ranges::fill(m_results.squadCharacters, -1);
    EXPECT_EQ(Save(k_SavedAfterMission), 0);
    EXPECT_EQ(LoadGame(GetCampaign(), GetPilot().lastsave, nullptr), 0);
    EXPECT_EQ(DescribeSquad(), "Ana - - - -");
    EXPECT_EQ(GetSquad(0).variantName, "Standard"); // the first one of his chassis
}

TEST_F(SavedGameTest, SavingAndThreatsLeaveTheEditorAndTheMissionAlone)
{
    Register("Ana");
    BuildSquad("First");
    // The pointer is compared later, so even an equal vehicle that was selected anew would count
    // as a change.
    const GearVariant* edited = m_game->gears.variants.SelectVariant("Hunter", "Heavy");
    const auto expectUnchanged = [&](const char* after) {
        EXPECT_EQ(m_game->gears.variants.GetCurrentVariant(), edited) << after;
        EXPECT_EQ(m_game->missions.GetCurrentName(), "First") << after;
    };
    EXPECT_EQ(Save(k_SavedBeforeMission), 0);
    expectUnchanged("saving");
    EXPECT_STREQ(m_game->missions.FindMissionText("Second", 2), "END");
    expectUnchanged("asking what follows");
    // The mission is passed in, so a squad for "Second" can be built while "First" stays selected.
    m_game->characters.BuildSquad(*m_game->missions.FindMission("Second"), &GetPilot(), m_game->gears, false);
    expectUnchanged("building a squad");

    // The results name another mission than the selected one, and saving them must not switch to
    // it.
    SetField(m_results.missionName, "Second");
    EXPECT_EQ(Save(k_SavedAfterMission), 0);
    expectUnchanged("a debriefing");
    EXPECT_EQ(LoadGame(GetCampaign(), GetPilot().lastsave, nullptr), 0);
    expectUnchanged("loading");
}

// ---- what goes wrong

TEST_F(SavedGameTest, ASaveThatFailsChangesNobody)
{
    EXPECT_EQ(Save(k_SavedBeforeMission), -1); // nobody plays
    m_game->roster.AddNewPilot();
    EXPECT_EQ(Save(k_SavedBeforeMission), -1); // not registered
    Register("Ana");
    // The whole record is compared at the end, so a save counter or last save that moved during a
    // failed save would show.
    const PilotRecord before = GetPilot();
    EXPECT_EQ(LoadGame(GetCampaign(), "SAVE\\nothing.SGM", nullptr), -1);

    // The pilot's own file can't be written: the campaign must not go on without him.
    WriteGameFile("CHINVTRY.TXT", "cccca\n1\n{ + Ana \"~00000000\" }\n");
    // The mark ~ locks Ana's entry, which is why his file can't be written. The changed list takes
    // effect with the new start.
    StartAgain();
    m_game->roster.LoadPilot(nullptr, "Ana");
    EXPECT_EQ(Save(k_SavedBeforeMission), -1);
    EXPECT_EQ(GetPilot(), before);
}

// The load has to find out that the mission can't be read before it touches the pilot, the squad
// or the selected mission.
TEST_F(SavedGameTest, ASaveOfAMissionThatIsGoneChangesNothing)
{
    Register("Ana");
    BuildSquad("First");
    EXPECT_EQ(Save(k_SavedBeforeMission), 0);
    WriteGameFile("M1.MSN", "gone");
    StartAgain();
    m_game->roster.LoadPilot(nullptr, "Ana");
    BuildSquad("Second");
    // The save has 0 kills, so a load that stopped halfway would show in this number.
    GetPilot().stats.kills = 5;

    u32 kind = 9;
    // A failed load also leaves the caller's kind as it was, here 9.
    EXPECT_EQ(LoadGame(GetCampaign(), GetPilot().lastsave, &kind), mission_result::k_NotRead);
    EXPECT_EQ(kind, 9u);
    EXPECT_EQ(m_game->missions.GetCurrentName(), "Second");
    EXPECT_EQ(DescribeSquad(), "Ana Bo Cy");
    EXPECT_EQ(GetPilot().stats.kills, 5);
}

TEST_F(SavedGameTest, AReplayWhoseEarlierSaveIsMissingBeginsWithTheGameAsItIs)
{
    Register("Ana");
    BuildSquad("First");
    GetPilot().stats.kills = 5;
    // No such file was written, so there is no earlier state to go back to, and the 5 kills in
    // memory are what the new branch begins with.
    GetPilot().lastsave = "SAVE\\00000000\\00000000\\00000009.SGM";
    EXPECT_EQ(Save(k_SavedBeforeMission, true), 0);
    StartAgain();
    m_game->roster.LoadPilot(nullptr, "Ana");
    EXPECT_EQ(LoadGame(GetCampaign(), GetPilot().lastsave, nullptr), 0);
    EXPECT_EQ(GetPilot().stats.kills, 5);
    EXPECT_EQ(DescribeSquad(), "Ana Bo Cy Di -");
}

// The program was killed between the save and the pilot's file, which counts the saves.
TEST_F(SavedGameTest, ASaveThatThePilotDoesNotKnowIsNotOverwritten)
{
    Register("Ana");
    BuildSquad("First");
    WriteGameFile(k_Folder + "00000000\\00000000.SGM", "unknown");
    WriteGameFile(k_Folder + "00000002\\00000002.SGM", "unknown");
    EXPECT_EQ(Save(k_SavedBeforeMission), 0);
    // Branch 0 already holds a save, so the pilot's first branch becomes number 1, although his
    // counters still stand at zero.
    EXPECT_EQ(GetPilot().lastsave, k_Folder + "00000001\\00000000.SGM");
    EXPECT_EQ(Save(k_SavedBeforeMission, true), 0);
    // Branch 2 is passed over although its only file has number 2 and this save would be number 1:
    // a folder with a save in it counts as taken.
    EXPECT_EQ(GetPilot().lastsave, k_Folder + "00000003\\00000001.SGM");

    const std::string next = k_Folder + "00000003\\00000002.SGM";
    WriteGameFile(next, "unknown");
    EXPECT_EQ(Save(k_SavedAfterMission), 0);
    // Within a branch only the file counts: number 2 is there already, so the debriefing takes
    // number 3 and leaves the other one untouched.
    EXPECT_EQ(GetPilot().lastsave, k_Folder + "00000003\\00000003.SGM");
    EXPECT_EQ(ReadGameFile(next), "unknown");
}

TEST_F(SavedGameTest, APilotFileCannotSendASaveElsewhere)
{
    Register("Ana");
    BuildSquad("First");
    EXPECT_EQ(Save(k_SavedBeforeMission), 0);
    const std::string save = ReadGameFile(GetPilot().lastsave);
    // A file outside SAVE, a path that climbs out of it, and a folder without a file name.
    // GAME.DAT holds a real save each time, so it can't be passed over merely for being
    // unreadable.
    for (const char* path : { "GAME.DAT", "SAVE\\..\\GAME.DAT", "SAVE\\" }) {
        WriteGameFile("GAME.DAT", save);
        GetPilot().lastsave = path;
        EXPECT_EQ(UpdateSaveGameSquad(GetCampaign()), 0);
        EXPECT_TRUE(ReadGameFile("GAME.DAT") == save) << path;
        // The update still succeeds, by moving the pilot to a save in his own folder. The last
        // digit of the branch is left open, as it may differ from round to round.
        EXPECT_TRUE(GetPilot().lastsave.starts_with("SAVE\\00000000\\0000000")) << GetPilot().lastsave;
    }
}

// Most of this test asserts nothing about the loads: whatever the bytes are, reading them has to
// come to an end without a crash. Both kinds of save are tried.
TEST_F(SavedGameTest, Damaged)
{
    Register("Ana");
    BuildSquad("First");
    FlyMission(2, { 0, 1, -1, 0, 0 }, 1);
    for (const u32 kind : { k_SavedBeforeMission, k_SavedAfterMission }) {
        EXPECT_EQ(Save(kind), 0);
        const std::string file = ReadGameFile(GetPilot().lastsave);
        const auto load = [&](const std::string& damaged) {
            WriteGameFile("SAVE\\damaged.SGM", damaged);
            LoadGame(GetCampaign(), "SAVE\\damaged.SGM", nullptr);
        };
        ReadDamaged(file, [&](std::span<const u8> damaged) { load({ damaged.begin(), damaged.end() }); });
        // The positions of characters, every byte. What is scrambled is as far from the truth as any damage.
        const std::size_t start = offsetof(SaveGameRecord, squad);
        const std::size_t size = offsetof(SaveGameRecord, characters) - start;
        // Only this piece is damaged and then put back in its place. As many bytes are replaced as
        // the damaged piece has, so a shortened piece doesn't shift what follows it.
        ReadDamaged(std::string_view(file).substr(start, size), [&](std::span<const u8> damaged) {
            load(std::string(file).replace(start, damaged.size(), std::string(damaged.begin(), damaged.end())));
        });
    }

    // Here the record is sound and written in the proper form, so the wrong position gets through
    // the reading and reaches the code that uses it.
    SaveGameRecord record = g_SaveRecord;
    record.kind = k_SavedBeforeMission;
    for (const i32 position : { -5, 20, 0x7FFFFFFF }) {
        record.squad[0] = position;
        EXPECT_TRUE(WriteRecordFile(GetPilot().lastsave, record));
        EXPECT_EQ(UpdateSaveGame(GetCampaign(), 1, {}), 0);
    }
}
