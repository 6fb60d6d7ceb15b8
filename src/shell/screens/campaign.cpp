#include "shell/screens/campaign.h"

#include "core/base/result.h"
#include "gamedata/game_characters.h"
#include "gamedata/gear_database.h"
#include "gamedata/mission_database.h"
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

i32 LoadSave(ShellApp& app, std::string_view path, NextMission* next)
{
    const auto campaign = GetCampaign(app);
    if (!campaign)
        return result::k_Failed;
    u32 kind = 0;
    const i32 result = LoadGame(*campaign, path, &kind);
    if (result != result::k_Ok)
        return result;
    ReplaceLostVariants(app);
    next->saveKind = kind;
    if (kind == k_SavedAfterMission)
        next->outcome = g_SaveRecord.outcome == 1 || g_SaveRecord.outcome == 2 ? g_SaveRecord.outcome : 0;
    return result::k_Ok;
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
    for (ConfigEntryArray& side : g_IaTables)
        ReplaceLostVariants(side, *gears);
}
