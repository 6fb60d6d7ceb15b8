/*
 * Runs the page of a lobby, with Tick at its centre. The constructor builds the controls and
 * dialogs; from then on a tick takes in the waiting messages, keeps the key of a lobby just
 * entered in m_enteredLobby, and takes the one step that g_NetState and the flags call for: close,
 * change page, leave or enter. Events of the controls act on what is selected in the lists of
 * games and players, and Prepare turns the selected game into shown and hidden controls.
 * WaitForLobby only sets a flag, so the waiting dialog comes with a tick and goes when the lobby
 * has been entered.
 */
#include "multiplayer/lobby_window.h"

#include "controls/static.h"
#include "multiplayer/chat_box.h"
#include "multiplayer/lists/net_lists.h"
#include "multiplayer/session_players.h"
#include "net/net_func.h"
#include "shell/controls/color_text_button.h"
#include "shell/controls/shell_text_field.h"
#include "shell/multiplayer.h"

// ---- what is on the page --------------------------------------------------------------------------------------------

LobbyWindow::LobbyWindow(i32* result)
    : NetWindow(result, "lobbywindow")
{
    BuildPlace(result);
    BuildPlayers(result);
    BuildGames(result);
    // One test serves all three builders, because Add makes nothing more after the first failure.
    // What follows uses the pointers that they fill and must stay behind it.
    if (*result != result::k_Ok)
        return;
    MakeDialogs();
    OnRows(
        *m_games, [this] { Action_gameslistbox(); }, [this] { Action_joinbutton(); });
    m_currentLobby->Enable(false, true);
    m_gameName->Enable(false, true);
    Prepare();
}

void LobbyWindow::BuildPlace(i32* result)
{
    Add<ozu_Static>(result, "titlestatictext");
    Add<ozu_Static>(result, "currentlobbystatictext");
    m_currentLobby = Add<ShellTextField>(result, "currentlobbytextfield");
    Add<ColorTextButton>(result, "changebutton", OnClick([] { PushLayer(NetLayer::LobbyChange); }));
    Add<ColorTextButton>(result, "backbutton", OnClick([this] { Action_backbutton(); }));
    Add<ColorTextButton>(result, "gearlabbutton", OnClick([] { LeaveNetShell(NetExit::GearEditor); }));
    m_chatBox = Add<ChatBox>(result, "chatbox");
}

void LobbyWindow::BuildPlayers(i32* result)
{
    m_lobbyParts = { Add<ozu_Static>(result, "playersstatictext") };
    m_gameParts = { Add<ozu_Static>(result, "rplayersstatictext"), Add<ozu_Static>(result, "gamenamestatictext") };
    m_gameName = Add<ShellTextField>(result, "gamenametextfield");
    // The field joins its captions, so that the name of the game is shown and hidden together with
    // them.
    m_gameParts.push_back(m_gameName);
    m_players = Add<LobbyPlayerListBox>(
        result, "playerslistbox", [this](ozu_Control*, i32 event, std::intptr_t) { Action_playerslistbox(event); });
}

void LobbyWindow::BuildGames(i32* result)
{
    Add<ozu_Static>(result, "gamesstatictext");
    m_games = Add<LobbyGameListBox>(result, "gameslistbox");
    m_passwordParts = { Add<ozu_Static>(result, "passwordstatictext") };
    m_password = Add<ShellTextField>(
        result, "passwordtextfield", On(ShellTextField::k_Entered, [this] { Action_joinbutton(); }));
    m_passwordParts.push_back(m_password);
    m_createButton = Add<ColorTextButton>(result, "createbutton", OnClick([this] { Action_createbutton(); }));
    m_joinButton = Add<ColorTextButton>(result, "joinbutton", OnClick([this] { Action_joinbutton(); }));
}

void LobbyWindow::MakeDialogs()
{
    // The dialog's answer does what the back button does, so the player can give up waiting.
    m_joinDialog = MakeDialog("joinlobbydialogboxwindow", { [this] { Action_backbutton(); } });
    m_leaveDialog = MakeDialog("leavelobbydialogboxwindow");
    // Both menus share these answers. ShowPlayerMenu switches buttons by number, so a new order
    // here needs a change there.
    const std::vector<DialogBoxWindow::Answer> commands
        = { [this] { Action_PlayerInfo(); }, [this] { Action_Whisper(); }, [this] { Action_Mute(); } };
    m_playerMenu = MakeMenu("playercmddialogboxwindow", commands);
    m_mutedPlayerMenu = MakeMenu("muteplayercmddialogboxwindow", commands);
}

static void ShowParts(const std::vector<ozu_Region*>& parts, bool on)
{
    for (ozu_Region* part : parts)
        part->SetTreeShown(on);
}

// With no game selected the captions of the lobby show; with an open game those of the game; with
// a game that has a password the password field as well.
void LobbyWindow::Prepare()
{
    if (IsHidden())
        return; // until the player is back from the gear editor
    const NetGame* game = m_games->GetSelectedRecord();
    ShowParts(m_lobbyParts, game == nullptr);
    ShowParts(m_gameParts, game != nullptr);
    ShowParts(m_passwordParts, game != nullptr && !game->GetPassword().empty());
    m_gameName->SetText(game != nullptr ? game->GetName().c_str() : "");
    // Emptied on every call, so that a password typed for one game is not left standing for the
    // next. Whoever needs it must read it first, as Action_joinbutton does.
    m_password->SetText("");
}

void LobbyWindow::Forget()
{
    m_players->RemoveAllRows();
    m_currentLobby->SetText("");
    m_chatBox->DropLine();
}

// ---- into a lobby and out of it -------------------------------------------------------------------------------------

void LobbyWindow::NoteLobbyEntered(const NetMessage& message)
{
    // The key is only kept here, because the message may come while another page is up. A second
    // one before the next tick replaces the first.
    ByteReader reader(message.GetData());
    m_enteredLobby = ReadNetKey(reader);
}

void LobbyWindow::Tick()
{
    // While the statistics are up the flag stays set and the dialog waits for a later tick. This
    // must come before Receive: if the lobby is entered in this same tick, EnterLobby closes the
    // dialog again and Forget cannot wipe the new name.
    if (m_bShowJoinDialog && !AreStatisticsShown())
        ShowJoinDialog();
    const bool isLost = Receive();
    // Taken out whichever case wins below, so a key counts for one tick only. When the player is
    // leaving, the lobby that he has just entered is dropped with it.
    const std::optional<NetKeyData> entered = std::exchange(m_enteredLobby, std::nullopt);
    // The order decides. A lost connection closes the program only for an external session;
    // otherwise the state of the net picks the page. Leaving comes before entering, so that a late
    // entry does not hold back a player who wants to go.
    if (isLost && g_ExternalSession)
        CloseProgram();
    else if (g_NetState == net_state::k_Ready)
        GoTo(NetLayer::PlayerSelect);
    else if (g_NetState == net_state::k_Idle)
        GoTo(NetLayer::Connection);
    else if (m_isLeaving)
        LeaveLobby();
    else if (g_NetState == net_state::k_InSession && entered)
        EnterLobby(*entered);
    // Read again, since the step above may have changed the state.
    const bool isInLobby = g_NetState == net_state::k_InSession;
    m_createButton->Enable(isInLobby, true);
    m_joinButton->Enable(isInLobby && m_games->GetSelectedRecord() != nullptr, true);
}

void LobbyWindow::ShowJoinDialog()
{
    // Waiting for a new lobby also ends an attempt to leave that is still being repeated;
    // otherwise Tick would go on to leave the new one.
    m_bShowJoinDialog = m_isLeaving = false;
    Forget();
    ShowDialog(m_joinDialog);
}

// True: the connection is lost, or the host of a session that came from a launch file says so.
bool LobbyWindow::Receive()
{
    bool isLost = false;
    // Messages can change the lists and so call the list handlers from within this loop. The flag
    // tells them not to take the focus or end a whisper as if the player had clicked.
    m_isReceiving = true;
    ReceiveMessages([&](const NetMessage& message) {
        switch (message.GetType()) {
        case net_message::k_InLobby: NoteLobbyEntered(message); break;
        case net_message::k_ConnectionLost: isLost = true; break;
        case net_message::k_PlayerData: ShowAnswer(message); break;
        default: break;
        }
    });
    m_isReceiving = false;
    return isLost;
}

void LobbyWindow::EnterLobby(const NetKeyData& lobby)
{
    // The entry may come while the statistics still hold the dialog back; without this it would
    // appear after the lobby had been entered.
    m_bShowJoinDialog = false;
    g_pNETFunc->SetLocalPlayer(g_NetLocalProfile);
    Say("strings.system.lobbyenter");
    m_currentLobby->SetText(g_pNETFunc->GetCurrentSession().GetName().c_str());
    MeetPlayersOf(lobby, { m_players });
    CloseDialog(m_joinDialog);
}

// While a session closes the session layer cannot do it, and would go on into the next lobby.
void LobbyWindow::LeaveLobby()
{
    // True only when refused: Tick then calls this again until the answer is another one.
    m_isLeaving = g_pNETFunc->LeaveServer() == NETFunc::k_Refused;
}

void LobbyWindow::Action_backbutton()
{
    // The page does not change here. Tick goes on to another one when g_NetState has become ready
    // or idle.
    LeaveLobby();
    CloseDialog(m_joinDialog);
    ShowDialog(m_leaveDialog);
}

void LobbyWindow::GoTo(NetLayer layer)
{
    m_isLeaving = false;
    PushLayer(layer);
}

// ---- games ----------------------------------------------------------------------------------------------------------

void LobbyWindow::Action_gameslistbox()
{
    // Without a selected game the list falls back to the players of the lobby, but only in a
    // session, since the key comes from the current one.
    if (const NetGame* game = m_games->GetSelectedRecord())
        ShowPlayersOf(game->GetKeyData(), { m_players });
    else if (g_NetState == net_state::k_InSession)
        ShowPlayersOf(g_pNETFunc->GetCurrentSession().GetKeyData(), { m_players });
    Prepare();
    if (!m_password->IsHidden() && !m_isReceiving)
        m_password->TakeFocus(); // in the chat everybody would read it
}

void LobbyWindow::Action_joinbutton()
{
    m_chatBox->TakeKeys(); // when nothing comes of it a blank must not press the button again
    // Enter in the password field and a double click on a row also lead here, past the button that
    // Tick disables, so state and selection are tested again.
    const NetGame* game = m_games->GetSelectedRecord();
    if (g_NetState != net_state::k_InSession || game == nullptr)
        return;
    // Read before Prepare, which empties the field.
    const std::string password = m_password->GetValue();
    Prepare(); // without the password; and this game may have got one since
    if (game->IsClosed() || (game->IsReadyCheck() && game->IsLaunched())) {
        SayError("strings.system.sessionclosed");
        return;
    }
    // Both numbers belong to a game, so they are cleared and handed to the session layer before
    // the player joins this one.
    g_NetLocalProfile.SetMaxThreat(0);
    g_NetLocalProfile.SetGearThreat(0);
    g_pNETFunc->SetLocalPlayer(g_NetLocalProfile);
    // Only 0 leads on to the launch page. After a wrong password the field is already empty and
    // gets the focus for another try; other results leave the player here, and just the refusal is
    // told to him.
    switch (g_pNETFunc->JoinGame(*game, password)) {
    case 0:
        // The rules are taken from the list's record before the launch page is shown and reset.
        g_GameSetup = nf_GameSetup(NetGameRecord(*game));
        ShowLaunchWindow();
        break;
    case NETFunc::k_WrongPassword:
        SayError("strings.system.badpassword");
        m_password->TakeFocus();
        break;
    case NETFunc::k_Refused: SayError("strings.system.sessionclosed"); break;
    default: break;
    }
}

void LobbyWindow::Action_createbutton()
{
    if (g_NetState == net_state::k_InSession)
        PushLayer(NetLayer::GameSelect);
}

// ---- players --------------------------------------------------------------------------------------------------------

void LobbyWindow::Action_playerslistbox(i32 event)
{
    if (event == ozu_Control::k_Activation)
        return;
    // Either menu was about the player selected before, so both go before the selection is
    // followed.
    ClosePlayerMenus();
    if (event == LobbyPlayerListBox::k_Chosen || event == LobbyPlayerListBox::k_RightClicked)
        FollowChosenPlayer();
    if (event == LobbyPlayerListBox::k_RightClicked)
        ShowPlayerMenu();
}

void LobbyWindow::FollowChosenPlayer()
{
    const NetPlayer* player = m_players->GetSelectedRecord();
    // What is being whispered to somebody who leaves must not go to all.
    const bool hasLeft = player == nullptr && m_isReceiving;
    // Choosing another player ends the whisper. When the selected one vanishes during Receive the
    // mode stays on and only the target becomes null.
    if (player != m_chatBox->GetWhisperTarget() && !hasLeft)
        m_chatBox->SetWhisperMode(false);
    m_chatBox->SetWhisperTarget(player);
}

void LobbyWindow::ShowPlayerMenu()
{
    const NetPlayer* player = m_players->GetSelectedRecord();
    if (player == nullptr || !player->IsInOpenSession())
        return;
    if (m_playerMenu != nullptr)
        m_playerMenu->EnableButtons(1, 2, !player->IsLocal()); // nobody whispers to himself
    // The two menus carry the same answers; Action_Mute turns the present state round, whichever
    // of them was open.
    ShowAtPointer(NETFunc::IsMuted(player) ? m_mutedPlayerMenu : m_playerMenu);
}

void LobbyWindow::ClosePlayerMenus()
{
    CloseDialog(m_playerMenu);
    CloseDialog(m_mutedPlayerMenu);
}

static bool IsSomebodyElse(const NetPlayer* player)
{
    return player != nullptr && !player->IsLocal();
}

void LobbyWindow::Action_PlayerInfo()
{
    // For somebody else this only asks: the answer comes back through Receive. With the player
    // himself selected, or nobody, his own profile opens for editing.
    ClosePlayerMenus();
    const NetPlayer* player = m_players->GetSelectedRecord();
    if (IsSomebodyElse(player))
        g_pNETFunc->GetPlayerData(*player); // ShowAnswer
    else
        ShowProfile(&g_NetLocalProfile, ProfileMode::Edit);
}

void LobbyWindow::ShowAnswer(const NetMessage& playerData)
{
    // Time has passed since the question, so the selection may be gone or the page hidden; the
    // answer is then dropped.
    const NetPlayer* player = m_players->GetSelectedRecord();
    if (player != nullptr && !IsHidden())
        ShowPeerProfile(*player, playerData, ProfileMode::View);
}

void LobbyWindow::Action_Whisper()
{
    ClosePlayerMenus();
    // The same command switches whispering on and off. The target was already set by
    // FollowChosenPlayer.
    if (IsSomebodyElse(m_players->GetSelectedRecord()))
        m_chatBox->SetWhisperMode(!m_chatBox->IsWhisperMode());
}

void LobbyWindow::Action_Mute()
{
    ClosePlayerMenus();
    const NetPlayer* player = m_players->GetSelectedRecord();
    if (IsSomebodyElse(player))
        g_pNETFunc->SetMuted(*player, !NETFunc::IsMuted(player));
}
