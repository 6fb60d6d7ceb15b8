/*
 * Parses the text of bindings and translation files into the caller's records and names, and reads
 * the list of sticks in front of the bindings. The reader eats its way through m_text: Parse finds
 * the sections, ParseSection hands each keyword to the method for that line, and those fill in the
 * record m_record points to. Two things carry over from line to line, that record and the hat
 * direction that comes next. TRANSLATION leads Parse to the translations instead, and nothing
 * after them is read.
 */
#include "bindings/bindings_text.h"
#include "core/base/result.h"
#include "core/base/text.h"
#include "gamedata/text_values.h"
#include "platform/platform.h"

#include <cmath>
#include <map>
#include <utility>

namespace {

class BindingsReader
{
public:
    BindingsReader(std::string_view text, const Sticks& sticks, BindingRecords* records, ControlNames* names)
        : m_text(text)
        , m_sticks(sticks)
        , m_records(*records)
        , m_names(*names)
    { }

    i32 Parse();

private:
    i32 Next() { return NextKeyword(k_BindingSymbols, m_text); }
    BindingRecord& GetRecord(i32 action) { return m_records[static_cast<std::size_t>(action)]; }

    void ForgetLinks();
    i32 ParseSection(i32 section, i32* result);
    i32 ReadAction(i32 section);
    void ReadControl();
    void ReadLink();
    void ReadInverted();
    void ReadSensitivity();
    std::optional<i32> MatchPovControl(std::string_view control) const;

    i32 ParseBindingTranslations();
    i32 ParseKeyTranslations();

    std::string_view m_text; // what is left
    const Sticks& m_sticks;
    BindingRecords& m_records;
    ControlNames& m_names;
    // Null before the first BINDINGS of a section, after an unknown action and after a hat
    // direction without an action. The lines that follow are then still read, to get past them,
    // but change no record.
    BindingRecord* m_record = nullptr; // of the action that was named last
    std::size_t m_hatDirection = 0;    // that the next block of a hat is for
};

} // namespace

i32 ParseBindings(std::string_view text, const Sticks& sticks, BindingRecords* records, ControlNames* names)
{
    return BindingsReader(text, sticks, records, names).Parse();
}

// ---- sections -------------------------------------------------------------------------------------------------------

i32 BindingsReader::Parse()
{
    i32 result = binding_result::k_Unreadable; // without any section
    bool isFirst = true;
    i32 symbol = Next();
    while (symbol != keyword::k_End) {
        if (symbol == binding_symbol::k_Translation)
            return ParseBindingTranslations();
        if (symbol < section::k_System || symbol > section::k_Miscellaneous) {
            symbol = Next();
            continue;
        }
        if (Next() != binding_symbol::k_Open)
            return binding_result::k_NoBlock;
        // Links go only once a section has turned up, so text without any leaves the records
        // alone. An action whose block has no LINK would otherwise keep the link it had before.
        if (std::exchange(isFirst, false))
            ForgetLinks();
        result = result::k_Ok;
        symbol = ParseSection(symbol, &result);
    }
    return result;
}

void BindingsReader::ForgetLinks()
{
    for (BindingRecord& record : m_records)
        record.link.clear();
}

// Returns the word that ended it. A closing brace does not.
i32 BindingsReader::ParseSection(i32 section, i32* result)
{
    m_record = nullptr;
    for (;;) {
        const i32 symbol = Next();
        switch (symbol) {
        case binding_symbol::k_Close: break;
        case binding_symbol::k_Bindings:
            if (const i32 read = ReadAction(section); read != result::k_Ok)
                *result = read;
            break;
        case binding_symbol::k_Control: ReadControl(); break;
        case binding_symbol::k_Link: ReadLink(); break;
        case binding_symbol::k_Inverted: ReadInverted(); break;
        case binding_symbol::k_Sensitivity: ReadSensitivity(); break;
        // The word is off m_text already, so it is handed back; Parse would otherwise miss the
        // name of the next section.
        default: return symbol;
        }
    }
}

i32 BindingsReader::ReadAction(i32 section)
{
    m_record = nullptr;
    const std::string name = ReadTextValue(m_text);
    const i32 number = FindAction(name);
    if (number < 0) {
        m_text.remove_prefix(std::min(m_text.find('\n'), m_text.size()));
        return binding_result::k_UnknownAction;
    }
    // POV_LEFT sets the count of directions to 0, the other three move it on by one, and past the
    // last it wraps to 0.
    if (number >= action::k_PovUp && number <= action::k_PovRight) {
        // Nothing is bound to this direction; the control only tells which hat.
        m_hatDirection = number == action::k_PovLeft ? 0 : (m_hatDirection + 1) % std::size(k_HatDirections);
        Next();
        ReadTextValue(m_text);
        return result::k_Ok;
    }

    m_record = &GetRecord(number);
    m_record->action = name;
    m_record->section = section;
    m_record->inverted = false;
    if (m_record->displayName.empty())
        m_record->displayName = name;
    return result::k_Ok;
}

// ---- what a line tells about its action -----------------------------------------------------------------------------

// The number of the stick, counted from 0, when this is its hat. One that is away, or had no hat, stands as "POV 0".
std::optional<i32> BindingsReader::MatchPovControl(std::string_view control) const
{
    const auto found = ParseStickControl(control);
    if (!found || found->stick >= k_MostSticks)
        return {};
    const auto stick = static_cast<std::size_t>(found->stick);
    // The size is checked before the index, as the file may name a stick that is not attached.
    // Such a stick can match only through k_UnknownHat.
    const bool isHat = StartsWithNoCase(found->object, k_UnknownHat)
        || (stick < m_sticks.size() && EqualsNoCase(found->object, GetHatName(*m_sticks[stick])));
    return isHat ? std::optional(found->stick) : std::nullopt;
}

void BindingsReader::ReadControl()
{
    const std::string control = ReadTextValue(m_text);
    if (m_record == nullptr)
        return;

    const auto stick = MatchPovControl(control);
    if (!stick) {
        m_record->control = m_names.FromFile(control);
        return;
    }
    // The control in the file does not tell the direction, so it comes from counting: each hat
    // control takes the current one and moves the count on. The stick counts from 0 here and from
    // 1 in the name, hence the + 1.
    const HatDirection direction = k_HatDirections[m_hatDirection];
    m_record->control = m_names.GetHatControl(*stick + 1, direction);
    if (m_record->HasPartner() && m_record->invertible && IsSecondHalf(direction))
        m_record->inverted = true; // unless INVERTED follows
    m_hatDirection = (m_hatDirection + 1) % std::size(k_HatDirections);
}

void BindingsReader::ReadLink()
{
    const i32 modifier = FindAction(ReadTextValue(m_text));
    // The link is kept as a display name, so a translation read later would not change it. An
    // unknown name leaves the link as it is.
    if (m_record != nullptr && modifier >= 0)
        m_record->link = GetRecord(modifier).displayName;
}

void BindingsReader::ReadInverted()
{
    if (m_record == nullptr)
        return;
    // The direction has been counted on already.
    const bool afterSecondHalf = m_hatDirection > 0 && IsSecondHalf(k_HatDirections[m_hatDirection - 1]);
    m_record->invertible = true;
    // After the second half of a hat, ReadControl may have presumed inversion, and this line takes
    // it back; elsewhere it turns it on.
    m_record->inverted = !(m_record->HasPartner() && afterSecondHalf);
}

void BindingsReader::ReadSensitivity()
{
    f32 sensitivity = 0;
    // ReadLineFloat stands first, so the value is taken off the text even without a record.
    // Infinity and NaN leave the old sensitivity in place.
    if (ReadLineFloat(m_text, &sensitivity) && std::isfinite(sensitivity) && m_record != nullptr)
        m_record->sensitivity = sensitivity;
}

// ---- translations ---------------------------------------------------------------------------------------------------

i32 BindingsReader::ParseBindingTranslations()
{
    if (Next() != binding_symbol::k_Open)
        return binding_result::k_NoBlock;
    for (std::string name; !(name = ReadTextValue(m_text)).empty();) {
        const std::string displayName = ReadTextValue(m_text);
        // Both values have been read by now, so an unknown action does not put the pairs out of
        // step.
        if (const i32 number = FindAction(name); number >= 0)
            GetRecord(number).displayName = displayName;
    }
    Next(); // its closing brace
    return ParseKeyTranslations();
}

i32 BindingsReader::ParseKeyTranslations()
{
    i32 symbol = Next();
    while (symbol != binding_symbol::k_KeyTranslation) {
        // The block of key names may be absent; that is no error, but AddButtons is then not
        // reached.
        if (symbol == keyword::k_End || symbol == binding_symbol::k_Close)
            return result::k_Ok;
        symbol = Next();
    }
    if (Next() != binding_symbol::k_Open)
        return binding_result::k_NoBlock;

    for (std::string name; !(name = ReadTextValue(m_text)).empty();) {
        if (const std::string display = ReadTextValue(m_text); !display.empty())
            m_names.AddTranslation(name, display);
    }
    m_names.AddButtons(m_sticks);
    return result::k_Ok;
}

// ---- the sticks of [CUSTOM] -----------------------------------------------------------------------------------------

CustomSection ReadCustomSection(std::string_view text)
{
    struct Line
    {
        std::string_view value, rest;
    };
    std::map<std::string, Line> lines; // the first of a name holds
    bool inside = false;
    for (std::string_view rest = text; !rest.empty();) {
        const std::string_view line = TrimBlanks(rest.substr(0, rest.find('\n')));
        rest.remove_prefix(std::min(rest.find('\n'), rest.size()));
        if (line.starts_with('['))
            inside = EqualsNoCase(line, "[CUSTOM]");
        else if (const std::size_t equals = line.find('='); inside && equals != line.npos)
            lines.try_emplace(
                ToLower(TrimBlanks(line.substr(0, equals))), Line { TrimBlanks(line.substr(equals + 1)), rest });
        rest.remove_prefix(rest.empty() ? 0 : 1);
    }

    CustomSection custom { {}, text };
    for (;;) {
        // Counts up from joystick0 and stops at the first gap: with only joystick0 and joystick2
        // there, one stick is found.
        const auto line = lines.find("joystick" + std::to_string(custom.sticks.size()));
        if (line == lines.end() || line->second.value.empty())
            return custom;
        custom.sticks.emplace_back(line->second.value);
        // Both are tails of one text, so the shorter one starts later. In whatever order the lines
        // stand, the bindings begin after the last stick line that counts. The view points into
        // the caller's text, which must outlive it.
        if (line->second.rest.size() < custom.rest.size())
            custom.rest = line->second.rest;
    }
}
