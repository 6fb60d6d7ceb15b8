// What the others see of the local player.
#include "net/net_func.h"

// Holds the local player's record in m_playerUpdate and publishes it in two halves, name with blob
// and packed data. Each half has a pending flag that is raised before sending and falls only on
// success, so TendSession can catch up later. SetLocalPlayer has to come first, since nothing is
// published without m_hasLocalPlayer. Other players' data are fetched through the library, but
// changed only by asking their own machine.
i32 NETFunc::SetLocalPlayer(PlayerRecord& player)
{
    player.SetFlag20(false);
    player.SetTeam(0);
    player.SetCaptain(false);
    m_playerUpdate = player;
    m_hasLocalPlayer = m_isNamePending = m_isDataPending = true;
    return 0;
}

i32 NETFunc::SetLocalPlayerName(const PlayerRecord& player)
{
    m_playerUpdate = player;
    m_isNamePending = true;
    if (!m_hasLocalPlayer)
        return k_Refused;
    if (g_NetState != net_state::k_InSession)
        return 0;

    veln::PlayerFields block = m_playerUpdate.GetBlock();
    // The library gives out the id for each session, so the one in the record is replaced.
    block.id = g_NetLocalPlayer.GetId();
    if (veln::dpSetPlayerName(g_hNetSession, block.id, m_playerUpdate.GetName().c_str()) != 0)
        return k_Refused;
    // Follows the accepted name at once; if the blob then fails, the flag stays up and both are
    // sent again.
    g_NetLocalPlayer.SetBlock(block);
    if (veln::dpSetPlayerBlob(g_hNetSession, block.id, m_playerUpdate.GetBlob()) != 0)
        return k_Refused;
    m_isNamePending = false;
    return 0;
}

i32 NETFunc::SetLocalPlayerData(const PlayerRecord& player)
{
    m_playerUpdate = player;
    m_isDataPending = true;
    if (!m_hasLocalPlayer)
        return k_Refused;
    if (g_NetState != net_state::k_InSession)
        return 0;
    if (veln::dpSetPlayerData(g_hNetSession, g_NetLocalPlayer.GetId(), m_playerUpdate.GetPacked()) != 0)
        return k_Refused;
    m_isDataPending = false;
    return 0;
}

i32 NETFunc::SetLocalPlayerState(bool isReady)
{
    if (!m_hasLocalPlayer)
        return k_Refused;
    m_playerUpdate.SetFlag20(isReady);
    // The result is not passed on: the new state is in the record, and a failed send is repeated
    // by TendSession.
    SetLocalPlayerName(m_playerUpdate);
    return 0;
}

i32 NETFunc::GetPlayerData(const Player& player)
{
    std::array<u8, 255> data;
    i32 size = data.size();
    if (!player.IsInOpenSession() || veln::dpGetPlayerData(g_hNetSession, player.GetId(), data.data(), &size) != 0)
        return k_Refused;
    // The data reach the caller as a message from Idle, not through this call; size now holds
    // their length.
    Post(Message(net_message::k_PlayerData, std::span(data).first(static_cast<std::size_t>(size))));
    return 0;
}

i32 NETFunc::SetPlayerData(const PlayerRecord& player)
{
    // A captain may change players of his own team only, the host those of all teams.
    const bool isAllowed = g_NetIsHost || (m_hasLocalPlayer && IsCaptainOf(player));
    if (g_NetState != net_state::k_InSession || !isAllowed)
        return k_Refused;
    if (player.GetId() == g_NetLocalPlayer.GetId())
        return SetLocalPlayerData(player);
    return SendNetMessage(Message(net_message::k_SetData, player.GetPacked()), player.GetId());
}
