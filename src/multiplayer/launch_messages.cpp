// What the network tells the players of a game before it starts.
#include "core/base/byte_reader.h"
#include "gamedata/game_files.h"
#include "multiplayer/flow.h"
#include "multiplayer/launch_create_window.h"
#include "multiplayer/lists/net_lists.h"
#include "multiplayer/session_players.h"
#include "net/net_func.h"
#include "shell/controls/shell_text_field.h"
#include "shell/multiplayer.h"

using namespace net_message;

void LaunchCreateWindow::Tick()
{
    // Action_playerslistbox reads this to tell a player who vanished through a message from a row
    // that was deselected by hand.
    m_isReceiving = true;
    Next next = ReceiveNews();
    m_isReceiving = false;
    // An idle network outweighs whatever the messages asked for.
    if (g_NetState == net_state::k_Idle)
        next = Next::Connection;
    switch (next) {
    case Next::Stay: break;
    case Next::Game: StartGame(); break;
    case Next::Inside: EnterGame(); break;
    case Next::Lobby: LeaveFor(ShowLobby); break;
    case Next::Connection: LeaveFor([] { PushLayer(NetLayer::Connection); }); break;
    }
}

void LaunchCreateWindow::LeaveFor(void (*page)())
{
    // With an external session the program closes instead, and the page is never called.
    if (g_ExternalSession) {
        CloseProgram();
        return;
    }
    page();
}

LaunchCreateWindow::Next LaunchCreateWindow::ReceiveNews()
{
    Next next = Next::Stay;
    // This compares by the order of the enum, so Lobby and Connection end the loop, while Game and
    // Inside let it read on.
    while (next < Next::Lobby) { // the rest is for the next page
        // Asked before the message is fetched, so that TakeRules can compare and notice the moment
        // the rules become known.
        const bool wereRulesKnown = g_pNETFunc->IsNewGame();
        const auto message = g_pNETFunc->Idle();
        if (message == nullptr)
            break;
        NETFunc::Broadcast(*message);
        TakeRules(*message, wereRulesKnown);
        // The greater value is kept, so a Stay that follows an Inside does not undo it.
        next = std::max(next, React(*message));
    }
    return next;
}

// Messages that lead away from the window return where to; the others are dealt with at once and
// end in Stay.
LaunchCreateWindow::Next LaunchCreateWindow::React(const NetMessage& message)
{
    ByteReader payload(message.GetData());
    switch (message.GetType()) {
    case k_InGame: return Next::Inside;
    case k_Launch: return Next::Game;
    case k_SessionLost: SayError("strings.system.sessionclosed"); return Next::Lobby;
    case k_Kicked: Say("strings.system.kicked"); return Next::Lobby;
    case k_ConnectionLost: // the host of a game from a launch file may send it, too
        // With a sender named and no external session, it changes nothing here.
        return message.GetSender() == k_NoPlayer || g_ExternalSession ? Next::Connection : Next::Stay;

    case k_IsHostNow:
        Say("strings.system.gamehost");
        if (g_ExternalSession && !g_pNETFunc->IsNewGame()) { // the old host has told nobody what is played
            CloseDialog(m_enterDialog);
            SettleRules();
        }
        break;
    case k_Captain:
        g_NetLocalProfile.SetCaptain(payload.ReadU8() != 0);
        EnableChoices();
        break;
    case k_NewTeam:
        g_NetLocalProfile.SetTeam(payload.ReadU8());
        ShowTeam();
        break;
    case k_FirstCamouflage: TakeCammo(0, payload.ReadText(payload.GetLeft())); break;
    case k_SecondCamouflage: TakeCammo(1, payload.ReadText(payload.GetLeft())); break;
    case k_ThreatAllowance: TakeThreatAllowance(payload.ReadU32()); break;
    case k_NotReady:
        g_NetLocalProfile.SetFlag20(false);
        EnableChoices();
        break;
    case k_PlayerData:
        // The data come some time after they were asked for from a player's menu. If nobody is
        // selected by then, or the window is hidden, they are dropped.
        if (const NetPlayer* player = GetChosenPlayer(); player != nullptr && !IsHidden())
            ShowProfileOf(*player, message);
        break;
    case k_ObjectChanged:
        // The machines of the others count towards the team's threat, so a change to any player
        // may alter what is left.
        if (const NetDelta delta(message); delta.IsAbout(veln::k_ClassPlayer))
            ShowThreatLeft();
        break;
    default: break;
    }
    return Next::Stay;
}

// ---- the rules ------------------------------------------------------------------------------------------------------

// Until he chooses another one, or the host does.
static void TakeFirstTeam()
{
    // The host leads team 1 and everybody else starts in team 2 without captaincy: of three
    // players, one is in the first team and two are in the second.
    const bool isHost = g_pNETFunc->IsHost();
    g_NetLocalProfile.SetTeam(isHost ? 1 : 2);
    g_NetLocalProfile.SetCaptain(isHost);
    g_NetLocalProfile.Publish();
}

void LaunchCreateWindow::TakeRules(const NetMessage& message, bool wereKnown)
{
    // Both old values must be read before OnNetMessage, which may overwrite them.
    const i32 oldThreat = g_GameSetup.GetMaxPlayerThreat();
    const bool wasLaunched = g_GameSetup.IsLaunched();
    // Messages that do not concern the setup end here, before Prepare redoes the controls.
    if (!g_GameSetup.OnNetMessage(message))
        return;
    const bool areKnown = g_pNETFunc->IsNewGame();
    if (!g_GameSetup.IsLaunched())
        g_NetLocalProfile.SetFlag20(false); // the session layer withdraws his wish to launch, too
    // 0 means no allowance of his own, so GetOwnThreatLeft falls back on the rules: when the limit
    // goes from 300 to 200, an allowance of 350 lapses. An old limit of 0 is not taken for a
    // change.
    if (oldThreat != 0 && oldThreat != g_GameSetup.GetMaxPlayerThreat())
        g_NetLocalProfile.SetMaxThreat(0);
    if (areKnown && message.GetType() == k_Rules && g_GameSetup.GetMissionName().empty())
        SayError("strings.system.nomission");
    if (areKnown && !wereKnown && !g_pNETFunc->IsHost())
        CloseDialog(m_enterDialog);
    // Only for a player without a team, so one that he was given or has chosen stays.
    if (areKnown && g_GameSetup.GetTeamCount() != 0 && g_NetLocalProfile.GetTeam() == 0)
        TakeFirstTeam();
    // Nothing is said about the first rules to arrive, nor once the game has been launched.
    if (wereKnown && message.GetType() == k_Description && !wasLaunched)
        Say(g_GameSetup.IsLaunched() ? "strings.system.launched" : "strings.system.gamesetup");
    Prepare();
}

void LaunchCreateWindow::TakeThreatAllowance(u32 threat)
{
    // A new allowance takes back his wish to launch. Flag and limit are both set before Publish,
    // so that it finds the two up to date.
    g_NetLocalProfile.SetFlag20(false);
    g_NetLocalProfile.SetMaxThreat(threat);
    g_NetLocalProfile.Publish();
    NETFunc::Post(NetMessage(k_NotReady));
    Say("strings.system.chgthreat");
}

// ---- the paint of a team --------------------------------------------------------------------------------------------

// Others choose the name, and the game opens the file.
static bool IsCammoFile(std::string_view name)
{
    constexpr std::size_t k_LongestName = 100; // both teams' must fit into the rules
    // A name of exactly 100 characters still passes, one of 101 does not.
    return name.size() <= k_LongestName && IsPlainFileName(name);
}

void LaunchCreateWindow::TakeCammo(i32 team, std::string_view file)
{
    // A refused name leaves the setup as it was, with the team's former paint.
    if (!IsCammoFile(file))
        return;
    // The team is counted from 0 here, unlike in the profiles.
    g_GameSetup.SetCammoFile(team, file);
    g_GameSetup.Write();
    // This is a separate copy, so it has to be renewed after each change.
    g_CurrentGame = g_GameSetup;
    Prepare();
}

// ---- into the game --------------------------------------------------------------------------------------------------

void LaunchCreateWindow::EnterGame()
{
    if (g_NetState != net_state::k_InSession)
        return;
    if (g_ExternalSession) {
        // The whole profile is replaced below, so team and captaincy are saved first and put back
        // afterwards.
        const u8 team = g_NetLocalProfile.GetTeam(); // from a host who was faster
        const bool isCaptain = g_NetLocalProfile.IsCaptain();
        g_NetLocalProfile = FindOrAddProfile(g_pNETFunc->GetLocalPlayer());
        g_NetLocalProfile.SetMaxThreat(0);
        g_pNETFunc->SetLocalPlayer(g_NetLocalProfile);
        g_NetLocalProfile.SetTeam(team);
        g_NetLocalProfile.SetCaptain(isCaptain);
        // The boxes were filled from the former profile and must follow the new one.
        TakeChoices();
    }
    Say("strings.system.gameenter");
    const NetSession& game = g_pNETFunc->GetCurrentSession();
    MeetPlayersOf(game.GetKeyData(), { m_teamPlayers, m_players });
    if (g_pNETFunc->IsHost())
        CloseDialog(m_enterDialog);
    m_gameName->SetText(game.GetName().c_str());
}

void LaunchCreateWindow::StartGame()
{
    if (m_isTeamGame) {
        const std::string file = g_GameSetup.GetCammoFile(g_NetLocalProfile.GetTeam() - 1);
        // The setup can also be filled by network messages that did not pass through TakeCammo, so
        // the name is checked again before the game gets it.
        g_NetLocalProfile.SetInfo(IsCammoFile(file) ? file : "");
    }
    Say("strings.system.launched");
    LeaveNetShell(NetExit::Game);
}
