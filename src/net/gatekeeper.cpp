/*
 * Decides for each message whether it may go on to whoever handles it. A message made here passes
 * at once; one from outside is looked up by type in a single table, which names the speaker it
 * needs and its least payload, and is then checked by type for what it says. The gatekeeper
 * remembers the ids that have introduced themselves: an introduction adds one, and a player's
 * coming or going, a move of the host or a new session takes ids out again.
 */
#include "net/gatekeeper.h"

#include "net/chat_listener.h"
#include "net/delta.h"

#include <algorithm>

namespace {

enum class Speaker { Server, Host, HostOrCaptain, Anybody };

struct Rule
{
    u16 type;
    Speaker speaker;
    std::size_t leastSize; // of the payload
};

using namespace net_message;

// A type without a row here is refused when it comes from outside, so a new message between
// players needs one. The sizes are lower limits, and longer payloads pass. They leave out the two
// bytes of the type, which is why the row for k_ObjectChanged subtracts a u16.
constexpr Rule k_Allowed[] = {
    { k_ObjectChanged, Speaker::Server, sizeof(veln::DeltaHead) - sizeof(u16) },
    { k_LoginReply, Speaker::Server, 8 },
    { k_PlayerLeft, Speaker::Server, 2 },
    { k_HostMoved, Speaker::Server, 0 },
    { k_SessionCloses, Speaker::Server, 0 },

    { k_Description, Speaker::Host, sizeof(veln::SessionFields) },
    { k_Rules, Speaker::Host, 1 },
    { k_Captain, Speaker::Host, 1 },
    { k_AIPlayer, Speaker::Host, 3 },
    { k_AIPlayerRemoved, Speaker::Host, 3 },
    { k_AIPlayerChanged, Speaker::Host, 3 },
    { k_ConnectionLost, Speaker::Host, 0 },
    { k_NewTeam, Speaker::Host, 1 },

    { k_SetData, Speaker::HostOrCaptain, 1 },
    { k_CaptainKicks, Speaker::HostOrCaptain, 0 },

    { k_Introduction, Speaker::Anybody, sizeof(veln::PlayerFields) },
    { k_Statistics, Speaker::Anybody, 6 },
    { k_StatisticsRemoved, Speaker::Anybody, 6 },
    { k_StatisticsChanged, Speaker::Anybody, 6 },
    { k_Welcome, Speaker::Anybody, 0 },
    { k_FirstCamouflage, Speaker::Anybody, 1 },
    { k_SecondCamouflage, Speaker::Anybody, 1 },
    { k_ThreatAllowance, Speaker::HostOrCaptain, 4 },
    { k_Chat, Speaker::Anybody, 2 },
};

bool HasEnd(std::span<const u8> text)
{
    return std::ranges::find(text, 0) != text.end();
}

// Reads the first byte unasked: the row for k_Chat demands two bytes, the kind and at least a NUL.
bool IsPlayersLine(std::span<const u8> line) // the system's are made here
{
    return line[0] != NetChatListener::k_System && HasEnd(line.subspan(1));
}

bool IsAboutSender(const NetMessage& message) // statistics
{
    // The id stands in the third and fourth byte of the payload. The least size of 6 in the table
    // covers it.
    ByteReader payload(message.GetData());
    payload.Skip(2);
    return payload.ReadU16() == message.GetSender();
}

// For a class that is not listed the answer is 0, so no length is demanded of it.
std::size_t GetObjectSize(const NetDelta& delta)
{
    switch (delta.set.bytes[0]) {
    case veln::k_ClassSession: return sizeof(veln::SessionFields);
    case veln::k_ClassPlayer: return sizeof(veln::PlayerFields);
    case veln::k_ClassServer: return sizeof(veln::ServerFields);
    default: return 0;
    }
}

} // namespace

bool NetGatekeeper::IsHost(u16 player) const
{
    veln::dpCaps caps {};
    // Player 0 is the server and never counts as host, nor does anybody when the library cannot
    // answer.
    return player != 0 && veln::dpGetCaps(m_session, &caps) == 0 && caps.host == player;
}

bool NetGatekeeper::IsCaptainOfOwnTeam(u16 player) const
{
    const NetPlayer* const sender = m_teams.FindByKey(NetKeyData::OfPlayer(player));
    return sender != nullptr && sender->IsCaptain() && sender->GetTeam() == m_local.GetTeam();
}

// Everybody introduces himself once. Each time costs the host several answers.
bool NetGatekeeper::AdmitsIntroduction(const NetMessage& message)
{
    const u16 id = ByteReader(message.GetData()).ReadU16();
    // The ids are compared first, so a false claim leaves no trace: if player 5 introduces himself
    // as 7, he is refused and 7 can still do it. The insertion fails for an id that is in the set
    // already, which turns down a second introduction.
    return id == message.GetSender() && m_introduced.insert(id).second;
}

bool NetGatekeeper::AdmitsChange(const NetMessage& message)
{
    const NetDelta delta(message);
    // GetObject below reads a whole player block, so the length has to be settled before it.
    if (delta.bytes.size() < GetObjectSize(delta))
        return false;
    // Ids can be given out again. If this one stayed in the set, the next player to get it would
    // have his introduction refused.
    if (delta.IsAbout(veln::k_ClassPlayer) && delta.change != veln::Change::Changed)
        m_introduced.erase(delta.GetObject<veln::PlayerFields>().id); // he has gone, or is new
    return true;
}

bool NetGatekeeper::Admits(const NetMessage& message)
{
    // Has to come before the look at the sender: messages made here carry k_NoPlayer by default,
    // which is refused below.
    if (message.IsMadeHere())
        return true;
    const u16 sender = message.GetSender();
    if (sender == k_NoPlayer || sender == m_local.GetId()) // a server that speaks for the player here
        return false;
    const auto rule = std::ranges::find(k_Allowed, message.GetType(), &Rule::type);
    const std::span<const u8> payload = message.GetData();
    if (rule == std::end(k_Allowed) || payload.size() < rule->leastSize)
        return false;

    const bool isFromServer = sender == 0;
    const bool isFromHost = message.IsFromHost();
    // Works both ways: players cannot use the server's types, and the server cannot use theirs.
    // With sender 0 and k_Chat, true differs from false and the message is refused, so Anybody
    // means any player.
    if (isFromServer != (rule->speaker == Speaker::Server))
        return false;
    if (rule->speaker == Speaker::Host && !isFromHost)
        return false;
    if (rule->speaker == Speaker::HostOrCaptain && !isFromHost && !IsCaptainOfOwnTeam(sender))
        return false;

    // Sender and least size are settled by now, so the checks below can read their fields straight
    // away.
    switch (message.GetType()) {
    case k_ObjectChanged: return AdmitsChange(message);
    case k_HostMoved: m_introduced.clear(); return true; // the old host may not have answered
    case k_Introduction: return AdmitsIntroduction(message);
    case k_Statistics:
    case k_StatisticsRemoved:
    // The host may speak about any player's statistics, the others only about their own.
    case k_StatisticsChanged: return IsAboutSender(message) || isFromHost;
    case k_FirstCamouflage:
    case k_SecondCamouflage: return HasEnd(payload);
    case k_Chat: return IsPlayersLine(payload);
    default: return true;
    }
}
