// Into a game and back: the launch screen, the launch record, the debriefing.
#include "core/base/text.h"
#include "gamedata/game_characters.h"
#include "gamedata/gear_database.h"
#include "gamedata/mission_database.h"
#include "gamedata/pilot_roster.h"
#include "shell/navigation.h"
#include "shell/screens/campaign.h"
#include "shell/screens/instant_action.h"
#include "shell/screens/launch.h"
#include "shell/screens/missions.h"
#include "shell/screens/page_controls.h"
#include "shell/screens/page_loading.h"
#include "shell/shell_app.h"
#include "support/full_disk.h"
#include "support/page_test.h"
#include "ui/app.h"

#include <gmock/gmock.h>

#include <functional>

// Sends a pilot into missions and back, and looks at both ends of the way: the campaign in the
// shell, and the launch record that the game is given. SignOn makes a new pilot, Return reads one
// back from his files; one of them has to come before GetPilot, which takes the current pilot for
// granted.
class LaunchScreenTest : public PageTest
{
protected:
    // The Campaign is a temporary, but its roster is a reference and outlives it; otherwise SignOn
    // could not bind one to it.
    Campaign GetData() { return *GetCampaign(GetApp()); }
    PilotRecord& GetPilot() { return *GetData().roster.GetCurrent(); }
    std::string GetMission() { return GetData().missions.GetCurrentName(); }
    ConfigEntryArray& GetSquad() { return GetData().characters.GetSquad(); }

    void SignOn(const std::string& name)
    {
        LoadCharacterPages(GetApp());
        PilotRoster& roster = GetData().roster;
        roster.AddNewPilot()->defaultChassis = "Lantern";
        // A failed ASSERT leaves this helper, not the test that called it.
        ASSERT_EQ(roster.SavePilot(name, false), PilotRoster::k_Ok);
    }

    // The program has ended in between; only files and launch record know of him.
    void Return(const std::string& name)
    {
        // Loads the pages anew and reads the pilot by his name, so that a test sees what was
        // really written to his files.
        LoadCharacterPages(GetApp());
        ASSERT_NE(GetData().roster.LoadPilot(nullptr, name), nullptr);
    }

    // The end is given before the click, since it tells how the mission that the click starts will
    // turn out, for instance "success" or "failure lost" with a name. Fits the mission "watch"
    // alone.
    void Launch(const std::string& end)
    {
        Play("mission " + end + "\nclick low_launch.btn\nexpect launch campaign watch");
    }

    // As the game writes them when the player leaves a mission in the middle.
    void WriteNotes(const std::string& path, const std::string& save)
    {
        // 13 bytes, then the path of the save in a field of 64, filled up with zeros: 77 bytes in
        // all.
        std::string notes(13, '\0');
        notes += save;
        notes.resize(13 + 64);
        WriteGameFile(path, notes);
    }

    std::vector<std::string> GetPilots() const
    {
        const SinglePlayerLaunch& launch = m_record.launch.single;
        std::vector<std::string> pilots;
        // Only the first nPilots places of the array count. An entry reads like "Jem Carter,
        // LANTERN".
        for (u32 i = 0; i < launch.nPilots; ++i)
            pilots.push_back(GetField(launch.pilots[i].name) + ", " + GetField(launch.pilots[i].vehicle.chassis));
        return pilots;
    }
};

TEST_F(LaunchScreenTest, ACampaignGoesOnAsItsMissionsEnd)
{
    const std::string firstMission = "FIRST WATCH ON THE SLOPE"; // more than the launch record has room for
    WriteGameFile("SPRMSNDB.TXT",
        "mission \"" + firstMission + "\" \"First watch\" \"WATCH\" mission \"SALT ROAD\" \"\" \"SALTROAD\"\n");
    SignOn("Hanna Reed");
    Open(Action_splash_all_singles);
    Open(Action_NewOrContinueGame);
    EXPECT_EQ(GetMission(), firstMission);
    // Copies of the names, because the squad changes with replays and losses.
    const std::string first = GetSquad().At(1)->name, second = GetSquad().At(2)->name;

    // It is lost, with a friend, and flown again: then he is there, too.
    Launch("failure lost \"" + first + "\"");
    EXPECT_NE(ReadText(GetApp(), control_id::k_DbrfBody_Body), "");
    EXPECT_THAT(GetPilots(), testing::SizeIs(3));
    // After a failure the pilot's last save is still the one that the mission was launched from,
    // and replaying goes back to it.
    EXPECT_EQ(GetField(m_record.launch.saveFile), GetPilot().lastsave);
    Play(R"(
        expect shown low_dbrf_replay
        expect hidden low_dbrf_continue
        expect hidden low_dbrf_resume
        expect text dbrf_stats.bg.cas_val 1
        click low_dbrf_replay.btn
    )");
    EXPECT_EQ(GetMission(), firstMission);
    EXPECT_EQ(GetSquad().At(1)->name, first);

    // It is won without the second one, who is lost for good.
    Launch("success lost \"" + second + "\"");
    // Going on makes the loss final: the second friend is missing from the squad and also from the
    // candidates who could take a place in it.
    Play("expect shown low_dbrf_continue\nclick low_dbrf_continue.btn");
    EXPECT_EQ(GetMission(), "SALT ROAD");
    EXPECT_EQ(GetSquad().FindByName(second, nullptr, false), nullptr);
    EXPECT_EQ(GetData().characters.GetCandidates().FindByName(second, nullptr, false), nullptr);
    EXPECT_EQ(GetPilot().stats.sorties, 1) << "the one that was lost does not count any more";
}

// A victory that found no room on the disk must still be saved, whether the pilot goes on, leaves
// for the main menu or closes the program. Only who replays the mission gives it up, and so is
// back at "FIRST WATCH".
TEST_F(LaunchScreenTest, AMissionThatWasWonOnAFullDiskIsSavedOnceThereIsRoom)
{
    const struct
    {
        const char* pilot;
        const char* wayOut;
        const char* next;
    } k_Cases[] = {
        { "Hanna Reed", "click low_dbrf_continue.btn", "SALT ROAD" },
        { "Bo", "click low_dbrf_main.btn", "SALT ROAD" },
        { "Cy", "close\nagain", "SALT ROAD" },
        { "Di", "click low_dbrf_replay.btn", "FIRST WATCH" },
    };
    for (const auto& c : k_Cases) {
        SignOn(c.pilot);
        Open(Action_NewOrContinueGame);
        // A mission that was lost and replayed comes first, so that the victory follows a save
        // that has been gone back to once.
        Launch("failure");
        Play("click low_dbrf_replay.btn");
        {
            // The disk is full until the end of this block. The victory cannot be saved there, so
            // the click must leave the debriefing open.
            const FullDisk disk;
            Launch("success");
            Play("click low_dbrf_continue.btn\nexpect shown low_dbrf_continue");
        }
        Play(c.wayOut);
        Open(Action_MainMenu);
        // Read from the files again: what the shell merely remembers does not count.
        Return(c.pilot);
        Open(Action_NewOrContinueGame);
        EXPECT_EQ(GetMission(), c.next) << c.wayOut;
    }
}

TEST_F(LaunchScreenTest, TheLastMissionEndsInTheMainMenu)
{
    SignOn("Hanna Reed");
    // Selected directly and saved with its squad, so that there is a game to come back to without
    // flying the missions before.
    ASSERT_NE(GetData().missions.SelectMission("THE LIFT"), nullptr);
    BuildCampaignSquad(GetApp(), *GetCurrentMission(GetApp()));
    ASSERT_EQ(SaveGame(GetData(), k_SavedBeforeMission, false), 0);
    // Nothing is flown here. The record is filled in by hand as if the game had just returned, and
    // the shell is made to quit and start again with it.
    const auto win = [&] {
        SetField(m_record.shell.missionName, "THE LIFT");
        SetField(m_record.shell.pilotName, "Hanna Reed");
        m_record.shell.returnedFromGame = 1;
        m_record.shell.lastGameType = GAME_SINGLE_PLAYER;
        m_record.shell.missionResult = 2;
        m_record.shell.kills = 7;
        Open([](ShellApp& app) { app.RequestLaunch(), app.GetApp()->RequestQuit(); });
        Play("key Escape\nexpect shown exit\nexpect hidden dbrf_body"); // without the film
    };
    win();
    // The result is taken once: the flag is cleared and the result is back at -1, or the same
    // seven kills could be counted again at the next start.
    EXPECT_EQ(m_record.shell.returnedFromGame, 0u);
    EXPECT_EQ(m_record.shell.missionResult, -1);
    EXPECT_EQ(GetPilot().stats.kills, 7);
    // The windows are compared as a whole, so any page that opened would be noticed.
    const IdList menu = g_OpenWindows;
    Open(Action_NewOrContinueGame); // there is nothing to go on with
    EXPECT_EQ(g_OpenWindows, menu);
    {
        const FullDisk disk;
        // This victory cannot be written; when another pilot signs on, it must not pass to him.
        win();
    }
    SignOn("Bo");
    Open(Action_MainMenu);
    EXPECT_EQ(GetPilot().lastsave, "") << "what could not be saved is not his";
}

// The game has left notes beside the save: the player is still in the middle of it.
TEST_F(LaunchScreenTest, AMissionGoesOnFromItsNotesOrBeginsAgain)
{
    // Three ways on from a mission that was left: resuming from the debriefing, loading from the
    // list and replaying. The first two hand the game the notes and the old save, the last a new
    // save and no notes.
    SignOn("Hanna Reed");
    Open(Action_NewOrContinueGame);
    Launch("failure");
    // Copied, because later launches write into the same record.
    const std::string save = GetField(m_record.launch.saveFile);
    // The notes lie in the folder of the save and name it inside, which is how the two belong
    // together.
    const std::string notes = std::string(GetFolder(save)) + "watch.ANN";
    WriteNotes(notes, save);

    Play("mission failure\nclick low_dbrf_resume.btn\nexpect launch campaign watch");
    EXPECT_EQ(GetField(m_record.launch.missionNotesFile), notes);
    EXPECT_EQ(GetField(m_record.launch.saveFile), save);

    // Or from the list of saved games.
    Play(R"(
        click low_dbrf_main.btn
        click splash_all_singles.btn
        click splash_single_player.enter
        click low_load_game.btn
        click missions_past.lb "First watch, halfway"
        mission failure
        click low_launch_past.btn
        expect launch campaign watch
    )");
    EXPECT_EQ(m_record.launch.fromMissionNotes, 1u);
    EXPECT_EQ(GetField(m_record.launch.missionNotesFile), notes);

    Play("click low_dbrf_replay.btn\nexpect shown low_launch");
    Launch("failure");
    EXPECT_EQ(GetField(m_record.launch.missionNotesFile), "");
    EXPECT_NE(GetField(m_record.launch.saveFile), save);
    // 13 and 64 bytes, as WriteNotes made them: beginning again must not touch the file.
    EXPECT_EQ(ReadGameFile(notes).size(), 77u) << "they stay with the save that they belong to";
}

// With mission_cheat set, a new pilot finds a mission in the list that he has not reached.
TEST_F(LaunchScreenTest, WhoMayBeginAnywhereDoes)
{
    WriteGameFile("kx3shell.cfg", "exclusive false mission_cheat true");
    SignOn("Hanna Reed");
    Play(R"(
        click splash_all_singles.btn
        click splash_single_player.enter
        click low_load_game.btn
        click missions_past.lb "SALT ROAD"
        click low_launch_past.btn
        expect shown low_launch
    )");
    EXPECT_EQ(GetMission(), "SALT ROAD");
    EXPECT_EQ(GetSquad().At(0)->name, "Hanna Reed");
    // He starts with a squad of himself and four free places.
    EXPECT_EQ(GetSquad().CountFree(), 4);
}

TEST_F(LaunchScreenTest, SavesThatAreGoneTakeNothingWithThem)
{
    SignOn("Hanna Reed");
    Open(Action_NewOrContinueGame);
    Launch("success");
    Play("expect shown low_dbrf_replay");
    // The save before the mission and the one after the victory; replaying needs the first, going
    // on the second.
    const std::string before = GetField(m_record.launch.saveFile), after = GetPilot().lastsave;
    ASSERT_NE(after, before);

    WriteGameFile(before, "damaged");
    Play("click low_dbrf_replay.btn\nexpect shown dbrf_body");
    // The failed replay leaves the debriefing open and the pilot with his later save.
    EXPECT_EQ(GetPilot().lastsave, after);

    WriteGameFile(after, "damaged");
    Play("click low_dbrf_replay.btn\nexpect shown low_launch");
    Open(Action_NewOrContinueGame); // from the beginning
    // With both saves damaged, the campaign starts again at its first mission.
    EXPECT_EQ(GetMission(), "FIRST WATCH");
    Play("expect shown low_launch");
}

// A machine may have been changed since a pilot saved his game with it.
TEST_F(LaunchScreenTest, AnOldMachineComesBackToItsPilotOnly)
{
    const auto find = [&](const char* variant) { return GetData().gears.variants.FindVariant("Lantern", variant); };
    const auto goOn = [&](const char* pilot) {
        Return(pilot);
        Open(Action_NewOrContinueGame);
    };
    SignOn("Bo");
    Open(Action_NewOrContinueGame);
    ASSERT_EQ(SaveGame(GetData(), k_SavedBeforeMission, false), 0);
    SignOn("Hanna Reed");
    Open(Action_NewOrContinueGame);
    const i32 armor = find("Void")->GetStat(Stat::Armor);
    GetSquad().At(0)->variantName = "Void";
    // The machine is changed in the shared database and then saved with the pilot who flies it.
    // His game brings the changed one back, and whoever comes after him must find the old one.
    find("Void")->SetStat(Stat::Armor, armor + 1);
    ASSERT_EQ(SaveGame(GetData(), k_SavedBeforeMission, false), 0);

    SignOn("Cy");
    // The ways to leave Hanna's game: a pilot with a save, one without, and the pages that need no
    // campaign.
    const std::function<void()> k_Others[] = {
        [&] { goOn("Bo"); },
        [&] { goOn("Cy"); },
        [&] { Open(Action_splash_training); },
        [&] { Open(Action_splash_single_historical); },
        [&] { Open(Action_splash_instant_action); },
        [&] { Open(Action_splash_multi_player); },
    };
    for (const auto& other : k_Others) {
        // Her game is loaded before each way out, to have the changed machine in the database
        // again.
        goOn("Hanna Reed");
        EXPECT_EQ(find("Void")->GetStat(Stat::Armor), armor + 1);
        Open(Action_MainMenu);
        other();
        // The difference of the addresses is the index of the case that failed.
        EXPECT_EQ(find("Void")->GetStat(Stat::Armor), armor) << &other - k_Others;
    }
}

TEST_F(LaunchScreenTest, WhoMayNotFlyStaysOnTheGround)
{
    SignOn("Hanna Reed");
    Open(Action_NewOrContinueGame);
    const IdList page = g_OpenWindows;
    ConfigEntry& player = *GetSquad().At(0);
    // The entry is a reference into the squad, so a copy is needed to put it right after each
    // case.
    const ConfigEntry allowed = player;
    const struct
    {
        const char* note;
        std::function<void()> spoil;
    } k_Cases[] = {
        { "dlg_exceed_max_threat", [&] { player.threat = 10000; } },
        { "dlg_exceed_gear_max_threat", [&] { player.threat = GetCurrentMission(GetApp())->gearThreatLimit + 1; } },
    };
    for (const auto& c : k_Cases) {
        c.spoil();
        Play(std::string("click low_launch.btn\nexpect shown ") + c.note + "\nclick " + c.note
            + ".pane.ok\nexpect hidden " + c.note);
        // Once the note is closed, the same windows must be open as before the click.
        EXPECT_EQ(g_OpenWindows, page);
        player = allowed;
    }

    player.chassisName = "a machine that nobody has built";
    Play("click low_launch.btn\nexpect shown low_launch");
    EXPECT_EQ(m_record.shell.returnedFromGame, 0u);
    // Still -1: a refused launch must not leave a kind of game in the record.
    EXPECT_EQ(m_record.shell.lastGameType, -1);
}

TEST_F(LaunchScreenTest, ADebriefingWithoutPilotOrMissionTellsTheFigures)
{
    m_record.shell.returnedFromGame = 1;
    m_record.shell.missionResult = 0;
    m_record.shell.kills = 3;
    m_record.shell.casualties = 1;
    m_record.shell.shotsFired = 10;
    // More hits than shots, 12 of 10, would be 120 percent; it is shown as 100.00%.
    m_record.shell.shotsHit = 12;
    // The single 1 is the one injured. The two entries of -1 and the casualty set above make 3.
    const i32 status[] = { 0, -1, -1, 1, 0 };
    std::ranges::copy(status, m_record.shell.squadStatus);
    SetField(m_record.shell.pilotName, "dismissed since");
    Play(R"(
        expect text dbrf_stats.bg.kills_val 3
        expect text dbrf_stats.bg.acc_val 100.00%
        expect text dbrf_stats.bg.inj_val 1
        expect text dbrf_stats.bg.cas_val 3
        click low_dbrf_replay.btn
        expect shown exit
    )");
}

TEST_F(LaunchScreenTest, EachKindOfGameIsLaunchedAndComesBackToItsPage)
{
    // training, of a longer name than the launch record can hold
    WriteGameFile("SPTMSNDB.TXT", "mission \"DRY RUN IN THE RAIN\" \"Dry run\" \"DRYRUN\"\n");
    LoadCharacterPages(GetApp());
    ASSERT_NE(GetApp().GetData().GetTrainingMissions()->SelectMission("DRY RUN IN THE RAIN"), nullptr);
    // Left over from another game; the launch has to clear both.
    m_record.launch.fromMissionNotes = 1;
    m_record.shell.missionResult = 2; // of another game
    Open(Action_low_launch_training);
    Play("expect launch training dryrun");
    // The record has the chassis in capitals, though the database writes "Lantern".
    EXPECT_THAT(GetPilots(), testing::ElementsAre("Apprentice, LANTERN", "Jem Carter, LANTERN"));
    EXPECT_EQ(m_record.launch.fromMissionNotes, 0u);
    EXPECT_EQ(m_record.shell.missionResult, -1);
    EXPECT_NE(ReadText(GetApp(), control_id::k_DbrfBody_Body), "");
    Play("shot debriefing_training.png\nclick low_dbrf_training.btn\nexpect hidden dbrf_body");

    // a past battle
    LoadMissionPages(GetApp());
    GetApp().SetFlag(app_flag::k_Historical, true);
    ASSERT_NE(GetApp().GetData().GetMissionList()->SelectMission("BRIDGE"), nullptr);
    Open(Action_low_hist_game);
    Play("shot launch_past.png\nclick low_launch_hist.btn\nexpect launch historical bridge");
    EXPECT_THAT(GetPilots(), testing::SizeIs(5));
    EXPECT_EQ(GetPilots()[0], "You, TINDER");
    Play("click low_dbrf_hist.btn\nexpect hidden dbrf_body");

    // instant action
    const GearInventory& inventory = GetApp().GetData().GetGearDatabase()->gearInventory;
    // One machine for each side, in its second place: the count must be 1, so free places are not
    // counted.
    for (ConfigEntryArray& side : g_IaTables) {
        ConfigEntry& entry = *side.At(1);
        entry = { .name = "Ida", .state = EntryState::InUse };
        entry.chassisName = inventory.GetChassis()[0].name;
        entry.variantName = inventory.GetChassis()[0].variants[0].name;
    }
    g_IaTerrainFile = "quarry";
    Open(Action_low_launch_ia);
    // Instant action has no mission name; the ground's file is what tells the game where to go.
    Play("expect launch instant quarry");
    EXPECT_THAT(GetPilots(), testing::SizeIs(1));
    EXPECT_EQ(m_record.launch.single.instantAction.nOpponents, 1u);
    EXPECT_EQ(m_record.launch.single.instantAction.fireTeams, 1u);
}
