// How a control takes part in what the player does: the pointer over it, a press on it, the keys while it has the
// focus.
#include "media/input/input.h"
#include "ui/control.h"
#include "ui/ui.h"

#include <utility>

// ---- engagement and focus -------------------------------------------------------------------------------------

ozu_Control* ozu_Control::Engage()
{
    // The old holder must let go before the pointer changes, as Disengage does nothing for a
    // control that the pointer no longer names. A control that engages twice gets itself back as
    // the previous one.
    ozu_Control* previous = g_pEngagedControl;
    if (previous != nullptr)
        previous->Disengage();
    g_pEngagedControl = this;
    return previous;
}

i32 ozu_Control::Disengage()
{
    if (g_pEngagedControl != this)
        return k_NotHeld;
    g_pEngagedControl = nullptr;
    return result::k_Ok;
}

void ozu_Control::CancelPress()
{
    Disengage();
    IgnoreHeldKey();
}

// It was pressed for somebody else.
void ozu_Control::IgnoreHeldKey()
{
    // The current keys become the last frame's record. A key that is already down then counts as
    // held, and not as a new press for this control.
    if (g_pUI != nullptr && g_pUI->GetKeyboard() != nullptr)
        m_previousKeyEvent = g_pUI->GetKeyboard()->GetKeyEvent();
}

ozu_Control* ozu_Control::TakeFocus()
{
    // The former holder is returned on every path, so the answer does not tell whether the focus
    // was taken. Behind a modal window nothing changes. A disabled control still takes the focus
    // from the other one, and then nobody has it.
    ozu_Control* previous = g_pFocusControl;
    if (g_pUI != nullptr && m_ownerWindow != nullptr && !g_pUI->CanReach(*m_ownerWindow))
        return previous;
    if (previous != nullptr)
        previous->DropFocus();
    if (!m_disabled) {
        g_pFocusControl = this;
        IgnoreHeldKey();
        SetDirty(dirty::k_FocusChanged);
    }
    return previous;
}

i32 ozu_Control::DropFocus()
{
    if (g_pFocusControl != this)
        return k_NotHeld;
    // Without a UI only this step is left out. The pointer is cleared all the same, which the
    // destructor relies on.
    if (g_pUI != nullptr)
        plat::Current().GetWindows().TakeFocus(g_pUI->GetWindow());
    g_pFocusControl = nullptr;
    SetDirty(dirty::k_FocusChanged);
    return result::k_Ok;
}

void ozu_Control::ResetMouseState()
{
    // Who is hidden, disabled or taken off the screen hears of no pointer that leaves.
    HideTipWindow();
    // Activation ends silently here, with no sound and no event. While the pointer is still
    // inside, the control stays active.
    if (!m_inside)
        m_active = false;
    Disengage();
    DropFocus();
    ozu_Region::ResetMouseState();
}

// ---- the pointer ----------------------------------------------------------------------------------------------

void ozu_Control::OnMouseEnter(const ozu_MouseEvent& event)
{
    if (!HasPointer()) {
        OnMouseMoveOutside(event);
        return;
    }
    TakeCaptureIfFree();
    Activate();
}

void ozu_Control::Activate()
{
    // Both the flag and the dirty mark are set before Notify, because the listener reads IsActive
    // to tell entering from leaving. Notify comes last, as the listener may delete the control.
    Play(ControlSound::Activate);
    RaiseInputResult(input::k_Handled);
    m_active = true;
    SetDirty(dirty::k_Activated);
    Notify(k_Activation, 0);
}

void ozu_Control::OnMouseLeave(const ozu_MouseEvent&)
{
    // A covered control gets here with every movement inside it. This test keeps the sound and the
    // event to the first time.
    if (!m_active)
        return;
    Play(ControlSound::Deactivate);
    HideTipWindow();
    RaiseInputResult(input::k_Handled);
    m_active = false;
    SetDirty(dirty::k_Deactivated);
    Notify(k_Activation, 0);
}

// A control that something else covers sees the pointer inside, and yet it does not have it.

void ozu_Control::OnMouseMoveInside(const ozu_MouseEvent& event)
{
    if (!HasPointer())
        OnMouseLeave(event);
    else if (!m_active)
        OnMouseEnter(event);
}

void ozu_Control::OnLeftDragInside(const ozu_MouseEvent& event)
{
    if (!IsCaptureFreeOrOwn())
        OnLeftDragLeave(event);
    else if (!m_active)
        OnLeftDragEnter(event);
}

void ozu_Control::OnRightDragInside(const ozu_MouseEvent& event)
{
    if (!IsCaptureFreeOrOwn())
        OnRightDragLeave(event);
    else if (!m_active)
        OnRightDragEnter(event);
}

void ozu_Control::OnRightDragEnter(const ozu_MouseEvent& event)
{
    // While a press is held anywhere, dragging with the right button changes no activation.
    if (g_pEngagedControl == nullptr)
        OnMouseEnter(event);
}

void ozu_Control::OnRightDragLeave(const ozu_MouseEvent& event)
{
    if (g_pEngagedControl == nullptr)
        OnMouseLeave(event);
}

void ozu_Control::OnMouseIdle(const ozu_MouseEvent& event)
{
    if (!m_inside || !IsCaptureFreeOrOwn() || event.leftButton != 0 || event.rightButton != 0)
        return;
    // With the default delay of 500, the tip is still held back at 500 milliseconds and comes at
    // 501.
    if (event.time - m_hoverStart <= m_repeatDelay)
        return;
    SetMouseCapture(this, false);
    if (ShowTipWindow(event))
        RaiseInputResult(input::k_Handled);
}

// ---- presses --------------------------------------------------------------------------------------------------

void ozu_Control::BeginPress(bool audible)
{
    // m_pressed is not set here, and LeavePress answers false until it is. TakeFocus may be
    // refused behind a modal window, but the control has the press even then.
    SetMouseCapture(this, false);
    if (audible)
        Play(ControlSound::Engage);
    HideTipWindow();
    Engage();
    TakeFocus();
    RaiseInputResult(input::k_Taken);
    SetDirty(dirty::k_PressedByMouse);
}

bool ozu_Control::LeavePress()
{
    // Under something that covers it, the pointer leaves with every movement.
    if (g_pEngagedControl != this || !m_pressed)
        return false;
    // The engagement stays: the press still belongs to this control, and ReturnToPress can take it
    // up again.
    Play(ControlSound::Disengage);
    RaiseInputResult(input::k_Handled);
    m_pressed = false;
    m_active = false;
    SetDirty(dirty::k_DragLeft);
    return true;
}

bool ozu_Control::ReturnToPress()
{
    // The capture is taken even when the press began elsewhere. The answer is then false and the
    // state stays as it was.
    SetMouseCapture(this, false);
    if (g_pEngagedControl != this)
        return false;
    Play(ControlSound::Engage);
    RaiseInputResult(input::k_Handled);
    m_pressed = true;
    m_active = true;
    SetDirty(dirty::k_DragEntered);
    return true;
}

bool ozu_Control::EndPress()
{
    SetMouseCapture(this, false);
    // Disengage both ends the press and tells whose it was. A button that began elsewhere and
    // comes up here executes nothing, but the pointer is now over this control, so it becomes
    // active. No event is told here: the caller acts on the answer.
    const bool own = Disengage() == result::k_Ok;
    Play(own ? ControlSound::Execute : ControlSound::Activate);
    RaiseInputResult(input::k_Handled);
    SetDirty(dirty::k_Released);
    if (!own)
        m_active = true;
    return own;
}

bool ozu_Control::EndPressOutside()
{
    // The release is silent and gives false when another control, or none, had the press.
    if (Disengage() != result::k_Ok)
        return false;
    RaiseInputResult(input::k_Handled);
    SetDirty(dirty::k_ReleasedOutside);
    return true;
}

// ---- keys and sticks ------------------------------------------------------------------------------------------

i32 ozu_Control::ProcessKeyboard(const ozu_KeyEvent& event)
{
    if (m_hidden || m_disabled || m_frozen)
        return input::k_Unhandled;
    // The handler may delete the control, so no member may be touched before IsLive has answered.
    // The record is replaced only afterwards, since the handler compares the new event with the
    // old one.
    OnKeyboard(event);
    if (!IsLive(this))
        return input::k_Handled;
    m_previousKeyEvent = event;
    // What the key changed is drawn at once, without waiting for a pass over the whole window.
    if (m_dirty != 0 && m_parent != nullptr)
        DrawTree({});
    return input::k_Handled;
}

i32 ozu_Control::ProcessJoystick(const ozu_JoystickEvent& event)
{
    if (m_hidden || m_disabled || m_frozen)
        return input::k_Unhandled;
    OnJoystick(event);
    // The same rule as for keys: first the handler, then the test that the control still exists,
    // then the record.
    if (!IsLive(this))
        return input::k_Handled;
    m_previousJoystickEvent = event;
    if (m_dirty != 0 && m_parent != nullptr)
        DrawTree({});
    return input::k_Handled;
}

void ozu_Control::OnKeyboard(const ozu_KeyEvent&) { }
void ozu_Control::OnJoystick(const ozu_JoystickEvent&) { }

i32 ozu_Control::OnWindowMessage(const plat::Message&)
{
    // Anything but 0 means that the message was not handled.
    return 1;
}
