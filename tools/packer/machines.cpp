#include "packer/machines.h"

#include "core/base/byte_writer.h"
#include "core/base/envelope.h"
#include "core/base/text.h"
#include "gamedata/gear_database.h"
#include "packer/rules_text.h"
#include "packer/weapons.h"

#include <algorithm>
#include <bit>

namespace fs = std::filesystem;

// Variants are numbered by machine, so that a new one does not rename those of others.
static constexpr u32 k_VariantsOfAMachine = 16;
static constexpr u32 k_FirstPlayersVariant = 0x1000;
static constexpr std::size_t k_LongestLaunchName = 12;

static constexpr std::string_view k_StatNames[]
    = { "sensors", "fire", "armour", "size", "agility", "walk", "second" }; // as in Stat
static constexpr std::string_view k_Groups[] = { "light", "medium", "heavy", "assault" };

namespace {

struct Kit
{
    Recipe head;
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
    const Kit* kit = nullptr;
    std::vector<std::string> changes;
};

enum class Strictness { Fit, Refuse }; // what does not fit the machine: made to fit, or a mistake

// Perks and flaws that the workshop does not let stand together.
bool IsContradicted(const PerkRatings& ratings, i32 id)
{
    static constexpr std::pair<i32, i32> k_Pairs[] = { { 0, 37 }, { 26, 38 }, { 11, 40 }, { 17, 41 }, { 18, 42 },
        { 19, 43 }, { 20, 44 }, { 23, 35 }, { 21, 36 }, { 22, 34 } };
    return std::ranges::any_of(k_Pairs, [&](const auto& pair) {
        return (pair.first == id && GetPerkRating(ratings, pair.second) > 0)
            || (pair.second == id && GetPerkRating(ratings, pair.first) > 0);
    });
}

// Fits one version of a machine.
class Fitter
{
public:
    Fitter(const GearDatabase& rules, const ChassisEntry& chassis)
        : m_rules(rules)
        , m_chassis(chassis)
    { }

    // NAME=VALUE, as kits.txt explains it.
    void Change(const Recipe& recipe, const std::string& change, Strictness strictness)
    {
        const std::size_t equals = std::min(change.find('='), change.size());
        const std::string name = change.substr(0, equals);
        const std::string value = change.substr(std::min(equals + 1, change.size()));
        const auto stat = std::ranges::find(k_StatNames, name);
        if (stat != std::end(k_StatNames))
            ChangeStat(recipe, static_cast<Stat>(stat - std::begin(k_StatNames)), value, strictness);
        else if (name.size() == 1)
            Mount(recipe, name, value, strictness);
        else
            AddPerk(recipe, name, value.empty() ? 1 : ParseInt(value), strictness);
    }

    void SetStat(const Recipe& recipe, Stat stat, i32 value, Strictness strictness)
    {
        const auto [lower, upper] = GetBounds(stat);
        if (strictness == Strictness::Refuse && (value < lower || value > upper)) {
            throw SampleError(recipe.GetPlace(),
                FormatText("%s %d: this machine can have %d to %d",
                    std::string(k_StatNames[static_cast<std::size_t>(stat)]).c_str(), value, lower, upper));
        }
        variant.SetStat(stat, std::clamp(value, lower, std::max(lower, upper)));
    }

    void Mount(const Recipe& recipe, const std::string& place, const std::string& weapon, Strictness strictness)
    {
        const unsigned places = ReadPlaces(recipe, place);
        const std::size_t star = std::min(weapon.find('*'), weapon.size());
        const std::string code = weapon.substr(0, star);
        const KeywordEntry* token = LookupKeyword(k_WeaponTokens, code);
        const i32 id = token != nullptr ? token->token - k_FirstWeaponToken : -1;
        const WeaponInventoryEntry* entry = m_rules.weaponInventory.FindWeapon(id);
        if (entry == nullptr)
            throw SampleError(recipe.GetPlace(), "there is no weapon \"" + code + '"');

        const WeaponMount* mount = entry->mounts.FindByIdAndFlags(m_chassis.type, places);
        if (mount == nullptr || (m_chassis.hardpoints & places) == 0) {
            if (strictness == Strictness::Refuse)
                throw SampleError(recipe.GetPlace(), "this machine cannot carry " + code + " on place " + place);
            return;
        }
        const i32 size = variant.GetStat(Stat::Size), needed = m_rules.weaponTable.At(id).size;
        if (size < needed)
            throw SampleError(recipe.GetPlace(), m_chassis.name + " is too small for " + code);
        i32 loads = entry->ammoless ? 0 : star < weapon.size() ? ParseInt(weapon.substr(star + 1)) : 1;
        const i32 room = std::min(entry->maximumLoads, m_rules.ammoLoadTable.GetLoad(size, needed));
        if (loads > room && strictness == Strictness::Refuse)
            throw SampleError(recipe.GetPlace(), FormatText("there is room for %d loads of %s", room, code.c_str()));
        loads = std::min(loads, room);

        HardpointBlock& block = variant.hardpoints;
        const i32 hardpoint = k_FirstHardpoint + std::countr_zero(places);
        HardpointSlot* slot = std::ranges::find_if(
            block.slots, [&](const HardpointSlot& other) { return !other.used || other.hardpoint == hardpoint; });
        if (slot == block.slots.end())
            throw SampleError(recipe.GetPlace(), m_chassis.name + " carries more than seven weapons");
        *slot = { true, hardpoint, id, entry->weaponClass, mount->modelName, static_cast<f32>(loads) };
        block.Amount = static_cast<u32>(std::ranges::count(block.slots, true, &HardpointSlot::used));
        block.Main_Weapon = 1;
    }

    void AddPerk(const Recipe& recipe, const std::string& name, i32 rating, Strictness strictness)
    {
        const KeywordEntry* token = LookupKeyword(k_PerkFlawKeywords, name);
        if (token == nullptr || token->token < k_FirstPerkFlawToken)
            throw SampleError(recipe.GetPlace(), '"' + name + "\" is neither a value nor a perk or flaw");
        const i32 id = token->token - k_FirstPerkFlawToken;
        if (rating < 1 || rating >= 1 << GetPerkRatingBits(id))
            throw SampleError(recipe.GetPlace(), name + " has no rating of " + std::to_string(rating));
        PerkFlawBlock& block = variant.perkFlaws;
        if (IsContradicted(block.ratings, id)) {
            if (strictness == Strictness::Refuse)
                throw SampleError(recipe.GetPlace(), name + " contradicts another perk or flaw of this machine");
            return;
        }
        auto* slot = std::ranges::find(block.ids, id);
        if (slot == block.ids.end())
            slot = std::ranges::find(block.ids, -1);
        if (slot == block.ids.end())
            throw SampleError(recipe.GetPlace(), m_chassis.name + " has more than eleven perks and flaws");
        *slot = id;
        SetPerkRating(block.ratings, id, rating);
    }

    GearVariant variant;

private:
    void ChangeStat(const Recipe& recipe, Stat stat, const std::string& value, Strictness strictness)
    {
        const bool relative = value.starts_with('+') || value.starts_with('-');
        const i32 number = ParseInt(value);
        SetStat(recipe, stat, relative ? variant.GetStat(stat) + number : number, strictness);
    }

    // How far the workshop lets the player go.
    std::pair<i32, i32> GetBounds(Stat stat) const
    {
        const ChassisLimits& limits = m_chassis.limits;
        const i32 size = variant.GetStat(Stat::Size);
        const ManeuverRow& agility = m_rules.maneuverTable.Get(MovementType::Walker);
        switch (stat) {
        case Stat::Sensors: return { m_rules.sensorRange.lower, std::min(m_rules.sensorRange.upper, limits.sensors) };
        case Stat::FireControl:
            return { m_rules.fireControlRange.lower, std::min(m_rules.fireControlRange.upper, limits.fireControl) };
        case Stat::Armor: return { 1, std::min(m_rules.armorTable.GetMaxRating(m_chassis.type), limits.armor) };
        case Stat::Size: return { 1, 15 };
        case Stat::Maneuverability: return { agility.lower, std::min(agility.upper, limits.maneuverability) };
        case Stat::Movement1:
            return { 1, std::min(m_rules.maxMpTable.GetMaxMp(MovementType::Walker, size), limits.movement1) };
        case Stat::Movement2:
            if (m_chassis.secondaryMovement == SecondaryMovement::None)
                return { 0, 0 };
            return { 0, std::min(m_rules.maxMpTable.GetMaxMp(MovementType::Ground, size), limits.movement2) };
        }
        return {};
    }

    const GearDatabase& m_rules;
    const ChassisEntry& m_chassis;
};

} // namespace

// ---- reading ----------------------------------------------------------------------------------------------------

static std::vector<Kit> ReadKits(const fs::path& file)
{
    std::vector<Kit> kits;
    for (Recipe& recipe : ReadRecipes(file)) {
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

static std::vector<Version> ListVersions(const std::vector<Kit>& kits, const Recipe& recipe)
{
    std::vector<Version> versions;
    if (recipe.GetWord(0) == "version") {
        Version& version = versions.emplace_back();
        version.name = recipe.GetWord(1);
        version.kit = &FindKit(kits, recipe, recipe.GetWord(2));
        for (std::size_t i = 3; i < recipe.GetCount(); ++i)
            version.changes.push_back(recipe.GetWord(i));
        return versions;
    }
    for (std::size_t i = 1; i < recipe.GetCount(); ++i) {
        std::string name = recipe.GetWord(i);
        Version& version = versions.emplace_back();
        if (name.starts_with('^') || name.starts_with('+')) {
            version.mark = name.front();
            name.erase(0, 1);
        }
        version.kit = &FindKit(kits, recipe, name);
        version.name = version.kit->head.GetWord(2);
    }
    return versions;
}

// ---- writing ----------------------------------------------------------------------------------------------------

// One drawing serves all machines of a kind and weight: gear2.bmp.
static std::string GetPicture(const Recipe& machine)
{
    const auto group = std::ranges::find(k_Groups, machine.GetWord(4));
    return machine.GetWord(3).substr(0, 4) + std::to_string(group - std::begin(k_Groups) + 1) + ".bmp";
}

static std::string WriteHead(const Recipe& machine, const std::string& about, const GameFolder& game)
{
    const Place& place = machine.GetPlace();
    if (machine.GetWord(2).size() > k_LongestLaunchName)
        throw SampleError(place, '"' + machine.GetWord(2) + "\" has more than twelve letters");
    return "\n* " + Quote(place, machine.GetWord(1), 63) + ' ' + Quote(place, machine.GetWord(2)) + ' '
        + machine.GetWord(3) + " sms_" + machine.GetWord(5) + " r_" + machine.GetWord(6) + " grp_" + machine.GetWord(4)
        + ' ' + QuoteMedia(place, GetPicture(machine), game)
        + FormatText(" 0X%04X\n", ReadPlaces(machine, machine.GetWord(14))) + Quote(place, about, 4096) + "\n{\n";
}

// The shell takes the first of each group for a word that it does not know.
static void CheckWords(const Recipe& machine)
{
    static constexpr std::string_view k_Kinds = " gear smallgear largegear strider frame mount wheel hover vtol ";
    static constexpr std::pair<std::size_t, std::string_view> k_Words[] = { { 3, k_Kinds },
        { 4, " light medium heavy assault " }, { 5, " none skate hover " }, { 6, " none single multi " } };
    for (const auto& [index, known] : k_Words) {
        if (known.find(' ' + machine.GetWord(index) + ' ') == known.npos)
            throw SampleError(machine.GetPlace(), '"' + machine.GetWord(index) + "\" is none of" + std::string(known));
    }
}

static std::string WriteVariantText(const GearVariant& variant)
{
    const auto find = [](KeywordTable table, i32 token) {
        return std::string(std::ranges::find(table, token, &KeywordEntry::token)->name);
    };
    const HardpointBlock& block = variant.hardpoints;
    std::string text = "\nchassis \"" + variant.chassisName + "\"\nvariant \"" + variant.variantName
        + "\"\n\nHard_Point\n{\n" + FormatText("\tAmount = %u\n\tMain_Weapon = %u\n", block.Amount, block.Main_Weapon);
    for (const HardpointSlot& slot : std::span(block.slots).first(block.Amount)) {
        text += '\t' + find(k_GearFileKeywords, slot.hardpoint) + ' '
            + find(k_WeaponTokens, slot.weapon + k_FirstWeaponToken) + ' ' + find(k_GearFileKeywords, slot.weaponClass)
            + ' ' + slot.fileName + FormatText(" %.3f\n", static_cast<f64>(slot.load));
    }

    text += "}\n\nDetection\n{\n";
    std::size_t i = 0;
    for (const char* name : { "IR/UV", "Radar", "Heat", "Ultrasonic", "Motion", "Magnetic" })
        text += FormatText("\t%s = %.1f\n", name, static_cast<f64>(variant.detection[i++]));
    text += "}\n\nStats\n{\n";
    i = 0;
    for (const char* name : { "Sensors", "FireControl", "Armor", "Size", "Maneuverabilty", "Movement1", "Movement2" })
        text += FormatText("\t%s = %d\n", name, variant.stats[i++]);

    const PerkFlawBlock& perks = variant.perkFlaws;
    text += FormatText("}\n\nPerksFlaws \"0X%08X\" \"0X%08X\" \"%d\"", perks.ratings[1], perks.ratings[0],
        static_cast<int>(perks.ids.size() - static_cast<std::size_t>(std::ranges::count(perks.ids, -1))));
    for (const i32 id : perks.ids)
        text += id >= 0 ? ' ' + find(k_PerkFlawKeywords, id + k_FirstPerkFlawToken) : "";
    return text + "\n\n\n";
}

namespace {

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
        std::string heads = k_Counter;
        for (const Machine& machine : machines) {
            CheckWords(machine.head);
            heads += WriteHead(machine.head, machine.about, m_game) + "}\n";
        }
        m_database.gearInventory.Read(WrapPlainText(heads));

        std::string inventory = k_Counter;
        for (const Machine& machine : machines) {
            const ChassisEntry* chassis = m_database.gearInventory.FindChassis(machine.head.GetWord(1));
            if (chassis->number != ++m_number)
                throw SampleError(machine.head.GetPlace(), "another machine is called \"" + chassis->name + '"');
            inventory += WriteHead(machine.head, machine.about, m_game) + WriteVersions(machine, *chassis) + "}\n";
        }
        const std::vector<u8> image = WrapPlainText(inventory);
        m_database.gearInventory.Read(image); // adds the versions
        m_game.AddArchived("GRINVTRY", "TXT", ToText(image));

        ByteWriter counter;
        counter.WriteU32(k_FirstPlayersVariant);
        m_game.AddFile("data/COUNTER.DAT", counter.Take());
        m_game.AddFile("MSTRGEAR.BIN", WriteNetworkNumbers(m_number));
    }

private:
    static constexpr const char* k_Counter = "\"COUNTER.DAT\"\n";

    // By which the players of a network game tell each other what they fly: one for each machine.
    static std::vector<u8> WriteNetworkNumbers(u32 count)
    {
        ByteWriter numbers;
        numbers.WriteU32(0);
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
        u32 number = chassis.number * k_VariantsOfAMachine;
        for (const Recipe& recipe : machine.versions) {
            for (const Version& version : ListVersions(m_kits, recipe)) {
                const std::string name = FormatText("%08X", number++);
                const std::string line = "\t+ " + Quote(recipe.GetPlace(), version.name, 63) + " \"";
                if (version.mark == '+')
                    own += line + name + "\"\n";
                else
                    shipped += line + version.mark + name + "\"\n";
                m_game.AddFile("data/" + name + ".VAR", ToText(WrapPlainText(Fit(machine, chassis, recipe, version))));
            }
        }
        if (number > (chassis.number + 1) * k_VariantsOfAMachine)
            throw SampleError(machine.head.GetPlace(), "has more than 16 versions");
        if (!shipped.starts_with("\t+ \"") || shipped.find("\"~") > shipped.find('\n'))
            throw SampleError(machine.head.GetPlace(), "needs a first version that stays: no \"^\" or \"+\"");
        if (!own.empty())
            m_game.AddFile(FormatText("data/%08X.TXT", chassis.number), ToText(WrapPlainText("{\n" + own + "}\n")));
        return shipped;
    }

    std::string Fit(const Machine& machine, const ChassisEntry& chassis, const Recipe& recipe, const Version& version)
    {
        Fitter fitter(m_database, chassis);
        fitter.variant.chassisName = chassis.name;
        fitter.variant.variantName = version.name;
        static constexpr Stat k_Columns[] = { Stat::Size, Stat::Armor, Stat::Movement1, Stat::Movement2,
            Stat::Maneuverability, Stat::Sensors, Stat::FireControl };
        std::size_t column = 7;
        for (const Stat stat : k_Columns)
            fitter.SetStat(machine.head, stat, machine.head.GetInteger(column++), Strictness::Refuse);
        if (chassis.type < 3)
            fitter.AddPerk(machine.head, "ManipulatorArm", 1, Strictness::Refuse);
        while (++column < machine.head.GetCount())
            fitter.Change(machine.head, machine.head.GetWord(column), Strictness::Refuse);

        const Kit& kit = *version.kit;
        for (std::size_t i = 3; i < kit.head.GetCount(); ++i)
            fitter.Change(kit.head, kit.head.GetWord(i), Strictness::Fit);
        const std::size_t group = static_cast<std::size_t>(chassis.weightGroup);
        for (const Recipe& place : kit.places) {
            if (place.GetWord(group) != "-")
                fitter.Mount(place, place.GetWord(0), place.GetWord(group), Strictness::Fit);
        }
        for (const std::string& change : version.changes)
            fitter.Change(recipe, change, Strictness::Refuse);

        fitter.variant.detection.fill(1.0f + 0.5f * static_cast<f32>(fitter.variant.GetStat(Stat::Sensors)));
        return WriteVariantText(fitter.variant);
    }

    const std::vector<Kit> m_kits;
    GearDatabase& m_database;
    GameFolder& m_game;
    u32 m_number = 0; // of the machine
};

} // namespace

void PackMachines(const fs::path& rules, GearDatabase& database, GameFolder& game)
{
    MachineWriter(rules, database, game).Write(ReadMachines(rules / "machines.txt"));
}
