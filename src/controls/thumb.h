// The knob of a ranger: follows the pointer while the left button is held, and never leaves its parent.
#pragma once

#include "ui/control.h"

class ozu_Thumb : public ozu_Control
{
public:
    // What its owner hears; the data is always 0.
    static constexpr i32 k_Grabbed = 1;
    static constexpr i32 k_Moved = 2;
    static constexpr i32 k_Released = 3; // also when the press had begun elsewhere

    using ozu_Control::ozu_Control;

    i32 MoveWithin(i32 x, i32 y); // as near as the parent allows; k_OutOfRange when the thumb is larger

    void OnLeftDragEnter(const ozu_MouseEvent& event) override;
    void OnLeftDragLeave(const ozu_MouseEvent& event) override;
    void OnLeftDragInside(const ozu_MouseEvent& event) override;
    void OnLeftDragOutside(const ozu_MouseEvent& event) override;
    void OnLeftDownInside(const ozu_MouseEvent& event) override;
    void OnLeftUpInside(const ozu_MouseEvent& event) override;
    void OnLeftUpOutside(const ozu_MouseEvent& event) override;
    void OnRightDownInside(const ozu_MouseEvent& event) override; // left to the ranger

private:
    void Drag(const ozu_MouseEvent& event);

    POINT m_grab; // the point of the thumb that stays under the pointer
};
