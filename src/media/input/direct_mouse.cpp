/*
 * Applies buffered mouse changes to a pointer state guarded by a lock. Poll drains the buffer up
 * to a button change or the limit, Apply adds one change to the state, and TakeState reads the
 * buttons anew after an acquisition.
 */
#include "media/input/direct_mouse.h"

#include "media/devices.h"
#include "platform/keys.h"

#include <algorithm>

static constexpr i32 k_MostChanges = 200; // in one poll: a long movement must not hold the ticker

ozu_DirectMouse::ozu_DirectMouse(i32* result, const char* block, bool exclusive)
    : ozu_Mouse(result, block)
{
    if (*result == result::k_Ok)
        *result = Open(plat::Current().GetInput().Mouse(g_Devices.window, exclusive));
}

ozu_DirectMouse::~ozu_DirectMouse()
{
    StopThread(); // while there is a device to poll
}

i32 ozu_DirectMouse::Poll()
{
    if (m_device == nullptr)
        return k_NoDevice;

    {
        // Held just for the time stamp: Read may acquire the device and so reach TakeState, which
        // takes the same lock.
        const std::scoped_lock lock(m_lock);
        m_state.time = plat::NowMs();
    }
    for (i32 left = k_MostChanges; left != 0; --left) {
        plat::Change change;
        // Once the buffer is empty this returns k_NothingNew, even if movements were applied
        // before, so the result does not tell whether the pointer moved.
        if (const i32 result = Read(&change); result != result::k_Ok)
            return result;
        if (Apply(change))
            break;
    }
    return result::k_Ok;
}

// Whether it was a button.
bool ozu_DirectMouse::Apply(const plat::Change& change)
{
    const std::scoped_lock lock(m_lock);
    CopyObjectName(m_state.name, change.offset);
    switch (change.offset) {
    case plat::k_MouseX:
        // Kept on the screen: at a width of 640, 630 + 20 becomes 639.
        m_state.x = std::clamp(m_state.x + change.value, 0, g_Devices.width - 1);
        m_state.lastInput = 0;
        return false;
    case plat::k_MouseY:
        m_state.y = std::clamp(m_state.y + change.value, 0, g_Devices.height - 1);
        m_state.lastInput = 1;
        return false;
    case plat::k_MouseWheel:
        m_state.wheel += change.value;
        m_state.lastInput = 2;
        return false;
    default: break;
    }

    // Unsigned, so an offset below the buttons wraps to a large number and the one test below
    // refuses it too.
    const u32 button = change.offset - plat::k_MouseButtons;
    if (button >= plat::k_nMouseButtons)
        return false;
    (button % 2 == 0 ? m_state.leftButton : m_state.rightButton) = static_cast<u32>(change.value & plat::k_Pressed);
    m_state.lastInput = 3 + static_cast<i32>(button);
    return true;
}

void ozu_DirectMouse::TakeState()
{
    const auto value = [this](u32 button) {
        return static_cast<u32>(m_device->Value(plat::k_MouseButtons + button) & plat::k_Pressed);
    };
    const std::scoped_lock lock(m_lock);
    // Either button of a pair keeps it down.
    m_state.leftButton = value(0) | value(2);
    m_state.rightButton = value(1) | value(3);
    m_interrupted = true;
}
