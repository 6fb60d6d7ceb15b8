// The controller of the network's windows. It owns the pages and what lies over them, shows one page at a time, and
// keeps the lists of players and games in their files when it goes.
#pragma once

#include "multiplayer/flow.h"
#include "ui/screen.h"
#include "ui/screen_stack.h"

#include <map>
#include <memory>
#include <optional>

class ConnectionSelectWindow;
class GameEditWindow;
class GameSelectWindow;
class LaunchCreateWindow;
class LobbyChangeWindow;
class LobbyWindow;
class NetWindow;
class ozu_Sound;
class PlayerEditWindow;
class PlayerSelectWindow;
class PlayerStatsWindow;
class ServerSelectWindow;
class ShellApp;

class NetShell : public ozu_ScreenStack
{
public:
    NetShell(i32* result, ShellApp& app);
    ~NetShell() override;

    ozu_Screen* Resolve(u32 layer) override;
    bool IsOn(NetLayer layer) const { return !m_keys.empty() && m_keys.back() == static_cast<u32>(layer); }

    LaunchCreateWindow& GetLaunchWindow() const { return *m_launch; }
    LobbyWindow& GetLobbyWindow() const { return *m_lobby; }
    PlayerSelectWindow& GetPlayerSelectWindow() const { return *m_playerSelect; }
    PlayerEditWindow& GetPlayerEditWindow() const { return *m_playerEdit; }
    GameSelectWindow& GetGameSelectWindow() const { return *m_gameSelect; }
    GameEditWindow& GetGameEditWindow() const { return *m_gameEdit; }
    PlayerStatsWindow& GetStatsWindow() const { return *m_stats; }

    void PlayHum(bool on); // as long as the player is here

private:
    template <class Window>
    void Build(i32* result, std::unique_ptr<Window>* window, std::optional<NetLayer> layer = std::nullopt);

    ShellApp& m_shell;
    ozu_Sound* m_pHumSound = nullptr; // one use of the sound manager's
    i32 m_steps = 0;                  // of the loading screen
    bool m_isWhole = false;

    std::unique_ptr<ConnectionSelectWindow> m_connection;
    std::unique_ptr<ServerSelectWindow> m_server;
    std::unique_ptr<PlayerSelectWindow> m_playerSelect;
    std::unique_ptr<PlayerEditWindow> m_playerEdit;
    std::unique_ptr<LobbyWindow> m_lobby;
    std::unique_ptr<LobbyChangeWindow> m_lobbyChange;
    std::unique_ptr<GameSelectWindow> m_gameSelect;
    std::unique_ptr<GameEditWindow> m_gameEdit;
    std::unique_ptr<LaunchCreateWindow> m_launch;
    std::unique_ptr<PlayerStatsWindow> m_stats;
    std::map<u32, std::unique_ptr<ozu_Screen>> m_layers; // they go before the windows
};

extern NetShell* g_pNetShell; // null: the front end has not been started
