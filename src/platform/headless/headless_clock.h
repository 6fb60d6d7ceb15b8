// Time that moves only while the program waits.
#pragma once

#include "platform/headless/journal.h"
#include "platform/thread_clock.h"

#include <algorithm>
#include <atomic>

namespace plat {

class HeadlessClock : public Clock
{
public:
    // In real time every ticker has its thread; what After and OnWait name still runs inside Wait.
    HeadlessClock(Journal& journal, bool realTime);
    ~HeadlessClock() override;

    u32 NowMs() const override;
    std::unique_ptr<Ticker> Every(u32 ms, std::function<void()> pass) override;

    // Passes, actions and the script run here, on the calling thread, in the order in which they are due. Each Wait
    // takes at least a millisecond, so that a loop that is woken every time still gets on.
    void Wait(u32 ms) override;

    // The same for somebody who waits inside a pass: no script, and the program's own Wait still gets its wake-up.
    void Pass(u32 ms) { WaitTurned(m_now + std::max(ms, 1u)); }

    void Wake(); // ends the Wait that runs, or else the next one; from any thread

    void After(u32 ms, std::function<void()> action);
    void OnWait(std::function<void()> script) { m_script = std::move(script); } // runs at the start of every Wait

private:
    class TurnedTicker;
    struct Passes;
    struct Action
    {
        u64 due;
        std::function<void()> run;
    };

    void WaitTurned(u64 until);
    void WaitReal(u64 until);
    bool RunNext(u64 until);
    u64 Now() const;

    Journal& m_journal;
    const bool m_realTime;
    ThreadClock m_threads; // real time only
    u64 m_now;             // turned time only
    std::atomic<bool> m_arrived = false;
    std::function<void()> m_script;
    std::vector<Action> m_actions; // by due time
    std::vector<std::shared_ptr<Passes>> m_tickers;
};

} // namespace plat
