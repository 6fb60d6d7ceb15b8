// What the shell reads before its first page, and what the first page of a kind loads. What is missing stays empty, and
// everybody copes with that.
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
#include "kx3shell.h"
#include "media/audio/sound_manager.h"
#include "media/resources/shell_resource_cache.h"
#include "shell/options_record.h"
#include "shell/shell_app.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <vector>

// The shell's window has no other reader.
static ShellResourceCache* GetReader()
{
    return static_cast<ShellResourceCache*>(g_pUI->GetFileFormats());
}

// ---- texts ----------------------------------------------------------------------------------------------------------

static std::unique_ptr<ozu_StringTable> LoadTable(const char* block)
{
    // The result code goes no further than the log line. Callers store the null table, and Look
    // copes with it.
    i32 result = result::k_Ok;
    std::unique_ptr<ozu_StringTable> table(Make<ozu_StringTable>(&result, block));
    if (table == nullptr)
        DebugLog("The layout gives no strings \"%s\": result %d", block, result);
    return table;
}

void ShellApp::LoadStrings()
{
    m_pStrings = LoadTable("kx3_strings");
    m_pAssetStrings = LoadTable("kx3_asset_strings");
}

void ShellApp::FreeStrings()
{
    m_pStrings.reset();
    m_pAssetStrings.reset();
}

static const char* Look(const ozu_StringTable* table, i32 index)
{
    // A missing table and a missing string both end as an empty text, so callers of GetString and
    // GetAssetString need no test for null.
    const char* text = table != nullptr ? table->GetString(index) : nullptr;
    return text != nullptr ? text : "";
}

const char* ShellApp::GetString(i32 index) const
{
    return Look(m_pStrings.get(), index);
}

const char* ShellApp::GetAssetString(i32 index) const
{
    return Look(m_pAssetStrings.get(), index);
}

// ---- at every start -------------------------------------------------------------------------------------------------

void ShellApp::LoadOutputFp()
{
    // Has to run before LoadGearTables, LoadOptions and LoadCharacterInventory, which pass on the
    // raw pointer to this list.
    m_pOutputFolders = std::make_unique<KeyValueList>();
    const GameResource file(GetReader(), "OUTPUTFP", "TXT");
    const auto bytes = file.GetBytes();
    m_pOutputFolders->Load(reinterpret_cast<const char*>(bytes.data()), static_cast<u32>(bytes.size()));
}

void ShellApp::LoadGearTables()
{
    m_pGearDatabase = std::make_unique<GearDatabase>(m_pOutputFolders.get(), GetReader());
    m_pGearDatabase->Load();
}

void ShellApp::LoadOptions()
{
    m_pOptions = std::make_unique<OptionsRecord>(m_pOutputFolders.get());
    LaunchBlock* options = GetLaunchBlock();
    if (options == nullptr)
        return;
    // Defaults go in before the file is read, so a value that reading does not set keeps its
    // default. Without a launch block neither happens, and the volume is left alone too.
    OptionsRecord::SetDefaults(options);
    m_pOptions->ReadFile(options);
    // Clamped before the cast: 9 becomes 5, and -1 becomes 0 instead of a huge unsigned level.
    if (ozu_SoundManager* sounds = g_pUI->GetSoundManager())
        sounds->SetVolumeLevel(static_cast<u32>(std::clamp(options->shellVolume, 0, 5)));
}

// ---- for the first page that needs it -------------------------------------------------------------------------------

static constexpr char k_PilotIndex[] = "CHINVTRY";

void ShellApp::LoadMissionData()
{
    // exchange sets the flag and returns its old value, so only the first call gets past this
    // line. The flag is set before the loading, which means that a load that finds nothing is not
    // tried again.
    if (std::exchange(m_bMissionDataLoaded, true))
        return;
    LoadMissionList();
    LoadGameCharacters();
}

void ShellApp::LoadCharacterData()
{
    if (std::exchange(m_bCharacterDataLoaded, true))
        return;
    LoadCharacterInventory();
    LoadCampaignMissions();
    LoadTrainingMissions();
    // LoadMissionData asks for the characters too. Whichever kind of page comes first loads them,
    // and the other call returns at once.
    LoadGameCharacters();
}

void ShellApp::LoadInstantActionPages()
{
    constexpr i32 k_LoadingText = 34;
    if (std::exchange(m_bInstantActionLoaded, true))
        return;
    std::vector<i32> windows { window_id::k_Back, window_id::k_LowLaunchIa, window_id::k_IaFireTeams };
    // Walks through the ids one by one, so every number between these two has to belong to a
    // window that may be shown here.
    for (i32 slot = window_id::k_IaPlayerSquadHeader; slot <= window_id::k_IaEnemyS5; ++slot)
        windows.push_back(slot);
    windows.insert(windows.end(), { window_id::k_IaTerrain, window_id::k_LowIaGear });

    SetLoadingText(GetString(k_LoadingText));
    // Taken once the list is complete, because BeginLoading needs the final number of steps. Each
    // window is loaded by showing it, and StepLoading then gets its index, from 0 to count - 1.
    const auto count = static_cast<i32>(windows.size());
    BeginLoading(count, false);
    for (i32 i = 0; i < count; ++i) {
        ShowWindowById(windows[i]);
        StepLoading(i);
    }
    EndLoading();
}

void ShellApp::LoadCharacterInventory()
{
    m_pRoster = std::make_unique<PilotRoster>(GetReader(), m_pOutputFolders.get());
    m_pRoster->Load(k_PilotIndex);
}

void ShellApp::SaveCharacterInventory()
{
    // Does nothing when no roster has been loaded or its index is unchanged, so it may be called
    // at any time. It writes under the same name that LoadCharacterInventory reads.
    if (m_pRoster != nullptr && m_pRoster->GetIndex().HasChanged())
        m_pRoster->Save(k_PilotIndex);
}

void ShellApp::LoadCampaignMissions()
{
    m_pCampaignMissions = std::make_unique<MissionDatabase>(GetReader());
    m_pCampaignMissions->LoadMissionDatabase("SPRMSNDB");
}

void ShellApp::LoadTrainingMissions()
{
    m_pTrainingMissions = std::make_unique<MissionListDatabase>(GetReader());
    m_pTrainingMissions->LoadMissionDatabase("SPTMSNDB");
}

void ShellApp::LoadGameCharacters()
{
    // The pointer itself serves as the flag here, since two loaders call this.
    if (m_pGameCharacters != nullptr)
        return;
    m_pGameCharacters = std::make_unique<GameCharacters>(GetReader());
    m_pGameCharacters->LoadGameCharacters();
}

// ---- missions that lie in a folder of their own
// -----------------------------------------------------------------------

void ShellApp::LoadMissionList()
{
    m_pMissionList = std::make_unique<MissionListDatabase>(GetReader());
    // Takes every file that matches; AddMissionFile decides which of them enter the list.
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

// Reads a title, a second string, 65 bytes that are skipped, and the flags. A file under 12 bytes
// gives an empty title and flags 0, which AddMissionFile turns down.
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
    // The offset counts from byte 8, so 100 means byte 108. Added in 64 bits, because 0xFFFFFFFF +
    // 8 would wrap to 7 in 32 bits and pass the test below.
    const u64 start = u64 { offset } + k_OffsetPlace;
    if (start < file.size())
        std::memcpy(header.data(), file.data() + start, std::min<std::size_t>(header.size(), file.size() - start));

    const std::string_view text(header.data(), header.size());
    // Without a closing zero the title takes all 267 bytes, no second string is looked for, and
    // the flags stay 0.
    const std::size_t titleEnd = std::min(text.find('\0'), text.size());
    // For a title of 4 letters and a second string of 3, titleEnd is 4 and nameEnd 8, so the flags
    // lie at 8 + 1 + 65 = 74 to 77.
    const std::size_t nameEnd = titleEnd < text.size() ? text.find('\0', titleEnd + 1) : text.npos;
    MissionHeader result { std::string(text.substr(0, titleEnd)) };
    if (nameEnd != text.npos && nameEnd + 1 + k_AfterNames + sizeof result.flags <= text.size())
        std::memcpy(&result.flags, text.data() + nameEnd + 1 + k_AfterNames, sizeof result.flags);
    return result;
}

void ShellApp::AddMissionFile(const std::string& name)
{
    constexpr u32 k_SinglePlayer = 2;
    const auto file = plat::Current().GetFiles().Read("mission\\" + name);
    // A file that cannot be read is left out without a message.
    if (!file)
        return;
    const MissionHeader header = ReadMissionHeader(*file);
    // "alpha.ann" gives "alpha", which names both the resource looked up below and the entry.
    const std::string base = name.substr(0, name.rfind('.'));
    // Tests a single bit, so flags 6 pass and flags 4 do not. The resource is looked for only when
    // the bit is set, and a description without its "MSN" resource is not listed.
    if ((header.flags & k_SinglePlayer) != 0 && GameResource(GetReader(), base, "MSN"))
        m_pMissionList->AddEntry({ base, header.title, base });
}
