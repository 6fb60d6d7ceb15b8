// A keyboard, a mouse or a stick, and the devices through which the program reads it.
#pragma once

#include <array>
#include <mutex>

#include "platform/platform.h"

namespace plat {

class BufferedDevice;

class Hardware : public std::enable_shared_from_this<Hardware>
{
public:
    enum class Kind { Keyboard, Mouse, Stick };

    Hardware(Kind kind, std::string product, std::vector<Object> objects);

    // Window 0: whichever has the foreground. Min and max are those of a stick's axes.
    std::unique_ptr<Device> Open(WindowId window, i32 min = -1000, i32 max = 1000);

    // What happens to it. Offsets as in platform/keys.h, axes of sticks from -1000 to 1000. True: a device has
    // something to tell that had nothing before.
    bool SetValue(u32 offset, i32 value, u32 time);
    bool MovePointer(Point pointer, u32 time); // devices tell how far it went since they last told
    bool TurnWheel(i32 notches, u32 time);
    void PullOut();

    // Keyboard and mouse belong to this window, or to another program. 0: whichever comes first, as at the start.
    void SetForeground(std::optional<WindowId> window);

    // Where the program believes the pointer to be, because it asked or put it there: no device tells of that.
    Point AskPointer();
    void PutPointer(Point pointer);

    bool IsAttached() const; // not pulled out
    bool IsInUse() const;    // a device is acquired

private:
    friend class BufferedDevice;

    const Kind m_kind;
    const std::string m_product;
    const std::vector<Object> m_objects;

    mutable std::mutex m_mutex; // of all that follows, and of the devices' own state
    std::array<i32, 256> m_values {};
    std::vector<BufferedDevice*> m_devices;
    std::optional<WindowId> m_foreground = 0;
    bool m_attached = true;
    Point m_pointer;
    Point m_knownPointer; // to the program
    u32 m_pointerTime = 0;
};

} // namespace plat
