// What comes in, what the session layer itself makes of it, and what goes out.
#include "net/net_func.h"

#include "core/base/byte_writer.h"
#include "net/chat_listener.h"

using namespace net_message;

// ---- the way in -----------------------------------------------------------------------------------------------------

void NETFunc::Receive()
{
    while (g_hNetSession != nullptr) {
        constexpr i32 k_Lost[] = { 12, 15, 16 };
        std::array<u8, 255> packet;
        // Goes in as the room in the buffer and comes back as the length of the packet, so it is
        // set anew for each call.
        u32 size = packet.size();
        u16 from = k_NoPlayer, to = k_NoPlayer;
        const i32 result = veln::dpReceive(g_hNetSession, &from, &to, packet.data(), &size);
        if (std::ranges::find(k_Lost, result) != std::end(k_Lost)) {
            // Clears the handle and goes to k_Idle; the message is posted afterwards to tell
            // whoever calls Idle.
            Disconnect();
            Post(Message(k_ConnectionLost));
        }
        if (result != 0)
            return;
        // A packet of one byte is dropped, being too short for a u16. Whether the sender is the
        // host is settled now, on arrival, not when the message leaves the queue.
        if (size >= sizeof(u16))
            Post(Message::FromPacket(std::span(packet).first(size), from, m_gatekeeper.IsHost(from)));
    }
}

// Makes one step, collects the waiting packets, then dispatches and returns a single message.
// Those the gatekeeper turns away are dropped without being returned, so nullptr means that the
// queue is empty.
std::unique_ptr<NETFunc::Message> NETFunc::Idle()
{
    Step();
    Receive();
    while (auto message = g_NetMessageQueue.TakeFirst()) {
        if (!m_gatekeeper.Admits(*message))
            continue;
        Dispatch(*message);
        return message;
    }
    return nullptr;
}

// Something must already be heading for k_Idle, as after Close, or this does not return. Messages
// that come up meanwhile are dispatched but reach no caller.
void NETFunc::WaitUntilIdle()
{
    constexpr u32 k_StepMs = 10;
    while (g_NetState != net_state::k_Idle) {
        Idle();
        plat::Current().GetClock().Wait(k_StepMs);
    }
}

i32 NETFunc::MonitorPlayers(bool on, const KeyData& session)
{
    // Reports already waiting are fetched before the watch changes, so they are not mixed up with
    // those that follow.
    Receive();
    if (!on && session == g_CurrentSession.GetKeyData())
        m_teams.DeleteAll(); // who leaves now is not reported any more
    return WatchPlayers(on, session);
}

// ---- what the session layer makes of it -----------------------------------------------------------------------------

void NETFunc::Dispatch(Message& message)
{
    // The tables and the game see the message before the switch does, so the IsLaunched() test
    // under k_Description comes after g_CurrentGame has had its turn.
    m_aiPlayers.OnNetMessage(message);
    m_playerStats.OnNetMessage(message);
    g_CurrentGame.OnNetMessage(message);
    m_teams.OnNetMessage(message);
    // Only the host answers requests, and only for a game: one entered here, or one in a session
    // that was taken over and for which IsNewGame() holds.
    if (g_NetIsHost && (g_InGameSession || (g_ExternalSession && IsNewGame()))) {
        g_CurrentGame.AnswerRequest(message);
        m_aiPlayers.OnRequest(message);
        m_playerStats.OnRequest(message);
    }

    ByteReader payload(message.GetData());
    switch (message.GetType()) {
    case k_LoginReply: OnLoginReply(message); break;
    case k_LoggedIn:
        // A login that is confirmed after the server was left must not move the state.
        if (g_NetState == net_state::k_ServerChosen) {
            MonitorServers(false);
            g_NetState = net_state::k_Ready;
        }
        break;
    case k_Introduction: SendNetMessage(Message(k_Welcome), payload.ReadU16()); break;
    case k_ListReset:
        // The reset names a list by its key; only one for sessions empties m_sessions.
        if (ReadNetKey(payload).bytes[0] == veln::k_ClassSession)
            m_sessions.DeleteAll();
        break;
    case k_HostMoved: OnHostMoved(); break;
    case k_SessionCloses:
        // Without a handle there is nothing to close, but the loss is reported all the same.
        if (g_hNetSession != nullptr) {
            g_NetState = net_state::k_Close;
            m_nextState = net_state::k_FindLobby;
        }
        Post(Message(k_SessionLost));
        break;
    case k_Description:
    case k_Rules:
        // Readiness was given for the old terms, so new ones take it back, except once the game is
        // launched.
        if (!g_CurrentGame.IsLaunched())
            WithdrawReadiness();
        break;
    case k_Captain:
        m_playerUpdate.SetCaptain(payload.ReadU8() != 0);
        WithdrawReadiness();
        break;
    case k_NewTeam:
        m_playerUpdate.SetTeam(payload.ReadU8());
        WithdrawReadiness();
        break;
    case k_NotReady:
        SetLocalPlayerState(false);
        // Clearing the request as well keeps TendSession from launching as soon as the conditions
        // are met again; the player has to ask anew.
        m_isLaunchRequested = m_isLaunched = false;
        break;
    // Sent by SetPlayerData on the machine of the host or captain. The change is made here, where
    // the record belongs, and published from here.
    case k_SetData:
        if (m_playerUpdate.Load(message.GetData()))
            SetLocalPlayerData(m_playerUpdate);
        break;
    case k_CaptainKicks: OnKicked(); break;
    case k_ObjectChanged:
        // OnSessionChanged gets the message and not the delta because it may change the type that
        // Idle hands to its caller.
        if (const NetDelta delta(message); delta.IsAbout(veln::k_ClassSession))
            OnSessionChanged(message);
        else if (delta.IsAbout(veln::k_ClassPlayer))
            OnPlayerChanged(delta);
        break;
    default: break;
    }
}

void NETFunc::OnLoginReply(const Message& message)
{
    ByteReader payload(message.GetData());
    m_accountStatus = payload.ReadU32();
    // The second number is zero when the login is accepted. An acceptance that arrives when no
    // server is chosen any more is posted as k_LoginRefused.
    const bool isAccepted = payload.ReadU32() == 0 && g_NetState == net_state::k_ServerChosen;
    Post(Message(isAccepted ? k_LoggedIn : k_LoginRefused));
}

void NETFunc::OnHostMoved()
{
    if (g_InGameSession && !IsNewGame()) { // he could not tell newcomers what is played
        Post(Message(k_SessionLost));
        LeaveGame();
        return;
    }
    g_NetIsHost = true;
    if (g_CurrentGame.IsLaunched() && !m_isLaunched) { // without him: who comes now waits for this host
        g_CurrentGame.SetLaunched(false);
        // TendSession sends the description, now without the launch mark, on a later step; it does
        // so only for a host, which this machine has just become.
        m_isDescriptionPending = true;
    }
    WithdrawReadiness();
    Post(Message(k_IsHostNow));
}

// The message publishes the local player, with all that has changed.
void NETFunc::WithdrawReadiness()
{
    m_playerUpdate.SetFlag20(false);
    Post(Message(k_NotReady));
}

// Relies on the order of the values in net_state: whatever lies between k_Close and k_Pause counts
// as leaving. IsOpening depends on that order in the same way.
static bool IsLeaving() // what still waits in the queue is about the session before
{
    return g_NetState >= net_state::k_Close && g_NetState <= net_state::k_Pause;
}

static bool IsOpening()
{
    return g_NetState >= net_state::k_FindLobby && g_NetState <= net_state::k_OpeningSession;
}

// Serves two ends: the message gets a type that tells lobbies from games, and g_CurrentSession is
// brought up to date if the report is about it. Of the sessions only lobbies are kept in
// m_sessions, for FindBestLobby.
void NETFunc::OnSessionChanged(Message& message)
{
    const NetDelta delta(message);
    const Session session(delta.GetObject<veln::SessionFields>(), delta.object, delta.flags);
    const bool isGone = delta.change == veln::Change::Deleted;
    if (session.GetType() == veln::k_SessionType) {
        message.SetType(session.IsLobby() ? k_LobbyChanged : k_GameChanged);
        if (session.IsLobby() && isGone)
            m_sessions.RemoveByKey(delta.object);
        else if (session.IsLobby())
            m_sessions.ReplaceOrAdd(Lobby(session));
    }

    // A report from before the opening counts only until then: it lacks the local player.
    const bool isCurrent = session.Equals(g_CurrentSession) && (session.IsOpenHere() || IsLeaving() || IsOpening());
    if (isGone || !isCurrent)
        return;
    // The first report from inside the session marks the entry; mutes and teams from before do not
    // apply to it.
    if (session.IsOpenHere() && !g_CurrentSession.IsOpenHere()) {
        g_MuteList.DeleteAll();
        m_teams.DeleteAll();
    }
    g_CurrentSession = session;
}

static std::span<const u8> AsBytes(const veln::PlayerFields& block)
{
    return { reinterpret_cast<const u8*>(&block), sizeof block };
}

void NETFunc::OnPlayerChanged(const NetDelta& delta)
{
    // Host and own player are told apart by flags, and the own player comes first: if he is the
    // host himself, no introduction goes to him.
    if ((delta.flags & veln::k_IsOwnPlayer) != 0)
        OnOwnPlayerChanged(delta);
    else if ((delta.flags & veln::k_IsHost) != 0 && delta.change == veln::Change::Changed
        && (g_InGameSession || g_ExternalSession) && !IsNewGame()) // the old host went before he could tell
        SendNetMessage(
            Message(k_Introduction, AsBytes(g_NetLocalPlayer.GetBlock())), delta.GetObject<veln::PlayerFields>().id);
    if ((delta.flags & veln::k_IsInOpenSession) != 0 && delta.change == veln::Change::Deleted)
        g_MuteList.RemoveByKey(delta.object);
}

void NETFunc::OnOwnPlayerChanged(const NetDelta& delta)
{
    // Closing a session removes the own player too, and that must not be taken for a kick.
    if (IsLeaving())
        return;
    if (delta.change == veln::Change::Deleted) { // by the host
        OnKicked();
        return;
    }
    // OnCreatePlayer and Disconnect leave a player without delta flags, so zero means that no
    // report has come since. It has to be read before the next line replaces him.
    const bool isFirst = g_NetLocalPlayer.GetDeltaFlags() == 0;
    g_NetLocalPlayer = Player(delta);
    if (isFirst && g_NetState == net_state::k_Ready) { // in a session that was taken over
        g_NetState = net_state::k_InSession;
        PostWithKeys(k_InGame, { g_CurrentSession.GetKeyData() });
    }
    // Recipient 0 stands for all others, as in SendToAll. The host answers with k_Welcome.
    if (isFirst && delta.change == veln::Change::Created)
        SendNetMessage(Message(k_Introduction, delta.bytes.first(sizeof(veln::PlayerFields))), 0);
}

// May be called twice for one kick, by message and by deletion. With a handle open, LeaveGame puts
// the state at k_Close, so the second call returns at once.
void NETFunc::OnKicked()
{
    if (IsLeaving())
        return;
    // Taken first and used before LeaveGame, which empties g_CurrentSession.
    const KeyData game = g_CurrentSession.GetKeyData();
    g_KickedFromList.Add(game);
    Post(Message(k_Kicked));
    PostWithKeys(k_RowChanged, { { 1, { veln::k_ClassSession } }, game });
    LeaveGame();
}

// ---- the way out ----------------------------------------------------------------------------------------------------

void NETFunc::PostWithKeys(u16 type, std::initializer_list<KeyData> keys)
{
    ByteWriter payload;
    for (const KeyData& key : keys)
        WriteNetKey(payload, key);
    Post(Message(type, payload.GetBytes()));
}

// This machine hears of it only when the others do.
i32 NETFunc::SendToAll(u16 type, std::span<const u8> payload)
{
    // A refusal posts nothing, so this machine does not run ahead of the others. Once sent, the
    // message goes through Dispatch here as a received one would.
    const Message message(type, payload);
    if (SendNetMessage(message, 0) != 0)
        return k_Refused;
    Post(message);
    return 0;
}

static NetMessage MakeLine(char kind, std::string_view text)
{
    ByteWriter line;
    line.WriteU8(static_cast<u8>(kind));
    WriteNetText(line, text);
    return { k_Chat, line.GetBytes(), g_NetLocalPlayer.GetId() };
}

// Receive has room for 255 bytes, so 245 leave ten for what goes around the text. A line of 300
// characters loses its last 55.
static std::string_view Cut(std::string_view text)
{
    constexpr std::size_t k_LongestLine = 245;
    return text.substr(0, k_LongestLine);
}

// The line is posted here before it is sent, so the writer sees it even if sending fails. Without
// a target it goes to all; one addressed to oneself never reaches the network.
i32 NETFunc::SendChat(const Player* target, std::string_view text)
{
    if (g_NetState != net_state::k_InSession)
        return k_NotNow;
    const Message line
        = MakeLine(target != nullptr ? NetChatListener::k_Private : NetChatListener::k_Public, Cut(text));
    Post(line);
    if (target != nullptr && target->GetId() == g_NetLocalPlayer.GetId())
        return 0;
    return SendNetMessage(line, target != nullptr ? target->GetId() : 0);
}

i32 NETFunc::SendTeamChat(NetChatListener& box, std::string_view text)
{
    if (g_NetState != net_state::k_InSession)
        return k_NotNow;
    // The own line goes straight into the box instead of through the queue. The others all get it,
    // marked as k_Team; no choice by team is made here.
    box.AddLine(&g_NetLocalPlayer, NetChatListener::k_Team, Cut(text), false);
    return SendNetMessage(MakeLine(NetChatListener::k_Team, Cut(text)), 0);
}

// Stays on this machine: the line is posted, not sent. The style byte follows the text, which is
// why it is written last.
void NETFunc::SendSystemText(std::string_view text, u8 style)
{
    ByteWriter line;
    line.WriteU8(NetChatListener::k_System);
    WriteNetText(line, text);
    line.WriteU8(style);
    Post(Message(k_Chat, line.GetBytes()));
}
