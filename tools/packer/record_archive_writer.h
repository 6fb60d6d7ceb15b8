/*
 * Builds an archive in one forward pass: header, record bytes, then the blocks whose entries say
 * where each record lies. The header is written before the position of the first block is known,
 * so that field is patched at the end.
 */
#pragma once

#include "core/base/byte_writer.h"
#include "media/resources/zfs_format.h"

#include <algorithm>
#include <cstring>
#include <map>
#include <string>

// An archive with its blocks behind the records, the last block first.
inline std::vector<u8> WriteZfs(const std::vector<std::pair<std::string, std::vector<u8>>>& records)
{
    ByteWriter file;
    ZfsHeader header;
    header.records = static_cast<u32>(records.size());
    file.Write(header);

    // Rounded up; even without records there is one block.
    std::vector<ZfsBlock> blocks(
        std::max<std::size_t>(1, (records.size() + k_ZfsBlockEntries - 1) / k_ZfsBlockEntries));
    for (std::size_t i = 0; i < records.size(); i++) {
        const auto& [name, bytes] = records[i];
        ZfsEntry& entry = blocks[i / k_ZfsBlockEntries].entries[i % k_ZfsBlockEntries];
        std::memcpy(entry.name, name.data(), std::min<std::size_t>(name.size(), k_ZfsNameSize - 1));
        entry.offset = static_cast<u32>(file.GetSize());
        entry.size = static_cast<u32>(bytes.size());
        file.WriteBytes(bytes);
        while (file.GetSize() % 4 != 0)
            file.WriteU8(0);
    }

    // Going backwards, each block can name the position of the one after it; the last gets 0.
    u32 next = 0;
    for (auto block = blocks.rbegin(); block != blocks.rend(); ++block) {
        block->nextBlock = next;
        next = static_cast<u32>(file.GetSize());
        file.Write(*block);
    }
    file.PatchU32(offsetof(ZfsHeader, firstBlock), next);
    return file.Take();
}
