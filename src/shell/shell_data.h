// What the shell has read of the game: texts, bindings, options, rules, pilots, missions. What is missing stays empty,
// and everybody copes with that.
#pragma once

#include "core/base/types.h"

#include <memory>
#include <string>

class BindingsManager;
class GameCharacters;
class GameFiles;
class GearDatabase;
class MissionDatabase;
class OptionsRecord;
class ozu_StringTable;
class PilotRoster;
struct LaunchBlock;

// Numbers of ShellData::GetAssetString. The first five are the pictures behind the pages.
namespace asset {
inline constexpr i32 k_MenuMusic = 5;
inline constexpr i32 k_MissionMusic = 6;
inline constexpr i32 k_NobodyPicture = 7; // in an empty place of a squad
} // namespace asset

class ShellData
{
public:
    ShellData();
    ~ShellData();

    // ---- at every start. The player's options go into the launch record; null: there is none.
    void Load(LaunchBlock* options);
    void SaveChanges(); // of the list of pilots
    void FreeStrings(); // before the layout goes

    // ---- by the first page that needs them, once
    void LoadMissionData();
    void LoadCharacterData();

    const char* GetString(i32 index) const;      // of the shell's own texts; empty without one
    const char* GetAssetString(i32 index) const; // names of pictures and sounds

    // ---- null: not loaded yet
    GameFiles* GetFiles() const { return m_pFiles.get(); }
    GearDatabase* GetGearDatabase() const { return m_pGearDatabase.get(); }
    BindingsManager* GetBindings() const { return m_pBindings.get(); }
    OptionsRecord* GetOptions() const { return m_pOptions.get(); }
    PilotRoster* GetRoster() const { return m_pRoster.get(); }
    MissionDatabase* GetCampaignMissions() const { return m_pCampaignMissions.get(); }
    MissionDatabase* GetTrainingMissions() const { return m_pTrainingMissions.get(); }
    MissionDatabase* GetMissionList() const { return m_pMissionList.get(); }
    GameCharacters* GetGameCharacters() const { return m_pGameCharacters.get(); }

private:
    void LoadStrings();
    void LoadGearTables();
    void LoadBindings();
    void LoadOptions(LaunchBlock* options);
    void LoadCharacterInventory();
    void LoadCampaignMissions();
    void LoadTrainingMissions();
    void LoadGameCharacters();
    void LoadMissionList();
    void AddMissionFile(const std::string& name);

    std::unique_ptr<ozu_StringTable> m_pStrings, m_pAssetStrings;
    std::unique_ptr<GameFiles> m_pFiles; // the others read and write through it
    std::unique_ptr<BindingsManager> m_pBindings;
    std::unique_ptr<OptionsRecord> m_pOptions;
    std::unique_ptr<GameCharacters> m_pGameCharacters;
    std::unique_ptr<MissionDatabase> m_pCampaignMissions, m_pTrainingMissions, m_pMissionList;
    std::unique_ptr<PilotRoster> m_pRoster;
    std::unique_ptr<GearDatabase> m_pGearDatabase;
    bool m_bMissionDataLoaded = false;
    bool m_bCharacterDataLoaded = false;
};
