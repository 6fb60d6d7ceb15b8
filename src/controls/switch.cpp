#include "controls/switch.h"

#include "core/layout/layout.h"

#include <algorithm>
#include <utility>

ozu_Switch::ozu_Switch(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action)
    : ozu_Control(result, id, block, std::move(callback), action)
{
    if (*result != result::k_Ok)
        return;
    const ldl_DataBlock* layout = FindBlock(block);
    Init(layout->GetInt("state"), layout->GetInt("numstates"));
}

ozu_Switch::ozu_Switch(i32* result, i32 id, i32 x, i32 y, i32 width, i32 height, ozu_ControlCallback callback,
    ozu_Action* action, i32 state, i32 states)
    : ozu_Control(result, id, x, y, width, height, std::move(callback), action)
{
    if (*result != result::k_Ok)
        return;
    SetGroups(states, ImageBltType::Copy, ImageBltFlag::Copy, ImageBltFlag::Copy);
    Init(state, states);
}

void ozu_Switch::Init(i32 state, i32 states)
{
    SetNumStates(states);
    SetState(state);
}

// ---- the state --------------------------------------------------------------------------------------------------

i32 ozu_Switch::SetNumStates(i32 states)
{
    return std::exchange(m_numStates, std::max(states, 2));
}

i32 ozu_Switch::SetState(i32 state)
{
    const i32 previous = StoreState(state);
    ReportState();
    return previous;
}

i32 ozu_Switch::StoreState(i32 state)
{
    if (m_numStates == 2 && state != 0)
        state = 1;
    state %= m_numStates;
    if (state < 0)
        state += m_numStates;
    if (state != m_state)
        SetDirty(dirty::k_Redraw);
    return std::exchange(m_state, state);
}

void ozu_Switch::ReportState()
{
    Notify(m_state != 0 ? k_SwitchedOn : k_SwitchedOff, m_state);
}

// ---- the mouse --------------------------------------------------------------------------------------------------

i32 ozu_Switch::Disengage()
{
    const i32 result = ozu_Control::Disengage();
    if (result == result::k_Ok && std::exchange(m_pressed, false))
        SetDirty(dirty::k_Redraw);
    return result;
}

void ozu_Switch::OnLeftDownInside(const ozu_MouseEvent&)
{
    BeginPress();
    m_pressed = true;
    m_active = true;
    Notify(k_Pressed, m_state);
}

void ozu_Switch::OnLeftDragEnter(const ozu_MouseEvent& event)
{
    if (!IsCaptureFreeOrOwn())
        OnLeftDragOutside(event);
    else if (ReturnToPress())
        Notify(k_Pressed, m_state);
}

void ozu_Switch::OnLeftDragLeave(const ozu_MouseEvent&)
{
    if (LeavePress())
        Notify(k_PressLeft, m_state);
}

void ozu_Switch::OnLeftUpInside(const ozu_MouseEvent&)
{
    // The state may have been left behind when the number of states was lowered.
    Release((m_state + 1) % m_numStates, m_state);
}

void ozu_Switch::Release(i32 next, i32 passing)
{
    const bool clicked = EndPress();
    m_active = true;
    if (clicked) {
        RaiseInputResult(input::k_Taken);
        SetState(next);
    } else {
        Notify(k_Activation, passing);
    }
}

void ozu_Switch::OnLeftUpOutside(const ozu_MouseEvent&)
{
    if (EndPressOutside())
        Notify(k_Activation, m_state);
}
