// After a game the shell tells what came of it, keeps that, and leads on: to the next mission, to the same one again,
// or back to the page where the game was started.
#include "core/base/result.h"
#include "core/base/run_reset.h"
#include "core/base/text.h"
#include "gamedata/mission_database.h"
#include "gamedata/mission_notes.h"
#include "gamedata/pilot_roster.h"
#include "kx3shell.h"
#include "shell/multiplayer.h"
#include "shell/navigation.h"
#include "shell/screens/campaign.h"
#include "shell/screens/instant_action.h"
#include "shell/screens/launch.h"
#include "shell/screens/missions.h"
#include "shell/screens/page_controls.h"
#include "shell/screens/page_loading.h"
#include "shell/screens/pilots.h"
#include "shell/shell_app.h"

#include <algorithm>
#include <utility>

// ---- what was counted -----------------------------------------------------------------------------------------------

static f32 GetAccuracy(const ShellBlock& results)
{
    if (results.shotsFired <= 0)
        return 0;
    return std::min(static_cast<f32>(results.shotsHit) / static_cast<f32>(results.shotsFired), 1.0f);
}

static void CountMission(const ShellBlock& results, PilotStats* stats)
{
    stats->kills += results.kills;
    stats->killed += results.casualties;
    stats->nfired += results.shotsFired;
    stats->nhit += results.shotsHit;
    const f32 sorties = static_cast<f32>(stats->sorties);
    stats->accuracy = (sorties * stats->accuracy + GetAccuracy(results)) / (sorties + 1);
    ++stats->sorties;
}

static void ShowStats(ShellApp& app, const ShellBlock& results)
{
    const auto injured = std::ranges::count_if(results.squadStatus, [](i32 status) { return status > 0; });
    const auto lost = std::ranges::count_if(results.squadStatus, [](i32 status) { return status < 0; });
    ShowNumber(app, control_id::k_DbrfStats_BgKillsVal, results.kills);
    ShowText(app, control_id::k_DbrfStats_BgAccVal, FormatText("%3.2f%%", GetAccuracy(results) * 100.0));
    ShowNumber(app, control_id::k_DbrfStats_BgInjVal, static_cast<i32>(injured));
    ShowNumber(app, control_id::k_DbrfStats_BgCasVal, results.casualties + static_cast<i32>(lost));
}

static void ShowNoStats(ShellApp& app)
{
    for (const i32 value : { control_id::k_DbrfStats_BgKillsVal, control_id::k_DbrfStats_BgAccVal,
             control_id::k_DbrfStats_BgInjVal, control_id::k_DbrfStats_BgCasVal })
        ShowOwnText(app, value, text_id::k_NotCounted);
}

// ---- the page -------------------------------------------------------------------------------------------------------

static void ShowDebriefing(ShellApp& app, const IdList& windows, const std::string& text)
{
    OpenPage(app, background::k_Missions, windows);
    ShowFromTop(app, control_id::k_DbrfBody_Body, text);
}

// A mission of the campaign as it has ended. Pilot and mission can be gone by now: then nothing follows.
struct FlownMission
{
    PilotRecord* pilot;
    const MissionRecord* mission;
    std::string text;
    bool endsCampaign;
    bool leadsOn; // to another mission, not to the same one again
};

static FlownMission FindFlownMission(ShellApp& app, const ShellBlock& results)
{
    app.SetLoadingText(app.GetData().GetString(text_id::k_LoadingDebriefing));
    LoadCharacterPages(app);
    const ShellData& data = app.GetData();
    PilotRecord* pilot = data.GetRoster()->LoadPilot(nullptr, GetField(results.pilotName));
    std::string name = GetField(results.missionName);
    if (pilot != nullptr && ReadSaveRecord(pilot->lastsave) && GetField(g_SaveRecord.mission).starts_with(name))
        name = GetField(g_SaveRecord.mission); // the launch record has room for its beginning only
    FlownMission flown { pilot, data.GetCampaignMissions()->SelectMission(name), "", false,
        results.missionResult == 2 };
    if (flown.pilot == nullptr || flown.mission == nullptr)
        return flown;

    const auto outcome = static_cast<std::size_t>(GetOutcome(results.missionResult));
    flown.text = flown.mission->debriefs[outcome];
    const std::string& next = flown.mission->results[outcome];
    flown.endsCampaign = EqualsNoCase(next, data.GetString(text_id::k_EndOfCampaign));
    if (results.missionResult == 1)
        flown.leadsOn = !flown.endsCampaign && !EqualsNoCase(next, name);
    return flown;
}

static void PlayOutro(ShellApp& app, const MissionRecord* mission, i32 missionResult)
{
    if (mission == nullptr)
        return;
    const MissionVideo& film = mission->outro;
    const bool plays = !film.name.empty() && missionResult == 2;
    app.GetMusic().ChangeTrack(asset::k_MissionMusic, !plays); // else the film starts it when it has ended
    if (plays)
        app.PlayMovie(film.name.c_str(), film.width, film.height, nullptr, true);
}

static bool g_IsUnsaved = false; // the end of the last mission: the disk was full

static const RunReset k_Reset { [] { g_IsUnsaved = false; } };

static void SaveAfterMission(ShellApp& app)
{
    if (const auto campaign = GetCampaign(app))
        g_IsUnsaved = SaveGame(*campaign, k_SavedAfterMission, false) != result::k_Ok;
}

// The player has read it, and may have made room. False: he would have to win it again.
static bool TrySavingAgain(ShellApp& app)
{
    if (g_IsUnsaved)
        SaveAfterMission(app);
    return !g_IsUnsaved;
}

void LeaveDebriefing(ShellApp& app)
{
    TrySavingAgain(app);
    g_IsUnsaved = false;
}

static void DebriefCampaign(ShellApp& app, ShellBlock& results)
{
    const FlownMission flown = FindFlownMission(app, results);
    PlayOutro(app, flown.mission, results.missionResult);
    if (flown.pilot != nullptr) {
        CountMission(results, &flown.pilot->stats);
        app.GetData().GetRoster()->SavePilot(std::nullopt, true);
        if (flown.leadsOn)
            SaveAfterMission(app);
    }
    if (flown.endsCampaign) {
        g_IsUnsaved = false; // in the main menu somebody else may go on
        results.missionResult = -1;
        ShowFirstPage(app, false);
        return;
    }

    IdList windows { window_id::k_DbrfTitle, window_id::k_DbrfBody, window_id::k_DbrfStats, window_id::k_LowDbrfMain,
        window_id::k_LowDbrfReplay };
    if (flown.leadsOn)
        windows.push_back(window_id::k_LowDbrfContinue);
    else if (flown.pilot != nullptr && FindMissionFiles(flown.pilot->lastsave, -1, nullptr) > 0)
        windows.push_back(window_id::k_LowDbrfResume);
    ShowDebriefing(app, windows, flown.text);
    ShowStats(app, results);
}

// One that was played for itself: it counts for nobody.
static void DebriefPast(ShellApp& app, const ShellBlock& results)
{
    const FlownMission flown = FindFlownMission(app, results);
    PlayOutro(app, flown.mission, results.missionResult);
    if (flown.pilot != nullptr && flown.leadsOn)
        SaveAfterMission(app);
    ShowDebriefing(app,
        { window_id::k_DbrfTitle, window_id::k_DbrfBody, window_id::k_DbrfStats,
            results.missionResult == 0 ? window_id::k_LowDbrfReplay : window_id::k_LowDbrfContinue },
        flown.text);
    ShowNoStats(app);
}

// The launch record has room for its beginning only.
static const MissionRecord* FindSingleMission(MissionDatabase& missions, const ShellBlock& results)
{
    const auto tells = [&](const MissionListEntry& entry) {
        return entry.key.substr(0, sizeof(results.missionName) - 1) == GetField(results.missionName);
    };
    const auto flown = std::ranges::find_if(missions.GetEntries(), tells);
    return flown != missions.GetEntries().end() ? missions.FindMission(flown->key) : nullptr;
}

static void DebriefSingleMission(ShellApp& app, const ShellBlock& results, MissionDatabase& missions, i32 button)
{
    app.GetMusic().ChangeTrack(asset::k_MissionMusic);
    const MissionRecord* mission = FindSingleMission(missions, results);
    ShowDebriefing(app, { window_id::k_DbrfTitle, window_id::k_DbrfBody, button },
        mission != nullptr ? mission->GetDebriefText(GetOutcome(results.missionResult)) : "");
}

// ---- the way on -----------------------------------------------------------------------------------------------------

// As if the player had gone there through the menus.
static void GoThroughMenus(ShellApp& app, void (*page)(ShellApp& app))
{
    ResetPagesForMainMenu(app);
    ShowFirstPage(app, false);
    Action_splash_all_singles(app);
    page(app);
}

void OpenDebriefing(ShellApp& app)
{
    ShellBlock& results = *app.GetShellBlock();
    if (results.lastGameType == GAME_MULTI_PLAYER)
        StartNetwork(app); // takes the session back that the game has left
    const i32 type = std::exchange(results.lastGameType, -1);
    results.returnedFromGame = 0;
    switch (type) {
    case GAME_SINGLE_PLAYER: DebriefCampaign(app, results); break;
    case GAME_SINGLE_PLAYER_TRAINING:
        app.SetLoadingText(app.GetData().GetString(text_id::k_LoadingDebriefing));
        LoadCharacterPages(app);
        DebriefSingleMission(app, results, *app.GetData().GetTrainingMissions(), window_id::k_LowDbrfTraining);
        break;
    case GAME_SINGLE_PLAYER_PAST: DebriefPast(app, results); break;
    case GAME_SINGLE_PLAYER_HISTORICAL:
        LoadMissionPages(app);
        DebriefSingleMission(app, results, *app.GetData().GetMissionList(), window_id::k_LowDbrfHist);
        break;
    case GAME_INSTANT_ACTION: GoThroughMenus(app, Action_splash_instant_action); break;
    case GAME_MULTI_PLAYER: EnterNetShell(NetEntry::AfterGame); break;
    default: ShowFirstPage(app, false);
    }
}

static void OpenNextMission(ShellApp& app)
{
    g_IsUnsaved = false; // it is saved by now, or flown again
    // Without the one who flew the list of pilots would choose another.
    const bool isPilotKnown = app.GetData().GetRoster()->GetCurrent() != nullptr;
    GoThroughMenus(app, Action_splash_single_player);
    if (isPilotKnown)
        Action_NewOrContinueGame(app);
    if (!IsOpen(window_id::k_LowLaunch))
        Action_MainMenu(app);
}

void Action_low_dbrf_continue(ShellApp& app)
{
    if (!TrySavingAgain(app))
        return;
    OpenNextMission(app);
    if (const auto campaign = GetCampaign(app); campaign && IsOpen(window_id::k_LowLaunch))
        SaveGame(*campaign, k_SavedBeforeMission, false);
}

// From the save that was made before the mission, and without the notes of the last attempt.
void Action_low_dbrf_replay(ShellApp& app)
{
    const auto campaign = GetCampaign(app);
    const PilotRecord* pilot = campaign ? campaign->roster.GetCurrent() : nullptr;
    if (pilot == nullptr) {
        Action_MainMenu(app);
        return;
    }
    if (!ReadSaveRecord(pilot->lastsave)) { // never saved, or lost: as if he came from the list of pilots
        OpenNextMission(app);
        return;
    }
    const bool isSavedAfter = g_SaveRecord.kind == k_SavedAfterMission;
    const std::string before = isSavedAfter ? GetField(g_SaveRecord.previousSave) : pilot->lastsave;
    if (!ReturnToSave(app, before))
        return;
    if (isSavedAfter || FindMissionFiles(before, -1, nullptr) > 0)
        SaveGame(*campaign, k_SavedBeforeMission, true);
    OpenNextMission(app);
}

void Action_low_dbrf_training(ShellApp& app)
{
    GoThroughMenus(app, Action_splash_training);
}

void Action_low_dbrf_hist(ShellApp& app)
{
    GoThroughMenus(app, Action_splash_single_historical);
}

void Action_low_dbrf_ia(ShellApp& app)
{
    GoThroughMenus(app, Action_splash_instant_action);
}
