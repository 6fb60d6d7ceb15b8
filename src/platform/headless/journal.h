// What happens on a headless machine, and what a program does there that would hang or tear on a real one.
#pragma once

#include "platform/platform.h"

#include <mutex>

namespace plat {

class Journal
{
public:
    explicit Journal(bool keepsTrace)
        : m_keepsTrace(keepsTrace)
    { }

    void SetTime(u32 sinceStart) { m_time = sinceStart; }

    // One line of the trace, which two equal runs repeat to the last line.
    [[gnu::format(printf, 2, 3)]] void Note(const char* format, ...);
    std::vector<std::string> GetTrace() const;

    // The screen's lock comes last: whoever holds it and calls on what another thread may hold would wait for ever.
    void CountScreenLocks(int change) { s_screenLocks += change; }
    void CheckNoScreenLock(const char* call);
    std::vector<std::string> GetFaults() const;

private:
    const bool m_keepsTrace;
    u32 m_time = 0;
    mutable std::mutex m_mutex; // of the lists
    std::vector<std::string> m_trace;
    std::vector<std::string> m_faults;

    static inline thread_local int s_screenLocks = 0;
};

} // namespace plat
