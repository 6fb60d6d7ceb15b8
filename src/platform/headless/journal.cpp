/*
 * Collects trace lines, each led by the journal's time, and faults, which are kept even when no
 * trace is.
 */
#include "platform/headless/journal.h"

#include <cstdarg>
#include <cstdio>

namespace plat {

void Journal::Note(const char* format, ...)
{
    if (!m_keepsTrace)
        return;

    // Longer lines are cut to 511 characters. The time takes at most 11 of them, so room for the
    // text is always left.
    char line[512];
    const int start = std::snprintf(line, sizeof line, "%u ", m_time);
    va_list values;
    va_start(values, format);
    std::vsnprintf(line + start, sizeof line - static_cast<std::size_t>(start), format, values);
    va_end(values);

    std::lock_guard lock(m_mutex);
    m_trace.emplace_back(line);
}

std::vector<std::string> Journal::GetTrace() const
{
    std::lock_guard lock(m_mutex);
    return m_trace;
}

void Journal::CheckNoScreenLock(const char* call)
{
    // The count is per thread: a lock held by another thread is no fault of this one.
    if (s_screenLocks == 0)
        return;
    std::lock_guard lock(m_mutex);
    m_faults.push_back(std::string(call) + " while the screen was locked");
}

std::vector<std::string> Journal::GetFaults() const
{
    std::lock_guard lock(m_mutex);
    return m_faults;
}

} // namespace plat
