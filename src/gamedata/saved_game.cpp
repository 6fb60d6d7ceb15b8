#include "gamedata/saved_game.h"

#include "core/base/result.h"
#include "core/base/run_reset.h"
#include "core/base/text.h"
#include "gamedata/game_characters.h"
#include "gamedata/game_files.h"
#include "gamedata/gear_database.h"
#include "gamedata/mission_database.h"
#include "gamedata/pilot_roster.h"
#include "gamedata/scrambled_file.h"
#include "kx3shell.h"
#include "platform/platform.h"

#include <algorithm>
#include <charconv>

SaveGameRecord g_SaveRecord {};
static const RunReset k_Reset { [] { g_SaveRecord = {}; } };

bool ReadSaveRecord(std::string_view path)
{
    return ReadRecordFile(path, &g_SaveRecord);
}

bool IsSavePath(std::string_view path)
{
    if (!StartsWithNoCase(path, "SAVE\\"))
        return false;
    std::size_t end = 0;
    for (std::size_t start = 0; end != path.npos; start = end + 1) {
        end = path.find('\\', start);
        if (!IsPlainFileName(path.substr(start, end - start)))
            return false;
    }
    return true;
}

u32 CountBranches(const PilotRecord& pilot)
{
    // Each branch began with a save, which was counted, too, unless the program was killed just then.
    constexpr u64 k_Most = 65536, k_NotCounted = 100;
    return static_cast<u32>(std::min({ u64 { pilot.branchcount }, pilot.savecount + k_NotCounted, k_Most }));
}

namespace {

bool ReadLastSave(const PilotRecord& pilot, SaveGameRecord* record)
{
    return IsSavePath(pilot.lastsave) && ReadRecordFile(pilot.lastsave, record);
}

// A pilot's file names the folder of his saves. His counters can be older than they are: the program may have been
// killed before it wrote them.
u32 TakeBranch(PilotRecord& pilot, const std::string& folder)
{
    pilot.branchcount = CountBranches(pilot);
    return TakeFreeNumber(&pilot.branchcount,
        [&](const std::string& name) { return plat::Current().GetFiles().List(folder + name, "*").empty(); });
}

std::string TakeSavePath(PilotRecord& pilot, const std::string& folder)
{
    const std::string branch = folder + FormatFileNumber(pilot.branch) + '\\';
    const auto isFree
        = [&](const std::string& name) { return !plat::Current().GetFiles().Exists(branch + name + ".SGM"); };
    return branch + FormatFileNumber(TakeFreeNumber(&pilot.savecount, isFree)) + ".SGM";
}

// A save is continued in the branch that it lies in, which need not be the one that was played last.
u32 GetBranchOfLastSave(const PilotRecord& pilot, const std::string& folder)
{
    u32 branch = pilot.branch;
    if (StartsWithNoCase(pilot.lastsave, folder)) {
        const char* end = pilot.lastsave.data() + pilot.lastsave.size();
        std::from_chars(pilot.lastsave.data() + folder.size(), end, branch, 16);
    }
    return branch;
}

// What somebody flies who has no other vehicle: his own, the first variant of his chassis, or the first of all.
GearRecord RecordDefaultGear(GearDatabase& gears, const PilotRecord* pilot)
{
    const GearInventory& inventory = gears.gearInventory;
    const ChassisEntry* chassis = pilot != nullptr ? inventory.FindChassis(pilot->defaultChassis) : nullptr;
    if (chassis == nullptr && !inventory.GetChassis().empty())
        chassis = &inventory.GetChassis().front();
    if (chassis == nullptr)
        return {};

    auto gear = pilot != nullptr ? RecordGear(gears, chassis->name, pilot->defaultVariant) : std::nullopt;
    if (!gear && !chassis->variants.empty())
        gear = RecordGear(gears, chassis->name, chassis->variants.front().name);
    return gear.value_or(GearRecord {});
}

void RecordPlayerGear(const Campaign& campaign, SaveGameRecord& record)
{
    const ConfigEntry* player = campaign.characters.GetSquad().At(0);
    if (player == nullptr || player->state != EntryState::InUse)
        return;
    if (const auto gear = RecordGear(campaign.gears, player->chassisName, player->variantName))
        record.playerGear = *gear;
}

void RecordMissionName(const Campaign& campaign, SaveGameRecord& record)
{
    if (!campaign.missions.GetCurrentName().empty())
        SetField(record.mission, campaign.missions.GetCurrentName());
}

SaveGameRecord BeginRecord(const Campaign& campaign, const PilotRecord& pilot)
{
    SaveGameRecord record {};
    std::ranges::fill(record.squad, -1);
    std::ranges::fill(record.candidates, -1);
    RecordMissionName(campaign, record);
    record.playerGear = RecordDefaultGear(campaign.gears, &pilot);
    RecordPlayerGear(campaign, record);

    const TxtTable& table = campaign.characters.GetTable();
    record.characterCount = table.GetCount();
    for (i32 i = 0; i < k_SavedCharacters && table.At(i) != nullptr; ++i) {
        const PilotRecord* character = campaign.characters.FindByName(nullptr, table.At(i)->key);
        record.characters[i].gear = RecordDefaultGear(campaign.gears, character);
    }
    return record;
}

// Of the character in a row, -1 for a row that is not in use. The record has no room for more characters.
i32 GetPosition(const TxtTable& table, const ConfigEntry* entry)
{
    const i32 position = entry != nullptr && entry->state == EntryState::InUse ? table.IndexOf(entry->name) : -1;
    return position < k_SavedCharacters ? position : -1;
}

// Who comes along, and with what.
void RecordSquad(const Campaign& campaign, SaveGameRecord& record)
{
    for (i32 i = 0; i < static_cast<i32>(std::size(record.squad)); ++i) {
        const ConfigEntry* wingman = campaign.characters.GetSquad().At(i + 1);
        record.squad[i] = GetPosition(campaign.characters.GetTable(), wingman);
        if (record.squad[i] == -1)
            continue;
        if (const auto gear = RecordGear(campaign.gears, wingman->chassisName, wingman->variantName))
            record.characters[record.squad[i]].gear = *gear;
    }
}

void RecordBeforeMission(const Campaign& campaign, const PilotRecord& pilot, SaveGameRecord& record)
{
    GameCharacters& characters = campaign.characters;
    record.outcome = -1;
    record.stats = pilot.stats;
    RecordMissionName(campaign, record);
    RecordPlayerGear(campaign, record);
    RecordSquad(campaign, record);
    for (i32 i = 0; i < k_SavedCharacters; ++i)
        record.candidates[i] = GetPosition(characters.GetTable(), characters.GetCandidates().At(i));
}

void RecordAfterMission(const Campaign& campaign, const PilotRecord& pilot, SaveGameRecord& record)
{
    const ShellBlock& results = campaign.results;
    record.outcome = results.missionResult;
    record.stats = pilot.stats;
    const MissionRecord* mission = campaign.missions.FindMission(GetField(results.missionName));
    const i32 suspension = mission != nullptr ? std::max(mission->suspensionPeriod, 0) : 1;

    for (std::size_t slot = 1; slot < std::size(results.squadCharacters); ++slot) {
        const i32 position = results.squadCharacters[slot];
        if (position < 0 || position >= k_SavedCharacters)
            continue;
        if (results.squadStatus[slot] == -1)
            record.characters[position].status = -1;
        else if (results.squadStatus[slot] == 1)
            record.characters[position].status = suspension;
    }
}

// Those who were wounded have sat out one more mission.
void CountDownSuspensions(SaveGameRecord& record)
{
    for (SavedCharacterEntry& character : record.characters)
        character.status -= character.status > 0 ? 1 : 0;
}

// The record first: a pilot never names a save that is not there.
i32 WriteSave(const Campaign& campaign, PilotRecord pilot, const SaveGameRecord& record)
{
    plat::Current().GetFiles().MakeFolders(GetFolder(pilot.lastsave));
    const bool written = WriteRecordFile(pilot.lastsave, record)
        && campaign.roster.SavePilotAs(std::move(pilot), true) == PilotRoster::k_Ok;
    return written ? result::k_Ok : result::k_Failed;
}

} // namespace

i32 SaveGame(const Campaign& campaign, u32 kind, bool newBranch)
{
    const PilotRecord* current = campaign.roster.GetCurrent();
    if (current == nullptr)
        return result::k_Failed;
    const std::string pilotFile = campaign.roster.GetFileName(current->name);
    if (!IsPlainFileName(pilotFile))
        return result::k_Failed;

    // The pilot takes over what changes here once it is on disk.
    PilotRecord pilot = *current;
    SaveGameRecord record;
    const bool continued = ReadLastSave(pilot, &record);
    if (!continued)
        record = BeginRecord(campaign, pilot);

    const u32 lastKind = record.kind;
    const bool inPlace = continued && !newBranch && kind == lastKind && GetField(record.path) == pilot.lastsave;
    if (!inPlace) {
        const std::string folder = "SAVE\\" + pilotFile + '\\';
        pilot.branch = newBranch || !continued ? TakeBranch(pilot, folder) : GetBranchOfLastSave(pilot, folder);
        pilot.lastsave = TakeSavePath(pilot, folder);
        if (pilot.lastsave.size() >= sizeof(record.path))
            return result::k_Failed;
        if (!newBranch)
            SetField(record.previousSave, GetField(record.path));
        SetField(record.path, pilot.lastsave);
    }
    record.kind = kind;

    // A new branch begins with what the last save holds. Where there is none, with what the game holds now.
    const bool copied = newBranch && continued;
    if (!copied && kind != k_SavedAfterMission) {
        if (continued && lastKind == k_SavedAfterMission)
            CountDownSuspensions(record);
        RecordBeforeMission(campaign, pilot, record);
    } else if (!copied && !inPlace) {
        RecordAfterMission(campaign, pilot, record);
    }
    g_SaveRecord = record;
    return WriteSave(campaign, std::move(pilot), record);
}

// Changes the last save where it lies. One that was made after a mission stays as it is, and a new one follows it.
template <class Change> static i32 UpdateLastSave(const Campaign& campaign, Change change)
{
    const PilotRecord* pilot = campaign.roster.GetCurrent();
    if (pilot == nullptr)
        return result::k_Failed;
    SaveGameRecord record;
    if (!ReadLastSave(*pilot, &record) || record.kind == k_SavedAfterMission)
        return SaveGame(campaign, k_SavedBeforeMission, false);
    change(record);
    g_SaveRecord = record;
    return WriteRecordFile(pilot->lastsave, record) ? result::k_Ok : result::k_Failed;
}

i32 UpdateSaveGame(const Campaign& campaign, i32 slot, const GearVariant& variant)
{
    return UpdateLastSave(campaign, [&](SaveGameRecord& record) {
        const ChassisEntry* chassis = campaign.gears.gearInventory.FindChassis(variant.chassisName);
        const GearRecord gear = WriteGearRecord(variant, chassis != nullptr ? chassis->number : 0);
        if (slot == 0)
            record.playerGear = gear;
        if (slot < 1 || slot > 3)
            return;
        const i32 position = record.squad[slot - 1];
        if (position >= 0 && position < k_SavedCharacters)
            record.characters[position].gear = gear;
    });
}

i32 UpdateSaveGameSquad(const Campaign& campaign)
{
    return UpdateLastSave(campaign, [&](SaveGameRecord& record) { RecordSquad(campaign, record); });
}
