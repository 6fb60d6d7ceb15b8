// What is known of a session on the server: a lobby, where players meet, or a game that one of them hosts.
#pragma once

#include "net/dp/blocks.h"
#include "net/key.h"

#include <algorithm>
#include <array>
#include <string>
#include <string_view>

class NetSession : public NetKey
{
public:
    NetSession(); // the wish for a new one
    NetSession(const veln::SessionFields& block, const NetKeyData& key, u32 deltaFlags);

    void UpdateKey(); // asks the library what key the block has

    veln::SessionBlock GetBlock() const { return veln::ToBlock(m_block); }
    void SetBlock(const veln::SessionFields& block); // key and delta flags stay

    std::string GetName() const { return std::string(veln::GetText(m_block.name)); }
    void SetName(std::string_view name) { veln::TakeText(m_block.name, name); } // up to 31 characters
    std::string GetPassword() const { return std::string(veln::GetText(m_block.password)); }
    void SetPassword(std::string_view password) { veln::TakeText(m_block.password, password); } // up to 9

    u16 GetType() const { return m_block.type; }
    i16 GetPlayerCount() const { return static_cast<i16>(m_block.players); }
    u16 GetMaxPlayers() const { return m_block.mostPlayers; }
    void SetMaxPlayers(u16 count) { m_block.mostPlayers = count; }
    i16 GetFreeSlots() const { return static_cast<i16>(m_block.mostPlayers - m_block.players); }
    i16 GetWord15() const { return m_block.order; } // the server's: of two lobbies the lower one is preferred
    u16 GetFlags() const { return m_block.flags; }
    void SetFlags(u16 flags) { m_block.flags = flags; }

    std::array<u8, 10> GetUserData() const { return std::to_array(m_block.userData); }
    void SetUserData(const std::array<u8, 10>& bytes) { std::ranges::copy(bytes, m_block.userData); }

    bool IsLobby() const;
    void SetLobby(bool isLobby);                                  // no lobby: no teams either
    bool HasFlag8() const { return (m_block.flags & 0x08) != 0; } // nobody is moved away from here
    bool IsClosed() const { return !m_block.Has(veln::k_AdmitsPlayers); }
    void SetClosed(bool isClosed); // tells the library, too

    // Numbers that all players read.
    i8 GetTeamCount() const { return static_cast<i8>(m_block.userWord & k_Teams); } // 0: no teams; 31 in a lobby
    void SetTeamCount(u32 count) { SetUserBits(k_Teams, count); }
    bool IsReadyCheck() const { return (m_block.userWord & k_ReadyCheck) != 0; } // it starts when all are ready
    void SetReadyCheck(bool on) { SetUserBits(k_ReadyCheck, on ? k_ReadyCheck : 0); }
    bool IsLaunched() const { return (m_block.userWord & k_Launched) != 0; }
    void SetLaunched(bool on) { SetUserBits(k_Launched, on ? k_Launched : 0); }

    u32 GetDeltaFlags() const { return m_deltaFlags; } // veln::DeltaFlag
    bool IsOpenHere() const { return (m_deltaFlags & veln::k_IsInOpenSession) != 0; }

private:
    static constexpr u32 k_Teams = 0x1f, k_ReadyCheck = 0x20, k_Launched = 0x40;

    void SetUserBits(u32 mask, u32 bits) { m_block.userWord = (m_block.userWord & ~mask) | (bits & mask); }

    veln::SessionFields m_block;
    u32 m_deltaFlags = 0;
};

inline constexpr u16 k_NewSessionFlags = 0x40 | veln::k_IsWish;

class NetLobby : public NetSession
{
public:
    NetLobby(); // a new one, named "Lobby"
    using NetSession::NetSession;
    explicit NetLobby(const NetSession& session)
        : NetSession(session)
    { }

    // It could not be opened: the search for a lobby passes it over.
    bool IsBad() const { return m_isBad; }
    void SetBad(bool isBad) { m_isBad = isBad; }

private:
    bool m_isBad = false;
};

class NetGame : public NetSession
{
public:
    NetGame() { SetFlags(0); } // closed until the library says otherwise
    using NetSession::NetSession;
    explicit NetGame(const NetSession& session)
        : NetSession(session)
    { }

    // The local player was thrown out and stays out.
    bool IsKicked() const { return m_isKicked; }
    void SetKicked(bool isKicked) { m_isKicked = isKicked; }

private:
    bool m_isKicked = false;
};
