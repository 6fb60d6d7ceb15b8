// The lobbies that there are, and the way into another one.
#pragma once

#include "multiplayer/net_window.h"

class ColorTextButton;
class LobbyListBox;
class ShellTextField;

class LobbyChangeWindow : public NetWindow
{
public:
    explicit LobbyChangeWindow(i32* result);

    void SetParent(ozu_Region* parent) override;
    void Tick() override;

private:
    void ShowCurrentLobby();
    void Action_okbutton();

    ShellTextField* m_currentLobby = nullptr;
    LobbyListBox* m_lobbies = nullptr;
    ColorTextButton* m_okButton = nullptr;
};
