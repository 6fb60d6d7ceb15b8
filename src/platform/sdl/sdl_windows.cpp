/*
 * Carries out the shell's window requests on the platform thread and turns SDL's events into
 * messages that the shell collects. Work on SDL goes through SdlThread::Do, which waits, or Post,
 * which does not; events come the other way, through OnEvent into m_messages, until Next takes
 * them out. m_mutex guards that queue and the foreground and minimised state, and m_change wakes
 * Minimise and Restore when an event changes that state. Since Do waits for the platform thread, a
 * call of it on that thread would not return.
 */
#include "platform/sdl/sdl_windows.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <utility>

#include <SDL.h>

#include "kx3shell.h"
#include "platform/keys.h"

namespace plat {

namespace {

constexpr std::size_t k_MostMessages = 1000;                // a host may have windows whose messages nobody takes
constexpr auto k_Patience = std::chrono::milliseconds(500); // with a window manager that may refuse
constexpr i32 k_DefaultWidth = 640, k_DefaultHeight = 480;

// The program's texts are Latin-1, SDL's UTF-8.
std::string ToUtf8(std::string_view latin)
{
    std::string text;
    for (const char c : latin) {
        const auto code = static_cast<u8>(c);
        if (code < 0x80) {
            text += c;
        } else {
            text += static_cast<char>(0xc0 | code >> 6);
            text += static_cast<char>(0x80 | (code & 0x3f));
        }
    }
    return text;
}

// Leaves out what Latin-1 does not have.
std::string ToLatin(std::string_view text)
{
    std::string latin;
    // 0xc2 and 0xc3 lead the characters 0x80 to 0xff: for 0xc3 0xa9 the sum is 0x30e9, and the
    // cast keeps 0xe9. Other lead bytes and their continuation bytes match neither branch and drop
    // out one by one.
    for (std::size_t i = 0; i < text.size(); ++i) {
        const auto lead = static_cast<u8>(text[i]);
        if (lead < 0x80)
            latin += text[i];
        else if ((lead == 0xc2 || lead == 0xc3) && i + 1 < text.size())
            latin += static_cast<char>(lead << 6 | (text[++i] & 0x3f));
    }
    return latin;
}

// SDL shows a line as wide as it is, beyond both ends of the screen.
std::string BreakLines(std::string text)
{
    constexpr std::size_t k_Longest = 60;
    std::size_t line = 0, blank = 0;
    // A line that reaches 60 characters is broken at its last blank, which becomes the line break,
    // so the length stays the same. With blanks at 50 and 58, i = 60 breaks at 58 and the next
    // line starts at 59. A longer word stays whole.
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '\n')
            line = i + 1;
        if (text[i] == ' ')
            blank = i;
        if (i >= line + k_Longest && blank > line) {
            text[blank] = '\n';
            line = blank + 1;
        }
    }
    return text;
}

// The characters of keys for which SDL sends no text; 0: none.
u8 ControlCharacter(u8 keyCode)
{
    const bool hasOne
        = keyCode == k_KeyBackspace || keyCode == k_KeyTab || keyCode == k_KeyEnter || keyCode == k_KeyEscape;
    return hasOne ? keyCode : 0;
}

// The largest whole multiple of the picture that leaves room for a frame and a task bar.
i32 FactorFor(i32 width, i32 height)
{
    SDL_Rect usable;
    if (SDL_GetDisplayUsableBounds(0, &usable) < 0)
        return 1;
    // Of a usable 1920 by 1040, 95 percent are 1824 by 988, so a picture of 640 by 480 gets the
    // factor 2. Neither size may be 0, which Open sees to.
    return std::max(1, std::min(usable.w * 95 / 100 / width, usable.h * 95 / 100 / height));
}

// Whoever clicks or types beside a message box does not mean what stands there.
void ForgetPresses()
{
    // Pumping first brings in what the system still holds, so that it is flushed too. Releases
    // stay, so a key that went down before the box still gets its key-up message.
    SDL_PumpEvents();
    for (const u32 press : { SDL_KEYDOWN, SDL_TEXTINPUT, SDL_MOUSEBUTTONDOWN, SDL_MOUSEWHEEL })
        SDL_FlushEvent(press);
}

std::intptr_t PackRect(const Rect& rect)
{
    // Each coordinate gets 16 bits, left the lowest. The mask keeps the sign bits of a negative
    // one out of its neighbours.
    const auto word = [](i32 value, int place) { return static_cast<std::intptr_t>(value & 0xffff) << 16 * place; };
    return word(rect.left, 0) | word(rect.top, 1) | word(rect.right, 2) | word(rect.bottom, 3);
}

} // namespace

SdlWindows::SdlWindows(SdlThread& thread, ThreadClock& clock, SdlDisplay& display, SdlInput& input)
    : m_thread(thread)
    , m_clock(clock)
    , m_display(display)
    , m_input(input)
{ }

void SdlWindows::Begin()
{
    if (!SDL_WasInit(SDL_INIT_VIDEO))
        return;
    m_hostPointer = SDL_ShowCursor(SDL_QUERY);
    m_pointerShown = m_hostPointer == SDL_ENABLE;
    // Asked before SDL_StartTextInput, which would make the answer true whatever the host had.
    m_hostTypes = SDL_IsTextInputActive();
    SDL_StartTextInput();
    if (SDL_Window* window = SDL_GetKeyboardFocus()) // the host's
        SetForeground(SDL_GetWindowID(window));
}

void SdlWindows::End()
{
    for (const WindowId id : m_own) {
        m_display.Forget(id);
        SDL_DestroyWindow(SDL_GetWindowFromID(id));
    }
    if (!SDL_WasInit(SDL_INIT_VIDEO))
        return;
    SDL_ShowCursor(m_hostPointer);
    if (!m_hostTypes)
        SDL_StopTextInput();
}

// ---- windows ---------------------------------------------------------------------------------------------------

WindowId SdlWindows::Open(std::string_view title, i32 width, i32 height)
{
    if (width < 1 || height < 1)
        width = k_DefaultWidth, height = k_DefaultHeight;

    // Stays 0 when SDL creates no window, and also when the display is lost and the job is
    // answered without being run.
    WindowId id = 0;
    m_thread.Do([&] {
        const i32 factor = FactorFor(width, height);
        SDL_Window* window = SDL_CreateWindow(ToUtf8(title).c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
            factor * width, factor * height, SDL_WINDOW_RESIZABLE);
        if (!window)
            return;
        SDL_SetWindowMinimumSize(window, width, height);
        SDL_SetWindowData(window, SdlDisplay::k_OwnWindow, this);
        id = SDL_GetWindowID(window);
        m_own.insert(id);
        SetForeground(id); // the window manager's word follows, and nobody should wait for it
    });
    return id;
}

void SdlWindows::Close(WindowId id)
{
    m_thread.Do([=, this] {
        m_display.Forget(id);
        if (m_own.erase(id) > 0)
            SDL_DestroyWindow(SDL_GetWindowFromID(id));
    });
    std::lock_guard lock(m_mutex);
    // After the job, since the platform thread may add messages for this window until it is
    // destroyed.
    std::erase_if(m_messages, [=](const Message& message) { return message.window == id; });
    // 0 rather than nothing: nothing means that the player is in another program, and TakeFocus
    // would then not raise the program's next window.
    if (m_foreground == id)
        m_foreground = 0;
}

void SdlWindows::Minimise(WindowId id)
{
    m_thread.Do([=] {
        if (SDL_Window* window = SDL_GetWindowFromID(id))
            SDL_MinimizeWindow(window);
    });
    std::unique_lock lock(m_mutex);
    // The state changes when the platform thread meets SDL's event, so the caller waits for that,
    // but no longer than k_Patience.
    m_change.wait_for(lock, k_Patience, [=, this] { return m_minimised.contains(id); });
}

bool SdlWindows::Restore(WindowId id)
{
    bool exists = false;
    m_thread.Do([&] {
        SDL_Window* window = SDL_GetWindowFromID(id);
        exists = window;
        if (!window)
            return;
        SDL_RestoreWindow(window);
        SDL_RaiseWindow(window);
    });
    std::unique_lock lock(m_mutex);
    // A missing window gives false at once. Otherwise focus and restored state may be reported in
    // either order, and both must hold.
    return exists
        && m_change.wait_for(lock, k_Patience, [=, this] { return m_foreground == id && !m_minimised.contains(id); });
}

bool SdlWindows::IsMinimised(WindowId id) const
{
    std::lock_guard lock(m_mutex);
    return m_minimised.contains(id);
}

bool SdlWindows::IsForeground(WindowId id) const
{
    std::lock_guard lock(m_mutex);
    // m_foreground may itself be 0, when no window is known to be in front, and an id of 0 would
    // match it.
    return id != 0 && m_foreground == id;
}

// Between windows of the program only: what the player does in other programs stays as it is.
void SdlWindows::TakeFocus(WindowId id)
{
    {
        std::lock_guard lock(m_mutex);
        if (!m_foreground || m_foreground == id)
            return;
    }
    m_thread.Post([=] {
        if (SDL_Window* window = SDL_GetWindowFromID(id))
            SDL_RaiseWindow(window);
    });
}

void SdlWindows::ShowPointer(bool shown)
{
    {
        std::lock_guard lock(m_mutex);
        if (std::exchange(m_pointerShown, shown) == shown)
            return;
    }
    m_thread.Post([=] { SDL_ShowCursor(shown ? SDL_ENABLE : SDL_DISABLE); });
}

Answer SdlWindows::Ask(WindowId owner, Alert alert, std::string_view title, std::string_view text, bool withCancel)
{
    constexpr int k_Ok = 1, k_Cancel = 2;
    // Lines are broken while a character is still one byte; in UTF-8 an accented letter would
    // count twice.
    const std::string name = ToUtf8(title), question = ToUtf8(BreakLines(std::string(text)));
    const u32 kind = alert == Alert::Stop ? SDL_MESSAGEBOX_ERROR
        : alert == Alert::Warning         ? SDL_MESSAGEBOX_WARNING
                                          : SDL_MESSAGEBOX_INFORMATION;
    const u32 onEscape = SDL_MESSAGEBOX_BUTTON_ESCAPEKEY_DEFAULT, onReturn = SDL_MESSAGEBOX_BUTTON_RETURNKEY_DEFAULT;
    // A box without Cancel takes just the first entry, so OK must then answer to Escape as well as
    // to Return.
    const SDL_MessageBoxButtonData k_Buttons[]
        = { { withCancel ? onReturn : onReturn | onEscape, k_Ok, "OK" }, { onEscape, k_Cancel, "Cancel" } };

    int pressed = k_Ok;
    m_thread.Do([&] {
        while (m_display.Show() != UINT32_MAX) // behind the box stands the page that it is about
            SDL_Delay(1);
        // SDL shows the box from another process, which gets no click while a full screen holds the pointer.
        SDL_Window* front = SDL_GetKeyboardFocus();
        const bool holdsPointer = front && SDL_GetWindowMouseGrab(front);
        if (holdsPointer)
            SDL_SetWindowMouseGrab(front, SDL_FALSE);
        SDL_Window* window = SDL_GetWindowFromID(owner);
        const SDL_MessageBoxData box { kind | SDL_MESSAGEBOX_BUTTONS_LEFT_TO_RIGHT, window ? window : front,
            name.c_str(), question.c_str(), withCancel ? 2 : 1, k_Buttons, nullptr };
        if (SDL_ShowMessageBox(&box, &pressed) < 0) // there is no display
            std::fprintf(stderr, "%s: %s\n", name.c_str(), ToUtf8(text).c_str());
        ForgetPresses();
        if (holdsPointer)
            SDL_SetWindowMouseGrab(front, SDL_TRUE);
    });
    return withCancel && pressed != k_Ok ? Answer::Cancel : Answer::Ok;
}

// ---- messages --------------------------------------------------------------------------------------------------

bool SdlWindows::Next(WindowId id, Message& message)
{
    std::lock_guard lock(m_mutex);
    // The oldest message for this window or for window 0, which goes to whoever asks first.
    // Messages for other windows keep their places.
    const auto found = std::ranges::find_if(
        m_messages, [=](const Message& waiting) { return waiting.window == id || waiting.window == 0; });
    if (found == m_messages.end())
        return false;
    message = *found;
    m_messages.erase(found);
    return true;
}

void SdlWindows::Post(const Message& message)
{
    {
        std::lock_guard lock(m_mutex);
        if (m_messages.size() == k_MostMessages)
            m_messages.pop_front();
        m_messages.push_back(message);
    }
    m_clock.Wake();
}

// For what says the same as often as it is said.
void SdlWindows::PostOnce(const Message& message)
{
    {
        std::lock_guard lock(m_mutex);
        const auto isSame
            = [&](const Message& waiting) { return waiting.window == message.window && waiting.code == message.code; };
        if (std::ranges::any_of(m_messages, isSame))
            return;
    }
    // The lock is given back first, because Post takes the same mutex, which is not recursive.
    Post(message);
}

void SdlWindows::Default(const Message& message)
{
    if (message.code == k_MsgPointerQuery)
        ShowPointer(true);
}

// ---- events ----------------------------------------------------------------------------------------------------

void SdlWindows::SetForeground(std::optional<WindowId> window)
{
    std::optional<WindowId> before = window;
    {
        std::lock_guard lock(m_mutex);
        std::swap(m_foreground, before);
    }
    // Open reports its window early. When SDL's own focus event follows, old and new are equal,
    // and no second k_MsgActivated goes out.
    if (window == before)
        return;
    m_change.notify_all();
    m_input.SetForeground(window);
    const WindowId from = before.value_or(0), to = window.value_or(0);
    // From window 3 to 5, first 3 gets k_MsgDeactivated with 5, then 5 gets k_MsgActivated with 3.
    // Another program counts as 0 and gets no message.
    if (from)
        Post({ from, k_MsgDeactivated, 0, to });
    if (to)
        Post({ to, k_MsgActivated, 0, from });
}

void SdlWindows::SetMinimised(WindowId id, bool minimised)
{
    {
        std::lock_guard lock(m_mutex);
        if (minimised)
            m_minimised.insert(id);
        else
            m_minimised.erase(id);
    }
    m_change.notify_all();
}

void SdlWindows::OnEvent(const SDL_Event& event)
{
    switch (event.type) {
    case SDL_WINDOWEVENT: OnWindowEvent(event.window); break;
    case SDL_KEYDOWN:
    case SDL_KEYUP: OnKey(event.key); break;
    case SDL_TEXTINPUT:
        for (const char c : ToLatin(event.text.text))
            Post({ event.text.windowID, k_MsgChar, static_cast<u8>(c), 0 });
        break;
    case SDL_MOUSEMOTION: PostOnce({ event.motion.windowID, k_MsgPointerQuery, 0, 0 }); break;
    case SDL_QUIT: OnDisplayLost(); break;
    }
}

void SdlWindows::OnDisplayLost()
{
    // SdlThread::OutliveDisplay calls this again and again until the program stops the thread, and
    // PostOnce keeps the close messages from piling up. The display may be lost inside an SDL call
    // that does not return, so m_mutex must not be held during one, or this would wait for ever.
    PostOnce({ m_display.MainWindow(), k_MsgClose, 0, 0 });
}

void SdlWindows::OnWindowEvent(const SDL_WindowEvent& event)
{
    const WindowId id = event.windowID;
    SDL_Window* window = SDL_GetWindowFromID(id);
    if (!window)
        return; // closed meanwhile
    switch (event.event) {
    case SDL_WINDOWEVENT_CLOSE: Post({ id, k_MsgClose, 0, 0 }); break;
    case SDL_WINDOWEVENT_EXPOSED: PostOnce({ id, k_MsgPaint, 0, PackRect(m_display.VisibleRect(window)) }); break;
    case SDL_WINDOWEVENT_MINIMIZED: SetMinimised(id, true); break;
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_MAXIMIZED: SetMinimised(id, false); break;
    case SDL_WINDOWEVENT_FOCUS_GAINED: SetForeground(id); break;
    case SDL_WINDOWEVENT_FOCUS_LOST:
        // The focus may have gone to another window of this process; without one, the player is in
        // another program.
        if (SDL_Window* other = SDL_GetKeyboardFocus())
            SetForeground(SDL_GetWindowID(other));
        else
            SetForeground(std::nullopt);
        break;
    }
}

// One message for each press, however long it lasts; characters repeat.
void SdlWindows::OnKey(const SDL_KeyboardEvent& event)
{
    const Key* key = FindKeyBySdl(event.keysym.scancode);
    if (!key)
        return;
    const bool withAlt = event.keysym.mod & KMOD_ALT;
    if (event.type == SDL_KEYUP) {
        Post({ event.windowID, withAlt ? k_MsgSystemKeyUp : k_MsgKeyUp, key->code, 0 });
        return;
    }
    if (withAlt)
        return;
    if (!event.repeat)
        Post({ event.windowID, k_MsgKeyDown, key->code, 0 });
    // Backspace held through three repeats gives one k_MsgKeyDown and four k_MsgChar. Keys that
    // print get their characters from SDL_TEXTINPUT.
    if (const u8 character = ControlCharacter(key->code))
        Post({ event.windowID, k_MsgChar, character, 0 });
}

} // namespace plat
