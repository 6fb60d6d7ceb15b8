#include "platform/headless/headless_input.h"

#include "platform/keys.h"

#include <algorithm>
#include <array>
#include <deque>
#include <utility>

namespace plat {

class HeadlessDevice;

struct Hardware
{
    std::string product;
    std::vector<Object> objects;

    std::mutex mutex; // of all that follows, and of the devices' own state
    std::array<i32, 256> values {};
    std::vector<HeadlessDevice*> devices;
    bool attached = true;
    bool needsForeground = true;
    std::optional<WindowId> foreground = 0;
};

class HeadlessDevice : public Device
{
public:
    HeadlessDevice(std::shared_ptr<Hardware> hardware, WindowId window, i32 min = -1000, i32 max = 1000)
        : m_hardware(std::move(hardware))
        , m_window(window)
        , m_min(min)
        , m_max(max)
    {
        std::lock_guard lock(m_hardware->mutex);
        m_hardware->devices.push_back(this);
    }

    ~HeadlessDevice() override
    {
        std::lock_guard lock(m_hardware->mutex);
        std::erase(m_hardware->devices, this);
    }

    const std::string& Product() const override { return m_hardware->product; }
    const std::vector<Object>& Objects() const override { return m_hardware->objects; }

    bool Acquire() override
    {
        std::lock_guard lock(m_hardware->mutex);
        if (!MayAcquire())
            return false;
        if (!m_acquired)
            m_changes.clear();
        m_acquired = true;
        m_lost = false;
        return true;
    }

    void Unacquire() override
    {
        std::lock_guard lock(m_hardware->mutex);
        m_acquired = m_lost = false;
    }

    Read Next(Change& change) override
    {
        std::lock_guard lock(m_hardware->mutex);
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
        std::lock_guard lock(m_hardware->mutex);
        return m_acquired && offset < m_hardware->values.size() ? Scale(offset, m_hardware->values[offset]) : 0;
    }

    // For the hardware, which holds the lock.
    void Tell(u32 offset, i32 value, u32 time)
    {
        if (!m_acquired)
            return;
        if (m_changes.size() == k_MostChanges)
            m_changes.pop_front();
        m_changes.push_back({ offset, Scale(offset, value), time });
    }

    void LoseIfTaken()
    {
        if (m_acquired && !MayAcquire()) {
            m_acquired = false;
            m_lost = true;
        }
    }

private:
    static constexpr std::size_t k_MostChanges = 1024; // of a device that nobody reads

    bool MayAcquire() const
    {
        if (!m_hardware->needsForeground)
            return m_hardware->attached;
        return m_hardware->foreground && (m_window == 0 || m_window == *m_hardware->foreground);
    }

    i32 Scale(u32 offset, i32 value) const
    {
        const bool isStickAxis = !m_hardware->needsForeground && offset < k_StickHats;
        return isStickAxis ? m_min + (value + 1000) * (m_max - m_min) / 2000 : value;
    }

    const std::shared_ptr<Hardware> m_hardware;
    const WindowId m_window;
    const i32 m_min, m_max;
    bool m_acquired = false;
    bool m_lost = false;
    std::deque<Change> m_changes;
};

static std::shared_ptr<Hardware> MakeHardware(std::string product, std::vector<Object> objects)
{
    auto hardware = std::make_shared<Hardware>();
    hardware->product = std::move(product);
    hardware->objects = std::move(objects);
    return hardware;
}

static void Tell(Hardware& hardware, u32 offset, i32 value, u32 time)
{
    for (HeadlessDevice* device : hardware.devices)
        device->Tell(offset, value, time);
}

static void SetValue(Hardware& hardware, u32 offset, i32 value, u32 time)
{
    std::lock_guard lock(hardware.mutex);
    const bool reachable = hardware.needsForeground ? hardware.foreground.has_value() : hardware.attached;
    if (!reachable || offset >= hardware.values.size() || hardware.values[offset] == value)
        return;
    hardware.values[offset] = value;
    Tell(hardware, offset, value, time);
}

HeadlessInput::HeadlessInput(const Clock& clock)
    : m_clock(clock)
    , m_keyboard(MakeHardware("Keyboard", KeyboardObjects()))
    , m_mouse(MakeHardware("Mouse", MouseObjects()))
{ }

std::unique_ptr<Device> HeadlessInput::Keyboard(WindowId window)
{
    return std::make_unique<HeadlessDevice>(m_keyboard, window);
}

std::unique_ptr<Device> HeadlessInput::Mouse(WindowId window, bool)
{
    return std::make_unique<HeadlessDevice>(m_mouse, window);
}

std::vector<std::unique_ptr<Device>> HeadlessInput::Sticks(i32 min, i32 max)
{
    std::vector<std::unique_ptr<Device>> devices;
    for (const auto& stick : m_sticks)
        if (stick->attached)
            devices.push_back(std::make_unique<HeadlessDevice>(stick, 0, min, max));
    return devices;
}

void HeadlessInput::ChangeKey(u32 scanCode, bool down)
{
    SetValue(*m_keyboard, scanCode, down ? k_Pressed : 0, m_clock.NowMs());
}

void HeadlessInput::ChangeMouse(u32 offset, i32 value)
{
    if (offset >= k_MouseButtons) {
        SetValue(*m_mouse, offset, value, m_clock.NowMs());
    } else if (value != 0) { // axes tell how far they moved and have no place
        std::lock_guard lock(m_mouse->mutex);
        Tell(*m_mouse, offset, value, m_clock.NowMs());
    }
}

u32 HeadlessInput::PlugInStick(std::string product, u32 axes, u32 hats, u32 buttons)
{
    auto stick = MakeHardware(std::move(product), StickObjects(axes, hats, buttons));
    stick->needsForeground = false;
    for (u32 hat = 0; hat < k_nStickHats; hat++)
        stick->values[k_StickHats + 4 * hat] = k_HatCentred;
    m_sticks.push_back(std::move(stick));
    return static_cast<u32>(m_sticks.size() - 1);
}

void HeadlessInput::ChangeStick(u32 stick, u32 offset, i32 value)
{
    SetValue(*m_sticks.at(stick), offset, value, m_clock.NowMs());
}

void HeadlessInput::PullOutStick(u32 stick)
{
    Hardware& hardware = *m_sticks.at(stick);
    std::lock_guard lock(hardware.mutex);
    hardware.attached = false;
    for (HeadlessDevice* device : hardware.devices)
        device->LoseIfTaken();
}

void HeadlessInput::SetForeground(std::optional<WindowId> window)
{
    for (Hardware* hardware : { m_keyboard.get(), m_mouse.get() }) {
        std::lock_guard lock(hardware->mutex);
        hardware->foreground = window;
        if (!window)
            hardware->values.fill(0); // what is let go elsewhere is not told here
        for (HeadlessDevice* device : hardware->devices)
            device->LoseIfTaken();
    }
}

} // namespace plat
