#include "shell/controls/drag_button.h"

void DragButton::OnLeftDoubleInside(const ozu_MouseEvent& event)
{
    if (IsCaptureFreeOrOwn())
        Press(event, event::k_DoublePress, false);
    else
        OnLeftDownOutside(event);
}

void DragButton::OnRightDownInside(const ozu_MouseEvent& event)
{
    if (IsCaptureFreeOrOwn())
        Press(event, event::k_RightPress);
    else
        OnRightDownOutside(event);
}

void DragButton::OnRightUpInside(const ozu_MouseEvent& event)
{
    if (IsCaptureFreeOrOwn())
        Release(event::k_RightRelease);
    else
        OnLeftUpOutside(event);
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
