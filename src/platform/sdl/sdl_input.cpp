/*
 * Turns SDL's events into the state of a keyboard, a mouse and any number of sticks, from which
 * the program's devices are opened. OnEvent finds the object that an event belongs to, stores its
 * value with the time, and wakes the program if that was news. The pointer goes both ways: window
 * positions become picture pixels through SdlDisplay, and MovePointer sends the real one to a
 * pixel. Calls from the program hand their SDL work to m_thread, because the sticks and
 * m_pointerPicture have no lock of their own.
 */
#include "platform/sdl/sdl_input.h"

#include <algorithm>

#include <SDL.h>

#include "platform/keys.h"

namespace plat {

namespace {

constexpr u32 k_StickPeriod = 10; // ms

i32 StickValue(i32 axis)
{
    // From -1000 to 1000 with 0 in the middle: -32768 is first raised to -32767 and gives -1000,
    // 16384 gives 500.
    return std::max(axis, -SDL_JOYSTICK_AXIS_MAX) * 1000 / SDL_JOYSTICK_AXIS_MAX;
}

i32 HatValue(u8 hat)
{
    // Hundredths of a degree, clockwise from up. Directions that contradict each other, such as up
    // with down, count as centred.
    switch (hat) {
    case SDL_HAT_UP: return 0;
    case SDL_HAT_RIGHTUP: return 4500;
    case SDL_HAT_RIGHT: return 9000;
    case SDL_HAT_RIGHTDOWN: return 13500;
    case SDL_HAT_DOWN: return 18000;
    case SDL_HAT_LEFTDOWN: return 22500;
    case SDL_HAT_LEFT: return 27000;
    case SDL_HAT_LEFTUP: return 31500;
    default: return k_HatCentred;
    }
}

// The place of a button in the mouse's state; nothing for those that the program does not know.
std::optional<u32> MouseButton(u8 button)
{
    // SDL counts the middle button before the right one; here the right one comes first.
    switch (button) {
    case SDL_BUTTON_LEFT: return k_MouseButtons;
    case SDL_BUTTON_RIGHT: return k_MouseButtons + 1;
    case SDL_BUTTON_MIDDLE: return k_MouseButtons + 2;
    case SDL_BUTTON_X1: return k_MouseButtons + 3;
    default: return std::nullopt;
    }
}

std::shared_ptr<Hardware> MakeStick(SDL_Joystick* joystick)
{
    // SDL answers with a negative number on failure, which counts as none. What a stick has beyond
    // the limits is left out, and OnStickEvent drops its events by the same limits.
    const auto count = [](int there, u32 most) { return std::min(static_cast<u32>(std::max(there, 0)), most); };
    const u32 axes = count(SDL_JoystickNumAxes(joystick), k_nStickAxes);
    const u32 hats = count(SDL_JoystickNumHats(joystick), k_nStickHats);
    const u32 buttons = count(SDL_JoystickNumButtons(joystick), k_nStickButtons);
    const char* name = SDL_JoystickName(joystick);
    // One bit for each axis: 3 axes give (1 << 3) - 1 = 7.
    auto stick = std::make_shared<Hardware>(
        Hardware::Kind::Stick, name ? name : "Joystick", StickObjects((1u << axes) - 1, hats, buttons));
    // Events tell of movement only, so a lever that rests away from the middle would otherwise go
    // unnoticed until it is touched.
    for (u32 i = 0; i < axes; ++i)
        stick->SetValue(k_StickAxes + 4 * i, StickValue(SDL_JoystickGetAxis(joystick, static_cast<int>(i))), 0);
    return stick;
}

} // namespace

SdlInput::SdlInput(SdlThread& thread, ThreadClock& clock, const SdlDisplay& display)
    : m_thread(thread)
    , m_clock(clock)
    , m_display(display)
    , m_keyboard(std::make_shared<Hardware>(Hardware::Kind::Keyboard, "Keyboard", KeyboardObjects()))
    , m_mouse(std::make_shared<Hardware>(Hardware::Kind::Mouse, "Mouse", MouseObjects()))
{ }

std::unique_ptr<Device> SdlInput::Keyboard(WindowId window)
{
    return m_keyboard->Open(window);
}

std::unique_ptr<Device> SdlInput::Mouse(WindowId window, bool exclusive)
{
    // Not waited for, so the window's number is copied into the task, which may run after this
    // call has returned.
    if (exclusive)
        m_thread.Post([=, this] { HoldPointer(window); });
    return m_mouse->Open(window);
}

std::vector<std::unique_ptr<Device>> SdlInput::Sticks(i32 min, i32 max)
{
    std::vector<std::unique_ptr<Device>> devices;
    m_thread.Do([&] {
        // First, so that a stick plugged in since the last call is in the list. One that has been
        // pulled out stays in m_sticks until its event comes, hence the question whether it is
        // attached.
        FindSticks();
        for (const auto& [id, stick] : m_sticks)
            if (SDL_JoystickGetAttached(stick.joystick))
                devices.push_back(stick.hardware->Open(0, min, max));
    });
    return devices;
}

void SdlInput::SetForeground(std::optional<WindowId> window)
{
    m_keyboard->SetForeground(window);
    m_mouse->SetForeground(window);
}

// ---- the pointer -----------------------------------------------------------------------------------------------

Point SdlInput::ToPicture(WindowId id, Point point)
{
    // Remembered so that FindPointer can tell whether the last known place still refers to the
    // window's present picture. Without a picture the point stays in window coordinates.
    m_pointerPicture = m_display.PictureOf(id);
    return m_pointerPicture ? m_pointerPicture->FromWindow(point) : point;
}

Point SdlInput::PointerPosition()
{
    m_thread.Do([this] { FindPointer(); });
    return m_mouse->AskPointer();
}

// No event tells where it is while it lies outside the window, nor when picture or window change below it. Elsewhere
// the last event is right, and SDL's answer here may be older.
void SdlInput::FindPointer()
{
    const WindowId id = m_display.MainWindow();
    SDL_Window* window = SDL_GetWindowFromID(id);
    if (!window || (SDL_GetMouseFocus() == window && m_pointerPicture == m_display.PictureOf(id)))
        return;
    Point pointer, corner;
    SDL_GetGlobalMouseState(&pointer.x, &pointer.y);
    SDL_GetWindowPosition(window, &corner.x, &corner.y);
    // Both are in desktop coordinates: a pointer at 500 with the window at 300 is at 200 inside.
    // Outside the window this may be negative or too large, and FromWindow then takes the nearest
    // pixel at the edge.
    const Point inside { pointer.x - corner.x, pointer.y - corner.y };
    WakeIf(m_mouse->MovePointer(ToPicture(id, inside), m_clock.NowMs()));
}

void SdlInput::MovePointer(Point pointer)
{
    // At once, so that the program reads back the place it has just set, while the real pointer
    // follows when the thread gets to it.
    m_mouse->PutPointer(pointer);
    m_thread.Post([=, this] { WarpPointer(pointer); });
}

void SdlInput::WarpPointer(Point pointer)
{
    const WindowId id = m_display.MainWindow();
    SDL_Window* window = SDL_GetWindowFromID(id);
    const SdlPicture* picture = m_display.PictureOf(id);
    // Never out of the player's hand: he may work in another window by now.
    if (!window || !picture || (SDL_GetMouseFocus() != window && SDL_GetKeyboardFocus() != window))
        return;

    Point now;
    SDL_GetMouseState(&now.x, &now.y);
    // Compared in pixels of the picture: at double size, window columns 200 and 201 are both pixel
    // 100, and a pointer already there is not nudged. Without the mouse focus, SDL's position does
    // not refer to this window, so the pointer is moved in any case.
    const Point there = picture->FromWindow(now), target = picture->ToWindow(pointer);
    if (there.x != pointer.x || there.y != pointer.y || SDL_GetMouseFocus() != window)
        SDL_WarpMouseInWindow(window, target.x, target.y);
}

// In a full screen, other monitors are out of reach.
void SdlInput::HoldPointer(WindowId id)
{
    SDL_Window* window = SDL_GetWindowFromID(id);
    // SDL_WINDOW_FULLSCREEN_DESKTOP contains this bit, so windows from CoverMonitor count as well.
    // A window that is already held is left alone, and m_heldBy keeps naming the one that End must
    // release.
    const bool isFullScreen = window && SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN;
    if (!isFullScreen || SDL_GetWindowMouseGrab(window))
        return;
    SDL_SetWindowMouseGrab(window, SDL_TRUE);
    m_heldBy = id;
}

// ---- events ----------------------------------------------------------------------------------------------------

// Only the first news: who has not looked since then need not be woken again.
void SdlInput::WakeIf(bool hasNews)
{
    if (hasNews)
        m_clock.Wake();
}

void SdlInput::OnEvent(const SDL_Event& event)
{
    const u32 now = m_clock.NowMs();
    switch (event.type) {
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        // The scancode names the key's place, whatever the keyboard layout; keys missing from the
        // table are ignored.
        if (const Key* key = FindKeyBySdl(event.key.keysym.scancode))
            WakeIf(m_keyboard->SetValue(key->scanCode, event.type == SDL_KEYDOWN ? k_Pressed : 0, now));
        break;
    case SDL_MOUSEMOTION:
        WakeIf(m_mouse->MovePointer(ToPicture(event.motion.windowID, { event.motion.x, event.motion.y }), now));
        break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        if (const auto button = MouseButton(event.button.button))
            WakeIf(m_mouse->SetValue(*button, event.type == SDL_MOUSEBUTTONDOWN ? k_Pressed : 0, now));
        break;
    case SDL_MOUSEWHEEL: WakeIf(m_mouse->TurnWheel(event.wheel.y, now)); break;
    case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED || event.window.event == SDL_WINDOWEVENT_MOVED) {
            // The pointer now lies over another pixel though the mouse has not moved. Forgetting
            // the picture keeps FindPointer from trusting the last event.
            m_pointerPicture = nullptr;
            FindPointer();
        }
        break;
    default: OnStickEvent(event);
    }
}

void SdlInput::OnStickEvent(const SDL_Event& event)
{
    const auto found = m_sticks.find(event.jaxis.which); // all events of sticks have it in this place
    const bool isStickEvent = event.type >= SDL_JOYAXISMOTION && event.type <= SDL_JOYDEVICEREMOVED;
    // In SDL_JOYDEVICEADDED the number is a place in SDL's list and not the lasting one, so it
    // could hit the wrong stick. New sticks come in through FindSticks.
    if (!isStickEvent || event.type == SDL_JOYDEVICEADDED || found == m_sticks.end())
        return;

    Hardware& stick = *found->second.hardware;
    const u32 now = m_clock.NowMs();
    switch (event.type) {
    case SDL_JOYAXISMOTION:
        // Axes and hats lie 4 bytes apart, so axis 2 is at k_StickAxes + 8; buttons are 1 apart.
        if (event.jaxis.axis < k_nStickAxes)
            WakeIf(stick.SetValue(k_StickAxes + 4 * event.jaxis.axis, StickValue(event.jaxis.value), now));
        break;
    case SDL_JOYHATMOTION:
        if (event.jhat.hat < k_nStickHats)
            WakeIf(stick.SetValue(k_StickHats + 4 * event.jhat.hat, HatValue(event.jhat.value), now));
        break;
    case SDL_JOYBUTTONDOWN:
    case SDL_JOYBUTTONUP:
        if (event.jbutton.button < k_nStickButtons)
            WakeIf(stick.SetValue(
                k_StickButtons + event.jbutton.button, event.type == SDL_JOYBUTTONDOWN ? k_Pressed : 0, now));
        break;
    case SDL_JOYDEVICEREMOVED:
        // The hardware learns of it while the entry still exists; after the erase, neither found
        // nor its joystick may be used.
        stick.PullOut();
        SDL_JoystickClose(found->second.joystick);
        m_sticks.erase(found);
        m_clock.Wake();
        break;
    }
}

// ---- sticks ----------------------------------------------------------------------------------------------------

// Opened once and kept: the program asks for the list again and again, and must not disturb the one it reads.
void SdlInput::FindSticks()
{
    // Started when sticks are first asked for. After a failure, the next call tries again.
    if (!m_canHaveSticks && SDL_InitSubSystem(SDL_INIT_JOYSTICK) < 0)
        return;
    m_canHaveSticks = true;
    SDL_JoystickUpdate();
    for (int i = 0; i < SDL_NumJoysticks(); ++i) {
        // The place i shifts when sticks come and go, while this number stays with a stick as long
        // as it is plugged in.
        const i32 id = SDL_JoystickGetDeviceInstanceID(i);
        if (m_sticks.contains(id))
            continue;
        if (SDL_Joystick* joystick = SDL_JoystickOpen(i))
            m_sticks.emplace(id, Stick { joystick, MakeStick(joystick) });
    }
}

u32 SdlInput::AskSticks()
{
    const bool inUse
        = std::ranges::any_of(m_sticks, [](const auto& entry) { return entry.second.hardware->IsInUse(); });
    if (!inUse)
        return UINT32_MAX;
    // What has moved is queued as events and arrives through OnEvent. While no stick is in use,
    // the thread is spared these wakings.
    SDL_JoystickUpdate();
    return k_StickPeriod;
}

void SdlInput::End()
{
    if (SDL_Window* window = SDL_GetWindowFromID(m_heldBy))
        SDL_SetWindowMouseGrab(window, SDL_FALSE);
    // Every stick is closed before its subsystem ends, and that is ended only if FindSticks had
    // started it.
    for (const auto& [id, stick] : m_sticks)
        SDL_JoystickClose(stick.joystick);
    m_sticks.clear();
    if (m_canHaveSticks)
        SDL_QuitSubSystem(SDL_INIT_JOYSTICK);
}

} // namespace plat
