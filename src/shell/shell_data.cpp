/*
 * Holds what the shell reads of the game and loads it in two stages. Load runs at every start and
 * its order matters: the bindings take their words from the strings, and gear, bindings and
 * options all read through m_pFiles. Missions and pilots follow when a page asks for them, once
 * each, and both of those paths share the game characters. Lookups of text give an empty string
 * where there is none.
 */
#include "shell/shell_data.h"

#include "bindings/bindings_manager.h"
#include "controls/string_table.h"
#include "core/base/debug_log.h"
#include "core/base/text.h"
#include "gamedata/game_characters.h"
#include "gamedata/game_files.h"
#include "gamedata/gear_database.h"
#include "gamedata/mission_database.h"
#include "gamedata/mission_header.h"
#include "gamedata/pilot_roster.h"
#include "shell/options_record.h"
#include "ui/ui.h"

#include <algorithm>

// Defined here, where the held types are complete; the header only declares them, and unique_ptr
// needs the full type to delete one.
ShellData::ShellData() = default;
ShellData::~ShellData() = default;

// ---- texts ----------------------------------------------------------------------------------------------------------

static std::unique_ptr<ozu_StringTable> LoadTable(const char* block)
{
    i32 result = result::k_Ok;
    std::unique_ptr<ozu_StringTable> table(Make<ozu_StringTable>(&result, block));
    if (table == nullptr)
        DebugLog("The layout gives no strings \"%s\": result %d", block, result);
    return table;
}

void ShellData::LoadStrings()
{
    m_pStrings = LoadTable("kx3_strings");
    m_pAssetStrings = LoadTable("kx3_asset_strings");
}

void ShellData::FreeStrings()
{
    // GetString and GetAssetString can still be called afterwards and then give empty text.
    m_pStrings.reset();
    m_pAssetStrings.reset();
}

static const char* Look(const ozu_StringTable* table, i32 index)
{
    // Both a missing table and a missing entry end as "", so callers never get null.
    const char* text = table != nullptr ? table->GetString(index) : nullptr;
    return text != nullptr ? text : "";
}

const char* ShellData::GetString(i32 index) const
{
    return Look(m_pStrings.get(), index);
}

const char* ShellData::GetAssetString(i32 index) const
{
    return Look(m_pAssetStrings.get(), index);
}

// ---- at every start -------------------------------------------------------------------------------------------------

void ShellData::Load(LaunchBlock* options)
{
    LoadStrings();
    m_pFiles = std::make_unique<GameFiles>();
    LoadGearTables();
    LoadBindings();
    LoadOptions(options);
}

void ShellData::LoadGearTables()
{
    m_pGearDatabase = std::make_unique<GearDatabase>(*m_pFiles);
    m_pGearDatabase->Load();
}

void ShellData::LoadBindings()
{
    m_pBindings = std::make_unique<BindingsManager>(*m_pFiles);
    // A word that the layout lacks arrives as an empty string, not as null.
    m_pBindings->SetBindingWords({ .up = GetString(14),
        .down = GetString(15),
        .left = GetString(16),
        .right = GetString(17),
        .unbound = GetString(1),
        .modifierKeys
        = { { { GetString(63), GetString(64) }, { GetString(65), GetString(66) }, { GetString(67), GetString(68) } } },
        .abortKey = GetString(69) });
    m_pBindings->LoadBindings(k_BindingsName, BindingsFile::Translation);
}

void ShellData::LoadOptions(LaunchBlock* options)
{
    m_pOptions = std::make_unique<OptionsRecord>(*m_pFiles);
    // The OptionsRecord exists even without a launch record, so GetOptions is not null after Load.
    if (options == nullptr)
        return;
    // Defaults go first; the other way round they would wipe out what the file gave.
    OptionsRecord::SetDefaults(options);
    m_pOptions->ReadFile(options);
}

// ---- for the first page that needs it -------------------------------------------------------------------------------

static constexpr char k_PilotIndex[] = "CHINVTRY";

void ShellData::LoadMissionData()
{
    // The flag is set before the loading starts and the old value is tested. The first call goes
    // on, and each later one returns at once, even if the first found nothing.
    if (std::exchange(m_bMissionDataLoaded, true))
        return;
    LoadMissionList();
    LoadGameCharacters();
}

void ShellData::LoadCharacterData()
{
    if (std::exchange(m_bCharacterDataLoaded, true))
        return;
    LoadCharacterInventory();
    LoadCampaignMissions();
    LoadTrainingMissions();
    LoadGameCharacters();
}

void ShellData::LoadCharacterInventory()
{
    m_pRoster = std::make_unique<PilotRoster>(*m_pFiles);
    m_pRoster->Load(k_PilotIndex);
}

void ShellData::SaveChanges()
{
    // Without LoadCharacterData there is no roster and nothing to save; an unchanged index is not
    // written either.
    if (m_pRoster != nullptr && m_pRoster->GetIndex().HasChanged())
        m_pRoster->Save(k_PilotIndex);
}

void ShellData::LoadCampaignMissions()
{
    m_pCampaignMissions = std::make_unique<MissionDatabase>(*m_pFiles);
    m_pCampaignMissions->LoadMissionDatabase("SPRMSNDB");
}

void ShellData::LoadTrainingMissions()
{
    m_pTrainingMissions = std::make_unique<MissionListDatabase>(*m_pFiles);
    m_pTrainingMissions->LoadMissionDatabase("SPTMSNDB");
}

void ShellData::LoadGameCharacters()
{
    // LoadMissionData and LoadCharacterData both come here, and the second one keeps what the
    // first has loaded.
    if (m_pGameCharacters != nullptr)
        return;
    m_pGameCharacters = std::make_unique<GameCharacters>(*m_pFiles);
    m_pGameCharacters->LoadGameCharacters();
}

// ---- missions that lie in a folder of their own
// ------------------------------------------------------------------------

void ShellData::LoadMissionList()
{
    m_pMissionList = std::make_unique<MissionListDatabase>(*m_pFiles);
    for (const plat::Found& file : plat::Current().GetFiles().List("mission", "*.ann"))
        AddMissionFile(file.name);
}

void ShellData::AddMissionFile(const std::string& name)
{
    // A file that cannot be read is passed over, and the rest of the list goes on.
    const auto file = plat::Current().GetFiles().Read("mission\\" + name);
    if (!file)
        return;
    const MissionHeader header = ReadMissionHeader(*file);
    // Cuts at the last dot only: "first.try.ann" gives "first.try".
    const std::string base = name.substr(0, name.rfind('.'));
    // A mission is listed only if its header has the single player flag and a "MSN" file of the
    // same base name can be read, so an announcement alone gives no entry.
    if ((header.flags & MissionHeader::k_SinglePlayer) != 0 && m_pFiles->Read(base, "MSN"))
        m_pMissionList->AddEntry({ base, header.title, base });
}
