// On the internet: which game server, and as whom.
#pragma once

#include "multiplayer/dialog_box_window.h"
#include "multiplayer/flow.h"

class ColorTextButton;
class ozu_Static;
class ServerListBox;
class ShellTextField;

class ServerSelectWindow : public NetWindow
{
public:
    explicit ServerSelectWindow(i32* result);

    void Tick() override;

private:
    void RefreshOkButton();
    void GoOnTo(NetLayer layer);
    void LogIn();
    void ShowLabels(); // as they are before a refusal
    void TellRefusal();

    void Action_selectserverlistbox();
    void Action_okbutton();
    void Action_cancelbutton();
    void Action_skipupdatebutton();

    ServerListBox* m_servers = nullptr;
    ColorTextButton* m_ok = nullptr;
    ColorTextButton* m_cancel = nullptr;
    ShellTextField* m_userName = nullptr;
    ozu_Static *m_userNameLabel = nullptr, *m_passwordLabel = nullptr; // they tell a refusal, too
    ShellTextField* m_password = nullptr;
    NetDialog m_updateDialog;
    bool m_isLoggingIn = false; // until the answer comes, or another choice
    bool m_isLeaving = false;   // as soon as the session layer can
};
