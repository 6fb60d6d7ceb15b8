#include "ui/modal_movie.h"

#include "core/base/run_reset.h"
#include "kx3shell.h"
#include "media/input/mouse.h"
#include "media/video/movie.h"
#include "ui/app.h"
#include "ui/ui.h"

#include <array>
#include <vector>

ozu_DirectMovie* g_pModalMovie = nullptr;

static const RunReset k_Reset { [] { g_pModalMovie = nullptr; } };

namespace {

constexpr u32 k_MostWait = 10; // milliseconds

// Keeps the pointer off the picture. The program gets another mouse when it comes back to the foreground.
class HiddenPointer
{
public:
    HiddenPointer() { Hide(); }
    HiddenPointer(const HiddenPointer&) = delete;
    HiddenPointer& operator=(const HiddenPointer&) = delete;
    ~HiddenPointer()
    {
        if (m_mouse != nullptr && m_mouse == g_pUI->GetMouse())
            m_mouse->SetVisibility(m_mouse->GetVisibility() + 1);
    }

    void Hide()
    {
        ozu_Mouse* mouse = g_pUI->GetMouse();
        if (mouse == nullptr || mouse == m_mouse || mouse->GetVisibility() != 0)
            return;
        mouse->Suspend(true);
        mouse->SetVisibility(-1);
        mouse->Resume();
        m_mouse = mouse;
    }

private:
    ozu_Mouse* m_mouse = nullptr;
};

// Takes all clicks from the queue, so that none of them reaches the windows.
class Buttons
{
public:
    Buttons()
    {
        if (const ozu_Mouse* mouse = g_pUI->GetMouse())
            Follow(mouse->GetState());
        Read();
        m_held = false; // what was pressed before is not for the film
    }

    bool Read() // true: one went down
    {
        std::array<ozu_MouseEvent, ozu_Mouse::k_QueueSize> events;
        ozu_Mouse* mouse = g_pUI->GetMouse();
        const i32 count = mouse != nullptr ? mouse->TakeEvents(events) : 0;
        bool pressed = false;
        for (i32 i = 0; i < count; ++i)
            pressed = Follow(events[static_cast<std::size_t>(i)]) || pressed;
        return pressed;
    }

    bool AreHeld() const { return m_held && g_pUI->GetMouse() != nullptr; }

private:
    bool Follow(const ozu_MouseEvent& event)
    {
        const bool left = event.leftButton != 0, right = event.rightButton != 0;
        const bool pressed = (left && !m_left) || (right && !m_right);
        m_left = left;
        m_right = right;
        m_held = (m_held || pressed) && (left || right);
        return pressed;
    }

    bool m_left = false, m_right = false;
    bool m_held = false;
};

// False: the film is over, and the message is for the program behind it.
bool OnMessage(ozu_DirectMovie& movie, const plat::Message& message)
{
    switch (message.code) {
    case k_MsgClose:
    case k_MsgDestroy:
    case k_MsgQuit: movie.Close(); return false;

    case k_MsgActivated:
    case k_MsgDeactivated:
        // The program lets go of the screen and its devices, or takes them back.
        ozu_App::WindowProc(message);
        return true;

    case k_MsgKeyDown:
    case k_MsgKeyUp:
    case k_MsgSystemKeyUp: movie.Stop(); break;
    default: break;
    }
    g_pUI->OnWindowMessage(message);
    return true;
}

} // namespace

i32 PlayModalMovie(ozu_DirectMovie& movie)
{
    if (const i32 result = movie.Play(); result != result::k_Ok)
        return result;

    plat::Machine& machine = plat::Current();
    std::vector<plat::Message> later;
    g_pModalMovie = &movie;
    {
        HiddenPointer pointer;
        Buttons buttons;
        while (later.empty() && ((movie.IsPlaying() && !movie.IsFinished()) || buttons.AreHeld())) {
            movie.NextFrame();
            plat::Message message;
            if (machine.GetWindows().Next(g_pUI->GetWindow(), message)) {
                if (!OnMessage(movie, message))
                    later.push_back(message);
                pointer.Hide();
            }
            if (buttons.Read())
                movie.Stop();
            machine.GetClock().Wait(k_MostWait);
        }
    }
    g_pModalMovie = nullptr;

    for (const plat::Message& message : later)
        machine.GetWindows().Post(message);
    g_pUI->ForgetInput();
    g_pUI->InvalidateScreenRect(&movie.GetRect());
    movie.Stop();
    return result::k_Ok;
}
