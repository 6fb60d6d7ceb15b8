// Players have such files from earlier versions, and the game reads them. A test that fails here means that the program
// no longer understands them.
#include "core/base/crc32.h"
#include "core/base/envelope.h"
#include "gamedata/game_files.h"
#include "gamedata/gear_inventory.h"
#include "gamedata/gear_record.h"
#include "gamedata/pilot_record.h"
#include "gamedata/scrambled_file.h"
#include "gamedata/txt_table.h"
#include "gamedata/variant_file.h"
#include "support/bytes.h"
#include "support/machine_test.h"

#include <numeric>

namespace {

using StoredFiles = MachineTest;

// Every field has a value of its own.
GearVariant MakeVariant()
{
    GearVariant variant;
    variant.chassisName = "Scout";
    variant.variantName = "Long Range";
    variant.hardpoints.Amount = 2;
    variant.hardpoints.Main_Weapon = 1;
    variant.hardpoints.slots[0] = { true, 165, 40, 179, "lac", 1.5f };
    variant.hardpoints.slots[3] = { true, 172, 18, 192, "grenade", 2.0f };
    // Counting up gives each stat its own number, so two stats that trade places change the
    // checksum too.
    std::iota(variant.stats.begin(), variant.stats.end(), 1);
    variant.perkFlaws.ratings = { 0x12345678, 0x9ABCDEF0 };
    std::iota(variant.perkFlaws.ids.begin(), variant.perkFlaws.ids.end(), 5);
    return variant;
}

// The counters fit the path of the last save: it is number 7, so savecount is 8, and it lies in
// branch 1, the second of two.
PilotRecord MakePilot()
{
    PilotRecord pilot { "Ana", { 2, 12, 1, 300, 150, 0.5f, 9 }, "sound", "picture", "Scout", "Long Range", "Born." };
    pilot.savecount = 8;
    pilot.branchcount = 2;
    pilot.branch = 1;
    pilot.lastsave = "SAVE\\0000000A\\00000001\\00000007.SGM";
    pilot.history.push_back(
        { "First", MissionSituation::Return, 2, { { { "Ana", "SCT", "V1", 0 }, { "Bo", "TNK", "V2", 3 } } } });
    return pilot;
}

} // namespace

// Each case writes one file from fixed values and compares the checksum of its bytes. A mismatch
// says that the bytes changed, but not where.
TEST_F(StoredFiles, KeepTheirFormat)
{
    const auto write = [](const std::vector<u8>& bytes) { plat::Current().GetFiles().Replace("FILE", bytes); };
    const struct
    {
        const char* what;
        std::function<void()> write;
        const char* file;
        u32 checksum;
    } k_Cases[] = {
        { "vehicle", [&] { write(*WriteVariant(MakeVariant())); }, "FILE", 0x96189696 },
        { "vehicle in a saved game", [] { WriteRecordFile("FILE", WriteGearRecord(MakeVariant(), 3)); }, "FILE",
            0xAEC41FD5 },
        { "list of a chassis' vehicles",
            [] {
                // The chassis list marks Standard as locked with ~, and two more vehicles are
                // added. The list of a chassis goes to a file named by the chassis' number, and
                // Scout is the first, hence 00000001.TXT. This fixture sets no folders by type, so
                // the file is found directly in the game folder.
                GameFiles files;
                GearInventory inventory(files);
                inventory.Read(WrapPlainText("x * Scout SCT gear sms_none r_single grp_light p 0\n"
                                             "{ + Standard \"~00000001\" }\n"));
                inventory.AddVariantRecord("Scout", { false, false, "Mine", "0000001A" });
                inventory.AddVariantRecord("Scout", { false, false, "Other", "0000001B" });
                inventory.WriteInventoryEntry(inventory.GetChassis().front());
            },
            "00000001.TXT", 0x02D66DCE },
        { "pilot", [&] { write(MakePilot().SavePilotImage()); }, "FILE", 0x95CB75B7 },
        { "list of pilots",
            [] {
                // One entry is locked and one is not, so the checksum covers both forms.
                TxtTable table;
                table.id = 10;
                table.AddTxtEntry("Ana", "0000000A");
                table.AddTxtEntry("Bo", "0000000B", true);
                GameFiles files;
                table.SaveTxtTable(files, "PILOTS");
            },
            "PILOTS.TXT", 0xC872798D },
    };
    for (const auto& c : k_Cases) {
        // Several cases write to the same FILE, so each has to be checked before the next one
        // replaces it.
        c.write();
        EXPECT_EQ(Crc32(Bytes(ReadGameFile(c.file))), c.checksum) << c.what;
    }
}
