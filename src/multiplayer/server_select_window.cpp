/*
 * Leads from the list of servers through a login to the choice of player. OK selects the server,
 * then offers an update or logs in at once. The answer comes later as a message in Tick, which
 * moves on or shows the refusal in the labels. Meanwhile m_isLoggingIn bars a second login, and
 * m_isLeaving makes Tick repeat a leave that could not be done yet. GoOnTo resets both, so the
 * page starts afresh when it is shown again.
 */
#include "multiplayer/server_select_window.h"

#include "controls/static.h"
#include "core/layout/layout.h"
#include "multiplayer/lists/net_lists.h"
#include "net/net_func.h"
#include "shell/controls/color_text_button.h"
#include "shell/controls/shell_text_field.h"

#include <stdlib.h>

static void DownloadUpdate()
{
    // It must be set before that program starts, since a process gets its environment at the
    // start. The 1 replaces a value that is already there.
    setenv("szUpdaterSkipIntro", "true", 1); // for the program that takes over
    g_pNETFunc->DownloadUpdate();
    CloseProgram();
}

ServerSelectWindow::ServerSelectWindow(i32* result)
    : NetWindow(result, "serverselectwindow")
{
    Add<ozu_Static>(result, "titlestatictext");
    m_servers = Add<ServerListBox>(
        result, "selectserverlistbox", On(ServerListBox::k_Chosen, [this] { Action_selectserverlistbox(); }));
    m_ok = Add<ColorTextButton>(result, "okbutton", OnClick([this] { Action_okbutton(); }));
    m_cancel = Add<ColorTextButton>(result, "cancelbutton", OnClick([this] { Action_cancelbutton(); }));
    m_userNameLabel = Add<ozu_Static>(result, "usernamestatictext");
    // Enter in either field takes the same path as the button, even while the button is disabled,
    // so Action_okbutton has checks of its own.
    const ozu_ControlCallback onEntered = On(ShellTextField::k_Entered, [this] { Action_okbutton(); });
    m_userName = Add<ShellTextField>(result, "usernametextfield", onEntered);
    m_passwordLabel = Add<ozu_Static>(result, "passwordstatictext");
    m_password = Add<ShellTextField>(result, "passwordtextfield", onEntered);
    if (*result != result::k_Ok)
        return;

    m_updateDialog = MakeDialog("needupdatedialogboxwindow", { DownloadUpdate, [this] { Action_skipupdatebutton(); } });
    m_servers->SetSelectionRequired(true);
}

void ServerSelectWindow::RefreshOkButton()
{
    // Whoever has only just come back from the next page must wait a moment.
    const bool canLogIn = g_NetState == net_state::k_ServerList || g_NetState == net_state::k_ServerChosen;
    m_ok->Enable(canLogIn && !m_isLoggingIn && m_servers->GetSelectedItem() != nullptr, true);
}

void ServerSelectWindow::Action_selectserverlistbox()
{
    if (const NetServer* server = m_servers->GetSelectedRecord())
        g_pNETFunc->SelectServer(*server);
    // OK can be used again for the server now chosen, even if an earlier login is still
    // unanswered.
    m_isLoggingIn = false;
    ShowLabels();
}

// ---- the login ------------------------------------------------------------------------------------------------------

void ServerSelectWindow::LogIn()
{
    // Only a result of 0 starts the wait for an answer; after any other, OK stays usable for
    // another try.
    m_isLoggingIn = g_pNETFunc->Login(m_userName->GetValue().c_str(), m_password->GetValue().c_str()) == 0;
}

void ServerSelectWindow::ShowLabels()
{
    m_userNameLabel->SetText(ReadLdlText("serverselectwindow.usernamestatictext").c_str());
    m_passwordLabel->SetText(ReadLdlText("serverselectwindow.passwordstatictext").c_str());
}

void ServerSelectWindow::TellRefusal()
{
    m_isLoggingIn = false;
    // An empty name is taken as the reason, and the password is kept. Otherwise the password is
    // blamed and wiped.
    if (m_userName->GetValue().empty()) {
        m_userNameLabel->SetText(ReadLdlText("strings.system.nousername").c_str());
        m_userName->TakeFocus();
        return;
    }
    m_passwordLabel->SetText(ReadLdlText("strings.system.badpassword").c_str());
    m_password->Wipe();
    m_password->TakeFocus();
}

void ServerSelectWindow::Action_okbutton()
{
    const NetServer* server = m_servers->GetSelectedRecord();
    // The order matters: null is caught before the dereference, and the server is selected before
    // CheckForUpdate and Login, which are not told which one is meant.
    if (m_isLoggingIn || server == nullptr || g_pNETFunc->SelectServer(*server) != 0)
        return;
    ShowLabels();
    if (g_pNETFunc->CheckForUpdate())
        ShowDialog(m_updateDialog);
    else
        LogIn();
}

void ServerSelectWindow::Action_skipupdatebutton()
{
    // The server was selected before the dialog opened, so only the login is left.
    CloseDialog(m_updateDialog);
    LogIn();
}

// ---- the way on -----------------------------------------------------------------------------------------------------

void ServerSelectWindow::Action_cancelbutton()
{
    // Anything but 0 means not yet, and Tick calls this again until it is 0. The page changes only
    // when the state has become idle.
    m_isLeaving = g_pNETFunc->LeaveServer() != 0;
    m_cancel->Enable(false, true); // until the connection has ended
}

void ServerSelectWindow::GoOnTo(NetLayer layer)
{
    PushLayer(layer);
    // The user name stays, so on a return Tick gives the focus to the password field.
    m_password->Wipe();
    m_isLoggingIn = m_isLeaving = false;
    ShowLabels();
    m_cancel->Enable(true, true);
}

void ServerSelectWindow::Tick()
{
    if (g_pFocusControl == nullptr || g_pFocusControl == m_servers) // which has no use for keys
        (m_userName->GetValue().empty() ? m_userName : m_password)->TakeFocus();
    ReceiveMessages([this](const NetMessage& message) {
        if (message.GetType() == net_message::k_LoggedIn)
            GoOnTo(NetLayer::PlayerSelect);
        else if (message.GetType() == net_message::k_LoginRefused)
            TellRefusal();
    });
    // After the messages, which may have changed m_isLoggingIn, so that the button shows the state
    // of this tick.
    RefreshOkButton();
    if (m_isLeaving)
        Action_cancelbutton();
    if (g_NetState == net_state::k_Idle)
        GoOnTo(NetLayer::Connection);
}
