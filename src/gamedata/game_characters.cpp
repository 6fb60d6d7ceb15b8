/*
 * Loads the table of game characters, reads their records on demand and works out who can fly a
 * mission and in what. BuildSquad fills the candidates first and then copies the foremost into the
 * squad, so their order decides who gets a place. The table has to be loaded before that, since it
 * supplies the names when a mission allows everybody and leads FindByName to the records.
 */
#include "gamedata/game_characters.h"

#include "gamedata/game_files.h"
#include "gamedata/gear_database.h"
#include "gamedata/gear_record.h"
#include "gamedata/mission_record.h"

#include <algorithm>

i32 GameCharacters::LoadGameCharacters(std::string_view name)
{
    if (name.empty())
        return k_NoName;
    const auto file = m_files.Read(name, "TXT");
    if (!file)
        return k_NoTable;
    return m_table.LoadTxtTable(*file) == 0 ? k_Ok : k_Unreadable;
}

PilotRecord* GameCharacters::FindByName(i32* error, std::string_view name)
{
    i32 ignored = 0;
    // Binding to a local when no error is wanted spares the later steps a null check.
    i32& result = error != nullptr ? *error : ignored;
    result = name.empty() ? k_NoCharacterName : k_Ok;
    if (result != k_Ok)
        return nullptr;
    // Characters already read are answered from the list; only others go through the table and the
    // files.
    if (PilotRecord* character = m_characters.FindByName(name))
        return character;
    const TxtEntry* entry = m_table.FindTxtEntry(name);
    if (entry == nullptr) {
        result = k_NotListed;
        return nullptr;
    }
    PilotRecord* character = m_characters.Read(m_files, *entry);
    if (character == nullptr)
        result = k_Unreadable;
    return character;
}

i32 GameCharacters::BuildSquad(
    const MissionRecord& mission, const PilotRecord* player, GearDatabase& gears, bool pastMission)
{
    const i32 count = BuildCandidates(mission, player, gears, pastMission);
    FillSquad(mission);
    return count;
}

namespace {

// Points into the inventory and owns nothing. Either pointer may be null, and the variant can be
// missing while the chassis is known.
struct Vehicle
{
    const ChassisEntry* chassis = nullptr;
    const VariantRecord* variant = nullptr;
};

// What he flew when he came home last.
Vehicle FindFlownVehicle(const GearInventory& inventory, const PilotHistoryEntry::Slot& slot)
{
    const ChassisEntry* chassis = inventory.FindChassisByLaunchName(slot.chassis);
    return { chassis, chassis != nullptr ? chassis->FindVariantByFileName(slot.variant) : nullptr };
}

Vehicle GetFirstVehicle(const ChassisEntry& chassis)
{
    return { &chassis, chassis.variants.empty() ? nullptr : &chassis.variants.front() };
}

// His own or, as far as he has none, the first one.
Vehicle FindDefaultVehicle(const GearInventory& inventory, const PilotRecord* character)
{
    const ChassisEntry* chassis = nullptr;
    // A default chassis that is named but not in the inventory gives an empty vehicle, not the
    // first chassis.
    if (character != nullptr && !character->defaultChassis.empty())
        chassis = inventory.FindChassis(character->defaultChassis);
    else if (!inventory.GetChassis().empty())
        chassis = &inventory.GetChassis().front();

    if (chassis == nullptr)
        return {};
    if (character == nullptr || character->defaultVariant.empty())
        return GetFirstVehicle(*chassis);
    // The variant may be null here: an unknown name does not fall back to the first variant.
    return { chassis, chassis->FindVariant(character->defaultVariant) };
}

// The first chassis of the inventory did not exist in past missions.
Vehicle ReplaceByPastVehicle(const GearInventory& inventory, const Vehicle& vehicle)
{
    constexpr std::size_t k_PastMissionChassis[]
        = { 9, 45, 34, 38, 65, 62 }; // by position, as the chassis they replace
    const auto& all = inventory.GetChassis();
    // Numbers count from 1: number 2 is position 1 and is replaced by the chassis at index 45,
    // provided the inventory has at least 46. A missing chassis gets a position past the end and
    // comes back unchanged.
    const std::size_t position = vehicle.chassis != nullptr ? vehicle.chassis->number - 1 : all.size();
    if (position >= std::size(k_PastMissionChassis) || k_PastMissionChassis[position] >= all.size())
        return vehicle;
    const Vehicle past = GetFirstVehicle(all[k_PastMissionChassis[position]]);
    return past.variant != nullptr ? past : vehicle;
}

std::vector<std::string> GetCharactersFor(const MissionRecord& mission, const TxtTable& table)
{
    std::vector<std::string> names;
    if (mission.everyCharacterAllowed) {
        for (const TxtEntry& entry : table)
            names.push_back(entry.key);
    } else {
        for (const MissionCharacter& character : mission.allowedCharacters)
            names.push_back(character.name);
    }
    return names;
}

// Whether somebody who flew the player's last mission flies the next one too. A mission can insist on the wounded, not
// on the lost.
bool CanFlyAgain(const MissionRecord& mission, const PilotHistoryEntry::Slot& slot)
{
    bool mustFly = false;
    // IsCharacterAllowed comes first because it is handed mustFly, which the last test reads. A
    // suspension of 2 passes only with mustFly, 0 passes without it, and -1 never does.
    return mission.IsCharacterAllowed(slot.pilot, &mustFly) && slot.suspension != -1
        && (slot.suspension < 1 || mustFly);
}

} // namespace

i32 GameCharacters::BuildCandidates(
    const MissionRecord& mission, const PilotRecord* player, GearDatabase& gears, bool pastMission)
{
    const std::vector<std::string> names = GetCharactersFor(mission, m_table);
    // One row for each name is the upper limit; add drops whatever would go beyond it.
    m_candidates.Resize(static_cast<u32>(names.size()));
    i32 count = 0;
    const auto add = [&](std::string_view name, const Vehicle& vehicle) {
        if (count == static_cast<i32>(m_candidates.GetCount()))
            return;
        ConfigEntry& entry = *m_candidates.At(count++);
        entry.name = name;
        entry.state = EntryState::InUse;
        if (vehicle.chassis != nullptr)
            SetVehicle(entry, *vehicle.chassis, vehicle.variant, gears);
    };
    const GearInventory& inventory = gears.gearInventory;

    // Who flew last comes first, in the vehicle that he flew.
    if (player != nullptr && !player->history.empty()) {
        const PilotHistoryEntry& last = player->history.back();
        // Slot 0 is passed over, just as row 0 of the squad is kept for the player.
        for (i32 i = 1; i < last.npilots; ++i) {
            const PilotHistoryEntry::Slot& slot = last.slots[static_cast<std::size_t>(i)];
            if (CanFlyAgain(mission, slot))
                add(slot.pilot, FindFlownVehicle(inventory, slot));
        }
    }

    for (const std::string& name : names) {
        // Passes over those added from the last mission, and names that occur twice.
        if (m_candidates.FindByName(name, nullptr, true) != nullptr)
            continue;
        bool out = false;
        const PilotHistoryEntry::Slot* flown = player != nullptr ? player->FindReturnEntry(name, &out) : nullptr;
        // A return entry that is out or has suspension -1 bars the character; with no entry at all
        // he stays eligible and gets his default vehicle.
        if (flown != nullptr && (out || flown->suspension == -1))
            continue;
        // May be null when the record cannot be had. The character is still added, and without a
        // flown vehicle he gets the first chassis.
        const PilotRecord* character = FindByName(nullptr, name);
        Vehicle vehicle
            = flown != nullptr ? FindFlownVehicle(inventory, *flown) : FindDefaultVehicle(inventory, character);
        if (pastMission)
            vehicle = ReplaceByPastVehicle(inventory, vehicle);
        add(name, vehicle);
    }
    return count;
}

void GameCharacters::FillSquad(const MissionRecord& mission)
{
    // At least row 0 exists, whatever the mission says. With a limit of 3, candidates 0 and 1 go
    // to rows 1 and 2; rows without a candidate stay unused.
    m_squad.Resize(static_cast<u32>(std::clamp(mission.squadLimit, 1, k_SquadSize)));
    for (i32 i = 1; i < static_cast<i32>(m_squad.GetCount()); ++i) {
        if (const ConfigEntry* candidate = m_candidates.At(i - 1))
            *m_squad.At(i) = *candidate;
    }
}
