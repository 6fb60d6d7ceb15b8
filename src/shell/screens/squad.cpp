#include "shell/screens/squad.h"

#include "core/base/run_reset.h"
#include "gamedata/game_characters.h"
#include "gamedata/gear_database.h"
#include "gamedata/mission_record.h"
#include "shell/screens/campaign.h"
#include "shell/screens/page_controls.h"
#include "shell/shell_app.h"

#include <algorithm>

const PilotSlot* g_pSelectedPilotSlot = nullptr;
i32 g_PilotSlotMode = 0;
i32 g_SquadSlotIndex = 0;
bool g_bPlayPilotVoice = true;
std::array<i32, 4> g_SquadPicks { -1, -1, -1, -1 };

static const RunReset k_Reset { [] {
    g_pSelectedPilotSlot = nullptr;
    g_PilotSlotMode = 0;
    g_SquadSlotIndex = 0;
    g_bPlayPilotVoice = true;
    g_SquadPicks.fill(-1);
} };

// ---- pilot slots ----------------------------------------------------------------------------------------------------

static consteval std::array<PilotSlot, 15> MakePilotSlots()
{
    std::array<PilotSlot, 15> slots {};
    slots[0] = { 0, window_id::k_Pilot0, control_id::k_Pilot0_Sw, -1, control_id::k_Pilot0_SwChassis,
        control_id::k_Pilot0_SwVariant, control_id::k_Pilot0_SwName, control_id::k_Pilot0_SwThreat };
    constexpr i32 k_Controls = control_id::k_Pilot2_Sw - control_id::k_Pilot1_Sw; // of each of the others
    for (i32 i = 1; i < static_cast<i32>(slots.size()); ++i) {
        const i32 sw = control_id::k_Pilot1_Sw + (i - 1) * k_Controls;
        slots[i] = { i, window_id::k_Pilot1 + i - 1, sw, sw + 1, sw + 2, sw + 3, sw + 4, sw + 5 };
    }
    return slots;
}

constinit const std::array<PilotSlot, 15> k_PilotSlots = MakePilotSlots();

void SelectPilotSlot(ShellApp& app, i32 number)
{
    if (number >= 0 && number < static_cast<i32>(k_PilotSlots.size()))
        TurnSwitch(app, k_PilotSlots[number].sw, true);
}

static void ShowNobody(ShellApp& app, const PilotSlot& slot)
{
    ShowOwnText(app, slot.name, text_id::k_Nobody);
    ShowOwnText(app, slot.chassis, text_id::k_EmptyPlace);
    ShowOwnText(app, slot.variant, text_id::k_EmptyPlace);
    ShowNumber(app, slot.threat, text_id::k_Threat, 0);
    ShowText(app, slot.image, "");
    ShowPicture(app, slot.image, app.GetData().GetAssetString(asset::k_NobodyPicture));
    EnableWindow(app, slot.window, false);
}

void ShowPilotSlot(ShellApp& app, const PilotSlot& slot, const ConfigEntry* entry)
{
    if (entry == nullptr || entry->state == EntryState::Unused) {
        ShowNobody(app, slot);
        return;
    }
    ShowText(app, slot.name, entry->name);
    ShowText(app, slot.chassis, entry->chassisName);
    ShowText(app, slot.variant, entry->variantName);
    ShowNumber(app, slot.threat, text_id::k_Threat, entry->threat);
    GameCharacters* characters = app.GetData().GetGameCharacters();
    if (const PilotRecord* pilot = characters != nullptr ? characters->FindByName(nullptr, entry->name) : nullptr)
        ShowPicture(app, slot.image, pilot->picture);

    const bool isFit = entry->state == EntryState::InUse;
    ShowText(app, slot.image, isFit ? "" : app.GetData().GetString(text_id::k_Injured));
    EnableWindow(app, slot.window, isFit);
    EnableControl(app, slot.image, false); // a click on the face is one on its slot
    EnableControl(app, slot.chassis, isFit && app.GetFlag(app_flag::k_Historical));
}

void ShowSquadTotal(ShellApp& app)
{
    i32 total = 0;
    if (GameCharacters* characters = app.GetData().GetGameCharacters()) {
        for (const ConfigEntry& entry : characters->GetSquad())
            total += entry.state == EntryState::InUse ? entry.threat : 0;
    }
    ShowNumber(app, control_id::k_SquadLaunchThreatTotal_Body, text_id::k_Total, total);
    ShowNumber(app, control_id::k_SquadSelectThreatTotal_Body, text_id::k_Total, total);
}

// ---- may it fly -----------------------------------------------------------------------------------------------------

// 1 when the rule forbids the mission to those who would fly it.
template <class Rule> static i32 CheckSquad(ShellApp& app, Rule forbids)
{
    const MissionRecord* mission = GetCurrentMission(app);
    GameCharacters* characters = app.GetData().GetGameCharacters();
    if (mission == nullptr || characters == nullptr)
        return -1;
    std::vector<ConfigEntry> flying;
    std::ranges::copy_if(characters->GetSquad(), std::back_inserter(flying),
        [](const ConfigEntry& entry) { return entry.state == EntryState::InUse; });
    return forbids(*mission, flying);
}

i32 CheckSquadThreatTotal(ShellApp& app)
{
    return CheckSquad(app, [](const MissionRecord& mission, const std::vector<ConfigEntry>& flying) {
        i32 total = 0;
        for (const ConfigEntry& entry : flying)
            total += entry.threat;
        return total > mission.squadThreatLimit ? 1 : 0;
    });
}

i32 CheckSquadGearThreat(ShellApp& app)
{
    return CheckSquad(app, [](const MissionRecord& mission, const std::vector<ConfigEntry>& flying) {
        const auto isTooMuch = [&](const ConfigEntry& entry) { return entry.threat > mission.gearThreatLimit; };
        return std::ranges::any_of(flying, isTooMuch) ? 1 : 0;
    });
}

i32 CheckSquadZeroG(ShellApp& app)
{
    return CheckSquad(app, [&](const MissionRecord& mission, const std::vector<ConfigEntry>& flying) {
        constexpr i32 k_ZeroG = 29;
        if (!mission.space)
            return 0;
        GearDatabase* gears = app.GetData().GetGearDatabase();
        for (const ConfigEntry& entry : flying) {
            const GearVariant* variant
                = gears != nullptr ? gears->variants.FindVariant(entry.chassisName, entry.variantName) : nullptr;
            if (variant == nullptr)
                return -1;
            if (GetPerkRating(variant->perkFlaws.ratings, k_ZeroG) == 0)
                return 1;
        }
        return 0;
    });
}

i32 CheckSquadMinimum(ShellApp& app)
{
    return CheckSquad(app, [](const MissionRecord& mission, const std::vector<ConfigEntry>& flying) {
        return static_cast<i32>(flying.size()) < mission.squadMinimum ? 1 : 0;
    });
}

// ---- choosing it ----------------------------------------------------------------------------------------------------

void Action_low_squad(ShellApp&) { } // to come
