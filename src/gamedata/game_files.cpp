/*
 * Turns a name and a type into a path and reads, saves and removes the game's files there. The
 * folder for each type comes from a table that the constructor reads. NoteRead and Save share the
 * set of paths whose old content must be copied before it is overwritten.
 */
#include "gamedata/game_files.h"

#include "core/base/run_reset.h"
#include "core/base/text.h"
#include "media/resources/project_archive.h"
#include "media/resources/resource_cache.h"
#include "platform/platform.h"

#include <algorithm>

GameFiles::GameFiles()
{
    if (const auto text = Read("OUTPUTFP", "TXT"))
        m_folders.Load(reinterpret_cast<const char*>(text->data()), static_cast<u32>(text->size()));
}

std::optional<std::vector<u8>> GameFiles::Read(std::string_view name, std::string_view type) const
{
    return cache_ReadFile(name, type);
}

std::optional<std::vector<u8>> GameFiles::ReadSaved(std::string_view name, std::string_view type) const
{
    plat::Files& files = plat::Current().GetFiles();
    const std::string path = GetPath(name, type);
    // A file on disk wins over the cache; if it exists but cannot be read, there is no second try
    // with Read.
    return files.Exists(path) ? files.Read(path) : Read(name, type);
}

void GameFiles::NoteRead(std::string_view name, std::string_view type, bool isWhole)
{
    if (isWhole)
        m_toKeep.erase(GetPath(name, type)); // another program has written it anew, and has kept the copy
    else
        m_toKeep.insert(GetPath(name, type));
}

bool GameFiles::Save(std::string_view name, std::string_view type, std::span<const u8> bytes)
{
    const std::string path = GetPath(name, type);
    if (m_toKeep.contains(path)) {
        // If the copy fails, nothing is written and the path stays marked, so the next Save tries
        // again.
        if (!MakeCopy(path)) {
            if (onRefused)
                onRefused(path);
            return false;
        }
        m_toKeep.erase(path);
    }
    return SaveGameFile(path, bytes);
}

bool GameFiles::MakeCopy(const std::string& path) const
{
    plat::Files& files = plat::Current().GetFiles();
    // With no old file there is nothing to lose, which counts as success.
    if (!files.Exists(path))
        return true;
    const auto bytes = files.Read(path);
    return bytes && files.Replace(ChangeExtension(path, "BAK"), *bytes);
}

bool GameFiles::Remove(std::string_view name, std::string_view type) const
{
    return plat::Current().GetFiles().Remove(GetPath(name, type));
}

bool GameFiles::IsFree(std::string_view name, std::string_view type) const
{
    return !plat::Current().GetFiles().Exists(GetPath(name, type)) && !Read(name, type);
}

std::string GameFiles::GetFolder(std::string_view type) const
{
    return std::string(m_folders.Lookup(type).View());
}

std::string GameFiles::GetPath(std::string_view name, std::string_view type) const
{
    // Adds no separator after the folder, so the table's text must bring its own.
    return GetFolder(type).append(name).append(".").append(type);
}

bool IsPlainFileName(std::string_view name)
{
    // Without the cast, characters from 0x80 up would count as control characters where char is
    // signed.
    const auto leadsAway
        = [](char c) { return c == '\\' || c == '/' || c == ':' || static_cast<unsigned char>(c) < ' '; };
    return !name.empty() && name != "." && name != ".." && std::ranges::none_of(name, leadsAway);
}

std::string FormatFileNumber(u32 number)
{
    // Pads to eight digits: 255 becomes 000000FF.
    return FormatText("%08X", number);
}

std::function<void(std::string_view path)> g_OnNotSaved;
static const RunReset k_Reset { [] { g_OnNotSaved = {}; } };

bool SaveGameFile(std::string_view path, std::span<const u8> bytes)
{
    plat::Files& files = plat::Current().GetFiles();
    // Must be asked before Replace, after which the file exists in any case.
    const bool isNew = !files.Exists(path);
    if (!files.Replace(path, bytes)) {
        if (g_OnNotSaved)
            g_OnNotSaved(path);
        return false;
    }
    if (isNew)
        RegisterFileForUninstall(path);
    return true;
}

i32 RegisterFileForUninstall(std::string_view)
{
    return 0;
}
