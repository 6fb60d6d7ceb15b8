/*
 * Checks the rules and tables of the packed sample game, both against the texts they were packed
 * from and against each other. PackedGameTest copies the built game into the folder of the test,
 * and RulesTest then loads the databases from there in its constructor, so each test starts with
 * freshly loaded tables. The tests look for gaps in the tables, compare them with the recipes
 * entry by entry, compute threat values, build squads and follow the campaign from mission to
 * mission. The last one hands damaged copies of the larger files to their readers.
 */
#include "core/base/text.h"
#include "gamedata/game_characters.h"
#include "gamedata/game_files.h"
#include "gamedata/gear_database.h"
#include "gamedata/mission_database.h"
#include "gamedata/pilot_roster.h"
#include "gamedata/threat_value.h"
#include "media/resources/record_archive.h"
#include "media/resources/shell_resource_cache.h"
#include "packer/recipes.h"
#include "support/machine_test.h"
#include "support/mutation.h"
#include "support/sample_game.h"
#include "support/source_folder.h"

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <map>

namespace fs = std::filesystem;

namespace {

constexpr i32 k_ZeroG = 29;

// Gives each test its own copy of the game files, so that the tests do not work on the built game
// itself.
class PackedGameTest : public MachineTest
{
protected:
    // This has to happen in the constructor of the base class: members of a derived class, such as
    // the resource cache of RulesTest, open these files by name while they are being constructed.
    // A file that is missing from the build makes fs::copy throw, so the test fails before its
    // body runs.
    PackedGameTest()
    {
        for (const char* name :
            { "KX3SHELL.map", "KX3SHELL.prj", "CACHE.INI", "where", "lang.ini", "data", "mission", "rim565.zfs" })
            fs::copy(GetBuildFolder() / "game" / name, m_gameFolder.GetPath() / name, fs::copy_options::recursive);
    }
};

// The rules of the packed sample game, as the shell reads them.
class RulesTest : public PackedGameTest
{
protected:
    // The loaders return 0 for success. EXPECT is used because the ASSERT macros contain a return
    // statement, which a constructor does not allow; a table that fails to load is reported here,
    // and the test body still runs.
    RulesTest()
    {
        m_database.Load();
        EXPECT_EQ(m_characters.LoadGameCharacters(), 0);
        EXPECT_EQ(m_campaign.LoadMissionDatabase("SPRMSNDB"), 0);
        EXPECT_EQ(m_training.LoadMissionDatabase("SPTMSNDB"), 0);
    }

    // One version of a machine, with what the threat value makes of it.
    struct Row
    {
        // These pointers lead into m_database, so a row is valid only as long as the database
        // lives and is not loaded again.
        const ChassisEntry* chassis;
        const VariantRecord* record;
        const GearVariant* variant;
        i32 threat, offensive, defensive, miscellaneous;
    };

    std::vector<Row> GetRows()
    {
        std::vector<Row> rows;
        for (const ChassisEntry& chassis : m_database.gearInventory.GetChassis()) {
            for (const VariantRecord& record : chassis.variants) {
                // Starts with a value that is not success, so the check below also fails if
                // FindVariant leaves it untouched.
                i32 error = -1;
                Row row { &chassis, &record, m_database.variants.FindVariant(chassis.name, record.name, &error) };
                EXPECT_EQ(error, 0) << chassis.name << ' ' << record.name;
                // The three parts are written through the pointers, and the total is the return
                // value, cut to a whole number. That is why the row is made first and completed
                // here.
                row.threat = static_cast<i32>(ComputeThreatValue(
                    m_database, row.variant, chassis.type, &row.offensive, &row.defensive, &row.miscellaneous));
                rows.push_back(row);
            }
        }
        return rows;
    }

    // The squad that the shell proposes can fly as it is, but for the void kit.
    void CheckSquad(const MissionRecord& mission, const ConfigEntry& player, bool pastMission)
    {
        // The squad is built first, and then its first place is overwritten with the player. The
        // limits below are therefore checked with the player's machine included.
        m_characters.BuildSquad(mission, nullptr, m_database, pastMission);
        *m_characters.GetSquad().At(0) = player;
        i32 total = 0, count = 0;
        for (const ConfigEntry& entry : m_characters.GetSquad()) {
            EXPECT_EQ(entry.state, EntryState::InUse) << mission.title;
            EXPECT_GT(entry.threat, 0) << mission.title << ": " << entry.name;
            EXPECT_LE(entry.threat, mission.gearThreatLimit) << mission.title << ": " << entry.name;
            total += entry.threat;
            ++count;
        }
        // Together with the next check this also demands that a mission's limit is not below its
        // own minimum, since the squad has to fill the limit exactly.
        EXPECT_EQ(count, mission.squadLimit) << mission.title;
        EXPECT_GE(count, mission.squadMinimum) << mission.title;
        EXPECT_LE(total, mission.squadThreatLimit) << mission.title;
    }

    // The first version of a machine, by its place in the inventory.
    ConfigEntry MakePlayer(std::size_t position)
    {
        // Both calls of at() throw if there is no such machine or if it has no version. The result
        // depends on the order of the inventory, so moving machines there changes who the player
        // is in the tests that call this.
        const ChassisEntry& chassis = m_database.gearInventory.GetChassis().at(position);
        const VariantRecord& record = chassis.variants.at(0);
        const GearVariant* variant = m_database.variants.FindVariant(chassis.name, record.name);
        // The entry is marked as in use and carries a computed threat, because CheckSquad puts it
        // into the squad and tests it like the others.
        return { "You", chassis.name, chassis.launchName, record.name, record.fileName,
            static_cast<i32>(ComputeThreatValue(m_database, variant, chassis.type)), EntryState::InUse };
    }

    // Members are constructed in the order written here and destroyed in reverse. The four below
    // m_files are constructed with it and so must stay after it, and the cache outlives them all.
    ShellResourceCache m_cache { "KX3SHELL.PRJ", "CACHE.INI" };
    GameFiles m_files;
    GearDatabase m_database { m_files };
    GameCharacters m_characters { m_files };
    MissionDatabase m_campaign { m_files };
    MissionListDatabase m_training { m_files };
};

} // namespace

// Goes through the tables by index and by rating, so that a gap is found here and not when some
// screen or mission first asks for the missing entry.
TEST_F(RulesTest, EveryTableIsWhole)
{
    const GearDatabase& database = m_database;
    EXPECT_GE(database.gearInventory.GetChassis().size(), 66u);
    // Each vehicle type needs at least one machine, an armour rating above 0 and some mounts. A
    // new type without these fails here.
    for (i32 type = 0; type < k_VehicleTypeCount; ++type) {
        EXPECT_TRUE(std::ranges::any_of(
            database.gearInventory.GetChassis(), [&](const ChassisEntry& chassis) { return chassis.type == type; }));
        EXPECT_GT(database.armorTable.GetMaxRating(type), 0);
        EXPECT_FALSE(database.hardpointDescs.GetMounts(type).empty());
        // The shell finds a place again by its text.
        for (i32 place = k_FirstHardpoint; place < k_FirstHardpoint + k_HardpointCount; ++place) {
            const char* text = database.hardpointTexts.GetHardpointText(type, place);
            // Going from place to text and back must end at the same place. Two places of one type
            // with the same text would break this, because the search can return only one of them.
            EXPECT_EQ(database.hardpointTexts.FindHardpointColumn(type, text), place) << type;
        }
    }

    EXPECT_EQ(database.weaponInventory.GetCategories().size(), 4u);
    for (i32 weapon = 0; weapon < k_WeaponCount; ++weapon) {
        // The position in the table has to equal the id, since weapons are fetched by using their
        // id as the index.
        EXPECT_EQ(database.weaponTable.At(weapon).id, weapon);
        const WeaponInventoryEntry* entry = database.weaponInventory.FindWeapon(weapon);
        // ASSERT, not EXPECT, because the entry is dereferenced from here on.
        ASSERT_NE(entry, nullptr) << weapon;
        EXPECT_EQ(entry->name, database.weaponTable.At(weapon).name);
        EXPECT_GE(entry->subClass, 0) << entry->name;
        EXPECT_FALSE(entry->description.empty()) << entry->name;
        // Holds in both directions: a weapon without ammunition has 0 rounds per load, and one
        // that uses ammunition has some.
        EXPECT_EQ(entry->ammoless, entry->roundsPerLoad == 0) << entry->name;
        // A mount needs a model and at least one hardpoint bit. A weapon without any mounts passes
        // this loop.
        for (const WeaponMount& mount : entry->mounts)
            EXPECT_TRUE(mount.modelIndex > 0 && mount.hardpoints != 0) << entry->name;
        EXPECT_GE(database.ammoLoadTable.GetLoad(15, database.weaponTable.At(weapon).size), 1) << entry->name;
    }

    for (i32 id = 0; id < k_PerkFlawCount; ++id) {
        const PerkFlawEntry* entry = database.perkFlawInventory.Find(id);
        ASSERT_NE(entry, nullptr) << id;
        EXPECT_FALSE(entry->name.empty() || entry->listText.empty() || entry->description.empty()) << id;
    }
    for (i32 number = 0; number < k_PerkFormulaCount; ++number)
        EXPECT_FALSE(database.perksTable.At(number).formula.empty()) << number;

    // The bounds come from the database itself and are both included. When a range is widened, the
    // new ratings need their descriptions, and for fire control a multiplier above 0 too.
    for (i32 rating = database.sensorRange.lower; rating <= database.sensorRange.upper; ++rating)
        EXPECT_NE(database.sensorDescs.Find(rating), nullptr) << rating;
    for (i32 rating = database.fireControlRange.lower; rating <= database.fireControlRange.upper; ++rating) {
        EXPECT_NE(database.fireControlDescs.Find(rating), nullptr) << rating;
        EXPECT_GT(database.targetMultipliers.At(rating), 0.0f) << rating;
    }
    const ManeuverRow& agility = database.maneuverTable.Get(MovementType::Walker);
    for (i32 rating = agility.lower; rating <= agility.upper; ++rating)
        EXPECT_GT(database.maneuverMultipliers.At(rating), 0.0f) << rating;
}

// ---- line by line: nothing is lost, and no value comes from somewhere else ------------------------------------------

static std::vector<Recipe> ReadRules(const char* file)
{
    // Reads from the source folder and not from the copied game, so the tests compare what was
    // written with what came out of packing.
    return ReadRecipes(fs::path(GetSourceFolder()) / "sample/rules" / file);
}

// Reads machines.txt from top to bottom. A "machine" line selects the machine, and the "text" and
// "fits" lines after it refer to that one, so a "machine" line has to come first.
TEST_F(RulesTest, MachinesAreAsTheRecipesSay)
{
    std::size_t count = 0;
    const ChassisEntry* chassis = nullptr;
    const Recipe* machine = nullptr;
    // Kept in a variable for the whole loop, because the pointer to the current machine's recipe
    // refers to an element of it.
    const std::vector<Recipe> machines = ReadRules("machines.txt");
    for (const Recipe& recipe : machines) {
        SCOPED_TRACE(recipe.GetPlace().Name());
        if (recipe.GetWord(0) == "machine") {
            machine = &recipe;
            // The machines must be in the same order in both places: the third "machine" line is
            // compared with the third entry of the inventory. A line too many makes at() throw,
            // and one too few is caught by the count at the end.
            chassis = &m_database.gearInventory.GetChassis().at(count++);
            EXPECT_EQ(chassis->name, recipe.GetWord(1));
            EXPECT_EQ(chassis->launchName, recipe.GetWord(2));
            // The words in these four tables stand in the order of the values that index them. A
            // new value in one of the enumerations needs its word at the same position here.
            static constexpr const char* k_Kinds[]
                = { "gear", "smallgear", "largegear", "strider", "frame", "mount", "wheel", "hover", "vtol" };
            static constexpr const char* k_Groups[] = { "", "light", "medium", "heavy", "assault" };
            static constexpr const char* k_Drives[] = { "none", "skate", "hover" };
            static constexpr const char* k_Who[] = { "none", "single", "multi" };
            EXPECT_EQ(k_Kinds[chassis->type], recipe.GetWord(3));
            EXPECT_EQ(k_Groups[static_cast<int>(chassis->weightGroup)], recipe.GetWord(4));
            EXPECT_EQ(k_Drives[static_cast<int>(chassis->secondaryMovement)], recipe.GetWord(5));
            EXPECT_EQ(k_Who[static_cast<int>(chassis->availability)], recipe.GetWord(6));
        } else if (recipe.GetWord(0) == "text") {
            EXPECT_NE(chassis->notes.find(recipe.GetWord(1)), std::string::npos);
        } else if (recipe.GetWord(0) == "fits" && recipe.GetWord(1) == "line") { // as the machine is
            const GearVariant* variant = m_database.variants.FindVariant(chassis->name, "Line");
            ASSERT_NE(variant, nullptr);
            // The order is that of the words in the "machine" line, beginning with word 7: Size is
            // word 7, Armor word 8, and FireControl, the last of the seven, word 13.
            static constexpr Stat k_Columns[] = { Stat::Size, Stat::Armor, Stat::Movement1, Stat::Movement2,
                Stat::Maneuverability, Stat::Sensors, Stat::FireControl };
            for (std::size_t i = 0; i < std::size(k_Columns); ++i)
                EXPECT_EQ(variant->GetStat(k_Columns[i]), machine->GetInteger(7 + i));
        }
    }
    EXPECT_EQ(count, m_database.gearInventory.GetChassis().size());
}

TEST_F(RulesTest, WeaponsAreAsTheRecipesSay)
{
    std::size_t count = 0;
    for (const Recipe& recipe : ReadRules("weapons.txt")) {
        // The file also has lines that do not describe a weapon. They are recognised by a first
        // word that is no weapon keyword, or whose token lies below the first weapon.
        const KeywordEntry* code = LookupKeyword(k_WeaponTokens, recipe.GetWord(0));
        if (code == nullptr || code->token < k_FirstWeaponToken)
            continue;
        SCOPED_TRACE(recipe.GetPlace().Name());
        ++count;
        // Tokens of weapons are consecutive, so the distance from the first one is the weapon's
        // id. The token three above the first belongs to weapon 3.
        const WeaponTableRow& row = m_database.weaponTable.At(code->token - k_FirstWeaponToken);
        const WeaponInventoryEntry& entry = *m_database.weaponInventory.FindWeapon(code->token - k_FirstWeaponToken);
        EXPECT_EQ(entry.shortName, recipe.GetWord(1));
        EXPECT_EQ(row.name, recipe.GetWord(2));
        EXPECT_EQ(row.size, recipe.GetInteger(3));
        EXPECT_EQ(row.threat, recipe.GetInteger(4));
        // The table holds a float, so the number of the recipe is narrowed in the same way before
        // the two are compared.
        EXPECT_FLOAT_EQ(row.loadThreat, static_cast<f32>(recipe.GetNumber(5)));
        EXPECT_EQ(entry.roundsPerLoad, recipe.GetInteger(6));
        EXPECT_EQ(entry.defaultLoads, recipe.GetInteger(7));
        EXPECT_EQ(entry.maximumLoads, recipe.GetInteger(8));
    }
    // Without this, a weapon whose line is missing or was skipped above would go unnoticed,
    // because the loop checks only the lines it finds.
    EXPECT_EQ(count, static_cast<std::size_t>(k_WeaponCount));
}

TEST_F(RulesTest, PerksPlatesAndPeopleAreAsTheRecipesSay)
{
    for (const Recipe& recipe : ReadRules("PFINVTRY.PFI")) {
        SCOPED_TRACE(recipe.GetPlace().Name());
        // The id is again the distance from the first token. Unlike in weapons.txt, every line
        // here has to begin with a known keyword, because the result of the lookup is used at
        // once.
        const i32 id = LookupKeyword(k_PerkFlawKeywords, recipe.GetWord(0))->token - k_FirstPerkFlawToken;
        const PerkFlawEntry& entry = *m_database.perkFlawInventory.Find(id);
        EXPECT_EQ(entry.name, recipe.GetWord(1));
        EXPECT_EQ(entry.listText, recipe.GetWord(2));
        EXPECT_EQ(entry.ratingBits, recipe.GetInteger(3));
        EXPECT_EQ(entry.description, recipe.GetWord(4));
    }
    i32 number = 0;
    for (const Recipe& recipe : ReadRules("PERKSTBL.TXT")) {
        EXPECT_EQ(m_database.perksTable.At(number).name, recipe.GetWord(0));
        // The number is advanced only in the second check, so that both look at the same row.
        EXPECT_EQ(m_database.perksTable.At(number++).formula, recipe.GetWord(1));
    }
    // The position of a line is the vehicle type it belongs to. Its first word serves only to name
    // the line when the check fails.
    i32 type = 0;
    for (const Recipe& recipe : ReadRules("ARMORTBL.TXT"))
        EXPECT_EQ(m_database.armorTable.GetMaxRating(type++), recipe.GetInteger(1)) << recipe.GetWord(0);

    for (const Recipe& recipe : ReadRules("pilots.txt")) {
        if (recipe.GetWord(0) != "pilot")
            continue;
        SCOPED_TRACE(recipe.GetPlace().Name());
        // People are found by name, so their order in the file does not matter. Word 2 of the line
        // is not compared here.
        const PilotRecord* pilot = m_characters.FindByName(nullptr, recipe.GetWord(1));
        ASSERT_NE(pilot, nullptr);
        EXPECT_EQ(pilot->defaultChassis, recipe.GetWord(3));
        EXPECT_EQ(pilot->defaultVariant, recipe.GetWord(4));
        EXPECT_EQ(pilot->stats.difficulty, recipe.GetInteger(5));
        EXPECT_EQ(pilot->stats.sorties, recipe.GetInteger(6));
        EXPECT_EQ(pilot->stats.kills, recipe.GetInteger(7));
    }
}

// ---- the game as a whole -------------------------------------------------------------------------------------------

TEST_F(RulesTest, WhatTheTablesShowIsDrawn)
{
    ozu_Zfs pictures;
    ASSERT_TRUE(pictures.AddPath("rim565.zfs"));
    const auto check = [&](const std::string& name) {
        // The tables name pictures with the ending ".bmp", while the archive holds them as ".rim":
        // "crest.bmp" is looked up as "crest.rim". The ending is tested first, so the last four
        // characters are cut off only when they are there.
        EXPECT_TRUE(name.ends_with(".bmp") && pictures.HasRecord(name.substr(0, name.size() - 4) + ".rim")) << name;
    };
    for (const ChassisEntry& chassis : m_database.gearInventory.GetChassis())
        check(chassis.picture);
    for (const WeaponCategory& category : m_database.weaponInventory.GetCategories()) {
        for (const WeaponInventoryEntry& entry : category.entries)
            check(entry.pictureName);
    }
    for (const TxtEntry& entry : m_characters.GetTable()) {
        const PilotRecord& pilot = *m_characters.FindByName(nullptr, entry.key);
        check(pilot.picture);
        // Looked up in the built game and not in the copy that the test works on.
        EXPECT_TRUE(fs::exists(GetBuildFolder() / "game" / pilot.sayname)) << pilot.name;
    }
    for (const MissionListEntry& entry : m_campaign.GetEntries())
        check(m_campaign.FindMission(entry.key)->briefImage);
}

// Compares the weight groups by the threat of their machines, and writes all the rows to a table
// on the way.
TEST_F(RulesTest, HeavierMachinesAreMoreDangerous)
{
    std::vector<Row> rows = GetRows();
    // Versions of equal threat keep the order of the inventory, so the table comes out the same on
    // every run. The groups filled below are sorted too, which the comparisons at the end depend
    // on.
    std::ranges::stable_sort(rows, {}, &Row::threat);

    // For whoever balances them.
    fs::create_directories(GetBuildFolder() / "sample");
    std::ofstream table(GetBuildFolder() / "sample" / "threats.txt");
    table << "threat weapons  armour    rest  group\n";
    std::map<WeightGroup, std::vector<i32>> groups;
    for (const Row& row : rows) {
        static constexpr const char* k_Groups[] = { "", "light", "medium", "heavy", "assault" };
        table << FormatText("%6d %7d %7d %7d  %-8s %s, %s\n", row.threat, row.offensive, row.defensive,
            row.miscellaneous, k_Groups[static_cast<int>(row.chassis->weightGroup)], row.chassis->name.c_str(),
            row.record->name.c_str());
        // Machines that are not available to anyone are listed in the table but do not count in
        // the comparison.
        if (row.chassis->availability != Availability::None)
            groups[row.chassis->weightGroup].push_back(row.threat);
    }

    // The median of a group, as its values are already in ascending order: the third of five, and
    // also the third of four. Each group compared here must have at least one machine.
    const auto middle = [&](WeightGroup group) { return groups[group][groups[group].size() / 2]; };
    EXPECT_LT(middle(WeightGroup::Light), middle(WeightGroup::Medium));
    EXPECT_LT(middle(WeightGroup::Medium), middle(WeightGroup::Heavy));
    EXPECT_LT(middle(WeightGroup::Heavy), middle(WeightGroup::Assault));
    // Neighbouring groups may overlap as long as their medians rise. The lightest and the heaviest
    // may not: the most dangerous light machine has to stay below the least dangerous assault
    // machine.
    EXPECT_LT(groups[WeightGroup::Light].back(), groups[WeightGroup::Assault].front());
}

// Holds each version against the limits of its chassis and against the weapon inventory.
TEST_F(RulesTest, EveryVersionIsOneThatTheWorkshopCouldBuild)
{
    for (const Row& row : GetRows()) {
        SCOPED_TRACE(row.chassis->name + ", " + row.record->name);
        const GearVariant& variant = *row.variant;
        const ChassisLimits& limits = row.chassis->limits;
        EXPECT_LE(variant.GetStat(Stat::Armor), limits.armor);
        EXPECT_LE(variant.GetStat(Stat::Sensors), limits.sensors);
        EXPECT_LE(variant.GetStat(Stat::FireControl), limits.fireControl);
        EXPECT_LE(variant.GetStat(Stat::Maneuverability), limits.maneuverability);
        EXPECT_LE(variant.GetStat(Stat::Movement1), limits.movement1);
        EXPECT_LE(variant.GetStat(Stat::Movement2), limits.movement2);
        // A second movement rating goes with a second drive: neither may occur without the other.
        EXPECT_EQ(variant.GetStat(Stat::Movement2) > 0, row.chassis->secondaryMovement != SecondaryMovement::None);

        ASSERT_GT(variant.hardpoints.Amount, 0u);
        // The slots are an array of fixed size, and only the first Amount of them are in use. The
        // rest must not be checked as if they held weapons.
        for (const HardpointSlot& slot : std::span(variant.hardpoints.slots).first(variant.hardpoints.Amount)) {
            const WeaponInventoryEntry* weapon = m_database.weaponInventory.FindWeapon(slot.weapon);
            ASSERT_NE(weapon, nullptr);
            // A chassis and a mount keep their places as bits. The first hardpoint is bit 0 and
            // has the value 1, and the one three places further on has the value 8.
            const u32 place = 1u << (slot.hardpoint - k_FirstHardpoint);
            EXPECT_NE(row.chassis->hardpoints & place, 0u) << weapon->name;
            // It is not enough that the chassis has the place: the weapon also needs a mount for
            // this vehicle type at it. The model and the class stored in the slot must then agree
            // with the inventory.
            const WeaponMount* mount = weapon->mounts.FindByIdAndFlags(row.chassis->type, place);
            ASSERT_NE(mount, nullptr) << weapon->name;
            EXPECT_EQ(slot.fileName, mount->modelName);
            EXPECT_EQ(slot.weaponClass, weapon->weaponClass);
            EXPECT_LE(slot.load, static_cast<f32>(weapon->maximumLoads)) << weapon->name;
            EXPECT_LE(m_database.weaponTable.At(slot.weapon).size, variant.GetStat(Stat::Size)) << weapon->name;
        }
    }

    // In the void every machine of the campaign can fly.
    for (const ChassisEntry& chassis : m_database.gearInventory.GetChassis()) {
        if (chassis.availability != Availability::Single)
            continue;
        // One version per machine is enough, but it has to be a fixed one with a rating above 0
        // for k_ZeroG.
        EXPECT_TRUE(std::ranges::any_of(chassis.variants, [&](const VariantRecord& record) {
            const GearVariant* variant = m_database.variants.FindVariant(chassis.name, record.name);
            return record.fixed && variant != nullptr && GetPerkRating(variant->perkFlaws.ratings, k_ZeroG) > 0;
        })) << chassis.name;
    }
}

// Follows the successful outcome of each mission to the next one, with the same player's machine
// all the way.
TEST_F(RulesTest, TheCampaignCanBeFlownToItsEnd)
{
    const ConfigEntry player = MakePlayer(2); // what a new pilot is offered
    std::string name = m_campaign.FindMissionText({}, MissionDatabase::k_FirstMission);
    std::size_t count = 0, inSpace = 0;
    // The count limits the loop, so missions that lead back to each other cannot keep it running.
    for (; name != "END OF SHIFT" && count < m_campaign.GetEntries().size(); ++count) {
        const MissionRecord* mission = m_campaign.FindMission(name);
        ASSERT_NE(mission, nullptr) << name;
        EXPECT_EQ(mission->title, name);
        for (const std::string& text : mission->debriefs)
            EXPECT_FALSE(text.empty()) << name;
        CheckSquad(*mission, player, false);
        // Adds 1 for a mission in space and 0 for any other.
        inSpace += mission->space;
        name = mission->results[static_cast<std::size_t>(MissionOutcome::Success)];
    }
    EXPECT_EQ(name, "END OF SHIFT");
    // Each name leads to exactly one next name, so a chain that reaches the end has no mission
    // twice. Equal counts therefore mean that no mission of the list was left out.
    EXPECT_EQ(count, m_campaign.GetEntries().size());
    EXPECT_GE(inSpace, 1u);
}

TEST_F(RulesTest, TrainingAndThePastHaveTheirMachines)
{
    EXPECT_FALSE(m_training.GetEntries().empty());
    for (const MissionListEntry& entry : m_training.GetEntries()) {
        const MissionRecord* training = m_training.FindMission(entry.key);
        ASSERT_NE(training, nullptr) << entry.key;
        // The first element names the machine and the second its version, and the two must exist
        // together.
        EXPECT_NE(m_database.variants.FindVariant(training->requiredGear[0], training->requiredGear[1]), nullptr)
            << entry.key;
    }

    // This list is filled by hand with a single entry instead of being loaded from a mission
    // database.
    MissionListDatabase past(m_files);
    past.AddEntry({ "BRIDGE", "The old bridge", "BRIDGE" });
    const MissionRecord* bridge = past.FindMission("BRIDGE");
    ASSERT_NE(bridge, nullptr);
    CheckSquad(*bridge, MakePlayer(19), true);

    // The newest machines were not built yet: their people fly older ones of the same weight.
    const auto& chassis = m_database.gearInventory.GetChassis();
    // Read only after CheckSquad, since BuildSquad was called there for a mission of the past.
    for (const ConfigEntry& entry : m_characters.GetCandidates()) {
        const PilotRecord* pilot = m_characters.FindByName(nullptr, entry.name);
        const ChassisEntry* now = m_database.gearInventory.FindChassis(pilot->defaultChassis);
        const ChassisEntry* then = m_database.gearInventory.FindChassis(entry.chassisName);
        // Machines with numbers below 7 are the ones that must not turn up in the past.
        EXPECT_GE(then->number, 7u) << then->name;
        EXPECT_EQ(then->weightGroup, now->weightGroup) << now->name;
    }
    // Position 19 was given to MakePlayer above. This ties that position to a vehicle type, so a
    // changed order of the inventory shows up here.
    EXPECT_EQ(chassis[19].type, 0);
}

TEST_F(RulesTest, PeopleHaveTheirMachinesAndTheirStories)
{
    EXPECT_LE(m_characters.GetTable().GetCount(), 20u);
    for (const TxtEntry& entry : m_characters.GetTable()) {
        const PilotRecord* pilot = m_characters.FindByName(nullptr, entry.key);
        ASSERT_NE(pilot, nullptr) << entry.key;
        EXPECT_EQ(pilot->name, entry.key);
        EXPECT_FALSE(pilot->biography.empty()) << entry.key;
        // Machine and version are looked up as a pair: a version that belongs only to another
        // machine does not count.
        EXPECT_NE(m_database.variants.FindVariant(pilot->defaultChassis, pilot->defaultVariant), nullptr) << entry.key;
    }

    // A new pilot does not take the file of a character, nor a new version that of a shipped one.
    PilotRoster roster(m_files);
    EXPECT_EQ(roster.Load("CHINVTRY"), 0);
    // The order matters: the new pilot must be added before it can be saved as "Ana", and only
    // then can its file name be asked for by that name.
    roster.AddNewPilot();
    EXPECT_EQ(roster.SavePilot("Ana", false), 0);
    EXPECT_EQ(roster.GetFileName("Ana"), "00000100");
    EXPECT_EQ(m_database.gearInventory.TakeFileName(), "00001000");
}

// The tests of each reader damage small files; these are as large as those that players edit.
TEST_F(RulesTest, DamagedTablesAreRefusedOrReadInPart)
{
    // ASSERT_TRUE leaves only this lambda when a file cannot be read, so the files after it still
    // get their turn.
    const auto damage = [&](const char* name, const char* type, auto read) {
        const auto file = m_files.Read(name, type);
        ASSERT_TRUE(file) << name;
        ReadDamaged(*file, read);
    };
    // A new reader is made for every call, so nothing left over from one damaged copy can affect
    // the next. What Read returns is ignored, because refusing the file and reading a part of it
    // are both accepted.
    damage("GRINVTRY", "TXT", [&](auto bytes) { GearInventory(m_files).Read(bytes); });
    damage("WPINVTRY", "TXT", [](auto bytes) { WeaponInventory().Read(bytes); });
    damage("WPNTABLE", "TXT", [](auto bytes) { WeaponTable().Read(bytes); });
    damage("PFINVTRY", "PFI", [](auto bytes) { PerkFlawInventory().Read(bytes); });
    damage("PERKSTBL", "TXT", [](auto bytes) { PerksTable().Read(bytes); });
    damage("SALTROAD", "MSN", [](auto bytes) { MissionRecord().Read(bytes); });
}
