/*
 * Keeps a list of windows, one message queue for all of them and the foreground, without drawing
 * anything. Calls of the program and acts of the player both end in SetForeground, Uncover or Put,
 * which queue the messages that Next hands out. The foreground has three states: a window's id, 0
 * when the program has it without a window, and nothing when another program has it. Private
 * helpers expect their caller to hold m_mutex.
 */
#include "platform/headless/headless_windows.h"
#include "kx3shell.h"

#include <algorithm>
#include <utility>

namespace plat {

HeadlessWindows::HeadlessWindows(Journal& journal, HeadlessClock& clock, HeadlessInput& input, Options options)
    : m_journal(journal)
    , m_clock(clock)
    , m_input(input)
    , m_options(options)
{ }

// The pointer leads into the vector, so it is good only until a window is opened or closed.
const HeadlessWindows::Window* HeadlessWindows::FindWindow(WindowId id) const
{
    const auto found = std::ranges::find(m_windows, id, &Window::id);
    return found == m_windows.end() ? nullptr : &*found;
}

HeadlessWindows::Window* HeadlessWindows::FindWindow(WindowId id)
{
    return const_cast<Window*>(std::as_const(*this).FindWindow(id));
}

// Queues a message and wakes the clock, so that whoever waits there can look at the queue.
void HeadlessWindows::Put(const Message& message)
{
    const auto asksTheSame
        = [&](const Message& waiting) { return waiting.window == message.window && waiting.code == k_MsgPointerQuery; };
    // One waiting pointer query for each window is enough: ten moves before the next look leave a
    // single one, and the others don't show in the trace either.
    if (message.code == k_MsgPointerQuery && std::ranges::any_of(m_messages, asksTheSame))
        return;
    m_journal.Note("message %u to %u: %llx %llx", message.code, message.window,
        static_cast<unsigned long long>(message.a), static_cast<unsigned long long>(message.b));
    m_messages.push_back(message);
    m_clock.Wake();
}

void HeadlessWindows::SetForeground(std::optional<WindowId> window)
{
    if (window == m_foreground)
        return;
    // Both 0 and nothing become 0 here, as neither has a window to tell. Going from no window to
    // window 1 therefore queues only its activation, and going from 1 to 2 tells 1 first, then 2.
    const WindowId before = m_foreground.value_or(0), after = window.value_or(0);
    m_foreground = window;
    // Going to another program leaves this as it was, which is how SwitchBack knows where to
    // return.
    m_lastForeground = window.value_or(m_lastForeground);
    if (before)
        Put({ before, k_MsgDeactivated, 0, after });
    if (after)
        Put({ after, k_MsgActivated, 0, before });
    m_input.SetForeground(window);
}

void HeadlessWindows::Uncover(const Window& window)
{
    // Width goes to bits 32 to 47 and height to those from 48 on, while the lower half stays 0:
    // 640 by 480 gives 0x01E0028000000000. The mask keeps a width from running into the height,
    // and the casts come before the shifts because 32 bits would be too few for them.
    const std::intptr_t wholeWindow
        = static_cast<std::intptr_t>(window.width & 0xFFFF) << 32 | static_cast<std::intptr_t>(window.height) << 48;
    Put({ window.id, k_MsgPaint, 0, wholeWindow });
}

WindowId HeadlessWindows::Open(std::string_view title, i32 width, i32 height)
{
    m_journal.CheckNoScreenLock("A window was opened");
    std::lock_guard lock(m_mutex);
    if (m_options.refusesToOpen)
        return 0;
    m_journal.Note("window \"%.*s\"", static_cast<int>(title.size()), title.data());
    // Ids count up from 1 and are not given again after Close, so 0 is free to mean no window.
    m_windows.push_back({ ++m_lastId, width, height });
    // A new window takes the foreground even from another program. Its activation is queued before
    // its paint message.
    SetForeground(m_lastId);
    Uncover(m_windows.back());
    return m_lastId;
}

void HeadlessWindows::Close(WindowId id)
{
    m_journal.CheckNoScreenLock("A window was closed");
    std::lock_guard lock(m_mutex);
    if (!FindWindow(id))
        return;
    m_journal.Note("window %u closed", id);
    std::erase_if(m_windows, [=](const Window& window) { return window.id == id; });
    // The foreground goes to the youngest window that is left, or to 0 if there is none.
    if (m_foreground == id)
        SetForeground(m_windows.empty() ? 0 : m_windows.back().id);
    // Has to come last: SetForeground has just queued a deactivation for the closed window, and
    // that must go too.
    std::erase_if(m_messages, [=](const Message& message) { return message.window == id; });
}

bool HeadlessWindows::Next(WindowId id, Message& message)
{
    m_journal.CheckNoScreenLock("A message was taken");
    std::lock_guard lock(m_mutex);
    // A message to window 0 belongs to nobody in particular, so whichever window asks first takes
    // it. Messages for other windows keep their places.
    const auto isMine = [=](const Message& waiting) { return waiting.window == id || waiting.window == 0; };
    const auto found = std::ranges::find_if(m_messages, isMine);
    if (found == m_messages.end())
        return false;
    message = *found;
    m_messages.erase(found);
    return true;
}

void HeadlessWindows::Post(const Message& message)
{
    std::lock_guard lock(m_mutex);
    Put(message);
}

// For messages that the program leaves alone. An unanswered pointer query brings the pointer back
// if it was hidden.
void HeadlessWindows::Default(const Message& message)
{
    if (message.code == k_MsgPointerQuery)
        ShowPointer(true);
}

void HeadlessWindows::Minimise(WindowId id)
{
    m_journal.CheckNoScreenLock("A window was minimised");
    std::lock_guard lock(m_mutex);
    Window* window = FindWindow(id);
    if (!window || window->minimised || m_options.refusesToMinimise)
        return;
    m_journal.Note("window %u minimised", id);
    window->minimised = true;
    // No other window of the program moves up. The id stays in m_lastForeground, so SwitchBack
    // restores this window.
    if (m_foreground == id)
        SetForeground(std::nullopt);
}

// True also for a window that was not minimised; it then only comes to the foreground.
bool HeadlessWindows::Restore(WindowId id)
{
    m_journal.CheckNoScreenLock("A window was restored");
    std::lock_guard lock(m_mutex);
    Window* window = FindWindow(id);
    if (!window || m_options.refusesToMinimise)
        return false;
    SwitchTo(*window);
    return true;
}

bool HeadlessWindows::IsMinimised(WindowId id) const
{
    std::lock_guard lock(m_mutex);
    const Window* window = FindWindow(id);
    return window && window->minimised;
}

bool HeadlessWindows::IsForeground(WindowId id) const
{
    std::lock_guard lock(m_mutex);
    // Without the first test, id 0 would count as foreground while the program has no window.
    return id != 0 && m_foreground == id;
}

void HeadlessWindows::TakeFocus(WindowId id)
{
    m_journal.CheckNoScreenLock("The focus was taken");
    std::lock_guard lock(m_mutex);
    const Window* window = FindWindow(id);
    // Tests whether there is a value, not whether it is 0: a window may take the focus within the
    // program, but not from another program.
    if (m_foreground && window && !window->minimised)
        SetForeground(id);
}

void HeadlessWindows::ShowPointer(bool shown)
{
    m_journal.CheckNoScreenLock("The pointer was shown or hidden");
    std::lock_guard lock(m_mutex);
    if (shown != m_pointerShown)
        m_journal.Note("pointer %s", shown ? "shown" : "hidden");
    m_pointerShown = shown;
}

Point HeadlessWindows::PointerPosition() const
{
    std::lock_guard lock(m_mutex);
    return m_input.AskPointer();
}

void HeadlessWindows::MovePointer(Point position)
{
    m_journal.CheckNoScreenLock("The pointer was moved");
    std::lock_guard lock(m_mutex);
    m_input.PutPointer(position);
}

// Never waits for the player. The answer is the oldest one left by AnswerNext, or Ok if none is
// left, and withCancel is recorded without limiting it.
Answer HeadlessWindows::Ask(WindowId, Alert alert, std::string_view title, std::string_view text, bool withCancel)
{
    m_journal.CheckNoScreenLock("A message box was shown");
    std::lock_guard lock(m_mutex);
    Answer answer = Answer::Ok;
    if (!m_answers.empty()) {
        answer = m_answers.front();
        m_answers.pop_front();
    }
    m_journal.Note(
        "box \"%.*s\": %.*s", static_cast<int>(title.size()), title.data(), static_cast<int>(text.size()), text.data());
    m_boxes.push_back({ alert, std::string(title), std::string(text), withCancel, answer });
    return answer;
}

WindowId HeadlessWindows::GetForeground() const
{
    std::lock_guard lock(m_mutex);
    return m_foreground.value_or(0);
}

void HeadlessWindows::SwitchAway()
{
    std::lock_guard lock(m_mutex);
    SetForeground(std::nullopt);
}

// If the last window has been closed meanwhile, the program gets the foreground back without a
// window.
void HeadlessWindows::SwitchBack()
{
    std::lock_guard lock(m_mutex);
    if (Window* window = FindWindow(m_lastForeground))
        SwitchTo(*window);
    else
        SetForeground(0);
}

void HeadlessWindows::SwitchTo(Window& window)
{
    // Clears the flag and tells its old value in one step, so only a window that really was
    // minimised gets a paint message, here ahead of its activation.
    if (std::exchange(window.minimised, false))
        Uncover(window);
    SetForeground(window.id);
}

void HeadlessWindows::AnswerNext(Answer answer)
{
    std::lock_guard lock(m_mutex);
    m_answers.push_back(answer);
}

std::vector<Box> HeadlessWindows::GetBoxes() const
{
    std::lock_guard lock(m_mutex);
    return m_boxes;
}

bool HeadlessWindows::IsPointerShown() const
{
    std::lock_guard lock(m_mutex);
    return m_pointerShown;
}

} // namespace plat
