// The game folder that the shell starts in, as the packer fills it.
#pragma once

#include "core/base/text.h"
#include "packer/project_archive_writer.h"

#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <vector>

class GameFolder
{
public:
    explicit GameFolder(std::filesystem::path folder)
        : m_folder(std::move(folder))
    { }

    // By its place in the game: "data/COUNTER.DAT". Everything that the shell writes again has to be such a file.
    void AddFile(const std::string& name, std::vector<u8> bytes);
    void AddFile(const std::string& name, const std::string& text)
    {
        AddFile(name, std::vector<u8>(text.begin(), text.end()));
    }

    bool HasFile(const std::string& name) const; // in any letter case

    // For the project archive. Found by name before the folders that "where" lists.
    void AddArchived(const std::string& name, const std::string& type, const std::string& bytes);

    // What a layout can name: "arrow.bmp", "touch.wav".
    void AddMediaName(const std::string& name) { m_media.insert(ToLower(name)); }
    const std::set<std::string>& GetMediaNames() const { return m_media; }

    // Writes what differs from the last time, and removes what has gone. A file that the player's game has changed
    // since stays as it is until its source changes.
    void Write();

private:
    using Sums = std::map<std::string, u32>; // by name

    Sums ReadList() const;
    void WriteList(const Sums& sums) const;

    std::filesystem::path m_folder;
    std::map<std::string, std::vector<u8>> m_files;
    std::vector<ArchiveFile> m_archived;
    std::set<std::string> m_media;
};
