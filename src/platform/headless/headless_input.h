#pragma once

#include "platform/hardware.h"

namespace plat {

class HeadlessInput : public Input
{
public:
    explicit HeadlessInput(const Clock& clock);

    std::unique_ptr<Device> Keyboard(WindowId) override;
    std::unique_ptr<Device> Mouse(WindowId, bool exclusive) override;
    std::vector<std::unique_ptr<Device>> Sticks(i32 min, i32 max) override;

    // What happens to the hardware; offsets as in platform/keys.h, axes of sticks from -1000 to 1000.
    void ChangeKey(u32 scanCode, bool down);
    void ChangeButton(u32 button, bool down);
    void MovePointer(Point pointer) { m_mouse->MovePointer(pointer, m_clock.NowMs()); }
    void TurnWheel(i32 notches) { m_mouse->TurnWheel(notches, m_clock.NowMs()); }
    u32 PlugInStick(std::string product, u32 axes, u32 hats, u32 buttons);
    void ChangeStick(u32 stick, u32 offset, i32 value);
    void PullOutStick(u32 stick);

    void SetForeground(std::optional<WindowId> window); // nothing: another program has it

    // Where the program finds the pointer, and where it puts it.
    Point AskPointer() { return m_mouse->AskPointer(); }
    void PutPointer(Point pointer) { m_mouse->PutPointer(pointer); }

private:
    const Clock& m_clock;
    const std::shared_ptr<Hardware> m_keyboard, m_mouse;
    std::vector<std::shared_ptr<Hardware>> m_sticks;
};

} // namespace plat
