// A button that also tells of a second quick press, of a press that is held for long and of the right button. Its text
// ends with it, or after "textareawidth" pixels: an arrow may come behind.
#pragma once

#include "shell/controls/color_text_button.h"

class DragButton : public ColorTextButton
{
public:
    static constexpr i32 k_DoublePressed = 5;
    static constexpr i32 k_HeldLong = 6; // with each repeat from the sixth on
    static constexpr i32 k_RightPressed = 7;
    static constexpr i32 k_RightClicked = 9;

    DragButton(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action);

    void OnLeftDoubleInside(const ozu_MouseEvent& event) override;
    void OnRightDownInside(const ozu_MouseEvent& event) override;
    void OnRightUpInside(const ozu_MouseEvent& event) override;
    void OnRightUpOutside(const ozu_MouseEvent& event) override;

protected:
    std::optional<RECT> GetTextClip(i32 dx, i32 dy) const override;
    void Repeat() override;

private:
    i32 m_textWidth = 0; // 0: as wide as there is room
};
