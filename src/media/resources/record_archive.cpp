/*
 * Gathers records from several paths under one index of names and reads their bytes only when a
 * record is asked for. AddPath hands a path to AddArchive or AddFolder, and both add names without
 * displacing those already there, so earlier paths win. An index entry holds the position of its
 * path in m_paths, by which GetRecord chooses between an open archive and a loose file. A failed
 * call leaves a text in m_lastError, which later successes do not clear.
 */
#include "media/resources/record_archive.h"

#include "core/base/byte_reader.h"
#include "core/base/text.h"
#include "media/resources/zfs_format.h"

#include <algorithm>

static std::string RecordKey(std::string_view name)
{
    return ToLower(name.substr(0, k_ZfsNameSize - 1));
}

bool ozu_Zfs::Fail(const char* format, std::string_view name)
{
    // The copy gives the text a NUL, which a string_view need not have. The result is false so
    // that callers can return it directly.
    m_lastError = FormatText(format, std::string(name).c_str());
    return false;
}

bool ozu_Zfs::AddPath(std::string_view path)
{
    if (m_paths.size() == k_MostPaths)
        return Fail("Couldn't add \"%s\", too many paths", path);
    return EqualsNoCase(GetFileExtension(path), "zfs") ? AddArchive(path) : AddFolder(path);
}

// One record of the format; nothing when it does not lie in the file.
template <class T> static std::optional<T> ReadStruct(const plat::Files::Archive& file, u32 offset)
{
    const auto bytes = file.Read(offset, sizeof(T));
    return bytes ? std::optional(ByteReader(*bytes).Read<T>()) : std::nullopt;
}

bool ozu_Zfs::AddArchive(std::string_view path)
{
    auto archive = plat::Current().GetFiles().Open(path);
    if (archive == nullptr)
        return Fail("Could not open file \"%s\"", path);
    const plat::Files::Archive& file = *archive;
    const u64 size = file.Size();
    const std::size_t slot = m_paths.size();
    // The move hands over the pointer, not the object, so the reference taken above stays valid.
    m_paths.push_back({ std::string(path), std::move(archive) });

    const auto header = ReadStruct<ZfsHeader>(file, 0);
    if (!header)
        return Fail("Could not read header of file \"%s\"", path);
    if (header->magic != k_ZfsMagic || header->version != k_ZfsVersion || header->nameSize != k_ZfsNameSize
        || header->blockEntries != k_ZfsBlockEntries)
        return Fail("Invalid header in file \"%s\"", path);

    // A chain with more blocks than fit into the file runs in a circle.
    Index records;
    u64 blocksLeft = size / sizeof(ZfsBlock);
    u32 next = header->firstBlock;
    do {
        const auto block = ReadStruct<ZfsBlock>(file, next);
        if (!block || blocksLeft-- == 0)
            return Fail("File \"%s\" is corrupt", path);

        for (const ZfsEntry& entry : block->entries) {
            // An empty name ends the entries of this block only; the chain still goes on to the
            // next one.
            if (entry.name[0] == 0)
                break;
            // The offset is tested first so that the subtraction cannot wrap. In a file of 1000
            // bytes, an entry at 900 of size 200 fails as 200 > 100, and is left out without
            // failing the archive.
            const bool inFile = entry.offset <= size && entry.size <= size - entry.offset;
            if ((entry.flags & k_ZfsDeleted) == 0 && inFile)
                records.try_emplace(RecordKey({ entry.name, strnlen(entry.name, sizeof(entry.name)) }),
                    Record { entry.offset, entry.size, slot });
        }
        next = block->nextBlock;
    } while (next != 0);

    // Only a chain read to its end gets here, so a corrupt archive adds no names. merge leaves
    // names that are already in the index as they are.
    m_index.merge(records);
    return true;
}

bool ozu_Zfs::AddFolder(std::string_view path)
{
    const std::string folder(path);
    const auto files = plat::Current().GetFiles().List(folder, "*.*");
    if (files.empty()) {
        // Fail serves only for its text here: a folder without files still counts as added, but
        // takes no place in m_paths.
        Fail("Couldn't find \"%s\"", folder + "\\*.*");
        return true;
    }
    for (const plat::Found& file : files)
        m_index.try_emplace(RecordKey(file.name), Record { 0, 0, m_paths.size() });
    m_paths.push_back({ folder, nullptr });
    return true;
}

void ozu_Zfs::Close()
{
    // Index entries refer to m_paths by position, so the two must be emptied together.
    m_index.clear();
    m_paths.clear();
}

bool ozu_Zfs::HasRecord(std::string_view name) const
{
    return m_index.contains(RecordKey(name));
}

std::optional<std::vector<u8>> ozu_Zfs::ReadLooseFile(const Path& folder, std::string_view name)
{
    const std::string path = folder.name + '\\' + RecordKey(name);
    auto bytes = plat::Current().GetFiles().Read(path);
    if (!bytes)
        Fail("Couldn't open file \"%s\"", path);
    else if (bytes->empty())
        Fail("Could not read file \"%s\"", path);
    // An empty loose file counts as a failure, just like one that cannot be opened.
    return bytes && !bytes->empty() ? std::move(bytes) : std::nullopt;
}

std::optional<std::vector<u8>> ozu_Zfs::GetRecord(std::string_view name)
{
    const auto found = m_index.find(RecordKey(name));
    if (found == m_index.end()) {
        Fail("Couldn't find record \"%s\"", name);
        return std::nullopt;
    }
    const Record& record = found->second;
    const Path& path = m_paths[record.path];
    if (path.archive == nullptr)
        return ReadLooseFile(path, name);
    auto bytes = path.archive->Read(record.offset, record.size);
    if (!bytes)
        m_lastError
            = FormatText("Could not read record \"%s\" from \"%s\"", std::string(name).c_str(), path.name.c_str());
    return bytes;
}
