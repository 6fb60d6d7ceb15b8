#pragma once

#include "net/ai_players.h"
#include "net/connector.h"
#include "net/gatekeeper.h"
#include "net/player_record.h"
#include "net/player_stats.h"
#include "net/server.h"
#include "net/session_lists.h"
#include "net/session_state.h"
#include "net/subscriptions.h"
#include "net/timer.h"

class NetChatListener;

// The session layer: it brings the local player onto the network, into lobbies and games, and the others to him. There
// is one while the player is in the multiplayer windows. They ask for something and go on; Idle does the work, a step a
// call, and its messages tell what came of it (message_types.h, session_state.h). Main thread only.
class NETFunc
{
public:
    using Key = NetKey;
    using KeyData = NetKeyData;
    using Message = NetMessage;
    using Transport = NetTransport;
    using Server = NetServer;
    using Session = NetSession;
    using Lobby = NetLobby;
    using Game = NetGame;
    using GameRecord = NetGameRecord;
    using Player = NetPlayer;
    using PlayerRecord = NetPlayerRecord;
    using AIPlayer = NetAIPlayer;
    using PlayerStats = NetPlayerStats;

    // Results beside 0.
    static constexpr i32 k_Refused = 1, k_WrongPassword = 2, k_NotNow = 7;

    NETFunc();
    ~NETFunc(); // leaves the network, which may take seconds
    NETFunc(const NETFunc&) = delete;
    NETFunc& operator=(const NETFunc&) = delete;

    i32 GetState() const { return g_NetState; }
    veln::dp_s* GetSession() const { return g_hNetSession; }
    const Session& GetCurrentSession() const { return g_CurrentSession; }
    const Player& GetLocalPlayer() const { return g_NetLocalPlayer; }
    const Transport* GetActiveTransport() const { return m_activeTransport ? &*m_activeTransport : nullptr; }
    bool IsHost() const { return g_NetIsHost; }
    bool IsNewGame() const { return g_GameDescKnown && g_GameRulesKnown; } // the host has told all of the current one

    NetTransportList& GetTransports() { return m_transports; }
    const NetGamePlayerList& GetTeams() const { return m_teams; }
    const NetAIPlayers& GetAIPlayers() const { return m_aiPlayers; }
    const PlayerStats& GetPlayerStats() const { return m_playerStats; }

    // ---- messages ----

    std::unique_ptr<Message> Idle(); // the next one, for Broadcast; call it until there is none
    void WaitUntilIdle();            // after Close
    static bool Broadcast(const Message& message) { return NetListener::BroadcastAll(message); }
    static void Post(Message message) { PostNetMessage(std::move(message)); }

    i32 MonitorServers(bool on) { return WatchServers(on); }
    i32 MonitorSessions(bool on) { return WatchSessions(on); }
    i32 MonitorPlayers(bool on, const KeyData& session);

    // Chat lines are cut to what fits into a message. The writer sees his own.
    i32 SendChat(const Player* target, std::string_view text); // null: everybody in the session
    i32 SendTeamChat(NetChatListener& box, std::string_view text);
    static void SendSystemText(std::string_view text, u8 style = 's'); // shown here alone
    static void SendErrorText(std::string_view text) { SendSystemText(text, 'e'); }

    // ---- onto the network and off it ----

    i32 Connect(const Transport& transport);
    i32 SelectServer(const Server& server);
    i32 Login(const char* user, const char* password);
    bool CheckForUpdate(); // true: there is one
    i32 DownloadUpdate();  // k_NotNow: it runs, and the program must end
    i32 LeaveServer();     // one step back; k_Refused while a session closes, k_NotNow when it is under way
    i32 Close();           // all the way back

    // ---- lobbies and games ----

    i32 EnterLobby();
    i32 ChangeLobby(const Lobby& lobby);
    i32 JoinGame(const Game& game, std::string_view password);
    i32 CreateGame(const GameRecord& game);
    i32 LeaveGame(); // into a lobby

    i32 UpdateGameRecord(const GameRecord& game);               // as the host: goes out with the next step
    void LeaveLobbyMark() { g_CurrentSession.SetLobby(false); } // of the open session, until it is reported again
    i32 SendSessionDescription(const GameRecord& game);
    i32 SendGameRules(const GameRecord& game); // as they were last flattened
    bool IsReadyToLaunch() const;
    i32 Launch(); // k_Refused: later, as soon as everybody is ready

    bool IsCaptainOf(const Player& player) const; // the local player is
    i32 KickPlayer(const Player& player);
    i32 SetTeamCaptain(const Player& player);
    void SetMuted(const Player& player, bool isMuted);
    static bool IsMuted(const Player* player);
    static bool IsKickedFrom(const KeyData& session) { return g_KickedFromList.Contains(session); }

    i32 SendAIPlayer(const AIPlayer& player); // a new one
    i32 SendAIPlayerChange(const AIPlayer& player);
    i32 SendAIPlayerRemove(const AIPlayer& player);

    // ---- the local player ----

    // What the others see of him. It goes out now, or with the next session that he enters.
    i32 SetLocalPlayer(PlayerRecord& player); // takes readiness, team and captain's mark from the record first
    i32 SetLocalPlayerName(const PlayerRecord& player);
    i32 SetLocalPlayerData(const PlayerRecord& player); // as it was last flattened
    i32 SetLocalPlayerState(bool isReady);
    i32 GetPlayerData(const Player& player); // k_PlayerData brings it
    i32 SetPlayerData(const PlayerRecord& player);

    // ---- sessions that exist already ----

    i32 Thaw(const char* launchFile);
    // The launched game's from now on: nothing more is said or heard here.
    veln::dp_s* ReleaseSession();
    // After a game. Until StopPump the session is served beside the main thread: call nothing else.
    i32 Resume(veln::dp_s* session, const PlayerStats* stats, bool isHost, std::string_view playerName);
    void StopPump() { m_pump.reset(); }

private:
    // "netf.def": the last names that were used.
    struct Defaults
    {
        char server[64], player[24], session[32];
    };
    static_assert(sizeof(Defaults) == 120);

    bool IsInternet() const { return m_activeTransport && m_activeTransport->GetKind() == Transport::k_Internet; }
    void ReadDefaults();
    void ReadTransport(bool isKindKnown);
    bool ReadSession();

    // The state machine.
    void Step();
    void FinishConnecting();
    void Disconnect();
    void CloseSession();
    void AwaitClose();
    void EndPause();
    void SearchLobby();
    bool Open(const veln::SessionBlock* block);
    void OpenLobby();
    void OpenCurrentSession();
    void CreatePlayer();
    void TendSession();
    void JoinOtherLobby();
    void OnOpenSession(const veln::SessionBlock* block);
    void OnCreatePlayer(u16 id, const char* name);
    void ResetSession();
    void MoveTo(const Session& session);

    // Messages.
    void Receive();
    void Dispatch(Message& message);
    void OnLoginReply(const Message& message);
    void OnHostMoved();
    void OnSessionChanged(Message& message);
    void OnPlayerChanged(const NetDelta& delta);
    void OnOwnPlayerChanged(const NetDelta& delta);
    void OnKicked();
    void WithdrawReadiness();
    static void PostWithKeys(u16 type, std::initializer_list<KeyData> keys);
    i32 SendToAll(u16 type, std::span<const u8> payload);

    Defaults m_defaults {};
    NetTransportList m_transports;
    std::optional<Transport> m_activeTransport;
    std::unique_ptr<NetConnector> m_connector;
    std::unique_ptr<plat::Ticker> m_pump;
    u32 m_accountStatus = 0; // non-zero: the server asks for no login
    veln::dpVersion m_updateInfo {};

    i32 m_nextState = net_state::k_Idle; // behind the present wait
    NetTimer m_waitTimer, m_lobbySearchTimer;
    i32 m_openTries = 0;

    NetSessionList m_sessions;
    NetGamePlayerList m_teams;
    NetAIPlayers m_aiPlayers;
    PlayerStats m_playerStats;
    NetGatekeeper m_gatekeeper { m_teams, g_NetLocalPlayer, g_hNetSession };

    PlayerRecord m_playerUpdate; // the local player as he wants to be seen
    bool m_hasLocalPlayer = false;
    bool m_isNamePending = false, m_isDataPending = false;
    bool m_isDescriptionPending = false, m_areRulesPending = false;
    bool m_isLaunchRequested = false, m_isLaunched = false;
};

extern NETFunc* g_pNETFunc;    // null: the player is elsewhere
extern bool g_InGameSession;   // the open session is a game, or is about to be one
extern bool g_ExternalSession; // it came from a launch file

void CreateNETFunc();
void DestroyNETFunc();
