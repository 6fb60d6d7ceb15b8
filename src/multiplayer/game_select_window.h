// The games whose rules this machine keeps, and which of them the player hosts.
#pragma once

#include "multiplayer/dialog_box_window.h"

class ColorTextButton;
class GameListBox;
class NetSession;
class nf_GameSetup;

class GameSelectWindow : public NetWindow
{
public:
    explicit GameSelectWindow(i32* result);

    GameListBox& GetGames() const { return *m_games; }
    nf_GameSetup& FindOrAddGame(const NetSession& session); // by its name
    void AddGame(nf_GameSetup& setup);                      // a new one, which is hosted at once
    void KeepGame(const nf_GameSetup& setup);               // what has changed of one that is listed

    void SetParent(ozu_Region* parent) override; // without games the player starts with the rules of a new one
    void Tick() override;

private:
    void Action_editbutton();
    void Action_deletebutton();
    void Action_okbutton();
    void DeleteGame();
    void UpdateButtons();

    GameListBox* m_games = nullptr;
    ColorTextButton *m_edit = nullptr, *m_delete = nullptr, *m_ok = nullptr; // for the selected game
    NetDialog m_deleteDialog;
};
