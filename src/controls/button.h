// A push button. Enter and Space press it, too, while it has the focus. Pictures of group 1 show it pressed.
#pragma once

#include "ui/control.h"

class ozu_Button : public ozu_Control
{
public:
    static constexpr i32 k_Pressed = 1;   // and again while it is held; data counts these repeats
    static constexpr i32 k_PressLeft = 2; // the pointer left it with the mouse button down
    static constexpr i32 k_Clicked = 3;   // released over itself

    using ozu_Control::ozu_Control;

    void ResetMouseState() override;
    i32 Disengage() override;
    void CancelPress() override;
    i32 DropFocus() override;

    void OnInput(const ozu_MouseEvent& event) override; // repeats
    void OnLeftDragEnter(const ozu_MouseEvent& event) override;
    void OnLeftDragLeave(const ozu_MouseEvent& event) override;
    void OnLeftDownInside(const ozu_MouseEvent& event) override;
    void OnLeftUpInside(const ozu_MouseEvent& event) override;
    void OnLeftUpOutside(const ozu_MouseEvent& event) override;
    void OnKeyboard(const ozu_KeyEvent& event) override;

protected:
    // What a mouse button does over the control, once it is known that nothing covers it. reported is the event that
    // the action gets.
    void Press(const ozu_MouseEvent& event, i32 reported, bool audible = true);
    void Release(i32 reported);

    // The press is held long enough: reports k_Pressed with m_repeatCount.
    virtual void Repeat();

    i32 GetImageGroup() const override { return m_pressed ? 1 : 0; }

    u32 m_repeatCount = 0;

private:
    void StartHold(u32 time, bool byKey);
    void LetGo();

    // Held by the mouse, the button is the engaged control; held by a key, it has the focus.
    bool m_heldByKey = false;
};
