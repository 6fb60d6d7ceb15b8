#pragma once

#include "net/chat_listener.h"
#include "net/net_func.h"
#include "net/net_test.h"
#include "play/peer.h"

#include <functional>

// The session layer with what the multiplayer windows do around it: they watch the players of each session and show who
// is there and what is said.
class Window
{
public:
    explicit Window(std::string_view player);

    NETFunc* operator->() { return &m_layer; }
    void Step(); // a frame: takes all messages

    void EnterLobby(); // from wherever he is, as soon as he can; connects first
    bool IsInLobby() const { return m_layer.GetState() == 0 && !g_InGameSession; }
    bool IsInGame() const { return m_layer.GetState() == 0 && g_InGameSession; }

    std::size_t CountPlayers() const { return m_players->GetCount(); } // in his session, himself included
    const NetPlayer* FindPlayer(std::string_view name) const;
    const NetGame* FindGame(std::string_view name) const;
    std::size_t Count(u16 type) const { return std::ranges::count(m_heard, type); } // messages since Forget
    void Forget() { m_heard.clear(); }
    const std::vector<std::string>& GetLines() const { return m_chat.lines; } // "Ana: hello"

private:
    struct ChatBox : NetChatListener
    {
        void AddLine(const NetPlayer* sender, Kind kind, std::string_view text, bool isError) override;
        std::vector<std::string> lines;
    };

    NetSharedPlayerList::Use m_players = NetSharedPlayerList::Acquire();
    ToldRows<NetGameList, NetGame> m_games;
    ChatBox m_chat;
    NETFunc m_layer;
    std::vector<u16> m_heard;
    bool m_wantsLobby = false;
};

NetGameRecord MakeGameRecord(std::string_view name, u32 teams = 0);

// Turns the clock, and everybody with it, until something holds. False: it did not, for 30 s.
bool PlayUntil(Window& window, std::initializer_list<Peer*> peers, const std::function<bool()>& holds);
