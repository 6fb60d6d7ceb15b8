/*
 * Fills and changes the local copy of a session's block. The setters work on that copy alone,
 * except SetClosed, which also tells the library; UpdateKey asks the library for the key that
 * belongs to the block.
 */
#include "net/session.h"

#include "net/session_state.h"

#include <algorithm>

NetSession::NetSession()
{
    m_block.flags = k_NewSessionFlags;
}

NetSession::NetSession(const veln::SessionFields& block, const NetKeyData& key, u32 deltaFlags)
    : NetKey(key)
    , m_deltaFlags(deltaFlags)
{
    SetBlock(block);
}

void NetSession::UpdateKey()
{
    u8 bytes[sizeof NetKeyData::bytes] {};
    i32 length = 0;
    veln::dpGetSessionId(g_hNetSession, GetBlock(), bytes, &length);
    // The clamp keeps the reported length inside the buffer; a length of 0 or less gives a key
    // made of no bytes.
    SetKeyData(NetKeyData::From(std::span(bytes).first(std::clamp<i32>(length, 0, sizeof bytes))));
}

void NetSession::SetBlock(const veln::SessionFields& block)
{
    m_block = block;
    veln::Clean(&m_block);
}

bool NetSession::IsLobby() const
{
    // Either sign is enough, but the user word has to match as a whole: a further bit in it, such
    // as the one for launched, breaks the match.
    return m_block.Has(veln::k_IsLobby) || m_block.userWord == veln::k_LobbyWord;
}

void NetSession::SetLobby(bool isLobby)
{
    m_block.Set(veln::k_IsLobby, isLobby);
    // Replaces the low five bits only, so the ready check and launched bits stay as they were.
    SetTeamCount(isLobby ? veln::k_LobbyWord : 0);
}

void NetSession::SetClosed(bool isClosed)
{
    // Without a connection only the flag in the block changes.
    if (g_hNetSession != nullptr)
        veln::dpEnableNewPlayers(g_hNetSession, !isClosed);
    m_block.Set(veln::k_AdmitsPlayers, !isClosed);
}

NetLobby::NetLobby()
{
    SetName("Lobby");
    SetFlags(k_NewSessionFlags | veln::k_IsLobby);
}
