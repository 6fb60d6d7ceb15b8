/*
 * Stores a message as one run of bytes, the type and then the payload, so it can be sent as it is.
 * Messages for this machine go into the queue, those for others to the library.
 */
#include "net/message.h"

#include "core/base/run_reset.h"
#include "net/session_state.h"

#include <cstring>

NetRecordList<NetMessage> g_NetMessageQueue;

static const RunReset k_Reset { [] { g_NetMessageQueue.DeleteAll(); } };

NetMessage::NetMessage(u16 type, std::span<const u8> payload, u16 sender)
    : m_buffer(sizeof type + payload.size())
    , m_sender(sender)
{
    SetType(type);
    std::ranges::copy(payload, m_buffer.begin() + sizeof type);
}

// The packet must hold at least the two bytes of the type, which are copied without a check.
NetMessage NetMessage::FromPacket(std::span<const u8> packet, u16 sender, bool isFromHost)
{
    u16 type;
    std::memcpy(&type, packet.data(), sizeof type);
    NetMessage message(type, packet.subspan(sizeof type), sender);
    // The constructor marks every message as made here. Left that way, the gatekeeper would admit
    // a packet from outside without looking at it.
    message.m_isMadeHere = false;
    message.m_isFromHost = isFromHost;
    return message;
}

u16 NetMessage::GetType() const
{
    u16 type;
    std::memcpy(&type, m_buffer.data(), sizeof type);
    return type;
}

void NetMessage::SetType(u16 type)
{
    std::memcpy(m_buffer.data(), &type, sizeof type);
}

void PostNetMessage(NetMessage message)
{
    if (g_NetState != net_state::k_NoSessionLayer)
        g_NetMessageQueue.Append(std::make_unique<NetMessage>(std::move(message)));
}

i32 SendNetMessage(const NetMessage& message, u16 to, u16 from, bool isReliable)
{
    // With two bytes for the type, 247 remain for the payload.
    constexpr std::size_t k_MostSent = 249; // bytes, the type included
    const std::span<const u8> packet = message.GetBuffer();
    if (packet.size() > k_MostSent)
        return 1;
    // Filled in before the comparison below, which needs the real id to notice a message to
    // oneself.
    if (from == k_NoPlayer)
        from = g_NetLocalPlayer.GetId();
    if (from == to) {
        // Built anew without a sender, so it counts as made here.
        PostNetMessage(NetMessage(message.GetType(), message.GetData()));
        return 0;
    }
    return veln::dpSend(g_hNetSession, from, to, isReliable, packet) == 0 ? 0 : 1;
}
