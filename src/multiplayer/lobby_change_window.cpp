/*
 * Runs the window in which the player moves to another lobby. The constructor builds the controls,
 * and Tick then takes in the messages, leaves the window when the session is no longer there, and
 * decides whether the OK button can be pressed. That button asks the session layer for the change
 * and goes on to the lobby if the call succeeds.
 */
#include "multiplayer/lobby_change_window.h"

#include "controls/static.h"
#include "multiplayer/flow.h"
#include "multiplayer/lists/net_lists.h"
#include "net/net_func.h"
#include "shell/controls/color_text_button.h"
#include "shell/controls/shell_text_field.h"

LobbyChangeWindow::LobbyChangeWindow(i32* result)
    : NetWindow(result, "lobbychangewindow")
{
    Add<ColorTextButton>(result, "closebutton", OnClick(CloseProgram));
    Add<ozu_Static>(result, "titlestatictext");
    Add<ozu_Static>(result, "currentlobbystatictext");
    m_currentLobby = Add<ShellTextField>(result, "currentlobbytextfield");
    Add<ozu_Static>(result, "lobbiesstatictext");
    m_lobbies = Add<LobbyListBox>(result, "lobbieslistbox");
    m_okButton = Add<ColorTextButton>(result, "okbutton", OnClick([this] { Action_okbutton(); }));
    Add<ColorTextButton>(result, "cancelbutton", OnClick([] { PushLayer(NetLayer::Lobby); }));
    // The pointers below are used only when all controls were made.
    if (*result != result::k_Ok)
        return;
    m_currentLobby->Enable(false, true);
    m_lobbies->SetSelectionRequired(true);
}

void LobbyChangeWindow::SetParent(ozu_Region* parent)
{
    NetWindow::SetParent(parent);
    // The name is read anew whenever the window gets a parent, as the lobby may have changed since
    // it was last shown.
    if (parent != nullptr)
        ShowCurrentLobby();
}

void LobbyChangeWindow::ShowCurrentLobby()
{
    m_currentLobby->SetText(g_pNETFunc->GetCurrentSession().GetName().c_str());
}

static bool CanGoTo(const NetLobby* lobby)
{
    // No selection gives null, so that is tested first. The lobby where the player already is does
    // not count as a goal.
    return lobby != nullptr && !lobby->IsOpenHere() && !lobby->IsClosed() && lobby->GetFreeSlots() > 0;
}

void LobbyChangeWindow::Tick()
{
    ReceiveMessages([this](const NetMessage& message) {
        if (message.GetType() == net_message::k_InLobby) { // somebody who was alone has been moved
            NoteLobbyEntered(message);
            ShowCurrentLobby();
        }
    });
    if (g_NetState == net_state::k_Idle || g_NetState == net_state::k_Ready)
        PushLayer(NetLayer::Lobby); // which knows the way from there
    // Asked on every tick, because a lobby can fill up or close while its row stays selected.
    m_okButton->Enable(g_NetState == net_state::k_InSession && CanGoTo(m_lobbies->GetSelectedRecord()), true);
}

void LobbyChangeWindow::Action_okbutton()
{
    const NetLobby* lobby = m_lobbies->GetSelectedRecord();
    // Any result but 0 leaves the window open, so the player can choose again.
    if (lobby != nullptr && g_pNETFunc->ChangeLobby(*lobby) == 0)
        ShowLobby();
}
