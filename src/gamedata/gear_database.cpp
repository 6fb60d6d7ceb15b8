#include "gamedata/gear_database.h"

#include "core/base/debug_log.h"
#include "core/base/key_value_list.h"
#include "gamedata/game_files.h"
#include "gamedata/gear_result.h"

static constexpr const char* k_TxtTag = "TXT";
static constexpr const char* k_PfiTag = "PFI";

GearDatabase::GearDatabase(const KeyValueList* folders, ShellResourceCache* reader)
    : variants(gearInventory, perkFlawInventory, folders, reader)
    , m_reader(reader)
{
    if (folders != nullptr)
        gearInventory.SetFolder(folders->Lookup(k_TxtTag).View());
}

template <class Table>
static void LoadTable(ShellResourceCache* reader, const char* name, Table& table, const char* type = k_TxtTag)
{
    const GameResource file(reader, name, type);
    if (!file)
        DebugLog("%s.%s is missing", name, type);
    else if (const i32 error = table.Read(file.GetBytes()))
        DebugLog("%s.%s is damaged: result %d", name, type, error);
}

void GearDatabase::Load()
{
    LoadTable(m_reader, "GRINVTRY", gearInventory);
    LoadChassisEntries(); // they extend the chassis that the inventory lists
    LoadTable(m_reader, "WPINVTRY", weaponInventory);
    LoadTable(m_reader, "PFINVTRY", perkFlawInventory, k_PfiTag);
    LoadTable(m_reader, "MAXMPTBL", maxMpTable);
    LoadTable(m_reader, "MNVRTABL", maneuverTable);
    LoadTable(m_reader, "ARMORTBL", armorTable);
    LoadTable(m_reader, "WPNTABLE", weaponTable);
    LoadTable(m_reader, "AMMLDTBL", ammoLoadTable);
    LoadTable(m_reader, "PERKSTBL", perksTable);
    LoadTable(m_reader, "TGTMLTBL", targetMultipliers);
    LoadTable(m_reader, "MNVMLTBL", maneuverMultipliers);
    LoadTable(m_reader, "SNSRRTBL", sensorRange);
    LoadTable(m_reader, "FCRATTBL", fireControlRange);
    LoadTable(m_reader, "HPDSCTBL", hardpointDescs);
    LoadTable(m_reader, "HPTXTDSC", hardpointTexts);
    LoadTable(m_reader, "FCDSCTBL", fireControlDescs);
    LoadTable(m_reader, "SNDSCTBL", sensorDescs);
}

i32 GearDatabase::LoadChassisEntries(std::string_view chassisName)
{
    if (m_reader == nullptr)
        return gear_result::k_NoReader;
    i32 result = -1;
    for (const ChassisEntry& chassis : gearInventory.GetChassis()) {
        if (!chassisName.empty() && &chassis != gearInventory.FindChassis(chassisName))
            continue;
        const GameResource file(m_reader, FormatFileNumber(chassis.number), k_TxtTag);
        if (file) {
            const i32 error = gearInventory.ReadChassisEntries(chassis.number, file.GetBytes());
            result = error == 0 ? gear_result::k_Ok : gear_result::k_NotRead;
        }
    }
    return result;
}

i32 GearDatabase::SaveChassisEntries(std::string_view chassisName) const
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
