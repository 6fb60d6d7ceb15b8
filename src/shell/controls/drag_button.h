// A button that also tells of a second quick press, of a press that is held for long and of the right button.
#pragma once

#include "shell/controls/color_text_button.h"

class DragButton : public ColorTextButton
{
public:
    static constexpr i32 k_DoublePressed = 5;
    static constexpr i32 k_HeldLong = 6; // with each repeat from the sixth on
    static constexpr i32 k_RightPressed = 7;
    static constexpr i32 k_RightClicked = 9;

    using ColorTextButton::ColorTextButton;

    void OnLeftDoubleInside(const ozu_MouseEvent& event) override;
    void OnRightDownInside(const ozu_MouseEvent& event) override;
    void OnRightUpInside(const ozu_MouseEvent& event) override;
    void OnRightUpOutside(const ozu_MouseEvent& event) override;

protected:
    void Repeat() override;
};
