#pragma once

#include "net/transport.h"

#include "platform/platform.h"

#include <atomic>

// Makes a connection beside the main thread, which may take seconds.
class NetConnector
{
public:
    explicit NetConnector(const NetTransport& transport);
    ~NetConnector(); // waits for the end

    bool IsDone() const { return m_isDone; }
    veln::dp_s* TakeHandle() { return std::exchange(m_handle, nullptr); } // when it is done; null: it failed

private:
    void Connect();

    const NetTransport m_transport;
    veln::dp_s* m_handle = nullptr;
    std::atomic<bool> m_isDone = false;
    std::unique_ptr<plat::Ticker> m_ticker;
};
