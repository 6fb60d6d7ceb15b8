/*
 * Lets the player pick a transport and connects by it. Selecting a row shows its description; the
 * OK button, or the second handler of the rows, starts the connection. Connect does not wait for
 * the outcome: Tick watches g_NetState and moves on to the servers or to the choice of a player
 * once the state allows it.
 */
#include "multiplayer/connection_select_window.h"

#include "controls/static.h"
#include "controls/text_box.h"
#include "core/base/text.h"
#include "core/layout/layout.h"
#include "multiplayer/lists/net_lists.h"
#include "net/net_func.h"
#include "shell/controls/color_text_button.h"
#include "shell/multiplayer.h"

static void LeaveNetwork()
{
    LeaveNetShell(NetExit::MainMenu);
}

ConnectionSelectWindow::ConnectionSelectWindow(i32* result)
    : NetWindow(result, "connectionselectwindow")
{
    Add<ozu_Static>(result, "titlestatictext");
    Add<ozu_Static>(result, "connectiontypestatictext");
    m_transports = Add<ConnectionListBox>(result, "connectiontypelistbox");
    Add<ozu_Static>(result, "connectiondescriptionstatictext");
    Add<ozu_Static>(result, "connectionframe2");
    m_description = Add<ozu_TextBox>(result, "connectionframe2.connectiondescriptiontextfield");
    m_ok = Add<ColorTextButton>(result, "okbutton", OnClick([this] { Action_okbutton(); }));
    Add<ColorTextButton>(result, "backbutton", OnClick(LeaveNetwork));
    // The pointers from Add are used below, so nothing may go on after a failure.
    if (*result != result::k_Ok)
        return;

    m_dialUpDialog = MakeDialog("dialupmsgdialogboxwindow", { LeaveNetwork });
    m_transports->SetSelectionRequired(true);
    OnRows(
        *m_transports, [this] { RefreshDescription(); }, [this] { Action_okbutton(); });
    m_description->Enable(false, true);
    RefreshDescription();
}

// "veln/lan.txt" is called "lan" in the layout.
static std::string GetShortName(const NetTransport& transport)
{
    // With "veln/lan.txt" the slash is at 4, so the file starts at 5, and the dot at 3 of
    // "lan.txt" leaves "lan". Without a slash npos + 1 is 0 and the whole path is taken; without a
    // dot the whole file name stays.
    const std::string path = GetField(transport.GetLibraryInfo().path);
    const std::string file = path.substr(path.rfind('/') + 1);
    return file.substr(0, file.find('.'));
}

void ConnectionSelectWindow::RefreshDescription()
{
    // Without a selection the text comes from the parent block itself, otherwise from its child,
    // such as ".lan".
    const NetTransport* transport = m_transports->GetSelectedRecord();
    std::string block = "connectionselectwindow.connectiondescriptionstrings";
    if (transport != nullptr)
        block += '.' + GetShortName(*transport);
    m_description->SetText(ReadLdlText(block.c_str()).c_str());
}

// Or the player would stand here without knowing why.
bool ConnectionSelectWindow::OnNetMessage(const NetMessage& message)
{
    if (message.GetType() == net_message::k_ConnectionLost && g_NetState == net_state::k_Idle)
        m_description->SetText(ReadLdlText("strings.system.connectionlost").c_str());
    return false;
}

void ConnectionSelectWindow::Action_okbutton()
{
    // Clears away an older message such as that of a lost connection, so any result not handled
    // below leaves the plain description standing.
    RefreshDescription();
    const NetTransport* transport = m_transports->GetSelectedRecord();
    if (transport == nullptr)
        return;
    const i32 result = g_pNETFunc->Connect(*transport);
    if (result == NETFunc::k_NotNow)
        ShowDialog(m_dialUpDialog);
    else if (result == 0)
        m_description->SetText(ReadLdlText("strings.system.connecting").c_str());
}

// Without the refresh the text about connecting would still be there when the player comes back.
void ConnectionSelectWindow::GoOnTo(NetLayer layer)
{
    RefreshDescription(); // for his next visit
    PushLayer(layer);
}

void ConnectionSelectWindow::Tick()
{
    // The messages need no answer from this handler: the page goes by g_NetState, which is read
    // after they have been received.
    ReceiveMessages([](const NetMessage&) {});
    // An answer may take seconds.
    m_ok->Enable(g_NetState == net_state::k_Idle && m_transports->GetSelectedItem() != nullptr, true);
    switch (g_NetState) {
    case net_state::k_ServerList:
    case net_state::k_ServerChosen: GoOnTo(NetLayer::Server); break; // the first one may have come with the list
    case net_state::k_Ready: GoOnTo(NetLayer::PlayerSelect); break;
    default: break;
    }
}
