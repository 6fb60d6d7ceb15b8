/*
 * Adopts an open session, polls it from a ticker and parks the whole object under a ticket for the
 * next run. Receive turns packets into messages, Hear filters and distributes them, and Answer
 * replies to introductions from the stored setup and lists. The ticker works on the same members
 * without a lock, so the session and the lists are stored before StartKeepAliveThread, and read or
 * given away after StopKeepAliveThread.
 */
#include "net/network_api.h"

#include "net/delta.h"

#include <utility>

using namespace net_message;

// ---- the session ----------------------------------------------------------------------------------------------------

Network_API::~Network_API()
{
    // The ticker's callback uses the session and the lists, so it has to end before the session
    // does.
    StopKeepAliveThread();
    veln::dpDestroy(m_session);
}

bool Network_API::ConnectExisting(veln::dp_s* session, const NetPlayer& player)
{
    veln::SessionBlock block;
    if (player.GetId() == k_NoPlayer || veln::dpGetSessionDesc(session, &block) != 0)
        return false;
    m_session = session;
    m_player = player;
    return true;
}

void Network_API::StoreNSGameSetup(const nf_GameSetup& setup)
{
    m_setup = setup;
    m_setup.SetLaunched(true); // or newcomers would wait for it
    // Answer sends the flattened form, which would still lack the launched mark without this.
    m_setup.Write();
}

void Network_API::StartKeepAliveThread()
{
    constexpr u32 k_PassMs = 10;
    m_keepAlive = plat::Current().GetClock().Every(k_PassMs, [this] { Receive(); });
}

// ---- what is said there ---------------------------------------------------------------------------------------------

void Network_API::Receive()
{
    std::array<u8, 255> packet;
    u32 size = packet.size();
    u16 from, to;
    while (veln::dpReceive(m_session, &from, &to, packet.data(), &size) == 0) {
        if (size >= sizeof(u16))
            Hear(NetMessage::FromPacket(std::span(packet).first(size), from, m_gatekeeper.IsHost(from)));
        // The library overwrites size with the packet's length. Without the reset, a packet of 20
        // bytes would leave room for only 20 in the next pass.
        size = packet.size();
    }
}

// Statistics see a message only if the AI players did not take it. Departures are handled here,
// because the list's own handler would also post a message for the shell.
void Network_API::Hear(NetMessage message)
{
    if (!m_gatekeeper.Admits(message))
        return;
    if (message.GetType() == k_Introduction)
        Answer(message.GetSender());
    else if (const auto player = FindWhoLeft(message); !player)
        m_aiPlayers.OnNetMessage(message) || m_stats.OnNetMessage(message);
    else if (NetPlayerStat* stat = m_stats.FindByKey(NetKeyData::OfPlayer(*player)))
        stat->SetDeparted(true);
}

void Network_API::Send(u16 to, u16 type, std::span<const u8> payload) const
{
    veln::dpSend(m_session, m_player.GetId(), to, true, NetMessage(type, payload).GetBuffer());
}

void Network_API::Answer(u16 newcomer) const
{
    Send(newcomer, k_Welcome);
    veln::dpCaps caps {};
    constexpr u32 k_Hosts = 1;
    // A failed query counts as not hosting: the newcomer then gets the welcome alone.
    if (veln::dpGetCaps(m_session, &caps) != 0 || (caps.flags & k_Hosts) == 0)
        return;
    Send(newcomer, k_Description, m_setup.GetBlock());
    Send(newcomer, k_Rules, m_setup.GetPacked());
    for (const auto& player : m_aiPlayers)
        Send(newcomer, k_AIPlayer, player->GetPacked());
    for (const auto& stat : m_stats)
        Send(newcomer, k_Statistics, stat->GetPacked());
}

// ---- between two runs -----------------------------------------------------------------------------------------------

// Not destroyed at exit: its thread may still run then.
static std::unique_ptr<Network_API>& GetKept()
{
    static auto& s_kept = *new std::unique_ptr<Network_API>;
    return s_kept;
}

static u32 g_LastTicket = 0;

u32 KeepNetworkAPI(std::unique_ptr<Network_API> game)
{
    // A game still kept here is destroyed by the assignment, and its destructor ends its session.
    GetKept() = std::move(game);
    return ++g_LastTicket;
}

std::unique_ptr<Network_API> TakeNetworkAPI(u32 ticket)
{
    // A wrong ticket leaves the kept game in place. The right one works once, since the move
    // leaves an empty pointer behind.
    return ticket == g_LastTicket ? std::move(GetKept()) : nullptr;
}
