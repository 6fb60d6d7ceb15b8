// The first page of the network: by which way the player reaches the others.
#pragma once

#include "multiplayer/dialog_box_window.h"
#include "multiplayer/flow.h"
#include "net/listener.h"

class ColorTextButton;
class ConnectionListBox;
class ozu_TextBox;

class ConnectionSelectWindow : public NetWindow, private NetListener
{
public:
    explicit ConnectionSelectWindow(i32* result);

    void Tick() override;

private:
    bool OnNetMessage(const NetMessage& message) override; // also while another page is on the screen
    void RefreshDescription();
    void Action_okbutton();
    void GoOnTo(NetLayer layer);

    ConnectionListBox* m_transports = nullptr;
    ozu_TextBox* m_description = nullptr;
    ColorTextButton* m_ok = nullptr;
    NetDialog m_dialUpDialog;
};
