/*
 * Runs the threaded clock against real time: tickers that count their passes, pauses that must
 * hold them still, and waits that Wake cuts short. Each test gets a fresh clock and counter from
 * the fixture. WaitForPasses polls without a limit, so a ticker that never runs hangs the test
 * instead of failing it.
 */
#include "platform/thread_clock.h"

#include <gtest/gtest.h>

#include <atomic>
#include <thread>

using std::chrono::milliseconds;
using Steady = std::chrono::steady_clock;

class ClockThreadsTest : public testing::Test
{
protected:
    void WaitForPasses(int count)
    {
        while (m_passes < count)
            std::this_thread::sleep_for(milliseconds(1));
    }

    plat::ThreadClock m_clock;
    std::atomic<int> m_passes = 0;
};

TEST_F(ClockThreadsTest, APausedTickerRestsUntilTheLastResume)
{
    int touchedByBoth = 0; // unguarded on purpose: Pause alone must keep the threads apart
    const auto ticker = m_clock.Every(1, [&] {
        touchedByBoth++;
        m_passes++;
    });
    WaitForPasses(3);

    // Pauses add up: with two outstanding, the first Resume must leave the ticker resting, so only
    // the increment made here may show.
    ticker->Pause();
    ticker->Pause();
    const int before = touchedByBoth++;
    ticker->Resume();
    std::this_thread::sleep_for(milliseconds(10));
    EXPECT_EQ(touchedByBoth, before + 1);
    ticker->Resume();
    ticker->Resume(); // one too many must not count against the next pause
    WaitForPasses(m_passes + 2);
    // Had the surplus Resume been kept as credit, this Pause would merely use it up and the passes
    // would go on.
    ticker->Pause();
    const int now = m_passes;
    std::this_thread::sleep_for(milliseconds(10));
    EXPECT_EQ(m_passes, now);
}

TEST_F(ClockThreadsTest, APassMayPauseItsOwnTicker)
{
    std::unique_ptr<plat::Ticker> ticker;
    std::atomic<bool> ready = false;
    ticker = m_clock.Every(1, [&] {
        // The first pass may come before Every has returned and ticker is assigned.
        while (!ready)
            std::this_thread::yield();
        // Called from inside the pass, Pause must not wait for that pass to end, or it would wait
        // for itself.
        ticker->Pause();
        m_passes++;
    });
    ready = true;
    WaitForPasses(1);
    std::this_thread::sleep_for(milliseconds(10));
    EXPECT_EQ(m_passes, 1);
    ticker->Resume();
    WaitForPasses(2);
}

TEST_F(ClockThreadsTest, ATickerEndsAtOnceWhateverItsPeriod)
{
    const auto start = Steady::now();
    m_clock.Every(60'000, [] {}).reset();
    const auto paused = m_clock.Every(60'000, [] {});
    paused->Pause();
    EXPECT_LT(Steady::now() - start, milliseconds(5000));
}

TEST_F(ClockThreadsTest, AnArrivalEndsTheWaitItMeetsOrTheNextOne)
{
    const auto start = Steady::now();
    m_clock.Wake();
    m_clock.Wait(60'000);
    std::thread other([&] {
        std::this_thread::sleep_for(milliseconds(5));
        m_clock.Wake();
    });
    m_clock.Wait(60'000);
    other.join();
    EXPECT_LT(Steady::now() - start, milliseconds(5000));

    const plat::u32 before = m_clock.NowMs();
    m_clock.Wait(20);
    // In whole milliseconds a wait of 20 can show as 19.
    EXPECT_GE(m_clock.NowMs() - before, 19u);
}
