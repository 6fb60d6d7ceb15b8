/*
 * Loads a saved game and puts the campaign's vehicles, candidates, squad and pilot statistics
 * back. The file and its mission are checked before the shared save record is replaced. Vehicles
 * come back next, because the entries filled after them refer to the same database. A save made
 * before a mission restores its lists as they were; any other kind sets up the squad for the
 * mission that follows from the outcome. The player's slot is filled last, after the squad has its
 * size.
 */
#include "core/base/result.h"
#include "core/base/text.h"
#include "gamedata/game_characters.h"
#include "gamedata/gear_database.h"
#include "gamedata/mission_database.h"
#include "gamedata/pilot_roster.h"
#include "gamedata/saved_game.h"
#include "gamedata/scrambled_file.h"

#include <algorithm>

namespace {

// Puts the squad and its candidates back together from a save.
class SquadLoader
{
public:
    SquadLoader(const Campaign& campaign, const SaveGameRecord& record)
        : m_table(campaign.characters.GetTable())
        , m_squad(campaign.characters.GetSquad())
        , m_candidates(campaign.characters.GetCandidates())
        , m_gears(campaign.gears)
        , m_record(record)
    { }

    void RestoreCandidates();
    void RestoreSquadSlots();
    void RebuildCandidatesForMission(const MissionRecord& mission);
    void RebuildSquadForMission(const MissionRecord& mission);

private:
    // Nobody stands at a position that a damaged save made up.
    bool Exists(i32 position) const { return position < k_SavedCharacters && m_table.At(position) != nullptr; }
    // 0 is fit, above 0 is out, below 0 is lost. The position is not checked here, so Exists has
    // to be asked first.
    i32 GetStatus(i32 position) const { return m_record.characters[position].status; }
    void Fill(ConfigEntry& entry, i32 position);
    void AddCandidate(const MissionRecord& mission, i32 position);

    const TxtTable& m_table;
    ConfigEntryArray& m_squad;
    ConfigEntryArray& m_candidates;
    GearDatabase& m_gears;
    const SaveGameRecord& m_record;
    // Counts on across both passes of RebuildCandidatesForMission, so a loader serves for one
    // rebuild.
    i32 m_filled = 0; // candidates
};

void SquadLoader::Fill(ConfigEntry& entry, i32 position)
{
    entry.name = m_table.At(position)->key;
    entry.state = GetStatus(position) == 0 ? EntryState::InUse : EntryState::Out;
    SetGear(entry, m_record.characters[position].gear, m_gears);
}

void SquadLoader::RestoreCandidates()
{
    // Lost characters are counted too, so the list can be longer than what gets filled below.
    const auto count = std::ranges::count_if(m_record.candidates, [&](i32 position) { return Exists(position); });
    if (count == 0)
        return;
    m_candidates.Resize(static_cast<u32>(count));
    i32 filled = 0;
    for (const i32 position : m_record.candidates) {
        // The index moves on only when an entry is filled, so lost characters leave no gap between
        // the others.
        if (Exists(position) && GetStatus(position) >= 0)
            Fill(*m_candidates.At(filled++), position);
    }
}

void SquadLoader::RestoreSquadSlots()
{
    m_squad.Resize(k_SquadSize);
    // Slot 0 is left for the player. With squad positions 4, 7 and 9, of which 7 is lost, 4 goes
    // to slot 1 and 9 to slot 2.
    i32 slot = 1;
    for (const i32 position : m_record.squad) {
        if (Exists(position) && GetStatus(position) >= 0)
            Fill(*m_squad.At(slot++), position);
    }
}

void SquadLoader::AddCandidate(const MissionRecord& mission, i32 position)
{
    // Exists comes first, as the name and the status below are read without a check. A full list
    // takes no more.
    if (!Exists(position) || m_filled == static_cast<i32>(m_candidates.GetCount()))
        return;
    const std::string& name = m_table.At(position)->key;
    const bool lost = GetStatus(position) < 0;
    // The search by name keeps out those whom the squad pass has already added.
    if (!lost && mission.IsCharacterAllowed(name) && m_candidates.FindByName(name, nullptr, false) == nullptr)
        Fill(*m_candidates.At(m_filled++), position);
}

void SquadLoader::RebuildCandidatesForMission(const MissionRecord& mission)
{
    // The saved count is capped, so that a damaged one does not lead past the saved characters.
    const u32 saved = std::min<u32>(m_record.characterCount, k_SavedCharacters);
    const u32 count = mission.everyCharacterAllowed ? saved : static_cast<u32>(mission.allowedCharacters.size());
    if (count == 0)
        return;
    m_candidates.Resize(count);
    // The squad goes first and so gets its places before the list is full. With three places and
    // two allowed squad members, one is left for the others.
    for (const i32 position : m_record.squad)
        AddCandidate(mission, position);
    for (u32 position = 0; position < saved; ++position)
        AddCandidate(mission, static_cast<i32>(position));
}

// Needs the rebuilt candidates, since it copies its entries from them. Only characters with status
// 0 come along, not those who are out.
void SquadLoader::RebuildSquadForMission(const MissionRecord& mission)
{
    m_squad.Resize(k_SquadSize);
    // The limit includes the player: 3 leaves slots 1 and 2, while 1 or less leaves none.
    const i32 limit = std::min(mission.squadLimit, k_SquadSize);
    i32 slot = 1;
    for (const i32 position : m_record.squad) {
        const bool fit = Exists(position) && GetStatus(position) == 0;
        const ConfigEntry* candidate
            = fit ? m_candidates.FindByName(m_table.At(position)->key, nullptr, true) : nullptr;
        if (candidate != nullptr && slot < limit)
            *m_squad.At(slot++) = *candidate;
    }
}

void LoadSquadForNextMission(const Campaign& campaign, const SaveGameRecord& record, const MissionRecord& flown)
{
    // Outcomes other than 0 and 1 all use the third result text.
    const i32 outcome = record.outcome == 0 || record.outcome == 1 ? record.outcome : 2;
    // The result text is the name of the next mission. It is looked up without being selected, so
    // the flown one stays current.
    const MissionRecord* next = campaign.missions.FindMission(flown.GetResultText(outcome));
    if (next == nullptr) {
        campaign.characters.GetSquad().Resize(k_SquadSize); // the campaign is over
        return;
    }
    SquadLoader loader(campaign, record);
    loader.RebuildCandidatesForMission(*next);
    loader.RebuildSquadForMission(*next);
}

void RestorePlayerSlot(const Campaign& campaign, const SaveGameRecord& record)
{
    // Both the squad's first slot and the current pilot must exist. Each way through LoadGame
    // resizes the squad before this, and the pilot is checked at its start.
    ConfigEntry& player = *campaign.characters.GetSquad().At(0);
    player.name = campaign.roster.GetCurrent()->name;
    player.state = EntryState::InUse;
    SetGear(player, record.playerGear, campaign.gears);
}

} // namespace

i32 LoadGame(const Campaign& campaign, std::string_view path, u32* kind)
{
    PilotRecord* pilot = campaign.roster.GetCurrent();
    // Read into a local copy, so a failed load leaves the shared record alone.
    SaveGameRecord record;
    if (pilot == nullptr || !ReadRecordFile(path, &record))
        return result::k_Failed;

    const std::string missionName = GetField(record.mission);
    // Asked before selecting, because SelectMission changes the current name even when the
    // mission's file cannot be read.
    if (campaign.missions.FindMission(missionName) == nullptr)
        return mission_result::k_NotRead;

    const MissionRecord& mission = *campaign.missions.SelectMission(missionName);
    g_SaveRecord = record;
    if (kind != nullptr)
        *kind = record.kind;
    // Characters can share a vehicle with the player. His goes last, so that it is as he left it.
    for (const SavedCharacterEntry& character : record.characters)
        RestoreGear(campaign.gears, character.gear);
    // Comes before the squad is filled, so that SetGear meets the restored vehicles.
    RestoreGear(campaign.gears, record.playerGear);

    if (record.kind == k_SavedBeforeMission) {
        SquadLoader loader(campaign, record);
        loader.RestoreCandidates();
        loader.RestoreSquadSlots();
    } else {
        LoadSquadForNextMission(campaign, record, mission);
    }
    RestorePlayerSlot(campaign, record);
    pilot->stats = record.stats;
    return result::k_Ok;
}
