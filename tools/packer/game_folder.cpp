/*
 * Gathers the packed game in memory and brings the folder on disk up to date in one go. Files and
 * archive members only pile up until Write, which turns the members into the archive's two files
 * and puts these with the others. The checksums noted by the last run, not the bytes on disk, then
 * decide what is written or removed. Whatever belongs to the game therefore has to be added before
 * Write.
 */
#include "packer/game_folder.h"

#include "core/base/crc32.h"
#include "core/base/text.h"
#include "packer/recipes.h"

#include <fstream>

namespace fs = std::filesystem;

static constexpr const char* k_ListName = ".packed"; // what the packer wrote: a checksum and a name a line

void GameFolder::AddFile(const std::string& name, std::vector<u8> bytes)
{
    m_files[name] = std::move(bytes);
}

bool GameFolder::HasFile(const std::string& name) const
{
    return std::ranges::any_of(m_files, [&](const auto& file) { return EqualsNoCase(file.first, name); });
}

void GameFolder::AddArchived(const std::string& name, const std::string& type, const std::string& bytes)
{
    static constexpr std::size_t k_WorthPacking = 256;
    m_archived.push_back({ ToUpper(name), ToUpper(type), bytes, bytes.size() > k_WorthPacking });
}

GameFolder::Sums GameFolder::ReadList() const
{
    Sums sums;
    std::ifstream list(m_folder / k_ListName);
    std::string name;
    // A name is the rest of its line, so it may hold blanks. Without a list, as on a first run,
    // the result is empty and each file is written.
    for (u32 sum = 0; list >> sum && std::getline(list >> std::ws, name);)
        sums[name] = sum;
    return sums;
}

void GameFolder::WriteList(const Sums& sums) const
{
    std::ofstream list(m_folder / k_ListName);
    for (const auto& [name, sum] : sums)
        list << sum << ' ' << name << '\n';
}

static void WriteWhole(const fs::path& path, const std::vector<u8>& bytes)
{
    fs::create_directories(path.parent_path());
    // The bytes go to a file beside the target and the rename comes last, so a write that fails
    // leaves the old file as it was.
    const fs::path aside = path.string() + ".new";
    std::ofstream file(aside, std::ios::binary);
    file.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
    file.close();
    if (!file)
        throw SampleError({ path, 0 }, "cannot be written");
    fs::rename(aside, path);
}

void GameFolder::Write()
{
    const auto name = [](const ArchiveFile& file) { return std::tie(file.type, file.name); };
    // Puts equal pairs of type and name side by side, the only place where adjacent_find sees
    // them.
    std::ranges::sort(m_archived, {}, name);
    if (const auto twice = std::ranges::adjacent_find(m_archived, {}, name); twice != m_archived.end())
        throw SampleError(
            { twice->name + '.' + twice->type, 0 }, "is there twice: a text and a mission, or two people");
    ArchiveBytes archive = WriteProjectArchive(m_archived);
    AddFile("KX3SHELL.map", std::move(archive.index));
    AddFile("KX3SHELL.prj", std::move(archive.data));

    const Sums before = ReadList();
    Sums now;
    for (const auto& [name, bytes] : m_files) {
        now[name] = Crc32(bytes);
        const auto known = before.find(name);
        if (known == before.end() || known->second != now[name] || !fs::exists(m_folder / name))
            WriteWhole(m_folder / name, bytes);
    }
    for (const auto& [name, sum] : before) {
        if (!now.contains(name))
            fs::remove(m_folder / name);
    }
    // Comes last: a run that breaks off leaves the old list, and the next one writes the changed
    // files again.
    WriteList(now);
}
