/*
 * Takes buffered key changes one at a time and keeps a table of held keys in step with them. After
 * an acquisition the table is read afresh from the device.
 */
#include "media/input/direct_keyboard.h"

#include "media/devices.h"
#include "platform/keys.h"

ozu_DirectKeyboard::ozu_DirectKeyboard(i32* result)
{
    *result = Open(plat::Current().GetInput().Keyboard(g_Devices.window));
    // A failure here is not reported in the result; a later Read may still acquire the keyboard.
    if (*result == result::k_Ok)
        Acquire();
}

i32 ozu_DirectKeyboard::Poll()
{
    if (m_device == nullptr)
        return k_NoDevice;

    m_event.time = plat::NowMs();
    plat::Change change;
    if (const i32 result = Read(&change); result != result::k_Ok)
        return result;

    // The mask keeps the index into the key table within 0 to 255.
    m_event.scanCode = change.offset & 0xFF;
    m_event.down = static_cast<u32>(change.value & plat::k_Pressed);
    m_state[m_event.scanCode] = static_cast<u8>(m_event.down);
    CopyObjectName(m_event.name, change.offset);
    return result::k_Ok;
}

void ozu_DirectKeyboard::TakeState()
{
    for (u32 key = 0; key < m_state.size(); ++key)
        m_state[key] = static_cast<u8>(m_device->Value(key) & plat::k_Pressed);
    // The focus control still holds the key that the last event was about.
    m_event.down &= m_state[m_event.scanCode];
}
