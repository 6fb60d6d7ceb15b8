// What drives each action of the game: a key, the mouse or a stick. There is one model for the whole run. It is edited
// on the pages of the controls and kept in files that the game reads, too.
#pragma once

#include "bindings/binding_record.h"
#include "bindings/control_names.h"

class GameFiles;

enum class BindingsFile {
    Translation, // what actions and controls are called on the screen
    Defaults,
    Current, // what the game reads
    Set,     // saved by the player under a name of his own
};
inline constexpr std::string_view k_BindingsName = "BINDINGS"; // of the translation and the current file
inline constexpr std::string_view k_DefaultsName = "DEFAULTS";

class BindingsManager
{
public:
    explicit BindingsManager(const GameFiles& files); // which outlive it

    void SetBindingWords(BindingWords words) { m_names.SetWords(std::move(words)); }
    const ControlNames& GetNames() const { return m_names; }

    // ---- files. What a file does not name stays as it is, but for its link.
    i32 LoadBindings(std::string_view name, BindingsFile kind);
    void LoadCurrentBindings(); // the defaults for what it does not name
    i32 SaveCurrentBindings();  // with what other programs have changed there meanwhile; k_Conflict: that clashes
    i32 SaveBindings(std::string_view name, BindingsFile kind) const;
    std::vector<std::string> ListSets() const; // names of the player's own
    std::string GetPath(std::string_view name, BindingsFile kind) const;

    // ---- the records, by the numbers of the actions
    const BindingRecords& GetRecords() const { return m_records; }
    const BindingRecord& GetRecord(i32 number) const { return m_records[static_cast<std::size_t>(number)]; }
    bool HasConflict() const;
    bool IsAxisBinding(const BindingRecord& record) const; // shares an axis of a stick with its partner
    static bool IsReservedBinding(std::string_view control, std::string_view link); // the game needs it itself

    // ---- changes. Save for undo first what the player may want back.
    void SaveBindingForUndo(i32 number);                                            // with its partner
    i32 AssignBinding(i32 number, std::string_view control, std::string_view link); // k_Conflict: there is one now
    void StoreBinding(i32 number, const BindingRecord& record); // actions that share an axis change together

    // These save what they change. Several of one kind in a row are undone together.
    void ClearBindingConflict(i32 number); // takes its control away from all others
    void ClearAllBindings();
    void LoadDefaultBindings();

    bool CanUndo() const { return !m_undo.empty(); }
    i32 UndoBindingChange(); // the number of the last record that was put back; -1: there was nothing to undo
    void ClearBindingList() { m_undo.clear(); }

    // ---- sticks that the current file tells of and that are not attached, counted from 1
    std::vector<i32> FindMissingSticks() const;
    void UnbindSticks(const std::vector<i32>& sticks);

private:
    enum class Change { Single, Defaults, ClearAll, ClearConflict };
    struct UndoEntry
    {
        Change change;
        i32 number;
        BindingRecord before;
    };

    i32 ReadBindings(std::string_view name, BindingsFile kind, BindingRecords* records);
    BindingRecord& Record(i32 number) { return m_records[static_cast<std::size_t>(number)]; }
    void SaveForUndo(Change change, i32 number);
    void Unbind(BindingRecord& record) const;

    bool SharesAxisWithPartner(i32 number, const BindingRecord& record) const;
    bool IsConflict(i32 number, const BindingRecord& record) const;
    void MarkConflicts();
    void MarkOtherConflicts();

    const GameFiles& m_files;
    ControlNames m_names;
    BindingRecords m_records;
    BindingRecords m_current;             // as they were when the current file was read
    std::vector<std::string> m_axisNames; // of the sticks that were attached at the start
    std::vector<UndoEntry> m_undo;        // newest last
};
