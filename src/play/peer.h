#pragma once

#include "net/dp/blocks.h"

#include <map>
#include <string>
#include <vector>

// A player without a shell: tests and scripts meet him in lobbies and games. He does what he is told as soon as he can,
// and behaves as a shell does towards the others.
class Peer
{
public:
    explicit Peer(std::string name, const char* transport = "veln/lan.txt"); // connects, which may take seconds
    ~Peer();                                                                 // his connection ends
    Peer(const Peer&) = delete;
    Peer& operator=(const Peer&) = delete;

    void Step(); // often

    void EnterLobby() { m_wish = { Wish::Lobby }; }
    void CreateLobby(std::string name) { m_wish = { Wish::NewLobby, std::move(name) }; }
    void CreateGame(std::string name, std::string password = {}, u8 type = 1); // as nf_GameSetup numbers them
    void JoinGame(std::string name);                                           // from a lobby, when he sees it
    void Say(std::string_view text);
    void SetReady(bool ready);
    void SetTeam(u8 team);
    void Kick(std::string_view name); // as the host, like the next ones
    void SetGame(const veln::SessionBlock& description, std::span<const u8> rules);
    void Launch();

    const std::string& GetName() const { return m_name; }
    bool IsConnected() const { return m_handle != nullptr; }
    bool IsInLobby() const { return IsInside() && m_session.Has(veln::k_IsLobby); }
    bool IsInGame() const { return IsInside() && !m_session.Has(veln::k_IsLobby); }
    bool IsHost() const;
    std::string GetSessionName() const { return std::string(veln::GetText(m_session.name)); }
    const veln::PlayerFields* FindPlayer(std::string_view name) const;
    std::size_t CountPlayers() const { return m_players.size(); }        // in his session, himself included
    const std::vector<std::string>& GetLines() const { return m_lines; } // what others have said: "Ana: hello"
    const std::vector<u8>& GetRules() const { return m_rules; }          // of his game, as the host tells them

private:
    struct Wish
    {
        enum Kind { Nothing, Lobby, NewLobby, NewGame, Game } kind = Nothing;
        std::string name, password; // of the session
        u8 type = 0;
    };
    enum class Place { Outside, Opening, Open, Inside, Closing };

    bool IsInside() const { return m_place == Place::Inside; }
    void Close();
    void GoHome(); // he was sent out, or never got in
    void Follow(Wish wish);
    const veln::SessionFields* FindGame(std::string_view name) const;

    void Watch(std::span<const u8> key, bool on);
    std::vector<u8> GetPlayersKey() const;
    void OnOpen(const veln::SessionBlock* block);
    void OnPlayer(const char* name);
    void Hear(u16 from, std::span<const u8> packet);
    void HearChange(std::span<const u8> packet);
    void HearPlayer(const veln::DeltaHead& head, const veln::PlayerFields& player);
    void SendGame(u16 to);
    void TellGame();
    void Send(u16 to, u16 type, std::span<const u8> payload);
    void SetFlags(u8 mask, u8 flags);

    const std::string m_name;
    veln::dp_s* m_handle = nullptr;
    Wish m_wish;
    Place m_place = Place::Outside;
    u16 m_id = 0;
    u8 m_flags = 0; // team, ready, captain
    bool m_isIntroduced = false;
    bool m_hasNews = false; // of sessions, since he last looked for his game
    veln::SessionFields m_session;
    std::map<u32, veln::SessionFields> m_sessions; // those on the server, by key
    std::map<u16, veln::PlayerFields> m_players;
    std::vector<std::string> m_lines;
    std::vector<u8> m_rules;
};
