/*
 * Holds the chassis and their variants, reads them from GRINVTRY and merges in the player's own
 * from one file per chassis. GRINVTRY has to come first: it creates the chassis and gives them the
 * numbers that name the player's files. Text and binary images end in the same kind of entries,
 * with shipped variants fixed and the player's not. Adding or removing a record changes only
 * memory until WriteInventoryEntry runs. The counter for new .VAR names has its own file, which is
 * read again with each chassis file.
 */
#include "gamedata/gear_inventory.h"

#include "core/base/byte_reader.h"
#include "core/base/byte_writer.h"
#include "core/base/envelope.h"
#include "core/base/shared_list.h"
#include "core/base/text.h"
#include "core/base/text_scanner.h"
#include "gamedata/data_image.h"
#include "gamedata/game_files.h"
#include "gamedata/keywords.h"
#include "gamedata/text_values.h"

#include <algorithm>
#include <array>

namespace {

// clang-format off
constexpr KeywordEntry k_GearInventoryRows[] = {
    { "}", 1 }, { "{", 2 }, { "*", 3 }, { ":", 4 }, { "+", 5 },
    { "sms_none", 6 }, { "sms_skate", 7 }, { "sms_hover", 8 },
    { "r_none", 9 }, { "r_single", 10 }, { "r_multi", 11 },
    { "grp_none", 12 }, { "grp_light", 13 }, { "grp_medium", 14 }, { "grp_heavy", 15 }, { "grp_assault", 16 },
    { "gear", 17 }, { "smallgear", 18 }, { "largegear", 19 }, { "strider", 20 }, { "frame", 21 }, { "mount", 22 },
    { "wheel", 23 }, { "hover", 24 }, { "vtol", 25 },
};
// clang-format on
constexpr KeywordTable k_GearInventoryKeywords = k_GearInventoryRows;
constexpr i32 k_ChassisMark = 3;
constexpr i32 k_VariantMark = 5;

// A field that takes one of a group of keywords.
struct Choice
{
    i32 first;
    i32 count;
};
// The rows of a group must stay consecutive and in the order of the enum: sms_hover is 8, and 8 -
// 6 gives 2, SecondaryMovement::Hover.
constexpr Choice k_SecondaryMovements { 6, 3 };
constexpr Choice k_Availabilities { 9, 3 };
constexpr Choice k_WeightGroups { 12, 5 };
constexpr Choice k_VehicleTypes { 17, k_VehicleTypeCount };

// Indexed by WeightGroup, with the values in the order of ChassisLimits: a light chassis gets 12
// and 30 for movement and 16 for armor, an assault one 7, 15 and 25.
constexpr std::array<ChassisLimits, k_WeightGroups.count> k_WeightGroupValues { {
    {},
    { 12, 30, 16, 5, 3, 3 },
    { 12, 25, 18, 5, 2, 3 },
    { 10, 20, 21, 5, 2, 3 },
    { 7, 15, 25, 5, 1, 3 },
} };

// The least that an entry takes in a binary file.
constexpr std::size_t k_ChassisBytes = 38;
// Two strings of at least 4 bytes each. The 38 of a chassis are four strings, four choices and the
// count of its records, at 4 bytes each, and 2 bytes of hardpoints.
constexpr std::size_t k_RecordBytes = 8;
constexpr u32 k_MostRecords = 65536;

// Anything else counts as the first of the group.
template <class T> T Choose(const Choice& choice, i32 value)
{
    // A keyword of another group ends here too: "frame" in place of a weight group is 21 - 12 = 9,
    // not below 5, so it becomes None. SetWeightGroup relies on this range when it uses the group
    // as an index.
    return static_cast<T>(value >= 0 && value < choice.count ? value : 0);
}

template <class T> T ReadChoice(std::string_view& text, const Choice& choice)
{
    return Choose<T>(choice, NextKeyword(k_GearInventoryKeywords, text) - choice.first);
}

template <class T> T ReadChoice(ByteReader& reader, const Choice& choice)
{
    // The binary form stores the place within the group, counted from 0, so no first keyword is
    // subtracted.
    return Choose<T>(choice, reader.ReadI32());
}

void SetWeightGroup(ChassisEntry* chassis, WeightGroup group)
{
    chassis->weightGroup = group;
    chassis->limits = k_WeightGroupValues[static_cast<std::size_t>(group)];
}

// "^" hides a variant. "~" only says what holds for all that came with the game: they are fixed.
VariantRecord MakeShippedVariant(std::string name, std::string_view fileName)
{
    // "^AB" gives the file AB and hides it, "~AB" gives the file AB, and "AB" stays as it is. All
    // three are fixed.
    const bool hidden = fileName.starts_with('^');
    const bool marked = hidden || fileName.starts_with('~');
    return { hidden, true, std::move(name), std::string(fileName.substr(marked ? 1 : 0)) };
}

// The lines of variants up to the closing brace. The first of a name counts.
template <class MakeRecord> void ParseVariants(std::string_view& text, ChassisEntry* chassis, MakeRecord makeRecord)
{
    while (const i32 token = NextInBlock(k_GearInventoryKeywords, text)) {
        if (token != k_VariantMark)
            continue;
        // Both values are taken before the check, so that the text of a duplicate is used up as
        // well and the next token is looked for behind it.
        std::string name = ReadTextValue(text);
        const std::string fileName = ReadTextValue(text);
        if (chassis->FindVariant(name) == nullptr)
            chassis->variants.push_back(makeRecord(std::move(name), fileName));
    }
}

template <class Entries> auto FindByName(Entries& entries, std::string_view name, auto member)
{
    const auto found
        = std::ranges::find_if(entries, [&](const auto& entry) { return EqualsNoCase(entry.*member, name); });
    return found != entries.end() ? &*found : nullptr;
}

} // namespace

// ---- looking up

const VariantRecord* ChassisEntry::FindVariant(std::string_view variantName) const
{
    return FindByName(variants, variantName, &VariantRecord::name);
}

const VariantRecord* ChassisEntry::FindVariantByFileName(std::string_view fileName) const
{
    return FindByName(variants, fileName, &VariantRecord::fileName);
}

const ChassisEntry* GearInventory::FindChassis(std::string_view name) const
{
    return FindByName(m_chassis, name, &ChassisEntry::name);
}

const ChassisEntry* GearInventory::FindChassisByLaunchName(std::string_view name) const
{
    return FindByName(m_chassis, name, &ChassisEntry::launchName);
}

ChassisEntry* GearInventory::FindOwnChassis(std::string_view name)
{
    return FindByName(m_chassis, name, &ChassisEntry::name);
}

// ---- GRINVTRY

i32 GearInventory::Read(std::span<const u8> image)
{
    if (image.empty())
        return 1;
    return ReadImage(
        image, [this](std::string_view text) { ParseText(text); }, [this](ByteReader& reader) { ParseBinary(reader); });
}

void GearInventory::ParseText(std::string_view text)
{
    m_counterFile = ReadTextValue(text);
    ReadVariantCounter();
    while (const i32 token = NextInBlock(k_GearInventoryKeywords, text)) {
        if (token == k_ChassisMark)
            ParseChassis(text);
    }
}

// A chassis that stands there twice is one: its later fields count, and new variants come in addition.
void GearInventory::ParseChassis(std::string_view& text)
{
    std::string name = ReadTextValue(text);
    // A name that is already known keeps its entry, and with it the number that names the player's
    // file.
    ChassisEntry* chassis = FindOwnChassis(name);
    if (chassis == nullptr)
        chassis = &AddChassis();
    chassis->name = std::move(name);
    chassis->launchName = ReadTextValue(text);
    chassis->type = ReadChoice<i32>(text, k_VehicleTypes);
    chassis->secondaryMovement = ReadChoice<SecondaryMovement>(text, k_SecondaryMovements);
    chassis->availability = ReadChoice<Availability>(text, k_Availabilities);
    SetWeightGroup(chassis, ReadChoice<WeightGroup>(text, k_WeightGroups));
    chassis->picture = ReadTextValue(text);
    u32 hardpoints = 0;
    // Hexadecimal, with one bit for each hardpoint: 5 is binary 101, so HP1 and HP3.
    ScanLine(&text, "%x", &hardpoints);
    chassis->hardpoints = static_cast<u16>(hardpoints);
    chassis->notes = ReadTextValue(text);
    ParseVariants(text, chassis, MakeShippedVariant);
}

void GearInventory::ParseBinary(ByteReader& reader)
{
    m_counterFile = reader.ReadString();
    ReadVariantCounter();
    for (u32 left = reader.ReadCount(k_ChassisBytes, k_MostRecords); left > 0 && !reader.HasFailed(); left--) {
        ChassisEntry& chassis = AddChassis();
        chassis.name = reader.ReadString();
        chassis.launchName = reader.ReadString();
        chassis.type = ReadChoice<i32>(reader, k_VehicleTypes);
        chassis.secondaryMovement = ReadChoice<SecondaryMovement>(reader, k_SecondaryMovements);
        chassis.availability = ReadChoice<Availability>(reader, k_Availabilities);
        SetWeightGroup(&chassis, ReadChoice<WeightGroup>(reader, k_WeightGroups));
        // From here the order differs from the text form, where the picture comes before the
        // hardpoints.
        chassis.hardpoints = reader.ReadU16();
        chassis.picture = reader.ReadString();
        chassis.notes = reader.ReadString();
        // Two bytes more than a record in the player's file, for the two flags in front of the
        // names.
        for (u32 records = reader.ReadCount(k_RecordBytes + 2, k_MostRecords); records > 0; records--) {
            VariantRecord& record = chassis.variants.emplace_back();
            record.hidden = reader.ReadU8() != 0;
            record.fixed = true;
            reader.ReadU8(); // whether the text form has a mark
            record.name = reader.ReadString();
            record.fileName = reader.ReadString();
        }
    }
}

ChassisEntry& GearInventory::AddChassis()
{
    ChassisEntry& chassis = m_chassis.emplace_back();
    // Taken after the entry was added, so the first chassis is 1 and its file 00000001. A chassis
    // inserted earlier in GRINVTRY would shift the numbers and tie the player's files to other
    // vehicles.
    chassis.number = static_cast<u32>(m_chassis.size());
    return chassis;
}

// ---- the player's variants

static i32 ReadOwnVariants(ChassisEntry* chassis, std::span<const u8> image)
{
    const auto envelope = OpenEnvelope(image);
    if (!envelope)
        return 2;
    if (envelope->format == BodyFormat::Text) {
        std::string_view text = envelope->GetText();
        ParseVariants(text, chassis, [](std::string name, std::string fileName) {
            return VariantRecord { false, false, std::move(name), std::move(fileName) };
        });
        return 0;
    }
    ByteReader reader(envelope->body);
    for (u32 left = reader.ReadCount(k_RecordBytes, k_MostRecords); left > 0 && !reader.HasFailed(); left--) {
        std::string name = reader.ReadString();
        std::string fileName = reader.ReadString();
        // A record that broke off midway isn't added, but those before it stay.
        if (!reader.HasFailed() && chassis->FindVariant(name) == nullptr)
            chassis->variants.push_back({ false, false, std::move(name), std::move(fileName) });
    }
    // Bytes left over mean that count and content don't agree, which is reported like a file that
    // ends too early.
    return reader.HasFailed() || reader.GetLeft() > 0 ? 1 : 0;
}

i32 GearInventory::ReadChassisEntries(u32 number, std::span<const u8> image)
{
    if (image.empty() || number == 0 || number > m_chassis.size())
        return 1;
    // The file is read into an empty entry, so the check for duplicates sees only its own records.
    // Bringing them together with the known list is left to FollowFiles.
    ChassisEntry now;
    const i32 result = ReadOwnVariants(&now, image);
    // Runs for a damaged file too, with what could be read of it. The first test holds for shipped
    // records and for those whose .VAR file exists, the second pairs records by name.
    FollowFiles(
        &m_chassis[number - 1].variants, now.variants,
        [this](const VariantRecord& record) { return record.fixed || !m_files.IsFree(record.fileName, "VAR"); },
        [](const VariantRecord& a, const VariantRecord& b) { return EqualsNoCase(a.name, b.name); });
    return result;
}

i32 GearInventory::ReadInventoryEntry(const ChassisEntry& chassis)
{
    const std::string name = FormatFileNumber(chassis.number);
    const auto file = m_files.ReadSaved(name, "TXT");
    const i32 result = file ? ReadChassisEntries(chassis.number, *file) : -1;
    m_files.NoteRead(name, "TXT", result == 0); // a damaged one may list vehicles that nobody else knows
    ReadVariantCounter();                       // a number that others have used never means another vehicle
    return result;
}

i32 GearInventory::WriteInventoryEntry(const ChassisEntry& chassis) const
{
    std::vector<VariantRecord> records = chassis.variants;
    // The file has no flags, and whatever it lists is read back as neither hidden nor fixed.
    // Shipped records must therefore stay out of it.
    std::erase_if(records, [](const VariantRecord& record) { return record.hidden || record.fixed; });
    ByteWriter body;
    body.WriteU32(static_cast<u32>(records.size()));
    for (const VariantRecord& record : records) {
        body.WriteString(record.name);
        body.WriteString(record.fileName);
    }
    const bool isSaved
        = m_files.Save(FormatFileNumber(chassis.number), "TXT", WrapBody(BodyFormat::Binary, body.GetBytes()));
    return isSaved ? 0 : 2;
}

i32 GearInventory::AddVariantRecord(std::string_view chassisName, const VariantRecord& record)
{
    if (chassisName.empty() || record.name.empty() || record.fileName.empty())
        return 2;
    ChassisEntry* chassis = FindOwnChassis(chassisName);
    if (chassis == nullptr)
        return 3;
    // Hidden variants are searched as well, so 4 can come back for a name that lists leave out.
    if (chassis->FindVariant(record.name) != nullptr)
        return 4;
    // This may move the records: pointers from FindVariant have to be fetched again afterwards.
    chassis->variants.push_back(record);
    return 0;
}

i32 GearInventory::RemoveVariantRecord(std::string_view chassisName, std::string_view variantName)
{
    if (chassisName.empty() || variantName.empty())
        return 2;
    ChassisEntry* chassis = FindOwnChassis(chassisName);
    const VariantRecord* record = chassis != nullptr ? chassis->FindVariant(variantName) : nullptr;
    if (record == nullptr)
        return -1;
    if (record->hidden || record->fixed)
        return 5;
    // The records lie in one block, so the distance from its start is the index: 2 for the third
    // record.
    chassis->variants.erase(chassis->variants.begin() + (record - chassis->variants.data()));
    return 0;
}

// ---- numbers of files

std::string GearInventory::TakeFileName()
{
    const auto isFree = [this](const std::string& name) {
        const auto lists = [&](const ChassisEntry& chassis) { return chassis.FindVariantByFileName(name) != nullptr; };
        // A name that some record still lists is taken, even when its .VAR file is gone.
        return std::ranges::none_of(m_chassis, lists) && m_files.IsFree(name, "VAR");
    };
    // With the counter at 26 and 0000001A taken, 0000001B is returned and the counter ends at 28.
    // That stays in memory until SaveVariantCounter writes it.
    return FormatFileNumber(TakeFreeNumber(&m_nextFileNumber, isFree));
}

void GearInventory::ReadVariantCounter()
{
    if (!IsPlainFileName(m_counterFile))
        return;
    const auto bytes = plat::Current().GetFiles().Read(m_files.GetFolder("TXT") + m_counterFile);
    // The counter only goes up: with 30 in memory and 28 in the file it stays 30. A file of fewer
    // than 4 bytes is ignored.
    if (bytes && bytes->size() >= sizeof(u32))
        m_nextFileNumber = std::max(m_nextFileNumber, ByteReader(*bytes).ReadU32());
}

bool GearInventory::SaveVariantCounter() const
{
    ByteWriter writer;
    writer.WriteU32(m_nextFileNumber);
    // A name that is refused gives false before a path is made of it.
    return IsPlainFileName(m_counterFile) && SaveGameFile(m_files.GetFolder("TXT") + m_counterFile, writer.GetBytes());
}
