// One pilot, the player's own or a character of the game, and his file (type CHR).
#pragma once

#include "core/base/types.h"

#include <array>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class ByteReader;
class GameFiles;
struct TxtEntry;

// As it stands in pilot files and saved games.
struct PilotStats
{
    i32 difficulty = 1;
    i32 kills = 0;
    i32 killed = 0;
    i32 nfired = 0;
    i32 nhit = 0;
    f32 accuracy = 0;
    i32 sorties = 0;

    bool operator==(const PilotStats&) const = default;
};
static_assert(sizeof(PilotStats) == 28);

inline constexpr i32 k_SquadSize = 5; // the player and four wingmen

enum class MissionSituation : i32 { None = -1, Launch, Simulation, Return };

// One mission that the pilot has flown.
struct PilotHistoryEntry
{
    struct Slot
    {
        std::string pilot;
        std::string chassis; // launch name
        std::string variant; // file name
        i32 suspension = 0;  // missions that he sits out; -1: lost for good

        bool operator==(const Slot&) const = default;
    };

    std::string mission;
    MissionSituation situation = MissionSituation::None;
    i32 npilots = 0;                     // how many slots hold something
    std::array<Slot, k_SquadSize> slots; // the first is the pilot himself

    bool operator==(const PilotHistoryEntry&) const = default;
};

struct PilotRecord
{
    std::string name;
    PilotStats stats;
    std::string sayname; // sound of his name
    std::string picture;
    std::string defaultChassis;
    std::string defaultVariant;
    std::string biography;
    std::vector<PilotHistoryEntry> history; // oldest first

    // Where his saved games are: SAVE\FILE\BRANCH\COUNT.SGM. The counts are the next free numbers.
    u32 savecount = 0;
    u32 branchcount = 0;
    u32 branch = 0;
    std::string lastsave; // path; empty: none yet

    bool operator==(const PilotRecord&) const = default;

    // Into a new record. 0; 1 for a binary image that does not add up, 2 without one or for a format nobody knows.
    i32 LoadPilotImage(std::span<const u8> image);
    std::vector<u8> SavePilotImage() const;

    // His place in the last mission from which he came home with this pilot, null without one. Out: whether he still
    // sits out for it.
    const PilotHistoryEntry::Slot* FindReturnEntry(std::string_view wingman, bool* out) const;

private:
    void ParseText(std::string_view text);
    void ParseBiography(std::string_view& text);
    void ParseHistoryEntry(std::string_view& text, PilotHistoryEntry& entry);
    void ParseBinary(ByteReader& reader);
};

// The records in memory. They keep their addresses.
class PilotList
{
public:
    PilotRecord* FindByName(std::string_view name) const; // null when there is none
    PilotRecord* Add(std::unique_ptr<PilotRecord> pilot);
    // Reads the file that a table lists for him. Null when that can't be read.
    PilotRecord* Read(GameFiles& files, const TxtEntry& listed);
    void Remove(const PilotRecord* pilot);
    void RemoveNamesakes(const PilotRecord& pilot); // all but himself
    void DeleteAll() { m_pilots.clear(); }

    u32 GetCount() const { return static_cast<u32>(m_pilots.size()); }
    auto begin() const { return m_pilots.begin(); }
    auto end() const { return m_pilots.end(); }

private:
    std::vector<std::unique_ptr<PilotRecord>> m_pilots;
};
