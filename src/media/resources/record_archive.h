// A set of named records from up to 16 paths: ZFS3 archives, and loose folders of which each file is a record. Where
// two paths have a name, the first one counts. Letter case does not matter, nor what comes after 15 characters.
#pragma once

#include "core/base/types.h"

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class ozu_Zfs
{
public:
    static constexpr std::size_t k_MostPaths = 16;

    // A path that ends in .zfs is an archive, any other one a folder. False: GetLastError says why.
    bool AddPath(std::string_view path);
    void Close();

    bool HasRecord(std::string_view name) const;
    std::optional<std::vector<u8>> GetRecord(std::string_view name); // nothing when it cannot be had

    const std::string& GetLastError() const { return m_lastError; }

private:
    struct Path
    {
        std::string name;
        std::unique_ptr<plat::Files::Archive> archive; // null: a folder
    };
    struct Record
    {
        u32 offset = 0, size = 0; // both 0 for a loose file
        std::size_t path = 0;
    };
    using Index = std::map<std::string, Record, std::less<>>;

    bool AddArchive(std::string_view path);
    bool AddFolder(std::string_view path);
    bool Fail(const char* format, std::string_view name);
    std::optional<std::vector<u8>> ReadLooseFile(const Path& folder, std::string_view name);

    std::vector<Path> m_paths;
    Index m_index; // by names in lower case, cut to 15 characters
    std::string m_lastError;
};
