#pragma once

#include "media/input/direct_input.h"

// One stick as it is plugged in.
class ozu_JoystickDevice : public ozu_DirectInput
{
public:
    ozu_JoystickDevice(std::unique_ptr<plat::Device> device, u32 index, i32 axisMaximum);

    u32 GetIndex() const { return m_event.joystick; } // counted from 1
    const std::string& GetProductName() const { return m_device->Product(); }
    const char* GetPovName() const; // empty without a hat
    const ozu_JoystickEvent& GetEvent() const { return m_event; }

    // Reports the first change since the last one that was reported: axes before hats before buttons. What else has
    // changed by then is taken over without a word.
    i32 Poll() override;

private:
    ozu_JoystickEvent ReadState() const;
    bool FindChange(const ozu_JoystickEvent& now);
    bool FindAxis(const ozu_JoystickEvent& now);
    bool FindHat(const ozu_JoystickEvent& now);
    bool FindButton(const ozu_JoystickEvent& now);
    void SetObject(u32 object, u32 offset);

    const i32 m_axisMaximum;
    ozu_JoystickEvent m_event; // its axes, hats and buttons are those of the last reported change
};

// All sticks of the machine, read in turn, one with each poll. Two of the same product count as one.
class ozu_DirectJoystick : public ozu_Joystick
{
public:
    // Reports ozu_Input::k_OpenFailed when there is no stick. The names of the objects begin anew with "PLACEHOLDER1",
    // "PLACEHOLDER2" for each stick, and every hat goes by the name "KX3_POV".
    ozu_DirectJoystick(i32* result, i32 axisMinimum, i32 axisMaximum);

    u32 GetCount() const { return static_cast<u32>(m_devices.size()); }
    ozu_JoystickDevice* FindObject(u32 index) const; // counted from 1; null: there are fewer

    i32 Poll() override;
    i32 Acquire() override;
    i32 Unacquire() override;

private:
    bool HasProduct(const std::string& name) const;
    void AddObjectNames(const ozu_JoystickDevice& stick, const std::vector<plat::Object>& objects);

    std::vector<std::unique_ptr<ozu_JoystickDevice>> m_devices;
    u32 m_current = 0; // the one that the last poll read
};
