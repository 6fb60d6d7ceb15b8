#pragma once

#include "platform/headless/journal.h"

namespace plat {

struct Hardware; // one keyboard, mouse or stick, read by any number of devices

class HeadlessInput : public Input
{
public:
    explicit HeadlessInput(const Clock& clock);

    std::unique_ptr<Device> Keyboard(WindowId) override;
    std::unique_ptr<Device> Mouse(WindowId, bool exclusive) override;
    std::vector<std::unique_ptr<Device>> Sticks(i32 min, i32 max) override;

    // What happens to the hardware; offsets as in platform/keys.h, axes of sticks from -1000 to 1000.
    void ChangeKey(u32 scanCode, bool down);
    void ChangeMouse(u32 offset, i32 value);
    u32 PlugInStick(std::string product, u32 axes, u32 hats, u32 buttons);
    void ChangeStick(u32 stick, u32 offset, i32 value);
    void PullOutStick(u32 stick);

    // Keyboard and mouse belong to this window, or to nobody.
    void SetForeground(std::optional<WindowId> window);

private:
    const Clock& m_clock;
    const std::shared_ptr<Hardware> m_keyboard, m_mouse;
    std::vector<std::shared_ptr<Hardware>> m_sticks;
};

} // namespace plat
