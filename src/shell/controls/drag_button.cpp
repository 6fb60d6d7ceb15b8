#include "shell/controls/drag_button.h"

void DragButton::OnLeftDoubleInside(const ozu_MouseEvent& event)
{
    Press(event, k_DoublePressed, false);
}

void DragButton::OnRightDownInside(const ozu_MouseEvent& event)
{
    Press(event, k_RightPressed);
}

void DragButton::OnRightUpInside(const ozu_MouseEvent&)
{
    Release(k_RightClicked);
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
        Notify(k_HeldLong, 0);
}
