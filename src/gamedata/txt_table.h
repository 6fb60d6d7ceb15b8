// A small table of names in a file: the player's pilots (CHINVTRY), the game's characters (GAMECHRS).
#pragma once

#include "core/base/envelope.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

class GameFiles;

struct TxtEntry
{
    std::string key;
    std::string text;
    bool locked = false; // the roster never writes over it

    bool operator==(const TxtEntry&) const = default;
};

// Keys are compared with their letter case. Entries keep the order of the file: saved games name them by position.
class TxtTable
{
public:
    u32 id = 0; // of the table; the pilots' one is the number of the next pilot file

    // Appends what the image holds. 0; 1 when it is damaged and only a part could be read, 2 without an image or for a
    // format nobody knows.
    i32 LoadTxtTable(std::span<const u8> image);
    // 0; 2 when the file could not be written: the old one is still there, and the table still counts as changed.
    i32 SaveTxtTable(GameFiles& files, std::string_view name, BodyFormat format = BodyFormat::Binary);

    // For a table of files: what others have done to it (core/base/shared_list.h).
    void Follow(const TxtTable& now, const std::function<bool(const TxtEntry& entry)>& hasFile);

    const TxtEntry* FindTxtEntry(std::string_view key) const; // null when there is none
    const TxtEntry* At(i32 position) const;                   // null outside the table
    i32 IndexOf(std::string_view key) const;                  // -1 when there is none
    u32 GetCount() const { return static_cast<u32>(m_entries.size()); }
    auto begin() const { return m_entries.begin(); }
    auto end() const { return m_entries.end(); }

    void AddTxtEntry(std::string_view key, std::string_view text, bool locked = false);
    i32 RemoveTxtEntry(std::string_view key); // 0; 3 when there is none

    bool HasChanged() const { return m_changed; } // since it was saved

private:
    void ParseText(std::string_view text);
    bool ParseBinary(std::span<const u8> body); // false: not whole
    std::vector<u8> WriteText() const;
    std::vector<u8> WriteBinary() const;

    std::vector<TxtEntry> m_entries;
    bool m_changed = false;
};
