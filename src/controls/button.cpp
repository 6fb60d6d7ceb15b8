/*
 * Turns mouse and key presses into the reports k_Pressed, k_PressLeft and k_Clicked. StartHold
 * notes when a press began and whether a key holds it; from then on OnInput compares event times
 * with that and reports repeats. A press ends with a click, or without one through LetGo when the
 * button loses what held it: the engagement for the mouse, the focus for a key.
 */
#include "controls/button.h"

#include "platform/keys.h"

void ozu_Button::ResetMouseState()
{
    m_pressed = false;
    m_repeatCount = 0;
    ozu_Control::ResetMouseState();
}

// ---- how long a press lasts -------------------------------------------------------------------------------------

void ozu_Button::StartHold(u32 time, bool byKey)
{
    m_pressed = true;
    m_active = true;
    m_heldByKey = byKey;
    m_repeatCount = 0;
    m_pressTime = time;
}

void ozu_Button::LetGo()
{
    m_pressed = false;
    m_active = false;
    SetDirty(dirty::k_Redraw);
}

// The release may go elsewhere, to a message that opened meanwhile or to the next control: without these two the button
// would repeat for ever.

i32 ozu_Button::Disengage()
{
    const i32 result = ozu_Control::Disengage();
    // A press held by a key goes on, since it depends on the focus and not on the engagement.
    if (result == result::k_Ok && m_pressed && !m_heldByKey)
        LetGo();
    return result;
}

i32 ozu_Button::DropFocus()
{
    const i32 result = ozu_Control::DropFocus();
    if (result == result::k_Ok && m_pressed && m_heldByKey)
        LetGo();
    return result;
}

void ozu_Button::CancelPress()
{
    ozu_Control::CancelPress();
    if (m_pressed)
        LetGo();
}

void ozu_Button::OnInput(const ozu_MouseEvent& event)
{
    // Signed: a key may have gone down after the mouse event that is only now handled.
    const i32 held = static_cast<i32>(event.time - m_pressTime);
    // A key pressed at 1000 and a mouse event from 990 give -10 and no repeat; unsigned, that
    // would look like a very long hold. Both the delay since the press and the interval since the
    // last repeat must have passed.
    if (!m_pressed || held <= static_cast<i32>(m_repeatDelay) || event.time - m_lastRepeat <= m_repeatInterval)
        return;
    m_lastRepeat = event.time;
    // Counted before the report, so the first repeat carries 1, and 0 marks the press itself.
    ++m_repeatCount;
    Repeat();
}

void ozu_Button::Repeat()
{
    Notify(k_Pressed, m_repeatCount);
}

// ---- the mouse --------------------------------------------------------------------------------------------------

void ozu_Button::Press(const ozu_MouseEvent& event, i32 reported, bool audible)
{
    BeginPress(audible);
    StartHold(event.time, false);
    Notify(reported, 0);
}

void ozu_Button::Release(i32 reported)
{
    if (!EndPress())
        return;
    RaiseInputResult(input::k_Taken);
    m_active = false;
    Notify(reported, 0);
}

void ozu_Button::OnLeftDownInside(const ozu_MouseEvent& event)
{
    Press(event, k_Pressed);
}

void ozu_Button::OnLeftUpInside(const ozu_MouseEvent&)
{
    Release(k_Clicked);
}

void ozu_Button::OnLeftUpOutside(const ozu_MouseEvent&)
{
    EndPressOutside();
}

void ozu_Button::OnLeftDragEnter(const ozu_MouseEvent& event)
{
    // While another control has the capture, coming back over this button counts as being outside.
    if (IsCaptureFreeOrOwn())
        ReturnToPress();
    else
        OnLeftDragOutside(event);
}

void ozu_Button::OnLeftDragLeave(const ozu_MouseEvent&)
{
    if (LeavePress())
        Notify(k_PressLeft, 0);
}

// ---- the keyboard -----------------------------------------------------------------------------------------------

void ozu_Button::OnKeyboard(const ozu_KeyEvent& event)
{
    const bool down = event.down != 0;
    // A held key may send the same event again. Those are dropped here, because repeats come from
    // OnInput.
    const bool isNew = event.down != m_previousKeyEvent.down || event.scanCode != m_previousKeyEvent.scanCode;
    if (g_pEngagedControl != nullptr || down == m_pressed || !isNew
        || (event.scanCode != plat::k_ScanEnter && event.scanCode != plat::k_ScanSpace))
        return;

    SetDirty(dirty::k_PressedByKey);
    if (down) {
        Play(ControlSound::Engage);
        HideTipWindow();
        StartHold(event.time, true);
        Notify(k_Pressed, 0);
    } else {
        Play(ControlSound::Execute);
        // Cleared before the report, so that the action finds the button up.
        m_pressed = false;
        m_active = false;
        Notify(k_Clicked, 0);
    }
}
