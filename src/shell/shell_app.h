// One run of the shell: the parts that every page asks for (windows, data, music), the record that it shares with the
// game, and what covers the whole screen (films, the loading screen, the picture behind the windows).
#pragma once

#include "shell/music.h"
#include "shell/shell_config.h"
#include "shell/shell_data.h"
#include "shell/window_registry.h"
#include "ui/app_runner.h"

#include <array>
#include <memory>
#include <string>

class LoadingScreen;
class ozu_Image;
struct LaunchBlock;
struct LaunchRecord;
struct ShellBlock;

// The runner's integer options: what the player is in the middle of.
namespace app_flag {
inline constexpr u32 k_InstantAction = 2;
inline constexpr u32 k_GearEditor = 3;
inline constexpr u32 k_LobbyStart = 4;
inline constexpr u32 k_Multiplayer = 5;
inline constexpr u32 k_EscapeAllowed = 7;
inline constexpr u32 k_Historical = 8;
inline constexpr u32 k_Training = 9;
inline constexpr u32 k_Count = 10;
} // namespace app_flag

class ShellApp : public ozu_AppRunner
{
public:
    static constexpr i32 k_StartFailed = 5; // and the player knows why

    // The record belongs to the game; null: there is none.
    ShellApp(i32* result, plat::WindowId hostWindow, const char* name, u32 width, u32 height, u32 depth,
        LaunchRecord* record);
    ~ShellApp() override;

    WindowRegistry& GetWindows() { return m_windows; }
    ShellData& GetData() { return m_data; }
    Music& GetMusic() { return m_music; }

    // ---- the run, in the order in which ShellMain goes through it
    void ResetState();
    void ParseCommandLine(std::string_view commandLine); // the game of a lobby
    void CheckLobbyLaunch();
    void ReadShellConfig(std::string_view path);
    i32 Initialize(); // 0, or a code after the player was told
    i32 Run() override;
    i32 Cleanup();
    void ApplyVolume();         // as loud as the options say
    void TellWhatWasNotSaved(); // after the act: while files are written, other programs in the same folder wait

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

    // ---- films over the whole screen, in the middle of a box or filling it. Null: the screen.
    void PlayMovie(const char* file, i32 width, i32 height, const RECT* box, bool restartMusic);
    void PlayMovieAt(const char* file, const RECT& rect, bool restartMusic);

    // ---- the loading screen, for what takes longer than a frame
    void SetLoadingText(const char* text);
    void BeginLoading(i32 steps, bool threaded);
    void StepLoading(i32 step);
    void EndLoading();

    void ShowBackgroundImage(i32 background); // behind the windows; one of background (navigation.h)

private:
    static constexpr i32 k_Backgrounds = 5;

    i32 CreateApp(
        plat::WindowId hostWindow, const char* name, u32 width, u32 height, u32 depth, bool exclusive) override;
    i32 CheckMachine(bool exclusive) const;
    i32 StartWindow(bool exclusive);
    void LoadData();
    i32 Refuse(plat::Alert alert, const char* text) const;

    void CreateLoadingScreen();
    void DeleteLoadingScreen();
    void ReleaseWindowImages();

    LaunchRecord* m_pLaunchRecord;
    bool m_bLaunchRequested = false;
    ShellConfig m_config;
    std::string m_lobbyFile;
    std::string m_notSaved; // what the player is to read about it

    WindowRegistry m_windows { *this };
    ShellData m_data;
    Music m_music { m_data };
    std::unique_ptr<LoadingScreen> m_pLoadingScreen;
    std::array<ozu_Image*, k_Backgrounds> m_backgrounds {}; // each is one use of the image cache
};

extern ShellApp* g_pShellApp; // while ShellMain runs; for code that has no owner at hand
