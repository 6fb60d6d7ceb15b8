// The first page of the network: by which way the player reaches the others.
#pragma once

#include "multiplayer/dialog_box_window.h"

class ConnectionListBox;
class ozu_TextBox;

class ConnectionSelectWindow : public NetWindow
{
public:
    explicit ConnectionSelectWindow(i32* result);

    void SetParent(ozu_Region* parent) override;
    void Tick() override;
};
