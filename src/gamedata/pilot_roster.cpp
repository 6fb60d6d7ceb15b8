/*
 * Keeps the pilots in memory, their index and their files in step, and tracks who is current. A
 * name is looked up in m_index, which gives the file name; the records live in m_pilots, except a
 * new one, which m_newPilot holds until its first save. Load comes first, as it sets the index
 * name that later calls use. Saving and deleting hold the platform's file lock, because other
 * programs may change the same files.
 */
#include "gamedata/pilot_roster.h"

#include "core/base/text.h"
#include "gamedata/game_files.h"
#include "platform/platform.h"

#include <algorithm>

i32 PilotRoster::Load(std::string_view name)
{
    if (name.empty())
        return k_NoName;
    // Kept even when the reading fails, so a later Update looks for the same index.
    m_indexName = name;
    return Update();
}

i32 PilotRoster::Update()
{
    const auto file = m_files.ReadSaved(m_indexName, "TXT");
    TxtTable now;
    const i32 result = !file ? k_NoIndex : now.LoadTxtTable(*file) != 0 ? k_Unreadable : k_Ok;
    m_files.NoteRead(m_indexName, "TXT", result == k_Ok); // a damaged one may list pilots whom nobody else knows
    m_index.Follow(now, [this](const TxtEntry& pilot) { return !m_files.IsFree(pilot.text, "CHR"); });
    return result;
}

i32 PilotRoster::Save(std::string_view name)
{
    if (name.empty())
        return k_NoName;
    // Reading again and writing share one lock, so that no change by another program is lost in
    // between. SavePilotAs can get here with the lock already held, so it has to allow nesting.
    // The result of Load is ignored: a missing index is written anew.
    const auto lock = plat::Current().GetFiles().Lock();
    Load(name);
    return m_index.SaveTxtTable(m_files, name) == 0 ? k_Ok : k_NotWritten;
}

PilotRecord* PilotRoster::AddNewPilot()
{
    // Frees an earlier new pilot who was never saved, together with his unsaved changes.
    m_newPilot = std::make_unique<PilotRecord>();
    return m_current = m_newPilot.get();
}

PilotRecord* PilotRoster::LoadPilot(i32* error, std::string_view name)
{
    i32 ignored = 0;
    i32& result = error != nullptr ? *error : ignored;
    result = name.empty() ? k_EmptyName : k_Ok;
    if (result != k_Ok)
        return nullptr;
    const TxtEntry* entry = m_index.FindTxtEntry(name);
    if (entry == nullptr) {
        result = k_NotListed;
        return nullptr;
    }
    PilotRecord* pilot = m_pilots.FindByName(name);
    // A record in memory counts only while its file is there. Otherwise the file is tried again,
    // and a failure leads to the check below.
    if (pilot == nullptr || m_files.IsFree(entry->text, "CHR"))
        pilot = m_pilots.Read(m_files, *entry);
    if (pilot == nullptr) {
        Update(); // another program may have dismissed him
        result = m_index.FindTxtEntry(name) != nullptr ? k_Unreadable : k_NotListed;
        return nullptr;
    }
    return m_current = pilot;
}

i32 PilotRoster::SavePilot(std::optional<std::string_view> newName, bool overwrite)
{
    if (m_current == nullptr)
        return k_NoPilot;
    PilotRecord pilot = *m_current;
    pilot.name = newName.value_or(pilot.name);
    return SavePilotAs(std::move(pilot), overwrite);
}

i32 PilotRoster::SavePilotAs(PilotRecord changed, bool overwrite)
{
    if (m_current == nullptr)
        return k_NoPilot;
    if (changed.name.empty())
        return k_EmptyName;
    const auto lock = plat::Current().GetFiles().Lock(); // until his file is there, nobody else may take its name
    // Overwriting a listed name goes by the index in memory, so a pilot dismissed elsewhere is
    // still found and can come back. In the other cases the index is read again, to see names
    // taken meanwhile.
    if (!overwrite || m_index.FindTxtEntry(changed.name) == nullptr)
        Update();
    const TxtEntry* entry = m_index.FindTxtEntry(changed.name);
    if (entry != nullptr && (entry->locked || !overwrite))
        return entry->locked ? k_Locked : k_NameTaken;

    const std::string fileName = entry != nullptr ? entry->text : TakeFileName();
    if (!IsPlainFileName(fileName))
        return k_BadFileName;
    // Has to be asked before the file is written, since afterwards the name is in use either way.
    const bool isBack = entry != nullptr && m_files.IsFree(fileName, "CHR");
    if (!m_files.Save(fileName, "CHR", changed.SavePilotImage()))
        return k_NotWritten;
    if (entry == nullptr)
        m_index.AddTxtEntry(changed.name, fileName);
    *m_current = std::move(changed);
    // Handing the owner to the list leaves the record at its address, so m_current stays valid.
    if (m_current == m_newPilot.get())
        m_pilots.Add(std::move(m_newPilot));
    m_pilots.RemoveNamesakes(*m_current); // they are written over
    return isBack ? Save(m_indexName) : k_Ok;
}

i32 PilotRoster::DeletePilot()
{
    if (m_current == nullptr)
        return k_NoPilot;
    const std::string fileName = GetFileName(m_current->name);
    if (m_current == m_newPilot.get() || fileName.empty())
        return k_Ok; // never saved
    const auto lock = plat::Current().GetFiles().Lock();
    Update();
    // Works on a copy, so that a failed write leaves the pilot listed and in memory.
    TxtTable others = m_index;
    others.RemoveTxtEntry(m_current->name);

    // A file that nobody lists does no harm; a pilot without a file could be neither loaded nor deleted.
    if (others.SaveTxtTable(m_files, m_indexName) != 0)
        return k_NotWritten;
    m_index = std::move(others);
    // Frees the record that m_current points to, so the name must have been used by now and the
    // pointer is cleared right after.
    m_pilots.Remove(m_current);
    m_current = nullptr;
    return m_files.Remove(fileName, "CHR") ? k_Ok : k_NotDeleted;
}

std::string PilotRoster::GetFileName(std::string_view pilot) const
{
    const TxtEntry* entry = m_index.FindTxtEntry(pilot);
    return entry != nullptr ? entry->text : std::string();
}

// The name must be free both as a pilot file and as a folder of saves. DeletePilot leaves saves
// behind, and a new pilot given that name would find them among his own.
std::string PilotRoster::TakeFileName()
{
    const auto isFree = [this](const std::string& name) {
        // A pilot's first save goes into his branch 0.
        const std::string saves = "SAVE\\" + name + '\\' + FormatFileNumber(0);
        return m_files.IsFree(name, "CHR") && plat::Current().GetFiles().List(saves, "*").empty();
    };
    return FormatFileNumber(TakeFreeNumber(&m_index.id, isFree));
}
