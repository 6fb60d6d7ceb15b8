/*
 * Fills a MissionRecord from an .MSN image, which is either text or binary, and answers questions
 * about it. Read hands ReadImage one parser for each form. ParseText goes from keyword to keyword
 * and lets helpers consume whole blocks, all of them moving the same view forward; ParseBinary
 * takes the fields in a fixed order. Both end in the same members, so the questions do not depend
 * on the form. A record is meant to be read once, since the text parser leaves members without a
 * keyword as they were.
 */
#include "gamedata/mission_record.h"

#include "core/base/byte_reader.h"
#include "core/base/text.h"
#include "gamedata/data_image.h"
#include "gamedata/text_values.h"

#include <algorithm>

namespace {

// The numbers need only agree with the rows below and stay clear of the brace tokens. No keyword
// has 21.
enum Token : i32 {
    Title = 3,
    FileName,
    Brief,
    BriefVideo,
    BriefImage,
    DebriefFail,
    DebriefSuccess,
    DebriefPartialSuccess,
    IntroVideo,
    OutroVideo,
    Result,
    Fail,
    Success,
    PartialSuccess,
    Squad,
    SquadMinimum,
    SquadLimit,
    SquadAllowed,
    SquadMustAllow = 22,
    SquadCondAllow,
    SuspensionPeriod,
    Gears,
    Weapons,
    WeaponFilter,
    FilterAccept,
    FilterReject,
    Space,
    RequiredGear,
    ThreatMaxGear,
    ThreatMaxLimit,
};

constexpr KeywordEntry k_MissionRows[] = {
    { "}", keyword::k_Close },
    { "{", keyword::k_Open },
    { "title", Title },
    { "filename", FileName },
    { "brief", Brief },
    { "brief_video", BriefVideo },
    { "brief_image", BriefImage },
    { "dbrf_fail", DebriefFail },
    { "dbrf_success", DebriefSuccess },
    { "dbrf_partial_success", DebriefPartialSuccess },
    { "intro_video", IntroVideo },
    { "outro_video", OutroVideo },
    { "mission_result", Result },
    { "fail", Fail },
    { "success", Success },
    { "partial_success", PartialSuccess },
    { "squad", Squad },
    { "squad_limit", SquadLimit },
    { "squad_minimum", SquadMinimum },
    { "squad_allowed", SquadAllowed },
    { "squad_must_allow", SquadMustAllow },
    { "squad_cond_allow", SquadCondAllow },
    { "suspension_period", SuspensionPeriod },
    { "gears", Gears },
    { "weapons", Weapons },
    { "weapon_filter", WeaponFilter },
    { "filter_accept", FilterAccept },
    { "filter_reject", FilterReject },
    { "space", Space },
    { "required_gear", RequiredGear },
    { "threat_max_gear", ThreatMaxGear },
    { "threat_max_limit", ThreatMaxLimit },
};

constexpr u32 k_MostCharacters = 65536;
// ParseBinary reads this many flags and derives that of the last weapon from them.
constexpr std::size_t k_BinaryWeapons = 89; // the last weapon came later than the format

i32 ReadNumber(std::string_view& text)
{
    return ParseInt(ReadTextValue(text, 32));
}

// The last text that stands behind an opening brace counts.
void ReadBlock(std::string_view& text, std::string* value)
{
    // Token 0 ends the block. The closing brace has to be consumed here, or ParseText would take
    // it for the end of the mission.
    while (const i32 token = NextInBlock(k_MissionKeywords, text)) {
        if (token == keyword::k_Open)
            *value = ReadTextValue(text);
    }
}

// A name and, in no quotes, its size: "Intro" 640X480.
void ReadVideo(std::string_view& text, MissionVideo* video)
{
    *video = { ReadTextValue(text) };
    // A copy is tried first, so that text moves on only when both numbers and the X are there.
    // After "Intro" 640 alone, the 640 stays unread and the size remains 0 by 0.
    std::string_view size = text;
    i32 width = 0, height = 0;
    if (!ReadInt(size, &width) || !size.starts_with('X'))
        return;
    size.remove_prefix(1);
    if (!ReadInt(size, &height))
        return;
    video->width = width;
    video->height = height;
    text = size;
}

void ReadVideo(ByteReader& reader, MissionVideo* video)
{
    video->name = reader.ReadString();
    video->width = reader.ReadI32();
    video->height = reader.ReadI32();
}

template <class Texts> auto& ByOutcome(Texts& texts, MissionOutcome outcome)
{
    // The enumerator is the index: Failure 0, PartialSuccess 1, Success 2. Reordering
    // MissionOutcome would change what callers get by number.
    return texts[static_cast<std::size_t>(outcome)];
}

const char* GetByNumber(const std::array<std::string, 3>& texts, i32 outcome)
{
    // The pointer belongs to the record's string and lasts only as long as that string is
    // unchanged. An outcome without a text gives "", not null.
    return outcome >= 0 && outcome < 3 ? texts[static_cast<std::size_t>(outcome)].c_str() : nullptr;
}

} // namespace

constinit const KeywordTable k_MissionKeywords = k_MissionRows;

// ---- asking

const char* MissionRecord::GetDebriefText(i32 outcome) const
{
    return GetByNumber(debriefs, outcome);
}

const char* MissionRecord::GetResultText(i32 outcome) const
{
    return GetByNumber(results, outcome);
}

bool MissionRecord::IsCharacterAllowed(std::string_view name, bool* mustFly) const
{
    // Names are compared exactly, with their case.
    const auto found = std::ranges::find(allowedCharacters, name, &MissionCharacter::name);
    // When everyone is allowed the list is ignored, so nobody has to fly. Otherwise found is known
    // to be valid wherever listed is true, which the next use of it depends on.
    const bool listed = !everyCharacterAllowed && found != allowedCharacters.end();
    if (mustFly != nullptr)
        *mustFly = listed && found->mustFly;
    return everyCharacterAllowed || listed;
}

bool MissionRecord::IsWeaponAllowed(i32 weapon) const
{
    return weapon >= 0 && weapon < k_WeaponCount && weaponFilter[static_cast<std::size_t>(weapon)];
}

// ---- reading

i32 MissionRecord::Read(std::span<const u8> image)
{
    return ReadImage(
        image, [this](std::string_view text) { ParseText(text); }, [this](ByteReader& reader) { ParseBinary(reader); });
}

void MissionRecord::ParseText(std::string_view text)
{
    text.remove_suffix(text.empty() ? 0 : 1); // a line end
    // The member starts with every weapon forbidden, so a text without weapon_filter needs this to
    // allow them all.
    weaponFilter.fill(true);
    for (;;) {
        switch (NextKeyword(k_MissionKeywords, text)) {
        case keyword::k_End:
        // A brace that closes at this level ends the mission, and keywords behind it are not read.
        case keyword::k_Close: return;
        case Title: title = ReadTextValue(text); break;
        case FileName: fileName = ReadTextValue(text); break;
        case Brief: ReadBlock(text, &brief); break;
        case BriefVideo: briefVideo = ReadTextValue(text); break;
        case BriefImage: briefImage = ReadTextValue(text); break;
        case DebriefFail: ReadBlock(text, &ByOutcome(debriefs, MissionOutcome::Failure)); break;
        case DebriefSuccess: ReadBlock(text, &ByOutcome(debriefs, MissionOutcome::Success)); break;
        case DebriefPartialSuccess: ReadBlock(text, &ByOutcome(debriefs, MissionOutcome::PartialSuccess)); break;
        case IntroVideo: ReadVideo(text, &intro); break;
        case OutroVideo: ReadVideo(text, &outro); break;
        case Result: ReadResult(text); break;
        case Squad: squad = ReadTextValue(text); break;
        case SquadLimit: squadLimit = ReadNumber(text); break;
        case SquadMinimum: squadMinimum = ReadNumber(text); break;
        case SquadAllowed: ReadAllowedCharacters(text); break;
        case SuspensionPeriod: suspensionPeriod = ReadNumber(text); break;
        case Gears: gears = ReadTextValue(text); break;
        case Weapons: weapons = ReadTextValue(text); break;
        case WeaponFilter: ReadWeaponFilter(text); break;
        case Space: space = true; break;
        case RequiredGear:
            // Two statements fix the order: the chassis stands before the variant.
            requiredGear[0] = ReadTextValue(text);
            requiredGear[1] = ReadTextValue(text);
            break;
        case ThreatMaxGear: gearThreatLimit = ReadNumber(text); break;
        case ThreatMaxLimit: squadThreatLimit = ReadNumber(text); break;
        // A keyword with no meaning at this level is passed over, and reading goes on with the
        // next one.
        default: break;
        }
    }
}

void MissionRecord::ReadResult(std::string_view& text)
{
    // The word after mission_result picks the slot: success followed by "M02" puts M02 into
    // results[2]. With another word nothing is stored.
    switch (NextKeyword(k_MissionKeywords, text)) {
    case Fail: ByOutcome(results, MissionOutcome::Failure) = ReadTextValue(text); break;
    case Success: ByOutcome(results, MissionOutcome::Success) = ReadTextValue(text); break;
    case PartialSuccess: ByOutcome(results, MissionOutcome::PartialSuccess) = ReadTextValue(text); break;
    default: break;
    }
}

void MissionRecord::ReadAllowedCharacters(std::string_view& text)
{
    // The keyword alone ends the permission for everyone: a count of 0 leaves a mission that no
    // character may fly.
    everyCharacterAllowed = false;
    allowedCharacters.clear();
    const i32 count = ReadNumber(text);
    NextKeyword(k_MissionKeywords, text); // {
    for (i32 i = 0; i < count; i++) {
        std::string name = ReadTextValue(text);
        // Each name is followed by its rule. Only squad_must_allow makes him compulsory; with any
        // other word he may fly but need not.
        const i32 token = NextKeyword(k_MissionKeywords, text);
        allowedCharacters.push_back({ std::move(name), token == SquadMustAllow });
        // Stops a count that is larger than the list. The name just read is kept, though no rule
        // followed it.
        if (token == keyword::k_End)
            return;
    }
    NextKeyword(k_MissionKeywords, text); // }
}

void MissionRecord::ReadWeaponFilter(std::string_view& text)
{
    const bool accept = NextKeyword(k_MissionKeywords, text) == FilterAccept;
    // All weapons start with the opposite of what the block says, and the named ones are then
    // turned over. Accepting two weapons leaves just these two allowed; rejecting two leaves all
    // the others. A word other than filter_accept counts as rejecting.
    weaponFilter.fill(!accept);
    NextKeyword(k_WeaponTokens, text); // {
    while (const i32 token = NextInBlock(k_WeaponTokens, text)) {
        // Lower tokens are not weapons and would give an index below 0.
        if (token >= k_FirstWeaponToken)
            weaponFilter[static_cast<std::size_t>(token - k_FirstWeaponToken)] = accept;
    }
}

void MissionRecord::ParseBinary(ByteReader& reader)
{
    // The format has no keywords, so each read has to stay in its place: one left out or moved
    // would shift all that follow. The outcomes do not even keep one order, as results begin with
    // failure and debriefs with success.
    title = reader.ReadString();
    fileName = reader.ReadString();
    ByOutcome(results, MissionOutcome::Failure) = reader.ReadString();
    ByOutcome(results, MissionOutcome::Success) = reader.ReadString();
    ByOutcome(results, MissionOutcome::PartialSuccess) = reader.ReadString();
    for (std::string& gear : requiredGear)
        gear = reader.ReadString();
    squadLimit = reader.ReadI32();
    squadMinimum = reader.ReadI32();
    everyCharacterAllowed = reader.ReadU32() != 0;
    if (!everyCharacterAllowed) {
        allowedCharacters.resize(reader.ReadCount(sizeof(u32), k_MostCharacters));
        for (MissionCharacter& character : allowedCharacters)
            character.name = reader.ReadString();
    }
    // The flags have a count of their own, and it is read even when everyone is allowed.
    const u32 flags = reader.ReadCount(sizeof(u32), k_MostCharacters);
    for (u32 i = 0; i < flags; i++) {
        const bool mustFly = reader.ReadU32() == 1;
        // Surplus flags are read but dropped, which keeps the next fields in place: with 2 names
        // and 3 flags the third is ignored. A name without a flag stays optional.
        if (i < allowedCharacters.size())
            allowedCharacters[i].mustFly = mustFly;
    }
    suspensionPeriod = reader.ReadI32();
    space = reader.ReadU32() != 0;
    gearThreatLimit = reader.ReadI32();
    squadThreatLimit = reader.ReadI32();
    ReadVideo(reader, &intro);
    ReadVideo(reader, &outro);
    briefVideo = reader.ReadString();
    briefImage = reader.ReadString();
    brief = reader.ReadString();
    ByOutcome(debriefs, MissionOutcome::Success) = reader.ReadString();
    ByOutcome(debriefs, MissionOutcome::Failure) = reader.ReadString();
    ByOutcome(debriefs, MissionOutcome::PartialSuccess) = reader.ReadString();

    bool all = true;
    for (bool& allowed : std::span(weaponFilter).first(k_BinaryWeapons)) {
        allowed = reader.ReadU32() != 0;
        all = all && allowed;
    }
    // The format has no flag for the last weapon, so it is allowed only when all the others read
    // here are. A single 0 among the 89 forbids it as well.
    weaponFilter.back() = all;
}
