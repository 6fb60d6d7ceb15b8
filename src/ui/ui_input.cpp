// One frame of the UI root: every region ticks, then mouse, keyboard, stick and posted actions get their turn.
#include "core/base/run_reset.h"
#include "kx3shell.h"
#include "media/input/mouse.h"
#include "ui/control.h"
#include "ui/ui.h"
#include "ui/window.h"

#include <algorithm>

static constexpr u32 k_ScanTab = 15;

static bool g_TabLatch = false; // the Tab key is held: one press moves the focus once

// An impatient hand clicks twice where once is meant. What the first click has brought on the screen does not see the
// second one.
class QuickPresses
{
public:
    void Follow(const ozu_MouseEvent& event, bool pressed)
    {
        if (!pressed)
            return;
        m_isQuick = event.time - m_last < k_Quick;
        m_last = event.time;
        if (!m_isQuick)
            m_first = event.time;
    }
    bool IsMeantFor(const ozu_Window& window) const
    {
        const u32 now = plat::NowMs(); // the clock may have wrapped
        return !m_isQuick || now - window.GetShownTime() >= now - m_first;
    }

private:
    static constexpr u32 k_Quick = 200; // after the press before

    bool m_isQuick = false;
    u32 m_last = 0 - k_Quick;
    u32 m_first = 0; // of those that followed each other quickly
};

static QuickPresses g_QuickPresses;

static const RunReset k_Reset { [] {
    g_TabLatch = false;
    g_QuickPresses = {};
} };

void ozu_UI::RunFrame()
{
    TickAll(nullptr);
    ProcessMouse({});
    ProcessKeyboard();
    if (m_joystick != nullptr)
        ProcessJoystick();
    RunPostedActions();
    Present();
}

// A tick may change the tree that is being walked: what is gone is passed over, and a change among the windows ends the
// walk for this frame.
void ozu_UI::TickAll(ozu_Region* region)
{
    if (region != nullptr) {
        region->Tick();
        for (auto position = IsLive(region) ? region->GetChildren().GetHeadPosition() : nullptr; position != nullptr;) {
            ozu_Region* child = region->GetChildren().GetNext(position);
            if (IsLive(child))
                TickAll(child);
            if (!IsLive(region))
                break;
        }
        return;
    }

    for (auto position = m_children.GetTailPosition(); position != nullptr;) {
        ozu_Region* window = position->value;
        TickAll(window);
        if (TakeChildrenChanged())
            break;
        // Only now: the next one may have been a tip, which comes and goes unnoticed.
        position = m_children.Find(window);
        if (position != nullptr)
            position = position->prev;
    }
}

// ---- mouse --------------------------------------------------------------------------------------------------------

static bool IsPressed(const ozu_MouseEvent& event)
{
    return event.leftButton != 0 || event.rightButton != 0;
}

i32 ozu_UI::ProcessMouse(std::span<ozu_MouseEvent> events)
{
    // Not static: a handler may run a frame of its own.
    std::array<ozu_MouseEvent, ozu_Mouse::k_QueueSize> queued;
    if (events.empty() && m_mouse != nullptr) {
        if (m_mouse->TakeInterruption())
            ForgetMouse();
        events = std::span(queued).first(static_cast<std::size_t>(m_mouse->TakeEvents(queued)));
    }

    MarkRepeatedEvents(events);
    i32 result = input::k_Unhandled;
    for (ozu_MouseEvent& event : events) {
        result = DispatchMouse(event);
        if (TakeChildrenChanged()) {
            SkipMouseEvents(events.last(event.remaining));
            break;
        }
    }
    return result;
}

i32 ozu_UI::DispatchMouse(ozu_MouseEvent& event)
{
    const bool wasPressed = IsPressed(m_lastMouseEvent);
    m_pressTaken = m_pressTaken && wasPressed;
    event.duringPress = m_pressTaken && IsPressed(event);
    g_QuickPresses.Follow(event, IsPressed(event) && !wasPressed);
    const ozu_Window* written = g_pFocusControl != nullptr ? g_pFocusControl->GetOwnerWindow() : nullptr;
    if (written != nullptr && !g_QuickPresses.IsMeantFor(*written))
        event.duringPress = true; // it does not take the keys away from there either
    event.turned = event.wheel - m_lastMouseEvent.wheel;
    m_lastMouseEvent = event;

    SetMouseCapture(nullptr, false);
    m_childrenChanged = false;
    i32 result = input::k_Unhandled;
    for (auto position = m_children.GetHeadPosition(); position != nullptr;) {
        auto* window = static_cast<ozu_Window*>(position->value);
        if (!window->IsHidden() && window->GetLayer() != ozu_Window::k_TipLayer) {
            if (!g_QuickPresses.IsMeantFor(*window) && window->HitTest(event.x, event.y))
                event.duringPress = true; // also for what lies behind it
            result = window->ProcessMouseEvent(event, !window->IsFrozen());
            if (m_childrenChanged)
                return result;
            position = m_children.Find(window); // as above
            if (position == nullptr)
                break;
        }
        position = position->next;
    }

    // Its release has been seen by everybody: a control that is engaged still would lock out all others.
    if (!IsPressed(event) && !wasPressed && g_pEngagedControl != nullptr)
        g_pEngagedControl->Disengage();
    return result;
}

// The windows have changed. What the player did meanwhile was meant for those that he saw: a button that went down then
// presses nothing, and the wheel scrolls nothing.
void ozu_UI::SkipMouseEvents(std::span<const ozu_MouseEvent> events)
{
    std::array<ozu_MouseEvent, ozu_Mouse::k_QueueSize> queued;
    const i32 count = m_mouse != nullptr ? m_mouse->TakeEvents(queued) : 0;
    if (count != 0)
        events = std::span(queued).first(static_cast<std::size_t>(count));
    if (events.empty())
        return;
    const ozu_MouseEvent& last = events.back();
    m_lastMouseEvent.wheel = last.wheel;
    if (IsPressed(last)) {
        m_lastMouseEvent.leftButton = last.leftButton;
        m_lastMouseEvent.rightButton = last.rightButton;
        m_pressTaken = true;
    }
}

void ozu_UI::ForgetMouse()
{
    if (g_pEngagedControl != nullptr)
        g_pEngagedControl->CancelPress();
    for (ozu_Region* window : m_children)
        static_cast<ozu_Window*>(window)->EndDrag();
    if (m_mouse == nullptr)
        return;
    std::array<ozu_MouseEvent, ozu_Mouse::k_QueueSize> queued;
    m_mouse->TakeEvents(queued);
    m_lastMouseEvent = m_mouse->GetState();
    m_pressTaken = true;
}

void ozu_UI::ForgetInput()
{
    ForgetMouse();
    while (m_keyboard != nullptr && m_keyboard->Poll() == result::k_Ok) { }
    if (g_pFocusControl != nullptr)
        g_pFocusControl->CancelPress();
}

void ozu_UI::MarkRepeatedEvents(std::span<ozu_MouseEvent> events)
{
    const auto sameButtons = [](const ozu_MouseEvent& a, const ozu_MouseEvent& b) {
        return a.leftButton == b.leftButton && a.rightButton == b.rightButton;
    };
    for (std::size_t i = events.size(); i-- != 0;) {
        const bool last = i + 1 == events.size();
        events[i].runLength = !last && sameButtons(events[i], events[i + 1]) ? events[i + 1].runLength + 1 : 0;
        events[i].remaining = last ? 0 : events[i + 1].remaining + 1;
    }
}

// ---- keyboard and stick -------------------------------------------------------------------------------------------

bool ozu_UI::CanReach(const ozu_Window& window) const
{
    if (window.GetParent() != this)
        return true;
    for (const ozu_Region* region : m_children) {
        if (region == &window)
            break;
        if (!region->IsHidden() && static_cast<const ozu_Window*>(region)->IsModal())
            return false;
    }
    return true;
}

ozu_Control* ozu_UI::GetFocus()
{
    // A modal window may have come in front of it.
    const ozu_Window* window = g_pFocusControl != nullptr ? g_pFocusControl->GetOwnerWindow() : nullptr;
    if (window != nullptr && !g_pUI->CanReach(*window))
        g_pFocusControl->DropFocus();
    return g_pFocusControl;
}

i32 ozu_UI::ProcessKeyboard()
{
    if (m_keyboard == nullptr)
        return input::k_Unhandled;

    m_keyboard->Poll();
    const ozu_KeyEvent key = m_keyboard->GetKeyEvent();
    i32 result = input::k_Unhandled;
    if (ozu_Control* focus = GetFocus()) {
        result = focus->ProcessKeyboard(key);
        if (TakeChildrenChanged())
            return result;
    }

    if (key.scanCode != k_ScanTab)
        return result;
    if (key.down == 0) {
        g_TabLatch = false;
    } else if (!g_TabLatch) {
        m_tabPosition = GetNextTabPosition();
        if (m_tabPosition != nullptr)
            m_tabPosition->TakeFocus();
        g_TabLatch = true;
    }
    return result;
}

// What can be used with the keys. The parts of a control are not: it sees to them itself.
static void ListTabPositions(const ozu_Region& parent, std::vector<ozu_Control*>* controls)
{
    for (ozu_Region* child : parent.GetChildren()) {
        auto* control = static_cast<ozu_Control*>(child);
        if (!control->IsHidden() && !control->IsDisabled() && !control->IsBlind())
            controls->push_back(control);
        if (!control->IsComposite())
            ListTabPositions(*control, controls);
    }
}

ozu_Control* ozu_UI::GetNextTabPosition() const
{
    std::vector<ozu_Control*> controls;
    for (const ozu_Region* region : m_children) {
        const auto* window = static_cast<const ozu_Window*>(region);
        if (!window->IsHidden() && window->GetLayer() != ozu_Window::k_TipLayer && CanReach(*window))
            ListTabPositions(*window, &controls);
    }
    if (controls.empty())
        return nullptr;

    // The focus may be on a part of the one that Tab knows.
    const ozu_Region* last = g_pFocusControl != nullptr ? g_pFocusControl : m_tabPosition;
    auto found = controls.end();
    for (; last != nullptr && found == controls.end(); last = last->GetParent())
        found = std::ranges::find(controls, last);
    return found == controls.end() || found + 1 == controls.end() ? controls.front() : found[1];
}

i32 ozu_UI::ProcessJoystick()
{
    if (m_joystick == nullptr)
        return input::k_Unhandled;

    m_joystick->Poll();
    ozu_Control* focus = GetFocus();
    if (focus == nullptr)
        return input::k_Unhandled;

    const i32 result = focus->ProcessJoystick(m_joystick->GetJoystickEvent());
    TakeChildrenChanged();
    return result;
}

// ---- posted actions -----------------------------------------------------------------------------------------------

void ozu_UI::PostAction(ozu_Action* action)
{
    if (action != nullptr)
        m_postedActions.AddTail(action);
}

void ozu_UI::RunPostedActions()
{
    // What is posted meanwhile waits for the next frame. An action that runs a frame itself may empty the queue.
    for (u32 left = m_postedActions.GetCount(); left != 0 && !m_postedActions.IsEmpty(); --left) {
        const std::unique_ptr<ozu_Action> action(m_postedActions.RemoveHead());
        action->Execute(nullptr, 0, 0);
    }
}

// ---- messages of the window ---------------------------------------------------------------------------------------

i32 ozu_UI::OnWindowMessage(const plat::Message& message)
{
    if (message.window != GetWindow())
        return input::k_Unhandled;

    ozu_Control* focus = GetFocus();
    if (focus != nullptr && !focus->IsHidden() && !focus->IsDisabled() && !focus->IsFrozen())
        focus->OnWindowMessage(message);

    if (message.code == k_MsgPaint) {
        const auto word = [&](int index) { return static_cast<i32>(message.b >> (16 * index) & 0xFFFF); };
        const RECT uncovered { word(0), word(1), word(2), word(3) };
        InvalidateAll(&uncovered);
        return input::k_Handled;
    }
    if (message.code == k_MsgPointerQuery) {
        const bool drawsPointer = m_mouse != nullptr && m_mouse->GetSuspendDepth() == 0;
        plat::Current().GetWindows().ShowPointer(!drawsPointer);
        return input::k_Handled;
    }
    return input::k_Unhandled;
}
