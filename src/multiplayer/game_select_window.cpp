#include "multiplayer/game_select_window.h"

#include "controls/static.h"
#include "multiplayer/flow.h"
#include "multiplayer/lists/net_lists.h"
#include "net/net_func.h"
#include "shell/controls/color_text_button.h"

GameSelectWindow::GameSelectWindow(i32* result)
    : NetWindow(result, "gameselectwindow")
{
    Add<ozu_Static>(result, "titlestatictext");
    Add<ozu_Static>(result, "gamenamestatictext");
    m_games = Add<GameListBox>(result, "gamenamelistbox");
    Add<ColorTextButton>(result, "cancelbutton", OnClick([] { PushLayer(NetLayer::Lobby); }));
    Add<ColorTextButton>(result, "newbutton", OnClick([] { ShowRules(nullptr); }));
    m_edit = Add<ColorTextButton>(result, "editbutton", OnClick([this] { Action_editbutton(); }));
    m_delete = Add<ColorTextButton>(result, "deletebutton", OnClick([this] { Action_deletebutton(); }));
    m_ok = Add<ColorTextButton>(result, "okbutton", OnClick([this] { Action_okbutton(); }));
    if (*result != result::k_Ok)
        return;

    m_deleteDialog = MakeDialog(
        "delgamemsgdialogboxwindow", { [this] { DeleteGame(); }, [this] { CloseDialog(m_deleteDialog); } });
    m_games->SetSelectionRequired(true);
    OnRows(
        *m_games, [this] { UpdateButtons(); }, [this] { Action_okbutton(); });
    UpdateButtons();
}

void GameSelectWindow::SetParent(ozu_Region* parent)
{
    NetWindow::SetParent(parent);
    if (parent != nullptr && m_games->IsEmpty())
        ShowRules(nullptr);
}

void GameSelectWindow::Tick()
{
    ReceiveMessages([](const NetMessage& message) {
        if (message.GetType() == net_message::k_InLobby)
            NoteLobbyEntered(message);
    });
    if (g_NetState == net_state::k_Idle)
        PushLayer(NetLayer::Connection);
    else if (g_NetState == net_state::k_Ready)
        PushLayer(NetLayer::PlayerSelect);
}

void GameSelectWindow::UpdateButtons()
{
    const bool isSelected = m_games->GetSelectedRecord() != nullptr;
    for (ColorTextButton* button : { m_edit, m_delete, m_ok })
        button->Enable(isSelected, true);
}

// ---- what the player does with a game -------------------------------------------------------------------------------

void GameSelectWindow::Action_editbutton()
{
    if (nf_GameSetup* selected = m_games->GetSelectedRecord())
        ShowRules(selected);
}

void GameSelectWindow::Action_deletebutton()
{
    if (m_games->GetSelectedRecord() != nullptr)
        ShowDialog(m_deleteDialog);
}

void GameSelectWindow::DeleteGame()
{
    m_games->DeleteSelected();
    UpdateButtons();
    CloseDialog(m_deleteDialog);
}

void GameSelectWindow::Action_okbutton()
{
    const nf_GameSetup* selected = m_games->GetSelectedRecord();
    if (selected == nullptr)
        return;
    g_GameSetup = *selected;
    g_GameSetup.SetMissionCRC(g_GameSetup.GetMissionCRC()); // as this machine has it now
    g_GameSetup.Write();

    g_NetLocalProfile.SetMaxThreat(static_cast<u32>(g_GameSetup.GetMaxPlayerThreat()));
    g_NetLocalProfile.SetGearThreat(0);
    g_pNETFunc->SetLocalPlayer(g_NetLocalProfile);
    if (!g_GameSetup.GetMissionName().empty() && g_pNETFunc->CreateGame(g_GameSetup) == 0)
        ShowLaunchWindow();
}

// ---- for other windows ----------------------------------------------------------------------------------------------

nf_GameSetup& GameSelectWindow::FindOrAddGame(const NetSession& session)
{
    for (const auto& game : *m_games) {
        if (game->GetName() == session.GetName())
            return *game;
    }
    nf_GameSetup added { NetGameRecord(NetGame(session)) };
    added.SetLobby(false); // the session is one until its rules are settled
    return m_games->AddOrUpdate(added);
}

void GameSelectWindow::AddGame(nf_GameSetup& setup)
{
    m_games->SelectRecord(m_games->AddOrUpdate(setup).GetKeyData());
    Action_okbutton();
}

void GameSelectWindow::KeepGame(const nf_GameSetup& setup)
{
    if (m_games->HasRow(setup.GetKeyData()))
        m_games->StoreWithKey(setup);
}
