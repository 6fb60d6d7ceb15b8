// One run of the shell: its window, its data, the record that it shares with the game, and what every page asks of it.
#pragma once

#include "core/app/app_runner.h"
#include "shell/shell_config.h"
#include "shell/window_registry.h"

#include <array>
#include <memory>
#include <optional>
#include <string>

class GameCharacters;
class GearDatabase;
class KeyValueList;
class LoadingScreen;
class MissionDatabase;
class OptionsRecord;
class ozu_Image;
class ozu_Sound;
class ozu_StringTable;
class PilotRoster;
struct LaunchBlock;
struct LaunchRecord;
struct ShellBlock;

// The runner's integer options: what the player is in the middle of.
namespace app_flag {
inline constexpr u32 k_PilotsEntered = 0; // the list of pilots is filled
inline constexpr u32 k_InstantAction = 2;
inline constexpr u32 k_GearEditor = 3;
inline constexpr u32 k_LobbyStart = 4;
inline constexpr u32 k_Multiplayer = 5;
inline constexpr u32 k_EscapeAllowed = 7;
inline constexpr u32 k_Historical = 8;
inline constexpr u32 k_Training = 9;
inline constexpr u32 k_Count = 10;
} // namespace app_flag

// Numbers of ShellApp::GetAssetString. The first five are the pictures behind the pages.
namespace asset {
inline constexpr i32 k_MenuMusic = 5;
inline constexpr i32 k_MissionMusic = 6;
} // namespace asset

class ShellApp : public ozu_AppRunner, public WindowRegistry
{
public:
    static constexpr i32 k_NoTrack = -1;
    static constexpr i32 k_StartFailed = 5; // and the player knows why

    // The record belongs to the game; null: there is none.
    ShellApp(i32* result, plat::WindowId hostWindow, const char* name, u32 width, u32 height, u32 depth,
        LaunchRecord* record);
    ~ShellApp() override;

    // ---- the run, in the order in which ShellMain goes through it
    void ResetState();
    void ParseCommandLine(std::string_view commandLine); // the game of a lobby
    void CheckLobbyLaunch();
    void ReadShellConfig(std::string_view path);
    i32 Initialize(); // 0, or a code after the player was told
    i32 Run() override;
    i32 Cleanup();

    // The game is to run: ShellMain gives it the command and the launch record.
    void RequestLaunch() { m_bLaunchRequested = true; }
    bool IsLaunchRequested() const { return m_bLaunchRequested; }
    void GetLaunchCommand(char* buffer, std::size_t size) const;

    bool GetFlag(u32 flag) const { return GetIntOption(flag) != 0; } // of app_flag
    void SetFlag(u32 flag, bool on) { SetIntOption(flag, on ? 1 : 0); }
    u32 GetDepth() const { return m_depth; }
    const ShellConfig& GetConfig() const { return m_config; } // where there is no file, what goes without one

    // ---- the launch record; null: there is none
    LaunchRecord* GetLaunchRecord() const { return m_pLaunchRecord; }
    ShellBlock* GetShellBlock() const;
    LaunchBlock* GetLaunchBlock() const;
    char GetMovieDrive() const; // 0: none
    const std::string& GetLobbyFilePath() const { return m_lobbyFile; }

    // ---- texts and data. Null: not loaded yet.
    const char* GetString(i32 index) const;      // of the shell's own texts; empty without one
    const char* GetAssetString(i32 index) const; // names of pictures and sounds
    KeyValueList* GetOutputFolders() const { return m_pOutputFolders.get(); }
    GearDatabase* GetGearDatabase() const { return m_pGearDatabase.get(); }
    PilotRoster* GetRoster() const { return m_pRoster.get(); }
    MissionDatabase* GetCampaignMissions() const { return m_pCampaignMissions.get(); }
    MissionDatabase* GetTrainingMissions() const { return m_pTrainingMissions.get(); }
    MissionDatabase* GetMissionList() const { return m_pMissionList.get(); }
    GameCharacters* GetGameCharacters() const { return m_pGameCharacters.get(); }
    OptionsRecord* GetOptions() const { return m_pOptions.get(); }

    // Loaded by the first page that needs them, once.
    void LoadMissionData();
    void LoadCharacterData();
    void LoadInstantActionPages(); // they stay on the screen, for the page step to arrange

    // ---- music: a track is the asset string that names it
    i32 GetMusicTrack() const { return m_nMusicTrack; }
    void PlayTrack(i32 index, bool start);
    void StopTrack();
    void ChangeTrack(i32 index, bool start = true); // stops the one before

    // ---- films over the whole screen, in the middle of a box or filling it. Null: the screen.
    void PlayMovie(const char* file, i32 width, i32 height, const RECT* box, bool restartMusic);
    void PlayMovieAt(const char* file, const RECT& rect, bool restartMusic);

    // ---- the loading screen, for what takes longer than a frame
    void SetLoadingText(const char* text);
    void BeginLoading(i32 steps, bool threaded);
    void StepLoading(i32 step);
    void EndLoading();

    // ---- the picture behind the windows: 0 main menu, 1 pilots, 2 missions, 3 instant action, 4 a new pilot
    void ShowBackgroundImage(i32 slot);
    void ClearBackground();

private:
    static constexpr i32 k_Backgrounds = 5;

    i32 CreateApp(
        plat::WindowId hostWindow, const char* name, u32 width, u32 height, u32 depth, bool exclusive) override;
    i32 CheckMachine(bool exclusive) const;
    i32 StartWindow(bool exclusive);
    void LoadData();
    i32 Refuse(plat::Alert alert, const char* text) const;

    // data_loading.cpp
    void LoadStrings();
    void FreeStrings();
    void LoadOutputFp();
    void LoadGearTables();
    void LoadOptions();
    void LoadCharacterInventory();
    void SaveCharacterInventory();
    void LoadCampaignMissions();
    void LoadTrainingMissions();
    void LoadGameCharacters();
    void LoadMissionList();
    void AddMissionFile(const std::string& name);

    void CreateLoadingScreen();
    void DeleteLoadingScreen();
    void ReleaseWindowImages();

    LaunchRecord* m_pLaunchRecord;
    bool m_bLaunchRequested = false;
    ShellConfig m_config;
    std::string m_lobbyFile;

    std::unique_ptr<ozu_StringTable> m_pStrings, m_pAssetStrings;
    std::unique_ptr<KeyValueList> m_pOutputFolders; // one for each kind of file; the others read and write through it
    std::unique_ptr<OptionsRecord> m_pOptions;
    std::unique_ptr<GameCharacters> m_pGameCharacters;
    std::unique_ptr<MissionDatabase> m_pCampaignMissions, m_pTrainingMissions, m_pMissionList;
    std::unique_ptr<PilotRoster> m_pRoster;
    std::unique_ptr<GearDatabase> m_pGearDatabase;
    bool m_bMissionDataLoaded = false;
    bool m_bCharacterDataLoaded = false;
    bool m_bInstantActionLoaded = false;

    ozu_Sound* m_pMusicTrack = nullptr; // one use of the sound manager
    i32 m_nMusicTrack = k_NoTrack;
    std::unique_ptr<LoadingScreen> m_pLoadingScreen;
    std::array<ozu_Image*, k_Backgrounds> m_backgrounds {}; // each is one use of the image cache
};

extern ShellApp* g_pShellApp; // while ShellMain runs; for code that has no owner at hand
