/*
 * Offers a keyboard, a mouse and any number of sticks whose events come from calls instead of real
 * hardware. Each Change method stamps its event with the time of the given clock and hands it to a
 * Hardware, which tells the devices opened on it. The clock is held by reference and must outlive
 * this object.
 */
#include "platform/headless/headless_input.h"

#include "platform/keys.h"

namespace plat {

HeadlessInput::HeadlessInput(const Clock& clock)
    : m_clock(clock)
    , m_keyboard(std::make_shared<Hardware>(Hardware::Kind::Keyboard, "Keyboard", KeyboardObjects()))
    , m_mouse(std::make_shared<Hardware>(Hardware::Kind::Mouse, "Mouse", MouseObjects()))
{ }

std::unique_ptr<Device> HeadlessInput::Keyboard(WindowId window)
{
    return m_keyboard->Open(window);
}

std::unique_ptr<Device> HeadlessInput::Mouse(WindowId window, bool)
{
    return m_mouse->Open(window);
}

std::vector<std::unique_ptr<Device>> HeadlessInput::Sticks(i32 min, i32 max)
{
    std::vector<std::unique_ptr<Device>> devices;
    // Sticks that were pulled out are passed over, so places here can differ from the numbers of
    // PlugInStick: with stick 1 of three gone, stick 2 comes second.
    for (const auto& stick : m_sticks)
        if (stick->IsAttached())
            devices.push_back(stick->Open(0, min, max));
    return devices;
}

void HeadlessInput::ChangeKey(u32 scanCode, bool down)
{
    m_keyboard->SetValue(scanCode, down ? k_Pressed : 0, m_clock.NowMs());
}

void HeadlessInput::ChangeButton(u32 button, bool down)
{
    m_mouse->SetValue(k_MouseButtons + button, down ? k_Pressed : 0, m_clock.NowMs());
}

u32 HeadlessInput::PlugInStick(std::string product, u32 axes, u32 hats, u32 buttons)
{
    m_sticks.push_back(
        std::make_shared<Hardware>(Hardware::Kind::Stick, std::move(product), StickObjects(axes, hats, buttons)));
    // Sticks are never taken off the list, so a number stays valid after PullOutStick.
    return static_cast<u32>(m_sticks.size() - 1);
}

void HeadlessInput::ChangeStick(u32 stick, u32 offset, i32 value)
{
    // A number that was never given out makes at() throw.
    m_sticks.at(stick)->SetValue(offset, value, m_clock.NowMs());
}

void HeadlessInput::PullOutStick(u32 stick)
{
    m_sticks.at(stick)->PullOut();
}

void HeadlessInput::SetForeground(std::optional<WindowId> window)
{
    m_keyboard->SetForeground(window);
    m_mouse->SetForeground(window);
}

} // namespace plat
