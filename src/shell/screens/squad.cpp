/*
 * Shows pilots in their slots, lets the player choose wingmen and tests the squad against the
 * mission's limits. Action_low_squad opens the page of candidates and turns on the switches of the
 * present wingmen. The events of these switches pass through Action_r_pilot_s, which writes
 * g_SquadPicks, and Action_low_accept_squad copies the picked candidates into the squad. Until
 * then the squad itself is unchanged. A separate set of switches selects one slot, which other
 * pages read from g_pSelectedPilotSlot.
 */
#include "shell/screens/squad.h"

#include "controls/switch.h"
#include "core/base/run_reset.h"
#include "gamedata/game_characters.h"
#include "gamedata/gear_database.h"
#include "gamedata/mission_record.h"
#include "shell/navigation.h"
#include "shell/screens/campaign.h"
#include "shell/screens/page_controls.h"
#include "shell/shell_app.h"

#include <algorithm>
#include <utility>

// Null until a slot is first switched on. Action_PilotSlotSwitch points it into k_PilotSlots,
// which lasts for the whole run, so comparing addresses is enough to tell slots apart.
const PilotSlot* g_pSelectedPilotSlot = nullptr;
// With 0, Introduce leaves the biography alone; Action_low_squad sets 1 for the page that has it.
i32 g_PilotSlotMode = 0;
// The number of the slot that was selected before the candidates were shown. It falls back to 0,
// the player, when that wingman loses his place.
i32 g_SquadSlotIndex = 0;
bool g_bPlayPilotVoice = true;
// The index is the wingman's number less one, the value the row of a candidate, and -1 a free
// place. With { 2, -1, 5, -1 }, candidate 2 has number 1 and candidate 5 number 3.
std::array<i32, 4> g_SquadPicks { -1, -1, -1, -1 };

// Repeats the starting values above; a variable added there needs its line here, or it keeps its
// value from the run before.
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
    // The distance between the first two slots is used for all the rest, so their controls must be
    // evenly spaced and in the same order. Slot 3 begins two such distances after k_Pilot1_Sw and
    // has the window k_Pilot1 + 2.
    constexpr i32 k_Controls = control_id::k_Pilot2_Sw - control_id::k_Pilot1_Sw; // of each of the others
    for (i32 i = 1; i < static_cast<i32>(slots.size()); ++i) {
        const i32 sw = control_id::k_Pilot1_Sw + (i - 1) * k_Controls;
        slots[i] = { i, window_id::k_Pilot1 + i - 1, sw, sw + 1, sw + 2, sw + 3, sw + 4, sw + 5 };
    }
    return slots;
}

// Computed at compile time, so the table is ready before any start-up code could ask for it.
constinit const std::array<PilotSlot, 15> k_PilotSlots = MakePilotSlots();

void SelectPilotSlot(ShellApp& app, i32 number)
{
    // Numbers outside the table are ignored. The selection itself is made by the event of the
    // switch, not here.
    if (number >= 0 && number < static_cast<i32>(k_PilotSlots.size()))
        TurnSwitch(app, k_PilotSlots[number].sw, true);
}

// What is known of the one in the slot, and how he says his name.
static void Introduce(ShellApp& app, const PilotSlot& slot)
{
    const std::string name = ReadText(app, slot.name);
    GameCharacters* characters = app.GetData().GetGameCharacters();
    // The name is what the slot displays at the moment, so the slot must be filled before it is
    // introduced. An empty name is not looked up.
    const PilotRecord* pilot = characters != nullptr && !name.empty() ? characters->FindByName(nullptr, name) : nullptr;
    if (g_PilotSlotMode != 0)
        ShowFromTop(app, control_id::k_PilotBio_Display, pilot != nullptr ? pilot->biography : "");
    if (pilot != nullptr && g_bPlayPilotVoice && !pilot->sayname.empty())
        app.GetMusic().Speak(pilot->sayname);
}

// One slot of them all is selected.
void Action_PilotSlotSwitch(ShellApp& app, const Use& use)
{
    const PilotSlot& slot = k_PilotSlots[static_cast<std::size_t>(use.serves.slot)];
    // The selected slot cannot be switched off by a click: it is turned on again at once.
    if (use.event == ozu_Switch::k_SwitchedOff && g_pSelectedPilotSlot == &slot)
        TurnSwitch(app, slot.sw, true);
    if (use.event != ozu_Switch::k_SwitchedOn)
        return;
    // The new slot must be recorded before the old switch is turned off. With slot 2 selected and
    // slot 5 turned on, the off event of slot 2 finds 5 selected and lets it pass; in the other
    // order it would turn slot 2 on again.
    const PilotSlot* before = std::exchange(g_pSelectedPilotSlot, &slot);
    if (before != nullptr && before != &slot)
        TurnSwitch(app, before->sw, false);
    Introduce(app, slot);
}

static void ShowNobody(ShellApp& app, const PilotSlot& slot)
{
    ShowOwnText(app, slot.name, text_id::k_Nobody);
    ShowOwnText(app, slot.chassis, text_id::k_EmptyPlace);
    ShowOwnText(app, slot.variant, text_id::k_EmptyPlace);
    ShowNumber(app, slot.threat, text_id::k_Threat, 0);
    // Clears the word that ShowPilotSlot may have left over the picture of an injured pilot.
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

    // An entry that is neither unused nor in use is still shown with its name and machine, but
    // marked as injured and disabled.
    const bool isFit = entry->state == EntryState::InUse;
    ShowText(app, slot.image, isFit ? "" : app.GetData().GetString(text_id::k_Injured));
    EnableWindow(app, slot.window, isFit);
    EnableControl(app, slot.image, false); // a click on the face is one on its slot
    EnableControl(app, slot.chassis, isFit && app.GetFlag(app_flag::k_Historical));
}

static void ShowPicksTotal(ShellApp& app)
{
    GameCharacters* characters = app.GetData().GetGameCharacters();
    if (characters == nullptr)
        return;
    const ConfigEntry* player = characters->GetSquad().At(0);
    i32 total = player != nullptr ? player->threat : 0;
    for (const i32 pick : g_SquadPicks) {
        // A free place holds -1 and adds nothing. A player with threat 20 and picks with 10 and 15
        // give 45.
        const ConfigEntry* candidate = pick >= 0 ? characters->GetCandidates().At(pick) : nullptr;
        total += candidate != nullptr ? candidate->threat : 0;
    }
    ShowNumber(app, control_id::k_SquadSelectThreatTotal_Body, text_id::k_Total, total);
}

void ShowSquadTotal(ShellApp& app)
{
    i32 total = 0;
    if (GameCharacters* characters = app.GetData().GetGameCharacters()) {
        for (const ConfigEntry& entry : characters->GetSquad())
            total += entry.state == EntryState::InUse ? entry.threat : 0;
    }
    ShowNumber(app, control_id::k_SquadLaunchThreatTotal_Body, text_id::k_Total, total);
    // The player's machine counts in both totals, so the one for the picks is renewed here as
    // well.
    ShowPicksTotal(app);
}

// ---- may it fly -----------------------------------------------------------------------------------------------------

// 1 when the rule forbids the mission to those who would fly it.
template <class Rule> static i32 CheckSquad(ShellApp& app, Rule forbids)
{
    // The result is 1 for forbidden, 0 for allowed and -1 when there is no mission or no squad to
    // judge. Callers must not take every value other than 0 for a prohibition.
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
        // The limit itself is still allowed: with a limit of 100, a total of 100 gives 0 and 101
        // gives 1.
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
        if (!mission.space)
            return 0;
        GearDatabase* gears = app.GetData().GetGearDatabase();
        for (const ConfigEntry& entry : flying) {
            const GearVariant* variant
                = gears != nullptr ? gears->variants.FindVariant(entry.chassisName, entry.variantName) : nullptr;
            // An unknown variant ends the test without a verdict. Entries are judged in squad
            // order, so an unfit machine that stands before it gives 1 first.
            if (variant == nullptr)
                return -1;
            if (!CanFightInSpace(*variant))
                return 1;
        }
        return 0;
    });
}

i32 CheckSquadMinimum(ShellApp& app)
{
    return CheckSquad(app, [](const MissionRecord& mission, const std::vector<ConfigEntry>& flying) {
        // The player counts, too: with a minimum of 3, he and one wingman are too few.
        return static_cast<i32>(flying.size()) < mission.squadMinimum ? 1 : 0;
    });
}

// ---- choosing it ----------------------------------------------------------------------------------------------------

static constexpr i32 k_Candidates = 10;
static constexpr i32 k_Wingmen = k_SquadSize - 1;

static i32 CountPlaces(ShellApp& app)
{
    const MissionRecord* mission = GetCurrentMission(app);
    // The mission's limit includes the player, so 3 leaves two places for wingmen. A limit of 1 or
    // less gives none, and a high one ends at k_Wingmen, which must not exceed the size of
    // g_SquadPicks.
    return mission != nullptr ? std::clamp(mission->squadLimit - 1, 0, k_Wingmen) : 0;
}

void Action_r_pilot_s(ShellApp& app, const Use& use)
{
    const i32 candidate = use.serves.slot;
    const auto pick = std::ranges::find(g_SquadPicks, candidate);
    // An on event for somebody already picked, or an off event for somebody who is not, changes
    // nothing. This is what lets the refusal below turn the switch off again without further
    // effect.
    if (use.event == ozu_Switch::k_SwitchedOn && pick == g_SquadPicks.end()) {
        const auto places = g_SquadPicks.begin() + CountPlaces(app);
        // Takes the lowest free number. The others keep theirs when one leaves: { 2, 5, 7 }
        // without 5 becomes { 2, -1, 7 }, and the next pick gets number 2.
        const auto free = std::find(g_SquadPicks.begin(), places, -1);
        if (free == places) {
            TurnSwitch(app, use.control, false); // there is no room for him
            return;
        }
        *free = candidate;
        ShowNumber(app, use.control, static_cast<i32>(free - g_SquadPicks.begin()) + 1);
        ShowPicksTotal(app);
    } else if (use.event == ozu_Switch::k_SwitchedOff && pick != g_SquadPicks.end()) {
        *pick = -1;
        ShowText(app, use.control, "");
        ShowPicksTotal(app);
    }
}

static IdList MakeSquadPage()
{
    IdList windows;
    // All ids from the first to the last are taken, so the windows of the candidates and of their
    // switches must form one unbroken range.
    for (i32 window = window_id::k_RPilot1; window <= window_id::k_RPilotS10; ++window)
        windows.push_back(window);
    windows.insert(windows.end(),
        { window_id::k_LowAcceptSquad, window_id::k_PilotBio, window_id::k_SquadSelectThreatTotal,
            window_id::k_SquadSelectThreatMax, window_id::k_SqdsThrtpgrMax });
    return windows;
}

// Those who come along already, each with the number of his place. The player himself may have a candidate's name.
static void PickWingmen(ShellApp& app, GameCharacters& characters)
{
    // Switching everybody off first empties g_SquadPicks by way of the events, so the numbers
    // below are given out from 1 in the order of the squad.
    for (i32 row = 0; row < k_Candidates; ++row)
        TurnSwitch(app, control_id::k_RPilotS1_Sw + row, false);
    for (i32 place = 1; place < k_SquadSize; ++place) {
        const ConfigEntry* wingman = characters.GetSquad().At(place);
        // One past the last candidate, which stands for not found: a wingman who is no candidate
        // then turns no switch.
        i32 row = k_Candidates;
        if (wingman != nullptr && wingman->state == EntryState::InUse)
            characters.GetCandidates().FindByName(wingman->name, &row, true);
        if (row < k_Candidates)
            TurnSwitch(app, control_id::k_RPilotS1_Sw + row, true);
    }
    ShowPicksTotal(app);
}

static void FillCandidates(ShellApp& app, GameCharacters& characters)
{
    for (i32 row = 0; row < k_Candidates; ++row) {
        const ConfigEntry* candidate = characters.GetCandidates().At(row);
        ShowPilotSlot(app, k_PilotSlots[static_cast<std::size_t>(k_FirstCandidateSlot + row)], candidate);
        // The pick switch is a window of its own beside the slot, so it has to be disabled
        // separately for those who cannot fly.
        EnableWindow(app, window_id::k_RPilotS1 + row, candidate != nullptr && candidate->state == EntryState::InUse);
    }
}

void Action_low_squad(ShellApp& app)
{
    // A copy, so that the back key can be taken out of it and stays open across the change of
    // page.
    IdList leaving = g_OpenWindows;
    std::erase(leaving, window_id::k_Back);
    ChangePage(app, background::k_Missions, leaving, MakeSquadPage());

    g_PilotSlotMode = 1;
    // Noted before a candidate is selected below, which overwrites the selection. Mode 1 must also
    // be set by then, or the first candidate's biography would not appear.
    if (g_pSelectedPilotSlot != nullptr)
        g_SquadSlotIndex = g_pSelectedPilotSlot->number;
    if (GameCharacters* characters = app.GetData().GetGameCharacters()) {
        FillCandidates(app, *characters);
        PickWingmen(app, *characters);
    }

    // Selecting the first candidate introduces him like a click would; the voice is silenced just
    // for that moment.
    g_bPlayPilotVoice = false;
    SelectPilotSlot(app, k_FirstCandidateSlot);
    g_bPlayPilotVoice = true;
}

// Those who come along take the first places, in the order of their numbers.
static void SeatWingmen(ShellApp& app, GameCharacters& characters)
{
    ConfigEntryArray& squad = characters.GetSquad();
    // Counts apart from the picks, so gaps close: with the picks { 4, -1, 7 }, candidate 4 sits in
    // place 1 and candidate 7 in place 2.
    i32 place = 1;
    for (i32 pick = 0; pick < CountPlaces(app); ++pick) {
        const i32 row = g_SquadPicks[static_cast<std::size_t>(pick)];
        const ConfigEntry* candidate = row >= 0 ? characters.GetCandidates().At(row) : nullptr;
        ConfigEntry* seat = squad.At(place);
        if (candidate == nullptr || seat == nullptr)
            continue;
        *seat = *candidate;
        seat->state = EntryState::InUse;
        ShowPilotSlot(app, k_PilotSlots[static_cast<std::size_t>(place++)], seat);
    }
    // Place is the first empty one at this point. After two wingmen it is 3, so a remembered slot
    // 3 or higher falls back to the player.
    if (g_SquadSlotIndex >= place)
        g_SquadSlotIndex = 0; // his place is empty now
    for (; place < k_SquadSize; ++place) {
        if (ConfigEntry* seat = squad.At(place))
            seat->state = EntryState::Out;
        // Null is passed and not the seat, because an entry in the state Out would be shown as an
        // injured pilot.
        ShowPilotSlot(app, k_PilotSlots[static_cast<std::size_t>(place)], nullptr);
    }
}

void Action_low_accept_squad(ShellApp& app)
{
    if (GameCharacters* characters = app.GetData().GetGameCharacters())
        SeatWingmen(app, *characters);
    ShowSquadTotal(app);
    // The squad is saved after it has been seated and its total shown; historical missions leave
    // the campaign's save untouched.
    if (const auto campaign = GetCampaign(app); campaign && !app.GetFlag(app_flag::k_Historical))
        UpdateSaveGameSquad(*campaign);
    Action_back(app);
}

void FillPilotPopupList(ShellApp& app, i32)
{
    GameCharacters* characters = app.GetData().GetGameCharacters();
    if (characters == nullptr)
        return;
    for (const TxtEntry& entry : characters->GetTable()) {
        // A name in the table whose record is not found still gets its row, but without a picture.
        const PilotRecord* pilot = characters->FindByName(nullptr, entry.key);
        app.GetWindows().AddPopupItem(nullptr, control_id::k_PilotPopuplist_PlPilot, list_item_id::k_PilotLbEntry,
            entry.key.c_str(), pilot != nullptr ? pilot->picture.c_str() : nullptr);
    }
}
