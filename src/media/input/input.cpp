/*
 * Records whether input is wanted and hands out copies of the key table.
 */
#include "media/input/input.h"

#include <algorithm>

i32 ozu_Input::Acquire()
{
    m_acquired = true;
    return result::k_Ok;
}

i32 ozu_Input::Unacquire()
{
    m_acquired = false;
    return result::k_Ok;
}

i32 ozu_Keyboard::GetState(u8 state[256]) const
{
    if (state == nullptr)
        return result::k_Missing;
    // The caller's array must have room for the whole table.
    std::ranges::copy(m_state, state);
    return result::k_Ok;
}
