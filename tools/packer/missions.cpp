/*
 * Turns the people, missions and grounds that are edited as text into lists and records for the
 * game's folder. Each source is read as recipes, one a line, and a recipe's words name the thing
 * and describe it. Missions take two passes: the first checks and stores each mission and gathers
 * the campaign's titles, the second writes the lists and looks up where each campaign mission
 * leads, which needs all those titles. Some slips just warn and packing goes on; others throw
 * SampleError.
 */
#include "packer/missions.h"

#include "core/base/byte_writer.h"
#include "core/base/crc32.h"
#include "core/base/envelope.h"
#include "core/base/text.h"
#include "gamedata/gear_database.h"
#include "gamedata/mission_header.h"
#include "gamedata/mission_record.h"
#include "packer/rules_text.h"

#include <algorithm>
#include <regex>
#include <set>
#include <sstream>

namespace fs = std::filesystem;

// What the game has room for.
static constexpr std::size_t k_LongestName = 12;
// One less than the 16 of the fields that titles and the files of grounds are written to.
static constexpr std::size_t k_LongestTitle = 15;
// Going over this warns, and the pilot is packed all the same.
static constexpr std::size_t k_MostPilots = 20;

// Gives at most one warning: the version is looked up on the chassis found, so an unknown machine
// ends the check.
static void CheckMachine(
    const GearDatabase& database, const Place& place, const std::string& machine, const std::string& version)
{
    const ChassisEntry* chassis = database.gearInventory.FindChassis(machine);
    if (chassis == nullptr)
        Warn(place, "there is no machine \"" + machine + '"');
    else if (chassis->FindVariant(version) == nullptr)
        Warn(place, "there is no version \"" + version + "\" of the " + machine);
}

// ---- people -----------------------------------------------------------------------------------------------------

static std::string WritePilot(const Recipe& recipe, const std::string& biography, const GameFolder& game)
{
    const Place& place = recipe.GetPlace();
    // One word names both files: ACE in word 2 makes the record ask for ace.bmp and ace.wav.
    const std::string media = ToLower(recipe.GetWord(2));
    return "name " + Quote(place, recipe.GetWord(1), k_LongestName) + "\npicture "
        + QuoteMedia(place, media + ".bmp", game) + "\nsayname " + QuoteMedia(place, media + ".wav", game)
        + "\ndfltgear " + Quote(place, recipe.GetWord(3)) + ' ' + Quote(place, recipe.GetWord(4))
        + FormatText(
            "\ndifficulty %d\nsorties %d\nkills %d\n", recipe.GetInteger(5), recipe.GetInteger(6), recipe.GetInteger(7))
        + "biography {\n" + Quote(place, biography) + "\n}\n";
}

// Text lines behind a pilot are joined to its biography. The pilot becomes a line of the table
// GAMECHRS and a CHR record of its own, tied together by word 2.
void PackPilots(const fs::path& rules, const GearDatabase& database, GameFolder& game)
{
    const fs::path file = rules / "pilots.txt";
    const std::vector<Recipe> recipes = ReadRecipes(file);
    std::string table = "0X00000000\n\n{\n";
    std::size_t count = 0;
    for (auto recipe = recipes.begin(); recipe != recipes.end();) {
        // Steps past the pilot first: the loop over its texts moves the same iterator, so the
        // outer loop goes on at the next line that isn't text.
        const Recipe& pilot = *recipe++;
        if (pilot.GetWord(0) != "pilot")
            throw SampleError(pilot.GetPlace(), "belongs to no pilot");
        std::string biography;
        for (; recipe != recipes.end() && recipe->GetWord(0) == "text"; ++recipe)
            AppendText(*recipe, &biography);

        // Word 2 names the record and goes into the table between bare quotes, so it has to be
        // plain letters and digits before either is written.
        CheckName(pilot.GetPlace(), pilot.GetWord(2));
        if (++count > k_MostPilots)
            Warn(pilot.GetPlace(), "is one too many: saved games have room for 20 people");
        CheckMachine(database, pilot.GetPlace(), pilot.GetWord(3), pilot.GetWord(4));
        table += "\t+ " + Quote(pilot.GetPlace(), pilot.GetWord(1)) + "\t\"" + pilot.GetWord(2) + "\"\n";
        game.AddArchived(pilot.GetWord(2), "CHR", ToText(WrapPlainText(WritePilot(pilot, biography, game))));
    }
    game.AddArchived("GAMECHRS", "TXT", ToText(WrapPlainText(table + "}\n\n")));

    // The player's own. Their files are numbered from here.
    game.AddFile("data/CHINVTRY.TXT", ToText(WrapPlainText("0X00000100\n\n{\n}\n\n")));
}

// ---- missions ---------------------------------------------------------------------------------------------------

namespace {

// Gathers the lists in its members while Pack runs and hands them to the game at the end. The
// database and the game are borrowed and must outlive it.
class MissionPacker
{
public:
    MissionPacker(const fs::path& sample, const GearDatabase& database, GameFolder& game)
        : m_folder(sample / "rules" / "missions")
        , m_strings(ReadLetters(sample / "layout" / "STRINGS.LDL"))
        , m_people(ReadLetters(sample / "rules" / "pilots.txt"))
        , m_database(database)
        , m_game(game)
    { }

    void Pack(const std::vector<Recipe>& list)
    {
        // The pointers lead into list, which has to stay unchanged until both passes are done.
        std::vector<std::pair<const Recipe*, MissionRecord>> missions;
        for (const Recipe& recipe : list) {
            if (recipe.GetWord(0) == "network") {
                PackNetworkMission(recipe);
                continue;
            }
            missions.emplace_back(&recipe, PackMission(recipe));
            // Titles are kept in quotes so that a search for "Ice" doesn't hit "Ice Storm". Those
            // of training and past missions stay out and don't count as a next mission.
            if (recipe.GetWord(0) == "campaign")
                m_titles += '"' + missions.back().second.title + '"';
        }
        // A second pass, since a mission may lead to one further down the list, whose title the
        // first pass had not met yet.
        for (const auto& [recipe, mission] : missions)
            AddToList(*recipe, mission);

        m_game.AddArchived("SPRMSNDB", "TXT", m_campaign);
        m_game.AddArchived("SPTMSNDB", "TXT", m_training);
        m_game.AddArchived("ABOUTMSN", "TXT", ToText(m_about.Take()));
    }

private:
    fs::path GetFile(const Recipe& recipe) const { return recipe.GetFile(m_folder, 1, ".MSN"); }

    MissionRecord PackMission(const Recipe& recipe)
    {
        CheckName(recipe.GetPlace(), recipe.GetWord(1));
        const fs::path file = GetFile(recipe);
        // The record is parsed from the very bytes that are archived below, so its checks see what
        // the game gets.
        const std::vector<u8> image = WrapPlainText(ReadRulesText(file));
        MissionRecord mission;
        mission.Read(image);
        CheckWords(file, mission);
        if (mission.title.empty() || mission.title.size() > k_LongestTitle)
            throw SampleError(FindLine(file, "title"), "needs a title of at most 15 letters");
        // The key is the list and the title, such as "training Ice Storm", so one title may stand
        // once in each list.
        if (!m_known.insert(recipe.GetWord(0) + ' ' + mission.title).second)
            throw SampleError(
                FindLine(file, "title"), "another mission has this title, and would be played in its place");
        if (mission.fileName.empty() || mission.fileName.size() > k_LongestName)
            Warn(FindLine(file, "filename"), "needs a filename of 1 to 12 letters: the game plays what it names");
        QuoteMedia(FindLine(file, "brief_image"), mission.briefImage, m_game);
        CheckFilms(file);
        for (const MissionCharacter& character : mission.allowedCharacters) {
            if (m_people.find('"' + character.name + '"') == m_people.npos)
                Warn(FindLine(file, character.name), "pilots.txt has no \"" + character.name + '"');
        }
        // An empty machine means that the mission requires none.
        if (const auto& [machine, version] = mission.requiredGear; !machine.empty())
            CheckMachine(m_database, FindLine(file, "required_gear"), machine, version);
        m_game.AddArchived(recipe.GetWord(1), "MSN", ToText(image));
        return mission;
    }

    // The shell passes over a word that it does not know, takes what follows an open block for its text, and reads on
    // at a wrong place behind a wrong number of people.
    static void CheckWords(const fs::path& file, const MissionRecord& mission)
    {
        // Quoted text may hold any words or braces, so each string becomes a blank before the
        // split. Where the closing quote is missing, npos + 1 wraps to 0 and the count becomes
        // huge, which replace cuts at the end of the text.
        std::string text = ReadRulesText(file);
        for (std::size_t start; (start = text.find('"')) != text.npos;)
            text.replace(start, text.find('"', start + 1) + 1 - start, " ");
        std::istringstream words(text);
        std::string last;
        bool isOpen = false;
        std::size_t people = 0;
        for (std::string word; words >> word;) {
            // Blocks don't nest: "{" while one is open and "}" while none is are both warned of.
            // The state then follows the brace just read, and the check goes on from there.
            if (word == "{" || word == "}") {
                if (isOpen == (word == "{"))
                    Warn(FindLine(file, last), "a brace is missing here or above");
                isOpen = word == "{";
            } else if (word.find_first_of("0123456789") > 1) { // neither 3 nor -3
                // Words without digits come here too, since npos is greater than 1. The last one
                // read shows where a brace is missing.
                last = word;
                // The bool adds 1 for each word that ends in _allow, in capitals or not.
                people += ToLower(word).ends_with("_allow");
                if (LookupKeyword(k_MissionKeywords, word) == nullptr && LookupKeyword(k_WeaponTokens, word) == nullptr)
                    Warn(FindLine(file, word), '"' + word + "\" is no word that missions have");
            }
        }
        if (isOpen)
            Warn(FindLine(file, last), "the last block is not closed");
        if (people != mission.allowedCharacters.size())
            Warn(FindLine(file, "squad_allowed"), "needs the number of people in its list: " + std::to_string(people));
    }

    // The game takes any other size for none, and shows a film of nothing.
    void CheckFilms(const fs::path& file) const
    {
        // The second group takes what follows the name if it begins with a digit, up to the next
        // blank. So 640x360 is caught whole and then fails k_Size, which wants a capital X and no
        // leading zeros. A film without a size leaves the group empty and passes.
        static const std::regex k_Film(R"re(\b(?:brief|intro|outro)_video[ \t]+"([^"\n]+)"[ \t]*(\d[^ \t\r\n]*)?)re");
        static const std::regex k_Size(R"([1-9]\d*X[1-9]\d*)");
        const std::string text = ReadRulesText(file);
        for (std::sregex_iterator film(text.begin(), text.end(), k_Film), end; film != end; ++film) {
            const std::string name = film->str(1), size = film->str(2);
            // An empty list of media names turns this check off.
            if (!m_game.GetMediaNames().empty() && !m_game.HasFile("SHELL/MOVIES/" + name))
                Warn(FindLine(file, film->str()), "there is no film \"" + name + '"');
            if (!size.empty() && !std::regex_match(size, k_Size))
                throw SampleError(FindLine(file, film->str()), '"' + size + "\" is no size of a film, like 640X360");
        }
    }

    void AddToList(const Recipe& recipe, const MissionRecord& mission)
    {
        const std::string& list = recipe.GetWord(0);
        // With the title Ice Storm, word 1 M01 and word 2 "First Day" this is: mission "Ice Storm"
        // "First Day" "M01".
        const std::string entry = "mission " + Quote(recipe.GetPlace(), mission.title) + ' '
            + Quote(recipe.GetPlace(), recipe.GetWord(2)) + " \"" + recipe.GetWord(1) + "\"\n";
        if (list == "campaign") {
            m_campaign += entry;
            // Needs m_titles complete, so this can't move into the first pass.
            CheckChain(GetFile(recipe), mission);
            AddSummary(recipe, mission);
        } else if (list == "training") {
            m_training += entry;
        } else if (list == "past") {
            if (mission.title != recipe.GetWord(1))
                Warn(FindLine(GetFile(recipe), "title"), "the title of a past mission is the name of its file");
            m_game.AddFile(
                "mission/" + recipe.GetWord(1) + ".ann", WriteNotes(recipe, "", MissionHeader::k_SinglePlayer));
        } else {
            throw SampleError(recipe.GetPlace(), '"' + list + "\" is none of campaign, training, past, network");
        }
    }

    // Each outcome leads to a mission or to the text that ends the campaign.
    void CheckChain(const fs::path& file, const MissionRecord& mission) const
    {
        // A name passes as a title of the campaign, or where STRINGS.LDL has it in quotes behind
        // string2 and a tab.
        for (const std::string& next : mission.results) {
            if (m_titles.find('"' + next + '"') == m_titles.npos
                && m_strings.find("string2\t\"" + next + '"') == m_strings.npos)
                Warn(FindLine(file, '"' + next + '"'), "no mission of the campaign is called \"" + next + '"');
        }
    }

    // What the list of saved games says about one from before or after this mission, or from within.
    void AddSummary(const Recipe& recipe, const MissionRecord& mission)
    {
        static constexpr const char* k_Moments[] = { "", ", halfway", ", after it" }; // as the shell numbers them
        m_game.AddArchived(recipe.GetWord(1), "TXT", mission.brief);
        // Three records a mission: "First Day" in word 2 gives "First Day", "First Day, halfway"
        // and "First Day, after it". The middle one begins with the fileName, the others with the
        // title.
        for (u32 moment = 0; moment < std::size(k_Moments); ++moment) {
            m_about.WriteField(moment == 1 ? mission.fileName : mission.title, 16);
            m_about.WriteField(recipe.GetWord(2) + k_Moments[moment], 64);
            m_about.WriteField(recipe.GetWord(1) + ".TXT", 16);
            m_about.WriteField(mission.briefImage, 16);
            m_about.WriteU32(moment);
            // Brings the record to 128: 16 + 64 + 16 + 16 + 4 + 12.
            m_about.WriteField("", 12);
        }
    }

    // A briefing, and notes that tell the kinds of games it is for.
    void PackNetworkMission(const Recipe& recipe)
    {
        // The bits are joined: duel and teams give 0x04 | 0x08 = 0x0C. The word space adds no bit,
        // so on its own it leaves games at 0 and the check behind the loop throws.
        static constexpr std::pair<std::string_view, u32> k_Games[] = { { "duel", 0x04 }, { "alone", 0x01 },
            { "beacons", 0x10 }, { "teams", 0x08 }, { "flags", 0x20 }, { "space", 0 } };
        const Place& place = recipe.GetPlace();
        CheckName(place, recipe.GetWord(1));
        u32 games = 0;
        // Words 0 to 2 are the list, the name of the files and the text for the notes; the kinds
        // of games follow.
        for (std::size_t i = 3; i < recipe.GetCount(); ++i) {
            const auto game = std::ranges::find(k_Games, recipe.GetWord(i), &std::pair<std::string_view, u32>::first);
            if (game == std::end(k_Games))
                throw SampleError(
                    place, '"' + recipe.GetWord(i) + "\" is none of duel, alone, beacons, teams, flags, space");
            games |= game->second;
        }
        if (games == 0)
            throw SampleError(place, "needs a kind of game: duel, alone, beacons, teams or flags");

        const std::string briefing = ReadLetters(recipe.GetFile(m_folder, 1, ".TXT"));
        const std::string file = "mission/" + recipe.GetWord(1);
        m_game.AddFile(file + ".txt", (recipe.Has("space") ? "<space>\n" : "") + briefing);
        m_game.AddFile(file + ".ann", WriteNotes(recipe, recipe.GetWord(1) + ".txt", games));
    }

    // The head of a file of mission notes, as far as the shell reads it.
    static std::vector<u8> WriteNotes(const Recipe& recipe, const std::string& briefingFile, u32 lists)
    {
        const std::string& name = recipe.GetWord(1);
        ByteWriter notes;
        // Taken over the bare name, without .ann and in the case that the recipe has.
        notes.WriteU32(Crc32(AsBytes(name)));
        notes.WriteU32(0);
        notes.WriteU32(sizeof(u32)); // the block that follows, with this number
        // The length of the block counts from here, without the three numbers before it.
        const std::size_t start = notes.GetSize();
        notes.WriteField(recipe.GetWord(2), recipe.GetWord(2).size() + 1);
        notes.WriteField(briefingFile, briefingFile.size() + 1 + 65);
        notes.WriteU32(lists);
        // Pads the block to 267. Ten letters in word 2 and a briefing file of eight take 11 + 74 +
        // 4 = 89, which leaves 178.
        notes.WriteField("", 267 - (notes.GetSize() - start));
        return notes.Take();
    }

    const fs::path m_folder;
    // Whole texts, read once and then searched for names in quotes.
    const std::string m_strings, m_people;
    const GearDatabase& m_database;
    GameFolder& m_game;

    std::string m_titles;          // of the campaign
    std::set<std::string> m_known; // lists with titles
    std::string m_campaign, m_training;
    ByteWriter m_about;
};

} // namespace

void PackMissions(const fs::path& sample, const GearDatabase& database, GameFolder& game)
{
    // The recipes are a temporary that lives until Pack returns, which the pointers kept in Pack
    // rely on.
    MissionPacker(sample, database, game).Pack(ReadRecipes(sample / "rules" / "missions.txt"));
}

// ---- grounds ----------------------------------------------------------------------------------------------------

void PackTerrains(const fs::path& rules, GameFolder& game)
{
    // Two lists in step: the nth line of INSTACTN is the name and the nth field of INSTCTNF the
    // file of the same ground, so one loop fills both.
    std::string names;
    ByteWriter files;
    for (const Recipe& recipe : ReadRecipes(rules / "terrains.txt")) {
        for (const std::size_t word : { 0, 1 }) {
            if (recipe.GetWord(word).size() > k_LongestTitle)
                Warn(recipe.GetPlace(), '"' + recipe.GetWord(word) + "\" has more than 15 letters");
        }
        names += recipe.GetWord(0) + "\r\n";
        files.WriteField(recipe.GetWord(1), 16);
    }
    game.AddArchived("INSTACTN", "TXT", names);
    game.AddArchived("INSTCTNF", "TXT", ToText(files.Take()));
}
