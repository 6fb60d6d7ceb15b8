// The players whom this machine knows, and which of them plays.
#pragma once

#include "multiplayer/dialog_box_window.h"

class NetPlayer;
class NetPlayerProfile;
class PlayerListBox;

class PlayerSelectWindow : public NetWindow
{
public:
    explicit PlayerSelectWindow(i32* result);

    PlayerListBox& GetPlayers() const { return *m_players; }
    NetPlayerProfile& FindOrAddProfile(const NetPlayer& player); // by his name
    void AddProfile(NetPlayerProfile& profile);                  // a new one, who plays at once
    void KeepProfile(const NetPlayerProfile& profile);           // what has changed of one who is listed

    void SetParent(ozu_Region* parent) override;
    void Tick() override;

private:
    PlayerListBox* m_players = nullptr;
};
