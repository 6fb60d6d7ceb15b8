/*
 * Creates and destroys the session layer, and carries the last used names from one time to the
 * next in a small file, read at the start and written at the end.
 */
#include "net/net_func.h"

#include "core/base/run_reset.h"

NETFunc* g_pNETFunc = nullptr;
bool g_InGameSession = false;
bool g_ExternalSession = false;

static const RunReset k_Reset { [] {
    g_pNETFunc = nullptr;
    g_InGameSession = g_ExternalSession = false;
} };

static constexpr const char* k_DefaultsFile = "netf.def";

void CreateNETFunc()
{
    g_pNETFunc = new NETFunc;
}

void DestroyNETFunc()
{
    // The pointer is null before the destructor starts, so whatever runs during its long wait
    // finds no session layer.
    delete std::exchange(g_pNETFunc, nullptr);
}

NETFunc::NETFunc()
{
    g_NetIsHost = g_InGameSession = g_ExternalSession = false;
    g_DefaultLobby = Lobby();
    ReadDefaults();
    g_NetState = net_state::k_Idle;
}

void NETFunc::ReadDefaults()
{
    const auto file = plat::Current().GetFiles().Read(k_DefaultsFile);
    if (!file || file->empty())
        return;
    // A short file leaves the rest zero, a long one is cut. The names may come without a NUL, so
    // each gets one below.
    std::memcpy(&m_defaults, file->data(), std::min(file->size(), sizeof m_defaults));
    m_defaults.server[sizeof m_defaults.server - 1] = '\0';
    m_defaults.player[sizeof m_defaults.player - 1] = '\0';
    m_defaults.session[sizeof m_defaults.session - 1] = '\0';
}

NETFunc::~NETFunc()
{
    // The pump serves the session beside the main thread, so it stops before anything else is
    // touched. The queue is emptied last, since closing can still add messages.
    StopPump();
    const auto* bytes = reinterpret_cast<const u8*>(&m_defaults);
    plat::Current().GetFiles().Replace(k_DefaultsFile, { bytes, sizeof m_defaults });
    Close();
    WaitUntilIdle();
    g_NetMessageQueue.DeleteAll();
}
