// Whatever the session layer learns travels as a message, and waits in one queue until the main thread takes it.
#pragma once

#include "net/message_types.h"
#include "net/record_list.h"

#include <span>
#include <vector>

inline constexpr u16 k_NoPlayer = 64001; // also the sender of messages that were made here

class NetMessage
{
public:
    NetMessage(u16 type, std::span<const u8> payload, u16 sender = k_NoPlayer);
    explicit NetMessage(u16 type, u16 sender = k_NoPlayer)
        : NetMessage(type, {}, sender)
    { }
    static NetMessage FromPacket(std::span<const u8> packet, u16 sender, bool isFromHost = false);
    bool IsMadeHere() const { return m_isMadeHere; }
    bool IsFromHost() const { return m_isFromHost; } // who hosted when it came

    u16 GetType() const;
    void SetType(u16 type); // the payload stays
    std::span<const u8> GetData() const { return std::span(m_buffer).subspan(sizeof(u16)); }
    std::span<const u8> GetBuffer() const { return m_buffer; } // the type, then the payload
    u16 GetSender() const { return m_sender; }

private:
    std::vector<u8> m_buffer;
    u16 m_sender;
    bool m_isMadeHere = true;
    bool m_isFromHost = false;
};

extern NetRecordList<NetMessage> g_NetMessageQueue;

// Into the queue. Without a session layer the message is dropped.
void PostNetMessage(NetMessage message);

// To another player, or to all in the session where "to" is 0; from the local one where "from" is k_NoPlayer. A message
// to oneself goes into the queue. 1: it is too long, or the library refused it.
i32 SendNetMessage(const NetMessage& message, u16 to, u16 from = k_NoPlayer, bool isReliable = true);

// Tells a newcomer who introduces himself all of these records. False: it is no introduction.
template <class Record>
bool AnswerIntroduction(const NetMessage& message, u16 type, const NetRecordList<Record>& records)
{
    if (message.GetType() != net_message::k_Introduction)
        return false;
    for (const auto& record : records) {
        if (SendNetMessage(NetMessage(type, record->GetPacked()), message.GetSender()) != 0)
            break;
    }
    return true;
}
