#pragma once

#include "platform/platform.h"

// A deadline by the machine's clock. One that was never set has expired.
class NetTimer
{
public:
    plat::u32 Set(plat::u32 ms) // returns the deadline
    {
        m_start = plat::NowMs();
        m_wait = ms;
        return m_start + m_wait;
    }
    bool Expired() const { return m_wait == 0 || plat::NowMs() - m_start >= m_wait; } // the clock may have wrapped

private:
    plat::u32 m_start = 0, m_wait = 0;
};
