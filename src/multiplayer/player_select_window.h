// The players whom this machine knows, and which of them plays.
#pragma once

#include "multiplayer/record_select_window.h"

class PlayerSelectWindow : public RecordSelectWindow<PlayerListBox>
{
public:
    explicit PlayerSelectWindow(i32* result);

    NetPlayerProfile& FindOrAddProfile(const NetPlayer& player); // by his name

    void SetParent(ozu_Region* parent) override;
    void Tick() override;

private:
    void Edit(NetPlayerProfile* profile) override;
    void GoOnWith(const NetPlayerProfile& profile) override;
};
