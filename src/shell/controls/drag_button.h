// A button that also tells of a second quick press (event::k_DoublePress), of a press that is held for long
// (k_LongHold, with each repeat from the sixth on) and of the right button (k_RightPress, k_RightRelease).
#pragma once

#include "shell/controls/color_text_button.h"

class DragButton : public ColorTextButton
{
public:
    using ColorTextButton::ColorTextButton;

    void OnLeftDoubleInside(const ozu_MouseEvent& event) override;
    void OnRightDownInside(const ozu_MouseEvent& event) override;
    void OnRightUpInside(const ozu_MouseEvent& event) override;
    void OnRightUpOutside(const ozu_MouseEvent& event) override;

protected:
    void Repeat() override;
};
