// One frame of the UI root: every region ticks, then mouse, keyboard, stick and posted actions get their turn.
#include "core/base/run_reset.h"
#include "core/ui/control.h"
#include "core/ui/ui.h"
#include "core/ui/window.h"
#include "media/input/mouse.h"

static constexpr u32 k_ScanTab = 15;

static bool g_TabLatch = false; // the Tab key is held: one press moves the focus once

static const RunReset k_Reset { [] { g_TabLatch = false; } };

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
        TickAll(m_children.GetPrev(position));
        if (TakeChildrenChanged())
            break;
    }
}

// ---- mouse --------------------------------------------------------------------------------------------------------

i32 ozu_UI::ProcessMouse(std::span<ozu_MouseEvent> events)
{
    // Not static: a handler may run a frame of its own.
    std::array<ozu_MouseEvent, ozu_Mouse::k_QueueSize> queued;
    if (events.empty() && m_mouse != nullptr)
        events = std::span(queued).first(static_cast<std::size_t>(m_mouse->TakeEvents(queued)));

    MarkRepeatedEvents(events);
    i32 result = input::k_Unhandled;
    for (ozu_MouseEvent& event : events) {
        event.turned = event.wheel - std::exchange(m_wheel, event.wheel);
        result = DispatchMouse(event);
        // The rest was meant for windows that are elsewhere now. What the buttons did is seen with the next event.
        if (TakeChildrenChanged())
            break;
    }
    return result;
}

i32 ozu_UI::DispatchMouse(const ozu_MouseEvent& event)
{
    const bool buttonDown = event.leftButton != 0 || event.rightButton != 0;
    const bool buttonWasDown = std::exchange(m_buttonWasDown, buttonDown);

    SetMouseCapture(nullptr, false);
    i32 result = input::k_Unhandled;
    for (auto position = m_children.GetHeadPosition(); position != nullptr;) {
        auto* window = static_cast<ozu_Window*>(m_children.GetNext(position));
        if (window->IsHidden() || window->GetLayer() == ozu_Window::k_TipLayer)
            continue;
        result = window->ProcessMouseEvent(event, !window->IsFrozen());
        if (m_childrenChanged)
            return result;
        // A window that was put together just now has not come that far itself.
        if (window->IsModal() && g_pMouseCapture == nullptr)
            SetMouseCapture(window, false);
    }

    // Its release has been seen by everybody: a control that is engaged still would lock out all others.
    if (!buttonDown && !buttonWasDown && g_pEngagedControl != nullptr)
        g_pEngagedControl->Disengage();
    return result;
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

i32 ozu_UI::ProcessKeyboard()
{
    if (m_keyboard == nullptr)
        return input::k_Unhandled;

    m_keyboard->Poll();
    const ozu_KeyEvent key = m_keyboard->GetKeyEvent();
    i32 result = input::k_Unhandled;
    if (g_pFocusControl != nullptr) {
        result = g_pFocusControl->ProcessKeyboard(key);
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

ozu_Control* ozu_UI::GetNextTabPosition() const
{
    const ozu_Region* last = g_pFocusControl != nullptr ? g_pFocusControl : m_tabPosition;
    const ozu_Region* parent = last != nullptr ? last->GetParent() : nullptr;
    if (parent == nullptr)
        parent = m_children.GetHead();
    if (parent == nullptr)
        return nullptr;

    const auto& siblings = parent->GetChildren();
    auto position = siblings.Find(const_cast<ozu_Region*>(last));
    if (position != nullptr)
        siblings.GetNext(position);
    return static_cast<ozu_Control*>(position != nullptr ? position->value : siblings.GetHead());
}

i32 ozu_UI::ProcessJoystick()
{
    if (m_joystick == nullptr)
        return input::k_Unhandled;

    m_joystick->Poll();
    if (g_pFocusControl == nullptr)
        return input::k_Unhandled;

    const i32 result = g_pFocusControl->ProcessJoystick(m_joystick->GetJoystickEvent());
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

    ozu_Control* focus = g_pFocusControl;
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
