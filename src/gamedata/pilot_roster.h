// The player's pilots: which there are (CHINVTRY), those in memory, and the one who plays.
#pragma once

#include "gamedata/pilot_record.h"
#include "gamedata/txt_table.h"

#include <optional>

class GameFiles;

class PilotRoster
{
public:
    enum Result : i32 {
        k_Ok = 0,
        k_NoName = 1,
        k_EmptyName = 3,
        k_NoIndex = 4,
        k_NotListed = 5,
        k_NameTaken = 6,
        k_Locked = 7,
        k_BadFileName = 8,
        k_Unreadable = 9,
        k_NotWritten = 10,
        k_NotDeleted = 11,
        k_NoPilot = 12,
    };

    explicit PilotRoster(GameFiles& files) // which outlive it
        : m_files(files)
    { }

    i32 Load(std::string_view name); // of the index
    i32 Update();                    // the index, with what other programs have done to it
    i32 Save(std::string_view name);

    const TxtTable& GetIndex() const { return m_index; }
    PilotRecord* GetCurrent() const { return m_current; } // null: nobody plays yet

    PilotRecord* AddNewPilot(); // becomes the current one; nobody finds him before he is saved
    // Makes him the current one, read from his file the first time. Null when he cannot be had: then all stays as it
    // was. The error may be null.
    PilotRecord* LoadPilot(i32* error, std::string_view name);

    // Writes the current pilot's file, under a new name where one is given. Without overwrite no pilot may have that
    // name yet. The caller saves the index after a new pilot. One whom another program has dismissed meanwhile is back.
    i32 SavePilot(std::optional<std::string_view> newName, bool overwrite);
    // The same for changes that must not show before they are on disk.
    i32 SavePilotAs(PilotRecord changed, bool overwrite);
    i32 DeletePilot(); // the current one, out of the index first; his saved games stay

    // Names the pilot's file and the folder of his saved games. Empty when he is not listed.
    std::string GetFileName(std::string_view pilot) const;

private:
    std::string TakeFileName();

    GameFiles& m_files;
    TxtTable m_index;
    std::string m_indexName;
    PilotList m_pilots;
    std::unique_ptr<PilotRecord> m_newPilot; // until he is saved
    PilotRecord* m_current = nullptr;
};
