/*
 * Reads the game's tables into memory and keeps the list of the player's variants in step with the
 * files on disk. Load merges the saved variants in right after the chassis they belong to. Saving
 * reads the chassis files again before it writes them, so both directions go through the same
 * merge in GearInventory. KeepVariant builds on that to bring back a variant whose file is gone.
 */
#include "gamedata/gear_database.h"

#include "core/base/debug_log.h"
#include "gamedata/game_files.h"
#include "gamedata/gear_result.h"

static constexpr const char* k_TxtTag = "TXT";
static constexpr const char* k_PfiTag = "PFI";

GearDatabase::GearDatabase(GameFiles& files)
    : gearInventory(files)
    , variants(gearInventory, perkFlawInventory, files)
    , m_files(files)
{ }

template <class Table>
static void LoadTable(GameFiles& files, const char* name, Table& table, const char* type = k_TxtTag)
{
    const auto file = files.Read(name, type);
    // Neither case stops the loading or reaches the caller, it is only logged. Read gives 0 for a
    // whole table.
    if (!file)
        DebugLog("%s.%s is missing", name, type);
    else if (const i32 error = table.Read(*file))
        DebugLog("%s.%s is damaged: result %d", name, type, error);
}

void GearDatabase::Load()
{
    LoadTable(m_files, "GRINVTRY", gearInventory);
    LoadChassisEntries(); // they extend the chassis that the inventory lists
    LoadTable(m_files, "WPINVTRY", weaponInventory);
    LoadTable(m_files, "PFINVTRY", perkFlawInventory, k_PfiTag);
    LoadTable(m_files, "MAXMPTBL", maxMpTable);
    LoadTable(m_files, "MNVRTABL", maneuverTable);
    LoadTable(m_files, "ARMORTBL", armorTable);
    LoadTable(m_files, "WPNTABLE", weaponTable);
    LoadTable(m_files, "AMMLDTBL", ammoLoadTable);
    LoadTable(m_files, "PERKSTBL", perksTable);
    LoadTable(m_files, "TGTMLTBL", targetMultipliers);
    LoadTable(m_files, "MNVMLTBL", maneuverMultipliers);
    LoadTable(m_files, "SNSRRTBL", sensorRange);
    LoadTable(m_files, "FCRATTBL", fireControlRange);
    LoadTable(m_files, "HPDSCTBL", hardpointDescs);
    LoadTable(m_files, "HPTXTDSC", hardpointTexts);
    LoadTable(m_files, "FCDSCTBL", fireControlDescs);
    LoadTable(m_files, "SNDSCTBL", sensorDescs);
}

i32 GearDatabase::LoadChassisEntries(std::string_view chassisName)
{
    // A chassis without a file reads as -1 and doesn't touch this, so -1 comes back when no
    // chassis had one.
    i32 result = -1;
    for (const ChassisEntry& chassis : gearInventory.GetChassis()) {
        if (!chassisName.empty() && &chassis != gearInventory.FindChassis(chassisName))
            continue;
        const i32 read = gearInventory.ReadInventoryEntry(chassis);
        if (read >= 0)
            result = read == 0 ? gear_result::k_Ok : gear_result::k_NotRead;
    }
    return result;
}

i32 GearDatabase::SaveChassisEntries(std::string_view chassisName)
{
    // Held until the return, so that reading the list again and writing it back happen under one
    // lock.
    const auto lock = plat::Current().GetFiles().Lock();
    LoadChassisEntries(chassisName);
    // Stays like this when no chassis has the name.
    i32 result = gear_result::k_NotWritten;
    for (const ChassisEntry& chassis : gearInventory.GetChassis()) {
        if (!chassisName.empty() && &chassis != gearInventory.FindChassis(chassisName))
            continue;
        if (gearInventory.WriteInventoryEntry(chassis) != 0)
            return gear_result::k_NotWritten;
        result = gear_result::k_Ok;
    }
    return result;
}

const VariantRecord* GearDatabase::KeepVariant(const ChassisEntry& chassis, std::string_view variantName)
{
    const VariantRecord* record = chassis.FindVariant(variantName);
    if (record != nullptr && !m_files.IsFree(record->fileName, "VAR"))
        return record;
    // Each step runs only when the one before it succeeded. The chassis file comes last, after the
    // .VAR file that its record names.
    const bool isBack = variants.SelectVariant(chassis.name, variantName) != nullptr
        && variants.SaveVariantFile({}, {}, true) == gear_result::k_Ok
        && SaveChassisEntries(chassis.name) == gear_result::k_Ok;
    // Looked up again: saving merges the list anew, and the pointer from above may no longer hold.
    return isBack ? chassis.FindVariant(variantName) : nullptr;
}
