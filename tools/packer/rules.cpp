/*
 * Reads the rule tables of the sample into a gear database, checks them, and adds their text to
 * the archive. PackTables fills the one database of a RulesPacker; CheckPerks and the packers of
 * machines, pilots and missions are then handed it, so the tables have to come first. A table that
 * cannot be read throws and stops the run, while oddities in the perk and flaw list only warn.
 */
#include "packer/rules.h"

#include "core/base/envelope.h"
#include "gamedata/game_files.h"
#include "gamedata/gear_database.h"
#include "packer/machines.h"
#include "packer/missions.h"
#include "packer/rules_text.h"
#include "packer/weapons.h"
#include "platform/headless/headless_machine.h"

namespace fs = std::filesystem;

namespace {

class RulesPacker
{
public:
    RulesPacker(const fs::path& sample, GameFolder& game)
        : m_sample(sample)
        , m_rules(sample / "rules")
        , m_game(game)
    { }

    void Pack()
    {
        PackTables();
        CheckPerks();
        PackMachines(m_rules, m_database, m_game);
        PackPilots(m_rules, m_database, m_game);
        PackMissions(m_sample, m_database, m_game);
        PackTerrains(m_rules, m_game);
    }

private:
    // The table reads the wrapped image, not the bare text, so what is archived is exactly what
    // has just been read. As a side effect the table stays filled in m_database for the later
    // steps.
    template <class Table> void PackText(Table& table, const std::string& name, const std::string& text)
    {
        const std::vector<u8> image = WrapPlainText(text);
        if (table.Read(image) != 0)
            throw SampleError({ m_rules / name, 0 }, "cannot be read: something is missing in it");
        // "PFINVTRY.PFI" goes in as name PFINVTRY and type PFI; substr(1) drops the dot, so a name
        // needs an extension.
        const fs::path file = name;
        m_game.AddArchived(file.stem(), file.extension().string().substr(1), ToText(image));
    }

    template <class Table> void PackTable(Table& table, const std::string& name)
    {
        PackText(table, name, ReadRulesText(m_rules / name));
    }

    void PackTables()
    {
        PackTable(m_database.maxMpTable, "MAXMPTBL.TXT");
        PackTable(m_database.maneuverTable, "MNVRTABL.TXT");
        PackTable(m_database.armorTable, "ARMORTBL.TXT");
        PackTable(m_database.ammoLoadTable, "AMMLDTBL.TXT");
        PackTable(m_database.targetMultipliers, "TGTMLTBL.TXT");
        PackTable(m_database.maneuverMultipliers, "MNVMLTBL.TXT");
        PackTable(m_database.sensorRange, "SNSRRTBL.TXT");
        PackTable(m_database.fireControlRange, "FCRATTBL.TXT");
        PackTable(m_database.hardpointDescs, "HPDSCTBL.TXT");
        PackTable(m_database.hardpointTexts, "HPTXTDSC.TXT");
        PackTable(m_database.fireControlDescs, "FCDSCTBL.TXT");
        PackTable(m_database.sensorDescs, "SNDSCTBL.TXT");
        PackTable(m_database.perkFlawInventory, "PFINVTRY.PFI");
        PackTable(m_database.perksTable, "PERKSTBL.TXT");

        // The recipes in weapons.txt are no table themselves: one reading makes both texts, which
        // then pass the same test as the others.
        const WeaponTexts weapons = MakeWeaponTexts(m_rules / "weapons.txt", m_game);
        PackText(m_database.weaponTable, "WPNTABLE.TXT", weapons.table);
        PackText(m_database.weaponInventory, "WPINVTRY.TXT", weapons.inventory);
    }

    void CheckPerks() const
    {
        // Row n must carry number n: with rows 0 and 1 swapped, At(0) has number 1 and packing
        // stops.
        for (i32 number = 0; number < k_PerkFormulaCount; ++number) {
            const PerksTableRow& row = m_database.perksTable.At(number);
            if (row.number != number) {
                throw SampleError(FindLine(m_rules / "PERKSTBL.TXT", row.name),
                    '"' + row.name + "\" stands in a wrong place: the shell counts these lines");
            }
        }
        for (const Recipe& recipe : ReadRecipes(m_rules / "PFINVTRY.PFI")) {
            if (LookupKeyword(k_PerkFlawKeywords, recipe.GetWord(0)) == nullptr)
                Warn(recipe.GetPlace(), '"' + recipe.GetWord(0) + "\" is no perk or flaw that the game knows");
        }
        // The other direction: each id below k_PerkFlawCount should have an entry, and its rating
        // the expected bits.
        for (i32 id = 0; id < k_PerkFlawCount; ++id) {
            const PerkFlawEntry* entry = m_database.perkFlawInventory.Find(id);
            if (entry == nullptr)
                Warn({ m_rules / "PFINVTRY.PFI", 0 }, "has no perk or flaw " + std::to_string(id));
            else if (entry->ratingBits != GetPerkRatingBits(id))
                Warn(FindLine(m_rules / "PFINVTRY.PFI", entry->name),
                    "the rating of \"" + entry->name + "\" takes " + std::to_string(GetPerkRatingBits(id)) + " bits");
        }
    }

    const fs::path m_sample, m_rules;
    GameFolder& m_game;
    GameFiles m_files;
    // Built from m_files, so it must stay declared after it.
    GearDatabase m_database { m_files };
};

} // namespace

void PackRules(const fs::path& sample, GameFolder& game)
{
    // Has to stand before the packer is constructed, since that constructs the database.
    plat::Install(std::make_unique<plat::HeadlessMachine>()); // the tables look for a file of the player's
    RulesPacker(sample, game).Pack();
}
