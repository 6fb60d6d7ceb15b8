/*
 * Calls a function at a steady rhythm on a thread of its own, and lets the main thread sleep until
 * something arrives. Run holds m_mutex except while the pass works; Pause, Resume and the
 * destructor change the shared state under that lock and then signal m_change, or wait on it. Wait
 * and Wake share m_arrived in the same manner.
 */
#include "platform/thread_clock.h"

#include <algorithm>
#include <chrono>
#include <thread>

namespace plat {

using Steady = std::chrono::steady_clock;
using std::chrono::milliseconds;

class ThreadTicker : public Ticker
{
public:
    // At least 1 ms: with 0 the next pass would be due at once and Run would not sleep between
    // passes.
    ThreadTicker(u32 ms, std::function<void()> pass)
        : m_period(std::max(ms, 1u))
        , m_pass(std::move(pass))
        , m_thread([this] { Run(); })
    { }

    ~ThreadTicker() override
    {
        {
            std::lock_guard lock(m_mutex);
            m_ended = true;
        }
        m_change.notify_all();
        // Run needs the mutex to leave its loop, so the lock is given up before the join, which
        // also waits for a pass in progress.
        m_thread.join();
    }

    void Pause() override
    {
        std::unique_lock lock(m_mutex);
        m_pauses++;
        // A pass that pauses its own ticker cannot wait for its own end.
        if (std::this_thread::get_id() != m_thread.get_id())
            m_change.wait(lock, [this] { return !m_inPass; });
    }

    void Resume() override
    {
        {
            std::lock_guard lock(m_mutex);
            if (m_pauses == 0)
                return;
            m_pauses--;
        }
        m_change.notify_all();
    }

private:
    void Run()
    {
        std::unique_lock lock(m_mutex);
        Steady::time_point due = Steady::now() + m_period;
        while (!m_ended) {
            if (m_pauses > 0) {
                m_change.wait(lock);
                continue;
            }
            if (Steady::now() < due) {
                m_change.wait_until(lock, due);
                continue;
            }
            m_inPass = true;
            // Unlocked, so that the pass may itself call Pause or Resume; meanwhile m_inPass keeps
            // a Pause from another thread waiting.
            lock.unlock();
            m_pass();
            lock.lock();
            m_inPass = false;
            m_change.notify_all();

            // Keeps the rhythm, but makes up for no pass that was missed.
            due += m_period;
            // With a period of 10 and a pass due at 100, an end at 104 puts the next one at 110,
            // an end at 125 puts it at 135.
            if (const auto now = Steady::now(); due <= now)
                due = now + m_period;
        }
    }

    const milliseconds m_period;
    const std::function<void()> m_pass;
    std::mutex m_mutex;
    std::condition_variable m_change;
    u32 m_pauses = 0;
    bool m_inPass = false;
    bool m_ended = false;
    std::thread m_thread; // last: it uses all of the above
};

u32 ThreadClock::NowMs() const
{
    // Wraps around after about 49.7 days, and the epoch is arbitrary: only differences have a
    // meaning.
    return static_cast<u32>(std::chrono::duration_cast<milliseconds>(Steady::now().time_since_epoch()).count());
}

std::unique_ptr<Ticker> ThreadClock::Every(u32 ms, std::function<void()> pass)
{
    return std::make_unique<ThreadTicker>(ms, std::move(pass));
}

void ThreadClock::Wait(u32 ms)
{
    std::unique_lock lock(m_mutex);
    m_arrival.wait_for(lock, milliseconds(ms), [this] { return m_arrived; });
    // Cleared after a timeout too; several arrivals before one Wait count as one.
    m_arrived = false;
}

void ThreadClock::Wake()
{
    {
        std::lock_guard lock(m_mutex);
        m_arrived = true;
    }
    m_arrival.notify_one();
}

} // namespace plat
