/*
 * Turns a pilot's file into a PilotRecord and back, and keeps the loaded records in a list. An
 * image comes in through LoadPilotImage, which hands a text to ParseText and a binary image to
 * ParseBinary. SavePilotImage writes the binary format alone, so its order of fields and that of
 * ParseBinary must change together. The text parsers share one string view by reference, so that
 * one goes on where the other stopped. PilotList owns the records, and its Read adds one after the
 * file has loaded without an error.
 */
#include "gamedata/pilot_record.h"

#include "core/base/byte_reader.h"
#include "core/base/byte_writer.h"
#include "core/base/envelope.h"
#include "core/base/text.h"
#include "gamedata/data_image.h"
#include "gamedata/game_files.h"
#include "gamedata/keywords.h"
#include "gamedata/text_values.h"
#include "gamedata/txt_table.h"

#include <algorithm>

namespace {

// Starts at 3 because the braces have the numbers below it and zero ends the parse loops.
// k_Launch, k_Simulation and k_Return must stay together in the order of MissionSituation, since
// ReadSituation works with their distance.
enum Token : i32 {
    k_Name = 3,
    k_Difficulty,
    k_Kills,
    k_Killed,
    k_Fired,
    k_Hit,
    k_Accuracy,
    k_Sorties,
    k_Biography,
    k_Picture,
    k_SayName,
    k_SaveCount,
    k_BranchCount,
    k_Branch,
    k_LastSave,
    k_History,
    k_Mission,
    k_Situation,
    k_Launch,
    k_Simulation,
    k_Return,
    k_PilotCount,
    k_Pilots,
    k_Chassis,
    k_Variant,
    k_Suspension,
    k_DefaultGear,
};

constexpr KeywordEntry k_PilotKeywords[] = {
    { "}", keyword::k_Close },
    { "{", keyword::k_Open },
    { "name", k_Name },
    { "difficulty", k_Difficulty },
    { "kills", k_Kills },
    { "killed", k_Killed },
    { "nfired", k_Fired },
    { "nhit", k_Hit },
    { "accuracy", k_Accuracy },
    { "sorties", k_Sorties },
    { "biography", k_Biography },
    { "picture", k_Picture },
    { "sayname", k_SayName },
    { "savecount", k_SaveCount },
    { "branchcount", k_BranchCount },
    { "branch", k_Branch },
    { "lastsave", k_LastSave },
    { "history", k_History },
    { "mission", k_Mission },
    { "msnsituation", k_Situation },
    { "launch", k_Launch },
    { "sim", k_Simulation },
    { "return", k_Return },
    { "npilots", k_PilotCount },
    { "pilots", k_Pilots },
    { "chassis", k_Chassis },
    { "variant", k_Variant },
    { "suspension", k_Suspension },
    { "dfltgear", k_DefaultGear },
};

u32 ReadCounter(std::string_view& text)
{
    return static_cast<u32>(ParseInt(ReadTextValue(text)));
}

// The distance from k_Launch is the enum value: k_Return lies 2 behind it, which is
// MissionSituation::Return. Any other keyword leaves the situation that was carried over from the
// block before.
void ReadSituation(std::string_view& text, MissionSituation* situation)
{
    const i32 token = NextKeyword(k_PilotKeywords, text);
    if (token >= k_Launch && token <= k_Return)
        *situation = static_cast<MissionSituation>(token - k_Launch);
}

using Slot = PilotHistoryEntry::Slot;

// Takes as many texts as npilots says, so the count has to stand before the lists in a block or
// come from an earlier block.
void ReadSlotTexts(std::string_view& text, PilotHistoryEntry& entry, std::string Slot::*field)
{
    for (i32 i = 0; i < entry.npilots; ++i)
        entry.slots[static_cast<std::size_t>(i)].*field = ReadTextValue(text);
}

} // namespace

// Both parsers append to the history without clearing it, and a text leaves alone the fields that
// it does not mention. A used record would end up as a mixture of two pilots.
i32 PilotRecord::LoadPilotImage(std::span<const u8> image)
{
    return ReadImage(
        image, [this](std::string_view text) { ParseText(text); }, [this](ByteReader& reader) { ParseBinary(reader); });
}

void PilotRecord::ParseText(std::string_view text)
{
    text.remove_suffix(text.empty() ? 0 : 1); // a line end
    PilotHistoryEntry entry;                  // a block says only what differs from the one before it
    for (;;) {
        // clang-format off
        switch (NextKeyword(k_PilotKeywords, text)) {
        // A closing brace that belongs to no block ends the reading just as the end of the text
        // does; what follows it is ignored.
        case keyword::k_End:
        case keyword::k_Close: return;
        case k_Name: name = ReadTextValue(text); break;
        case k_Picture: picture = ReadTextValue(text); break;
        case k_SayName: sayname = ReadTextValue(text); break;
        case k_LastSave: lastsave = ReadTextValue(text); break;
        case k_Difficulty: ReadInt(text, &stats.difficulty); break;
        case k_Kills: ReadInt(text, &stats.kills); break;
        case k_Killed: ReadInt(text, &stats.killed); break;
        case k_Fired: ReadInt(text, &stats.nfired); break;
        case k_Hit: ReadInt(text, &stats.nhit); break;
        case k_Sorties: ReadInt(text, &stats.sorties); break;
        case k_Accuracy: ReadFloat(text, &stats.accuracy); break;
        case k_SaveCount: savecount = ReadCounter(text); break;
        case k_BranchCount: branchcount = ReadCounter(text); break;
        case k_Branch: branch = ReadCounter(text); break;
        case k_Biography: ParseBiography(text); break;
        case k_History: ParseHistoryEntry(text, entry); break;
        case k_DefaultGear:
            defaultChassis = ReadTextValue(text);
            defaultVariant = ReadTextValue(text);
            break;
        }
        // clang-format on
    }
}

void PilotRecord::ParseBiography(std::string_view& text)
{
    // The biography is the text right behind an opening brace. Should another brace open in the
    // block, the later text replaces it.
    while (const i32 token = NextInBlock(k_PilotKeywords, text)) {
        if (token == keyword::k_Open)
            biography = ReadTextValue(text);
    }
}

// Reads a block on top of what the previous one left in the entry, then adds a copy to the
// history. If the first block names three pilots and the second gives just a mission, the second
// keeps the three with their chassis and variants, but has suspensions of zero.
void PilotRecord::ParseHistoryEntry(std::string_view& text, PilotHistoryEntry& entry)
{
    while (const i32 token = NextInBlock(k_PilotKeywords, text)) {
        // Only what stands last in its block counts.
        for (Slot& slot : entry.slots)
            slot.suspension = 0;

        switch (token) {
        case k_Mission: entry.mission = ReadTextValue(text); break;
        case k_Situation: ReadSituation(text, &entry.situation); break;
        case k_PilotCount:
            ReadInt(text, &entry.npilots);
            // The loops over the slots rely on 0 to 5, whatever the file says: a 9 becomes 5, a
            // negative number 0.
            entry.npilots = std::clamp(entry.npilots, 0, k_SquadSize);
            break;
        case k_Pilots: ReadSlotTexts(text, entry, &Slot::pilot); break;
        case k_Chassis: ReadSlotTexts(text, entry, &Slot::chassis); break;
        case k_Variant: ReadSlotTexts(text, entry, &Slot::variant); break;
        case k_Suspension:
            for (i32 i = 0; i < entry.npilots; ++i)
                ReadInt(text, &entry.slots[static_cast<std::size_t>(i)].suspension);
            break;
        }
    }
    history.push_back(entry);
}

// Mirrors WriteHistoryEntry: the names run from the last slot to the first, the suspensions from
// the first to the last. Turning one of the two loops round would give the values to the wrong
// pilots.
static PilotHistoryEntry ReadHistoryEntry(ByteReader& reader)
{
    PilotHistoryEntry entry;
    entry.mission = reader.ReadString();
    entry.situation = static_cast<MissionSituation>(reader.ReadI32());
    constexpr std::size_t k_SmallestSlot = 4 * sizeof(u32); // three texts and a number
    // A count above five is not refused, because all its slots have to be read for the next entry
    // to begin at the right place.
    const u32 count = reader.ReadCount(k_SmallestSlot, 0xFFFFFFFF);
    entry.npilots = static_cast<i32>(std::min<u32>(count, k_SquadSize));
    // Takes the slots past the fifth, which are then dropped. With a count of 7, slots 6 and 5
    // land here and 4 to 0 in the entry.
    Slot surplus;
    const auto slotAt = [&](u32 i) -> Slot& { return i < k_SquadSize ? entry.slots[i] : surplus; };
    // Tests before it counts down, so the body sees count - 1 to 0, and the unsigned index never
    // wraps inside it.
    for (u32 i = count; i-- > 0;) {
        slotAt(i).pilot = reader.ReadString();
        slotAt(i).chassis = reader.ReadString();
        slotAt(i).variant = reader.ReadString();
    }
    for (u32 i = 0; i < count; ++i)
        slotAt(i).suspension = reader.ReadI32();
    return entry;
}

void PilotRecord::ParseBinary(ByteReader& reader)
{
    name = reader.ReadString();
    // Taken over as 28 raw bytes, so a change to PilotStats changes the file format.
    stats = reader.Read<PilotStats>();
    for (std::string* text : { &sayname, &picture, &defaultChassis, &defaultVariant, &biography })
        *text = reader.ReadString();
    savecount = reader.ReadU32();
    branchcount = reader.ReadU32();
    branch = reader.ReadU32();
    lastsave = reader.ReadString();
    // A damaged count could run into billions; a failed reader ends the loop, though the entry
    // that was cut short is still added.
    for (u32 count = reader.ReadU32(); count > 0 && !reader.HasFailed(); --count)
        history.push_back(ReadHistoryEntry(reader));
}

// Needs npilots between 0 and 5, which both ways of loading see to. A larger one would take the
// span past the end of the array.
static void WriteHistoryEntry(ByteWriter& writer, const PilotHistoryEntry& entry)
{
    writer.WriteString(entry.mission);
    writer.WriteI32(static_cast<i32>(entry.situation));
    writer.WriteI32(entry.npilots);
    const std::span slots(entry.slots.data(), static_cast<std::size_t>(entry.npilots));
    for (auto slot = slots.rbegin(); slot != slots.rend(); ++slot) {
        writer.WriteString(slot->pilot);
        writer.WriteString(slot->chassis);
        writer.WriteString(slot->variant);
    }
    for (const Slot& slot : slots)
        writer.WriteI32(slot.suspension);
}

std::vector<u8> PilotRecord::SavePilotImage() const
{
    ByteWriter writer;
    writer.WriteString(name);
    writer.Write(stats);
    for (const std::string* text : { &sayname, &picture, &defaultChassis, &defaultVariant, &biography })
        writer.WriteString(*text);
    writer.WriteU32(savecount);
    writer.WriteU32(branchcount);
    writer.WriteU32(branch);
    writer.WriteString(lastsave);
    writer.WriteU32(static_cast<u32>(history.size()));
    for (const PilotHistoryEntry& entry : history)
        WriteHistoryEntry(writer, entry);
    return WrapBody(BodyFormat::Binary, writer.GetBytes());
}

// Goes back from the newest mission to the first Return entry that has this wingman. Entries with
// another situation are passed over but still count in flownSince, as the loop header raises it.
// The result points into the history, so it is void once that grows. Without a match, out is left
// untouched.
const PilotHistoryEntry::Slot* PilotRecord::FindReturnEntry(std::string_view wingman, bool* out) const
{
    i32 flownSince = 0;
    for (auto entry = history.rbegin(); entry != history.rend(); ++entry, ++flownSince) {
        if (entry->situation != MissionSituation::Return)
            continue;
        // Starts at 1, as slot 0 is the pilot himself.
        for (i32 i = 1; i < entry->npilots; ++i) {
            const Slot& slot = entry->slots[static_cast<std::size_t>(i)];
            if (slot.pilot == wingman) {
                *out = slot.suspension > flownSince;
                return &slot;
            }
        }
    }
    return nullptr;
}

PilotRecord* PilotList::FindByName(std::string_view name) const
{
    const auto found = std::ranges::find_if(m_pilots, [&](const auto& pilot) { return pilot->name == name; });
    return found != m_pilots.end() ? found->get() : nullptr;
}

// The vector holds pointers, so its growth moves those and not the records. The returned address
// stays good until the record is removed.
PilotRecord* PilotList::Add(std::unique_ptr<PilotRecord> pilot)
{
    return m_pilots.emplace_back(std::move(pilot)).get();
}

// Does not look for a record of the same name. FindByName returns the first match, so a second one
// would stay hidden behind it.
PilotRecord* PilotList::Read(GameFiles& files, const TxtEntry& listed)
{
    auto pilot = std::make_unique<PilotRecord>();
    // The name comes from the table and becomes part of a path; one that is not plain counts as a
    // missing file.
    const auto file = IsPlainFileName(listed.text) ? files.ReadSaved(listed.text, "CHR") : std::nullopt;
    if (!file || pilot->LoadPilotImage(*file) != 0)
        return nullptr;
    pilot->name = listed.key; // a copied file still says whose copy it is
    return Add(std::move(pilot));
}

// Goes by address, not by name, and frees the record: the caller's pointer is dead afterwards.
void PilotList::Remove(const PilotRecord* pilot)
{
    std::erase_if(m_pilots, [&](const auto& one) { return one.get() == pilot; });
}

void PilotList::RemoveNamesakes(const PilotRecord& pilot)
{
    std::erase_if(m_pilots, [&](const auto& one) { return one.get() != &pilot && one->name == pilot.name; });
}
