// The games whose rules this machine knows, and which of them the player hosts.
#pragma once

#include "multiplayer/dialog_box_window.h"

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

    void SetParent(ozu_Region* parent) override;
    void Tick() override;

private:
    GameListBox* m_games = nullptr;
};
