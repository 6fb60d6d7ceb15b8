#pragma once

#include <map>

#include "platform/hardware.h"
#include "platform/sdl/sdl_display.h"
#include "platform/sdl/sdl_thread.h"
#include "platform/thread_clock.h"

struct _SDL_Joystick;

namespace plat {

class SdlInput final : public Input
{
public:
    SdlInput(SdlThread& thread, ThreadClock& clock, const SdlDisplay& display);

    std::unique_ptr<Device> Keyboard(WindowId) override;
    std::unique_ptr<Device> Mouse(WindowId, bool exclusive) override;
    std::vector<std::unique_ptr<Device>> Sticks(i32 min, i32 max) override;

    // In pixels of the picture. The system's pointer; the mouse's axes keep in step with it.
    Point PointerPosition();
    void MovePointer(Point);

    void SetForeground(std::optional<WindowId>); // nothing: another program has it

    // For the platform thread.
    void OnEvent(const SDL_Event&);
    u32 AskSticks(); // returns in how many ms it wants to be called again at the latest
    void End();

private:
    struct Stick
    {
        _SDL_Joystick* joystick;
        std::shared_ptr<Hardware> hardware;
    };

    Point ToPicture(WindowId, Point);
    void FindPointer();
    void WarpPointer(Point);
    void HoldPointer(WindowId);
    void FindSticks();
    void OnStickEvent(const SDL_Event&);
    void WakeIf(bool hasNews);

    SdlThread& m_thread;
    ThreadClock& m_clock;
    const SdlDisplay& m_display;
    const std::shared_ptr<Hardware> m_keyboard, m_mouse;
    const SdlPicture* m_pointerPicture = nullptr; // in which the pointer's place was last seen
    WindowId m_heldBy = 0;                        // the full screen that the pointer cannot leave
    std::map<i32, Stick> m_sticks;                // by the number that SDL gives each one that is plugged in
    bool m_canHaveSticks = false;
};

} // namespace plat
