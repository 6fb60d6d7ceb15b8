/*
 * Turns variant files into GearVariant and back. ReadVariant opens the envelope and goes by its
 * format: a text is scanned for block keywords, and each block's parser moves the shared view on
 * past what it has read; a binary body is a length and a scrambled record with a fixed order of
 * fields. WriteVariant makes the binary form only, so WriteVariantBinary and ReadVariantBinary
 * must keep the same order. Both directions set the scrambler's key right before using it, since
 * the buffer calls take none.
 */
#include "gamedata/variant_file.h"

#include "core/base/byte_reader.h"
#include "core/base/byte_writer.h"
#include "core/base/envelope.h"
#include "core/base/text.h"
#include "core/base/text_scanner.h"
#include "gamedata/gear_variant.h"
#include "gamedata/keywords.h"
#include "gamedata/text_values.h"
#include "media/resources/scrambler.h"

#include <algorithm>
#include <cstdlib>

static constexpr u8 k_VariantKey[14]
    = { 0x4B, 0x91, 0x2E, 0xD7, 0x63, 0x0C, 0xF5, 0x38, 0xA6, 0x7D, 0x14, 0xE9, 0x52, 0xBF };
// Counts the bare record, without the length in front of it and without the envelope.
static constexpr std::size_t k_LongestRecord = 1020; // the game reads no more

// ParseNames uses these numbers less 1 as places in its array of two flags.
static constexpr KeywordEntry k_VariantHeaderRows[] = { { "chassis", 1 }, { "variant", 2 } };
static constexpr KeywordTable k_VariantHeaderKeywords = k_VariantHeaderRows;

// Of k_GearFileKeywords.
static constexpr i32 k_FirstDetection = 137;
static constexpr i32 k_FirstStat = 144;
// Each block's keyword stands right before that of its first value: 136 and 137 here, 143 and 144
// for the stats.
static constexpr i32 k_DetectionBlock = 136;
static constexpr i32 k_StatsBlock = 143;
static constexpr i32 k_PerksFlawsLine = 155;
static constexpr i32 k_HardPointBlock = 162;

// ---- text

static void ParseNames(std::string_view text, GearVariant* variant)
{
    // The names may come in either order, and the search ends as soon as both are found. The text
    // is passed by value, so ParseVariantText starts its own scan at the same place as this one.
    bool named[2] = {};
    while (!named[0] || !named[1]) {
        const i32 token = NextKeyword(k_VariantHeaderKeywords, text);
        if (token == keyword::k_End)
            return;
        std::string value = ReadTextValue(text);
        (token == 1 ? variant->chassisName : variant->variantName) = std::move(value);
        named[token - 1] = true;
    }
}

static void ParseHardpoints(std::string_view& text, HardpointBlock* block)
{
    *block = GearVariant().hardpoints;     // a second block replaces the first
    NextKeyword(k_GearFileKeywords, text); // {
    i32 amount = 0;
    ScanLine(&text, "%*s = %i", &amount);
    if (amount == 0)
        return;
    i32 mainWeapon = 0;
    ScanLine(&text, "%*s = %i", &mainWeapon);
    block->Main_Weapon = static_cast<u32>(mainWeapon);

    // A negative amount turns into a huge unsigned one and is cut to the slots there are: -1
    // becomes 4294967295, then k_HardpointSlots. Amount is not taken from the text but counted up
    // below, so slots missing from a text that ends early are not included.
    const std::size_t slots = std::min<std::size_t>(static_cast<u32>(amount), k_HardpointSlots);
    for (HardpointSlot& slot : std::span(block->slots).first(slots)) {
        slot.hardpoint = NextKeyword(k_GearFileKeywords, text);
        if (slot.hardpoint == keyword::k_End)
            return;
        // Weapons are numbered from 0, so the first weapon token gives 0.
        slot.weapon = NextKeyword(k_WeaponTokens, text) - k_FirstWeaponToken;
        slot.weaponClass = NextKeyword(k_GearFileKeywords, text);
        slot.fileName = ReadTextValue(text);
        ReadLineFloat(text, &slot.load);
        slot.used = true;
        ++block->Amount;
    }
}

// This overload and the next let ParseValues fill arrays of either type, each with its own scan
// format.
static void ParseValue(std::string_view& text, i32* value)
{
    ScanLine(&text, " = %i", value);
}

static void ParseValue(std::string_view& text, f32* value)
{
    ScanLine(&text, " = %f", value);
}

// Lines of "Keyword = value" up to the closing brace. Their keywords are numbered in the order of the values.
template <class T, std::size_t n> static void ParseValues(std::string_view& text, i32 first, std::array<T, n>* values)
{
    // Keywords outside the range are passed over. With first 144, token 146 fills the value at
    // index 2; the upper bound keeps the index inside the array.
    while (const i32 token = NextInBlock(k_GearFileKeywords, text)) {
        if (token >= first && token < first + static_cast<i32>(n))
            ParseValue(text, &(*values)[static_cast<std::size_t>(token - first)]);
    }
}

static void ParsePerkFlaws(std::string_view& text, PerkFlawBlock* block)
{
    const auto readWord = [&] { return static_cast<u32>(std::strtoul(ReadTextValue(text, 32).c_str(), nullptr, 16)); };
    // The text has the second word first: ratings[1], then ratings[0], both in hexadecimal.
    block->ratings[1] = readWord();
    block->ratings[0] = readWord();
    const i32 count = ParseInt(ReadTextValue(text, 32));
    // Goes through as many names as the text announces, even past k_PerkFlawEntries, so that the
    // surplus is consumed and not taken for something else by the caller. A keyword that is no
    // perk or flaw leaves its place in ids as it was.
    for (i32 i = 0; i < count; i++) {
        const i32 token = NextKeyword(k_PerkFlawKeywords, text);
        if (token == keyword::k_End)
            return;
        if (token >= k_FirstPerkFlawToken && i < static_cast<i32>(k_PerkFlawEntries))
            block->ids[static_cast<std::size_t>(i)] = token - k_FirstPerkFlawToken;
    }
}

static void ParseVariantText(std::string_view text, GearVariant* variant)
{
    // The test for an empty text is needed: removing a character from an empty view is undefined.
    text.remove_suffix(text.empty() ? 0 : 1); // a line end
    ParseNames(text, variant);
    while (const i32 token = NextKeyword(k_GearFileKeywords, text)) {
        switch (token) {
        case k_HardPointBlock: ParseHardpoints(text, &variant->hardpoints); break;
        case k_DetectionBlock: ParseValues(text, k_FirstDetection, &variant->detection); break;
        case k_StatsBlock: ParseValues(text, k_FirstStat, &variant->stats); break;
        case k_PerksFlawsLine: ParsePerkFlaws(text, &variant->perkFlaws); break;
        default: break;
        }
    }
}

// ---- binary

static i32 ReadVariantBinary(std::span<const u8> body, GearVariant* variant)
{
    ByteReader file(body);
    const u32 length = file.ReadU32();
    // The length must match the rest exactly, so a cut body and one with extra bytes are both
    // refused before anything is unscrambled.
    if (file.HasFailed() || length != file.GetLeft())
        return 1;
    const auto scrambled = file.ReadBytes(length);
    // Unscrambling works in place and the image is read-only, hence the copy.
    std::vector<u8> record(scrambled.begin(), scrambled.end());
    ScrambleSetKey(k_VariantKey);
    UnscrambleBuffer(record.data(), static_cast<i32>(record.size()));

    ByteReader reader(record);
    variant->chassisName = reader.ReadString();
    variant->variantName = reader.ReadString();
    HardpointBlock& hardpoints = variant->hardpoints;
    reader.ReadU32(); // the slots tell how many are used
    hardpoints.Main_Weapon = reader.ReadU32();
    // The record always has room for all slots, used or not, which keeps the fields after them in
    // a fixed order.
    for (HardpointSlot& slot : hardpoints.slots) {
        slot.used = reader.ReadU8() != 0;
        slot.hardpoint = reader.ReadI32();
        slot.weapon = reader.ReadI32();
        slot.weaponClass = reader.ReadI32();
        slot.fileName = reader.ReadString();
        slot.load = reader.ReadF32();
    }
    hardpoints.Amount = static_cast<u32>(std::ranges::count(hardpoints.slots, true, &HardpointSlot::used));
    variant->stats = reader.Read<decltype(variant->stats)>();
    variant->perkFlaws.ratings = reader.Read<PerkRatings>();
    variant->perkFlaws.ids = reader.Read<decltype(variant->perkFlaws.ids)>();
    // Bytes left over count as damage, too. The variant then keeps whatever was read up to here.
    return reader.HasFailed() || reader.GetLeft() > 0 ? 1 : 0;
}

static void WriteSlot(ByteWriter& writer, const HardpointSlot& slot)
{
    writer.WriteU8(slot.used);
    writer.WriteI32(slot.hardpoint);
    writer.WriteI32(slot.weapon);
    writer.WriteI32(slot.weaponClass);
    writer.WriteString(slot.fileName);
    writer.WriteF32(slot.load);
}

static std::vector<u8> WriteVariantBinary(const GearVariant& variant)
{
    ByteWriter writer;
    writer.WriteString(variant.chassisName);
    writer.WriteString(variant.variantName);
    const HardpointBlock& hardpoints = variant.hardpoints;
    writer.WriteU32(hardpoints.Amount);
    writer.WriteU32(hardpoints.Main_Weapon);

    // Used slots move to the front and empty ones fill up the rest. With Amount 2 and slots 0 and
    // 3 in use, they are written as the first two, so gaps are gone when the file is read again.
    u32 written = 0;
    for (const HardpointSlot& slot : hardpoints.slots) {
        if (slot.used && written < hardpoints.Amount) {
            WriteSlot(writer, slot);
            ++written;
        }
    }
    for (; written < k_HardpointSlots; ++written)
        WriteSlot(writer, {});

    writer.Write(variant.stats);
    writer.Write(variant.perkFlaws.ratings);
    writer.Write(variant.perkFlaws.ids);
    return writer.Take();
}

// ----

i32 ReadVariant(GearVariant* variant, std::span<const u8> image)
{
    // Comes before the checks, so the variant is cleared even when the image is empty or of no
    // known format.
    variant->Clear();
    if (image.empty())
        return 1;
    const auto envelope = OpenEnvelope(image);
    if (!envelope)
        return 2;

    // Stays 0 for a text, whatever blocks it lacks; only the binary form can report damage here.
    i32 error = 0;
    if (envelope->format == BodyFormat::Text)
        ParseVariantText(envelope->GetText(), variant);
    else
        error = ReadVariantBinary(envelope->body, variant);
    SyncPerkRatings(*variant);
    return error;
}

std::optional<std::vector<u8>> WriteVariant(const GearVariant& variant)
{
    std::vector<u8> record = WriteVariantBinary(variant);
    // A record of 1020 bytes still passes, one of 1021 gives nothing. The strings are what makes
    // the size vary.
    if (record.size() > k_LongestRecord)
        return std::nullopt;
    ScrambleSetKey(k_VariantKey);
    ScrambleBuffer(record.data(), static_cast<i32>(record.size()));

    ByteWriter body;
    // Written unscrambled, because ReadVariantBinary compares it with the bytes left before it
    // unscrambles them.
    body.WriteU32(static_cast<u32>(record.size()));
    body.WriteBytes(record);
    return WrapBody(BodyFormat::Binary, body.GetBytes());
}
