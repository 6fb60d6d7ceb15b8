// The way of a mouse event through the regions: children before their parents, the front before the back. Each region
// compares the event with the last one it saw and calls the handlers for the difference.
#include "ui/layout_editor.h"
#include "ui/region.h"
#include "ui/ui.h"

#include <algorithm>

// ---- the walk -------------------------------------------------------------------------------------------------

i32 ozu_Region::ProcessMouseEvent(const ozu_MouseEvent& event, bool active)
{
    m_inputResult = input::k_Unhandled;
    m_childrenChanged = false; // what has changed since the last event does not end this one
    const bool goesOn = (!active || Call(&ozu_Region::BeginInput, event)) && PassToChildren(event, active)
        && (!active || Call(&ozu_Region::OnInput, event))
        && DispatchMouse(event, active && !m_hidden && !m_disabled && !m_frozen);
    if (!IsLive(this))
        return input::k_Handled;
    if (!goesOn)
        return m_inputResult;

    m_previousEvent = event;
    m_previousX = m_x;
    m_previousY = m_y;
    // Who was taken out of its window by a handler has nothing left to draw on.
    if (event.remaining == 0 && m_dirty != 0 && m_parent != nullptr && !IsDrawnByParent())
        DrawTree({});
    return m_inputResult;
}

// A region that is about to draw itself draws all that is in it. The UI root leaves that to its windows.
bool ozu_Region::IsDrawnByParent() const
{
    const ozu_Region* region = m_parent;
    while (region->m_parent != nullptr && region->m_dirty == 0)
        region = region->m_parent;
    return region->m_parent != nullptr;
}

bool ozu_Region::PassToChildren(const ozu_MouseEvent& event, bool active)
{
    if (m_children.IsEmpty())
        return true;

    ozu_MouseEvent inner = event;
    inner.x -= m_x;
    inner.y -= m_y;
    for (auto position = m_children.GetHeadPosition(); position != nullptr;) {
        ozu_Region* child = m_children.GetNext(position);
        const i32 result = child->ProcessMouseEvent(inner, active && !child->m_frozen);
        if (!IsLive(this))
            return false;

        RaiseInputResult(result);
        // The next child may be another one now, or belong elsewhere.
        if (IsChildrenChanged()) {
            m_childrenChanged = false;
            return false;
        }
    }
    return true;
}

bool ozu_Region::Call(MouseHandler handler, const ozu_MouseEvent& event)
{
    (this->*handler)(event);
    return IsLive(this); // a handler may close the window that it belongs to
}

// ---- one region -----------------------------------------------------------------------------------------------

namespace {

enum Movement { Entered, Left, StayedInside, StayedOutside };

} // namespace

// The handlers of a button; drags by Movement, the others inside and outside.
struct ozu_Region::MouseButton
{
    u32 ozu_MouseEvent::*state;
    u32 ozu_Region::*lastPress;
    MouseHandler drag[4];
    MouseHandler down[2];
    MouseHandler doubleDown[2];
    MouseHandler up[2];

    static const MouseButton k_Left, k_Right;
};

constexpr ozu_Region::MouseButton ozu_Region::MouseButton::k_Left = {
    &ozu_MouseEvent::leftButton,
    &ozu_Region::m_lastLeftPress,
    { &ozu_Region::OnLeftDragEnter, &ozu_Region::OnLeftDragLeave, &ozu_Region::OnLeftDragInside,
        &ozu_Region::OnLeftDragOutside },
    { &ozu_Region::OnLeftDownInside, &ozu_Region::OnLeftDownOutside },
    { &ozu_Region::OnLeftDoubleInside, &ozu_Region::OnLeftDoubleOutside },
    { &ozu_Region::OnLeftUpInside, &ozu_Region::OnLeftUpOutside },
};

constexpr ozu_Region::MouseButton ozu_Region::MouseButton::k_Right = {
    &ozu_MouseEvent::rightButton,
    &ozu_Region::m_lastRightPress,
    { &ozu_Region::OnRightDragEnter, &ozu_Region::OnRightDragLeave, &ozu_Region::OnRightDragInside,
        &ozu_Region::OnRightDragOutside },
    { &ozu_Region::OnRightDownInside, &ozu_Region::OnRightDownOutside },
    { &ozu_Region::OnRightDoubleInside, &ozu_Region::OnRightDoubleOutside },
    { &ozu_Region::OnRightUpInside, &ozu_Region::OnRightUpOutside },
};

bool ozu_Region::DispatchMouse(const ozu_MouseEvent& event, bool active)
{
    if (ozu_LayoutEditor* editor = g_pUI != nullptr ? g_pUI->GetLayoutEditor() : nullptr) {
        editor->DispatchMouse(this, event, active);
        return IsLive(this);
    }

    // The pointer rests since the first event in which nothing had changed.
    if (!std::exchange(m_idle, false))
        m_hoverStart = event.time;

    // A region that somebody moved sees a resting pointer move.
    const bool moved
        = event.x != m_previousEvent.x || event.y != m_previousEvent.y || m_x != m_previousX || m_y != m_previousY;
    const bool wasInside = m_inside;
    if (moved)
        m_inside = HitTest(event.x, event.y);
    if (!active)
        return true;

    const bool clicked
        = event.leftButton != m_previousEvent.leftButton || event.rightButton != m_previousEvent.rightButton;
    if (!moved && !clicked) {
        m_idle = true;
        return Call(&ozu_Region::OnMouseIdle, event);
    }
    return (!moved || DispatchMovement(event, wasInside)) && DispatchPress(MouseButton::k_Left, event)
        && DispatchPress(MouseButton::k_Right, event) && DispatchRelease(MouseButton::k_Left, event)
        && DispatchRelease(MouseButton::k_Right, event);
}

// A movement is a drag when a button was down before it.
bool ozu_Region::DispatchMovement(const ozu_MouseEvent& event, bool wasInside)
{
    static constexpr MouseHandler k_Move[] = { &ozu_Region::OnMouseEnter, &ozu_Region::OnMouseLeave,
        &ozu_Region::OnMouseMoveInside, &ozu_Region::OnMouseMoveOutside };

    const Movement movement = m_inside ? (wasInside ? StayedInside : Entered) : (wasInside ? Left : StayedOutside);
    const bool left = m_previousEvent.leftButton != 0;
    const bool right = m_previousEvent.rightButton != 0;
    if (!left && !right)
        return Call(k_Move[movement], event);
    return (!left || Call(MouseButton::k_Left.drag[movement], event))
        && (!right || Call(MouseButton::k_Right.drag[movement], event));
}

bool ozu_Region::DispatchPress(const MouseButton& button, const ozu_MouseEvent& event)
{
    if (event.*button.state == 0 || m_previousEvent.*button.state != 0)
        return true;

    // The press that is under way belongs to somebody, even when he is gone by now. Others only hear that it was not
    // for them.
    if (event.duringPress != 0)
        return m_inside || Call(button.down[1], event);

    // Two presses make a double press on one side of the edge only. Its time is not kept: a third quick press is
    // another double press.
    u32& lastPress = this->*button.lastPress;
    if (m_lastPressInside == m_inside && event.time - lastPress < m_doubleClickTime)
        return Call(button.doubleDown[m_inside && HasPointer() ? 0 : 1], event);
    m_lastPressInside = m_inside;
    lastPress = event.time;
    return Call(button.down[m_inside && HasPointer() ? 0 : 1], event);
}

bool ozu_Region::DispatchRelease(const MouseButton& button, const ozu_MouseEvent& event)
{
    if (event.*button.state != 0 || m_previousEvent.*button.state == 0)
        return true;
    return Call(button.up[m_inside && HasPointer() ? 0 : 1], event);
}

void ozu_Region::RaiseInputResult(i32 result)
{
    m_inputResult = std::max(m_inputResult, result);
}

// ---- what a plain region does ---------------------------------------------------------------------------------

// Whatever happens inside it, it claims for itself: regions behind it then know that they are covered.
void ozu_Region::TakeCaptureIfFree()
{
    if (g_pMouseCapture == nullptr)
        SetMouseCapture(this, false);
}

void ozu_Region::OnMouseIdle(const ozu_MouseEvent&)
{
    if (m_inside)
        TakeCaptureIfFree();
}

void ozu_Region::OnMouseEnter(const ozu_MouseEvent&)
{
    TakeCaptureIfFree();
}

void ozu_Region::OnMouseMoveInside(const ozu_MouseEvent&)
{
    TakeCaptureIfFree();
}

void ozu_Region::OnLeftDragEnter(const ozu_MouseEvent&)
{
    TakeCaptureIfFree();
}

void ozu_Region::OnLeftDragInside(const ozu_MouseEvent&)
{
    TakeCaptureIfFree();
}

void ozu_Region::OnRightDragEnter(const ozu_MouseEvent&)
{
    TakeCaptureIfFree();
}

void ozu_Region::OnRightDragInside(const ozu_MouseEvent&)
{
    TakeCaptureIfFree();
}

void ozu_Region::OnLeftDownInside(const ozu_MouseEvent&)
{
    TakeCaptureIfFree();
}

void ozu_Region::OnLeftUpInside(const ozu_MouseEvent&)
{
    TakeCaptureIfFree();
}

void ozu_Region::OnRightDownInside(const ozu_MouseEvent&)
{
    TakeCaptureIfFree();
}

void ozu_Region::OnRightUpInside(const ozu_MouseEvent&)
{
    TakeCaptureIfFree();
}

void ozu_Region::OnLeftDoubleInside(const ozu_MouseEvent& event)
{
    OnLeftDownInside(event);
}

void ozu_Region::OnLeftDoubleOutside(const ozu_MouseEvent& event)
{
    OnLeftDownOutside(event);
}

void ozu_Region::OnRightDoubleInside(const ozu_MouseEvent& event)
{
    OnRightDownInside(event);
}

void ozu_Region::OnRightDoubleOutside(const ozu_MouseEvent& event)
{
    OnRightDownOutside(event);
}

void ozu_Region::BeginInput(const ozu_MouseEvent&) { }
void ozu_Region::OnInput(const ozu_MouseEvent&) { }
void ozu_Region::OnMouseLeave(const ozu_MouseEvent&) { }
void ozu_Region::OnMouseMoveOutside(const ozu_MouseEvent&) { }
void ozu_Region::OnLeftDragLeave(const ozu_MouseEvent&) { }
void ozu_Region::OnLeftDragOutside(const ozu_MouseEvent&) { }
void ozu_Region::OnRightDragLeave(const ozu_MouseEvent&) { }
void ozu_Region::OnRightDragOutside(const ozu_MouseEvent&) { }
void ozu_Region::OnLeftDownOutside(const ozu_MouseEvent&) { }
void ozu_Region::OnLeftUpOutside(const ozu_MouseEvent&) { }
void ozu_Region::OnRightDownOutside(const ozu_MouseEvent&) { }
void ozu_Region::OnRightUpOutside(const ozu_MouseEvent&) { }
