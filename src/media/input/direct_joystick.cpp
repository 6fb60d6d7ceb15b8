/*
 * Reads joysticks by comparing their present state with the one last reported. A stick's Poll
 * empties its buffer, takes a snapshot and looks for a change in axes, hats and buttons, in that
 * order; the first kind that has one fills in the object and its name. The collection owns the
 * sticks, polls them in rotation and copies a reported event into its own. Numbers of sticks start
 * at 1, so that 0 can mean none.
 */
#include "media/input/direct_joystick.h"

#include "core/base/text.h"
#include "platform/keys.h"

#include <algorithm>

// ---- one stick ----------------------------------------------------------------------------------------------------

ozu_JoystickDevice::ozu_JoystickDevice(std::unique_ptr<plat::Device> device, u32 index, i32 axisMaximum)
    : m_axisMaximum(axisMaximum)
{
    Open(std::move(device));
    Acquire();
    m_event = ReadState(); // a throttle that rests at its end has not been moved
    // Set after the assignment above, which replaces the whole event.
    m_event.joystick = index;
}

const char* ozu_JoystickDevice::GetPovName() const
{
    const char* name = "";
    // If several hats have names, the last one wins.
    for (u32 hat = 0; hat < plat::k_nStickHats; ++hat) {
        if (const char* found = GetObjectName(plat::k_StickHats + 4 * hat))
            name = found;
    }
    return name;
}

ozu_JoystickEvent ozu_JoystickDevice::ReadState() const
{
    ozu_JoystickEvent state;
    // Axes and hats lie 4 offsets apart, buttons 1 apart.
    for (u32 axis = 0; axis < plat::k_nStickAxes; ++axis)
        state.axes[axis] = m_device->Value(plat::k_StickAxes + 4 * axis);
    for (u32 hat = 0; hat < plat::k_nStickHats; ++hat)
        state.pov[hat] = static_cast<u32>(m_device->Value(plat::k_StickHats + 4 * hat));
    for (u32 button = 0; button < plat::k_nStickButtons; ++button)
        state.buttons[button] = static_cast<u8>(m_device->Value(plat::k_StickButtons + button) & plat::k_Pressed);
    return state;
}

i32 ozu_JoystickDevice::Poll()
{
    m_event.time = plat::NowMs();
    m_event.changed = 0;

    // The buffered changes only tell whether the stick is still there.
    plat::Change change;
    i32 result = result::k_Ok;
    // Runs until the buffer is empty. Another result ends the poll with the old state kept, so
    // what moved while the stick was lost is still found by a later poll.
    while (result == result::k_Ok)
        result = Read(&change);
    if (result != k_NothingNew)
        return result;

    const ozu_JoystickEvent now = ReadState();
    // The old state stays as it is, so slow movement adds up: with a threshold of 250, two moves
    // of 200 in the same direction are reported at the second.
    if (!FindChange(now))
        return k_NothingNew;
    // Copied part by part, because m_event already holds the time, the number of the stick and the
    // object just found, which the snapshot lacks.
    std::ranges::copy(now.axes, m_event.axes);
    std::ranges::copy(now.pov, m_event.pov);
    std::ranges::copy(now.buttons, m_event.buttons);
    m_event.changed = 1;
    return result::k_Ok;
}

bool ozu_JoystickDevice::FindChange(const ozu_JoystickEvent& now)
{
    return FindAxis(now) || FindHat(now) || FindButton(now);
}

bool ozu_JoystickDevice::FindAxis(const ozu_JoystickEvent& now)
{
    bool found = false;
    for (u32 axis = 0; axis < plat::k_nStickAxes; ++axis) {
        // With a maximum of 1000, axes 0 to 2 must move by more than 250 and the others by more
        // than 500.
        const i32 threshold = m_axisMaximum / (axis < 3 ? 4 : 2); // rotations and sliders are less steady
        if (std::abs(now.axes[axis] - m_event.axes[axis]) > threshold) {
            SetObject(axis, plat::k_StickAxes + 4 * axis);
            found = true;
        }
    }
    return found; // the last one is reported
}

bool ozu_JoystickDevice::FindHat(const ozu_JoystickEvent& now)
{
    // A stick that tells the four directions by four hats names each. Else all go by the name of the only one.
    static constexpr struct
    {
        // Angles are in hundredths of a degree. Objects are numbered 0, 180, 270, 90 degrees, but
        // hats go round in steps of 90, hence the two columns: 9000 is object 3 and hat 1.
        u32 angle, object, hat;
    } k_Directions[] = { { 0, 0, 0 }, { 18000, 1, 2 }, { 27000, 2, 3 }, { 9000, 3, 1 } };

    // Stops at the first hat that differs. Its angle alone picks the direction, not its place
    // among the hats.
    const auto [moved, before] = std::ranges::mismatch(now.pov, m_event.pov);
    if (moved == std::end(now.pov))
        return false;
    // Let go or held between two directions, it stays with the last one.
    for (const auto& direction : k_Directions) {
        const u32 offset = plat::k_StickHats + 4 * direction.hat;
        if (direction.angle == *moved)
            SetObject(ozu_JoystickEvent::k_FirstHatObject + direction.object,
                GetObjectName(offset) != nullptr ? offset : plat::k_StickHats);
    }
    return true;
}

bool ozu_JoystickDevice::FindButton(const ozu_JoystickEvent& now)
{
    // A press and a release both count. If several buttons differ, the one with the lowest number
    // is reported.
    const auto [pressed, before] = std::ranges::mismatch(now.buttons, m_event.buttons);
    if (pressed == std::end(now.buttons))
        return false;
    const u32 button = static_cast<u32>(pressed - now.buttons);
    SetObject(ozu_JoystickEvent::k_FirstButtonObject + button, plat::k_StickButtons + button);
    return true;
}

void ozu_JoystickDevice::SetObject(u32 object, u32 offset)
{
    // If the device has no name for the offset, the name of the previous object stays beside the
    // new number.
    m_event.object = object;
    CopyObjectName(m_event.name, offset);
}

// ---- all of them --------------------------------------------------------------------------------------------------

ozu_DirectJoystick::ozu_DirectJoystick(i32* result, i32 axisMinimum, i32 axisMaximum)
{
    for (std::unique_ptr<plat::Device>& device : plat::Current().GetInput().Sticks(axisMinimum, axisMaximum)) {
        if (HasProduct(device->Product()))
            continue;
        // Fetched before the move below, which empties the pointer. The device itself stays where
        // it is, so the list can still be used afterwards.
        const std::vector<plat::Object>& objects = device->Objects();
        // The count is taken before the push, so the first stick gets number 1 and FindObject(1)
        // finds it at place 0.
        m_devices.push_back(std::make_unique<ozu_JoystickDevice>(std::move(device), GetCount() + 1, axisMaximum));
        AddObjectNames(*m_devices.back(), objects);
    }
    // The sticks have already acquired themselves in their constructors.
    m_acquired = true;
    *result = m_devices.empty() ? k_OpenFailed : result::k_Ok;
}

bool ozu_DirectJoystick::HasProduct(const std::string& name) const
{
    return std::ranges::any_of(
        m_devices, [&](const auto& stick) { return EqualsNoCase(stick->GetProductName(), name); });
}

void ozu_DirectJoystick::AddObjectNames(const ozu_JoystickDevice& stick, const std::vector<plat::Object>& objects)
{
    AddObjectName("PLACEHOLDER" + std::to_string(stick.GetIndex()));
    for (const plat::Object& object : objects)
        AddObjectName(object.kind == plat::Object::Kind::Hat ? "KX3_POV" : object.name);
}

ozu_JoystickDevice* ozu_DirectJoystick::FindObject(u32 index) const
{
    // Zero must be ruled out first, since index - 1 would wrap around.
    return index != 0 && index <= GetCount() ? m_devices[index - 1].get() : nullptr;
}

i32 ozu_DirectJoystick::Poll()
{
    if (m_devices.empty())
        return k_NoDevice;

    // Goes round from 1 to the count: with three sticks 0, 1, 2, 3 become 1, 2, 3, 1.
    m_current = m_current % GetCount() + 1;
    ozu_JoystickDevice& stick = *FindObject(m_current);
    const i32 result = stick.Poll();
    const ozu_JoystickEvent& event = stick.GetEvent();
    if (result == result::k_Ok) {
        m_event = event;
    } else {
        // Without a reported change, the object, its name and the positions remain those of the
        // last event, which may have come from another stick.
        m_event.changed = event.changed;
        m_event.time = event.time;
        m_event.joystick = event.joystick;
    }
    return result;
}

i32 ozu_DirectJoystick::Acquire()
{
    ozu_Joystick::Acquire();
    i32 result = result::k_Failed;
    for (const auto& stick : m_devices) {
        // Goes on through the whole list after a success or a failure. One acquired stick is
        // enough for k_Ok; otherwise the last failure is returned.
        if (const i32 one = stick->Acquire(); result != result::k_Ok)
            result = one;
    }
    return result;
}

i32 ozu_DirectJoystick::Unacquire()
{
    ozu_Joystick::Unacquire();
    for (const auto& stick : m_devices)
        stick->Unacquire();
    return m_devices.empty() ? result::k_Failed : result::k_Ok;
}
