/*
 * Keeps a fixed table of the living listeners in the order they were built, and hands each
 * broadcast message along it. Building a listener enters it and destroying it takes it out.
 */
#include "net/listener.h"

#include "core/base/run_reset.h"

#include <algorithm>
#include <array>

static std::array<NetListener*, NetListener::k_MostListeners> g_NetListeners;
static std::size_t g_NetListenerCount = 0;

static const RunReset k_Reset { [] { g_NetListenerCount = 0; } };

NetListener::NetListener()
{
    if (g_NetListenerCount < k_MostListeners)
        g_NetListeners[g_NetListenerCount++] = this;
}

NetListener::~NetListener()
{
    const auto end = g_NetListeners.begin() + g_NetListenerCount;
    // Closes the gap and keeps the order of the rest. A listener that found the table full is not
    // in it, and the count stays.
    g_NetListenerCount = std::remove(g_NetListeners.begin(), end, this) - g_NetListeners.begin();
}

bool NetListener::BroadcastAll(const NetMessage& message)
{
    bool isHandled = false;
    // The count is read anew each round, so a listener built during the broadcast still hears this
    // message.
    for (std::size_t i = 0; i < g_NetListenerCount; ++i) // listeners come and go meanwhile
        isHandled |= g_NetListeners[i]->OnNetMessage(message);
    return isHandled;
}
