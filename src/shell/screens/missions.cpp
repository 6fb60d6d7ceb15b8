/*
 * Runs the pages on which a mission or a saved game is chosen, and the briefing that they share
 * with the launch screen. Opening a page fills its list and selects a row; the choice comes back
 * as an event, whose handler makes the mission current or shows the saved file, and switches the
 * key that leads on. For saved games, a row number is also the index into g_MissionFiles, so list
 * and vector must be filled together. The briefing functions all write to the same display, and
 * the last one called is what the player sees.
 */
#include "shell/screens/missions.h"

#include "core/base/run_reset.h"
#include "core/base/text.h"
#include "gamedata/game_files.h"
#include "gamedata/mission_database.h"
#include "gamedata/mission_notes.h"
#include "gamedata/pilot_roster.h"
#include "gamedata/saved_game.h"
#include "platform/platform.h"
#include "shell/controls/frame_cycle_control.h"
#include "shell/controls/movie_screen.h"
#include "shell/controls/shell_list_box.h"
#include "shell/navigation.h"
#include "shell/screens/campaign.h"
#include "shell/screens/page_controls.h"
#include "shell/screens/page_loading.h"
#include "shell/shell_app.h"

#include <algorithm>
#include <ctime>

using namespace control_id;
namespace win = window_id;

// Written when a mission is chosen or its launch screen opens, and read when the play key is used.
std::string g_BriefingVideoName;
// A global would keep the film of the run before, so it is emptied with the others on a reset.
static const RunReset k_Reset { [] { g_BriefingVideoName.clear(); } };

// ---- the pages ------------------------------------------------------------------------------------------------------

// Without the keys for the film: only the launch screen plays it.
static void OpenMissionPage(ShellApp& app, const IdList& windows)
{
    ForgetRestoredMachines(app);
    OpenPage(app, background::k_Missions, windows);
    ShowBriefingNote(app, "");
    app.GetMusic().ChangeTrack(asset::k_MissionMusic);
}

// Without any there is nothing for the key to do. Where there are some, it follows the chosen one.
static void ChooseMission(ShellApp& app, i32 list, i32 row, i32 key)
{
    if (auto* missions = app.GetWindows().GetControl<ShellListBox>(list)) {
        // Must come before the row is selected: selecting can switch the key off again for a
        // mission that cannot be read, and this line would undo that.
        EnableWindow(app, key, missions->GetRowCount() > 0);
        missions->SelectItem(row);
        missions->SetSelectionRequired(true);
        ShowSelectedRow(*missions);
    }
}

void Action_splash_single_historical(ShellApp& app)
{
    LoadMissionPages(app);
    // Stays set until ClearPageModeFlags takes it back on the way to the main menu.
    app.SetFlag(app_flag::k_Historical, true);
    OpenMissionPage(app,
        { win::k_Back, win::k_MissionsHistorical, win::k_LowHistGame, win::k_LnBrfSummaryTitle, win::k_LnBrfSummary,
            win::k_LnBrfVideoTitle, win::k_LnBrfVideo });
    ChooseMission(app, k_MissionsHistorical_Lb, 0, win::k_LowHistGame);
}

void Action_splash_training(ShellApp& app)
{
    LoadCharacterPages(app);
    app.SetFlag(app_flag::k_Training, true);
    OpenMissionPage(app,
        { win::k_Back, win::k_SmLogo, win::k_MissionsTraining, win::k_LowLaunchTraining, win::k_LnBrfSummaryTitle,
            win::k_LnBrfSummary, win::k_LnBrfVideoTitle, win::k_LnBrfVideo });
    ChooseMission(app, k_MissionsTraining_Lb, 0, win::k_LowLaunchTraining);
}

// ---- missions -------------------------------------------------------------------------------------------------------

static void AddMission(ShellApp& app, i32 list, const std::string& text)
{
    app.GetWindows().AddListItem(list, list_item_id::k_MsnLbItem, text);
}

// The member pointer picks the text of a row: the display name for the training and historical
// lists, the key for the cheat, where OpenAnyMission looks the mission up by that text.
static void FillMissionList(
    ShellApp& app, i32 list, const MissionDatabase* missions, std::string MissionListEntry::*text)
{
    if (missions == nullptr)
        return;
    for (const MissionListEntry& entry : missions->GetEntries())
        AddMission(app, list, entry.*text);
}

void FillMissionsHistoricalList(ShellApp& app, i32)
{
    FillMissionList(app, k_MissionsHistorical_Lb, app.GetData().GetMissionList(), &MissionListEntry::displayName);
}

void FillMissionsTrainingList(ShellApp& app, i32)
{
    FillMissionList(app, k_MissionsTraining_Lb, app.GetData().GetTrainingMissions(), &MissionListEntry::displayName);
}

// It becomes the current one. One that cannot be read is not played: the key that leads to it is off meanwhile.
static void ShowChosenMission(ShellApp& app, const Use& use, MissionDatabase* missions, i32 key)
{
    const i32 row = static_cast<const ozu_ListBox&>(*use.region).GetSelectedIndex();
    // Other events of the list, and a list without a selection, change nothing.
    if (use.event != ShellListBox::k_Chosen || row < 0 || missions == nullptr)
        return;
    // The row serves as an index into the entries, which holds because FillMissionList adds one
    // row for each entry in the same order.
    const MissionRecord* mission = missions->SelectMission(missions->GetEntries()[row].key);
    EnableWindow(app, key, mission != nullptr);
    // For a mission that cannot be read the old text is taken away, so that it does not seem to
    // belong to this row.
    ShowBriefingText(app, mission != nullptr ? mission->brief : "");
    if (mission == nullptr)
        return;
    SetBriefingVideoName(mission->briefVideo);
    ShowBriefingImage(app, mission->briefImage);
}

void Action_missions_historical(ShellApp& app, const Use& use)
{
    ShowChosenMission(app, use, app.GetData().GetMissionList(), win::k_LowHistGame);
}

void Action_missions_training(ShellApp& app, const Use& use)
{
    ShowChosenMission(app, use, app.GetData().GetTrainingMissions(), win::k_LowLaunchTraining);
}

// ---- saved games ----------------------------------------------------------------------------------------------------

void Action_low_load_game(ShellApp& app)
{
    const PilotRecord* pilot = app.GetData().GetRoster()->GetCurrent();
    OpenMissionPage(app,
        { win::k_Back, win::k_MissionsPast, win::k_MissionsPastTime, win::k_LowLaunchPast, win::k_LnBrfVideoTitle,
            win::k_LnBrfVideo, win::k_LnBrfSummaryTitle, win::k_LnBrfSummary });

    // Cleared by hand, as with an empty list no row would be chosen to replace the texts of an
    // earlier visit.
    ShowText(app, k_MissionsPastTime_Static, "");
    ShowBriefingText(app, "");
    app.GetWindows().ClearListItems(k_MissionsPast_Lb);
    if (app.GetConfig().missionCheat)
        FillMissionList(app, k_MissionsPast_Lb, app.GetData().GetCampaignMissions(), &MissionListEntry::key);
    else if (pilot != nullptr)
        FillSavedGameList(app, *pilot);
    // Starts at the last row. An empty list gives -1, and ChooseMission then switches the key off.
    if (const auto* list = app.GetWindows().GetControl<ShellListBox>(k_MissionsPast_Lb))
        ChooseMission(app, k_MissionsPast_Lb, list->GetRowCount() - 1, win::k_LowLaunchPast);
}

// The files of one branch of the campaign. The newest one is where it goes on.
static void AddSavedGames(ShellApp& app, const std::string& folder, std::span<const u8> about)
{
    // Marks where this branch begins in the shared vector, so that the search below leaves the
    // earlier branches alone.
    const std::size_t first = g_MissionFiles.size();
    for (const plat::Found& found : plat::Current().GetFiles().List(folder, "*.???")) {
        // A file that yields no entry gets neither a place in the vector nor a row, which keeps
        // the two in step.
        if (const auto file = ReadMissionFile(about, folder, found)) {
            g_MissionFiles.push_back(*file); // first: the list may choose its row at once
            AddMission(app, k_MissionsPast_Lb, file->text);
        }
    }
    // Each branch has a newest file of its own. With equal times the first one counts, and a
    // branch without files gives end(), which is checked before use.
    const auto newest
        = std::ranges::max_element(g_MissionFiles.begin() + first, g_MissionFiles.end(), {}, &MissionFile::time);
    if (newest != g_MissionFiles.end())
        newest->older = false;
}

void FillSavedGameList(ShellApp& app, const PilotRecord& pilot)
{
    // The rows of the list must have been cleared as well, which Action_low_load_game does just
    // before.
    g_MissionFiles.clear();
    const std::string folder = "SAVE\\" + app.GetData().GetRoster()->GetFileName(pilot.name) + '\\';
    // Without this text the saves are still listed; ReadMissionFile then gets an empty one.
    const auto about = app.GetData().GetFiles()->Read("ABOUTMSN", "TXT").value_or(std::vector<u8>());
    const u32 branches = CountBranches(pilot);
    for (u32 branch = 0; branch < branches; ++branch)
        AddSavedGames(app, folder + FormatFileNumber(branch) + '\\', about);
}

static std::string FormatTime(std::int64_t time)
{
    const std::time_t seconds = time;
    std::tm local {};
    // A time that cannot be converted gives a text of the same shape, so the caller needs no case
    // of its own.
    if (localtime_r(&seconds, &local) == nullptr)
        return "00.00.????, 00:00:00";
    // tm_mon counts from 0 and tm_year from 1900: 11 and 100 are shown as 12 and 2000.
    return FormatText("%02d.%02d.%04d, %02d:%02d:%02d", local.tm_mday, local.tm_mon + 1, local.tm_year + 1900,
        local.tm_hour, local.tm_min, local.tm_sec);
}

static void ShowSummary(ShellApp& app, std::string_view fileName)
{
    const std::string_view type = GetFileExtension(fileName);
    // Only a bare file name with an extension is looked up. Otherwise the text shown before stays.
    if (type.empty() || !IsPlainFileName(fileName))
        return;
    // Takes off the extension and its dot: "M1.TXT" has 6 characters, less 3 and 1 leaves "M1".
    const std::string_view name = fileName.substr(0, fileName.size() - type.size() - 1);
    if (const auto text = app.GetData().GetFiles()->Read(name, type))
        ShowBriefingText(app, { text->begin(), text->end() });
}

void Action_missions_past(ShellApp& app, const Use& use)
{
    const i32 row = static_cast<const ozu_ListBox&>(*use.region).GetSelectedIndex();
    // Missions of the cheat have no files.
    if (use.event != ShellListBox::k_Chosen || row < 0 || app.GetConfig().missionCheat)
        return;
    // Valid because AddSavedGames adds each file to the vector and to the list at the same time.
    const MissionFile& file = g_MissionFiles[row];
    ShowSummary(app, file.summary);
    ShowBriefingImage(app, file.picture);
    ShowText(app, k_MissionsPastTime_Static, FormatTime(file.time));
    // A file that does not lead on can still be looked at, but not played.
    EnableWindow(app, win::k_LowLaunchPast, LeadsOn(app, file.path));
}

// The launch screen has told of another mission meanwhile.
void TellOfChosenSave(ShellApp& app, i32)
{
    // Choosing the same row again makes Action_missions_past write the shared briefing controls
    // anew.
    if (auto* list = app.GetWindows().GetControl<ShellListBox>(k_MissionsPast_Lb))
        list->SelectItem(list->GetSelectedIndex());
}

// ---- the briefing ---------------------------------------------------------------------------------------------------

static MovieScreen* GetScreen(ShellApp& app)
{
    return app.GetWindows().GetControl<MovieScreen>(k_LnBrfVideo_Display);
}

void SetBriefingVideoName(const std::string& film)
{
    // A mission without a film leaves the name as it was.
    if (!film.empty())
        g_BriefingVideoName = film;
}

void ShowBriefingText(ShellApp& app, const std::string& text)
{
    ShowFromTop(app, k_LnBrfSummary_Display, text);
}

void ShowBriefingImage(ShellApp& app, const std::string& picture)
{
    ShowPicture(app, k_LnBrfVideo_Display, picture);
    // Drawn at once, so the new picture does not wait for the next drawing of the page.
    if (MovieScreen* screen = GetScreen(app))
        screen->DrawTree({});
}

void ShowBriefingNote(ShellApp& app, const std::string& text)
{
    // A text on the film's display, not in the summary, so it shares its place with the picture.
    ShowText(app, k_LnBrfVideo_Display, text);
    if (MovieScreen* screen = GetScreen(app))
        screen->DrawTree({});
}

void Action_ln_brf_video_play(ShellApp& app)
{
    MovieScreen* screen = GetScreen(app);
    // A second press while the film runs must not start it over.
    if (screen == nullptr || screen->IsPlaying())
        return;
    // The film has to be set before playing starts. With no name, the screen plays whatever it
    // already has.
    if (!g_BriefingVideoName.empty())
        screen->SetMovie(g_BriefingVideoName.c_str());
    screen->SetPlaying(true, -1);
    if (auto* play = app.GetWindows().GetControl<FrameCycleControl>(k_LnBrfVideoController_Play))
        play->SetRunning(false);
}

void Action_ln_brf_video_stop(ShellApp& app)
{
    // Action_low_launch calls this without knowing whether the launch screen is open, so the
    // display may be missing.
    MovieScreen* screen = GetScreen(app);
    if (screen != nullptr && screen->IsPlaying())
        screen->SetPlaying(false, -1);
}
