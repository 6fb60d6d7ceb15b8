// Sessions that are older than the session layer: from a launch file, or kept open by a game. Both wait in k_Ready
// until the library reports the local player.
#include "net/net_func.h"

using namespace net_state;

// Both queries must succeed before anything is stored, so false leaves g_CurrentSession and
// g_NetIsHost as they were. The lowest bit of the capability flags tells whether this machine
// hosts.
bool NETFunc::ReadSession()
{
    veln::SessionBlock block;
    veln::dpCaps caps;
    if (veln::dpGetSessionDesc(g_hNetSession, &block) != 0 || veln::dpGetCaps(g_hNetSession, &caps) != 0)
        return false;
    g_CurrentSession = Session(veln::ToFields(block), {}, 0);
    g_CurrentSession.UpdateKey();
    g_NetIsHost = (caps.flags & 1) != 0;
    return true;
}

void NETFunc::ReadTransport(bool isKindKnown)
{
    // Both structures start zeroed because the result of the query is not looked at: when it
    // fails, zeros are stored.
    veln::dpFileInfo file {};
    veln::dpDriverInfo driver {};
    veln::dpGetCurrentTransportInfo(g_hNetSession, &file, &driver);
    m_activeTransport.emplace(isKindKnown ? Transport::Classify(driver) : Transport::k_Other, file, driver);
}

i32 NETFunc::Thaw(const char* launchFile)
{
    if (veln::dpCreate(&g_hNetSession, nullptr, nullptr, launchFile) != 0)
        return k_Refused;
    ReadTransport(false);
    if (!ReadSession()) {
        // The handle exists by now, so this failure has to undo it; the earlier return has nothing
        // to give back.
        Disconnect();
        return k_Refused;
    }
    g_ExternalSession = true;
    g_CurrentSession.SetLobby(true);
    if (g_NetIsHost)
        veln::dpSetSessionDesc(g_hNetSession, g_CurrentSession.GetBlock());
    MonitorPlayers(true, g_CurrentSession.GetKeyData());
    veln::dpSetPingIntervals(g_hNetSession, 4000, 4000);
    g_InGameSession = m_isLaunchRequested = m_isLaunched = false;
    g_NetState = k_Ready;
    return 0;
}

veln::dp_s* NETFunc::ReleaseSession()
{
    // The handle is taken out first, so that Disconnect finds none in g_hNetSession and the caller
    // receives a session that is still open.
    veln::dp_s* const session = std::exchange(g_hNetSession, nullptr);
    Disconnect();
    g_NetState = k_NoSessionLayer;
    return session;
}

i32 NETFunc::Resume(veln::dp_s* session, const PlayerStats* stats, bool isHost, std::string_view playerName)
{
    constexpr u32 k_PumpMs = 10;
    g_hNetSession = session;
    g_NetLocalPlayer = Player();
    g_NetLocalPlayer.SetName(playerName);
    if (stats != nullptr) {
        m_playerStats.DeleteAll();
        // Each entry is posted in its flattened form as it stands, without running Write again.
        for (const auto& stat : *stats)
            Post(Message(net_message::k_Statistics, stat->GetPacked()));
    }
    g_InGameSession = true;
    m_isLaunchRequested = m_isLaunched = false;
    g_NetState = k_Ready; // from here on Close ends the session, also after a failure

    ReadTransport(true);
    if (!ReadSession())
        return k_Refused;
    // This must follow ReadSession, which sets g_NetIsHost from the library's flags; the caller's
    // word replaces that.
    g_NetIsHost = isHost;
    MonitorPlayers(false, g_CurrentSession.GetKeyData());
    MonitorPlayers(true, g_CurrentSession.GetKeyData());
    m_pump = plat::Current().GetClock().Every(k_PumpMs, [this] { Receive(); });
    return 0;
}
