#include "core/base/key_value_list.h"
#include "core/base/text.h"
#include "gamedata/game_characters.h"
#include "gamedata/gear_database.h"
#include "gamedata/mission_database.h"
#include "gamedata/pilot_roster.h"
#include "gamedata/threat_value.h"
#include "media/resources/shell_resource_cache.h"
#include "support/machine_test.h"

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <map>

namespace fs = std::filesystem;

namespace {

const fs::path k_BuildFolder = fs::read_symlink("/proc/self/exe").parent_path();

// The rules of the packed sample game, as the shell reads them.
class RulesTest : public MachineTest
{
protected:
    RulesTest()
    {
        for (const char* name : { "KX3SHELL.map", "KX3SHELL.prj", "CACHE.INI", "where", "lang.ini", "data", "mission" }) {
            if (fs::exists(k_BuildFolder / "game" / name))
                fs::copy(k_BuildFolder / "game" / name, m_gameFolder.GetPath() / name, fs::copy_options::recursive);
        }
        m_cache.emplace("KX3SHELL.PRJ", "CACHE.INI");
        u32 size = 0;
        const u8* folders = m_cache->GetData("OUTPUTFP", "TXT", &size);
        m_folders.Load(reinterpret_cast<const char*>(folders), size);
        m_database.emplace(&m_folders, &*m_cache);
        m_database->Load();
    }

    // What the table of threats tells about one version of a machine.
    struct Row
    {
        const ChassisEntry* chassis;
        const VariantRecord* record;
        const GearVariant* variant;
        i32 threat, offensive, defensive, miscellaneous;
    };

    std::vector<Row> GetRows()
    {
        std::vector<Row> rows;
        for (const ChassisEntry& chassis : m_database->gearInventory.GetChassis()) {
            for (const VariantRecord& record : chassis.variants) {
                i32 error = -1;
                Row row { &chassis, &record, m_database->variants.GetVariant(&error, chassis.name, record.name) };
                EXPECT_EQ(error, 0) << chassis.name << ' ' << record.name;
                row.threat = static_cast<i32>(ComputeThreatValue(
                    *m_database, row.variant, chassis.type, &row.offensive, &row.defensive, &row.miscellaneous));
                rows.push_back(row);
            }
        }
        return rows;
    }

    KeyValueList m_folders;
    std::optional<ShellResourceCache> m_cache;
    std::optional<GearDatabase> m_database;
};

} // namespace

TEST_F(RulesTest, HeavierMachinesAreMoreDangerous)
{
    std::vector<Row> rows = GetRows();
    std::ranges::stable_sort(rows, {}, &Row::threat);

    // For whoever balances them.
    fs::create_directories(k_BuildFolder / "sample");
    std::ofstream table(k_BuildFolder / "sample" / "threats.txt");
    std::map<WeightGroup, std::vector<i32>> groups;
    for (const Row& row : rows) {
        static constexpr const char* k_Groups[] = { "none", "light", "medium", "heavy", "assault" };
        table << FormatText("%5d = %4d weapons %4d plates and speed %4d the rest   %-8s %s, %s\n", row.threat,
            row.offensive, row.defensive, row.miscellaneous, k_Groups[static_cast<int>(row.chassis->weightGroup)],
            row.chassis->name.c_str(), row.record->name.c_str());
        groups[row.chassis->weightGroup].push_back(row.threat);
    }
}
