/*
 * Gathers the loaded game data and the results of the last flight into one Campaign, and takes it
 * back to saves. LoadSave needs that Campaign first, loads into it, mends the machines and then
 * reads the next mission out of g_SaveRecord, which the load has filled. ReturnToSave adds the
 * pilot's last save to this. LeadsOn reads a save into a record of its own instead.
 */
#include "shell/screens/campaign.h"

#include "core/base/result.h"
#include "core/base/text.h"
#include "gamedata/game_characters.h"
#include "gamedata/gear_database.h"
#include "gamedata/mission_database.h"
#include "gamedata/pilot_roster.h"
#include "gamedata/scrambled_file.h"
#include "kx3shell.h"
#include "shell/screens/instant_action.h"
#include "shell/shell_app.h"

std::optional<Campaign> GetCampaign(ShellApp& app)
{
    static constexpr ShellBlock k_NothingFlown {}; // for a game that passes no record
    const ShellData& data = app.GetData();
    if (data.GetRoster() == nullptr || data.GetGameCharacters() == nullptr || data.GetGearDatabase() == nullptr
        || data.GetCampaignMissions() == nullptr)
        return std::nullopt;
    const ShellBlock* results = app.GetShellBlock();
    return Campaign { *data.GetRoster(), *data.GetGameCharacters(), *data.GetGearDatabase(),
        *data.GetCampaignMissions(), results != nullptr ? *results : k_NothingFlown };
}

const MissionRecord* GetCurrentMission(ShellApp& app)
{
    const ShellData& data = app.GetData();
    const MissionDatabase* missions
        = app.GetFlag(app_flag::k_Historical) ? data.GetMissionList() : data.GetCampaignMissions();
    return missions != nullptr ? missions->GetCurrentMission() : nullptr;
}

i32 GetOutcome(i32 missionResult)
{
    // 1 and 2 pass through unchanged, while 0, -1 or 7 become Failure. The debriefing uses the
    // number as an index into a mission's texts, so no raw result should get there.
    const bool isSuccess = missionResult == 1 || missionResult == 2; // in part, or whole
    return isSuccess ? missionResult : static_cast<i32>(MissionOutcome::Failure);
}

// After a mission the save knows how it ended.
static std::string FindNextMission(const MissionDatabase& missions, const SaveGameRecord& save)
{
    // With any other kind of save the saved mission has yet to be played, so it is itself the next
    // one.
    if (save.kind != k_SavedAfterMission)
        return missions.GetCurrentName();
    const char* next = missions.GetCurrentMission()->GetResultText(GetOutcome(save.outcome));
    return next != nullptr ? next : "";
}

void ForgetRestoredMachines(ShellApp& app)
{
    if (GearDatabase* gears = app.GetData().GetGearDatabase())
        gears->variants.ReadAgain();
}

i32 LoadSave(ShellApp& app, std::string_view path, std::string* next)
{
    const auto campaign = GetCampaign(app);
    if (!campaign)
        return result::k_Failed;
    // Has to come before LoadGame: afterwards it would throw out the machines that this save puts
    // back. A load that fails does not undo it.
    ForgetRestoredMachines(app);
    const i32 result = LoadGame(*campaign, path, nullptr);
    if (result != result::k_Ok)
        return result;
    ReplaceLostVariants(app);
    if (next != nullptr)
        *next = FindNextMission(campaign->missions, g_SaveRecord);
    return result::k_Ok;
}

bool LeadsOn(ShellApp& app, std::string_view path)
{
    MissionDatabase* missions = app.GetData().GetCampaignMissions();
    SaveGameRecord save;
    if (missions == nullptr || !ReadRecordFile(path, &save) || save.kind != k_SavedAfterMission)
        return true;
    // A text alone is not enough. The end of the campaign has a result text too, but one that
    // names no mission, so the second search fails.
    const char* next = missions->FindMissionText(GetField(save.mission), GetOutcome(save.outcome));
    return next != nullptr && missions->FindMission(next) != nullptr;
}

bool ReturnToSave(ShellApp& app, std::string_view path)
{
    if (!IsSavePath(path) || LoadSave(app, path, nullptr) != result::k_Ok)
        return false;
    app.GetData().GetRoster()->GetCurrent()->lastsave = path;
    return true;
}

void ReplaceLostVariants(ShellApp& app)
{
    GearDatabase* gears = app.GetData().GetGearDatabase();
    if (gears == nullptr)
        return;
    if (GameCharacters* characters = app.GetData().GetGameCharacters()) {
        ReplaceLostVariants(characters->GetSquad(), *gears);
        ReplaceLostVariants(characters->GetCandidates(), *gears);
    }
    // Outside the check above, as these tables need only the gear database and are mended even
    // without characters.
    for (ConfigEntryArray& side : g_IaTables)
        ReplaceLostVariants(side, *gears);
}
