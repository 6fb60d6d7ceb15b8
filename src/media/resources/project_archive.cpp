/*
 * Reads items out of an archive made of two files: a "map" with the index and a "prj" with the
 * data. prj_Open turns the index into a table of offsets in one global archive, which replaces the
 * one before. prj_Load looks up an offset by type and name, and prj_ReadItem fetches the item
 * there and unpacks it. prj_Preload instead walks whole groups through the data and hands each
 * item to the callback from prj_Open.
 */
#include "media/resources/project_archive.h"

#include "core/base/byte_reader.h"
#include "core/base/run_reset.h"
#include "core/base/text.h"
#include "media/resources/project_archive_format.h"

#include <algorithm>
#include <map>
#include <memory>
#include <utility>

// No method packs tighter than deflate. Whatever claims to is damaged, and nobody allocates for it.
static constexpr u32 k_MostExpansion = 1032;
// 268435456 bytes, the most that one packed item may claim.
static constexpr u32 k_MostUnpacked = 256 << 20;

struct ProjectArchive
{
    // Stays open with the archive, because items are read only when somebody asks.
    std::unique_ptr<plat::Files::Archive> data;
    std::map<std::pair<std::string, std::string>, u32> offsets; // by type and name
    std::vector<PrjGroup> groups;
    std::vector<std::string> unpackers;
    PrjInsert insert = nullptr;
    char language = 0;
};

static std::unique_ptr<ProjectArchive> g_pProjectArchive;
static const RunReset k_Reset { prj_Close };

static bool prj_ReadMap(std::span<const u8> file, ProjectArchive* archive)
{
    ByteReader reader(file);
    // The number of items comes first, but their entries come last, behind the types, groups and
    // unpackers. The reads must keep this order.
    const u32 itemCount = reader.ReadU32();

    std::vector<std::string> types(reader.ReadCount(sizeof(PrjTypeEntry), UINT32_MAX));
    for (std::string& type : types)
        type = GetField(reader.Read<PrjTypeEntry>().name);

    archive->groups.resize(reader.ReadCount(sizeof(PrjGroup), UINT32_MAX));
    for (PrjGroup& group : archive->groups)
        group = reader.Read<PrjGroup>();

    archive->unpackers.resize(reader.ReadCount(k_PrjUnpackerName, k_PrjMostUnpackers));
    for (std::string& unpacker : archive->unpackers)
        unpacker = reader.ReadText(k_PrjUnpackerName);

    // A short file makes the reader fail, which ends the loop long before a false count would.
    for (u32 i = 0; i < itemCount && !reader.HasFailed(); i++) {
        const auto entry = reader.Read<PrjItemEntry>();
        std::string type = GetField(entry.type);
        // Items of a type that the index does not list are left out. Of two entries with the same
        // type and name, the first one counts.
        if (std::find(types.begin(), types.end(), type) != types.end())
            archive->offsets.try_emplace({ std::move(type), GetField(entry.name) }, entry.offset);
    }
    return !reader.HasFailed();
}

bool prj_Open(std::string_view path, PrjInsert insert, char language)
{
    // The old archive goes first, so after a failed open there is none at all.
    prj_Close();

    plat::Files& files = plat::Current().GetFiles();
    auto archive = std::make_unique<ProjectArchive>();
    const auto index = files.Read(ChangeExtension(path, "map"));
    archive->data = files.Open(ChangeExtension(path, "prj"));
    if (!index || archive->data == nullptr || !prj_ReadMap(*index, archive.get()))
        return false;

    archive->insert = insert;
    archive->language = language;
    // Published only when complete; a damaged index never becomes visible to the load functions.
    g_pProjectArchive = std::move(archive);
    return true;
}

void prj_Close()
{
    g_pProjectArchive.reset();
}

static std::optional<std::vector<u8>> LoadExactType(std::string_view name, std::string_view type)
{
    const auto& offsets = g_pProjectArchive->offsets;
    const auto found = offsets.find({ std::string(type), std::string(name) }); // longer ones are never there
    if (found == offsets.end())
        return std::nullopt;

    auto item = prj_ReadItem(found->second);
    return item ? std::optional(std::move(item->bytes)) : std::nullopt;
}

std::optional<std::vector<u8>> prj_Load(std::string_view name, std::string_view type)
{
    if (g_pProjectArchive == nullptr)
        return std::nullopt;

    // The type with the language letter is tried first: for "txt" and 'e' that is "txte", then
    // plain "txt". The second try also serves when the first item exists but cannot be read.
    auto bytes = LoadExactType(name, std::string(type) + g_pProjectArchive->language);
    return bytes ? std::move(bytes) : LoadExactType(name, type);
}

std::optional<PrjItem> prj_ReadItem(u32 offset)
{
    if (g_pProjectArchive == nullptr)
        return std::nullopt;

    const plat::Files::Archive& data = *g_pProjectArchive->data;
    const auto start = data.Read(offset, sizeof(PrjItemHeader));
    if (!start)
        return std::nullopt;
    const auto header = ByteReader(*start).Read<PrjItemHeader>();
    // The sum is made in 64 bits, as an offset near 4 GiB would wrap in 32.
    auto packed = data.Read(u64 { offset } + sizeof(PrjItemHeader), header.packedSize);
    if (!packed)
        return std::nullopt;

    // Three letters of the type are kept, which drops a language letter: "txte" becomes "txt".
    PrjItem item { GetField(header.name), GetField(header.type).substr(0, 3), {}, header.packedSize };
    if (header.method == 0) {
        item.bytes = std::move(*packed);
        return item;
    }

    const auto& unpackers = g_pProjectArchive->unpackers;
    // Methods count from 1, as 0 means stored, so method 2 is unpackers[1]. The sizes are checked
    // before memory is taken: 100 packed bytes may claim up to 104231, since the division rounds
    // down.
    if (header.method > unpackers.size() || header.unpackedSize > k_MostUnpacked
        || header.unpackedSize / k_MostExpansion > header.packedSize)
        return std::nullopt;
    item.bytes.resize(header.unpackedSize);
    const auto written = plat::Unpack(unpackers[header.method - 1], item.bytes, *packed);
    if (!written)
        return std::nullopt;
    // The unpacker may write less than the header announced; the rest is cut off.
    item.bytes.resize(*written);
    return item;
}

void prj_Preload(std::string_view type)
{
    if (g_pProjectArchive == nullptr)
        return;

    for (const PrjGroup& group : g_pProjectArchive->groups) {
        if (GetField(group.type) != type.substr(0, k_PrjTypeLength))
            continue;
        u32 offset = group.offset;
        for (u32 i = 0; i < group.count; i++) {
            auto item = prj_ReadItem(offset);
            // The next offset needs the size of this item, so a failure ends the group; the next
            // group is still tried.
            if (!item)
                break;
            // The items of a group lie back to back, each with its header, and the packed size
            // gives the step.
            offset += sizeof(PrjItemHeader) + item->packedSize;
            // The callback takes the item over. It must not close or reopen the archive, whose
            // groups are being walked.
            g_pProjectArchive->insert(std::move(*item));
        }
    }
}

std::string ChangeExtension(std::string_view path, std::string_view extension)
{
    // The search stops at a separator too, so the dot in "a.b\data" is not taken for an extension.
    // Such a path comes back unchanged, while "a.b\data.prj" with "map" gives "a.b\data.map".
    const std::size_t dot = path.find_last_of("./\\");
    if (dot == path.npos || path[dot] != '.')
        return std::string(path);
    return std::string(path.substr(0, dot + 1)) + std::string(extension);
}
