#include "multiplayer/player_select_window.h"

#include "controls/static.h"
#include "multiplayer/flow.h"
#include "multiplayer/lists/net_lists.h"
#include "net/net_func.h"
#include "shell/controls/color_text_button.h"

// One step back: to the servers where there are some.
static void LeaveServer()
{
    g_pNETFunc->LeaveServer();
    const NetTransport* transport = g_pNETFunc->GetActiveTransport();
    const bool isInternet = transport != nullptr && transport->GetKind() == NetTransport::k_Internet;
    PushLayer(isInternet ? NetLayer::Server : NetLayer::Connection);
}

PlayerSelectWindow::PlayerSelectWindow(i32* result)
    : NetWindow(result, "playerselectwindow")
{
    Add<ozu_Static>(result, "titlestatictext");
    m_players = Add<PlayerListBox>(result, "playernamelistbox");
    Add<ColorTextButton>(result, "newbutton", OnClick([this] { Action_newbutton(); }));
    m_edit = Add<ColorTextButton>(result, "editbutton", OnClick([this] { Action_editbutton(); }));
    m_delete = Add<ColorTextButton>(result, "deletebutton", OnClick([this] { Action_deletebutton(); }));
    m_ok = Add<ColorTextButton>(result, "okbutton", OnClick([this] { Action_okbutton(); }));
    Add<ColorTextButton>(result, "cancelbutton", OnClick(LeaveServer));
    if (*result != result::k_Ok)
        return;

    m_deleteDialog = MakeDialog("delplayermsgdialogboxwindow",
        { [this] { Action_confirmdeletebutton(); }, [this] { CloseDialog(m_deleteDialog); } });
    m_players->SetSelectionRequired(true);
    OnRows(
        *m_players, [this] { UpdateButtons(); }, [this] { Action_okbutton(); });
    UpdateButtons();
}

void PlayerSelectWindow::UpdateButtons()
{
    const bool isChosen = m_players->GetSelectedItem() != nullptr;
    for (ColorTextButton* button : { m_edit, m_delete, m_ok })
        button->Enable(isChosen, true);
}

// Whoever is not known yet introduces himself first.
void PlayerSelectWindow::SetParent(ozu_Region* parent)
{
    NetWindow::SetParent(parent);
    if (parent != nullptr && m_players->IsEmpty())
        ShowProfile(nullptr, ProfileMode::Edit);
}

void PlayerSelectWindow::Tick()
{
    ReceiveMessages([](const NetMessage&) {});
    if (g_NetState == net_state::k_Idle)
        PushLayer(NetLayer::Connection);
}

// ---- the list -------------------------------------------------------------------------------------------------------

NetPlayerProfile& PlayerSelectWindow::FindOrAddProfile(const NetPlayer& player)
{
    for (const auto& profile : *m_players) {
        if (profile->GetName() == player.GetName())
            return *profile;
    }
    NetPlayerProfile profile(player);
    return m_players->AddOrUpdate(profile);
}

void PlayerSelectWindow::AddProfile(NetPlayerProfile& profile)
{
    m_players->AddOrUpdate(profile);
    m_players->SelectRecord(profile.GetKeyData());
    Action_okbutton();
}

void PlayerSelectWindow::KeepProfile(const NetPlayerProfile& profile)
{
    if (m_players->HasRow(profile.GetKeyData()))
        m_players->StoreWithKey(profile);
}

void PlayerSelectWindow::Action_newbutton()
{
    m_players->DeselectItem(m_players->GetSelectedIndex());
    ShowProfile(nullptr, ProfileMode::Edit);
}

void PlayerSelectWindow::Action_editbutton()
{
    if (NetPlayerProfile* profile = m_players->GetSelectedRecord())
        ShowProfile(profile, ProfileMode::Edit);
}

void PlayerSelectWindow::Action_deletebutton()
{
    if (m_players->GetSelectedItem() != nullptr)
        ShowDialog(m_deleteDialog);
}

void PlayerSelectWindow::Action_confirmdeletebutton()
{
    m_players->DeleteSelected();
    UpdateButtons();
    CloseDialog(m_deleteDialog);
}

// ---- the way on -----------------------------------------------------------------------------------------------------

void PlayerSelectWindow::Action_okbutton()
{
    const NetPlayerProfile* profile = m_players->GetSelectedRecord();
    if (profile == nullptr)
        return;
    g_NetLocalProfile = *profile;
    g_NetLocalProfile.SetMaxThreat(0); // the game decides, and the machine is chosen there
    g_NetLocalProfile.SetGearThreat(0);
    g_NetLocalProfile.SetVariantName("");
    g_NetLocalProfile.Write();
    g_pNETFunc->SetLocalPlayer(g_NetLocalProfile);
    g_pNETFunc->EnterLobby();
    ShowLobby();
}
