// The game's files as the data model reads and writes them.
#pragma once

#include "core/base/key_value_list.h"
#include "core/base/types.h"

#include <functional>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// Files by name and type: GRINVTRY of type TXT. They are read wherever the game has them, and written into the folder
// that OUTPUTFP gives for their type. Names that come out of files are the caller's to check (IsPlainFileName).
class GameFiles
{
public:
    GameFiles(); // after the resource cache, which finds what is read here

    std::optional<std::vector<u8>> Read(std::string_view name, std::string_view type) const;
    // The same for what the player saves: his own file comes before one that the game brought.
    std::optional<std::vector<u8>> ReadSaved(std::string_view name, std::string_view type) const;
    bool Save(std::string_view name, std::string_view type, std::span<const u8> bytes);
    bool Remove(std::string_view name, std::string_view type) const; // a saved one
    bool IsFree(std::string_view name, std::string_view type) const; // neither saved nor part of the game

    // After a saved file was read. What one holds that was not read whole is copied to NAME.BAK before Save writes over
    // it. When that fails nothing is written, and onRefused is told the path.
    void NoteRead(std::string_view name, std::string_view type, bool isWhole);
    std::function<void(const std::string& path)> onRefused;

    std::string GetFolder(std::string_view type) const; // where it is written, with the last backslash
    std::string GetPath(std::string_view name, std::string_view type) const;

private:
    bool MakeCopy(const std::string& path) const;

    KeyValueList m_folders;
    std::set<std::string> m_toKeep; // paths
};

// Names in files and indexes come from outside. One that would lead out of its folder is refused.
bool IsPlainFileName(std::string_view name);

// Vehicles, pilots and saved games name their files by a number: 26 is 0000001A.
std::string FormatFileNumber(u32 number);

// The next number whose name is free. A counter can be lost, or older than the files.
template <class IsFree> u32 TakeFreeNumber(u32* next, IsFree isFree)
{
    while (!isFree(FormatFileNumber(*next)))
        ++*next;
    return (*next)++;
}

// Told of each file of the player's that cannot be written: the disk is full, or the folder may not be changed.
extern std::function<void(std::string_view path)> g_OnNotSaved;

// The old file or the new one, never half. A file that was not there before is registered for uninstall.
bool SaveGameFile(std::string_view path, std::span<const u8> bytes);

// 0: there is no log of installed files here.
i32 RegisterFileForUninstall(std::string_view path);
