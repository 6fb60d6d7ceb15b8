// The players of one game before it starts: their teams, colours and machines, and who is ready.
#pragma once

#include "multiplayer/dialog_box_window.h"

class CammoBox;
class ChatBox;
class ChoiceBox;
class LaunchPlayerListBox;
class NetPlayer;
class ShellTextField;
class TeamPlayerListBox;

class LaunchCreateWindow : public NetWindow
{
public:
    explicit LaunchCreateWindow(i32* result);

    void Reset();   // for another game, which the player is about to enter
    void Prepare(); // for g_GameSetup as it is now

    void SetParent(ozu_Region* parent) override;
    void Tick() override;

private:
    void AddTalk(i32* result);
    void AddPlayers(i32* result);
    void AddChoices(i32* result);
    void AddButtons(i32* result);
    void ArrangeForTeams();
    void Action_chattypedropdown();

    // ---- what the player brings (launch_choices.cpp)
    void OfferVariants(std::string_view chosen);
    void TakeChoices(); // those of his profile, as far as they are offered
    void TakeMachine();
    void ShowTeam();
    void ShowThreatLeft();
    void EnableChoices();
    void Action_chassisdropdown();
    void Action_teamdropdown();
    void Action_cammodropdown();

    // ---- the others (launch_players.cpp)
    void MakeMenus();
    void CloseMenus();
    const NetDialog& ChooseMenu(const NetPlayer& player) const;
    const NetPlayer* GetChosenPlayer() const; // null: none
    void ShowProfileOf(const NetPlayer& player, const NetMessage& playerData);
    void Action_playerslistbox(i32 event);

    // ---- what the network tells (launch_messages.cpp)
    enum class Next { Stay, Game, Inside, Lobby, Connection }; // of what comes in one frame the last of these counts
    Next ReceiveNews();
    void LeaveFor(void (*page)());
    Next React(const NetMessage& message);
    void TakeRules(const NetMessage& message, bool wereKnown);
    void TakeCammo(i32 team, std::string_view file);
    void TakeThreatAllowance(u32 threat);
    void EnterGame();
    void StartGame();

    // ---- the wish to launch (launch_request.cpp)
    bool MayLaunch(); // and tells why not
    void Launch();
    void Action_okbutton();
    void Action_LaunchAnyway();

    bool m_isTeamGame = false;
    bool m_areStockVariants = false; // those that are offered
    bool m_isReceiving = false;

    ChatBox* m_chat = nullptr;
    ChoiceBox* m_chatType = nullptr;
    ShellTextField* m_gameName = nullptr;
    LaunchPlayerListBox* m_players = nullptr;   // in games without teams
    TeamPlayerListBox* m_teamPlayers = nullptr; // in the others
    ChoiceBox *m_chassis = nullptr, *m_variant = nullptr, *m_team = nullptr;
    CammoBox* m_cammo = nullptr; // in games with teams the own team's
    ShellTextField *m_ownThreat = nullptr, *m_teamThreat = nullptr;
    ozu_Control *m_gearLabButton = nullptr, *m_okButton = nullptr;
    std::vector<ozu_Control*> m_teamControls; // they show in games with teams alone

    NetDialog m_enterDialog, m_weaponDialog;
    NetDialog m_playerMenu, m_captainMenu, m_hostMenu;
};
