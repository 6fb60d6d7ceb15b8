// What a player can do with the others in his game.
#include "multiplayer/chat_box.h"
#include "multiplayer/flow.h"
#include "multiplayer/launch_create_window.h"
#include "multiplayer/lists/net_lists.h"
#include "net/net_func.h"

void LaunchCreateWindow::MakeMenus()
{
    // Wraps an act for a menu button: the menus close, then the act gets the chat's whisper
    // target, which Action_playerslistbox set when the row was chosen. The target is fetched at
    // the click and not before, so nothing happens if there is none by then.
    const auto command = [this](auto act) {
        return [this, act] {
            CloseMenus();
            if (const NetPlayer* player = m_chat->GetWhisperTarget())
                act(*player);
        };
    };
    // Each menu has as many of them as its player may use.
    const std::vector<DialogBoxWindow::Answer> commands {
        command([](const NetPlayer& player) { g_pNETFunc->GetPlayerData(player); }),
        command([this](const NetPlayer& player) { m_chat->SetWhisperMode(!player.IsLocal()); }),
        command([](const NetPlayer& player) { g_pNETFunc->KickPlayer(player); }),
        command([](const NetPlayer& player) { g_pNETFunc->SetTeamCaptain(player); }),
    };
    m_playerMenu = MakeMenu("gplayercmddialogboxwindow", commands);
    m_captainMenu = MakeMenu("playercaptaincmddialogboxwindow", commands);
    m_hostMenu = MakeMenu("playerhostcmddialogboxwindow", commands);
}

void LaunchCreateWindow::CloseMenus()
{
    // Which menu is open is not kept anywhere, so all three are closed.
    for (const NetDialog* menu : { &m_playerMenu, &m_captainMenu, &m_hostMenu })
        CloseDialog(*menu);
}

const NetDialog& LaunchCreateWindow::ChooseMenu(const NetPlayer& player) const
{
    // Being host is asked first and outweighs captaincy.
    if (g_pNETFunc->IsHost())
        return m_isTeamGame ? m_hostMenu : m_captainMenu;
    return g_pNETFunc->IsCaptainOf(player) ? m_captainMenu : m_playerMenu;
}

const NetPlayer* LaunchCreateWindow::GetChosenPlayer() const
{
    return m_isTeamGame ? m_teamPlayers->GetSelectedRecord() : m_players->GetSelectedRecord();
}

void LaunchCreateWindow::Action_playerslistbox(i32 event)
{
    // An activation leaves an open menu alone; any other event closes it.
    if (event == ozu_Control::k_Activation)
        return;
    CloseMenus();
    if (event != NetRowList::k_Chosen && event != NetRowList::k_RightClicked)
        return;
    const NetPlayer* player = GetChosenPlayer();
    m_chat->SetWhisperTarget(player);
    // When somebody leaves, what is being whispered to him must not go to all.
    const bool hasLeft = player == nullptr && m_isReceiving;
    // Choosing oneself or nobody ends whispering. If the player vanished while messages were being
    // read, the whisper mode stays on with no target.
    if (!hasLeft && (player == nullptr || player->IsLocal()))
        m_chat->SetWhisperMode(false);
    if (player == nullptr || event != NetRowList::k_RightClicked)
        return;
    const NetDialog& menu = ChooseMenu(*player);
    if (menu != nullptr)
        menu->EnableButtons(1, 2, !player->IsLocal()); // nobody whispers to himself or sends himself away
    ShowAtPointer(menu);
}

void LaunchCreateWindow::ShowProfileOf(const NetPlayer& player, const NetMessage& playerData)
{
    // The own profile is shown from g_NetLocalProfile, and the received data serve for the others
    // alone.
    if (player.IsLocal())
        ShowProfile(&g_NetLocalProfile, player.IsCaptain() ? ProfileMode::Captain : ProfileMode::Own);
    else
        ShowPeerProfile(
            player, playerData, g_pNETFunc->IsCaptainOf(player) ? ProfileMode::Grant : ProfileMode::ViewGame);
}
