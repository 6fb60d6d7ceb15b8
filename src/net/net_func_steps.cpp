// The session layer's state machine: what each call of Idle does first.
#include "net/net_func.h"

using namespace net_state;

// Does one piece of work per call, chosen by g_NetState, and leaves the waiting to later calls.
// Leaving a session runs through k_Close, k_Closing and k_Pause to m_nextState, which whoever
// starts the close has to set. Entering one runs from k_FindLobby or k_OpenSession through an
// opening state to k_CreatePlayer and k_InSession. The library answers through OnOpenSession and
// OnCreatePlayer, which move the state on themselves. In a session each step sends what is still
// pending.
void NETFunc::Step()
{
    switch (g_NetState) {
    case k_InSession: TendSession(); break;
    case k_Connecting: FinishConnecting(); break;
    case k_FindLobby: OpenLobby(); break;
    case k_OpenSession: OpenCurrentSession(); break;
    case k_CreatePlayer: CreatePlayer(); break;
    case k_Close: CloseSession(); break;
    case k_Closing: AwaitClose(); break;
    case k_Pause: EndPause(); break;
    case k_Destroy: Disconnect(); break;
    default: break; // the library or the player has the next word
    }
}

// ---- the connection -------------------------------------------------------------------------------------------------

void NETFunc::FinishConnecting()
{
    if (!m_connector->IsDone())
        return;
    g_hNetSession = m_connector->TakeHandle();
    m_connector.reset();
    if (g_hNetSession == nullptr) {
        Disconnect();
        Post(Message(net_message::k_ConnectionLost));
        return;
    }
    // Connect chose this state, unless Close or LeaveServer has put k_Destroy there since; then
    // the handle just received is given up at once.
    g_NetState = m_nextState;
    if (g_NetState == k_ServerList) {
        MonitorServers(false); // those of the last connection may still be listed
        MonitorServers(true);
    } else if (g_NetState == k_Destroy) {
        Disconnect();
    }
}

void NETFunc::Disconnect()
{
    // The global is already null while dpDestroy runs, so nothing called from there can pick up
    // the old handle.
    veln::dpDestroy(std::exchange(g_hNetSession, nullptr));
    g_NetLocalPlayer = Player();
    g_NetIsHost = g_InGameSession = false;
    m_isLaunchRequested = m_isLaunched = false;
    g_NetState = k_Idle;
}

// ---- out of a session -----------------------------------------------------------------------------------------------

void NETFunc::CloseSession()
{
    constexpr u32 k_LongestCloseMs = 8000;
    veln::dpClose(g_hNetSession);
    m_waitTimer.Set(k_LongestCloseMs);
    g_NetState = k_Closing;
    // Asked at once, so a session that is ready goes into its pause within the same step.
    AwaitClose();
}

void NETFunc::AwaitClose()
{
    constexpr i32 k_NotReady = 6;
    constexpr u32 k_RestMs = 2000;
    // Only the answer 6 keeps it waiting, and for 8 seconds at most; any other result ends the
    // wait.
    if (veln::dpReadyToFreeze(g_hNetSession) == k_NotReady && !m_waitTimer.Expired())
        return;
    // The same timer now measures the rest. A close that took 3 seconds leads on after about 5,
    // the slowest after about 10.
    m_waitTimer.Set(k_RestMs);
    g_NetState = k_Pause;
}

void NETFunc::EndPause()
{
    if (!m_waitTimer.Expired())
        return;
    // k_FindLobby cannot simply be set: OpenLobby needs the timer and the count of tries that
    // SearchLobby prepares.
    if (m_nextState == k_FindLobby)
        SearchLobby();
    else
        g_NetState = m_nextState;
}

// ---- into a session -------------------------------------------------------------------------------------------------

void NETFunc::SearchLobby()
{
    constexpr u32 k_LongestSearchMs = 60'000;
    constexpr i32 k_MostTries = 6;
    // Lobbies that failed in an earlier search get another chance in this one.
    m_sessions.ClearBadMarks();
    m_lobbySearchTimer.Set(k_LongestSearchMs);
    m_openTries = k_MostTries;
    g_NetState = k_FindLobby;
}

bool NETFunc::Open(const veln::SessionBlock* block)
{
    // The lambda captures nothing, so it can serve as a plain callback; the object travels along
    // as self.
    const auto onOpen
        = [](const veln::SessionBlock* opened, void* self) { static_cast<NETFunc*>(self)->OnOpenSession(opened); };
    return veln::dpOpen(g_hNetSession, block, onOpen, this) == 0;
}

void NETFunc::OpenLobby()
{
    // Whichever runs out first ends the search, the minute or the six tries. The connection itself
    // is kept, and k_Ready allows EnterLobby to be called again.
    if (m_lobbySearchTimer.Expired() || m_openTries == 0) {
        Post(Message(net_message::k_ConnectionLost));
        g_NetState = k_Ready;
        return;
    }
    --m_openTries;
    g_NetState = k_OpeningLobby; // first: the library may answer at once

    bool isOpening;
    if (IsInternet()) {
        // No session is named here; OnOpenSession takes over whichever one the library reports as
        // opened.
        isOpening = Open(nullptr);
    } else {
        Lobby* const best = m_sessions.FindBestLobby();
        // With no lobby to be found, the default one is opened. It is not in the list, so a
        // failure marks nothing as bad.
        g_CurrentSession = best != nullptr ? *best : g_DefaultLobby;
        const veln::SessionBlock block = g_CurrentSession.GetBlock();
        isOpening = Open(&block);
        if (!isOpening && best != nullptr)
            best->SetBad(true);
    }
    // The next step tries again, with one try less.
    if (!isOpening)
        g_NetState = k_FindLobby;
}

void NETFunc::OpenCurrentSession()
{
    g_NetState = k_OpeningSession;
    const veln::SessionBlock block = g_CurrentSession.GetBlock();
    // A call that is refused at once is treated like a failed answer, so both end in the same
    // place.
    if (!Open(&block))
        OnOpenSession(nullptr);
}

void NETFunc::OnOpenSession(const veln::SessionBlock* block)
{
    if (block == nullptr) {
        // A chosen session that fails leads to a whole new search. A lobby that fails is marked as
        // bad and the running search goes on with the tries it has left.
        if (g_NetState == k_OpeningSession) {
            SearchLobby();
        } else {
            if (Lobby* const lobby = m_sessions.FindByKey(g_CurrentSession.GetKeyData()))
                lobby->SetBad(true);
            g_NetState = k_FindLobby;
        }
        Post(Message(net_message::k_SessionLost));
        return;
    }

    // What was really opened replaces what was asked for. It is built with an empty key, so
    // UpdateKey has to come before the key is used.
    g_CurrentSession = Session(veln::ToFields(*block), {}, 0);
    g_CurrentSession.UpdateKey();
    SetField(m_defaults.session, g_CurrentSession.GetName());
    m_gatekeeper.BeginSession();
    // Inside a game other sessions are not watched; in a lobby the watch starts afresh.
    MonitorSessions(false);
    if (g_CurrentSession.IsLobby()) {
        g_InGameSession = g_NetIsHost = false;
        MonitorSessions(true);
    } else {
        Post(Message(net_message::k_GameOpened));
    }
    veln::dpSetPingIntervals(g_hNetSession, 4000, 4000);
    g_NetState = k_CreatePlayer;
}

void NETFunc::CreatePlayer()
{
    // The library gets only the name below, so the whole record is marked for TendSession to send.
    m_isNamePending = m_isDataPending = true;
    const auto onPlayer
        = [](u16 id, const char* name, void* self) { static_cast<NETFunc*>(self)->OnCreatePlayer(id, name); };
    // The answer may come from within this call and move the state on; only if it is still
    // k_CreatePlayer is there something to wait for.
    if (veln::dpCreatePlayer(g_hNetSession, onPlayer, this, m_playerUpdate.GetName().c_str()) != 0)
        OnCreatePlayer(0, nullptr);
    else if (g_NetState == k_CreatePlayer)
        g_NetState = k_CreatingPlayer;
}

void NETFunc::OnCreatePlayer(u16 id, const char* name)
{
    // The session is open but of no use without a player, so it is closed before the next search.
    if (name == nullptr) {
        g_NetState = k_Close;
        m_nextState = k_FindLobby;
        Post(Message(net_message::k_SessionLost));
        return;
    }
    veln::PlayerFields block = g_NetLocalPlayer.GetBlock();
    block.id = id;
    g_NetLocalPlayer = Player(block); // nothing has been reported of him yet, so he will introduce himself
    g_NetLocalPlayer.SetName(name);
    SetField(m_defaults.player, g_NetLocalPlayer.GetName());
    g_NetState = k_InSession;
    PostWithKeys(
        g_CurrentSession.IsLobby() ? net_message::k_InLobby : net_message::k_InGame, { g_CurrentSession.GetKeyData() });
}

// ---- in a session ---------------------------------------------------------------------------------------------------

void NETFunc::TendSession()
{
    // May start a move to another lobby. The calls below then find k_Close instead of k_InSession,
    // send nothing and keep their flags up.
    JoinOtherLobby();
    if (g_InGameSession || g_ExternalSession) {
        if (g_NetIsHost && m_isDescriptionPending)
            SendSessionDescription(g_CurrentGame);
        if (g_NetIsHost && m_areRulesPending)
            SendGameRules(g_CurrentGame);
        // This is where a guest follows the host: his request waits here until the game is marked
        // as launched.
        if (m_isLaunchRequested && !m_isLaunched && IsReadyToLaunch())
            Launch();
    }
    if (m_hasLocalPlayer && m_isNamePending)
        SetLocalPlayerName(m_playerUpdate);
    if (m_hasLocalPlayer && m_isDataPending)
        SetLocalPlayerData(m_playerUpdate);
}

// Who is alone in his lobby looks for company.
void NETFunc::JoinOtherLobby()
{
    const Session& lobby = g_CurrentSession;
    // A count of one is the local player himself.
    if (g_InGameSession || lobby.HasFlag8() || !lobby.IsLobby() || lobby.GetPlayerCount() != 1)
        return;
    const Lobby* const best = m_sessions.FindBestLobby();
    // His own lobby may be the best one, and then he stays. MoveTo alone does not clear mutes and
    // teams; OnSessionChanged does that on entry.
    if (best != nullptr && !best->Equals(lobby))
        MoveTo(*best);
}
