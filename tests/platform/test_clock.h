/*
 * A clock for tests, where time moves only through Wait or a write to now, and no ticker is ever
 * handed out.
 */
#pragma once

#include "platform/platform.h"

#include <atomic>

// Stands still until a test turns it.
class TestClock final : public plat::Clock
{
public:
    explicit TestClock(plat::u32 start)
        : now(start)
    { }

    plat::u32 NowMs() const override { return now; }
    std::unique_ptr<plat::Ticker> Every(plat::u32, std::function<void()>) override { return nullptr; }
    void Wait(plat::u32 ms) override { now += ms; }

    std::atomic<plat::u32> now;
};
