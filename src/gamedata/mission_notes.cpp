/*
 * Works out which saved games and notes the past-missions list shows and what their rows say.
 * ReadMissionFile turns one found file into a row: FindSubject derives a key and a kind from it,
 * and both are looked up among the fixed-size records of the about data. FindMissionFiles goes
 * from a saved game to the notes that carry its path, counting them all while it picks one. The
 * list itself is only defined and emptied here.
 */
#include "gamedata/mission_notes.h"

#include "core/base/byte_reader.h"
#include "core/base/run_reset.h"
#include "core/base/text.h"
#include "gamedata/mission_header.h"
#include "gamedata/saved_game_record.h"
#include "gamedata/scrambled_file.h"

#include <algorithm>

std::vector<MissionFile> g_MissionFiles;
static const RunReset k_Reset { [] { g_MissionFiles.clear(); } };

namespace {

enum class AboutKind : u32 { BeforeMission, Notes, AfterMission };

// What the list says about a mission or about notes. ABOUTMSN holds nothing but these.
struct AboutMissionRecord
{
    char key[16]; // name of the mission, or of the notes' file without extension
    char text[64];
    char summary[16];
    char picture[16];
    AboutKind kind;
    u8 unused[12];
};
// The about data is walked in steps of this size, so another layout would shift each record after
// the first.
static_assert(sizeof(AboutMissionRecord) == 128);

// The launch record and pilots have no room for longer ones.
constexpr std::size_t k_LongestPath = 63;

struct Subject
{
    std::string key;
    AboutKind kind;
};

std::optional<Subject> FindSubject(const std::string& path)
{
    const std::string_view extension = GetFileExtension(path);
    if (EqualsNoCase(extension, "ANN")) {
        const std::string_view name = GetFileName(path);
        // The last 1 is the dot: "M1.ANN" has 6 characters, and 6 - 3 - 1 leaves "M1".
        return Subject { std::string(name.substr(0, name.size() - extension.size() - 1)), AboutKind::Notes };
    }
    // Its head tells enough: a player may have thousands.
    constexpr std::size_t k_Head = 202; // as far from the end as a whole number of patterns
    static_assert(k_Head >= offsetof(SaveGameRecord, stats) && (sizeof(SaveGameRecord) - k_Head) % 7 == 0);
    SaveGameRecord save;
    // The extension is tested first, so other files are not opened. Only the head of save is
    // filled: fields from byte 202 on must not be read here.
    if (!EqualsNoCase(extension, "SGM")
        || !ReadScrambledHead(path, sizeof(save), { reinterpret_cast<u8*>(&save), k_Head }))
        return std::nullopt;
    const bool after = save.kind == k_SavedAfterMission;
    return Subject { GetField(save.mission), after ? AboutKind::AfterMission : AboutKind::BeforeMission };
}

} // namespace

std::optional<MissionFile> ReadMissionFile(std::span<const u8> about, std::string_view folder, const plat::Found& found)
{
    const std::string path = std::string(folder) + found.name;
    const auto subject = path.size() <= k_LongestPath ? FindSubject(path) : std::nullopt;
    if (!subject)
        return std::nullopt;

    ByteReader reader(about);
    while (reader.GetLeft() >= sizeof(AboutMissionRecord)) {
        const auto record = reader.Read<AboutMissionRecord>();
        // A key holds at most 16 characters, so a longer name is cut before the comparison and
        // matches by its beginning. The first match wins.
        if (record.kind == subject->kind && GetField(record.key) == subject->key.substr(0, sizeof(record.key)))
            return MissionFile { path, GetField(record.text), GetField(record.summary), GetField(record.picture),
                found.written };
    }
    return std::nullopt;
}

i32 FindMissionFiles(std::string_view savePath, i32 index, std::string* path)
{
    if (path != nullptr)
        path->clear();
    if (savePath.empty())
        return 0;

    plat::Files& files = plat::Current().GetFiles();
    const std::string folder(GetFolder(savePath));
    std::int64_t newest = 0;
    i32 count = 0;
    for (const plat::Found& found : files.List(folder, "*.ANN")) {
        const std::string notes = folder + found.name;
        const auto bytes = files.Read(notes);
        if (notes.size() > k_LongestPath || !bytes || !EqualsNoCase(ReadSaveFileTitle(*bytes), savePath))
            continue;
        // For -1 the path is replaced whenever a newer file turns up: times 5, 9, 7 take the
        // first, then the second, and keep it. Of equal times the earlier in the listing stays.
        const bool wanted = index == -1 ? count == 0 || found.written > newest : index == count;
        if (wanted && path != nullptr)
            *path = notes;
        newest = count == 0 ? found.written : std::max(newest, found.written);
        ++count;
    }
    return count;
}
