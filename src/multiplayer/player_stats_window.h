// What everybody has achieved in a game, over the page that asks for it.
#pragma once

#include "multiplayer/net_window.h"
#include "net/listener.h"

#include <optional>

class FlagStatsListBox;
class ShellTextField;

class PlayerStatsWindow : public NetWindow
{
public:
    explicit PlayerStatsWindow(i32* result);

    void SetGameType(i32 type); // of nf_GameSetup: it decides what is counted

private:
    class Listener : public NetListener
    {
    public:
        explicit Listener(PlayerStatsWindow& window)
            : m_window(window)
        { }
        bool OnNetMessage(const NetMessage& message) override;

    private:
        PlayerStatsWindow& m_window;
    };

    void ShowTeamScores();

    FlagStatsListBox* m_flags = nullptr;
    ShellTextField *m_team1 = nullptr, *m_team2 = nullptr;
    std::optional<Listener> m_listener; // made last: the lists hear of everything first
};
