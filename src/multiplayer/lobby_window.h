// Where players meet: they talk, look at the games of the others, and join one or make their own.
#pragma once

#include "multiplayer/dialog_box_window.h"
#include "multiplayer/flow.h"
#include "net/key.h"

#include <optional>

class ChatBox;
class ColorTextButton;
class LobbyGameListBox;
class LobbyPlayerListBox;
class ozu_Static;
class ShellTextField;

class LobbyWindow : public NetWindow
{
public:
    explicit LobbyWindow(i32* result);

    void Prepare();                                   // for what is selected in its lists
    void WaitForLobby() { m_bShowJoinDialog = true; } // until one has been entered
    void Forget();                                    // the last lobby
    void NoteLobbyEntered(const NetMessage& message); // k_InLobby, which another page has received

    void Tick() override;

private:
    void BuildPlace(i32* result);
    void BuildPlayers(i32* result);
    void BuildGames(i32* result);
    void MakeDialogs();

    // ---- into a lobby and out of it
    void ShowJoinDialog();
    bool Receive();
    void EnterLobby(const NetKeyData& lobby);
    void LeaveLobby();
    void Action_backbutton();
    void GoTo(NetLayer layer);

    // ---- games
    void Action_gameslistbox();
    void Action_joinbutton();
    void Action_createbutton();

    // ---- players; the menus are about the one who is selected
    void Action_playerslistbox(i32 event);
    void FollowChosenPlayer();
    void ShowPlayerMenu();
    void ClosePlayerMenus();
    void Action_PlayerInfo();
    void ShowAnswer(const NetMessage& playerData);
    void Action_Whisper();
    void Action_Mute();

    ChatBox* m_chatBox = nullptr;
    ShellTextField* m_currentLobby = nullptr;
    LobbyPlayerListBox* m_players = nullptr; // of the selected game, else of the lobby
    LobbyGameListBox* m_games = nullptr;
    ShellTextField* m_password = nullptr;
    ShellTextField* m_gameName = nullptr;
    ColorTextButton *m_createButton = nullptr, *m_joinButton = nullptr;
    std::vector<ozu_Region*> m_lobbyParts, m_gameParts, m_passwordParts; // that show for one of them alone

    NetDialog m_joinDialog, m_leaveDialog, m_playerMenu, m_mutedPlayerMenu;
    bool m_bShowJoinDialog = false;
    std::optional<NetKeyData> m_enteredLobby; // the page follows at its next tick
    bool m_isLeaving = false;                 // as soon as the session layer can
    bool m_isReceiving = false;               // what changes in the lists is none of the player's doing
};
