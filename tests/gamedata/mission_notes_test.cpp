/*
 * Checks how the list of missions gets its texts and how notes are found for a save.
 * ReadMissionFile looks up a file in the table ABOUTMSN.TXT: a save by the mission and kind stored
 * in it, notes by their own file name. FindMissionFiles goes the other way and searches the folder
 * of a save for the notes whose stored path names it.
 */
#include "gamedata/mission_notes.h"

#include "campaign_test.h"
#include "core/base/byte_writer.h"
#include "core/base/text.h"
#include "support/bytes.h"
#include "support/mutation.h"

#include <algorithm>
#include <filesystem>

class MissionNotesTest : public CampaignTest
{
protected:
    // Each record takes 128 bytes, and its number tells what the text is for: 0 a save before the
    // mission, 1 notes, 2 a save after it. First has all three, so a wrong choice shows in the
    // text.
    MissionNotesTest()
    {
        ByteWriter about;
        const auto add = [&](const char* key, const char* text, u32 kind) {
            about.WriteField(key, 16);
            about.WriteField(text, 64);
            about.WriteField("ABOUT.TXT", 16);
            about.WriteField("picture", 16);
            about.WriteU32(kind);
            about.WriteField("", 12);
        };
        add("First", "before First", 0);
        add("First", "notes named like a mission", 1);
        add("First", "after First", 2);
        add("AMBUSH", "the ambush", 1);
        WriteGameFile("ABOUTMSN.TXT", about.GetBytes());
    }

    // As the game writes them: eight bytes, a text that is skipped, a title, the path of the save.
    void WriteNotes(const std::string& path, std::string save, std::int64_t time)
    {
        save.resize(64);
        // The length 7 is given because the text holds zeros, at which a plain string would end.
        // The path was filled up with zeros to 64 bytes.
        WriteGameFile(path, "12345678" + std::string("\3\0\0\0abc", 7) + "title" + '\0' + save);
        std::string host = path;
        // The game separates folders with backslashes, the file system here with slashes.
        std::ranges::replace(host, '\\', '/');
        const std::filesystem::file_time_type written { std::chrono::seconds(time) };
        std::filesystem::last_write_time(m_gameFolder.GetPath() / host, written);
    }

    std::string GetText(const std::string& folder, const std::string& name)
    {
        // The time 77 is just handed through to the result. A dash stands for a file that is not
        // to be listed.
        const auto file = ReadMissionFile(Bytes(ReadGameFile("ABOUTMSN.TXT")), folder, { name, 77 });
        if (!file)
            return "-";
        EXPECT_EQ(file->path, folder + name);
        EXPECT_EQ(file->summary, "ABOUT.TXT");
        EXPECT_EQ(file->picture, "picture");
        EXPECT_EQ(file->time, 77);
        EXPECT_TRUE(file->older);
        return file->text;
    }
};

TEST_F(MissionNotesTest, TheListShowsWhatTheGameHasATextFor)
{
    Register("Ana");
    BuildSquad("First");
    SaveGame(GetCampaign(), k_SavedBeforeMission, false);
    SetField(m_results.missionName, "First");
    SaveGame(GetCampaign(), k_SavedAfterMission, false);
    m_game->missions.SelectMission("Second");
    SaveGame(GetCampaign(), k_SavedBeforeMission, false);

    const std::string folder = "SAVE\\00000000\\00000000\\";
    EXPECT_EQ(GetText(folder, "00000000.SGM"), "before First");
    EXPECT_EQ(GetText(folder, "00000001.sgm"), "after First");
    // This save is about Second, for which the table has no record. The next one does not exist.
    EXPECT_EQ(GetText(folder, "00000002.SGM"), "-");
    EXPECT_EQ(GetText(folder, "00000003.SGM"), "-");
    // Notes are found by the name before the ending, whose case does not matter. With another
    // ending the same name gives nothing.
    EXPECT_EQ(GetText(folder, "AMBUSH.Ann"), "the ambush");
    EXPECT_EQ(GetText(folder, "AMBUSH.TXT"), "-");
    EXPECT_EQ(GetText(folder + std::string(30, 'x') + "\\", "AMBUSH.ANN"), "-"); // no pilot could name it
}

TEST_F(MissionNotesTest, NotesBelongToTheSaveThatTheyName)
{
    const std::string folder = "SAVE\\0000000A\\00000000\\";
    const std::string save = folder + "00000001.SGM";
    WriteNotes(folder + "A.ANN", save, 100);
    WriteNotes(folder + "B.ANN", folder + "00000002.SGM", 400);
    // The path differs from the save only in case and still counts. Of the five files B names
    // another save and E is too short, which leaves three.
    WriteNotes(folder + "C.ann", "save\\0000000a\\00000000\\00000001.sgm", 300);
    WriteNotes(folder + "D.ANN", save, 200);
    WriteGameFile(folder + "E.ANN", "short");

    // -1 asks for the newest, which is C with the time 300, as the 400 of B does not count. From 0
    // on the matches come as A, C, D, and an index behind them empties the path.
    const std::pair<i32, std::string> k_Cases[]
        = { { -1, "C.ann" }, { 0, "A.ANN" }, { 1, "C.ann" }, { 2, "D.ANN" }, { 3, "" } };
    for (const auto& [index, name] : k_Cases) {
        std::string path = "old";
        EXPECT_EQ(FindMissionFiles(save, index, &path), 3);
        EXPECT_EQ(path, name.empty() ? "" : folder + name) << index;
    }
    // The path may be left out when only the number is wanted.
    EXPECT_EQ(FindMissionFiles(folder + "00000003.SGM", -1, nullptr), 0);
    EXPECT_EQ(FindMissionFiles("", -1, nullptr), 0);
}

TEST_F(MissionNotesTest, Damaged)
{
    ReadDamaged(ReadGameFile("ABOUTMSN.TXT"), [](std::span<const u8> damaged) {
        ReadMissionFile(damaged, "SAVE\\", { "AMBUSH.ANN", 0 });
    });
}
