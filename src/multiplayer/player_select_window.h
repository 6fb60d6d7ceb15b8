// The players whom this machine knows, and which of them plays.
#pragma once

#include "multiplayer/dialog_box_window.h"

class ColorTextButton;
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
    void UpdateButtons();

    void Action_newbutton();
    void Action_editbutton();
    void Action_deletebutton();
    void Action_confirmdeletebutton();
    void Action_okbutton();

    PlayerListBox* m_players = nullptr;
    ColorTextButton* m_edit = nullptr;
    ColorTextButton* m_delete = nullptr;
    ColorTextButton* m_ok = nullptr;
    NetDialog m_deleteDialog;
};
