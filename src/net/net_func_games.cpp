// Lobbies and games: into them, and what is done there up to the launch.
#include "net/net_func.h"

using namespace net_state;

// ---- from one session to the next -----------------------------------------------------------------------------------

void NETFunc::ResetSession()
{
    g_CurrentSession = Session();
    // The next session knows nothing of the local player, so name and data have to be published
    // again once he is in it.
    m_isNamePending = m_isDataPending = true;
    m_isLaunchRequested = m_isLaunched = false;
    g_MuteList.DeleteAll();
    m_teams.DeleteAll();
    // Without a handle there is nothing to close and the state stays as it is. Where the close
    // leads is left to the caller, who has to set m_nextState afterwards.
    if (g_hNetSession != nullptr)
        g_NetState = k_Close;
}

// The target waits in g_CurrentSession while the old session is closed; after the pause
// OpenCurrentSession opens what it finds there. ResetSession empties that variable, so it has to
// be called before this, not after.
void NETFunc::MoveTo(const Session& session)
{
    g_CurrentSession = session;
    g_NetState = k_Close;
    m_nextState = k_OpenSession;
}

i32 NETFunc::EnterLobby()
{
    constexpr u32 k_InternetRestMs = 1000, k_RestMs = 2000;
    if (!m_hasLocalPlayer || g_NetState != k_Ready)
        return k_Refused;
    if (!IsInternet()) { // by the end of the pause all lobbies are known
        MonitorSessions(false);
        MonitorSessions(true);
    }
    // EndPause takes k_FindLobby as the sign to call SearchLobby, so the pause ends in a fresh
    // search.
    m_waitTimer.Set(IsInternet() ? k_InternetRestMs : k_RestMs);
    g_NetState = k_Pause;
    m_nextState = k_FindLobby;
    return 0;
}

static bool HasRoom(const NetSession& session)
{
    return session.GetFreeSlots() > 0 && !session.IsClosed();
}

i32 NETFunc::ChangeLobby(const Lobby& lobby)
{
    if (lobby.IsOpenHere())
        return k_Refused;
    if (g_NetState != k_InSession)
        return k_NotNow;
    if (!HasRoom(lobby))
        return k_Refused;
    ResetSession();
    g_InGameSession = false;
    MoveTo(lobby);
    return 0;
}

// Needs an open session to start from, normally a lobby: k_NotNow asks the caller to try later,
// the other codes are final for this game as it stands.
i32 NETFunc::JoinGame(const Game& game, std::string_view password)
{
    constexpr std::size_t k_LongestPassword = 9;
    if (game.IsOpenHere())
        return k_Refused;
    if (g_NetState != k_InSession)
        return k_NotNow;
    // Only the first nine characters typed count, and case does not: "swordfish12" is compared as
    // "swordfish".
    if (!EqualsNoCase(game.GetPassword(), password.substr(0, k_LongestPassword)))
        return k_WrongPassword;
    if (!HasRoom(game) || game.IsKicked())
        return k_Refused;
    g_CurrentGame = GameRecord(game);
    ResetSession();
    g_NetIsHost = g_GameDescKnown = g_GameRulesKnown = false;
    g_InGameSession = true;
    MoveTo(g_CurrentGame);
    return 0;
}

i32 NETFunc::CreateGame(const GameRecord& game)
{
    if (!m_hasLocalPlayer)
        return k_Refused;
    if (g_NetState != k_InSession)
        return k_NotNow;
    ResetSession();
    g_CurrentGame = game;
    g_CurrentGame.SetLaunched(false);
    // Whoever creates the game is its host and has no one to ask, so description and rules count
    // as known from the start.
    g_NetIsHost = g_InGameSession = g_GameDescKnown = g_GameRulesKnown = true;
    // Nothing to send yet: the session is opened with its block, and there is nobody in it to
    // tell.
    m_isDescriptionPending = m_areRulesPending = false;
    MoveTo(g_CurrentGame);
    // Has to follow MoveTo, which overwrites g_CurrentSession as a whole.
    g_CurrentSession.SetFlags(k_NewSessionFlags);
    return 0;
}

// With a handle open, ResetSession starts the close, and k_FindLobby leads on from there to a
// lobby.
i32 NETFunc::LeaveGame()
{
    g_InGameSession = g_NetIsHost = false;
    ResetSession();
    m_nextState = k_FindLobby;
    return 0;
}

// ---- what the host tells --------------------------------------------------------------------------------------------

i32 NETFunc::UpdateGameRecord(const GameRecord& game)
{
    if (!g_NetIsHost)
        return k_Refused;
    g_CurrentGame = game;
    g_CurrentGame.SetLaunched(false);
    g_InGameSession = true;
    // The terms have changed, so a launch has to be asked for again.
    m_isLaunchRequested = m_isLaunched = false;
    // Only marked here; TendSession sends both on the next step in a session.
    m_isDescriptionPending = m_areRulesPending = true;
    return 0;
}

// The flag is raised first and falls only when both calls below have succeeded. Outside
// k_InSession, or after a failure, it stays up and TendSession tries again while this machine is
// host.
i32 NETFunc::SendSessionDescription(const GameRecord& game)
{
    g_CurrentGame = game;
    m_isDescriptionPending = true;
    if (g_NetState != k_InSession)
        return 0;
    const veln::SessionBlock block = g_CurrentGame.GetBlock();
    // The library's own session description and the message to the players have to agree, so if
    // the second fails, both are repeated.
    if (veln::dpSetSessionDesc(g_hNetSession, block) != 0 || SendToAll(net_message::k_Description, block) != 0)
        return k_Refused;
    m_isDescriptionPending = false;
    return 0;
}

i32 NETFunc::SendGameRules(const GameRecord& game)
{
    g_CurrentGame = game;
    m_areRulesPending = true;
    if (g_NetState != k_InSession)
        return 0;
    if (SendToAll(net_message::k_Rules, g_CurrentGame.GetPacked()) != 0)
        return k_Refused;
    m_areRulesPending = false;
    return 0;
}

// ---- the launch -----------------------------------------------------------------------------------------------------

bool NETFunc::IsReadyToLaunch() const
{
    // A guest waits until the host has marked the game as launched. The host waits for the teams
    // only if the game has a ready check: then one team that is ready is not enough, two that are
    // ready will do.
    if (!IsNewGame() || !m_playerUpdate.HasFlag20())
        return false;
    if (!g_NetIsHost)
        return g_CurrentGame.IsLaunched();
    return !g_CurrentGame.IsReadyCheck() || (m_teams.GetCount() >= 2 && m_teams.AreAllReady());
}

// A refusal does not drop the request. It stays in m_isLaunchRequested, and TendSession calls
// again as soon as IsReadyToLaunch agrees; m_isLaunched keeps k_Launch from being posted twice.
i32 NETFunc::Launch()
{
    if (!m_isLaunchRequested)
        SetLocalPlayerState(true);
    m_isLaunchRequested = true;
    if (g_NetState != k_InSession || m_isLaunched || !IsReadyToLaunch())
        return k_Refused;
    if (g_NetIsHost) {
        // Has to be set before the description goes out: on k_Description, Dispatch withdraws
        // readiness from a game that is not launched, here as well as at the guests.
        g_CurrentGame.SetLaunched(true);
        if (g_CurrentGame.IsReadyCheck())
            g_CurrentGame.SetClosed(true);
        if (SendSessionDescription(g_CurrentGame) != 0) // the next step tries again
            return k_Refused;
    }
    m_isLaunched = true;
    Post(Message(net_message::k_Launch));
    return 0;
}

// ---- power over others ----------------------------------------------------------------------------------------------

bool NETFunc::IsCaptainOf(const Player& player) const
{
    return m_playerUpdate.IsCaptain() && player.GetTeam() == m_playerUpdate.GetTeam();
}

// The host removes the player through the library, and the player's machine learns of it as a
// deletion. A captain can only send a message, on which that machine leaves by itself; both ways
// end in OnKicked there.
i32 NETFunc::KickPlayer(const Player& player)
{
    const bool isOther = player.IsInOpenSession() && player.GetId() != g_NetLocalPlayer.GetId();
    if (g_NetState != k_InSession || !isOther)
        return k_Refused;
    if (g_NetIsHost)
        return veln::dpDestroyPlayer(g_hNetSession, player.GetId()) == 0 ? 0 : k_Refused;
    return IsCaptainOf(player) ? SendNetMessage(Message(net_message::k_CaptainKicks), player.GetId()) : k_Refused;
}

i32 NETFunc::SetTeamCaptain(const Player& player)
{
    return g_NetIsHost && m_teams.NameCaptain(player.GetKeyData()) ? 0 : k_Refused;
}

// Muting lasts no longer than the session, as ResetSession empties the list. The message names the
// player list first, then the row that changed.
void NETFunc::SetMuted(const Player& player, bool isMuted)
{
    const KeyData key = player.GetKeyData();
    if (isMuted)
        g_MuteList.Add(key);
    else
        g_MuteList.RemoveByKey(key);
    PostWithKeys(net_message::k_RowChanged, { KeyData::OfPlayersIn(g_CurrentSession.GetKeyData()), key });
}

bool NETFunc::IsMuted(const Player* player)
{
    return player != nullptr && g_MuteList.Contains(player->GetKeyData());
}

// The caller's record keeps its old key; only the copy gets a new one. SendToAll posts the message
// here too, so m_aiPlayers learns of the player the same way on each machine.
i32 NETFunc::SendAIPlayer(const AIPlayer& player)
{
    AIPlayer added = player;
    added.SetKeyData(m_aiPlayers.NextKey());
    added.Write(); // with the new key
    return SendToAll(net_message::k_AIPlayer, added.GetPacked());
}

i32 NETFunc::SendAIPlayerChange(const AIPlayer& player)
{
    return SendToAll(net_message::k_AIPlayerChanged, player.GetPacked());
}

i32 NETFunc::SendAIPlayerRemove(const AIPlayer& player)
{
    return SendToAll(net_message::k_AIPlayerRemoved, player.GetPacked());
}
