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
    m_lastError = FormatText(format, std::string(name).c_str());
    return false;
}

bool ozu_Zfs::AddPath(std::string_view path, bool mapped)
{
    if (m_paths.size() == k_MostPaths)
        return Fail("Couldn't add \"%s\", too many paths", path);
    return EqualsNoCase(GetFileExtension(path), "zfs") ? AddArchive(path, mapped) : AddFolder(path);
}

bool ozu_Zfs::AddArchive(std::string_view path, bool mapped)
{
    auto archive = plat::Current().GetFiles().Map(path);
    if (archive == nullptr)
        return Fail("Could not open file \"%s\"", path);
    const std::span<const u8> file = archive->Bytes();
    const std::size_t slot = m_paths.size();
    m_paths.push_back({ std::string(path), std::move(archive), mapped });

    ByteReader reader(file);
    const auto header = reader.Read<ZfsHeader>();
    if (reader.HasFailed())
        return Fail("Could not read header of file \"%s\"", path);
    if (header.magic != k_ZfsMagic || header.version != k_ZfsVersion || header.nameSize != k_ZfsNameSize
        || header.blockEntries != k_ZfsBlockEntries)
        return Fail("Invalid header in file \"%s\"", path);

    // A chain with more blocks than fit into the file runs in a circle.
    Index records;
    std::size_t blocksLeft = file.size() / sizeof(ZfsBlock);
    u32 next = header.firstBlock;
    do {
        reader.Seek(next);
        const auto block = reader.Read<ZfsBlock>();
        if (reader.HasFailed() || blocksLeft-- == 0)
            return Fail("File \"%s\" is corrupt", path);

        for (const ZfsEntry& entry : block.entries) {
            if (entry.name[0] == 0)
                break;
            const bool inFile = entry.offset <= file.size() && entry.size <= file.size() - entry.offset;
            if ((entry.flags & k_ZfsDeleted) == 0 && inFile)
                records.try_emplace(RecordKey({ entry.name, strnlen(entry.name, sizeof(entry.name)) }),
                    Record { entry.offset, entry.size, slot });
        }
        next = block.nextBlock;
    } while (next != 0);

    m_index.merge(records);
    return true;
}

bool ozu_Zfs::AddFolder(std::string_view path)
{
    const std::string folder(path);
    const auto files = plat::Current().GetFiles().List(folder, "*.*");
    if (files.empty()) {
        Fail("Couldn't find \"%s\"", folder + "\\*.*");
        return true;
    }
    for (const plat::Found& file : files)
        m_index.try_emplace(RecordKey(file.name), Record { 0, 0, m_paths.size() });
    m_paths.push_back({ folder, nullptr, false });
    return true;
}

void ozu_Zfs::Close()
{
    m_index.clear();
    m_paths.clear();
}

bool ozu_Zfs::HasRecord(std::string_view name) const
{
    return m_index.contains(RecordKey(name));
}

const ozu_Zfs::Record* ozu_Zfs::FindRecord(std::string_view name)
{
    const auto found = m_index.find(RecordKey(name));
    if (found == m_index.end()) {
        Fail("Couldn't find record \"%s\"", name);
        return nullptr;
    }
    return &found->second;
}

std::vector<u8> ozu_Zfs::ReadLooseFile(const Path& folder, std::string_view name)
{
    const std::string path = folder.name + '\\' + RecordKey(name);
    auto bytes = plat::Current().GetFiles().Read(path);
    if (!bytes)
        Fail("Couldn't open file \"%s\"", path);
    else if (bytes->empty())
        Fail("Could not read file \"%s\"", path);
    return bytes ? std::move(*bytes) : std::vector<u8>();
}

const u8* ozu_Zfs::GetRecord(std::string_view name, u32* size)
{
    *size = 0;
    const Record* record = FindRecord(name);
    if (record == nullptr)
        return nullptr;

    const Path& path = m_paths[record->path];
    std::vector<u8> copy;
    if (path.archive == nullptr) {
        copy = ReadLooseFile(path, name);
    } else {
        const auto bytes = path.archive->Bytes().subspan(record->offset, record->size);
        if (path.mapped) {
            *size = record->size;
            return bytes.data();
        }
        copy.assign(bytes.begin(), bytes.end());
    }
    if (copy.empty())
        return nullptr;
    *size = static_cast<u32>(copy.size());
    return m_copies.emplace_back(std::move(copy)).data();
}

const u8* ozu_Zfs::GetMappedRecord(std::string_view name, u32* size, u32* offset)
{
    *size = *offset = 0;
    const Record* record = FindRecord(name);
    if (record == nullptr)
        return nullptr;
    const Path& path = m_paths[record->path];
    if (!path.mapped) {
        Fail("Record \"%s\" is not file mapped", name);
        return nullptr;
    }
    *size = record->size;
    *offset = record->offset;
    return path.archive->Bytes().data() + record->offset;
}

void ozu_Zfs::FreeRecord(const u8* record)
{
    std::erase_if(m_copies, [record](const std::vector<u8>& copy) { return copy.data() == record; });
}
