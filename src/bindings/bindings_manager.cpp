/*
 * Keeps the model of which control drives which action, and moves it between files, edits and the
 * undo list. After a load or an edit the conflict marks are brought up to date. m_records is what
 * the player edits, m_current what the current file was last seen to hold; where they differ,
 * SaveCurrentBindings knows a change of the player. The translation has to be loaded before the
 * other files, because links are stored as display names.
 */
#include "bindings/bindings_manager.h"

#include "bindings/bindings_text.h"
#include "core/base/debug_log.h"
#include "core/base/result.h"
#include "core/base/text.h"
#include "gamedata/game_files.h"
#include "platform/keys.h"

#include <algorithm>

static constexpr f32 k_DefaultSensitivity = 0.5f;

// Sets only what the table of actions fixes; controls and sections come from the files. The axis
// names are gathered once, so a stick attached later adds none.
BindingsManager::BindingsManager(const GameFiles& files)
    : m_files(files)
{
    for (std::size_t i = 0; i < m_records.size(); ++i) {
        const BindingAction& action = k_BindingActions[i];
        m_records[i].partner = action.partner;
        m_records[i].axisCapable = action.axisCapable;
        m_records[i].invertible = action.invertible;
        if (action.sensitive)
            m_records[i].sensitivity = k_DefaultSensitivity;
    }
    for (const auto& stick : LookAtSticks()) {
        for (const plat::Object& object : stick->Objects()) {
            if (object.kind == plat::Object::Kind::Axis)
                m_axisNames.push_back(object.name);
        }
    }
}

// ---- files ----------------------------------------------------------------------------------------------------------

std::string BindingsManager::GetPath(std::string_view name, BindingsFile kind) const
{
    // In the order of BindingsFile, whose value is the index: Current is 2 and gives DEF.
    constexpr const char* k_Extensions[] = { "TRA", "DFT", "DEF", "DFF" };
    return m_files.GetPath(name, k_Extensions[static_cast<std::size_t>(kind)]);
}

// The marks are renewed after a failure as well, since the parser may have changed some records
// before it gave up. m_current stays, so what was loaded counts as a change of the player.
i32 BindingsManager::LoadBindings(std::string_view name, BindingsFile kind)
{
    const i32 result = ReadBindings(name, kind, &m_records);
    MarkConflicts();
    return result;
}

i32 BindingsManager::ReadBindings(std::string_view name, BindingsFile kind, BindingRecords* records)
{
    if (!IsPlainFileName(name))
        return binding_result::k_NoName;
    const auto text = plat::Current().GetFiles().ReadText(GetPath(name, kind));
    if (!text)
        return binding_result::k_Unreadable;
    std::string_view bindings = kind == BindingsFile::Translation ? *text : ReadCustomSection(*text).rest;
    // A whole file ends with a brace. Of one that was cut off the last line is not all there.
    if (!TrimBlanks(bindings).ends_with('}'))
        bindings = bindings.substr(0, bindings.rfind('\n') + 1);
    // A broken file without a line break ends up here: rfind gives npos, npos + 1 is 0, and
    // nothing is left to parse.
    if (bindings.empty())
        return binding_result::k_Unreadable;
    const i32 result = ParseBindings(bindings, LookAtSticks(), records, &m_names);
    return result == result::k_Ok ? result::k_Ok : binding_result::k_Unreadable;
}

void BindingsManager::LoadCurrentBindings()
{
    ReadBindings(k_BindingsName, BindingsFile::Current, &m_records);

    // An action that a damaged file has lost comes back as delivered.
    BindingRecords delivered = m_records;
    // Read into a copy, because the parser clears the links of the whole set it fills. In
    // m_records that would cost the player the links just read.
    ReadBindings(k_DefaultsName, BindingsFile::Defaults, &delivered);
    for (std::size_t i = 0; i < delivered.size(); ++i) {
        if (m_records[i].section == section::k_None)
            m_records[i] = std::move(delivered[i]);
    }
    MarkConflicts();
    m_current = m_records;
}

// Merges what was read earlier, what the file holds now and what the player has. A record he left
// alone takes the file's value, one he changed keeps his. If he moved Jump and another program
// moved Crouch, both changes are written.
i32 BindingsManager::SaveCurrentBindings()
{
    const auto lock = plat::Current().GetFiles().Lock();
    BindingRecords now = m_current;
    for (BindingRecord& record : now)
        record.section = section::k_None; // unless the file names it
    // The result is not needed: an action the file did not yield still has k_None and is passed
    // over below.
    ReadBindings(k_BindingsName, BindingsFile::Current, &now);
    for (std::size_t i = 0; i < now.size(); ++i) {
        if (now[i].section == section::k_None)
            continue;
        if (m_records[i] == m_current[i]) // the player has left it alone
            m_records[i] = now[i];
        m_current[i] = std::move(now[i]);
    }
    MarkConflicts();
    return HasConflict() ? binding_result::k_Conflict : SaveBindings(k_BindingsName, BindingsFile::Current);
}

i32 BindingsManager::SaveBindings(std::string_view name, BindingsFile kind) const
{
    const bool isListed = !name.starts_with('.') && !TrimBlanks(name).empty();
    if (!IsPlainFileName(name) || !isListed)
        return binding_result::k_NoName;
    const std::string path = GetPath(name, kind);
    if (SaveGameFile(path, AsBytes(WriteBindings(m_records, m_names, LookAtSticks()))))
        return result::k_Ok;
    DebugLog("The bindings could not be written to \"%s\"", path.c_str());
    return binding_result::k_NotWritten;
}

std::vector<std::string> BindingsManager::ListSets() const
{
    const std::string all = GetPath("*", BindingsFile::Set);
    std::vector<std::string> names;
    for (const plat::Found& file : plat::Current().GetFiles().List(GetFolder(all), GetFileName(all)))
        names.push_back(file.name.substr(0, file.name.rfind('.')));
    return names;
}

// ---- the records ----------------------------------------------------------------------------------------------------

bool BindingsManager::HasConflict() const
{
    // 0 is a true number, that of CTRL; only a negative one means no conflict.
    return std::ranges::any_of(m_records, [](const BindingRecord& record) { return record.conflict >= 0; });
}

// An action without a partner, such as Target ReticleX, gives false on an axis too. Callers rely
// on that: after a true answer they use the partner as an index unchecked.
bool BindingsManager::IsAxisBinding(const BindingRecord& record) const
{
    const std::string_view object = GetDeviceObject(record.control);
    return record.HasPartner()
        && std::ranges::any_of(m_axisNames, [&](const std::string& axis) { return EqualsNoCase(axis, object); });
}

bool BindingsManager::IsReservedBinding(std::string_view control, std::string_view link)
{
    return link.empty() && control.size() == 1 && control[0] >= '1' && control[0] <= '6';
}

// ---- changes --------------------------------------------------------------------------------------------------------

i32 BindingsManager::AssignBinding(i32 number, std::string_view control, std::string_view link)
{
    BindingRecord changed = GetRecord(number);
    changed.control = control;
    changed.link = link;
    changed.conflict = -1;

    // Whoever had the control before is in conflict with the newcomer, not with each other.
    for (i32 i = 0; i < action::k_Count; ++i) {
        const bool conflict = i != number && IsConflict(i, changed);
        // If action 49 takes a control that 50 and 52 hold, both get 49, and 49 gets 50, the first
        // found. Other marks are wiped here, so MarkOtherConflicts has to find the older clashes
        // again.
        Record(i).conflict = conflict ? number : -1;
        if (conflict && changed.conflict < 0)
            changed.conflict = i;
    }
    StoreBinding(number, changed);
    MarkOtherConflicts();
    return HasConflict() ? binding_result::k_Conflict : result::k_Ok;
}

// Leaves out the names, section and partner, which belong to the action itself; otherwise Backward
// would turn into a second Forward.
static void CopyBinding(const BindingRecord& from, BindingRecord* to)
{
    to->control = from.control;
    to->link = from.link;
    to->conflict = from.conflict;
    to->invertible = from.invertible;
    to->inverted = from.inverted;
    to->sensitivity = from.sensitivity;
}

// When Forward goes to a stick axis, Backward gets the same control and settings. When Forward
// then goes to a key, Backward is still on the axis and gets unbound. The record is stored first,
// as the tests that follow read it back.
void BindingsManager::StoreBinding(i32 number, const BindingRecord& record)
{
    CopyBinding(record, &Record(number));
    if (!GetRecord(number).HasPartner())
        return;
    BindingRecord& partner = Record(GetRecord(number).partner);
    if (IsAxisBinding(GetRecord(number)))
        CopyBinding(record, &partner);
    else if (IsAxisBinding(partner))
        partner.control = m_names.GetWords().unbound;
}

void BindingsManager::Unbind(BindingRecord& record) const
{
    record.control = m_names.GetWords().unbound;
    record.link.clear();
    record.conflict = -1;
}

// The winner needs no exception in the loop: IsConflict passes over a record with the same display
// name, so it keeps its control.
void BindingsManager::ClearBindingConflict(i32 number)
{
    const BindingRecord winner = GetRecord(number);
    for (i32 i = 0; i < action::k_Count; ++i) {
        if (!IsConflict(i, winner))
            continue;
        SaveForUndo(Change::ClearConflict, i);
        Unbind(Record(i));
    }
    MarkConflicts();
}

void BindingsManager::ClearAllBindings()
{
    for (i32 i = 0; i < action::k_Count; ++i) {
        SaveForUndo(Change::ClearAll, i);
        Unbind(Record(i));
    }
}

void BindingsManager::LoadDefaultBindings()
{
    for (i32 i = 0; i < action::k_Count; ++i)
        SaveForUndo(Change::Defaults, i);
    LoadBindings(k_DefaultsName, BindingsFile::Defaults);
}

// ---- undo -----------------------------------------------------------------------------------------------------------

void BindingsManager::SaveForUndo(Change change, i32 number)
{
    m_undo.push_back({ change, number, GetRecord(number) });
}

// The action goes in first, its partner second. UndoBindingChange counts on whole pairs: it takes
// two entries when the newest single one has a partner.
void BindingsManager::SaveBindingForUndo(i32 number)
{
    SaveForUndo(Change::Single, number);
    if (GetRecord(number).HasPartner())
        SaveForUndo(Change::Single, GetRecord(number).partner);
}

i32 BindingsManager::UndoBindingChange()
{
    if (m_undo.empty())
        return -1;

    const UndoEntry& newest = m_undo.back();
    std::size_t first = m_undo.size() - (newest.before.HasPartner() ? 2 : 1);
    if (newest.change != Change::Single) {
        const auto isOther = [&](const UndoEntry& entry) { return entry.change != newest.change; };
        // base() is the place just behind the last entry of another kind. After 2 single entries
        // and 86 of ClearAll it is 2; with one kind only it is 0.
        first = static_cast<std::size_t>(std::find_if(m_undo.rbegin(), m_undo.rend(), isOther).base() - m_undo.begin());
    }

    i32 restored = -1;
    // Newest first, so a record saved twice in the run ends in its oldest state. Of Forward and
    // Backward, saved as 3 and 4, 4 goes back first and 3 is returned.
    for (; m_undo.size() > first; m_undo.pop_back()) {
        restored = m_undo.back().number;
        Record(restored) = std::move(m_undo.back().before);
    }
    MarkConflicts();
    return restored;
}

// ---- conflicts ------------------------------------------------------------------------------------------------------

static bool HasSameControl(const BindingRecord& a, const BindingRecord& b)
{
    return EqualsNoCase(a.control, b.control) && EqualsNoCase(a.link, b.link);
}

static bool IsStickAxis(std::string_view control)
{
    static const std::vector<plat::Object> k_Axes = plat::StickObjects(0xFF, 0, 0);
    const auto stick = ParseStickControl(control);
    return stick
        && std::ranges::any_of(k_Axes, [&](const auto& axis) { return EqualsNoCase(axis.name, stick->object); });
}

// Two directions on one axis are as it should be, also while the stick is away.
bool BindingsManager::SharesAxisWithPartner(i32 number, const BindingRecord& record) const
{
    const i32 partner = GetRecord(number).partner;
    // The record may be a copy that is not stored yet and carries no number of its own, so the
    // partner is recognized by its display name.
    return partner >= 0 && EqualsNoCase(GetRecord(partner).displayName, record.displayName)
        && (IsAxisBinding(record) || IsStickAxis(record.control));
}

bool BindingsManager::IsConflict(i32 number, const BindingRecord& record) const
{
    const BindingRecord& other = GetRecord(number);
    return !m_names.IsUnbound(record.control) && HasSameControl(other, record)
        && !EqualsNoCase(other.displayName, record.displayName) && !SharesAxisWithPartner(number, record);
}

void BindingsManager::MarkConflicts()
{
    for (BindingRecord& record : m_records)
        record.conflict = -1;
    MarkOtherConflicts();
}

// Leaves the marks that are there.
void BindingsManager::MarkOtherConflicts()
{
    const auto mark = [this](i32 number, i32 other) {
        Record(number).conflict = other;
        if (IsAxisBinding(GetRecord(number)))
            Record(GetRecord(number).partner).conflict = other;
    };
    for (i32 i = 0; i < action::k_Count; ++i) {
        for (i32 j = 0; j < action::k_Count; ++j) {
            // j keeps a mark it has, while that of i moves on to the last clash found: with 49, 50
            // and 52 on one key, 49 ends with 52 and the other two with 49.
            if (j != i && GetRecord(j).conflict < 0 && IsConflict(j, GetRecord(i))) {
                mark(i, j);
                mark(j, i);
            }
        }
    }
}

// ---- sticks ---------------------------------------------------------------------------------------------------------

std::vector<i32> BindingsManager::FindMissingSticks() const
{
    constexpr std::size_t k_Compared = 40; // characters of a name
    const auto text = plat::Current().GetFiles().ReadText(GetPath(k_BindingsName, BindingsFile::Current));
    const std::vector<std::string> known = text ? ReadCustomSection(*text).sticks : std::vector<std::string>();
    const Sticks attached = LookAtSticks();

    std::vector<i32> missing;
    for (std::size_t i = 0; i < known.size(); ++i) {
        const auto isThis = [&](const auto& stick) {
            return EqualsNoCase(TrimBlanks(stick->Product()).substr(0, k_Compared), known[i].substr(0, k_Compared));
        };
        // The first entry, joystick0, is reported as stick 1.
        if (std::ranges::none_of(attached, isThis))
            missing.push_back(static_cast<i32>(i + 1));
    }
    return missing;
}

void BindingsManager::UnbindSticks(const std::vector<i32>& sticks)
{
    for (const i32 stick : sticks) {
        const std::string begin = std::string(k_Joystick) + std::to_string(stick);
        for (i32 i = 0; i < action::k_Count; ++i) {
            BindingRecord record = GetRecord(i);
            if (!StartsWithNoCase(record.control, begin))
                continue;
            record.control = m_names.GetWords().unbound;
            record.inverted = false;
            // A negative sensitivity stands for none and stays that way.
            if (record.sensitivity >= 0)
                record.sensitivity = k_DefaultSensitivity;
            StoreBinding(i, record);
        }
    }
    MarkConflicts();
}
