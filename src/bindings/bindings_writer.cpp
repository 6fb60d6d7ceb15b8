/*
 * Builds the text of a bindings file by appending blocks to one string: the attached sticks, the
 * modifier keys, a block per section and, last, the directions of the hats. A record bound to a
 * hat direction is left out of its section's block and written with the hats instead; GetHatStick
 * makes that choice. Section blocks and hat blocks share WriteControl and WriteTraits, so their
 * lines have the same form. Records hold stick numbers that count from 1, and each writer brings
 * them down to the file's count from 0.
 */
#include "bindings/bindings_text.h"
#include "core/base/text.h"

#include <algorithm>
#include <set>

// Without a line end, because callers may still append a link and traits to the same line.
static std::string WriteControl(std::string_view action, std::string_view control)
{
    return "\tBINDINGS \"" + std::string(action) + "\"\tCONTROL \"" + std::string(control) + "\"";
}

// Either part may be missing. With the default precision of %f, a sensitivity of 0.5 is written as
// 0.500000.
static std::string WriteTraits(bool inverted, f32 sensitivity)
{
    std::string text = inverted ? "\tINVERTED" : "";
    if (sensitivity > BindingRecord::k_NoSensitivity)
        text += FormatText("\tSENSITIVITY %f", sensitivity);
    return text;
}

// ---- sections -------------------------------------------------------------------------------------------------------

static std::string WriteSticks(const Sticks& sticks)
{
    std::string text = "[CUSTOM]\n";
    for (std::size_t i = 0; i < sticks.size(); ++i)
        text += "Joystick" + std::to_string(i) + " = " + sticks[i]->Product() + "\n";
    return text + "\n";
}

// Each has two keys. Who takes only one of them takes the last.
static std::string WriteModifiers(const BindingWords& words)
{
    std::string text = "SYSTEM\n{\n";
    // The index is used for both tables, so the first actions in k_BindingActions have to stand in
    // the order of modifierKeys: Ctrl, Alt, Shift.
    for (std::size_t i = 0; i < words.modifierKeys.size(); ++i) {
        const auto& [left, right] = words.modifierKeys[i];
        // The right key goes first, so that a reader who keeps only the last one ends up with the
        // left key.
        text += WriteControl(k_BindingActions[i].name, right) + "\n";
        text += WriteControl(k_BindingActions[i].name, left) + "\n";
    }
    return text + "}\n";
}

// The stick whose hat drives the action.
static std::optional<i32> GetHatStick(const BindingRecord& record, const ControlNames& names)
{
    const auto control = ParseStickControl(record.control);
    return control && names.IsHatDirection(control->object) ? std::optional(control->stick) : std::nullopt;
}

static std::string WriteLink(const BindingRecords& records, std::string_view link)
{
    // A link holds the displayed name of another action, but the file needs the fixed one. The
    // position of the record found is used as an index into k_BindingActions, so records must be
    // in the order of that table.
    const auto modifier = std::ranges::find_if(
        records, [&](const BindingRecord& record) { return EqualsNoCase(record.displayName, link); });
    if (link.empty() || modifier == records.end())
        return {};
    return "\tLINK \"" + std::string(k_BindingActions[modifier - records.begin()].name) + "\"";
}

static std::string WriteSection(i32 section, const BindingRecords& records, const ControlNames& names)
{
    std::string text = std::string(GetSectionName(section)) + " {\n";
    for (const BindingRecord& record : records) {
        if (record.section == section && !GetHatStick(record, names))
            text += WriteControl(record.action, names.ToFile(record.control)) + WriteLink(records, record.link)
                + WriteTraits(record.inverted, record.sensitivity) + "\n";
    }
    // This line comes from the layout's words, not from a record.
    if (section == section::k_Miscellaneous)
        text += WriteControl("Abort", names.GetWords().abortKey) + "\n";
    return text + "}\n";
}

// ---- hats -----------------------------------------------------------------------------------------------------------

// The file does not say which direction a block is for: there are always four, in this order.
static std::string WriteHat(i32 stick, std::string_view hat, const BindingRecords& records, const ControlNames& names)
{
    // Indexed by the value of HatDirection, so both orders must change together.
    constexpr i32 k_Nothing[] = { action::k_PovUp, action::k_PovRight, action::k_PovDown, action::k_PovLeft };
    const std::string file = "JOYSTICK" + std::to_string(stick - 1) + " " + std::string(hat);

    std::string text;
    for (const HatDirection direction : k_HatDirections) {
        const std::string control = names.GetHatControl(stick, direction);
        const auto bound = std::ranges::find_if(records, [&](const BindingRecord& record) {
            return record.section != section::k_None && EqualsNoCase(record.control, control);
        });
        // An unbound direction still gets a block with a do-nothing action. Left out, it would
        // make each later block count for the wrong direction.
        if (bound == records.end()) {
            const i32 nothing = k_Nothing[static_cast<std::size_t>(direction)];
            text += "MOVEMENT\n{\n" + WriteControl(k_BindingActions[nothing].name, file) + "\n}\n";
            continue;
        }
        // With a partner, the second half of the axis flips the mark: a record on Right that is
        // not inverted is written as INVERTED, and an inverted one without it. On Up or Left the
        // mark is the record's own.
        const bool marked = bound->inverted != (bound->HasPartner() && IsSecondHalf(direction));
        text += std::string(GetSectionName(bound->section)) + " \n{\n" + WriteControl(bound->action, file)
            + WriteTraits(marked, bound->sensitivity) + "\n}\n";
    }
    return text;
}

// Also of sticks that are away, as long as something is bound to them.
static std::string WriteHats(const BindingRecords& records, const ControlNames& names, const Sticks& sticks)
{
    std::string text;
    for (std::size_t i = 0; i < sticks.size(); ++i)
        text += WriteHat(static_cast<i32>(i + 1), GetHatName(*sticks[i]), records, names);

    // A set, so that a stick with several bound directions gets its four blocks once.
    std::set<i32> away;
    for (const BindingRecord& record : records) {
        const auto stick = GetHatStick(record, names);
        if (stick && *stick > static_cast<i32>(sticks.size()) && record.section != section::k_None)
            away.insert(*stick);
    }
    for (const i32 stick : away)
        text += WriteHat(stick, k_UnknownHat, records, names);
    return text;
}

std::string WriteBindings(const BindingRecords& records, const ControlNames& names, const Sticks& sticks)
{
    std::string text = sticks.empty() ? "" : WriteSticks(sticks);
    text += WriteModifiers(names.GetWords());
    // Relies on the section numbers running without gaps from k_Movement to k_Miscellaneous.
    for (i32 section = section::k_Movement; section <= section::k_Miscellaneous; ++section)
        text += WriteSection(section, records, names);
    return text + WriteHats(records, names, sticks);
}
