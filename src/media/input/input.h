// What keyboard, sticks and mouse have in common, and what the UI root reads from the first two.
#pragma once

#include "core/base/object.h"
#include "media/input/input_events.h"

#include <array>
#include <string>
#include <vector>

class ozu_Input
{
public:
    static constexpr i32 k_NothingNew = 12;
    static constexpr i32 k_NotAcquired = 13;
    static constexpr i32 k_InputLost = 14;
    static constexpr i32 k_AcquireFailed = 15;
    static constexpr i32 k_OpenFailed = 63; // the machine has no such device
    static constexpr i32 k_ReadFailed = 67;
    static constexpr i32 k_NoDevice = 68;

    virtual ~ozu_Input() = default;

    virtual i32 Poll() { return result::k_Ok; } // 0: the record holds something new
    virtual i32 Acquire();
    virtual i32 Unacquire();
    bool IsAcquired() const { return m_acquired; } // a device that is lost meanwhile is taken back by itself

    // Keys, buttons and axes, in the device's order.
    const std::vector<std::string>& GetObjectNames() const { return m_objectNames; }

protected:
    void AddObjectName(std::string name) { m_objectNames.push_back(std::move(name)); }

    bool m_acquired = false;
    std::vector<std::string> m_objectNames;
};

class ozu_Keyboard : public ozu_Base, public virtual ozu_Input
{
public:
    const ozu_KeyEvent& GetKeyEvent() const { return m_event; }
    i32 GetState(u8 state[256]) const; // by scan code, 0x80 while held

protected:
    ozu_KeyEvent m_event;
    std::array<u8, 256> m_state {};
};

class ozu_Joystick : public ozu_Base, public virtual ozu_Input
{
public:
    const ozu_JoystickEvent& GetJoystickEvent() const { return m_event; }

protected:
    ozu_JoystickEvent m_event;
};
