/*
 * Builds the machine inventory and a file for each version of each machine from kits.txt and
 * machines.txt. The recipes are first grouped under their kits and machines; MachineWriter then
 * checks and writes the machines, lets the database read them, and fits the versions with what it
 * worked out. MachineFitter does the fitting, and WriteVariantText puts the result into words.
 * Numbers hold it all together: a machine's place in machines.txt gives its number, and that gives
 * the file names of its versions. The results go into the GameFolder, which puts them on disk
 * later.
 */
#include "packer/machines.h"

#include "core/base/byte_writer.h"
#include "core/base/envelope.h"
#include "core/base/text.h"
#include "gamedata/gear_database.h"
#include "packer/machine_fitter.h"
#include "packer/rules_text.h"
#include "packer/weapons.h"

#include <algorithm>

namespace fs = std::filesystem;

// Variants are numbered by machine, so that a new one does not rename those of others.
static constexpr u32 k_VariantsOfAMachine = 16;
// Goes into COUNTER.DAT. Shipped versions are numbered from 16 times the machine's number, so
// machine 255 ends at 0xFFF, just below; one more machine would run into this value.
static constexpr u32 k_FirstPlayersVariant = 0x1000;
static constexpr std::size_t k_LongestLaunchName = 12;

// The order matters: GetPicture makes the position, counted from 1, part of the file name.
static constexpr std::string_view k_Groups[] = { "light", "medium", "heavy", "assault" };

// The words behind "machine".
enum Column : std::size_t {
    // Word 0 is "machine" itself. The seven values of k_StatColumns fill the words 7 to 13, so
    // k_Places has to be 14; another value would move it and the perks behind it.
    k_Name = 1,
    k_Code,
    k_Kind,
    k_Group,
    k_Drive,
    k_Who,
    k_FirstStat,
    k_Places = 14,
    k_FirstPerk
};
// The order of the words in machines.txt and also that of setting them. Size comes first because
// the bounds of both movements are worked out from it.
static constexpr Stat k_StatColumns[] = { Stat::Size, Stat::Armor, Stat::Movement1, Stat::Movement2,
    Stat::Maneuverability, Stat::Sensors, Stat::FireControl };

namespace {

struct Kit
{
    // Word 1 is the name that versions refer to, word 2 the name a version gets by default;
    // changes follow from word 3 on.
    Recipe head;
    // Word 0 is the place, and the words behind it hold a weapon for each weight group, or "-".
    std::vector<Recipe> places;
};

struct Machine
{
    Recipe head;
    std::string about;
    std::vector<Recipe> versions; // lines of "fits" and "version"
};

// One way to fit a machine.
struct Version
{
    std::string name;
    char mark = '~'; // "^": hidden; "+": the player's own
    // Points into the list of kits that it was read from, which has to outlive the version and
    // must not grow meanwhile.
    const Kit* kit = nullptr;
    std::vector<std::string> changes;
};

} // namespace

// ---- reading ----------------------------------------------------------------------------------------------------

static std::vector<Kit> ReadKits(const fs::path& file)
{
    std::vector<Kit> kits;
    for (Recipe& recipe : ReadRecipes(file)) {
        // A "kit" line opens a kit, and the lines below belong to it until the next one. The last
        // entry is thus the open one, and a line before the first has nowhere to go.
        if (recipe.GetWord(0) == "kit")
            kits.push_back({ std::move(recipe), {} });
        else if (kits.empty())
            throw SampleError(recipe.GetPlace(), "stands above the first kit");
        else
            kits.back().places.push_back(std::move(recipe));
    }
    return kits;
}

static std::vector<Machine> ReadMachines(const fs::path& file)
{
    std::vector<Machine> machines;
    for (Recipe& recipe : ReadRecipes(file)) {
        const std::string& word = recipe.GetWord(0);
        // Works as in ReadKits, with the last machine as the open one, but only known words are
        // let in.
        if (word == "machine")
            machines.push_back({ std::move(recipe), {}, {} });
        else if (machines.empty())
            throw SampleError(recipe.GetPlace(), "stands above the first machine");
        else if (word == "text")
            AppendText(recipe, &machines.back().about);
        else if (word == "fits" || word == "version")
            machines.back().versions.push_back(std::move(recipe));
        else
            throw SampleError(recipe.GetPlace(), '"' + word + "\" is none of machine, text, fits, version");
    }
    return machines;
}

static const Kit& FindKit(const std::vector<Kit>& kits, const Recipe& recipe, const std::string& name)
{
    const auto kit = std::ranges::find_if(kits, [&](const Kit& other) { return other.head.GetWord(1) == name; });
    if (kit == kits.end())
        throw SampleError(recipe.GetPlace(), "kits.txt has no \"" + name + '"');
    return *kit;
}

static Version ReadVersion(const std::vector<Kit>& kits, const Recipe& recipe, std::string kit)
{
    Version version;
    // A mark in front is taken off before the kit is looked up: "^scout" finds "scout" and marks
    // the version "^". Without one the mark stays "~".
    if (kit.starts_with('^') || kit.starts_with('+')) {
        version.mark = kit.front();
        kit.erase(0, 1);
    }
    version.kit = &FindKit(kits, recipe, kit);
    version.name = version.kit->head.GetWord(2);
    return version;
}

// A "version" line gives one version: its name, its kit, then changes of its own. A "fits" line
// gives one for each kit it lists, named after the kit: "fits a ^b +c" makes three.
static std::vector<Version> ListVersions(const std::vector<Kit>& kits, const Recipe& recipe)
{
    std::vector<Version> versions;
    if (recipe.GetWord(0) == "version") {
        Version& version = versions.emplace_back(ReadVersion(kits, recipe, recipe.GetWord(2)));
        version.name = recipe.GetWord(1);
        for (std::size_t i = 3; i < recipe.GetCount(); ++i)
            version.changes.push_back(recipe.GetWord(i));
    } else {
        for (std::size_t i = 1; i < recipe.GetCount(); ++i)
            versions.push_back(ReadVersion(kits, recipe, recipe.GetWord(i)));
    }
    return versions;
}

// ---- writing ----------------------------------------------------------------------------------------------------

// One drawing serves all machines of a kind and weight: gear2.bmp.
static std::string GetPicture(const Recipe& machine)
{
    const auto group = std::ranges::find(k_Groups, machine.GetWord(k_Group));
    // A heavy strider gets "stri3.bmp". The group has to be a known one, as CheckWords makes sure
    // beforehand; an unknown one would count as 5.
    return machine.GetWord(k_Kind).substr(0, 4) + std::to_string(group - std::begin(k_Groups) + 1) + ".bmp";
}

static std::string WriteHead(const Recipe& machine, const std::string& about, const GameFolder& game)
{
    const Place& place = machine.GetPlace();
    if (machine.GetWord(k_Code).size() > k_LongestLaunchName)
        throw SampleError(place, '"' + machine.GetWord(k_Code) + "\" has more than twelve letters");
    // The text ends behind an open brace. The caller adds the versions, or nothing, and closes it.
    return "\n* " + Quote(place, machine.GetWord(k_Name), 63) + ' ' + Quote(place, machine.GetWord(k_Code)) + ' '
        + machine.GetWord(k_Kind) + " sms_" + machine.GetWord(k_Drive) + " r_" + machine.GetWord(k_Who) + " grp_"
        + machine.GetWord(k_Group) + ' ' + QuoteMedia(place, GetPicture(machine), game)
        + FormatText(" 0X%04X\n", ReadPlaces(machine, machine.GetWord(k_Places))) + Quote(place, about, 4096) + "\n{\n";
}

// The shell takes the first of each group for a word that it does not know.
static void CheckWords(const Recipe& machine)
{
    // Each list begins and ends with a blank, and the word is searched with a blank on both sides.
    // So "ear" does not pass as a part of "gear", nor does an empty word.
    static constexpr std::string_view k_Kinds = " gear smallgear largegear strider frame mount wheel hover vtol ";
    static constexpr std::pair<std::size_t, std::string_view> k_Words[]
        = { { k_Kind, k_Kinds }, { k_Group, " light medium heavy assault " }, { k_Drive, " none skate hover " },
              { k_Who, " none single multi " } };
    for (const auto& [index, known] : k_Words) {
        if (known.find(' ' + machine.GetWord(index) + ' ') == known.npos)
            throw SampleError(machine.GetPlace(), '"' + machine.GetWord(index) + "\" is none of" + std::string(known));
    }
}

static std::string WriteVariantText(const GearVariant& variant)
{
    // Goes from number to word, the reverse of LookupKeyword. The token has to be in the table,
    // since the result is used without a test for its end.
    const auto find = [](KeywordTable table, i32 token) {
        return std::string(std::ranges::find(table, token, &KeywordEntry::token)->name);
    };
    const HardpointBlock& block = variant.hardpoints;
    std::string text = "\nchassis \"" + variant.chassisName + "\"\nvariant \"" + variant.variantName
        + "\"\n\nHard_Point\n{\n" + FormatText("\tAmount = %u\n\tMain_Weapon = %u\n", block.Amount, block.Main_Weapon);
    // Amount serves as the length here, which holds because MachineFitter::Mount fills the slots
    // from the front without gaps.
    for (const HardpointSlot& slot : std::span(block.slots).first(block.Amount)) {
        text += '\t' + find(k_GearFileKeywords, slot.hardpoint) + ' '
            + find(k_WeaponTokens, slot.weapon + k_FirstWeaponToken) + ' ' + find(k_GearFileKeywords, slot.weaponClass)
            + ' ' + slot.fileName + FormatText(" %.3f\n", static_cast<f64>(slot.load));
    }

    text += "}\n\nDetection\n{\n";
    // Values are taken by position, here and for the stats below, so the names have to stand in
    // the order of the arrays.
    std::size_t i = 0;
    for (const char* name : { "IR/UV", "Radar", "Heat", "Ultrasonic", "Motion", "Magnetic" })
        text += FormatText("\t%s = %.1f\n", name, static_cast<f64>(variant.detection[i++]));
    text += "}\n\nStats\n{\n";
    i = 0;
    for (const char* name : { "Sensors", "FireControl", "Armor", "Size", "Maneuverabilty", "Movement1", "Movement2" })
        text += FormatText("\t%s = %d\n", name, variant.stats[i++]);

    const PerkFlawBlock& perks = variant.perkFlaws;
    // The second word of ratings is written before the first. The count is that of the taken
    // slots: eleven with eight at -1 gives 3.
    text += FormatText("}\n\nPerksFlaws \"0X%08X\" \"0X%08X\" \"%d\"", perks.ratings[1], perks.ratings[0],
        static_cast<int>(perks.ids.size() - static_cast<std::size_t>(std::ranges::count(perks.ids, -1))));
    // The words follow in slot order, and free slots add nothing, so there are as many as the
    // count says.
    for (const i32 id : perks.ids)
        text += id >= 0 ? ' ' + find(k_PerkFlawKeywords, id + k_FirstPerkFlawToken) : "";
    return text + "\n\n\n";
}

namespace {

// Writes the machines in two rounds, since fitting a version needs the chassis entry that the
// database makes from the inventory text. Write is meant for one call, as m_number runs on from
// machine to machine.
class MachineWriter
{
public:
    MachineWriter(const fs::path& rules, GearDatabase& database, GameFolder& game)
        : m_kits(ReadKits(rules / "kits.txt"))
        , m_database(database)
        , m_game(game)
    { }

    void Write(const std::vector<Machine>& machines)
    {
        // The shell's own reader fills in what follows from the words; the versions need it.
        std::vector<std::string> heads;
        std::string inventory = k_Counter;
        for (const Machine& machine : machines) {
            CheckWords(machine.head);
            // First round: each machine is closed at once, without versions. The head is kept so
            // that the second round need not make it again.
            inventory += heads.emplace_back(WriteHead(machine.head, machine.about, m_game)) + "}\n";
        }
        m_database.gearInventory.Read(WrapPlainText(inventory));

        inventory = k_Counter;
        for (const Machine& machine : machines) {
            const ChassisEntry* chassis = m_database.gearInventory.FindChassis(machine.head.GetWord(k_Name));
            // Machines are looked up by name but counted by place. Two of the same name lead to
            // the same entry, whose number cannot match both places, so one of them ends here.
            if (chassis->number != ++m_number)
                throw SampleError(machine.head.GetPlace(), "another machine is called \"" + chassis->name + '"');
            // Machines count from 1 and heads from 0.
            inventory += heads[m_number - 1] + WriteVersions(machine, *chassis) + "}\n";
        }
        const std::vector<u8> image = WrapPlainText(inventory);
        m_database.gearInventory.Read(image); // adds the versions
        m_game.AddArchived("GRINVTRY", "TXT", ToText(image));

        ByteWriter counter;
        counter.WriteU32(k_FirstPlayersVariant);
        m_game.AddFile("data/COUNTER.DAT", counter.Take());
        // Counts the machines for network games after the last reading of the inventory, from the
        // database's own entries.
        m_game.AddFile("MSTRGEAR.BIN",
            WriteNetworkNumbers(std::ranges::count(
                m_database.gearInventory.GetChassis(), Availability::Multi, &ChassisEntry::availability)));
    }

private:
    static constexpr const char* k_Counter = "\"COUNTER.DAT\"\n";

    // By which the players of a network game tell each other what they fly: one for each machine of such games.
    static std::vector<u8> WriteNetworkNumbers(std::ptrdiff_t machines)
    {
        const u32 count = static_cast<u32>(machines);
        ByteWriter numbers;
        numbers.WriteU32(0);
        // The number of bytes behind this word: two more words and then two for each machine.
        // Three machines give 2 * 4 * 4 = 32, which is 8 + 24.
        numbers.WriteU32(2 * sizeof(u32) * (count + 1));
        numbers.WriteU32(0);
        numbers.WriteU32(count);
        for (u32 number = 1; number <= count; ++number) {
            numbers.WriteU32(sizeof(number));
            numbers.WriteU32(number);
        }
        return numbers.Take();
    }

    // Those that came with the game. The player's own stand in a file that the shell writes again.
    std::string WriteVersions(const Machine& machine, const ChassisEntry& chassis)
    {
        std::string shipped, own;
        // Machine 3 starts at 48, so its files are 00000030.VAR, 00000031.VAR and so on. A version
        // put in between moves the numbers of the later ones of the same machine only.
        u32 number = chassis.number * k_VariantsOfAMachine;
        for (const Recipe& recipe : machine.versions) {
            for (const Version& version : ListVersions(m_kits, recipe)) {
                const std::string name = FormatText("%08X", number++);
                const std::string line = "\t+ " + Quote(recipe.GetPlace(), version.name, 63) + " \"";
                // The player's own versions are listed without a mark and go to a list apart, but
                // their numbers come from the same row and their .VAR files are made in the same
                // way.
                if (version.mark == '+')
                    own += line + name + "\"\n";
                else
                    shipped += line + version.mark + name + "\"\n";
                m_game.AddFile("data/" + name + ".VAR", ToText(WrapPlainText(Fit(machine, chassis, recipe, version))));
            }
        }
        // The number is now one past the last used. Sixteen versions of machine 3 take 48 to 63
        // and end at 64, where machine 4 starts; one more would take that machine's first file
        // name.
        if (number > (chassis.number + 1) * k_VariantsOfAMachine)
            throw SampleError(machine.head.GetPlace(), "has more than 16 versions");
        // The first shipped line has to bear "~", so the mark must be found before the line ends.
        // Without a shipped version the text is empty and fails the first test.
        if (!shipped.starts_with("\t+ \"") || shipped.find("\"~") > shipped.find('\n'))
            throw SampleError(machine.head.GetPlace(), "needs a first version that stays: no \"^\" or \"+\"");
        if (!own.empty())
            m_game.AddFile(FormatText("data/%08X.TXT", chassis.number), ToText(WrapPlainText("{\n" + own + "}\n")));
        return shipped;
    }

    std::string Fit(const Machine& machine, const ChassisEntry& chassis, const Recipe& recipe, const Version& version)
    {
        // Starts afresh for each version and goes from the general to the special: values and
        // perks of the machine, then the kit, then the changes of the version. Later steps
        // override or build on the earlier ones.
        MachineFitter fitter(m_database, chassis);
        fitter.variant.chassisName = chassis.name;
        fitter.variant.variantName = version.name;
        std::size_t column = k_FirstStat;
        for (const Stat stat : k_StatColumns)
            fitter.SetStat(machine.head, stat, machine.head.GetInteger(column++), Strictness::Refuse);
        // Kinds below this bound get the arm, with a rating of 1, before their own perks are
        // added.
        if (chassis.type < k_KindsWithHands)
            fitter.Change(machine.head, "ManipulatorArm", Strictness::Refuse);
        for (column = k_FirstPerk; column < machine.head.GetCount(); ++column)
            fitter.Change(machine.head, machine.head.GetWord(column), Strictness::Refuse);

        const Kit& kit = *version.kit;
        // A kit serves many machines, so its changes are made to fit. Those of the machine and the
        // version are meant for this one, and there a misfit is an error.
        for (std::size_t i = 3; i < kit.head.GetCount(); ++i)
            fitter.Change(kit.head, kit.head.GetWord(i), Strictness::Fit);
        const std::size_t group = static_cast<std::size_t>(chassis.weightGroup);
        for (const Recipe& place : kit.places) {
            // The weight group is itself the index of the word, as word 0 holds the place. The two
            // are joined to a change such as "a=CODE*2"; "-" leaves the place as it is.
            if (place.GetWord(group) != "-")
                fitter.Change(place, place.GetWord(0) + '=' + place.GetWord(group), Strictness::Fit);
        }
        for (const std::string& change : version.changes)
            fitter.Change(recipe, change, Strictness::Refuse);

        // Waits until all changes are made, because kit and version can still alter the sensors.
        // Each kind of detection gets the same value: sensors of 2 give 2.0, of -1 give 0.5.
        fitter.variant.detection.fill(1.0f + 0.5f * static_cast<f32>(fitter.variant.GetStat(Stat::Sensors)));
        return WriteVariantText(fitter.variant);
    }

    // Constant because the versions point into it while they are written.
    const std::vector<Kit> m_kits;
    GearDatabase& m_database;
    GameFolder& m_game;
    u32 m_number = 0; // of the machine
};

} // namespace

// The database is changed as well: afterwards its inventory holds the machines with their
// versions.
void PackMachines(const fs::path& rules, GearDatabase& database, GameFolder& game)
{
    MachineWriter(rules, database, game).Write(ReadMachines(rules / "machines.txt"));
}
