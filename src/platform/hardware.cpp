/*
 * Keeps the present state of one input device of the host and passes its changes on to the buffers
 * through which the program reads. Changes come in through the Hardware methods, which tell them
 * to every open BufferedDevice, and Next takes them out again, oldest first. One mutex in Hardware
 * guards both sides: public methods take it, while the Tell methods and their kind expect it to be
 * held. Mouse movement is kept as a position and told as the distance from what a device told
 * last. A device that may no longer be acquired reports its loss once.
 */
#include "platform/hardware.h"

#include <algorithm>
#include <deque>
#include <utility>

#include "platform/keys.h"

namespace plat {

static constexpr std::size_t k_MostChanges = 1024; // of a device that nobody reads

class BufferedDevice final : public Device
{
public:
    // A new device starts from the place the program knows, not from where the pointer is. The
    // first Acquire then tells the way between the two.
    BufferedDevice(std::shared_ptr<Hardware> hardware, WindowId window, i32 min, i32 max)
        : m_hardware(std::move(hardware))
        , m_window(window)
        , m_min(min)
        , m_max(max)
    {
        std::lock_guard lock(m_hardware->m_mutex);
        m_toldPointer = m_hardware->m_knownPointer;
        m_hardware->m_devices.push_back(this);
    }

    ~BufferedDevice() override
    {
        // Hardware holds plain pointers to its devices, so this one must be off the list before it
        // is gone.
        std::lock_guard lock(m_hardware->m_mutex);
        std::erase(m_hardware->m_devices, this);
    }

    const std::string& Product() const override { return m_hardware->m_product; }
    const std::vector<Object>& Objects() const override { return m_hardware->m_objects; }

    bool Acquire() override
    {
        std::lock_guard lock(m_hardware->m_mutex);
        if (!MayAcquire())
            return false;
        m_lost = false;
        // Acquiring again while acquired keeps the unread changes. Only a fresh start drops them.
        if (std::exchange(m_acquired, true))
            return true;
        // Forget must come first, as it takes unread movement back out of m_toldPointer. If 30 to
        // the right was never read and the pointer went 20 further since, the program now gets one
        // movement of 50.
        Forget();
        TellPointer();
        return true;
    }

    void Unacquire() override
    {
        std::lock_guard lock(m_hardware->m_mutex);
        m_acquired = m_lost = false;
    }

    Read Next(Change& change) override
    {
        std::lock_guard lock(m_hardware->m_mutex);
        // Reading clears the flag: the first call after a loss gives Lost, the later ones
        // NotAcquired until Acquire succeeds.
        if (std::exchange(m_lost, false))
            return Read::Lost;
        if (!m_acquired)
            return Read::NotAcquired;
        if (m_changes.empty())
            return Read::Empty;
        change = m_changes.front();
        m_changes.pop_front();
        return Read::Ok;
    }

    i32 Value(u32 offset) const override
    {
        std::lock_guard lock(m_hardware->m_mutex);
        return m_acquired && offset < m_hardware->m_values.size() ? Scale(offset, m_hardware->m_values[offset]) : 0;
    }

    // What follows is for the hardware, which holds the lock. True: there was nothing to tell before.

    bool Tell(u32 offset, i32 value, u32 time)
    {
        if (!m_acquired)
            return false;
        // The oldest change makes room, so the newest state gets through.
        if (m_changes.size() == k_MostChanges)
            m_changes.pop_front();
        m_changes.push_back({ offset, Scale(offset, value), time });
        return m_changes.size() == 1;
    }

    // A full buffer loses no movement: it adds to an earlier one.
    bool TellDistance(u32 offset, i32 distance, u32 time)
    {
        if (!m_acquired || distance == 0)
            return false;
        // While there is room each movement is an entry of its own. In a full buffer the newest
        // entry of the same offset takes the distance in and keeps its earlier time.
        const auto last = std::ranges::find(m_changes.rbegin(), m_changes.rend(), offset, &Change::offset);
        if (m_changes.size() < k_MostChanges || last == m_changes.rend())
            return Tell(offset, distance, time);
        last->value += distance;
        return false;
    }

    bool TellPointer()
    {
        if (!m_acquired)
            return false;
        const Point from = std::exchange(m_toldPointer, m_hardware->m_pointer), to = m_toldPointer;
        // Both axes are told before the results are joined. With both calls in one condition, a
        // true for x would skip y, though m_toldPointer has already moved on.
        const bool x = TellDistance(k_MouseX, to.x - from.x, m_hardware->m_pointerTime);
        const bool y = TellDistance(k_MouseY, to.y - from.y, m_hardware->m_pointerTime);
        return x || y;
    }

    void PutPointer(Point pointer)
    {
        std::erase_if(m_changes, IsMovement); // it led to another place
        m_toldPointer = pointer;
    }
    bool IsAcquired() const { return m_acquired; }

    // Call this after m_foreground or m_attached has changed, since MayAcquire looks at the new
    // state.
    void LoseIfTaken()
    {
        if (m_acquired && !MayAcquire()) {
            m_acquired = false;
            m_lost = true;
        }
    }

private:
    static bool IsMovement(const Change& change) { return change.offset == k_MouseX || change.offset == k_MouseY; }

    // The program has not read it: a mouse must tell the way again.
    void Forget()
    {
        for (const Change& change : m_changes) {
            // IsMovement compares only the offset, so the kind is tested too: on other hardware
            // the same number is no movement.
            if (m_hardware->m_kind == Hardware::Kind::Mouse && IsMovement(change))
                (change.offset == k_MouseX ? m_toldPointer.x : m_toldPointer.y) -= change.value;
        }
        m_changes.clear();
    }

    bool IsStick() const { return m_hardware->m_kind == Hardware::Kind::Stick; }

    bool MayAcquire() const
    {
        if (IsStick())
            return m_hardware->m_attached;
        const std::optional<WindowId>& foreground = m_hardware->m_foreground;
        // A 0 on either side fits any window. Without a foreground window nothing fits, not even a
        // device opened for window 0.
        return foreground && (m_window == 0 || *foreground == 0 || m_window == *foreground);
    }

    i32 Scale(u32 offset, i32 value) const
    {
        // Maps -1000..1000 to min..max, dividing last to keep precision: with 0 and 65535, the
        // middle 0 becomes 1000 * 65535 / 2000 = 32767. The product has to fit in an i32. Hats,
        // buttons and other kinds of hardware pass unchanged.
        return IsStick() && offset < k_StickHats ? m_min + (value + 1000) * (m_max - m_min) / 2000 : value;
    }

    const std::shared_ptr<Hardware> m_hardware;
    const WindowId m_window;
    const i32 m_min, m_max;
    bool m_acquired = false;
    bool m_lost = false;
    std::deque<Change> m_changes;
    Point m_toldPointer; // as the program knows it when it has added up all that was told
};

Hardware::Hardware(Kind kind, std::string product, std::vector<Object> objects)
    : m_kind(kind)
    , m_product(std::move(product))
    , m_objects(std::move(objects))
{
    // The array starts as zeros, but a hat at rest has its own value. Each hat takes four offsets.
    if (kind == Kind::Stick)
        for (u32 hat = 0; hat < k_nStickHats; hat++)
            m_values[k_StickHats + 4 * hat] = k_HatCentred;
}

std::unique_ptr<Device> Hardware::Open(WindowId window, i32 min, i32 max)
{
    // shared_from_this needs a Hardware that a shared_ptr owns already. The device keeps that
    // pointer, so the hardware lives as long as its last device.
    return std::make_unique<BufferedDevice>(shared_from_this(), window, min, max);
}

// Asks all of them, and says whether one agreed.
template <class Ask> static bool Any(const std::vector<BufferedDevice*>& devices, Ask ask)
{
    // any_of would stop at the first device that says yes, and those after it would never be told.
    return std::ranges::count_if(devices, ask) > 0;
}

bool Hardware::SetValue(u32 offset, i32 value, u32 time)
{
    std::lock_guard lock(m_mutex);
    const bool isReachable = m_attached && (m_kind == Kind::Stick || m_foreground);
    // A value that stays the same is not told, so a key reported down twice gives one change.
    if (!isReachable || offset >= m_values.size() || m_values[offset] == value)
        return false;
    m_values[offset] = value;
    return Any(m_devices, [&](BufferedDevice* device) { return device->Tell(offset, value, time); });
}

bool Hardware::MovePointer(Point pointer, u32 time)
{
    std::lock_guard lock(m_mutex);
    // The place is stored even if no device is acquired. The next Acquire tells the way that was
    // missed.
    m_pointer = pointer;
    m_pointerTime = time;
    return Any(m_devices, [](BufferedDevice* device) { return device->TellPointer(); });
}

bool Hardware::TurnWheel(i32 notches, u32 time)
{
    std::lock_guard lock(m_mutex);
    return Any(m_devices, [&](BufferedDevice* device) { return device->TellDistance(k_MouseWheel, notches, time); });
}

void Hardware::PullOut()
{
    std::lock_guard lock(m_mutex);
    m_attached = false;
    for (BufferedDevice* device : m_devices)
        device->LoseIfTaken();
}

void Hardware::SetForeground(std::optional<WindowId> window)
{
    std::lock_guard lock(m_mutex);
    m_foreground = window;
    if (!window)
        m_values.fill(0); // what is let go elsewhere is not told here
    // The new foreground must be stored by now, as each device checks itself against it.
    for (BufferedDevice* device : m_devices)
        device->LoseIfTaken();
}

Point Hardware::AskPointer()
{
    std::lock_guard lock(m_mutex);
    // Open devices keep their own m_toldPointer and still tell the whole way. Only devices opened
    // later start from here.
    return m_knownPointer = m_pointer;
}

void Hardware::PutPointer(Point pointer)
{
    std::lock_guard lock(m_mutex);
    m_pointer = m_knownPointer = pointer;
    for (BufferedDevice* device : m_devices)
        device->PutPointer(pointer);
}

bool Hardware::IsAttached() const
{
    std::lock_guard lock(m_mutex);
    return m_attached;
}

bool Hardware::IsInUse() const
{
    std::lock_guard lock(m_mutex);
    return std::ranges::any_of(m_devices, &BufferedDevice::IsAcquired);
}

} // namespace plat
