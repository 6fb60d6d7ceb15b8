// The first page of the network: by which way the player reaches the others.
#pragma once

#include "multiplayer/dialog_box_window.h"

class ColorTextButton;
class ConnectionListBox;
class ozu_TextBox;

class ConnectionSelectWindow : public NetWindow
{
public:
    explicit ConnectionSelectWindow(i32* result);

    void Tick() override;

private:
    void RefreshDescription();
    void Action_okbutton();

    ConnectionListBox* m_transports = nullptr;
    ozu_TextBox* m_description = nullptr;
    ColorTextButton* m_ok = nullptr;
    NetDialog m_dialUpDialog;
};
