// The game's files on disk, the same for every machine.
#pragma once

#include "platform/platform.h"

#include <filesystem>
#include <map>
#include <mutex>
#include <optional>

namespace plat {

class DiskFiles : public Files
{
public:
    explicit DiskFiles(const std::filesystem::path& root);

    std::optional<std::vector<u8>> Read(std::string_view path) override;
    std::optional<std::string> ReadText(std::string_view path) override;
    bool Replace(std::string_view path, std::span<const u8> whole) override;
    bool Append(std::string_view path, std::string_view text) override;
    bool Remove(std::string_view path) override;
    bool ClearReadOnly(std::string_view path) override;
    bool Exists(std::string_view path) override;
    bool MakeFolders(std::string_view path) override;
    std::vector<Found> List(std::string_view folder, std::string_view pattern) override;
    std::string FontPath(std::string_view face) override;
    std::shared_ptr<void> Lock() override;
    std::unique_ptr<Archive> Open(std::string_view path) override;

    // Where a plain file of the game lies on the host, for libraries that open files themselves. Empty: not there.
    std::string HostPath(std::string_view path);

private:
    // The names in one folder, and its time of change: they hold for as long as that stays the same.
    struct Folder
    {
        std::optional<std::int64_t> changed; // nothing: to be read again
        std::vector<std::string> names;      // without regard to case, then by bytes
    };
    using FolderId = std::pair<u64, u64>; // device and number: links give a folder several paths

    std::optional<std::filesystem::path> FindEntry(std::string_view path); // which may be a link
    std::optional<std::filesystem::path> Find(std::string_view path);
    std::optional<std::filesystem::path> FindPlace(std::string_view path); // only the last name may be missing
    std::optional<std::string> FindName(const std::filesystem::path& folder, std::string_view name);
    void ForgetNames(const std::filesystem::path& folder);

    std::filesystem::path m_root;
    std::weak_ptr<void> m_lock;
    std::mutex m_mutex; // of the folders
    std::map<FolderId, Folder> m_folders;
};

// A file name against a pattern of '*' and '?', without regard to case. As on DOS, '?' also stands for nothing before a
// dot and at the end: "*.???" finds every extension of up to three letters.
bool MatchesPattern(std::string_view name, std::string_view pattern);

// Tests stop the process between two steps of a replacement, to see that one of the two files survives whole.
inline void (*g_OnReplaceStep)() = nullptr;

} // namespace plat
