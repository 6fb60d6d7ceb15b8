/*
 * Wraps one platform device: Open takes it over and lists its object names, Acquire claims it, and
 * Read hands out its buffered changes one by one. When Read finds the device gone, it acquires it
 * again, and TakeState lets the derived class catch up with what it missed.
 */
#include "media/input/direct_input.h"

#include <algorithm>
#include <cstdio>

i32 ozu_DirectInput::Open(std::unique_ptr<plat::Device> device)
{
    if (device == nullptr)
        return k_OpenFailed;
    m_device = std::move(device);
    for (const plat::Object& object : m_device->Objects())
        AddObjectName(object.name);
    return result::k_Ok;
}

i32 ozu_DirectInput::Acquire()
{
    if (m_device == nullptr)
        return result::k_Failed;
    // Set before the attempt, so that after a failure Read still knows the device is wanted and
    // tries again.
    m_acquired = true;
    if (!m_device->Acquire())
        return k_AcquireFailed;
    TakeState();
    return result::k_Ok;
}

i32 ozu_DirectInput::Unacquire()
{
    m_acquired = false;
    if (m_device == nullptr)
        return result::k_Failed;
    m_device->Unacquire();
    return result::k_Ok;
}

i32 ozu_DirectInput::Read(plat::Change* change)
{
    if (m_device == nullptr)
        return k_NoDevice;
    switch (m_device->Next(*change)) {
    case plat::Read::Ok: return result::k_Ok;
    case plat::Read::Empty: return k_NothingNew;
    // A lost device is reported as lost even when it was taken back at once. One that is not
    // acquired is claimed again only if Unacquire was not called since.
    case plat::Read::Lost: Acquire(); return k_InputLost;
    case plat::Read::NotAcquired: return m_acquired && Acquire() == result::k_Ok ? k_InputLost : k_NotAcquired;
    case plat::Read::Failed: break;
    }
    return k_ReadFailed;
}

const char* ozu_DirectInput::GetObjectName(u32 offset) const
{
    if (m_device == nullptr)
        return nullptr;
    const auto& objects = m_device->Objects();
    const auto found = std::ranges::find(objects, offset, &plat::Object::offset);
    return found != objects.end() ? found->name.c_str() : nullptr;
}

void ozu_DirectInput::CopyObjectName(char (&name)[260], u32 offset) const
{
    // A longer name is cut to 259 characters and still ends in a zero.
    if (const char* found = GetObjectName(offset))
        std::snprintf(name, sizeof name, "%s", found);
}
