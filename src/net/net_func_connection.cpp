// Onto the network and off it.
#include "net/net_func.h"

using namespace net_state;

// Takes the session layer onto a transport and off it again, mostly by setting g_NetState and
// m_nextState and leaving the work to Step on later Idle calls. Over the Internet the order is
// Connect, SelectServer, Login, and each refuses unless g_NetState shows that its turn has come;
// other transports go straight to k_Ready. LeaveServer goes back one stage at a time, while Close
// heads for k_Destroy from wherever it is.
i32 NETFunc::Connect(const Transport& transport)
{
    if (g_NetState != k_Idle)
        return k_Refused;
    const bool isInternet = transport.GetKind() == Transport::k_Internet;
    if (isInternet && NeedsDialUp()) {
        m_activeTransport.reset();
        return k_NotNow;
    }
    g_ExternalSession = false; // that one has ended
    m_activeTransport = transport;
    m_accountStatus = 0;
    m_nextState = isInternet ? k_ServerList : k_Ready;
    m_connector = std::make_unique<NetConnector>(*m_activeTransport);
    g_NetState = k_Connecting;
    return 0;
}

i32 NETFunc::SelectServer(const Server& server)
{
    if (g_NetState != k_ServerList && g_NetState != k_ServerChosen)
        return k_Refused;
    const std::string name = server.GetName();
    if (veln::dpSetGameServerEx(g_hNetSession, name.c_str()) != 0)
        return k_Refused;
    g_NetState = k_ServerChosen;
    SetField(m_defaults.server, name);
    return 0;
}

i32 NETFunc::Login(const char* user, const char* password)
{
    if (g_NetState != k_ServerChosen)
        return k_Refused;
    if (m_accountStatus != 0) {
        Post(Message(net_message::k_LoggedIn));
        return 0;
    }
    return veln::_dala(g_hNetSession, user, password) == 0 ? 0 : k_Refused; // k_LoginReply answers
}

// Fills m_updateInfo, which DownloadUpdate relies on: without an offer noted here, that call
// refuses.
bool NETFunc::CheckForUpdate()
{
    return g_NetState == k_ServerChosen && veln::dpGetAppVersion(g_hNetSession, &m_updateInfo) == 0
        && m_updateInfo.offered != 0;
}

i32 NETFunc::DownloadUpdate()
{
    constexpr i32 k_NothingToDownload = 2;
    if (g_NetState != k_ServerChosen || m_updateInfo.offered == 0)
        return k_Refused;
    Close();
    WaitUntilIdle();
    switch (veln::dpDownloadUpdate(g_hNetSession, m_updateInfo)) {
    case 0: return k_NotNow;
    case k_NothingToDownload: return 0;
    default: return k_Refused;
    }
}

i32 NETFunc::LeaveServer()
{
    constexpr u32 k_RestMs = 1000;
    switch (g_NetState) {
    case k_Idle: return 0;
    case k_Closing: return k_Refused;
    case k_Connecting: m_nextState = k_Destroy; return 0; // the handle is not there yet
    case k_ServerList:
    case k_ServerChosen:
        MonitorServers(false);
        veln::dpSetGameServerEx(g_hNetSession, nullptr);
        g_NetState = k_Destroy;
        return 0;
    case k_Ready:
        if (!IsInternet()) {
            g_NetState = k_Destroy;
            return 0;
        }
        // The login does not outlast the server, so it has to be made again. EndPause shows the
        // server list once the second is over.
        m_accountStatus = 0;
        MonitorServers(true);
        m_waitTimer.Set(k_RestMs);
        g_NetState = k_Pause;
        m_nextState = k_ServerList;
        return 0;
    default:
        // Already on the way from k_Ready back to the server list, so there is no session to
        // reset.
        if (g_NetState == k_Pause && m_nextState == k_ServerList)
            return k_NotNow;
        MonitorSessions(false);
        // Sets k_Close but no goal; with k_Ready as m_nextState the close ends there and not in a
        // new lobby search.
        ResetSession();
        m_nextState = k_Ready;
        return 0;
    }
}

i32 NETFunc::Close()
{
    if (g_NetState == k_Connecting) {
        m_nextState = k_Destroy; // the handle is not there yet
    } else if (g_NetState != k_Idle) {
        ResetSession();
        g_NetState = k_Destroy; // that ends the session as well
    }
    return 0;
}
