#pragma once

#include <condition_variable>
#include <deque>
#include <mutex>
#include <set>

#include "platform/sdl/sdl_display.h"
#include "platform/sdl/sdl_input.h"

namespace plat {

class SdlWindows final : public Windows
{
public:
    SdlWindows(SdlThread& thread, ThreadClock& clock, SdlDisplay& display, SdlInput& input);

    WindowId Open(std::string_view title, i32 width, i32 height) override;
    void Close(WindowId) override;
    bool Next(WindowId, Message&) override;
    void Post(const Message&) override;
    void Default(const Message&) override;
    void Minimise(WindowId) override;
    bool Restore(WindowId) override;
    bool IsMinimised(WindowId) const override;
    bool IsForeground(WindowId) const override;
    void TakeFocus(WindowId) override;
    void ShowPointer(bool) override;
    Point PointerPosition() const override { return m_input.PointerPosition(); }
    void MovePointer(Point pointer) override { m_input.MovePointer(pointer); }
    Answer Ask(WindowId owner, Alert, std::string_view title, std::string_view text, bool withCancel) override;

    // For the platform thread.
    void Begin();
    void OnEvent(const SDL_Event&);
    void OnDisplayLost(); // the program ends as if the player had closed its window
    void End();

private:
    void OnWindowEvent(const SDL_WindowEvent&);
    void OnKey(const SDL_KeyboardEvent&);
    void SetForeground(std::optional<WindowId>);
    void SetMinimised(WindowId, bool);
    void PostOnce(const Message&);

    SdlThread& m_thread;
    ThreadClock& m_clock;
    SdlDisplay& m_display;
    SdlInput& m_input;
    std::set<WindowId> m_own; // opened here; the others are the host's

    mutable std::mutex m_mutex; // of what follows
    std::deque<Message> m_messages;
    std::optional<WindowId> m_foreground = 0; // nothing: the player is in another program
    std::set<WindowId> m_minimised;
    std::condition_variable m_change; // of the last two
    bool m_pointerShown = true;

    int m_hostPointer = 0; // shown or not, and whether the host has typed characters: both are put back at the end
    bool m_hostTypes = false;
};

} // namespace plat
