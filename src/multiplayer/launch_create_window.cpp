/*
 * Builds the window in which players gather before a game, and fits it to each game anew. The
 * constructor adds the controls in groups that share one result code, and goes on to menus and
 * dialogs only if that code is still good. Lambdas handed to the controls lead to the handlers for
 * choices, player lists and launching. Reset clears what the last game left and opens the entering
 * dialog, while Prepare brings the controls in line with g_GameSetup. When the window comes into
 * view, SetParent fills in the player's choices and sets the talk to public.
 */
#include "multiplayer/launch_create_window.h"

#include "controls/static.h"
#include "multiplayer/cammo_box.h"
#include "multiplayer/chat_box.h"
#include "multiplayer/flow.h"
#include "multiplayer/lists/net_lists.h"
#include "net/gear_catalog.h"
#include "net/net_func.h"
#include "shell/controls/color_text_button.h"
#include "shell/controls/shell_text_field.h"
#include "shell/multiplayer.h"

// ---- built ----------------------------------------------------------------------------------------------------------

static void LeaveGame()
{
    // An external session ends with the program; otherwise the session is left before the lobby is
    // shown.
    if (g_ExternalSession) {
        CloseProgram();
        return;
    }
    g_pNETFunc->LeaveGame();
    ShowLobby();
}

LaunchCreateWindow::LaunchCreateWindow(i32* result)
    : NetWindow(result, "launchcreatewindow")
{
    for (const char* text : { "titlestatictext", "chattypestatictext", "gamenamestatictext", "playersstatictext",
             "chassisstatictext", "variantstatictext", "cammostatictext", "mythreatstatictext" })
        Add<ozu_Static>(result, text);
    AddTalk(result);
    AddPlayers(result);
    AddChoices(result);
    AddButtons(result);
    // What follows uses the controls through their pointers, so it must not run after a failure.
    if (*result != result::k_Ok)
        return;

    for (ShellTextField* field : { m_gameName, m_ownThreat, m_teamThreat })
        field->Enable(false);
    MakeMenus();
    m_enterDialog = MakeDialog("entergamedialogboxwindow", { LeaveGame });
    // The first answer launches all the same, the second only closes the dialog.
    m_weaponDialog = MakeDialog("invalidweaponsmsgdialogboxwindow",
        { [this] { Action_LaunchAnyway(); }, [this] { CloseDialog(m_weaponDialog); } });
}

void LaunchCreateWindow::AddTalk(i32* result)
{
    m_chat = Add<ChatBox>(result, "chatbox");
    m_chatType
        = Add<ChoiceBox>(result, "chattypedropdown", On(ChoiceBox::k_Chosen, [this] { Action_chattypedropdown(); }));
    if (*result != result::k_Ok)
        return;
    // The order matters: Action_chattypedropdown takes row 1 for the team.
    m_chatType->AddChoiceFrom("public");
    m_chatType->AddChoiceFrom("team");
}

void LaunchCreateWindow::AddPlayers(i32* result)
{
    // Both lists share one handler. It gets the event alone, and GetChosenPlayer picks the list to
    // ask by m_isTeamGame.
    const auto choose = [this](ozu_Control*, i32 event, std::intptr_t) { Action_playerslistbox(event); };
    m_players = Add<LaunchPlayerListBox>(result, "playerslistbox", choose);
    m_teamPlayers = Add<TeamPlayerListBox>(result, "teamplayerslistbox", choose);
}

void LaunchCreateWindow::AddChoices(i32* result)
{
    const auto add = [&]<class T>(T** control, const char* name, Act onChosen) {
        *control = Add<T>(result, name, On(ChoiceBox::k_Chosen, std::move(onChosen)));
    };
    add(&m_chassis, "chassisdropdown", [this] { Action_chassisdropdown(); });
    add(&m_variant, "variantdropdown", [this] { TakeMachine(); });
    add(&m_cammo, "cammodropdown", [this] { Action_cammodropdown(); });
    add(&m_team, "teamdropdown", [this] { Action_teamdropdown(); });
    m_gameName = Add<ShellTextField>(result, "gamenametextfield");
    m_ownThreat = Add<ShellTextField>(result, "mythreattextfield");
    m_teamThreat = Add<ShellTextField>(result, "threattextfield");
    // Takes m_teamPlayers as it is now, so AddPlayers must have run before, and the team box and
    // threat field must be added above.
    m_teamControls = { Add<ozu_Static>(result, "teamstatictext"), m_team, Add<ozu_Static>(result, "threatstatictext"),
        m_teamThreat, m_teamPlayers };
    if (*result != result::k_Ok)
        return;
    // Rows must keep the order of the catalogue, because the row is used as the index of its
    // entry.
    for (const GearCatalogEntry& chassis : g_GearCatalog.GetEntries())
        m_chassis->AddChoice(chassis.name.c_str());
    m_team->AddChoiceFrom("one");
    m_team->AddChoiceFrom("two");
}

void LaunchCreateWindow::AddButtons(i32* result)
{
    const auto add
        = [&](const char* name, Act act) { return Add<ColorTextButton>(result, name, OnClick(std::move(act))); };
    m_gearLabButton = add("gearlabbutton", [] { LeaveNetShell(NetExit::GearEditor); });
    add("setupbutton", [] {
        if (g_ExternalSession)
            g_pNETFunc->LeaveLobbyMark(); // it counted as one until somebody looked at its rules
        ShowRules(&g_GameSetup);
    });
    add("statsbutton", [] { ShowStatistics(static_cast<i32>(g_GameSetup.GetGameType())); });
    add("cancelbutton", LeaveGame);
    m_okButton = add("okbutton", [this] { Action_okbutton(); });
}

// ---- for each game --------------------------------------------------------------------------------------------------

void LaunchCreateWindow::SetParent(ozu_Region* parent)
{
    const bool isComing = parent != nullptr && !IsHidden(); // hidden it only serves the session
    if (isComing)
        TakeChoices();
    NetWindow::SetParent(parent);
    // The handler is called by hand, so that the chat's modes agree with row 0 whatever they were
    // before.
    if (isComing) {
        m_chatType->ShowChoice(0);
        Action_chattypedropdown();
    }
}

void LaunchCreateWindow::Reset()
{
    m_players->ShowPlayersOf({});
    m_teamPlayers->ShowPlayersOf({});
    m_gameName->SetText("");
    m_chat->DropLine();
    m_team->Enable(true, true);
    Prepare();
    // It stays open until TakeRules finds the rules known for a guest, or EnterGame finds that the
    // player is the host.
    ShowDialog(m_enterDialog);
}

void LaunchCreateWindow::Prepare()
{
    m_isTeamGame = g_GameSetup.GetTeamCount() > 1 && g_GameSetup.GetGameType() != 0; // a duel has two, of one each
    if (!IsHidden())
        ArrangeForTeams();
    // The list is rebuilt only when the rule has changed, and the chosen variant is kept if it is
    // still offered. If it is not, TakeMachine puts the one now shown into the profile and works
    // out its threat.
    if (m_areStockVariants != g_GameSetup.GetStockVehiclesOnly()) {
        OfferVariants(m_variant->GetChoiceText());
        TakeMachine();
    }
    ShowTeam();
    ShowThreatLeft();
    EnableChoices();
}

void LaunchCreateWindow::ArrangeForTeams()
{
    for (ozu_Control* control : m_teamControls)
        control->SetTreeShown(m_isTeamGame);
    m_players->SetTreeShown(!m_isTeamGame);

    // Without teams the box is locked on public, and the chat is taken out of team mode in case
    // the last game left it there.
    m_chatType->Enable(m_isTeamGame, true);
    if (!m_isTeamGame) {
        m_chatType->ShowChoice(0);
        m_chat->SetTeamMode(false);
    }
}

void LaunchCreateWindow::Action_chattypedropdown()
{
    constexpr i32 k_Team = 1;
    m_chat->TakeKeys();
    // Choosing a kind of talk ends any whispering, so target and mode are both dropped.
    m_chat->SetWhisperTarget(nullptr);
    m_chat->SetWhisperMode(false);
    m_chat->SetTeamMode(m_chatType->GetChoice() == k_Team);
}
