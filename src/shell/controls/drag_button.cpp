#include "shell/controls/drag_button.h"

void DragButton::OnLeftDoubleInside(const ozu_MouseEvent& event)
{
    Press(event, event::k_DoublePress, false);
}

void DragButton::OnRightDownInside(const ozu_MouseEvent& event)
{
    Press(event, event::k_RightPress);
}

void DragButton::OnRightUpInside(const ozu_MouseEvent&)
{
    Release(event::k_RightRelease);
}

void DragButton::OnRightUpOutside(const ozu_MouseEvent& event)
{
    OnLeftUpOutside(event);
}

void DragButton::Repeat()
{
    constexpr u32 k_LongHoldRepeats = 5;
    ColorTextButton::Repeat();
    if (IsLive(this) && m_repeatCount > k_LongHoldRepeats)
        Notify(event::k_LongHold, 0);
}
