/*
 * Opens the launch screen for a mission and decides which mission that is. For the campaign, the
 * pilot's last save is loaded and leads either to the next mission or straight back into one left
 * in the middle; without a usable save, his history gives the starting point. A past battle takes
 * the mission chosen in its list and a fixed machine. The squad lives in GameCharacters and must
 * be built before the screen is opened, as the slots only show what is there; the launch later
 * reads the same squad.
 */
#include "shell/screens/launch.h"

#include "core/base/text.h"
#include "gamedata/game_characters.h"
#include "gamedata/gear_database.h"
#include "gamedata/gear_record.h"
#include "gamedata/mission_database.h"
#include "gamedata/mission_notes.h"
#include "gamedata/pilot_roster.h"
#include "kx3shell.h"
#include "shell/controls/frame_cycle_control.h"
#include "shell/navigation.h"
#include "shell/screens/campaign.h"
#include "shell/screens/missions.h"
#include "shell/screens/page_controls.h"
#include "shell/screens/squad.h"
#include "shell/shell_app.h"

#include <algorithm>
#include <ranges>

// ---- the screen -----------------------------------------------------------------------------------------------------

static const IdList k_CampaignScreen
    = { window_id::k_Back, window_id::k_Pilot0, window_id::k_AwaySquadTitle, window_id::k_Pilot1, window_id::k_Pilot2,
          window_id::k_Pilot3, window_id::k_Pilot4, window_id::k_SquadLaunchThreatTotal,
          window_id::k_SquadLaunchThreatMax, window_id::k_SqdlThrtpgrMax, window_id::k_LowLaunch, window_id::k_LowSquad,
          window_id::k_LowGear, window_id::k_LnBrfSummaryTitle, window_id::k_LnBrfSummary, window_id::k_LnBrfVideoTitle,
          window_id::k_LnBrfVideoController, window_id::k_LnBrfVideo };

static IdList MakeHistoricalScreen()
{
    // A copy of the campaign's list, so the two screens differ only in what is changed below. The
    // launch key is swapped in place and leads to Action_low_launch_hist, which neither saves nor
    // needs a pilot.
    IdList windows = k_CampaignScreen;
    std::ranges::replace(windows, window_id::k_LowLaunch, window_id::k_LowLaunchHist);
    std::erase(windows, window_id::k_LnBrfVideoController); // nobody has filmed the past
    return windows;
}

static void ShowLaunchScreen(ShellApp& app, const IdList& windows)
{
    OpenPage(app, background::k_Missions, windows);
    // The play key runs from the moment the screen opens until Action_ln_brf_video_play stops it.
    // The page must be open before the control is asked for.
    if (auto* play = app.GetWindows().GetControl<FrameCycleControl>(control_id::k_LnBrfVideoController_Play))
        play->SetRunning(true);
}

static void FillBriefing(ShellApp& app, const MissionRecord& mission)
{
    // Most of the briefing is optional: a mission without an intro simply starts no film here.
    if (!mission.intro.name.empty())
        app.PlayMovie(mission.intro.name.c_str(), mission.intro.width, mission.intro.height, nullptr, true);
    // The limits are written to the launch screen and to the squad selection alike, so the latter
    // need not know the mission.
    for (const i32 control : { control_id::k_SquadLaunchThreatMax_Body, control_id::k_SquadSelectThreatMax_Body })
        ShowNumber(app, control, text_id::k_SquadLimit, mission.squadThreatLimit);
    for (const i32 control : { control_id::k_SqdlThrtpgrMax_Body, control_id::k_SqdsThrtpgrMax_Body })
        ShowNumber(app, control, text_id::k_GearLimit, mission.gearThreatLimit);
    ShowBriefingText(app, mission.brief);
    SetBriefingVideoName(mission.briefVideo);
    ShowBriefingImage(app, mission.briefImage);
}

void FillSquadSlots(ShellApp& app, const MissionRecord& mission)
{
    GameCharacters* characters = app.GetData().GetGameCharacters();
    if (characters == nullptr)
        return;
    ConfigEntryArray& squad = characters->GetSquad();
    // The smallest of the three wins. If that is 3, slots 0 to 2 get their entries and the
    // remaining ones get null.
    const i32 count = std::min({ squad.CountFree(), mission.squadLimit, k_SquadSize });
    // Goes over all the slots, not just the first count, so that pilots shown for an earlier
    // mission disappear.
    for (i32 i = 0; i < k_SquadSize; ++i)
        ShowPilotSlot(app, k_PilotSlots[i], i < count ? squad.At(i) : nullptr);
    ShowSquadTotal(app);
}

// The page comes first, then its contents. The squad must already stand in GameCharacters.
static void OpenLaunchScreen(ShellApp& app, const IdList& windows, const MissionRecord& mission)
{
    ShowLaunchScreen(app, windows);
    FillBriefing(app, mission);
    FillSquadSlots(app, mission);
    // With a limit below 2 the player flies alone and there is no squad to choose.
    EnableWindow(app, window_id::k_LowSquad, mission.squadLimit >= 2);
    SelectPilotSlot(app, 0);
}

// ---- a mission of the campaign --------------------------------------------------------------------------------------

void OpenCampaignMission(ShellApp& app, const MissionRecord& mission)
{
    OpenLaunchScreen(app, k_CampaignScreen, mission);
    // Goes to the same display as the briefing picture, so it has to come after FillBriefing. Past
    // battles get no such note, as they have no play key.
    ShowBriefingNote(app, app.GetData().GetString(text_id::k_PressPlay));
    const i32 track = app.GetMusic().GetTrack();
    // Silence stays silence, and a mission track that is already playing does not start again.
    if (track != Music::k_NoTrack && track != asset::k_MissionMusic)
        app.GetMusic().ChangeTrack(asset::k_MissionMusic);
}

// He gets the machine that he flew last, else the first one of his chassis.
static void SetupPlayer(GearDatabase& gears, const PilotRecord& pilot, ConfigEntry* player)
{
    // Name and state are set before the machine is looked for, so the player holds entry 0 even
    // when no chassis is found.
    player->name = pilot.name;
    player->state = EntryState::InUse;

    // Counted from 0: the third chassis of the inventory.
    constexpr std::size_t k_DefaultChassis = 2;
    const bool hasChassis = !pilot.defaultChassis.empty();
    const auto& all = gears.gearInventory.GetChassis();
    // A pilot with a default chassis gets that one or none. Only a pilot without one falls back on
    // the inventory, and only if it holds at least 3 entries.
    const ChassisEntry* chassis = hasChassis ? gears.gearInventory.FindChassis(pilot.defaultChassis)
        : all.size() > k_DefaultChassis      ? &all[k_DefaultChassis]
                                             : nullptr;
    if (chassis == nullptr || chassis->variants.empty())
        return;
    // The last history entry is the latest mission, and its slot 0 is the player's own. The
    // variant is looked for within this chassis; if it is not found there, the first variant is
    // taken.
    const VariantRecord* flown = hasChassis && !pilot.history.empty()
        ? chassis->FindVariantByFileName(pilot.history.back().slots[0].variant)
        : nullptr;
    SetVehicle(*player, *chassis, flown != nullptr ? flown : &chassis->variants.front(), gears);
}

void BuildCampaignSquad(ShellApp& app, const MissionRecord& mission)
{
    const auto campaign = GetCampaign(app);
    const PilotRecord* pilot = campaign ? campaign->roster.GetCurrent() : nullptr;
    if (pilot == nullptr)
        return;
    // BuildSquad has to run first, as SetupPlayer then writes the player's name, state and machine
    // into entry 0 of the new squad.
    campaign->characters.BuildSquad(mission, pilot, campaign->gears, false);
    SetupPlayer(campaign->gears, *pilot, campaign->characters.GetSquad().At(0));
}

// Where a pilot stands who has no save: after the last mission that he came home from.
static const char* FindMissionOf(const PilotRecord& pilot, MissionDatabase& missions)
{
    // Searched from the end: after a return from A, a return from B and a mission C without a
    // return, B is found, and the campaign goes on with what follows a success in B.
    const auto newestFirst = pilot.history | std::views::reverse;
    const auto flown = std::ranges::find(newestFirst, MissionSituation::Return, &PilotHistoryEntry::situation);
    return flown != newestFirst.end()
        ? missions.FindMissionText(flown->mission, static_cast<i32>(MissionOutcome::Success))
        : missions.FindMissionText({}, MissionDatabase::k_FirstMission);
}

static void StartCampaign(ShellApp& app, const PilotRecord& pilot, MissionDatabase& missions)
{
    const char* name = FindMissionOf(pilot, missions);
    // Selecting also makes it the current mission, which Action_low_launch relies on later.
    const MissionRecord* mission = name != nullptr ? missions.SelectMission(name) : nullptr;
    if (mission == nullptr) // the campaign is over
        return;
    BuildCampaignSquad(app, *mission);
    OpenCampaignMission(app, *mission);
}

void Action_NewOrContinueGame(ShellApp& app)
{
    const auto campaign = GetCampaign(app);
    const PilotRecord* pilot = campaign ? campaign->roster.GetCurrent() : nullptr;
    if (pilot == nullptr)
        return;

    std::string next;
    // There are three ways on from here: a failed load starts from the pilot's history, k_Ok goes
    // on from the save, and with any other result nothing is opened.
    const i32 loaded = LoadSave(app, pilot->lastsave, &next);
    if (loaded == result::k_Failed) {
        StartCampaign(app, *pilot, campaign->missions);
        return;
    }
    std::string notes; // of a mission that the player left in the middle
    // Notes beside the save mean that its mission was begun, so the launch screen is skipped.
    if (loaded == result::k_Ok && FindMissionFiles(pilot->lastsave, -1, &notes) > 0) {
        Action_low_launch(app);
        // Set after the launch, because BeginLaunch empties the field. Unlike in ResumeFromNotes,
        // fromMissionNotes stays 0 here.
        if (LaunchBlock* launch = app.GetLaunchBlock())
            SetField(launch->missionNotesFile, notes);
        return;
    }
    if (const MissionRecord* mission = loaded == result::k_Ok ? campaign->missions.SelectMission(next) : nullptr)
        OpenCampaignMission(app, *mission);
}

// ---- a mission of the past ------------------------------------------------------------------------------------------

// Everybody flies the same machine in it, whatever his own is.
static void SetupHistoricalPlayer(ShellApp& app, GearDatabase& gears, ConfigEntry* player)
{
    player->name = app.GetData().GetString(text_id::k_HistoricalPlayer);
    player->state = EntryState::InUse;
    // Counted from 0, so the inventory needs at least 20 chassis. With fewer, the player keeps his
    // name and place but gets no machine here.
    constexpr std::size_t k_HistoricalChassis = 19;
    const auto& all = gears.gearInventory.GetChassis();
    if (all.size() <= k_HistoricalChassis)
        return;
    const ChassisEntry& chassis = all[k_HistoricalChassis];
    SetVehicle(*player, chassis, chassis.variants.empty() ? nullptr : &chassis.variants.front(), gears);
}

void Action_low_hist_game(ShellApp& app)
{
    const ShellData& data = app.GetData();
    const MissionRecord* mission
        = data.GetMissionList() != nullptr ? data.GetMissionList()->GetCurrentMission() : nullptr;
    GameCharacters* characters = data.GetGameCharacters();
    GearDatabase* gears = data.GetGearDatabase();
    if (mission == nullptr || characters == nullptr || gears == nullptr)
        return;
    // No pilot is passed, since a past battle does not depend on the roster. The player is put
    // into entry 0 afterwards, as in the campaign.
    characters->BuildSquad(*mission, nullptr, *gears, true);
    SetupHistoricalPlayer(app, *gears, characters->GetSquad().At(0));
    OpenLaunchScreen(app, MakeHistoricalScreen(), *mission);
}
