#include "shell/shell_data.h"

#include "bindings/bindings_manager.h"
#include "controls/string_table.h"
#include "core/base/debug_log.h"
#include "core/base/key_value_list.h"
#include "core/base/text.h"
#include "core/ui/ui.h"
#include "gamedata/game_characters.h"
#include "gamedata/game_files.h"
#include "gamedata/gear_database.h"
#include "gamedata/mission_database.h"
#include "gamedata/pilot_roster.h"
#include "media/resources/shell_resource_cache.h"
#include "shell/options_record.h"

#include <algorithm>
#include <array>
#include <cstring>

// The shell's window has no other reader.
static ShellResourceCache* GetReader()
{
    return static_cast<ShellResourceCache*>(g_pUI->GetFileFormats());
}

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
    m_pStrings.reset();
    m_pAssetStrings.reset();
}

static const char* Look(const ozu_StringTable* table, i32 index)
{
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
    LoadOutputFp();
    LoadGearTables();
    LoadBindings();
    LoadOptions(options);
}

void ShellData::LoadOutputFp()
{
    m_pOutputFolders = std::make_unique<KeyValueList>();
    const GameResource file(GetReader(), "OUTPUTFP", "TXT");
    const auto bytes = file.GetBytes();
    m_pOutputFolders->Load(reinterpret_cast<const char*>(bytes.data()), static_cast<u32>(bytes.size()));
}

void ShellData::LoadGearTables()
{
    m_pGearDatabase = std::make_unique<GearDatabase>(m_pOutputFolders.get(), GetReader());
    m_pGearDatabase->Load();
}

void ShellData::LoadBindings()
{
    m_pBindings = std::make_unique<BindingsManager>(m_pOutputFolders.get());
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
    m_pOptions = std::make_unique<OptionsRecord>(m_pOutputFolders.get());
    if (options == nullptr)
        return;
    OptionsRecord::SetDefaults(options);
    m_pOptions->ReadFile(options);
}

// ---- for the first page that needs it -------------------------------------------------------------------------------

static constexpr char k_PilotIndex[] = "CHINVTRY";

void ShellData::LoadMissionData()
{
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
    m_pRoster = std::make_unique<PilotRoster>(GetReader(), m_pOutputFolders.get());
    m_pRoster->Load(k_PilotIndex);
}

void ShellData::SaveChanges()
{
    if (m_pRoster != nullptr && m_pRoster->GetIndex().HasChanged())
        m_pRoster->Save(k_PilotIndex);
}

void ShellData::LoadCampaignMissions()
{
    m_pCampaignMissions = std::make_unique<MissionDatabase>(GetReader());
    m_pCampaignMissions->LoadMissionDatabase("SPRMSNDB");
}

void ShellData::LoadTrainingMissions()
{
    m_pTrainingMissions = std::make_unique<MissionListDatabase>(GetReader());
    m_pTrainingMissions->LoadMissionDatabase("SPTMSNDB");
}

void ShellData::LoadGameCharacters()
{
    if (m_pGameCharacters != nullptr)
        return;
    m_pGameCharacters = std::make_unique<GameCharacters>(GetReader());
    m_pGameCharacters->LoadGameCharacters();
}

// ---- missions that lie in a folder of their own
// ------------------------------------------------------------------------

void ShellData::LoadMissionList()
{
    m_pMissionList = std::make_unique<MissionListDatabase>(GetReader());
    for (const plat::Found& file : plat::Current().GetFiles().List("mission", "*.ann"))
        AddMissionFile(file.name);
}

namespace {

// The beginning of a mission's description, as far as this list needs it.
struct MissionHeader
{
    std::string title;
    u32 flags = 0;
};

} // namespace

static MissionHeader ReadMissionHeader(std::span<const u8> file)
{
    constexpr std::size_t k_OffsetPlace = 8;
    constexpr std::size_t k_HeaderSize = 267;
    constexpr std::size_t k_AfterNames = 65;
    if (file.size() < k_OffsetPlace + sizeof(u32))
        return {};
    u32 offset = 0;
    std::memcpy(&offset, file.data() + k_OffsetPlace, sizeof offset);

    // A file that ends early ends in zeros.
    std::array<char, k_HeaderSize> header {};
    const u64 start = u64 { offset } + k_OffsetPlace;
    if (start < file.size())
        std::memcpy(header.data(), file.data() + start, std::min<std::size_t>(header.size(), file.size() - start));

    const std::string_view text(header.data(), header.size());
    const std::size_t titleEnd = std::min(text.find('\0'), text.size());
    const std::size_t nameEnd = titleEnd < text.size() ? text.find('\0', titleEnd + 1) : text.npos;
    MissionHeader result { std::string(text.substr(0, titleEnd)) };
    if (nameEnd != text.npos && nameEnd + 1 + k_AfterNames + sizeof result.flags <= text.size())
        std::memcpy(&result.flags, text.data() + nameEnd + 1 + k_AfterNames, sizeof result.flags);
    return result;
}

void ShellData::AddMissionFile(const std::string& name)
{
    constexpr u32 k_SinglePlayer = 2;
    const auto file = plat::Current().GetFiles().Read("mission\\" + name);
    if (!file)
        return;
    const MissionHeader header = ReadMissionHeader(*file);
    const std::string base = name.substr(0, name.rfind('.'));
    if ((header.flags & k_SinglePlayer) != 0 && GameResource(GetReader(), base, "MSN"))
        m_pMissionList->AddEntry({ base, header.title, base });
}
