// What the keys called LAUNCH do: fill the launch record and end the shell's run, so that the game can play.
#include "shell/screens/launch.h"
#include "controls/list_box.h"
#include "core/base/debug_log.h"
#include "core/base/text.h"
#include "gamedata/game_characters.h"
#include "gamedata/gear_database.h"
#include "gamedata/mission_database.h"
#include "gamedata/mission_header.h"
#include "gamedata/mission_notes.h"
#include "gamedata/pilot_roster.h"
#include "kx3shell.h"
#include "platform/platform.h"
#include "shell/launch_vehicle.h"
#include "shell/navigation.h"
#include "shell/screens/campaign.h"
#include "shell/screens/instant_action.h"
#include "shell/screens/missions.h"
#include "shell/screens/page_controls.h"
#include "shell/screens/squad.h"
#include "shell/shell_app.h"
#include "ui/app.h"

#include <algorithm>
#include <cstring>

// False: the player is told why not.
static bool MaySquadFly(ShellApp& app)
{
    // Each check answers 0 when its rule is kept. The order decides which note the player sees,
    // because the first broken rule ends the search and opens a single window even if later rules
    // are broken too.
    constexpr struct
    {
        i32 (*check)(ShellApp& app);
        i32 note;
    } k_Rules[] = {
        { CheckSquadThreatTotal, window_id::k_DlgExceedMaxThreat },
        { CheckSquadGearThreat, window_id::k_DlgExceedGearMaxThreat },
        { CheckSquadZeroG, window_id::k_DlgNozerog },
        { CheckSquadMinimum, window_id::k_DlgMinsquad },
    };
    for (const auto& rule : k_Rules) {
        if (rule.check(app) == 0)
            continue;
        OpenShellWindow(app, rule.note);
        return false;
    }
    return true;
}

// ---- the launch record ----------------------------------------------------------------------------------------------

// Nothing is left in it of the game before, whose end could otherwise pass for that of this one.
static void BeginLaunch(LaunchRecord& record, GameType type, const std::string& missionName, std::string_view mission)
{
    ShellBlock& shell = record.shell;
    // Set before any game has run. EndRunWithSquad takes it back to 0 when nothing is launched
    // after all.
    shell.returnedFromGame = 1;
    shell.networkGame = shell.cleared8 = 0;
    shell.lastGameType = type;
    SetField(shell.missionName, missionName);
    // The campaign and training write their pilot's name here after this call; past battles and
    // instant action leave it empty.
    SetField(shell.pilotName, "");
    shell.kills = shell.casualties = shell.shotsFired = shell.shotsHit = 0;
    std::ranges::fill(shell.cleared88, 0);
    shell.missionResult = -1;
    // -1 stands for a slot without a character. ListWingmen starts at slot 1, so slot 0 keeps the
    // -1 in a campaign too.
    std::ranges::fill(shell.squadCharacters, -1);
    std::ranges::fill(shell.squadStatus, 0);

    LaunchBlock& launch = record.launch;
    launch.gameType = type;
    SetField(launch.mission, mission);
    // Whoever resumes from notes has to set this and the file name after the launch has been
    // prepared, as both are wiped here.
    launch.fromMissionNotes = 0;
    SetField(launch.missionNotesFile, "");
    // AddPilot appends at this count, so it must be 0 before the first pilot is added. The
    // opponents' count is not touched here; AddSide resets it.
    launch.single.nPilots = 0;
}

// False: his machine does not exist, and he has none.
static bool AddPilot(GearDatabase& gears, std::string_view name, std::string_view chassis, std::string_view variant,
    LaunchPilot (&pilots)[5], u32* count)
{
    // The place is taken before the machine is looked up, so a pilot is counted even when the
    // result is false. There are 5 places, and *count must be below 5 on entry.
    LaunchPilot& pilot = pilots[(*count)++];
    SetLaunchName(pilot.name, name);
    // Clears the vehicle only up to the member reserved; the bytes from there on keep what they
    // held.
    std::memset(&pilot.vehicle, 0, offsetof(LaunchVehicle, reserved));
    return FillLaunchVehicle(gears, chassis, variant, {}, &pilot.vehicle);
}

// As many as the mission allows. False: the player has no machine.
static bool AddSquad(ShellApp& app, const MissionRecord& mission, SinglePlayerLaunch* launch)
{
    ConfigEntryArray& squad = app.GetData().GetGameCharacters()->GetSquad();
    // The limit is signed in the mission. Clamping before the cast turns -1 into 0 instead of a
    // huge unsigned number, and a limit above k_SquadSize into k_SquadSize.
    const u32 limit = static_cast<u32>(std::clamp(mission.squadLimit, 0, k_SquadSize));
    for (const ConfigEntry& entry : squad) {
        // Free entries are passed over, so the launched pilots stand close together: entries 0 and
        // 2 in use become pilots 0 and 1.
        if (entry.state != EntryState::InUse || launch->nPilots == limit)
            continue;
        const bool hasMachine = AddPilot(*app.GetData().GetGearDatabase(), entry.name, entry.chassisName,
            entry.variantName, launch->pilots, &launch->nPilots);
        // Entry 0 is the player. A wingman without a machine does not stop the launch, and his
        // place in the list stays taken.
        if (!hasMachine && &entry == squad.At(0))
            return false;
    }
    return true;
}

// Saved: the save that knows how they are; null: they are all well.
static void ListCharacters(const TxtTable& table, const SaveGameRecord* saved, LaunchCharacters* list)
{
    *list = {};
    // Characters of the table beyond the room in the record are left out.
    list->nCharacters = std::min<u32>(table.GetCount(), std::size(list->characters));
    for (u32 i = 0; i < list->nCharacters; ++i) {
        SetLaunchName(list->characters[i].name, table.At(static_cast<i32>(i))->key);
        // Row i of the table is matched with entry i of the save, so both must have the same
        // order. A status above 1 is cut to 1: 0 stays 0, 1 stays 1, 3 becomes 1.
        list->characters[i].status = saved != nullptr ? std::min(saved->characters[i].status, 1) : 0;
    }
}

// Both calls are requests, and control returns to the caller. ResumeFromNotes relies on that: it
// still writes to the launch record after this has run.
static void EndRun(ShellApp& app)
{
    app.RequestLaunch();
    app.GetApp()->RequestQuit();
}

// Needs a record that BeginLaunch has prepared, since AddSquad counts on from nPilots. When the
// player has no machine, the shell simply goes on running, and the two fields that would announce
// a finished game are taken back.
static void EndRunWithSquad(ShellApp& app, const MissionRecord& mission, LaunchRecord& record)
{
    if (AddSquad(app, mission, &record.launch.single)) {
        EndRun(app);
        return;
    }
    DebugLog("Nothing is launched: the player's machine does not exist");
    record.shell.returnedFromGame = 0; // no game, no debriefing
    record.shell.lastGameType = -1;
}

// ---- the campaign ---------------------------------------------------------------------------------------------------

// In the order of the squad, as the game tells how they came home.
static void ListWingmen(GameCharacters& characters, ShellBlock* shell)
{
    // The index is the squad slot, not the place among the launched pilots, so gaps remain: with
    // slots 1 and 3 in use, entry 2 keeps the -1 from BeginLaunch.
    for (i32 slot = 1; slot < k_SquadSize; ++slot) {
        const ConfigEntry* entry = characters.GetSquad().At(slot);
        if (entry != nullptr && entry->state == EntryState::InUse)
            shell->squadCharacters[slot] = characters.GetTable().IndexOf(entry->name);
    }
}

// The game keeps its notes of the mission beside the save.
static void NameSave(const PilotRecord& pilot, LaunchBlock* launch)
{
    constexpr const char* k_FolderWithoutSave = "tmp";
    SetField(launch->saveFile, pilot.lastsave);
    // With a save, the folder is the one that holds it. Without one the notes still need a place,
    // so a folder is named here and made below.
    SetField(launch->saveFolder, pilot.lastsave.empty() ? k_FolderWithoutSave : GetFolder(pilot.lastsave));
    if (pilot.lastsave.empty())
        plat::Current().GetFiles().MakeFolders(k_FolderWithoutSave);
}

// Runs from the launch key, but also straight from Action_NewOrContinueGame and ResumeFromNotes,
// which skip the launch screen. It may therefore return without a launch when there is no pilot, a
// squad rule is broken or there is no launch record.
void Action_low_launch(ShellApp& app)
{
    const auto campaign = GetCampaign(app);
    const PilotRecord* pilot = campaign ? campaign->roster.GetCurrent() : nullptr;
    if (pilot == nullptr || !MaySquadFly(app))
        return;
    // Saving comes ahead of NameSave and ListCharacters, so the pilot's lastsave and g_SaveRecord
    // are read as they stand after it. It also comes after the squad check: a refused squad leaves
    // no save behind.
    SaveGame(*campaign, k_SavedBeforeMission, false);
    // Does nothing when no film is playing or the screen for it is not there, as may be when the
    // launch screen was skipped.
    Action_ln_brf_video_stop(app);

    LaunchRecord* record = app.GetLaunchRecord();
    if (record == nullptr)
        return;
    // A mission must have been selected by now; the pointer is followed without a check.
    const MissionRecord& mission = *campaign->missions.GetCurrentMission();
    BeginLaunch(*record, GAME_SINGLE_PLAYER, campaign->missions.GetCurrentName(), mission.fileName);
    // The fields from here on are filled after BeginLaunch, which would otherwise wipe the name
    // and the wingmen again.
    SetField(record->shell.pilotName, pilot->name);
    ListWingmen(campaign->characters, &record->shell);
    NameSave(*pilot, &record->launch);
    ListCharacters(campaign->characters.GetTable(), &g_SaveRecord, &record->launch.single.campaign);
    EndRunWithSquad(app, mission, *record);
}

// ---- training -------------------------------------------------------------------------------------------------------

static void AddTrainer(ShellApp& app, const std::string& name, SinglePlayerLaunch* launch)
{
    // A trainer flies the default chassis and variant of his own record. A name that is not found
    // is passed over, and so is anyone for whom there is no place left.
    const PilotRecord* trainer = app.GetData().GetGameCharacters()->FindByName(nullptr, name);
    if (trainer != nullptr && launch->nPilots < std::size(launch->pilots))
        AddPilot(*app.GetData().GetGearDatabase(), name, trainer->defaultChassis, trainer->defaultVariant,
            launch->pilots, &launch->nPilots);
}

// Flies without a squad from the squad page and without a save: the player and his machine come
// from the mission, the others from its list of characters. MaySquadFly is therefore not asked.
void Action_low_launch_training(ShellApp& app)
{
    const ShellData& data = app.GetData();
    const MissionDatabase* missions = data.GetTrainingMissions();
    const MissionRecord* mission = missions != nullptr ? missions->GetCurrentMission() : nullptr;
    LaunchRecord* record = app.GetLaunchRecord();
    if (mission == nullptr || record == nullptr)
        return;

    const std::string player = data.GetString(text_id::k_TrainingPlayer);
    BeginLaunch(*record, GAME_SINGLE_PLAYER_TRAINING, missions->GetCurrentName(), mission->fileName);
    SetField(record->shell.pilotName, player);
    SinglePlayerLaunch& launch = record->launch.single;
    // The mission prescribes the machine: requiredGear[0] is taken as the chassis and
    // requiredGear[1] as the variant. The player is added first and so becomes pilot 0.
    AddPilot(*data.GetGearDatabase(), player, mission->requiredGear[0], mission->requiredGear[1], launch.pilots,
        &launch.nPilots);
    // The mission has a place for each of the first ones on its list; not all of them have to come.
    for (i32 i = 0; i < mission->squadLimit - 1 && i < std::ssize(mission->allowedCharacters); ++i) {
        // The player takes one place of the limit: with a squadLimit of 3 the loop looks at
        // entries 0 and 1. An entry that need not fly still uses up its turn, and no later one
        // moves up for it.
        const MissionCharacter& character = mission->allowedCharacters[static_cast<std::size_t>(i)];
        if (character.mustFly)
            AddTrainer(app, character.name, &launch);
    }
    // BeginLaunch leaves this count alone, so that of an earlier campaign launch would otherwise
    // remain.
    launch.campaign.nCharacters = 0;
    EndRun(app);
}

// ---- past battles ---------------------------------------------------------------------------------------------------

void Action_low_launch_hist(ShellApp& app)
{
    LaunchRecord* record = app.GetLaunchRecord();
    // The squad is checked before the record, so the player is told of a broken rule in either
    // case.
    if (!MaySquadFly(app) || record == nullptr)
        return;
    const MissionDatabase& missions = *app.GetData().GetMissionList();
    const MissionRecord& mission = *missions.GetCurrentMission();
    BeginLaunch(*record, GAME_SINGLE_PLAYER_HISTORICAL, missions.GetCurrentName(), mission.fileName);
    // BeginLaunch does not clear this field. Without this line the save of an earlier campaign
    // launch would still be named here.
    SetField(record->launch.saveFile, "");
    // Null for the save gives each listed character the status 0, whatever the campaign has done
    // to him.
    ListCharacters(app.GetData().GetGameCharacters()->GetTable(), nullptr, &record->launch.single.campaign);
    EndRunWithSquad(app, mission, *record);
}

// ---- instant action -------------------------------------------------------------------------------------------------

static void AddSide(GearDatabase& gears, const ConfigEntryArray& side, LaunchPilot (&pilots)[5], u32* count)
{
    *count = 0;
    // The count starts again at 0, which the opponents need because BeginLaunch resets only that
    // of the player's side. Only entries in use are taken, and one whose machine is not found
    // still counts.
    for (const ConfigEntry& entry : side) {
        if (entry.state == EntryState::InUse)
            AddPilot(gears, entry.name, entry.chassisName, entry.variantName, pilots, count);
    }
}

// Takes all it needs from the g_Ia globals of the instant action page: terrain, both sides and the
// fire teams. No squad rules are checked.
void Action_low_launch_ia(ShellApp& app)
{
    LaunchRecord* record = app.GetLaunchRecord();
    GearDatabase* gears = app.GetData().GetGearDatabase();
    if (record == nullptr || gears == nullptr)
        return;
    BeginLaunch(*record, GAME_INSTANT_ACTION, g_IaTerrainName, g_IaTerrainFile);
    SinglePlayerLaunch& launch = record->launch.single;
    AddSide(*gears, g_IaTables[k_Friends], launch.pilots, &launch.nPilots);
    LaunchOpponents& enemies = launch.instantAction;
    AddSide(*gears, g_IaTables[k_Enemies], enemies.opponents, &enemies.nOpponents);
    std::ranges::fill(enemies.cleared6192, 0);
    enemies.fireTeams = static_cast<u32>(g_IaFireTeams);
    enemies.cleared6208 = 0;
    // The page is kept here as Action_MainMenu does when the player leaves it the other way.
    SaveInstantActionPage(app);
    EndRun(app);
}

// ---- saved games ----------------------------------------------------------------------------------------------------

// Somebody who has seen it all may begin anywhere: then the list holds the missions of the campaign.
static bool OpenAnyMission(ShellApp& app, const Campaign& campaign, const std::string& name)
{
    // The name is the text of the chosen row. With the cheat on, Action_low_load_game lists the
    // missions by key, which is what SelectMission looks for. False sends the caller on to the
    // saved files.
    const MissionRecord* mission = app.GetConfig().missionCheat ? campaign.missions.SelectMission(name) : nullptr;
    if (mission == nullptr)
        return false;
    // The squad has to be built first, because OpenCampaignMission shows it as it finds it.
    BuildCampaignSquad(app, *mission);
    OpenCampaignMission(app, *mission);
    return true;
}

// What was saved after it stays: the pilot then goes on in a new branch.
static bool GoOnFrom(ShellApp& app, const Campaign& campaign, const std::string& save, bool isOlder)
{
    if (!ReturnToSave(app, save))
        return false;
    // The kind is read after ReturnToSave, from the record as it then stands. The last argument is
    // true here, while Action_low_launch passes false for its ordinary save.
    if (isOlder)
        SaveGame(campaign, g_SaveRecord.kind, true);
    return true;
}

// The notes carry the title of their save. That save is restored first, and then the game starts
// at once, without the launch screen. Notes that cannot be read or a save that cannot be restored
// end it before anything is launched.
static void ResumeFromNotes(ShellApp& app, const Campaign& campaign, const MissionFile& notes)
{
    const auto bytes = plat::Current().GetFiles().Read(notes.path);
    if (!bytes || !GoOnFrom(app, campaign, ReadSaveFileTitle(*bytes), notes.older))
        return;
    Action_low_launch(app);
    // Written after the launch, because BeginLaunch clears both fields on the way.
    if (LaunchBlock* launch = app.GetLaunchBlock()) {
        launch->fromMissionNotes = 1;
        SetField(launch->missionNotesFile, notes.path);
    }
}

void Action_low_launch_past(ShellApp& app)
{
    const auto* list = app.GetWindows().GetControl<ozu_ListBox>(control_id::k_MissionsPast_Lb);
    const ozu_Control* row = list != nullptr ? list->GetSelectedItem() : nullptr;
    const auto campaign = GetCampaign(app);
    // With the cheat on and a mission that can be selected, OpenAnyMission has already opened the
    // launch screen, and the saved files are not looked at.
    if (row == nullptr || !campaign || campaign->roster.GetCurrent() == nullptr
        || OpenAnyMission(app, *campaign, row->GetText()))
        return;

    // An index of -1 becomes a huge number in the cast and is caught by the comparison with the
    // size.
    const std::size_t index = static_cast<std::size_t>(list->GetSelectedIndex());
    if (index >= g_MissionFiles.size())
        return;
    // A copy, so that the path stays valid even if FillSavedGameList empties the vector while the
    // save is being restored.
    const MissionFile file = g_MissionFiles[index];
    const std::string_view extension = GetFileExtension(file.path);
    // Notes lead straight into the game, a save to wherever Action_NewOrContinueGame goes on. A
    // file with another extension does nothing.
    if (EqualsNoCase(extension, "ANN"))
        ResumeFromNotes(app, *campaign, file);
    else if (EqualsNoCase(extension, "SGM")) {
        // Notes beside it have a row of their own: they do not belong to this one.
        const bool isKept = file.older || FindMissionFiles(file.path, -1, nullptr) > 0;
        if (GoOnFrom(app, *campaign, file.path, isKept))
            Action_NewOrContinueGame(app);
    }
}
