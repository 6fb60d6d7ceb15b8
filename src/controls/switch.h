// A switch of two or more states. State 0 is off, all others are on; a click goes on to the next one. Whenever a state
// is set, the action hears of it. Each state has a group of pictures of its own.
#pragma once

#include "ui/control.h"

class ozu_Switch : public ozu_Control
{
public:
    // Data is always the state.
    static constexpr i32 k_Pressed = 1;
    static constexpr i32 k_PressLeft = 2; // the pointer left it with the mouse button down
    static constexpr i32 k_SwitchedOn = 3;
    static constexpr i32 k_SwitchedOff = 4;

    ozu_Switch(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action);
    ozu_Switch(i32* result, i32 id, i32 x, i32 y, i32 width, i32 height, ozu_ControlCallback callback,
        ozu_Action* action, i32 state, i32 states);

    i32 GetState() const { return m_state; }
    i32 GetNumStates() const { return m_numStates; }
    virtual i32 SetState(i32 state); // any number: it wraps around. Returns the old state
    i32 SetNumStates(i32 states);    // at least 2; the state stays. Returns the old number

    i32 Disengage() override;
    void OnLeftDragEnter(const ozu_MouseEvent& event) override;
    void OnLeftDragLeave(const ozu_MouseEvent& event) override;
    void OnLeftDownInside(const ozu_MouseEvent& event) override;
    void OnLeftUpInside(const ozu_MouseEvent& event) override;
    void OnLeftUpOutside(const ozu_MouseEvent& event) override;

protected:
    // The two halves of SetState.
    i32 StoreState(i32 state);
    void ReportState();

    // The mouse button came up over the control: its own click leads to the state next. After a press that began
    // elsewhere it reports k_Activation with the data passing.
    void Release(i32 next, i32 passing);

    // A switch that is off already looks on while it is pressed.
    i32 GetImageGroup() const override { return m_state == 0 && m_pressed ? 1 : m_state; }

private:
    void Init(i32 state, i32 states);

    i32 m_state = 0;
    i32 m_numStates = 2;
};
