/*
 * Unpacks a chat message, finds its sender and passes the line to AddLine unless he is muted, it
 * is for another team, or it claims to be the system's but has a player's id.
 */
#include "net/chat_listener.h"

#include "net/session_state.h"

bool NetChatListener::OnNetMessage(const NetMessage& message)
{
    constexpr u8 k_ErrorStyle = 'e';
    if (message.GetType() != net_message::k_Chat)
        return false;
    ByteReader reader(message.GetData());
    const Kind kind { static_cast<char>(reader.ReadU8()) };
    const std::string text = ReadNetText(reader, message.GetData().size());
    // The style byte follows the text and is read for system lines alone.
    const bool isError = kind == k_System && reader.ReadU8() == k_ErrorStyle;

    const u16 id = message.GetSender();
    const bool isOwn = id == 0 || (id != k_NoPlayer && id == g_NetLocalPlayer.GetId());
    const NetPlayer* const sender = isOwn ? &g_NetLocalPlayer : NetSharedPlayerList::FindPlayerById(id);
    const bool isMuted = sender != nullptr && g_MuteList.Contains(sender->GetKeyData());
    // A sender who is not found has no team to compare, so his team lines are dropped.
    const bool isOfOtherTeam = kind == k_Team && (sender == nullptr || sender->GetTeam() != g_NetLocalPlayer.GetTeam());
    const bool isForged = kind == k_System && id != k_NoPlayer;
    if (!isMuted && !isOfOtherTeam && !isForged)
        AddLine(sender, kind, text, isError);
    return true;
}
