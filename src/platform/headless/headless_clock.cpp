/*
 * Gives the program a clock, tickers and delayed actions, in turned or in real time. In turned
 * time nothing runs by itself: Wait picks the pass or action that is due next, sets the time
 * forward to it and runs it on the calling thread, until the wait is over. In real time
 * ThreadClock runs the tickers, and Wait runs only the script and the actions. A call to Wake cuts
 * the wait short in both.
 */
#include "platform/headless/headless_clock.h"

#include <algorithm>

namespace plat {

// A minute before the counter wraps, as it does on a real machine sooner or later.
static constexpr u64 k_Start = 0xFFFF'FFFF - 60'000;

// Shared by the clock and the ticker. A destroyed ticker only sets ended, and RunNext drops the
// entry later, so a pass may destroy its own ticker while it runs.
struct HeadlessClock::Passes
{
    u64 period;
    u64 due;
    std::function<void()> pass;
    u32 pauses = 0;
    bool inPass = false;
    bool ended = false;
};

class HeadlessClock::TurnedTicker : public Ticker
{
public:
    TurnedTicker(Journal& journal, std::shared_ptr<Passes> passes)
        : m_journal(journal)
        , m_passes(std::move(passes))
    { }
    ~TurnedTicker() override { m_passes->ended = true; }

    void Pause() override
    {
        // Pauses are counted, and only the first of a nested row is checked.
        if (m_passes->pauses++ == 0)
            m_journal.CheckNoScreenLock("A ticker was paused");
    }
    void Resume() override
    {
        if (m_passes->pauses > 0)
            m_passes->pauses--;
    }

private:
    Journal& m_journal;
    const std::shared_ptr<Passes> m_passes;
};

HeadlessClock::HeadlessClock(Journal& journal, bool realTime)
    : m_journal(journal)
    , m_realTime(realTime)
    , m_now(k_Start)
{ }

HeadlessClock::~HeadlessClock() = default;

u64 HeadlessClock::Now() const
{
    return m_realTime ? m_threads.NowMs() : m_now;
}

u32 HeadlessClock::NowMs() const
{
    return static_cast<u32>(Now());
}

std::unique_ptr<Ticker> HeadlessClock::Every(u32 ms, std::function<void()> pass)
{
    if (m_realTime)
        return m_threads.Every(ms, std::move(pass));

    // With a period of 0 the pass would be due again at once, and time would never move on.
    const u64 period = std::max(ms, 1u);
    auto passes = std::make_shared<Passes>(Passes { period, m_now + period, std::move(pass) });
    m_tickers.push_back(passes);
    return std::make_unique<TurnedTicker>(m_journal, std::move(passes));
}

void HeadlessClock::After(u32 ms, std::function<void()> action)
{
    const u64 due = Now() + std::max(ms, 1u);
    // upper_bound puts an action behind those due at the same time, so they run in the order in
    // which they were added.
    const auto place = std::ranges::upper_bound(m_actions, due, {}, &Action::due);
    m_actions.insert(place, { due, std::move(action) });
}

void HeadlessClock::Wake()
{
    m_arrived = true;
    if (m_realTime)
        m_threads.Wake();
}

void HeadlessClock::Wait(u32 ms)
{
    m_journal.CheckNoScreenLock("The program waited");
    if (m_script)
        m_script();
    const u64 until = Now() + std::max(ms, 1u);
    m_realTime ? WaitReal(until) : WaitTurned(until);
    // Cleared at the end, not at the start, so a Wake that came before this Wait has ended it too.
    m_arrived = false;
}

void HeadlessClock::WaitTurned(u64 until)
{
    const u64 soonest = m_now + 1;
    do {
        // Looked at again after each run. If an action at 120 wakes a wait from 100 to 150, the
        // end becomes 120, and whatever else is due at 120 still runs.
        if (m_arrived)
            until = std::min(until, std::max(m_now, soonest));
    } while (RunNext(until));
    m_now = std::max(m_now, until); // a pass may itself have waited
    m_journal.SetTime(static_cast<u32>(m_now - k_Start));
}

// Runs the pass or action that is due first, if that is no later than given.
bool HeadlessClock::RunNext(u64 until)
{
    std::erase_if(m_tickers, [](const auto& passes) { return passes->ended; });
    std::shared_ptr<Passes> next;
    for (const auto& passes : m_tickers)
        if (passes->pauses == 0 && !passes->inPass && (!next || passes->due < next->due))
            next = passes;

    // On a tie the action goes before the pass.
    const bool actionFirst = !m_actions.empty() && (!next || m_actions.front().due <= next->due);
    if (!actionFirst && !next)
        return false;
    const u64 due = actionFirst ? m_actions.front().due : next->due;
    if (due > until)
        return false;
    m_now = std::max(m_now, due);
    m_journal.SetTime(static_cast<u32>(m_now - k_Start));

    if (actionFirst) {
        // Taken off the list before it runs, because it may call After and change m_actions.
        const auto run = std::move(m_actions.front().run);
        m_actions.erase(m_actions.begin());
        run();
        return true;
    }
    // Set before the pass runs, as the pass may wait and get back in here. Missed turns are
    // dropped: with a period of 10, due at 20 and run at 45, the next is at 55, not 30.
    next->due += next->period;
    if (next->due <= m_now)
        next->due = m_now + next->period;
    // Keeps a pass that waits from being started again inside itself.
    next->inPass = true;
    next->pass();
    next->inPass = false;
    return true;
}

void HeadlessClock::WaitReal(u64 until)
{
    while (!m_arrived) {
        const u64 now = Now();
        if (!m_actions.empty() && m_actions.front().due <= now) {
            const auto run = std::move(m_actions.front().run);
            m_actions.erase(m_actions.begin());
            run();
            continue;
        }
        if (now >= until)
            return;
        // Both times lie after now at this point, so the difference below cannot wrap.
        const u64 next = m_actions.empty() ? until : std::min(until, m_actions.front().due);
        m_threads.Wait(static_cast<u32>(next - now));
    }
}

} // namespace plat
