/*
 * Builds an archive in memory as two byte blocks. The data holds a header and the bytes of each
 * file in turn; the index holds counts, types, groups, the unpacker's name and then one entry a
 * file with the offset of its header in the data.
 */
#pragma once

#include "core/base/byte_writer.h"
#include "media/resources/project_archive_format.h"

#include <zlib.h>

#include <algorithm>
#include <cstring>
#include <string>

struct ArchiveFile
{
    std::string name, type, text;
    bool packed = false;
};

struct ArchiveBytes
{
    std::vector<u8> index, data;
};

// Cuts longer text at N, and then no zero ends it. Shorter text leaves the rest of the field as it
// was, so the field has to be zeroed before.
template <std::size_t N> void FillField(char (&field)[N], const std::string& text)
{
    std::memcpy(field, text.data(), std::min(N, text.size()));
}

// The two files of an archive: one group a type, items in the order given.
inline ArchiveBytes WriteProjectArchive(const std::vector<ArchiveFile>& files)
{
    ByteWriter data, items;
    std::vector<PrjTypeEntry> types;
    std::vector<PrjGroup> groups;
    for (const ArchiveFile& file : files) {
        std::vector<u8> bytes(file.text.begin(), file.text.end());
        if (file.packed) {
            // Starts with room for the worst case; compress then sets size to what it wrote, and
            // the rest is cut off.
            uLongf size = compressBound(file.text.size());
            bytes.resize(size);
            compress(bytes.data(), &size, reinterpret_cast<const Bytef*>(file.text.data()), file.text.size());
            bytes.resize(size);
        }

        PrjItemHeader header { {}, {}, file.packed, static_cast<u32>(file.text.size()),
            static_cast<u32>(bytes.size()) };
        FillField(header.name, file.name);
        FillField(header.type, file.type);
        // The offset is taken before the header is written, so it points at the header and not at
        // the bytes behind it.
        PrjItemEntry entry { {}, {}, static_cast<u32>(data.GetSize()), 0 };
        FillField(entry.name, file.name);
        FillField(entry.type, file.type);
        // Compares with the last type alone, so files of one type must stand together: A, A, B
        // gives two groups, A, B, A three.
        if (types.empty() || std::memcmp(types.back().name, header.type, sizeof(header.type)) != 0) {
            types.push_back({});
            groups.push_back({ {}, entry.offset, 0 });
            FillField(types.back().name, file.type);
            FillField(groups.back().type, file.type);
        }
        ++types.back().items;
        ++groups.back().count;
        items.Write(entry);
        data.Write(header);
        data.WriteBytes(bytes);
    }

    ByteWriter index;
    index.WriteU32(static_cast<u32>(files.size()));
    index.WriteU32(static_cast<u32>(types.size()));
    for (const PrjTypeEntry& type : types)
        index.Write(type);
    index.WriteU32(static_cast<u32>(groups.size()));
    for (const PrjGroup& group : groups)
        index.Write(group);
    index.WriteU32(1);
    index.WriteField("zlib", k_PrjUnpackerName);
    index.WriteBytes(items.GetBytes());
    return { index.Take(), data.Take() };
}
