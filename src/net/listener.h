// Hears every message that the multiplayer windows broadcast, for as long as it lives. Main thread only.
#pragma once

#include "net/message.h"

class NetListener
{
public:
    static constexpr std::size_t k_MostListeners = 128; // the next one is built, but hears nothing

    NetListener();
    virtual ~NetListener();
    NetListener(const NetListener&) = delete;
    NetListener& operator=(const NetListener&) = delete;

    virtual bool OnNetMessage(const NetMessage& message) = 0; // true: it was for this one

    // To all, in the order in which they were built, whatever each answers. True: somebody took it.
    static bool BroadcastAll(const NetMessage& message);
};
