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
    i32 result = -1;
    for (const ChassisEntry& chassis : gearInventory.GetChassis()) {
        if (!chassisName.empty() && &chassis != gearInventory.FindChassis(chassisName))
            continue;
        const std::string name = FormatFileNumber(chassis.number);
        const auto file = m_files.ReadSaved(name, k_TxtTag);
        const bool whole = file && gearInventory.ReadChassisEntries(chassis.number, *file) == 0;
        if (file)
            result = whole ? gear_result::k_Ok : gear_result::k_NotRead;
        if (!whole)
            m_files.KeepCopy(name, k_TxtTag); // it may list vehicles that nobody else knows
    }
    return result;
}

i32 GearDatabase::SaveChassisEntries(std::string_view chassisName)
{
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
