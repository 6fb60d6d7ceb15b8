// A device of the machine behind an input object.
#pragma once

#include "media/input/input.h"

#include <memory>

class ozu_DirectInput : public virtual ozu_Input
{
public:
    i32 Acquire() override;
    i32 Unacquire() override;

    // Offsets are those of platform/keys.h. Null: the device has no such object.
    const char* GetObjectName(u32 offset) const;

protected:
    i32 Open(std::unique_ptr<plat::Device> device);

    // The next buffered change, or why there is none. A device that was lost is taken back.
    i32 Read(plat::Change* change);

    // Runs after each acquisition: nobody tells what was pressed or let go before it.
    virtual void TakeState() { }

    void CopyObjectName(char (&name)[260], u32 offset) const; // an object without a name changes nothing

    std::unique_ptr<plat::Device> m_device;
};
