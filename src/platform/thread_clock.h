// The clock of a machine that runs in real time.
#pragma once

#include "platform/platform.h"

#include <condition_variable>
#include <mutex>

namespace plat {

// Every ticker has a thread of its own.
class ThreadClock : public Clock
{
public:
    u32 NowMs() const override;
    std::unique_ptr<Ticker> Every(u32 ms, std::function<void()> pass) override;
    void Wait(u32 ms) override;

    // Something for the main thread has arrived: ends the Wait that runs, or else the next one. From any thread.
    void Wake();

private:
    std::mutex m_mutex;
    std::condition_variable m_arrival;
    bool m_arrived = false;
};

} // namespace plat
