// The games whose rules this machine keeps, and which of them the player hosts.
#pragma once

#include "multiplayer/record_select_window.h"

class GameSelectWindow : public RecordSelectWindow<GameListBox>
{
public:
    explicit GameSelectWindow(i32* result);

    nf_GameSetup& FindOrAddGame(const NetSession& session); // by its name

    void Tick() override;

private:
    void Edit(nf_GameSetup* setup) override;
    bool CanGoOnWith(const nf_GameSetup& setup) const override;
    void GoOnWith(const nf_GameSetup& setup) override;
};
